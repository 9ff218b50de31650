/*
 * Looks at parts from one direction and checks which pockets and islands a tool coming that way
 * can reach. View runs the recognition and holds the clusters, and Describe turns its pockets into
 * sorted lines of text that can be compared as a whole. Because the points are first moved back to
 * the upright pose, one expected text serves a part in several poses. Further tests cover bodies
 * turned inside out, the faces and fillets recorded with a pocket, and calls without a direction
 * or without faces.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

#include "tests/pockets/parts.h"

namespace {

constexpr FRMcFeatureType kFloor = FRMcFeatureType::Floor, kThrough = FRMcFeatureType::Through,
                          kIsland = FRMcFeatureType::Island;

FRMcPocketRecognitionOptions Along(const FRVector& setup) {
  double direction[3];
  setup.get(direction);
  FRMcPocketRecognitionOptions options;
  options.SetSetup(direction);
  return options;
}

/// What a tool that comes along a direction finds on a part.
class View {
 public:
  View(const MOD_BODY& part, const FRMcPocketRecognitionOptions& options) : body(part) {
    EXPECT_EQ(FRMcPocketRecognizeFeaturesAlongSetup(body, clusters, options).GetErrorCode(), 0);
    // These pointers belong to the clusters and are valid only until those are deleted.
    for (FRMcPocketCluster* cluster : clusters) pockets.AddList(cluster->GetFeatures());
  }
  ~View() { FRMcPocketDeleteClusters(clusters); }
  // A copy would delete the same clusters a second time.
  View(const View&) = delete;
  View& operator=(const View&) = delete;

 private:
  // Members are built in the order they are declared and destroyed in reverse, so the session
  // starts before the body is taken and ends after everything else here. Moving it below the
  // public members would break that.
  const PocketSession m_session;

 public:
  const MOD_BODY body;
  AFRList<FRMcPocketCluster*> clusters;
  FRMcPocketCluster::Features pockets;
};

struct Seen {
  FRMcFeatureType type;
  int walls;
  // Negative for islands that rise above the top: a boss 8 high has -8.
  double bottom;  // below the top of the part
  int outline;    // edges
};

std::string Text(const Seen& s) {
  // Depths are rounded to thousandths, which absorbs the small errors of a turned part while the
  // texts are compared exactly. A bottom of 21.095 becomes 21095.
  return "type " + std::to_string(static_cast<int>(s.type)) + " walls " + std::to_string(s.walls) + " bottom " +
         std::to_string(std::lround(1000 * s.bottom)) + " outline " + std::to_string(s.outline) + "\n";
}

/// One line for each pocket, in a fixed order.
template <class List, class Describe>
std::string Sorted(const List& list, const Describe& describe) {
  std::vector<std::string> lines;
  for (const auto& item : list) lines.push_back(describe(item));
  // The order in which pockets are found does not matter, but equal lines are all kept, so two
  // alike pockets still count as two.
  std::sort(lines.begin(), lines.end());
  return std::accumulate(lines.begin(), lines.end(), std::string());
}

std::string Describe(const View& view, const FRTransf& back) {
  return Sorted(view.pockets, [&](FRMcPocketFeature* pocket) {
    double bottom[3];
    pocket->GetBottomAxialPoint(bottom);
    MODENT_LIST outline;
    MOD_BODY(pocket->GetProfileSheetBody()).all_edges(outline);
    // The top of the upright part is at z = 0, so after moving the point back its negated z is the
    // depth.
    return Text({pocket->GetType(), pocket->GetCreatedShellFaces().Count(), -(FRPosition(bottom) * back).z(),
                 outline.num_ents()});
  });
}

Part Undercut(const Part& slot) {
  // Made for a slot 30 wide and 8 deep. Each block cuts along a plane through a foot of the slot
  // at y = 15 or -15, z = -8, and leans inwards 5 on the way up, so the mouth is only 20 wide.
  const Part beside = Block(200, 200, 50);
  return slot - beside.Facing(0, -8, -5).At(0, 15, -8) - beside.Facing(0, 8, -5).At(0, -15, -8);
}

}  // namespace

TEST(PocketsAlongSetup, AreWhatAToolReaches) {
  const Part pocket = Plate(20) - Block(40, 30, 8);
  // The sloping underside is at z = -22 where it meets the wall at x = 20. Rounding that edge with
  // radius 1 takes off tan(42.1 degrees), about 0.905, so the wall ends at 21.095. The wall that
  // leans under the top starts at x = 15 on the surface and reaches x = 35 at the underside; it is
  // hidden from the tool and not counted, which leaves 3 walls while the outline still has 4
  // edges.
  const struct {
    const char* what;
    Part part;
    std::vector<Seen> seen;
  } cases[] = {
      {"a plain plate", Plate(20), {}},
      {"a pocket", pocket, {{kFloor, 4, 8, 4}}},
      {"with round corners",
       Plate(20) - Fillet(Block(40, 30, 8), 5, {{20, 15, -4}, {-20, 15, -4}, {20, -15, -4}, {-20, -15, -4}}),
       {{kFloor, 8, 8, 8}}},
      {"one that opens below", Plate(20) - Block(40, 30, 8).At(0, 0, -12), {}},
      {"one through the plate", Plate(20) - Block(40, 30, 20), {{kThrough, 4, 20, 4}}},
      {"one through a sloping underside, rounded there",
       Fillet(Plate(30) - Block(200, 200, 40).Facing(1, 0, 10).At(0, 0, -20) - Block(40, 30, 40), 1,
              {{0, 15, -20}, {0, -15, -20}, {20, 0, -22}, {-20, 0, -18}}),
       {{kThrough, 4, 21.095, 4}}},
      {"one with a wall that leans under the top",
       Plate(20) - Chamfer(Block(80, 30, 50), 35, {{40, 0, 0}}).At(0, 0, 10),
       {{kThrough, 3, 20, 4}}},
      {"stairs",
       Plate(40) - Block(60, 40, 10) - Block(40, 20, 20) - Block(20, 10, 30),
       {{kFloor, 4, 10, 4}, {kFloor, 4, 20, 4}, {kFloor, 4, 30, 4}}},
      {"a slot from side to side", Plate(20) - Block(120, 20, 5), {{kFloor, 2, 5, 4}}},
      {"a slot wider below", Plate(20) - Undercut(Block(120, 30, 8)), {{kFloor, 2, 8, 4}}},
      {"a slot under a bridge",
       Plate(30) - Block(60, 20, 20) + Block(10, 20, 5),
       {{kFloor, 4, 20, 4}, {kFloor, 4, 20, 4}}},
      {"holes, straight and leaning", Plate(20) - Drill(10, 8) - Cylinder(6, 90).Facing(1, 0, 2).At(40, 0, 20), {}},
      {"a leaning hole from a wall of a pocket",
       pocket - Cylinder(4, 60).Facing(1, 0, 2).At(20, 0, -2),
       {{kFloor, 4, 8, 4}}},
      {"a window where the floor is rounded",
       Fillet(pocket, 2, {{0, 15, -8}}) - Block(10, 6, 40).At(0, 12),
       {{kFloor, 6, 8, 8}, {kThrough, 4, 20, 6}}},
      {"a conical boss", Plate(20) + Cone(10, 20, 8).At(0, 0, 8), {{kIsland, 1, -8, 1}}},
      {"a pointed boss", Plate(20) + Cone(0, 20, 8).At(20, 10, 8), {{kIsland, 0, -8, 1}}},
      {"a dome in halves", Plate(20) + InHalves(Sphere(10)).At(20, 10), {{kIsland, 0, -5, 2}}},
      {"a post in a pocket",
       Plate(40) - Block(60, 40, 20) + Block(10, 10, 15).At(0, 0, -5),
       {{kFloor, 4, 20, 4}, {kIsland, 4, 5, 4}}},
      {"a round one with a rod across that is rounded at its ends",
       Fillet(Plate(20) - Drill(40, 20) + Cylinder(6, 50).Facing(1, 0, 0).At(25, 0, -10), 1,
              {{20, 0, -7}, {-20, 0, -7}}),
       {{kThrough, 4, 20, 4}, {kThrough, 4, 20, 4}}},
      {"one that another one from below meets by a hair",
       Plate(20) - Block(20, 20, 12).At(-10, 0) - Block(20.002, 20, 12).At(10, 0, -8),
       {{kFloor, 4, 12, 6}}},
      {"an island across two floors",
       Plate(20) - Block(30, 40, 8).At(-15, 0) - Block(30, 40, 12).At(15, 0) + Block(10, 10, 9).At(0, 0, -3),
       {{kFloor, 6, 8, 6}, {kFloor, 8, 12, 8}}},
      {"a keyway in a cross-drilled shaft",
       Cylinder(30, 80).Facing(-1, 0, 0).At(-40, 0, -15) - Cylinder(6, 60).Facing(0, 1, 0).At(25, 30, -15) -
           Block(20, 8, 5),
       {{kFloor, 4, 5, 4}}},
  };
  const FRTransf turn = GetRotateTransf(0.7, FRVector(1, 2, 3)) * GetTranslateTransf(FRVector(10, -20, 5));
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const std::string expected = Sorted(c.seen, Text);
    MOD_BODY body = c.part;
    // The view lasts until the text has been made, so its clusters are gone before the next one
    // looks at the same body.
    EXPECT_EQ(Describe(View(body, Along({0, 0, -1})), FRTransf()), expected);
    FRMcPocketRecognitionOptions options = Along({0, 0, -1});
    // The other setting of this flag has to lead to the same pockets.
    options.SetSimulatedSuppressionFlag(0);
    EXPECT_EQ(Describe(View(body, options), FRTransf()), expected) << "each removed from the drawing";
    // Comes last, because it moves the body itself.
    body.transform(turn);
    // The tool's direction turns with the part, and the inverse brings the points back for
    // comparison.
    EXPECT_EQ(Describe(View(body, Along(FRVector(0, 0, -1) * turn)), turn.inverse()), expected) << "turned";
  }
}

// Whether a rounded edge comes as near as the top beside it is left to the last digits.
TEST(PocketsAlongSetup, AreTheSameInEveryPose) {
  // The block cuts a flat at x = 7 down to z = 55, and the fillet rounds the edge between that
  // flat and the boss's top.
  const Part boss = Fillet(Cylinder(20, 30).At(0, 0, 70) - Block(30, 40, 15).At(22, 0, 70), 0.8, {{7, 0, 70}});
  const MOD_BODY body = Cylinder(30, 40).At(0, 0, 40) + boss;
  // There is no table of expected pockets here: the upright pose sets the standard for the others.
  const std::string upright = Describe(View(body, Along({0, 0, -1})), FRTransf());
  for (int i = 1; i < 12; ++i) {
    const FRTransf pose = GetRotateTransf(0.1 * i, FRVector(1, 2, 3)) * GetTranslateTransf(FRVector(37.3, -56.7, 89.1));
    // Each pose starts from a fresh copy, so rotations do not add up and the original stays
    // upright.
    MOD_BODY turned = body.copy();
    turned.transform(pose);
    EXPECT_EQ(Describe(View(turned, Along(FRVector(0, 0, -1) * pose)), pose.inverse()), upright) << i;
    turned.delete_body();
  }
}

TEST(PocketsAlongSetup, AreFoundOnABodyWhoseFacesPointInwards) {
  MOD_BODY body = Plate(20) - Block(40, 30, 8);
  // Taken before the body is reversed, as the text to match afterwards.
  const std::string expected = Describe(View(body, Along({0, 0, -1})), FRTransf());
  body.reverse();
  FRMcPocketRecognitionOptions options = Along({0, 0, -1});
  options.SetBodySenseFlag(0);
  EXPECT_EQ(Describe(View(body, options), FRTransf()), expected);
}

TEST(PocketsAlongSetup, KnowTheFacesAroundThem) {
  const Part part = Fillet(Plate(40) - Block(60, 40, 10) - Block(40, 20, 20), 2,
                           {{20, 0, -20}, {-20, 0, -20}, {0, 10, -20}, {0, -10, -20}});
  // The direction is 7 long on purpose of the call: it need not be a unit vector for the pockets
  // to be found.
  const View view(part, Along({0, 0, -7}));
  // The two pockets are nested and share one cluster. The tests below index into the lists, so the
  // counts are asserted first.
  ASSERT_EQ(view.clusters.Count(), 1);
  ASSERT_EQ(view.pockets.Count(), 2);
  const FRMcPocketFeature &inner = *view.pockets[0], &outer = *view.pockets[1];

  EXPECT_EQ(inner.GetCreatedEndFaces()[0], FRFACE(FaceAt(view.body, {0, 0, -20})));
  EXPECT_EQ(inner.GetSharedEndFaces2()[0], FRFACE(FaceAt(view.body, {25, 0, -10}))) << "opens onto the outer floor";
  EXPECT_TRUE(inner.GetCreatedShellFaces().Contains(FaceAt(view.body, {20, 0, -15})));
  // Only the inner floor is rounded, on its four edges; the outer pocket must not take over those
  // fillets.
  EXPECT_EQ(inner.GetBottomFilletFlag(), 1);
  EXPECT_EQ(inner.GetFillets().Count(), 4);

  EXPECT_EQ(outer.GetSharedEndFaces2()[0], FRFACE(FaceAt(view.body, {45, 25, 0})));
  EXPECT_TRUE(outer.GetCreatedShellFaces().Contains(FaceAt(view.body, {30, 0, -5})));
  EXPECT_EQ(outer.GetBottomFilletFlag(), 0);
  EXPECT_EQ(outer.GetFillets().Count(), 0);
}

TEST(PocketsAlongSetup, NeedADirectionAndFaces) {
  const PocketSession session;
  const MOD_BODY body = Plate(20) - Block(30, 30, 8).At(-25, 0) - Block(30, 30, 5).At(25, 0);
  AFRList<FRMcPocketCluster*> clusters;
  // Options without a direction are no error, but they give no clusters.
  EXPECT_EQ(FRMcPocketRecognizeFeaturesAlongSetup(body, clusters, {}).GetErrorCode(), 0);
  EXPECT_EQ(clusters.Count(), 0);

  const struct {
    const char* what;
    AFREntList<FRFACE> faces;
    int pockets;
  } cases[] = {
      {"no face", {}, 0},
      {"the floor and the top", FacesAt(body, {{25, 0, -5}, {45, 0, 0}}), 1},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    // The cases are const, so the call gets a list of its own.
    AFREntList<FRFACE> faces = c.faces;
    EXPECT_EQ(FRMcPocketRecognizeLocalFeaturesAlongSetup(body, faces, clusters, Along({0, 0, -1})).GetErrorCode(), 0);
    // With no faces there may be no cluster to look into. With the floor at z = -5 and the top,
    // only the right one of the part's two pockets is found.
    EXPECT_EQ(clusters.Count() ? clusters[0]->GetFeatures().Count() : 0, c.pockets);
    FRMcPocketDeleteClusters(clusters);
  }
}
