#include <gtest/gtest.h>

#include "fr/ribs.h"
#include "tests/solids.h"

namespace {

class Ribs {
 public:
  Ribs() = default;
  explicit Ribs(const MOD_BODY& body, const FRRibControls& controls = {}) {
    EXPECT_TRUE(RfrRecognizeRibs(body, list, controls).ok());
  }
  ~Ribs() { RfrCleanupList(list); }

  AFRList<FRRibFeature*> list;
};

/// A plate between two walls, which a rib may join.
Part Trough() {
  return Plate(10) - Block(80, 60, 6);
}

/// 3 thick and 4 high, from wall to wall.
Part Rib() {
  return Block(80, 3, 4).At(0, 0, -2);
}

/// The upright edges between a rib and the walls.
std::initializer_list<FRPosition> AtWalls() {
  static const std::initializer_list<FRPosition> edges = {
      {40, 1.5, -4}, {40, -1.5, -4}, {-40, 1.5, -4}, {-40, -1.5, -4}};
  return edges;
}

FRRibControls With(void (FRRibControls::*set)(int), int value = 1) {
  FRRibControls controls;
  (controls.*set)(value);
  return controls;
}

}  // namespace

TEST(Ribs, AreFoundWhereAThinWallStands) {
  const Part wide = Block(80, 12, 4).At(0, 0, -2);
  const Part hollow = Plate(10) - Block(3, 30, 4);
  const Part ring = Plate(10) + (Cylinder(30, 8) - Cylinder(24, 8)).At(0, 0, 8);
  const Part drafted = Plate(10) + (Block(40, 5, 8).At(0, 0, 8) - Block(90, 40, 9).Facing(0, -10, -1).At(0, 1.5, 8) -
                                    Block(90, 40, 9).Facing(0, 10, -1).At(0, -1.5, 8));
  const FRRibControls rounded = With(&FRRibControls::SetAllowFillets);
  FRRibControls roundedAndBent = rounded;
  roundedAndBent.SetAllowNonPlanarRibs(1);
  const struct {
    const char* what;
    Part part;
    FRRibControls controls;
    int count;
    double thickness;
  } cases[] = {
      {"from wall to wall", Trough() + Rib(), {}, 1, 3},
      {"free at both ends", Plate(10) + Block(40, 3, 8).At(0, 0, 8), {}, 1, 3},
      {"too wide", Trough() + wide, {}, 0, 0},
      {"a bare plate", Plate(20), {}, 0, 0},
      {"a groove is none", hollow, {}, 0, 0},
      {"a groove when grooves are wanted", hollow, With(&FRRibControls::SetDepression), 1, 3},
      {"with a rounded top", Fillet(Trough() + Rib(), 1, {{0, 1.5, -2}, {0, -1.5, -2}}), rounded, 1, 3},
      {"with a top rounded on one side", Fillet(Trough() + Rib(), 1, {{0, 1.5, -2}}), rounded, 1, 3},
      {"drafted, with a rounded top", Fillet(drafted, 1, {{0, 1.5, 8}, {0, -1.5, 8}}), rounded, 1, 3},
      {"drafted, with a top rounded on one side", Fillet(drafted, 1, {{0, 1.5, 8}}), rounded, 1, 3},
      {"a ring with a rounded top", Fillet(ring, 1, {{15, 0, 8}, {12, 0, 8}}), roundedAndBent, 1, 3},
      {"too wide under a rounded top", Fillet(Trough() + wide, 2, {{0, 6, -2}, {0, -6, -2}}), rounded, 0, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const Ribs ribs(c.part, c.controls);
    ASSERT_EQ(ribs.list.Count(), c.count);
    for (const FRRibFeature* rib : ribs.list) EXPECT_NEAR(rib->GetRibParam()->GetRibThickness(), c.thickness, 1e-9);
  }
}

TEST(Ribs, TellThatOneSideLeans) {
  const Part free = Block(40, 3, 8).At(0, 0, 8), wedge = Block(60, 60, 5).Facing(0, -8, -1).At(0, 1.5);
  const Ribs even(Plate(10) + free), uneven(Plate(10) + (free - wedge));
  ASSERT_EQ(even.list.Count(), 1);
  ASSERT_EQ(uneven.list.Count(), 1);
  EXPECT_FALSE(even.list[0]->UnEqualDraft());
  EXPECT_TRUE(uneven.list[0]->UnEqualDraft());
}

TEST(Ribs, GoFromTheBody) {
  const Part free = Block(40, 3, 8).At(0, 0, 8), ring = (Cylinder(30, 8) - Cylinder(26, 8)).At(0, 0, 8);
  FRRibControls bent = With(&FRRibControls::SetAllowNonPlanarRibs), roundedAndBent = bent;
  roundedAndBent.SetAllowFillets(1);
  const struct {
    const char* what;
    Part part, without;
    FRRibControls controls;
    int open_edges;
  } cases[] = {
      {"from wall to wall", Trough() + Rib(), Trough(), {}, 1},
      {"free at both ends", Plate(10) + free, Plate(10), {}, 3},
      {"two", Trough() + Rib() + Rib().At(0, 15, -2), Trough(), {}, 1},
      {"with fillets at its foot", Fillet(Trough() + Rib(), 1, {{0, 1.5, -6}, {0, -1.5, -6}}), Trough(),
       With(&FRRibControls::SetAllowFillets), 1},
      {"with fillets towards the walls", Fillet(Trough() + Rib(), 1, AtWalls()), Trough(),
       With(&FRRibControls::SetAllowFillets), -1},
      {"from wall to wall, rounded all over", Fillet(Trough() + Rib(), 0.5), Fillet(Trough(), 0.5),
       With(&FRRibControls::SetAllowFillets), -1},
      {"free, rounded all over", Fillet(Plate(10) + free, 0.5), Fillet(Plate(10), 0.5),
       With(&FRRibControls::SetAllowFillets), -1},
      {"drilled", Plate(10) + free - Drill(4, 10).Facing(0, 1, 0).At(5, 5, 4), Plate(10),
       With(&FRRibControls::SetConsiderEndFacesWithInternalLoops), -1},
      {"drilled, with bevelled mouths",
       Chamfer(Plate(10) + free - Drill(4, 10).Facing(0, 1, 0).At(5, 5, 4), 0.5, {{5, 1.5, 6}, {5, -1.5, 6}}),
       Plate(10), With(&FRRibControls::SetConsiderEndFacesWithInternalLoops), -1},
      {"a groove is filled", Plate(10) - Block(3, 60, 4), Plate(10), With(&FRRibControls::SetDepression), 1},
      {"half a ring", Plate(10) + ((Cylinder(30, 8) - Cylinder(24, 8)).At(0, 0, 8) - Block(40, 40, 8).At(20, 0, 8)),
       Plate(10), bent, 3},
      {"half a ring, rounded",
       Fillet(Plate(10) + (ring - Block(40, 40, 8).At(20, 0, 8)), 0.5,
              {{-15, 0, 8}, {-13, 0, 8}, {0, 14, 8}, {0, -14, 8}, {0, 13, 4}, {0, 15, 4}, {0, -13, 4}, {0, -15, 4}}),
       Plate(10), roundedAndBent, -1},
      {"a ring with a rounded top", Fillet(Plate(10) + ring, 0.5, {{15, 0, 8}, {13, 0, 8}}), Plate(10), roundedAndBent,
       -1},
      {"a ring in halves", InHalves(Plate(10) + ring), Plate(10), bent, -1},
      {"most of a ring in halves", InHalves(Plate(10) + (ring - Block(20, 20, 8).At(10, 10, 8))), Plate(10), bent, -1},
      {"a ring", Plate(10) + ring, Plate(10), bent, -1},
  };
  FRRibSuppressionControls controls;
  controls.SetAllowSingleSupportFlag(1);
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    const double before = VolumeOf(body);
    Ribs ribs(body, c.controls);
    EXPECT_TRUE(RfrSuppressRibs(body, ribs.list, controls).ok());
    EXPECT_NEAR(VolumeOf(body), VolumeOf(c.without), 1e-6);
    EXPECT_TRUE(body.check());
    double removed = 0;
    for (const FRRibFeature* rib : ribs.list) {
      EXPECT_TRUE(rib->IsSuppressed());
      removed += VolumeOf(rib->GetFeatureSolid());
      if (c.open_edges < 0) continue;
      const FRRibProfile* profile = rib->GetRibProfile();
      ASSERT_TRUE(profile);
      EXPECT_EQ(profile->GetRibProfileEdgeList().Count(), 4);
      EXPECT_EQ(profile->GetRibOpenEdgeList().Count(), c.open_edges);
      for (const FRRibProfileEdge* edge : profile->GetRibProfileEdgeList()) {
        double width[3];
        edge->GetRibWidth(width);
        EXPECT_NEAR(width[0] + width[1] + width[2], 9, 1e-9);
      }
    }
    EXPECT_NEAR(removed, std::abs(before - VolumeOf(c.without)), 1e-6);
  }
}

/// Each is found as two halves. The first pair to go leaves one long rib of the other.
TEST(Ribs, GoWhereTheyCross) {
  const MOD_BODY body = Trough() + Rib() + Block(3, 60, 4).At(10, 0, -2);
  const double before = VolumeOf(body);
  Ribs ribs(body);
  ASSERT_EQ(ribs.list.Count(), 4);
  FRRibSuppressionControls controls;
  controls.SetAllowSharedFacesFlag(1);
  EXPECT_TRUE(RfrSuppressRibs(body, ribs.list, controls).ok());
  EXPECT_NEAR(VolumeOf(body), VolumeOf(Trough()), 1e-6);
  double removed = 0;
  for (const FRRibFeature* rib : ribs.list) {
    EXPECT_EQ(rib->IsSuppressed(), !rib->GetFeatureSolid().isNULL()) << "what goes has a solid";
    if (rib->IsSuppressed()) removed += VolumeOf(rib->GetFeatureSolid());
  }
  EXPECT_NEAR(removed, before - VolumeOf(Trough()), 1e-6);
}

/// With a record among them that was never filled.
TEST(Ribs, GoWhateverElseTheListHolds) {
  const MOD_BODY body = Trough() + Rib();
  Ribs ribs(body);
  ribs.list.Append(new FRRibFeature);
  for (FRRibFeature* rib : ribs.list) rib->SetSuppressFlag(1);
  EXPECT_TRUE(RfrSuppressRibs(body, ribs.list).ok());
  EXPECT_NEAR(VolumeOf(body), VolumeOf(Trough()), 1e-6);
}

// Their top is one face, and many others are around.
TEST(Ribs, GoWhereTheyCrossInAHousing) {
  const Part housing = Plate(40, 100, 80) - Block(90, 70, 35), field = Block(43, 33, 20);
  const MOD_BODY body = Plate(40, 100, 80) - Block(90, 70, 15) - field.At(23.5, 18.5, -15) -
                        field.At(-23.5, 18.5, -15) - field.At(23.5, -18.5, -15) - field.At(-23.5, -18.5, -15);
  Ribs ribs(body);
  FRRibSuppressionControls controls;
  controls.SetAllowSharedFacesFlag(1);
  EXPECT_TRUE(RfrSuppressRibs(body, ribs.list, controls).ok());
  EXPECT_NEAR(VolumeOf(body), VolumeOf(housing), 1e-6);
}

TEST(Ribs, StayWhenTheyMust) {
  const struct {
    const char* what;
    int single_support, flag, goes;
  } cases[] = {
      {"one support, undecided", 0, -1, 0},
      {"one support allowed", 1, -1, 1},
      {"decided against", 1, 0, 0},
      {"decided for", 0, 1, 1},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = Plate(10) + Block(40, 3, 8).At(0, 0, 8);
    Ribs ribs(body);
    ASSERT_EQ(ribs.list.Count(), 1);
    ribs.list[0]->SetSuppressFlag(c.flag);
    FRRibSuppressionControls controls;
    controls.SetAllowSingleSupportFlag(c.single_support);
    EXPECT_TRUE(RfrSuppressRibs(body, ribs.list, controls).ok());
    EXPECT_EQ(ribs.list[0]->IsSuppressed(), c.goes);
    EXPECT_EQ(body.num_faces(), c.goes ? 6 : 11);
  }
}

/// The strip below a notch has the plate's bottom for a side. Without that the hole is filled, and the plate heavier.
TEST(Ribs, StayWhenThePartWouldGrow) {
  const MOD_BODY body = Plate(20) - Block(14, 4, 9).At(0, 30, -5) - Block(14, 14, 24).At(30, -10);
  Ribs ribs(body, With(&FRRibControls::SetAllowAsymmetricSides));
  ASSERT_GT(ribs.list.Count(), 0);
  FRRibSuppressionControls controls;
  controls.SetAllowSingleSupportFlag(1);
  controls.SetAllowSharedFacesFlag(1);
  const double before = VolumeOf(body);
  EXPECT_TRUE(RfrSuppressRibs(body, ribs.list, controls).ok());
  EXPECT_EQ(VolumeOf(body), before);
}

TEST(Ribs, ShareATopThatGoesOnBeyondThem) {
  const Part flush = Plate(10) - Block(80, 28.5, 6).At(0, 15.75) - Block(80, 28.5, 6).At(0, -15.75);
  for (const Part& part : {flush, Fillet(flush, 1, AtWalls())}) {
    const Ribs ribs(part, With(&FRRibControls::SetAllowFillets));
    ASSERT_EQ(ribs.list.Count(), 1);
    EXPECT_EQ(ribs.list[0]->GetRibSharedFaces().Count(), 1);
  }
}

TEST(Ribs, AreFoundFromAnyOfTheirFaces) {
  const MOD_BODY body = Trough() + Rib() + Rib().At(0, 15, -2);
  for (const FRPosition& picked : {FRPosition(0, 0, -2), FRPosition(0, 1.5, -4), FRPosition(0, -1.5, -4)}) {
    for (const auto order :
         {SelectedFaceType::bySize, SelectedFaceType::pickedFirst, SelectedFaceType::neighboursFirst}) {
      FRRibControls controls;
      controls.SetSelectedFaceType(order);
      AFREntList<FRFACE> faces;
      faces.Append(FaceAt(body, picked));
      Ribs ribs;
      EXPECT_TRUE(RfrRecognizeRibsLocal(body, faces, ribs.list, controls).ok());
      ASSERT_EQ(ribs.list.Count(), 1);
      double point[3], normal[3];
      ribs.list[0]->GetRibParam()->GetRibMidPlane(point, normal);
      EXPECT_NEAR(point[1], 0, 1e-9);
    }
  }
}

TEST(Ribs, AreFoundAgainByMarksOnTheirEdges) {
  EXPECT_TRUE(RfrInitialiseSession().ok());
  const MOD_BODY body = Trough() + Rib();
  const Ribs ribs(body);
  ASSERT_EQ(ribs.list.Count(), 1);
  const MOD_COEDGE root(ribs.list[0]->GetRibSupportCoedges()[0]);
  EXPECT_FALSE(QueryFRRibEdgeAttrib(root.edge())) << "recognition leaves none";
  FRRibEdgeAttribute* const mark = AttachFRRibEdgeAttrib(root.edge());
  mark->SetCoedge(root);
  EXPECT_EQ(AttachFRRibEdgeAttrib(root.edge()), mark) << "an edge has one";
  EXPECT_TRUE(QueryFRRibEdgeAttrib(root.edge())->GetCoedge() == root);
  RemoveFRRibEdgeAttrib(root.edge());
  EXPECT_FALSE(QueryFRRibEdgeAttrib(root.edge()));
  AttachFRRibEdgeAttrib(root.edge());
  EXPECT_TRUE(RfrTerminateSession().ok());
  EXPECT_FALSE(QueryFRRibEdgeAttrib(root.edge())) << "marks go with the session";
  EXPECT_TRUE(RfrTerminateSession().ok());
}
