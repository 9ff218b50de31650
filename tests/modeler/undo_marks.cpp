#include <gtest/gtest.h>

#include "modeler/edits/edit.h"
#include "modeler/edits/trial_edit.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

namespace {

using Euler = MilEulerOperators;

/// Splits a top edge; each call changes the body in a new place.
MOD_VERTEX Split(const MOD_BODY& body, double x) {
  MOD_VERTEX vertex;
  MOD_EDGE piece;
  EXPECT_EQ(Euler::CreateVertexSplitEdge(EdgeAt(body, {x, -10, 0}).coedge(), vertex, piece), 1);
  EXPECT_EQ(MilSetGeometry::SetVertexGeometry(vertex, {x, -10, 0}), 1);
  EXPECT_EQ(MilSetGeometry::SetEdgeGeometry(piece, EdgeAt(body, {x, -10, 0}).geometry(), 1), 1);
  return vertex;
}

TEST(Undo, MarksNest) {
  const MOD_BODY body = Block(20, 20, 20);
  MilRollback undo;
  const std::string untouched = Snapshot(body);
  EXPECT_EQ(undo.SetMark(body), 1);
  const MOD_VERTEX first = Split(body, 5);
  const std::string once = Snapshot(body);

  EXPECT_EQ(undo.SetMark(body), 1);
  const MOD_VERTEX second = Split(body, -5);
  const std::string twice = Snapshot(body);
  EXPECT_EQ(undo.Rollback(body), 1);
  EXPECT_TRUE(Snapshot(body) == once);
  EXPECT_EQ(first.is_live(), 1);
  EXPECT_EQ(second.is_live(), 0);
  EXPECT_EQ(second.isNULL(), 0) << "a deleted vertex is no null handle";

  Split(body, -5);  // the mark still holds
  EXPECT_EQ(undo.DeleteMark(body), 1);
  EXPECT_NE(Snapshot(body), once) << "kept";
  EXPECT_EQ(undo.Rollback(body), 1) << "to the mark before, also what was kept";
  EXPECT_TRUE(Snapshot(body) == untouched);
  EXPECT_EQ(undo.DeleteMark(body), 1);
  EXPECT_EQ(undo.Rollback(body), 0);
  EXPECT_EQ(undo.IsRollback(body), 0);
}

TEST(Undo, ForgottenMarksKeepTheBodyAndCostNothing) {
  const MOD_BODY body = Block(20, 20, 20);
  MilRollback outer;
  outer.SetMark(body);
  const std::string untouched = Snapshot(body);
  {
    MilRollback forgotten;
    forgotten.SetMark(body);
    Split(body, 5);
  }
  EXPECT_NE(Snapshot(body), untouched);
  EXPECT_EQ(outer.Rollback(body), 1);
  EXPECT_TRUE(Snapshot(body) == untouched);
}

TEST(Undo, ListsHoldAgain) {
  const MOD_BODY body = Plate(10) - Drill(6, 10);
  MODENT_LIST faces, edges, found;
  body.all_faces(faces);
  body.all_edges(edges);
  const MOD_FACE wall = FaceAt(body, {3, 0, -5});
  MilRollback undo;
  undo.SetMark(body);
  const MOD_EDGE rim = EdgeAt(body, {3, 0, 0});
  EXPECT_EQ(Euler::DeleteEdgeMergeFaces(rim, wall), 1);
  EXPECT_EQ(wall.is_live() + rim.is_live(), 0);
  EXPECT_EQ(wall.num_edges(), 0) << "queries answer as for a null handle";
  undo.Rollback(body);
  EXPECT_EQ(wall.num_edges(), 2);
  body.all_faces(found);
  for (int i = 0; i < faces.num_ents(); ++i) EXPECT_EQ(found[i], faces[i]);
}

TEST(Undo, StampTellsABrokenLink) {
  MOD_BODY body = Block(20, 20, 20);
  MilRollback undo;
  undo.SetMark(body);
  MDLCoEdge* coedge = EdgeAt(body, {10, 0, 0}).coedge().data();
  EXPECT_EQ(body.Stamp(nullptr), 1);
  LinkNext(coedge, coedge->next->next);
  EXPECT_EQ(body.Stamp(nullptr), 0);
  undo.Rollback(body);
  EXPECT_EQ(body.Stamp(nullptr), 1);
  MoveCoEdge(coedge, coedge->edge, coedge->partner[0]->along);
  EXPECT_EQ(body.Stamp(nullptr), 0) << "both faces run the same way along their edge";
}

// ---- attributes

int alive = 0;  // attributes in existence

/// Travels to copies, and holds on to the entity it hangs on, as modules' attributes do.
class Mark : public MOD_ATTRIB {
 public:
  Mark(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(entity, type), m_own(entity) { ++alive; }
  Mark(const Mark& other) : MOD_ATTRIB(other) { ++alive; }
  ~Mark() override { --alive; }
  MOD_ATTRIB* clone(bool) const override { return new Mark(*this); }

 private:
  MOD_ENT m_own;
};

/// Without that hold.
class Tag : public MOD_ATTRIB {
 public:
  Tag(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(entity, type) { ++alive; }
  ~Tag() override { --alive; }
};

TEST(Undo, AttributesStayUntilTheirBodyOrTypeEnds) {
  alive = 0;
  MOD_BODY body = Plate(10) - Drill(6, 10);
  MOD_ATTRIB_DEF* marks = MOD_ATTRIB_DEF::define_attrib_type("marks", body);
  MOD_ATTRIB_DEF* tags = MOD_ATTRIB_DEF::define_attrib_type("tags", body);
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) new Mark(faces[i], *marks), new Tag(faces[i], *tags);
  ASSERT_EQ(alive, 14);
  MOD_BODY copy = body.copy();
  EXPECT_EQ(alive, 21) << "only marks travel";

  MOD_FACE wall = FaceAt(body, {3, 0, -5});
  faces.clear();
  const auto fillHole = [&] { Euler::DeleteEdgeMergeFaces(EdgeAt(body, {3, 0, 0}), wall); };
  MilRollback undo;
  undo.SetMark(body);
  fillHole();
  EXPECT_TRUE(MOD_ATTRIB::find_attrib(wall, tags)) << "still there on the deleted face";
  MOD_ATTRIB::cleanup_attrib(wall, tags);
  undo.Rollback(body);
  EXPECT_TRUE(MOD_ATTRIB::find_attrib(wall, marks)) << "still there on the face that is back";
  EXPECT_FALSE(MOD_ATTRIB::find_attrib(wall, tags)) << "an undo leaves attributes alone";
  undo.DeleteMark(body);

  new Tag(wall, *tags);
  delete MOD_ATTRIB::find_attrib(wall, marks);
  EXPECT_EQ(alive, 21);
  fillHole();
  EXPECT_EQ(alive, 21);
  wall = MOD_FACE();
  EXPECT_EQ(alive, 21) << "the end of a handle deletes no attribute";

  MOD_FACE top = FaceAt(body, {30, 0, 0});
  body.delete_body();
  EXPECT_EQ(alive, 8) << "the copy's, and the tag that was taken off";
  EXPECT_FALSE(MOD_ATTRIB::find_attrib(top, marks));
  MOD_ATTRIB_DEF::remove_attrib_type(marks);
  MOD_ATTRIB_DEF::remove_attrib_type(tags);
  EXPECT_EQ(alive, 0);
  copy.delete_body();
}

TEST(Undo, PiecesTakeTheAttributesThatTravel) {
  const MOD_BODY body = Block(20, 20, 20);
  MOD_ATTRIB_DEF* marks = MOD_ATTRIB_DEF::define_attrib_type("marks", body);
  const MOD_FACE top = FaceAt(body, {0, 0, 0});
  const MOD_COEDGE side = top.loop().start();
  new Mark(top, *marks), new Mark(side.edge(), *marks);
  MOD_VERTEX vertex;
  MOD_EDGE piece, cut;
  Euler::CreateVertexSplitEdge(side, vertex, piece);
  Euler::CreateEdgeSplitFaces(top.loop(), vertex, side.next().next().GetEndVertex(), cut);
  EXPECT_TRUE(MOD_ATTRIB::find_attrib(piece, marks));
  EXPECT_FALSE(MOD_ATTRIB::find_attrib(cut, marks));
  for (const MOD_FACE& face : {cut.coedge().owner_face(), cut.coedge().owner_face_partner()})
    EXPECT_TRUE(MOD_ATTRIB::find_attrib(face, marks));
  MOD_ATTRIB_DEF::remove_attrib_type(marks);
}

}  // namespace

TEST(TrialEdit, IsMadeAgainWithoutWorkingItOut) {
  const MOD_BODY body = Plate(10) - Block(8, 80, 4) - Drill(6, 10).At(30, 0);
  MODENT_LIST slot;
  for (const FRPosition& point : {FRPosition(4, 0, -2), FRPosition(-4, 0, -2), FRPosition(0, 0, -4)})
    slot.add(FaceAt(body, point));
  const std::string before = Snapshot(body);
  std::string after;
  const auto removeSlot = [&] { EXPECT_TRUE(MOD_BODY(body).delete_faces_heal(slot)); };
  {
    TrialEdit trial(body);
    removeSlot();
    after = Snapshot(body);
    trial.TakeBack();
    EXPECT_TRUE(Snapshot(body) == before);
    EXPECT_TRUE(trial.Repeat());
    EXPECT_TRUE(Snapshot(body) == after);
  }
  EXPECT_TRUE(Snapshot(body) == before) << "not kept";

  TrialEdit trial(body);
  removeSlot();
  trial.TakeBack();
  removeSlot();
  EXPECT_FALSE(trial.Repeat()) << "the body has changed";
  trial.Keep();
  EXPECT_EQ(body.num_faces(), 7) << "a plate with a hole";
}
