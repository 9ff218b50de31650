#include <gtest/gtest.h>

#include <thread>

#include "tests/solids.h"

namespace {

Part DrilledPlate() {
  return Plate(10) - Drill(6, 5).Pointed(118).At(20, 10);
}

template <class Entity, class Visit>
void VisitPairs(const MODENT_LIST& a, const MODENT_LIST& b, const Visit& visit) {
  ASSERT_EQ(a.num_ents(), b.num_ents());
  for (int i = 0; i < a.num_ents(); ++i) visit(Entity(a[i]), Entity(b[i]));
}

/// An attribute that goes with its face to copies, or not.
class Mark : public MOD_ATTRIB {
 public:
  Mark(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type, bool travels)
      : MOD_ATTRIB(entity, type), m_travels(travels) {}
  MOD_ATTRIB* clone(bool) const override { return m_travels ? new Mark(*this) : nullptr; }

 private:
  bool m_travels;
};

/// An attribute that keeps the face on which it hangs.
class Keeper : public MOD_ATTRIB {
 public:
  Keeper(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type, int& deleted)
      : MOD_ATTRIB(entity, type), m_kept(entity), m_deleted(deleted) {}
  ~Keeper() override { ++m_deleted; }

 private:
  MOD_ENT m_kept;
  int& m_deleted;
};

}  // namespace

TEST(Copy, IsTheSameBodyInTheSameOrder) {
  MOD_BODY body = DrilledPlate();
  body.SetSuppressionOrderType(eFRDeleteFaceOption::modelerOnly);
  body.SetRemoveFaceFlag(0);
  MOD_BODY copy = body.copy();
  EXPECT_NE(copy, body);
  EXPECT_EQ(copy.GetSuppressionOrderType(), eFRDeleteFaceOption::modelerOnly);
  EXPECT_EQ(copy.GetRemoveFaceFlag(), 0);

  MODENT_LIST faces[2], edges[2], vertices[2], coedges[2];
  body.all_faces(faces[0]), copy.all_faces(faces[1]);
  body.all_edges(edges[0]), copy.all_edges(edges[1]);
  body.all_vertices(vertices[0]), copy.all_vertices(vertices[1]);
  VisitPairs<MOD_FACE>(faces[0], faces[1], [&](const MOD_FACE& a, const MOD_FACE& b) {
    EXPECT_EQ(a.sense(), b.sense());
    EXPECT_EQ(a.get_box(), b.get_box());
    EXPECT_EQ(b.body(), copy);
    a.GetAllCoedges(coedges[0]), b.GetAllCoedges(coedges[1]);
  });
  VisitPairs<MOD_COEDGE>(coedges[0], coedges[1], [&](const MOD_COEDGE& a, const MOD_COEDGE& b) {
    EXPECT_EQ(a.sense(), b.sense());
    EXPECT_EQ(a.start_pos(), b.start_pos());
    EXPECT_EQ(a.mid_norm(), b.mid_norm());
    EXPECT_EQ(a.owner_face_partner().get_box(), b.owner_face_partner().get_box());
  });
  VisitPairs<MOD_EDGE>(edges[0], edges[1], [](const MOD_EDGE& a, const MOD_EDGE& b) {
    EXPECT_EQ(a.sense(), b.sense());
    EXPECT_EQ(a.mid_pos(), b.mid_pos());
  });
  VisitPairs<MOD_VERTEX>(vertices[0], vertices[1], [](const MOD_VERTEX& a, const MOD_VERTEX& b) {  //
    EXPECT_EQ(a.get_point(), b.get_point());
  });

  const double volume = VolumeOf(body);
  body.delete_body();
  EXPECT_DOUBLE_EQ(VolumeOf(copy), volume);
  copy.delete_body();
}

TEST(Copy, CarriesTheAttributesThatTravel) {
  MOD_BODY body = Block(1, 1, 1);
  MOD_ATTRIB_DEF* stays = MOD_ATTRIB_DEF::define_attrib_type("stays", body);
  MOD_ATTRIB_DEF* travels = MOD_ATTRIB_DEF::define_attrib_type("travels", body);
  new Mark(body.face(), *stays, false);
  new Mark(body.face(), *travels, true);
  MOD_BODY copy = body.copy();
  EXPECT_EQ(MOD_ATTRIB::find_attrib(copy.face(), stays), nullptr);
  ASSERT_NE(MOD_ATTRIB::find_attrib(copy.face(), travels), nullptr);
  EXPECT_NE(MOD_ATTRIB::find_attrib(copy.face(), travels), MOD_ATTRIB::find_attrib(body.face(), travels));
  copy.delete_body();
  MOD_ATTRIB_DEF::remove_attrib_type(stays);
  MOD_ATTRIB_DEF::remove_attrib_type(travels);
}

TEST(Attributes, ThatKeepTheirFaceGoOnceWithTheirType) {
  const MOD_BODY body = Plate(10) - Drill(6, 10);
  MOD_ATTRIB_DEF* type = MOD_ATTRIB_DEF::define_attrib_type("keeps", body);
  int deleted = 0;
  new Keeper(FaceAt(body, {3, 0, -5}), *type, deleted);
  MilEulerOperators::DeleteEdgeMergeFaces(EdgeAt(body, {3, 0, 0}), FaceAt(body, {3, 0, -5}));
  EXPECT_EQ(deleted, 0);
  MOD_ATTRIB_DEF::remove_attrib_type(type);
  EXPECT_EQ(deleted, 1);
}

/// A host with threads keeps one lock around its calls, but its lists end where their scope does.
TEST(Handles, MayEndWhileAnotherThreadIsInACall) {
  MOD_BODY block = Block(1, 1, 1);
  std::thread other;
  for (int round = 0; round < 10; ++round) {
    std::vector<MODENT_LIST> lists(300);
    for (MODENT_LIST& entities : lists) {
      MOD_BODY copy = block.copy();
      for (const MOD_BODY& body : {block, copy}) body.all_faces(entities), body.all_edges(entities);
      copy.delete_body();
    }
    if (other.joinable()) other.join();
    other = std::thread([lists = std::move(lists)]() mutable { lists.clear(); });
  }
  other.join();
  EXPECT_DOUBLE_EQ(VolumeOf(block), 1);
  block.delete_body();
}

TEST(Transform, KeepsTheParametersOfSurfacesAndCurves) {
  const MOD_BODY body = DrilledPlate();
  const FRTransf motion = GetRotateTransf(1, FRVector(1, 2, 3)) * GetTranslateTransf({5, -7, 9});
  MOD_BODY moved = body.copy();
  ASSERT_EQ(moved.transform(motion), 1);
  EXPECT_NEAR(VolumeOf(moved), VolumeOf(body), 1e-8);

  MODENT_LIST faces[2], edges[2];
  body.all_faces(faces[0]), moved.all_faces(faces[1]);
  body.all_edges(edges[0]), moved.all_edges(edges[1]);
  VisitPairs<MOD_FACE>(faces[0], faces[1], [&](const MOD_FACE& a, const MOD_FACE& b) {
    double u, v;
    FRPosition back;
    const FRPosition inside = b.get_point_on_face();
    ASSERT_EQ(b.geometry().param(inside, u, v), 1);
    a.geometry().eval_UVparam(u, v, &back);
    EXPECT_EQ(back * motion, inside);
  });
  VisitPairs<MOD_EDGE>(edges[0], edges[1], [&](const MOD_EDGE& a, const MOD_EDGE& b) {
    EXPECT_EQ(a.mid_pos() * motion, b.mid_pos());
    EXPECT_EQ(a.start_pos() * motion, b.start_pos());
  });
  moved.delete_body();
}

TEST(Transform, AlignsAnAxisWithX) {
  const FRPosition point(3, 4, 5);
  for (const FRUnitVector axis : {FRUnitVector(1, 0, 0), {-1, 0, 0}, {0, 0, 1}, {0, -1, 0}, {1, -2, 3}}) {
    MOD_BODY pin = Cylinder(2, 7).Facing(axis.x(), axis.y(), axis.z()).At(3, 4, 5);
    FRTransf toOrigin, toX;
    ASSERT_EQ(pin.alignToAxis(point, axis, toOrigin, toX), 1);
    EXPECT_EQ(pin.get_box(), FRBox({-7, -1, -1}, {0, 1, 1}));
    EXPECT_EQ(point * toOrigin, FRPosition());
    EXPECT_EQ(FRVector(axis) * toX, FRXAxis);
  }
  MOD_BODY pin = Cylinder(2, 7);
  FRTransf unused;
  EXPECT_EQ(pin.alignToAxis(point, FRNullUnitVector, unused, unused), 0);
}

TEST(Reverse, TurnsABodyInsideOutAndBack) {
  MOD_BODY body = DrilledPlate();
  const double volume = VolumeOf(body);
  const MOD_FACE top = FaceAt(body, {0, 0, 0});
  const MOD_COEDGE side = top.loop().start();
  const MOD_COEDGE next = side.next();
  body.reverse();
  EXPECT_DOUBLE_EQ(VolumeOf(body), -volume);
  EXPECT_EQ(top.planar_normal(), -FRZAxis);
  EXPECT_EQ(side.previous(), next);
  EXPECT_EQ(side.edge().coedge().sense(), 1);
  body.reverse();
  EXPECT_DOUBLE_EQ(VolumeOf(body), volume);
  EXPECT_EQ(side.next(), next);
}

TEST(DeadBodies, BehaveAsNull) {
  MOD_BODY body = Block(1, 1, 1);
  const MOD_FACE face = body.face();
  MOD_BODY other = body;
  body.delete_body();
  for (MOD_BODY dead : {other, MOD_BODY()}) {
    dead.delete_body();
    double volume = 5;
    MODENT_LIST faces;
    EXPECT_EQ(dead.isNULL(), 1);
    EXPECT_EQ(dead.volume(volume), 0);
    EXPECT_EQ(volume, 5);
    EXPECT_EQ(dead.all_faces(faces), 0);
    EXPECT_EQ(dead.num_faces(), 0);
    EXPECT_EQ(dead.copy().isNULL(), 1);
    EXPECT_EQ(dead.transform(FRTransf()), 0);
    EXPECT_TRUE(dead.get_box().is_empty());
  }
  EXPECT_EQ(face.isNULL(), 0);
  EXPECT_EQ(face.is_live(), 0);
}
