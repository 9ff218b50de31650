/*
 * Checks which route FRSuppressor takes for the order set on a body, and what a refusal leaves
 * behind. Whether a volume comes back tells the smart route from the others. Refusals are provoked
 * with faces that can't be healed over, with faces of a copy or of a deleted body, and with a pin
 * whose removal would leave two pieces. Snapshots, and in one test a mark on a face, show that the
 * body stayed the same one and not just a similar one.
 */
#include <gtest/gtest.h>

#include "tests/modeler/snapshot.h"
#include "tests/suppression/removal.h"

namespace {

int Remove(MOD_BODY& body, const Part& without, int order, MOD_BODY* solid = nullptr) {
  // The order is a plain number and is cast here, so the tests can loop over orders and also try
  // 7, with which no removal is expected.
  body.SetSuppressionOrderType(static_cast<eFRDeleteFaceOption>(order));
  FRVolumeFeature feature = FeatureOf(body, without);
  return FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls(), solid);
}

/// A mark that a host put on a face.
class Mark : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  ~Mark() override = default;
};

}  // namespace

// The smart route alone hands back a volume.
TEST(Routes, FollowTheOrderOfTheBody) {
  const Part plate = Plate(10), drilled = plate - Drill(6, 20);
  const struct {
    int order;
    int modelerWished;
    bool drillsClosed, bySmartRoute, worksWithoutModeler;
  } cases[] = {
      {0, 0, true, true, true}, {0, 1, true, false, true}, {1, 0, true, true, true},    {2, 0, true, false, false},
      {3, 0, true, true, true}, {4, 0, true, false, true}, {7, 0, false, false, false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << "order " << c.order << ", modeler wished: " << c.modelerWished);
    MOD_BODY hole = drilled, noModeler = drilled, solid;
    // This switch is global. With order 0 it turns the removal away from the smart route: the hole
    // still closes, but no volume comes back.
    chamferSupressionThruSM = c.modelerWished;
    EXPECT_EQ(Remove(hole, plate, c.order, &solid), c.drillsClosed);
    EXPECT_EQ(!solid.isNULL(), c.bySmartRoute);

    noModeler.SetSuppressionOrderType(static_cast<eFRDeleteFaceOption>(c.order));
    // Takes the modeler's own face removal out of play. Orders 2 and 7 are then expected to fail,
    // the others in the table to work.
    noModeler.SetRemoveFaceFlag(0);
    FRVolumeFeature feature = FeatureOf(noModeler, plate);
    MOD_BODY volume;
    EXPECT_EQ(FRSuppressor().DeleteFacesAndCreateSolid(noModeler, &feature, FRDeleteFacesControls(), volume),
              c.worksWithoutModeler);
    // Reset for the tests that follow. The checks above are EXPECTs, which don't leave the
    // function, so a failure can't skip this line.
    chamferSupressionThruSM = 0;
    solid.delete_body();
    volume.delete_body();
  }
}

TEST(Routes, RefusalLeavesTheBody) {
  const Part plate = Plate(10), shaft = Cylinder(40, 70);
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
    std::vector<int> orders;
  } cases[] = {
      {"opposite sides never meet", plate, {{50, 0, -5}}, {0, 1, 2, 3, 4}},
      {"a piece cut off would end inside the shaft",
       shaft - Block(6, 60, 70).At(10, 0),
       {{7, 0, -30}, {13, 0, -30}},
       {1}},
  };
  // The type has to exist before a mark is made and may go only after the loop, when the marks,
  // local to each round, are destroyed.
  MOD_ATTRIB_DEF* type = MOD_ATTRIB_DEF::define_attrib_type("MARK", MOD_ENT());
  for (const auto& c : cases)
    for (const int order : c.orders) {
      SCOPED_TRACE(testing::Message() << c.what << ", order " << order);
      MOD_BODY body = c.part, solid;
      AFREntList<FRFACE> faces;
      for (const FRPosition& point : c.faces) faces.Append(FaceAt(body, point));
      // The mark goes on before the snapshot, so that the two snapshots are taken of the same
      // marked body.
      const Mark mark(faces[0], *type);
      const std::string before = Snapshot(body);
      body.SetSuppressionOrderType(static_cast<eFRDeleteFaceOption>(order));
      FRVolumeFeature feature(faces, {}, FRVolumeType::depression);
      EXPECT_FALSE(FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls(), &solid));
      EXPECT_FALSE(FRSuppressor().DeleteFacesAndCreateSolid(body, &feature, FRDeleteFacesControls(), solid));
      EXPECT_FALSE(FRSuppressor().DeleteFaces(body, nullptr, FRDeleteFacesControls()));
      EXPECT_TRUE(solid.isNULL());
      EXPECT_TRUE(Snapshot(body) == before);
      // Compares addresses: a body restored from a copy could match the snapshot, but wouldn't
      // carry this very mark on this very face.
      EXPECT_EQ(MOD_ATTRIB::find_attrib(faces[0], type), &mark);
    }
  MOD_ATTRIB_DEF::remove_attrib_type(type);
}

// A copy looks like its original, and a host easily mixes up their faces.
TEST(Routes, RefuseFacesThatAreNotTheBodysOwn) {
  const Part plate = Plate(10), drilled = plate - Drill(6, 20);
  MOD_BODY original = drilled, gone = drilled, solid;
  const MOD_BODY copy = original.copy();
  // The faces of the second body are collected while it still exists. Once it is deleted,
  // `formerHole` names faces that are gone.
  FRVolumeFeature hole = FeatureOf(original, plate), formerHole = FeatureOf(gone, plate);
  gone.delete_body();
  const struct {
    const char* what;
    MOD_BODY body;
    FRVolumeFeature* feature;
  } cases[] = {{"of the original", copy, &hole}, {"of no body", MOD_BODY(), &hole}, {"gone", original, &formerHole}};
  const std::string before = Snapshot(original), copied = Snapshot(copy);
  for (const auto& c : cases) {
    EXPECT_FALSE(FRSuppressor().DeleteFaces(c.body, c.feature, {})) << c.what;
    EXPECT_FALSE(FRSuppressor().DeleteFacesAndCreateSolid(c.body, c.feature, {}, solid)) << c.what;
    EXPECT_FALSE(FRSuppressor().CreateSolidFromFaces(c.body, c.feature, solid, 0)) << c.what;
    EXPECT_FALSE(FRSmartSuppressor().SuppressFeature(c.body, c.feature, {}, solid)) << c.what;
    EXPECT_FALSE(FRSmartSuppressor().CreateSolidFromFaces(c.body, c.feature, {}, solid)) << c.what;
    EXPECT_FALSE(FRSmartSuppressor().SuppressFeatureByPatching(c.body, c.feature)) << c.what;
    EXPECT_FALSE(FRSmartSuppressor().DeleteFaces(c.body, c.feature->GetFeatureFaces())) << c.what;
  }
  EXPECT_TRUE(Snapshot(original) == before && Snapshot(copy) == copied);
  // `copy` is const, so a temporary handle on the same body does the deleting.
  MOD_BODY(copy).delete_body();
}

TEST(Routes, CutABodyInTwoWhenTheHostAllowsIt) {
  // The blocks fill z from -10 to 0 and from 20 to 30, and the pin exactly the gap from 0 to 20.
  // Without it nothing joins them.
  const Part apart = Block(40, 40, 10) + Block(40, 40, 10).At(0, 0, 30);
  const Part heldByPin = apart + Cylinder(10, 20).At(0, 0, 20);
  for (const auto& [singleShell, loopIndependent] : {std::pair(1, 1), {0, 1}, {1, 0}}) {
    const MOD_BODY body = heldByPin;
    FRVolumeFeature pin = FeatureOf(body, apart);
    FRSmartSuppressorControls controls;
    controls.SingleShellCheckFlag = singleShell;
    controls.LoopIndependentFlag = loopIndependent;
    controls.CreateFeatureSolidFlag = 0;
    MOD_BODY unused;
    // A refusal is expected only while both flags are set. Clearing either one lets the body fall
    // into two pieces.
    EXPECT_EQ(FRSmartSuppressor().SuppressFeature(body, &pin, controls, unused), !(singleShell && loopIndependent));
  }
  for (const int order : {0, 1, 2, 3, 4}) {
    // The controls that Remove passes are the default ones, and with them the five orders all
    // refuse.
    MOD_BODY body = heldByPin;
    EXPECT_FALSE(Remove(body, apart, order)) << order;
  }
}
