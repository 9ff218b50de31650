/*
 * Checks how edges and walls are judged when a fillet, a chamfer or a split lies between two
 * faces. CoedgeAt picks the side of an edge that belongs to a given face, With builds a pocket
 * utility from two options, and the tests ask it for convexity, for the edge opposite or for the
 * blend on a face. The last two tests cover blends that the caller has marked, and the inward
 * copies that stand for them when the body's faces point inwards.
 */
#include <gtest/gtest.h>

#include "pockets/pool/pocket_util.h"
#include "tests/pockets/found_pockets.h"

namespace {

MOD_COEDGE CoedgeAt(const MOD_BODY& body, const MOD_FACE& face, const FRPosition& point) {
  // The edge must border the face and have two coedges. If the first one belongs to the other
  // face, its partner is returned without another check.
  const MOD_COEDGE coedge = EdgeAt(body, point).coedge();
  return coedge.owner_face() == face ? coedge : coedge.partner();
}

McPocketUtil With(int allowFillets, double minimumAngle = 0.1) {
  FRMcPocketRecognitionOptions options;
  options.SetAllowFilletsFlag(allowFillets);
  options.SetMinimumConcavityAngle(minimumAngle);
  return McPocketUtil(options);
}

}  // namespace

/// A pocket 40 wide and 10 deep; its wall at x = 20 meets the floor and the top in the given way.
TEST(AcrossFillets, EdgesAreJudgedByTheBlendThatReplacesThem) {
  const Part pocket = Plate(20) - Block(40, 30, 10);
  const FRPosition foot(20, 0, -10), rim(20, 0, 0);
  const struct {
    const char* what;
    Part part;
    // With a blend of 2 the wall ends at z = -8 instead of -10 and at z = -2 instead of 0, so its
    // edges are looked up there.
    double blend;  // how far the wall's edges have moved
  } cases[] = {
      {"sharp", pocket, 0},
      {"rounded", Fillet(pocket, 2, {foot, rim}), 2},
      {"chamfered", Chamfer(pocket, 2, {foot, rim}), 2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const PocketSession session;
    const MOD_BODY body = c.part;
    const MOD_FACE wall = FaceAt(body, {20, 0, -5});
    const MOD_COEDGE atFoot = CoedgeAt(body, wall, {20, 0, -10 + c.blend});
    const MOD_COEDGE atRim = CoedgeAt(body, wall, {20, 0, -c.blend});
    MOD_COEDGE across;
    CflFeature* fillet = nullptr;
    int flag = 0;

    const McPocketUtil util = With(1);
    EXPECT_EQ(util.IsConcaveAcrossFillets(atFoot, across, fillet, flag), 1);
    // The coedge found lies on the floor itself, not on the blend between.
    EXPECT_EQ(across.owner_face(), FaceAt(body, {0, 0, -10}));
    EXPECT_EQ(fillet != nullptr, c.blend > 0);
    EXPECT_EQ(util.IsConvexAcrossFillets(atFoot, across, fillet, flag), 0);
    EXPECT_EQ(util.IsConvexAcrossFillets(atRim, across, fillet, flag), 1);
    // Likewise at the rim: the far side is the top of the plate, and the blend is handed back
    // separately.
    EXPECT_EQ(across.owner_face(), FaceAt(body, {45, 25, 0}));
    EXPECT_EQ(fillet != nullptr, c.blend > 0);
    EXPECT_EQ(util.IsConcaveAcrossFillets(atRim, across, fillet, flag), 0);

    // Without the option the step goes no further than the direct neighbour, which in the blended
    // cases is the blend.
    With(0).IsConvexAcrossFillets(atRim, across, fillet, flag);
    EXPECT_EQ(across, atRim.partner());
    EXPECT_FALSE(fillet);
    RemoveFilletFaceTags(body);
  }
}

TEST(AcrossFillets, FlatConcaveEdgesDoNotCount) {
  const MOD_BODY body = Plate(20) - Block(40, 30, 10);
  const MOD_COEDGE coedge = CoedgeAt(body, FaceAt(body, {20, 0, -5}), {20, 0, -10});
  MOD_COEDGE across;
  // Wall and floor meet at a right angle, about 1.571 in radians. A minimum of 1.5 lets the edge
  // count as concave, one of 1.6 does not.
  EXPECT_EQ(With(0, 1.5).IsConcaveCoedge(coedge, across), 1);
  EXPECT_EQ(With(0, 1.6).IsConcaveCoedge(coedge, across), 0);
}

TEST(AcrossFillets, ASplitWallIsCrossedOnRequest) {
  const Part cut = Block(20, 60, 20).At(-10, 0) + Block(30, 60, 20).At(15, 0);  // the top is two faces
  const MOD_BODY body = cut;
  const MOD_COEDGE from = CoedgeAt(body, FaceAt(body, {-10, 0, 0}), {-20, 0, 0});
  MOD_COEDGE opposite;
  // The top runs from x = -20 to x = 30 with a seam at x = 0. The last argument decides whether
  // the search stops at the seam or goes on to the far edge.
  With(0).GetOppositeCoedge(from, opposite, 0);
  EXPECT_NEAR(opposite.mid_pos().x(), 0, FR_RESABS);
  With(0).GetOppositeCoedge(from, opposite, 1);
  EXPECT_NEAR(opposite.mid_pos().x(), 30, FR_RESABS);

  // An empty coedge leaves the result of the call before as it was.
  With(0).GetOppositeCoedge(MOD_COEDGE(), opposite, 1);
  EXPECT_NEAR(opposite.mid_pos().x(), 30, FR_RESABS);
}

/// The host's blends stay as they are; on a body whose faces point inwards copies stand for them.
TEST(AcrossFillets, BlendsOfTheHostAreUsedWhenTheyAreThere) {
  const PocketSession session;
  const MOD_BODY body = Fillet(Plate(20), 2, {{50, 0, 0}});
  const FRFACE round = FaceAt(body, {50, 0, 0});
  AFRList<CflFeature*> blends;
  FRMcPocketRecognitionOptions options;
  options.SetFilletRecognizedFlag(1);
  CflFeature* found = nullptr;
  // The option says that fillets have been recognized, but no marks are on the body yet, so
  // nothing is found.
  EXPECT_EQ(McPocketUtil(options).GetFilletFeature(round, found), 0);
  CflRecognizeFillets(body, blends);
  CflAddFeatureFaceAttribs(blends);
  EXPECT_EQ(McPocketUtil(options).GetFilletFeature(round, found), 1);
  EXPECT_EQ(found, blends[0]);

  options.SetBodySenseFlag(0);
  CflFeature *inwards = nullptr, *again = nullptr;
  McPocketUtil(options).GetFilletFeature(round, inwards);
  McPocketUtil(options).GetFilletFeature(round, again);
  // Asking twice gives the same copy, not a second one.
  EXPECT_EQ(inwards, again);
  EXPECT_EQ(static_cast<CflConstEdgeFillet*>(inwards->GetGeom())->GetRadius(), -2);
  // The negative radius is found on the copy only; the caller's blend keeps its own.
  EXPECT_EQ(static_cast<CflConstEdgeFillet*>(found->GetGeom())->GetRadius(), 2);
  CflRemoveFeatureFaceAttribs(blends);
  CflDeleteFeatures(blends);
}

TEST(AcrossFillets, InwardCopiesBelongToTheBlendsOfToday) {
  // One session spans all four parts, so anything it keeps outlives each part's blends. A copy
  // still held for the blend of radius 2 would give -2 where the next part needs -3.
  const PocketSession session;
  FRMcPocketRecognitionOptions options;
  options.SetFilletRecognizedFlag(1);
  options.SetBodySenseFlag(0);
  for (const double radius : {2, 3, 4, 5}) {  // the blends of the next part often lie where those of the last one did
    const MOD_BODY body = Fillet(Plate(20), radius, {{50, 0, 0}});
    AFRList<CflFeature*> blends;
    CflRecognizeFillets(body, blends);
    CflAddFeatureFaceAttribs(blends);
    CflFeature* inwards = nullptr;
    McPocketUtil(options).GetFilletFeature(blends[0]->GetFeatureData()->GetFace(), inwards);
    EXPECT_EQ(static_cast<CflConstEdgeFillet*>(inwards->GetGeom())->GetRadius(), -radius);
    CflRemoveFeatureFaceAttribs(blends);
    CflDeleteFeatures(blends);
  }
}
