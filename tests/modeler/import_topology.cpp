#include <gtest/gtest.h>

#include "modeler/records.h"
#include "tests/solids.h"

namespace {

struct Counts {
  int faces, loops, edges, vertices;
};
bool operator==(const Counts& a, const Counts& b) {
  return a.faces == b.faces && a.loops == b.loops && a.edges == b.edges && a.vertices == b.vertices;
}
std::ostream& operator<<(std::ostream& out, const Counts& c) {
  return out << c.faces << " faces, " << c.loops << " loops, " << c.edges << " edges, " << c.vertices << " vertices";
}

Counts Count(const MOD_BODY& body) {
  Counts counts{body.num_faces(), 0, 0, 0};
  for (const MDLFace* face : InOrder(body.data()->faces))
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next) ++counts.loops;
  MODENT_LIST edges, vertices;
  counts.edges = body.all_edges(edges);
  counts.vertices = body.all_vertices(vertices);
  return counts;
}

}  // namespace

// Seams and poles are Open CASCADE's, not the part's: none may be left.
TEST(Import, LeavesNeitherSeamsNorPoles) {
  const struct {
    const char* what;
    Part part;
    Counts expected;
  } cases[] = {
      {"block", Block(4, 3, 2), {6, 6, 12, 8}},
      {"sphere", Sphere(10), {1, 0, 0, 0}},
      {"torus", Torus(10, 2), {1, 0, 0, 0}},
      {"cylinder", Cylinder(10, 20), {3, 4, 2, 2}},
      {"frustum", Cone(4, 10, 20), {3, 4, 2, 2}},
      {"cone to its apex", Cone(0, 10, 20), {2, 2, 1, 1}},
      {"drilled hole", Plate(20) - Drill(6, 10).Pointed(118), {8, 10, 14, 10}},
      {"cross hole on the seam", Cylinder(20, 30) - Cylinder(4, 30).Facing(1, 0, 0).At(15, 0, -15), {4, 8, 4, 4}},
      {"cross hole off the seam", Cylinder(20, 30) - Cylinder(4, 30).Facing(0, 1, 0).At(0, 15, -15), {4, 8, 4, 4}},
      {"hole through the poles of a sphere", Sphere(20) - Cylinder(4, 30).At(0, 0, 15), {2, 4, 2, 2}},
      {"hole across the seam of a sphere", Sphere(20) - Cylinder(4, 30).Facing(1, 0, 0).At(15, 0), {2, 4, 2, 2}},
      {"hole through both sides of a torus", Torus(10, 3) - Cylinder(1, 30).Facing(1, 0, 0).At(15, 0), {3, 8, 4, 4}},
      {"half sphere", Sphere(20) - Block(30, 30, 30), {2, 2, 1, 1}},
  };
  for (const auto& c : cases) EXPECT_EQ(Count(c.part), c.expected) << c.what;
}
