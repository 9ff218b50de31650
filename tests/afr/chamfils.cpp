/*
 * Tests the records kept for fillets and chamfers: what they measure on a blend face, and how they
 * move from a face to an edge. A record is made from the blend face and its two coedges towards
 * the faces it joins. In the first test a smart pointer owns it; in the second it is attached to
 * the body and goes with the clean-up, which a count of living records proves.
 */
#include "fr/afr/chamfil.h"

#include <gtest/gtest.h>

#include <cstdarg>

#include "fr/foundation.h"
#include "tests/solids.h"

namespace {

int g_records = 0;

// Adds a count of living objects to either kind of record, so that a leaked or doubly deleted one
// shows in g_records.
template <class Record>
struct Counted : Record {
  Counted(const MOD_FACE& face, const MOD_COEDGE& coedge1, const MOD_COEDGE& coedge2)
      : Record(face, coedge1, coedge2, AFR_CHAMFIL_ON_EDGE) {
    ++g_records;
  }
  ~Counted() override { --g_records; }
};

/// The record of the blend at a point, which joins the faces at two others.
template <class Record>
AfrChamfil* RecordOf(const MOD_BODY& body, const FRPosition& blend, const FRPosition& side1, const FRPosition& side2) {
  // The point for the blend may lie slightly off it. A fillet of radius 3 on the end rim passes
  // through about (49.12, 0, -0.88), some 0.17 from the (49, 0, -1) used below.
  const MOD_FACE face = FaceAt(body, blend);
  return new Counted<Record>(face, face.find_common_coedge(FaceAt(body, side1)),
                             face.find_common_coedge(FaceAt(body, side2)));
}

const Part kBlock = Block(100, 60, 20);
const FRPosition kTop{0, 0, 0}, kEnd{50, 0, -10}, kSide{0, 30, -10};
const FRPosition kEndRim{50, 0, 0}, kSideRim{0, 30, 0};

void* g_edge_told;
int HostThatListens(int code, ...) {
  va_list arguments;
  va_start(arguments, code);
  // The argument is read for this code alone, as reading one that wasn't passed, or has another
  // type, is undefined.
  if (code == FRMessageCode(FRMsg::CHAMFIL_POST_MIGRATE_TO_EDGE)) g_edge_told = va_arg(arguments, void*);
  va_end(arguments);
  return 1;
}

}  // namespace

TEST(Chamfils, MeasureTheirBlend) {
  // The cut runs from x = -10 to 50 and 10 deep, which leaves a concave edge at x = -10, z = -10
  // for the second case.
  const Part step = kBlock - Block(60, 60, 10).At(20, 0);
  const FRPosition wall{-10, 0, -4}, floor{20, 0, -10};
  const struct {
    const char* what;
    MOD_BODY body;
    AfrChamfil* (*record_of)(const MOD_BODY&, const FRPosition&, const FRPosition&, const FRPosition&);
    FRPosition blend, side1, side2;
    double first, second;
    int concave;
  } cases[] = {
      {"fillet", Fillet(kBlock, 3, {kEndRim}), RecordOf<AfrFillet>, {49, 0, -1}, kTop, kEnd, 3, 3, 0},
      {"fillet in a corner", Fillet(step, 3, {{-10, 0, -10}}), RecordOf<AfrFillet>, {-9, 0, -9}, floor, wall, 3, 3, 1},
      {"chamfer", Chamfer(kBlock, 2, {kEndRim}), RecordOf<AfrChamfer>, {49, 0, -1}, kTop, kEnd, FR_PI / 4, 2, 0},
      {"flat face", kBlock, RecordOf<AfrFillet>, kTop, kEnd, {-50, 0, -10}, -1, -1, 1},
  };
  for (const auto& c : cases) {
    const std::unique_ptr<AfrChamfil> record(c.record_of(c.body, c.blend, c.side1, c.side2));
    // A fillet gives its radius twice. A chamfer gives its angle, then its setback: pi / 4 and 2.
    // A flat face gives -1 for both.
    EXPECT_NEAR(record->GetParamVal(0), c.first, 1e-6) << c.what;
    EXPECT_NEAR(record->GetParamVal(1), c.second, 1e-6) << c.what;
    record->ComputeConcavity();
    EXPECT_EQ(record->IsConcave(), c.concave) << c.what;
    EXPECT_EQ(record->GetCopyFaceBody().num_faces(), 1) << c.what;
  }
}

TEST(Chamfils, LiveOnTheirFaceOrEdgeUntilTheyAreCleanedUp) {
  // The two filleted rims meet at the corner (50, 30, 0), which makes their faces neighbours.
  const MOD_BODY body = Fillet(kBlock, 3, {kEndRim, kSideRim});
  const MOD_FACE face = FaceAt(body, {49, 0, -1});
  EXPECT_EQ(afr_define_chamfil_attrib_types(body), 0) << "without a prefix";
  // The types can be defined only once a prefix is set, and they are defined before a record is
  // attached.
  MOD_ATTRIB_DEF::define_attrib_prefix("HOST_");
  ASSERT_EQ(afr_define_chamfil_attrib_types(body), 1);

  AfrChamfil* moving = RecordOf<AfrFillet>(body, {49, 0, -1}, kTop, kEnd);
  AfrChamfil* staying = RecordOf<AfrFillet>(body, {0, 29, -1}, kTop, kSide);
  attach_fillet_attrib(face, moving);
  attach_fillet_attrib(FaceAt(body, {0, 29, -1}), staying);
  // Called after both records are attached, so that the neighbour's can be found on its face.
  moving->Initialize();
  ASSERT_EQ(moving->GetAdjacentChamfilsListCount(), 1);
  EXPECT_EQ(moving->GetAdjacentChamfils()[0], staying);
  MODENT_LIST others;
  moving->GetAdjacentNonChamfilFaces(others);
  // The top, the end and the side at y = -30, where the fillet runs out; at its other end lies the
  // second fillet.
  EXPECT_EQ(others.num_ents(), 3);

  const MOD_EDGE edge = EdgeAt(body, {0, -30, 0});
  afr_register_notifications(HostThatListens, nullptr);
  moving->MigrateToEdge(edge);
  afr_register_notifications(nullptr, nullptr);
  EXPECT_EQ(g_edge_told, edge.data());
  EXPECT_EQ(FindFilletAttrib(face), nullptr);
  ASSERT_NE(FindFilletAttrib(edge), nullptr);
  // The record itself moves on to the edge instead of being copied, so the pointer stays good
  // until the clean-up.
  EXPECT_EQ(FindFilletAttrib(edge)->chamfil, moving);
  double x, y, z;
  moving->GetPointOnCreatedEdge(x, y, z);
  EXPECT_EQ(edge.is_on_edge({x, y, z}), 1);

  cleanup_fillet_attrib(body);
  EXPECT_EQ(g_records, 0);
  EXPECT_EQ(FindFilletAttrib(edge), nullptr);
  // Two attributes were put on faces and one came with the edge, which makes 3, although their
  // records are gone already.
  EXPECT_EQ(delete_all_fillet_attribs(), 3);
  afr_remove_chamfil_attrib_types();
  // A prefix left behind would make the check without one fail when the test is repeated in the
  // same process.
  MOD_ATTRIB_DEF::remove_attrib_prefix();
}
