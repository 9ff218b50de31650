/*
 * Compares the numbers that a view gives each face with values worked out by hand for simple
 * parts. ExpectNumbers builds the view, finds faces by points on them and makes sure that no face
 * of the body was left out. A filleted pocket is measured twice, once as it is and once seen
 * through its fillets, where it must match the sharp pocket. The last test is about corners where
 * the same two faces share more than one edge.
 */
#include <gtest/gtest.h>

#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <set>

#include "afr/part_links.h"
#include "tests/afr/support.h"

namespace {

// Faces of one part that share the same numbers, each named by a point on it.
struct Faces {
  const char* what;
  std::vector<FRPosition> at;
  const char* numbers;
};

const Part kBlock = Block(100, 60, 20);
// The points lie at z = -15, below the cuts 10 deep. At z = -10 the ones at the ends would fall on
// the rim of the slot's floor.
const std::vector<FRPosition> kSides = {{50, 0, -15}, {-50, 0, -15}, {0, 30, -15}, {0, -30, -15}};
// The top's point is close to a corner, clear of the pocket, the holes and the boss in the middle.
const FRPosition kTop{-45, -25, 0}, kBottom{0, 0, -20};

/// Every face of the body must be among those expected.
void ExpectNumbers(const char* part, const MOD_BODY& body, const std::vector<Faces>& expected) {
  AFR_BODY view(body);
  ASSERT_EQ(view.init(), 1) << part;
  // Holds each face once, however many points hit it. A point that lands on a wrong face with the
  // same numbers therefore still shows, as the count falls short of the body's.
  std::set<const AFR_FACE*> seen;
  for (const Faces& faces : expected) {
    for (const FRPosition& point : faces.at) {
      const AFR_FACE* face = view.get_afr_face(FaceAt(body, point));
      EXPECT_EQ(NumbersOf(face), faces.numbers) << part << ": " << faces.what;
      seen.insert(face);
    }
  }
  EXPECT_EQ(static_cast<int>(seen.size()), body.num_faces()) << part;
}

}  // namespace

TEST(FaceNumbers, OfPartsWorkedOutByHand) {
  // The first number counts edges: 8 for a top around a pocket, 5 around a drilled hole. In the
  // middle group of a flat face, the last two count the concave and convex outer edges towards
  // neighbours whose own group begins with 1, and the second counts those towards the others. A
  // wall of the slot has "1 2 1 1": two ends that begin with 0, the floor across a concave edge
  // and the outside across a convex one.
  const struct {
    const char* part;
    MOD_BODY body;
    std::vector<Faces> faces;
  } cases[] = {
      {"rectangular pocket",
       kBlock - Block(40, 20, 10),
       {{"top", {kTop}, "8 1 0 0 0 / 0 0 0 4 / 3"},
        {"sides", kSides, "4 0 0 2 0 / 1 1 0 3 / 1"},
        {"bottom", {kBottom}, "4 0 0 0 0 / 1 0 0 4 / 0"},
        {"walls", {{20, 0, -5}, {-20, 0, -5}, {0, 10, -5}, {0, -10, -5}}, "4 0 2 2 0 / 1 1 3 0 / 1"},
        {"floor", {{0, 0, -10}}, "4 0 0 0 0 / 1 0 4 0 / 0"}}},
      {"through slot",
       kBlock - Block(100, 20, 10),
       {{"ends", {{50, 0, -15}, {-50, 0, -15}}, "8 0 0 0 1 / 0 0 0 8 / 0"},
        {"outside", {{0, 20, 0}, {0, -20, 0}, {0, 30, -10}, {0, -30, -10}, kBottom}, "4 0 0 4 0 / 1 2 0 2 / 10"},
        {"walls", {{0, 10, -5}, {0, -10, -5}}, "4 0 2 4 0 / 1 2 1 1 / 10"},
        {"floor", {{0, 0, -10}}, "4 0 4 4 0 / 1 2 2 0 / 10"}}},
      {"step",
       kBlock - Block(100, 20, 10).At(0, 20),
       {{"ends", {{50, 0, -15}, {-50, 0, -15}}, "6 0 0 0 1 / 0 0 0 6 / 0"},
        {"outside", {kTop, {0, 30, -15}, {0, -30, -10}, kBottom}, "4 0 0 4 0 / 1 2 0 2 / 10"},
        {"wall and floor", {{0, 10, -5}, {0, 20, -10}}, "4 0 2 4 0 / 1 2 1 1 / 10"}}},
      {"boss",
       kBlock + Block(20, 20, 10).At(0, 0, 10),
       {{"top", {kTop}, "8 1 0 0 0 / 0 0 0 4 / 3"},
        {"sides", kSides, "4 0 0 2 0 / 1 1 0 3 / 1"},
        {"walls", {{10, 0, 5}, {-10, 0, 5}, {0, 10, 5}, {0, -10, 5}}, "4 0 2 2 0 / 1 1 0 3 / 1"},
        {"bottom and boss top", {kBottom, {0, 0, 10}}, "4 0 0 0 0 / 1 0 0 4 / 0"}}},
      {"round through hole",
       kBlock - Drill(10, 20),
       {{"top and bottom", {kTop, {-45, -25, -20}}, "5 1 0 0 0 / 0 0 0 4 / 3"},
        {"sides", kSides, "4 0 0 4 0 / 1 2 0 2 / 10"},
        {"wall", {{5, 0, -10}}, "2 0 0 0 0 / 1 -1 0 0 / 10"}}},
      {"round blind hole",
       kBlock - Drill(10, 10),
       {{"top", {kTop}, "5 1 0 0 0 / 0 0 0 4 / 3"},
        {"sides", kSides, "4 0 0 2 0 / 1 1 0 3 / 1"},
        {"bottom", {kBottom}, "4 0 0 0 0 / 1 0 0 4 / 0"},
        {"wall", {{5, 0, -5}}, "2 0 0 0 0 / 1 -1 1 0 / 10"},
        {"floor", {{0, 0, -10}}, "1 0 0 0 0 / 1 0 1 0 / 0"}}},
      {"ball", Sphere(10), {{"ball", {{5, 0, 0}}, "0 0 -1 0 0 / 1 0 -1 -1 / 10"}}},
  };
  for (const auto& c : cases) ExpectNumbers(c.part, c.body, c.faces);
}

TEST(FaceNumbers, OfAFilletedPocketAreThoseOfASharpOneWhenSeenThrough) {
  const Part sharp = kBlock - Block(40, 20, 10);
  const Part pocket = Fillet(sharp, 3, {{20, 10, -5}, {20, -10, -5}, {-20, 10, -5}, {-20, -10, -5}});
  const std::vector<FRPosition> walls = {{20, 0, -5}, {-20, 0, -5}, {0, 10, -5}, {0, -10, -5}};
  const std::vector<FRPosition> fillets = {{19, 9, -5}, {19, -9, -5}, {-19, 9, -5}, {-19, -9, -5}};
  const MOD_BODY part = pocket;
  // Each rounded corner adds an arc to the rim, so the top has 4 + 4 + 4 = 12 edges and the floor
  // 8. The walls meet the fillets smoothly, and such an edge counts with the concave ones: two
  // fillets and the floor make the 3.
  ExpectNumbers("as it is", part,
                {{"top", {kTop}, "12 1 0 0 0 / 0 0 0 4 / 3"},
                 {"sides", kSides, "4 0 0 2 0 / 1 1 0 3 / 1"},
                 {"bottom", {kBottom}, "4 0 0 0 0 / 1 0 0 4 / 0"},
                 {"walls", walls, "4 0 2 4 0 / 1 1 3 0 / 10"},
                 {"fillets", fillets, "4 0 2 4 0 / 1 1 3 0 / 10"},
                 {"floor", {{0, 0, -10}}, "8 0 0 0 0 / 1 0 8 0 / 0"}});

  // Recognition sees a copy of the part, on which it finds the marks and the joined faces.
  const SeenThroughFillets control(part);
  lnk_define_partlink_attrib_type(part);
  MOD_BODY copy = lnk_copy_body_with_partlinks(part);
  // Apart from the fillets' own row, these are the numbers of the sharp pocket above: the top is
  // back at 8 edges, the floor at 4, and the walls meet each other as if no fillet lay between
  // them.
  ExpectNumbers("seen through", copy,
                {{"top", {kTop}, "8 1 0 0 0 / 0 0 0 4 / 3"},
                 {"sides", kSides, "4 0 0 2 0 / 1 1 0 3 / 1"},
                 {"bottom", {kBottom}, "4 0 0 0 0 / 1 0 0 4 / 0"},
                 {"walls", walls, "4 0 2 2 0 / 1 1 3 0 / 1"},
                 {"fillets", fillets, "4 0 0 0 0 / 1 1 3 0 / 10"},
                 {"floor", {{0, 0, -10}}, "4 0 0 0 0 / 1 0 4 0 / 0"}});
  copy.delete_body();
  lnk_remove_partlink_attrib_type();
}

/// A wall stands on a plate half of which is cut off beside it. The plate runs on through two
/// tunnels in the wall, so that the two faces meet in a concave edge and, at one mouth, in a
/// convex one.
TEST(FaceNumbers, CornersGoByTheEdgeThatEndsThere) {
  // The second pass is the mirror image of the first, in which the cut lies at x > 0 and the wall
  // at x < 0.
  for (int side : {1, -1}) {
    const Part plate = Block(40, 60, 10) - Block(20, 40, 10).At(side * 10, -10);
    const Part wall = Block(10, 60, 20).At(side * -5, 0, 20);
    const Part tunnels = Block(10, 10, 10).At(side * -5, -5, 10) + Block(10, 10, 10).At(side * -5, 15, 10);
    // The sum of the solids leaves faces in one plane divided. They have to be joined first, or
    // the wall and the side of the cut below it would be separate faces and the convex edge at the
    // mouth would not be between the same two.
    ShapeUpgrade_UnifySameDomain oneFaceAPlane((plate + (wall - tunnels)).Shape());
    oneFaceAPlane.Build();
    const MOD_BODY body = Part(oneFaceAPlane.Shape());
    AFR_BODY view(body);
    ASSERT_EQ(view.init(), 1);
    // The face at y = 30 is shaped like a T turned upside down, with 2 corners where the wall
    // rises from the plate. At x = 0 the faces that meet there also share the convex edge at the
    // tunnel's mouth, from y = -10 to 0; judging the corner by that edge would lose one of the
    // two.
    EXPECT_EQ(view.get_afr_face(FaceAt(body, {0, 30, -5}))->get_dts6(), 2) << "cut on side " << side;
  }
}
