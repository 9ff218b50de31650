/*
 * Removes recognised blends and checks that the body equals the one that never had them. Each test
 * blends a sharp part, recognises and chains the features, suppresses the chains or clusters, and
 * compares face count, volume and validity with the expected part. Chains belong to the body they
 * were recognised on, so the order is always body, recognition, chaining, suppression. Further
 * tests give a wrong body or an open surface, measure the change of volume directly, or let a
 * listener stop the work.
 */
#include <gtest/gtest.h>

#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS_Shell.hxx>

#include "cfl/suppression/volume_change.h"
#include "tests/cfl/blends.h"

namespace {

// Chains the features as soon as they are recognised, since suppression takes chains. The counters
// then read from the chains and features what suppression has done.
class BlendsToRemove : public Blends {
 public:
  explicit BlendsToRemove(const MOD_BODY& part) : Blends(part) { Chain(); }

  int CountSuppressed() const {
    int count = 0;
    for (const CflChain* chain : chains) count += chain->IsSuppressed();
    return count;
  }
  int CountTreeEdges() const {
    int count = 0;
    // Skips edges that are no longer live, so the sum is the number of sharp edges that exist in
    // the result.
    for (const CflFeature* feature : features)
      for (const MOD_EDGE edge : feature->GetTreeData()->GetEdgeList()) count += edge.is_live();
    return count;
  }
};

void ExpectSame(const MOD_BODY& body, const MOD_BODY& sharp) {
  EXPECT_EQ(body.num_faces(), sharp.num_faces());
  // The tolerance is relative: a plate of 100 x 60 x 20 may be off by 0.12. A fillet of radius 3
  // left on a 60 long edge would miss 9 * (1 - pi / 4) * 60 = 116 and be noticed.
  EXPECT_NEAR(VolumeOf(body), VolumeOf(sharp), 1e-6 * VolumeOf(sharp));
  EXPECT_TRUE(body.check());
}

// Halfway down the pocket, which is 8 deep. The window below goes through a sheet 1 thick, hence
// its -0.5.
const std::initializer_list<FRPosition> kPocketCorners = {{20, 15, -4}, {-20, 15, -4}, {20, -15, -4}, {-20, -15, -4}};

const std::initializer_list<FRPosition> kWindowCorners = {
    {20, 15, -0.5}, {-20, 15, -0.5}, {20, -15, -0.5}, {-20, -15, -0.5}};

// Shared with Listen, which is a plain function and has no object to keep them in. A test must set
// both before it registers.
std::vector<int> g_told;
int g_refused;

int Listen(int code, ...) {
  g_told.push_back(code);
  return code != g_refused;
}

}  // namespace

TEST(BlendSuppression, SharpEdgesTakeTheirPlace) {
  const Part plate = Plate(20), hole = plate - Drill(20, 20), pocket = plate - Block(40, 30, 8);
  const Part window = Plate(1) - Block(40, 30, 8);
  const Part roundedCorners = Fillet(plate, 5, {{50, 30, -10}, {-50, 30, -10}, {50, -30, -10}, {-50, -30, -10}});
  const Part roundedRim = Fillet(hole, 2, {{10, 0, 0}});
  // The ridge of the roof runs out at one wall and crosses the plane of the other just before.
  const Part roof = plate - Block(300, 300, 20).Facing(0, -0.1, -1).At(0, 20);
  // The first cut makes a notch in the right wall, and the second sets the wall back by 0.5
  // between the notch and the front. Two walls thus lie almost in one plane, at x = 50 and 49.5.
  const Part stepped = roof - Block(20, 10, 40).At(50, 0, 10) - Block(1, 25, 40).At(50, -17.5, 10);
  const Part bar = Block(20, 60, 22).At(10, 0, 2), above = Block(99, 99, 9).At(0, 0, 9);
  // The nose has radius 10 and its axis 4 in front of the bar, so its wall covers 360 - 2 * 66.4 =
  // 227 degrees.
  const Part nose = bar + Cylinder(20, 17).At(-4, 0, 2) - above;
  // The cone bevels the nose's top edge, from radius 9 at z = 0 to 10 at z = -1. What rises above
  // z = 0 is cut off with the same block.
  const Part softNose = bar + Cone(14, 20, 3).At(-4, 0, 2) + Cylinder(20, 14).At(-4, 0, -1) - above;
  const struct {
    const char* what;
    Part sharp, blended;
    // Sharp edges that come back. The fillet over rounded corners yields 8, four sides and four
    // arcs, while the rim cut into several arcs must become 1 edge again.
    int edges;
  } cases[] = {
      {"one edge", plate, Fillet(plate, 3, {{50, 0, 0}}), 1},
      {"all edges and corners", plate, Fillet(plate, 3), 12},
      {"all chamfered", plate, Chamfer(plate, 3), 12},
      {"round the top", plate, Fillet(plate, 3, {{50, 0, 0}, {-50, 0, 0}, {0, 30, 0}, {0, -30, 0}}), 4},
      {"over rounded corners", plate, Fillet(roundedCorners, 2, {{0, 30, 0}}), 8},
      {"the rim of a hole", hole, roundedRim, 1},
      {"a rim in several arcs", hole, Cut(roundedRim, {{12, 0, 0}, {-12, 0, 0}, {10, 0, -2}, {0, 10, -2}}), 1},
      {"the same chamfered", hole, Chamfer(hole, 2, {{10, 0, 0}}), 1},
      {"more than half a turn, between walls", nose, softNose, 1},
      {"all, some concave, some near the plane of another wall", stepped, Fillet(stepped, 1), 26},
      {"the corners of a pocket", pocket, Fillet(pocket, 2, kPocketCorners), 4},
      {"wide corners of a window in a sheet", window, Fillet(window, 9, kWindowCorners), 4},
  };
  // The same parts go through the same call three times. What differs is the order type, which is
  // set on the body, and the flag for deleting faces, which is set in the controls.
  const struct {
    const char* how;
    eFRDeleteFaceOption order;
    int delete_faces;
  } routes[] = {{"by extension", eFRDeleteFaceOption::smartOnly, 1},
                {"by deleting faces", eFRDeleteFaceOption::modelerOnly, 1},
                {"blend by blend", eFRDeleteFaceOption::modelerOnly, 0}};
  for (const auto& route : routes) {
    CflSuppressionControls controls;
    controls.SetDeleteFacesOption(route.delete_faces);
    for (const auto& c : cases) {
      SCOPED_TRACE(std::string(c.what) + ", " + route.how);
      MOD_BODY body = c.blended;
      body.SetSuppressionOrderType(route.order);
      BlendsToRemove blends(body);
      ASSERT_TRUE(CflSuppressChamfils(body, blends.chains, &controls).ok());
      EXPECT_EQ(blends.CountSuppressed(), blends.chains.Count());
      EXPECT_EQ(blends.CountTreeEdges(), c.edges);
      ExpectSame(body, c.sharp);
    }
  }
}

// The top of the plate grows along the upright fillets, and the corner patches become edges.
TEST(BlendSuppression, CornerPatchesGoWhereOneOfTheirBlendsStays) {
  const std::initializer_list<FRPosition> uprights = {{50, 30, -10}, {-50, 30, -10}, {50, -30, -10}, {-50, -30, -10}};
  std::vector<Rounding> all;
  for (const FRPosition& edge : uprights) all.push_back({edge, {3}});
  for (const FRPosition& edge :
       {FRPosition(0, 30, 0), FRPosition(0, -30, 0), FRPosition(50, 0, 0), FRPosition(-50, 0, 0)})
    all.push_back({edge, {3}});
  const MOD_BODY body = Rounded(Plate(20), all);
  Blends blends(body);
  AFRList<CflFeature*> top;
  // Picks the four top fillets and the four corner patches. The upright fillets end at z = -3,
  // where the patches begin, so no point on them lies above that.
  for (CflFeature* feature : blends.features)
    if (MOD_FACE(feature->GetFeatureData()->GetFace()).get_point_on_face().z() > -3) top.Append(feature);
  ASSERT_EQ(top.Count(), 8);
  CflChainChamfils(top, blends.chains);
  CflSmartSuppressChains(body, blends.chains);
  ExpectSame(body, Fillet(Plate(20), 3, uprights));
}

TEST(BlendSuppression, AnEndMayLieAtTwoWalls) {
  // The hole of radius 2 takes away the corner of the plate. The fillet spans x = 47 to 50, so its
  // end lies on the end wall up to 48 and on the wall of the hole beyond.
  const MOD_BODY body = Fillet(Plate(20), 3, {{50, 0, 0}}) - Drill(4, 20).At(50, 30);
  BlendsToRemove blends(body);
  ASSERT_TRUE(CflSmartSuppressChains(body, blends.chains).ok());
  EXPECT_EQ(blends.CountSuppressed(), 1);
  ExpectSame(body, Plate(20) - Drill(4, 20).At(50, 30));
}

TEST(BlendSuppression, KeepsOffChainsOfOtherBodies) {
  const MOD_BODY other = Plate(5);
  // One body is null and the other is valid but unrelated. In both cases the chains must stay
  // unsuppressed and the rounded plate must keep its 7 faces.
  for (const FRBODY& given : {FRBODY(), FRBODY(other)}) {
    const MOD_BODY body = Fillet(Plate(20), 3, {{50, 0, 0}});
    BlendsToRemove blends(body);
    CflSuppressChamfils(given, blends.chains);
    CflSmartSuppressChains(given, blends.chains);
    EXPECT_EQ(blends.CountSuppressed(), 0);
    EXPECT_EQ(body.num_faces(), 7);
  }
}

// Two chamfers run into a free-form face, which looks like a third one on the end of one of them.
TEST(BlendSuppression, CornersGoWithTheBlendsThatMeetThere) {
  const Part notched = Block(40, 30, 20) - Block(15, 20, 15).At(2.5, 5);
  // The first edge is an outer one on the rim of the notch, the second an inner upright one. They
  // meet at (10, -5, 0).
  const MOD_BODY body = Chamfer(notched, 1, {{2, -5, 0}, {10, -5, -8}});
  BlendsToRemove blends(body);
  CflSuppressChamfils(body, blends.chains);
  EXPECT_EQ(blends.CountSuppressed(), blends.chains.Count());
  ExpectSame(body, notched);
}

// Beside a chamfer with slanted ends the faces around may also meet below it.
TEST(BlendSuppression, TellsABodyThatChangedTheWrongWay) {
  const MOD_BODY rounded = Fillet(Plate(20), 3, {{50, 0, 0}});
  // A channel across the plate, with the fillet in its inner edge. Both fillets have radius 3 and
  // length 60, so removing them changes the volume by the same 116, once upwards and once
  // downwards.
  const MOD_BODY filled = Fillet(Plate(20) - Block(40, 60, 10), 3, {{20, 0, -10}});
  const BlendsToRemove convex(rounded), concave(filled);
  for (const auto& [own, other] : {std::pair(&convex, &concave), std::pair(&concave, &convex)}) {
    MODENT_LIST faces;
    FaceListToModentList(own->chains[0]->GetFeatureFaces(), faces);
    // Has to be made before the faces are deleted, as it compares the body with its state at this
    // moment.
    const VolumeChange change(own->chains[0]->GetFeatureFaces());
    ASSERT_TRUE(MOD_BODY(own->body).delete_faces_heal(faces));
    EXPECT_TRUE(change.Suits(own->chains));
    EXPECT_FALSE(change.Suits(other->chains));
  }
}

// As when the new outline of a face runs off.
TEST(BlendSuppression, TellsAChangeOutOfProportion) {
  const BlendsToRemove blends(Fillet(Plate(20), 3, {{50, 0, 0}}));
  const VolumeChange change(blends.chains[0]->GetFeatureFaces());
  // No rotation, only a shift by 1e9 upwards. The body keeps its shape, yet the change is out of
  // all proportion to a fillet of radius 3.
  const double axes[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, up[] = {0, 0, 1e9};
  MOD_BODY(blends.body).transform(FRTransf(axes, up));
  EXPECT_FALSE(change.IsInProportion());
  EXPECT_FALSE(change.Suits(blends.chains));
}

// One end wall is missing.
TEST(BlendSuppression, LeavesAnOpenSurfaceWholeOrRemovesTheBlend) {
  TopoDS_Shell open;
  BRep_Builder builder;
  builder.MakeShell(open);
  TopExp_Explorer face(Fillet(Plate(20), 3, {{50, 0, 0}}).Shape(), TopAbs_FACE);
  // Starts with Next, so the first face is left out and six of the seven go into the shell.
  for (face.Next(); face.More(); face.Next()) builder.Add(open, face.Current());
  const MOD_BODY body = Part(open);
  BlendsToRemove blends(body);
  CflSuppressChamfils(body, blends.chains);
  ASSERT_EQ(blends.chains.Count(), 1);
  // Accepts either ending: 6 faces if the blend stays, 5 if it goes. Anything between would be a
  // body left half changed.
  EXPECT_EQ(body.num_faces(), 6 - blends.CountSuppressed());
}

TEST(BlendSuppression, ClustersGoTogether) {
  const Part pocket = Plate(20) - Block(40, 30, 8);
  for (const bool byExtensionOnly : {false, true}) {
    MOD_BODY body = Fillet(pocket, 2, kPocketCorners);
    BlendsToRemove blends(body);
    ASSERT_TRUE(CflClusterChains(blends.chains, blends.clusters).ok());
    ASSERT_GT(blends.clusters.Count(), 0);
    ASSERT_TRUE(
        (byExtensionOnly ? CflSmartSuppressClusters(body, blends.clusters) : CflSuppressClusters(body, blends.clusters))
            .ok());
    EXPECT_EQ(blends.CountSuppressed(), 4);
    // After the clusters are done, no chain may still point to the group it was in.
    for (CflChain* chain : blends.chains) EXPECT_EQ(chain->GetGroupChain(), nullptr);
    ExpectSame(body, pocket);
  }
}

TEST(BlendSuppression, HostHearsOfEachChainAndMayStop) {
  const Part plate = Plate(20);
  const Part blended = Fillet(plate, 3, {{50, 30, -10}, {-50, 30, -10}, {50, -30, -10}});
  const int before = FRMessageCode(FRMsg::CFL_PRE_SUPPRESS_CHAIN),
            after = FRMessageCode(FRMsg::CFL_POST_SUPPRESS_CHAIN);
  for (const bool stops : {false, true}) {
    MOD_BODY body = blended;
    body.SetSuppressionOrderType(eFRDeleteFaceOption::modelerOnly);
    BlendsToRemove blends(body);
    g_told.clear();
    // Refusing the message that follows a chain stops the work after the first one; with 0 all
    // three chains are expected to go.
    g_refused = stops ? after : 0;
    afr_register_notifications(Listen, nullptr);
    CflSuppressChamfils(body, blends.chains);
    // Unregisters before the checks, so that later tests are not heard or stopped by this
    // listener.
    afr_register_notifications(nullptr, nullptr);
    const int expected = stops ? 1 : 3;
    EXPECT_EQ(blends.CountSuppressed(), expected);
    EXPECT_EQ(std::count(g_told.begin(), g_told.end(), before), expected);
    EXPECT_TRUE(blends.chains[0]->IsSuppressed()) << "what went comes first";
    // The closing message comes last, also when the host has stopped the work.
    EXPECT_EQ(g_told.back(), FRMessageCode(FRMsg::CFL_SUPPRESSION_OVER));
  }
}
