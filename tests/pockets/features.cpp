/*
 * Exercises the life of a pocket feature: which marks it puts on faces, when they go again, how
 * its face lists are gathered and what a copy shares. FloorPocket builds a feature from points on
 * a plate with one pocket, the tag functions write the marks into the session, and the queries
 * read them back from the faces. Tests that use marks open the session first, so that it outlives
 * the bodies and features declared after it.
 */
#include <gtest/gtest.h>

#include "pockets/model/attributes.h"
#include "pockets/model/marks.h"
#include "pockets/pool/fillet_tags.h"
#include "tests/pockets/parts.h"

namespace {

// The pocket is 40 by 30 and 8 deep, so its walls stand at x = -20 and 20, and -4 is half their
// height. The last point is on the plate's top, outside the pocket.
const FRPosition kFloor(0, 0, -8), kLeft(-20, 0, -4), kRight(20, 0, -4), kTop(40, 20, 0);

Part PlateWithPocket() {
  return Plate(20) - Block(40, 30, 8);
}

/// A feature of the pocket's floor and one of its walls.
std::unique_ptr<FRMcPocketFeature> FloorPocket(const MOD_BODY& body, const FRPosition& wall) {
  auto feature = std::make_unique<FRMcPocketFeature>();
  // The type matters to the marks: an end face is claimed for a floor pocket but not for an
  // island.
  feature->SetType(FRMcFeatureType::Floor);
  feature->SetCreatedEndFaces(FacesAt(body, {kFloor}));
  feature->SetCreatedShellFaces(FacesAt(body, {wall}));
  feature->SetSharedEndFaces2(FacesAt(body, {kTop}));
  return feature;
}

}  // namespace

TEST(PocketFeatures, AFaceKnowsTheFirstPocketThatClaimsIt) {
  const PocketSession session;
  const MOD_BODY body = PlateWithPocket();
  // Both features list the same floor but different walls, so the floor is the face they compete
  // for.
  auto first = FloorPocket(body, kLeft), second = FloorPocket(body, kRight);
  TagFeatureFaces(first.get());
  TagFeatureFaces(second.get());
  EXPECT_EQ(OwningPocket(FaceAt(body, kFloor)), first.get());
  EXPECT_EQ(OwningPocket(FaceAt(body, kRight)), second.get());

  second.reset();
  // The floor's mark named the first pocket, yet it goes with the second, which lists that face
  // too. The first does not get it back; its own wall is untouched.
  EXPECT_FALSE(OwningPocket(FaceAt(body, kFloor)));
  EXPECT_EQ(OwningPocket(FaceAt(body, kLeft)), first.get());
}

TEST(PocketFeatures, NewListsOfFacesTakeTheMarksOffTheOldOnes) {
  const PocketSession session;
  const MOD_BODY body = PlateWithPocket();
  const auto pocket = FloorPocket(body, kLeft);
  TagFeatureFaces(pocket.get());
  TagSupportFaces(pocket.get());

  // Changing just the walls also takes the mark off the floor. Support marks are separate and last
  // until the support faces are replaced.
  pocket->SetCreatedShellFaces(FacesAt(body, {kRight}));
  EXPECT_FALSE(OwningPocket(FaceAt(body, kLeft)));
  EXPECT_FALSE(OwningPocket(FaceAt(body, kFloor)));
  EXPECT_TRUE(QueryMcPocketSupportFaceAttrib(FaceAt(body, kTop)));
  pocket->SetSharedEndFaces2({});
  EXPECT_FALSE(QueryMcPocketSupportFaceAttrib(FaceAt(body, kTop)));
}

TEST(PocketFeatures, OnlyFloorPocketsMarkTheirEnds) {
  const PocketSession session;
  const MOD_BODY body = PlateWithPocket();
  const auto pocket = FloorPocket(body, kLeft);
  pocket->SetType(FRMcFeatureType::Island);
  EXPECT_EQ(TagFeatureFaces(pocket.get())->GetPayload(), pocket.get());
  EXPECT_FALSE(OwningPocket(FaceAt(body, kFloor)));
}

TEST(PocketFeatures, ListEachFaceOnceInTheOrderOfItsPart) {
  const MOD_BODY body = PlateWithPocket();
  const auto pocket = FloorPocket(body, kLeft);
  pocket->SetSharedShellFaces(FacesAt(body, {kRight}));
  pocket->SetSharedEndFaces1(FacesAt(body, {kTop, kRight}));

  AFREntList<FRFACE> faces = FacesAt(body, {kFloor});
  pocket->GetSharedEndFaces(faces);
  // The floor that was there, plus top and right wall; the top is in both end lists but counts
  // once.
  EXPECT_EQ(faces.Count(), 3);  // what was in the list stays
  // Unlike the call before, this one replaces the list: the floor is gone. The right wall comes
  // before the top although the end list was given the other way round.
  pocket->GetBaseFaces(faces);
  ASSERT_EQ(faces.Count(), 2);
  EXPECT_EQ(faces[0], FaceAt(body, kRight));
  EXPECT_EQ(faces[1], FaceAt(body, kTop));
}

TEST(PocketFeatures, CopiesOwnTheirFilletsAndShareTheirOutline) {
  const PocketSession session;
  const MOD_BODY body = Fillet(PlateWithPocket(), 3, {kFloor + FRVector(20, 0, 0)});
  AFRList<CflFeature*> fillets;
  CflRecognizeFilletsAndChamfers(body, fillets);
  ASSERT_EQ(fillets.Count(), 1);

  auto pocket = FloorPocket(body, kLeft);
  pocket->SetFillets(fillets);
  pocket->SetOpenSlotWithIslandFlag(1);
  const MOD_BODY outline = FaceAt(body, kFloor).make_sheet();
  pocket->SetProfileSheetBody(outline);
  const auto copy = std::make_unique<FRMcPocketFeature>(*pocket);

  // Reset empties the lists and the type, but the island flag stays set. The copy's fillet must
  // survive this, so it cannot be the same object.
  pocket->Reset();
  EXPECT_EQ(pocket->GetType(), FRMcFeatureType::None);
  EXPECT_EQ(pocket->GetExtrusionFlag(), 1);
  EXPECT_EQ(pocket->GetOpenSlotWithIslandFlag(), 1);
  EXPECT_EQ(pocket->GetCreatedShellFaces().Count() + pocket->GetFillets().Count(), 0);
  ASSERT_EQ(copy->GetFillets().Count(), 1);
  EXPECT_EQ(copy->GetFillets()[0]->GetType(), CflFeatureType::Fillet);
  // The sheet lives as long as one of the two features still refers to it; the second reset
  // deletes it.
  EXPECT_FALSE(outline.isNULL());
  copy->Reset();
  EXPECT_TRUE(outline.isNULL());
}

TEST(PocketFillets, EachFaceTellsOfTheFirstBlendItWasMarkedWith) {
  const PocketSession session;
  const MOD_BODY body = Fillet(Plate(20), 3, {{50, 0, 0}});
  // With radius 3 the round's centre line is at x = 47, z = -3. The point is about 2.83 from it,
  // near enough to pick the round.
  const MOD_FACE round = FaceAt(body, {49, 0, -1}), top = FaceAt(body, {0, 0, 0});
  EXPECT_FALSE(QueryMcPocketCflFaceAttrib(top));

  AFRList<CflFeature*> fillets, again;
  CflRecognizeFilletsAndChamfers(body, fillets);
  CflRecognizeFilletsAndChamfers(body, again);
  TagFilletFaces(FacesAt(body, {{0, 0, 0}}), fillets);
  TagFilletFaces({}, again);
  // The round is already marked with the blend of the first list, so the second list's blend is
  // dropped and the list emptied.
  EXPECT_EQ(again.Count(), 0);
  EXPECT_EQ(QueryMcPocketCflFaceAttrib(round)->GetFeature(), fillets[0]);
  ASSERT_TRUE(QueryMcPocketCflFaceAttrib(top));
  // The top was passed as a face without a blend: it has a mark, but the mark names no feature.
  EXPECT_FALSE(QueryMcPocketCflFaceAttrib(top)->GetFeature());

  EXPECT_TRUE(McPocketTerminateSession(body).ok());
  EXPECT_FALSE(QueryMcPocketCflFaceAttrib(round));
  TagFilletFaces(FacesAt(body, {{0, 0, 0}}), again);  // without a session there are no marks
  EXPECT_FALSE(QueryMcPocketCflFaceAttrib(top));
}
