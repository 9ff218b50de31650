#include <gtest/gtest.h>

#include "fr/suppression.h"
#include "tests/solids.h"

namespace {

bool LiesOn(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i)
    if (MOD_FACE(faces[i]).get_shortest_distance(point) < 1e-5) return true;
  return false;
}

/// The faces that a part has and the same part without the feature hasn't.
AFREntList<FRFACE> FeatureFaces(const MOD_BODY& body, const MOD_BODY& without) {
  MODENT_LIST faces;
  body.all_faces(faces);
  AFREntList<FRFACE> feature;
  for (int i = 0; i < faces.num_ents(); ++i)
    if (!LiesOn(without, MOD_FACE(faces[i]).get_point_on_face())) feature.Append(faces[i]);
  return feature;
}

int Remove(MOD_BODY& body, const AFREntList<FRFACE>& faces, eFRDeleteFaceOption route) {
  FRVolumeFeature feature(faces, {}, FRVolumeType::neither);
  body.SetSuppressionOrderType(route);
  return FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls());
}

struct Removal {
  const char* what;
  Part with, without;
};

std::vector<Removal> Removals() {
  const Part plate = Plate(10), shaft = Cylinder(20, 60), ball = Sphere(30);
  const Part pocket = plate - Block(30, 20, 6);
  return {
      {"through hole", plate - Drill(6, 20), plate},
      {"drilled hole", plate - Drill(6, 5).Pointed(118), plate},
      {"pocket with a filleted floor", plate - Fillet(Block(30, 20, 6), 2), plate},
      {"pocket with an island", pocket + Cylinder(8, 6), plate},
      {"boss", plate + Cylinder(12, 8).At(0, 0, 8), plate},
      {"hole across an edge", plate - Drill(8, 20).At(50, 10), plate},
      {"slot", plate - Block(8, 80, 4), plate},
      {"corner step", plate - Block(20, 20, 4).At(50, 30), plate},
      {"fillet on an edge", Fillet(plate, 2, {{50, 0, 0}}), plate},
      {"fillets round the top", Fillet(plate, 2, {{50, 0, 0}, {-50, 0, 0}, {0, 30, 0}, {0, -30, 0}}), plate},
      {"chamfered mouth", Chamfer(plate - Drill(6, 20), 1, {{3, 0, 0}}), plate - Drill(6, 20)},
      {"chamfers round a pocket's mouth", Chamfer(pocket, 1, {{15, 0, 0}, {-15, 0, 0}, {0, 10, 0}, {0, -10, 0}}),
       pocket},
      {"groove round a shaft", shaft - (Cylinder(30, 5) - Cylinder(16, 5)).At(0, 0, -20), shaft},
      {"flat on a shaft", shaft - Block(4, 40, 80).At(10, 0, 10), shaft},
      {"slot across a shaft's end", shaft - Block(6, 40, 8), shaft},
      {"hole in a ball", ball - Drill(4, 20).At(0, 0, 15), ball},
  };
}

}  // namespace

TEST(RemoveFeature, BySurfacesAround) {
  for (const Removal& removal : Removals()) {
    MOD_BODY body = removal.with;
    const MOD_BODY without = removal.without;
    ASSERT_TRUE(Remove(body, FeatureFaces(body, without), eFRDeleteFaceOption::smartOnly)) << removal.what;
    EXPECT_NEAR(VolumeOf(body), VolumeOf(without), 1e-4) << removal.what;
    EXPECT_EQ(body.num_faces(), without.num_faces()) << removal.what;
    EXPECT_TRUE(body.check()) << removal.what;
  }
}

// What cuts into other features leaves neighbours that don't simply run on until they meet.
TEST(RemoveFeature, AmongOthers) {
  const Part plate = Plate(10), shaft = Cylinder(30, 60);
  const Part crossed = plate - Block(200, 8, 6).At(0, 8) + Block(8, 18, 4).At(6, -6, 3);
  const Part holed = plate - Drill(12, 3).Pointed(118).At(5, 0), post = plate + Cylinder(6, 7).At(20, -5, 6);
  const Part scooped = plate - Sphere(13).At(-45, -29.5, -0.13);
  const Removal removals[] = {
      {"groove along a shaft's side", shaft - Drill(6, 60).At(14, 0), shaft},
      {"ball cut over a slot and a pad", crossed - Sphere(16).At(5, 9), crossed},
      {"slot that touches a blind hole", holed - Block(12, 200, 6).At(-6.5, 0), holed},
      {"pocket that undercuts a boss", post - Block(28, 28, 8).At(8, -1), post},
      {"step across a ball cut that goes round its pole", scooped - Block(15, 200, 3).At(-45, 0), scooped},
      {"hole that touches a side", plate - Drill(7, 20).At(0, 31.5), plate},
  };
  for (const Removal& removal : removals) {
    MOD_BODY body = removal.with;
    const MOD_BODY without = removal.without;
    ASSERT_TRUE(Remove(body, FeatureFaces(body, without), eFRDeleteFaceOption::smartFirst)) << removal.what;
    EXPECT_NEAR(VolumeOf(body), VolumeOf(without), 1e-4) << removal.what;
    EXPECT_EQ(body.num_faces(), without.num_faces()) << removal.what;
    EXPECT_TRUE(body.check()) << removal.what;
  }
}

TEST(RemoveFeature, RefusalLeavesTheBody) {
  const Part pin = Plate(10) + Cylinder(12, 8).At(0, 0, 8);
  MOD_BODY body = pin;
  const MOD_FACE side = FaceAt(body, {50, 0, -5}), top = FaceAt(body, {20, 20, 0});
  const double volume = VolumeOf(body);
  AFREntList<FRFACE> faces;
  faces.Append(side);
  EXPECT_FALSE(Remove(body, faces, eFRDeleteFaceOption::smartOnly)) << "opposite sides never meet";
  EXPECT_EQ(VolumeOf(body), volume);
  EXPECT_TRUE(side.is_live() && top.is_live() && body.check());
  EXPECT_FALSE(FRSuppressor().DeleteFaces(body, nullptr, FRDeleteFacesControls()));
  EXPECT_FALSE(Remove(body, faces, static_cast<eFRDeleteFaceOption>(7))) << "no such order";
}

TEST(RemoveFeature, HandsBackTheVolume) {
  const struct {
    const char* what;
    Part with, without;
    FRVolumeType type;
  } cases[] = {
      {"hole", Plate(10) - Drill(6, 5), Plate(10), FRVolumeType::depression},
      {"slot", Plate(10) - Block(8, 80, 4), Plate(10), FRVolumeType::depression},
      {"boss", Plate(10) + Block(8, 8, 5).At(0, 0, 5), Plate(10), FRVolumeType::protrusion},
  };
  for (const auto& c : cases) {
    MOD_BODY body = c.with, solid, alone;
    const MOD_BODY without = c.without;
    const double taken = std::abs(VolumeOf(body) - VolumeOf(without));
    FRVolumeFeature feature(FeatureFaces(body, without), {}, c.type);
    EXPECT_TRUE(FRSuppressor().CreateSolidFromFaces(body, &feature, alone, 0)) << c.what;
    EXPECT_NEAR(VolumeOf(alone), taken, 1e-6) << c.what << ", body kept";
    ASSERT_TRUE(FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls(), &solid)) << c.what;
    EXPECT_NEAR(VolumeOf(solid), taken, 1e-6) << c.what;
    solid.delete_body();
    alone.delete_body();
  }
}
