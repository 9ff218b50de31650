#include <gtest/gtest.h>

#include <BRepPrimAPI_MakeCone.hxx>

#include "modeler/booleans/section_sheet.h"
#include "tests/modeler/shape_checks.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

namespace {

struct Cut {
  MODENT_LIST front, back;
  int answer = 0;

  Cut(const MOD_BODY& body, const FRPosition& p, const FRUnitVector& n) { answer = body.section(p, n, front, back); }
  ~Cut() {
    for (const MODENT_LIST* side : {&front, &back})
      for (int i = 0; i < side->num_ents(); ++i) MOD_BODY((*side)[i]).delete_body();
  }
};

/// Middles of the edges that lie in the plane.
std::vector<FRPosition> MiddlesIn(const MODENT_LIST& bodies, const FRPosition& p, const FRUnitVector& n) {
  std::vector<FRPosition> middles;
  for (int i = 0; i < bodies.num_ents(); ++i) {
    MODENT_LIST edges;
    MOD_BODY(bodies[i]).all_edges(edges);
    for (int k = 0; k < edges.num_ents(); ++k) {
      const MOD_EDGE edge = edges[k];
      if (edge.start_pos().is_on_plane(n, p) && edge.mid_pos().is_on_plane(n, p)) middles.push_back(edge.mid_pos());
    }
  }
  return middles;
}

void ExpectSameBorder(const Cut& cut, const FRPosition& p, const FRUnitVector& n) {
  const std::vector<FRPosition> front = MiddlesIn(cut.front, p, n), back = MiddlesIn(cut.back, p, n);
  EXPECT_GT(front.size(), 0u);
  EXPECT_EQ(front.size(), back.size());
  for (const FRPosition& middle : front) EXPECT_EQ(std::count(back.begin(), back.end(), middle), 1);
}

}  // namespace

TEST(Section, CutsSolidsInClosedPieces) {
  const Part pipe = Cylinder(20, 30) - Drill(10, 40), stool = Block(40, 20, 30) - Block(20, 20, 25).At(0, 0, -5);
  const struct {
    const char* what;
    Part part;
    FRPosition point;
    FRUnitVector normal;
    std::vector<double> front, back;  // volumes
    int faces;                        // of the first in front
  } cases[] = {
      {"plate", Plate(10), {20, 0, 0}, FRXAxis, {18000}, {42000}, 6},
      {"across a pipe", pipe, {0, 0, -10}, FRZAxis, {750 * FR_PI}, {1500 * FR_PI}, 4},
      {"along a pipe", pipe, {0, 0, 0}, FRYAxis, {1125 * FR_PI}, {1125 * FR_PI}, 6},
      {"two legs", stool, {0, 0, -20}, FRZAxis, {40 * 20 * 5 + 2 * 10 * 20 * 15}, {2000, 2000}, 10},
      {"hollow ball", Sphere(20) - Sphere(10), {0, 0, 0}, FRZAxis, {1750 / 3. * FR_PI}, {1750 / 3. * FR_PI}, 3},
      {"beside a hollow", Sphere(20) - Sphere(2), {0, 0, 5}, FRZAxis, {625 / 3. * FR_PI}, {(1125 - 4 / 3.) * FR_PI}, 2},
      {"through a ring", Torus(10, 2), {0, 0, 0}, FRXAxis, {40 * FR_PI * FR_PI}, {40 * FR_PI * FR_PI}, 3},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    const std::string before = Snapshot(body);
    const Cut cut(body, c.point, c.normal);
    ASSERT_EQ(cut.answer, 1);
    EXPECT_TRUE(Snapshot(body) == before);
    ExpectSameBorder(cut, c.point, c.normal);
    for (const auto& [side, volumes] : {std::pair(&cut.front, &c.front), std::pair(&cut.back, &c.back)}) {
      ASSERT_EQ(side->num_ents(), static_cast<int>(volumes->size()));
      for (int i = 0; i < side->num_ents(); ++i) {
        const MOD_BODY piece = (*side)[i];
        EXPECT_TRUE(IsValid(piece));
        EXPECT_EQ(piece.check(), 1);
        EXPECT_NEAR(OcctVolumeOf(piece), (*volumes)[i], 1e-6 * (*volumes)[i]);
      }
    }
    EXPECT_EQ(MOD_BODY(cut.front[0]).num_faces(), c.faces);
  }
}

TEST(Section, CutsSheetsInOpenPieces) {
  const struct {
    const char* what;
    Part part;
    FRPosition face;
    FRUnitVector normal;
  } cases[] = {
      {"flat", Plate(10), {0, 0, 0}, FRXAxis},
      {"tube", Cylinder(20, 30), {10, 0, -15}, FRYAxis},
      {"blend round a post", Fillet(Cylinder(20, 30), 4, {{0, 10, 0}}), {9, 0, -1}, FRYAxis},
      {"blend of a leaning hole",
       Fillet(Plate(10) - Drill(6, 40).Facing(0.3, 0, 1).At(3, 0, 10), 1, {{0, 3, 0}}),
       {0, 3.3, -0.3},
       FRYAxis},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    MOD_BODY sheet = FaceAt(body, c.face).make_sheet();
    const double area = sheet.face().area(1e-6);
    const FRPosition origin;
    const Cut cut(sheet, origin, c.normal);
    ASSERT_EQ(cut.answer, 1);
    ASSERT_TRUE(cut.front.num_ents() == 1 && cut.back.num_ents() == 1);
    const MOD_BODY front = cut.front[0], back = cut.back[0];
    EXPECT_TRUE(front.num_faces() == 1 && back.num_faces() == 1);
    EXPECT_NEAR(front.face().area(1e-6), area / 2, 1e-4 * area);
    EXPECT_GT(front.face().get_point_on_face().project(origin, c.normal).distance(origin), 0);
    ExpectSameBorder(cut, origin, c.normal);
    sheet.delete_body();
  }
}

TEST(Section, RefusesAPlaneThatMisses) {
  const MOD_BODY plate = Plate(10), post = Cylinder(20, 10);
  for (const double z : {1., 0., -10., -11.}) EXPECT_EQ(Cut(plate, {0, 0, z}, FRZAxis).answer, 0) << z;
  EXPECT_EQ(Cut(post, {10, 0, 0}, FRXAxis).answer, 0) << "touches it";
  EXPECT_EQ(Cut(post, {9, 9, 0}, {1, 1, 0}).answer, 0) << "passes its box";
  EXPECT_EQ(Cut(plate, {0, 0, -5}, FRNullUnitVector).answer, 0);
  EXPECT_EQ(Cut(MOD_BODY(), {0, 0, -5}, FRZAxis).answer, 0);
}

TEST(SectionSheet, IsAFaceOfTheSection) {
  const Part stool = Block(40, 20, 30) - Block(20, 20, 25).At(0, 0, -5), post = Cylinder(20, 30);
  const double corners = 4 - FR_PI;  // that a rounding of radius 1 takes from four corners
  const struct {
    const char* what;
    Part part;
    FRPosition point;
    FRUnitVector normal;
    double area;
    int edges;
  } cases[] = {
      {"block", Block(40, 20, 30), {5, 0, 0}, FRXAxis, 600, 4},
      {"through its edges", Block(20, 20, 30), {0, 0, 0}, {1, 1, 0}, 600 * std::sqrt(2), 4},
      {"round a passage", stool, {0, 0, -10}, FRYAxis, 40 * 30 - 20 * 25, 8},
      {"one of two legs", stool, {0, 0, -20}, FRZAxis, 200, 4},
      {"rounded all over", Fillet(Block(40, 20, 30), 1), {0, 0, -10}, FRZAxis, 800 - corners, 8},
      {"along a post", post, {0, 0, -10}, FRXAxis, 600, 4},
      {"askew through a post", post, {0, 0, -15}, {0, 1, 1}, 100 * FR_PI * std::sqrt(2), 1},
      {"drilled", Block(40, 20, 30) - Drill(10, 40), {0, 0, -10}, FRZAxis, 800 - 25 * FR_PI, 5},
      {"a curved slice",
       post - Block(20, 20, 30).At(5, 0, 0),
       {0, 0, -10},
       FRZAxis,
       100 * FR_PI / 3 - 5 * std::sqrt(75),
       2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY sheet = SectionSheet(c.part, c.point, c.normal);
    ASSERT_FALSE(sheet.isNULL());
    EXPECT_NEAR(sheet.face().area(1e-9), c.area, 1e-6 * c.area);
    EXPECT_EQ(sheet.face().num_edges(), c.edges);
    EXPECT_TRUE(parallel(sheet.face().planar_normal(), c.normal));
    sheet.delete_body();
  }
  EXPECT_TRUE(SectionSheet(post, {0, 0, 1}, FRZAxis).isNULL()) << "misses it";
}

// Open CASCADE may lose a piece of a cone.
TEST(Section, LosesNothing) {
  const Part cone(BRepPrimAPI_MakeCone(gp_Ax2({4, 3, 8}, gp::DX()), 1.5, 0, 4).Shape());
  const MOD_BODY body = cone - Block(4, 3, 5).At(7, 3.5, 11) + Block(1, 4, 3).At(2.5, 5, 4);
  const Cut cut(body, {4, 4, 4}, {1, 2, 1});
  double volume = 0;
  for (const MODENT_LIST& side : {cut.front, cut.back})
    for (const MOD_BODY piece : side) volume += VolumeOf(piece);
  EXPECT_NEAR(volume, cut.answer ? VolumeOf(body) : 0, 1e-4);
}
