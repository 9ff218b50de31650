#include <gtest/gtest.h>

#include "fr/occt.h"
#include "modeler/records/records.h"
#include "tests/modeler/shape_checks.h"
#include "tests/solids.h"

namespace {

/// Remembers which surface it was put on, and follows pieces that are cut off.
class Origin : public MOD_ATTRIB {
 public:
  Origin(const MOD_FACE& face, const MOD_ATTRIB_DEF& type)
      : MOD_ATTRIB(face, type), m_surface(face.geometry().copy()) {}
  MOD_ATTRIB* clone(bool split) const override { return split ? new Origin(*this) : nullptr; }
  bool IsOfFace(const MOD_FACE& face) const {
    const FRPosition point = face.get_point_on_face();
    return m_surface.GetClosestPoint(point).distance(point) < FR_RESABS;
  }

 private:
  MOD_SURFACE m_surface;
};

MODENT_LIST FacesOf(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  return faces;
}

int NumLoops(const MOD_BODY& body) {
  int count = 0;
  for (const MDLFace* face : InOrder(body.data()->faces))
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next) ++count;
  return count;
}

}  // namespace

TEST(Boolean, KeepsOneFaceWhereTheToolContinuesIt) {
  const Part block = Block(40, 30, 20);
  const struct {
    const char* what;
    Part part, tool;
    bool unite;
    int faces, loops, edges;
  } cases[] = {
      {"pocket filled", block - Block(10, 8, 5), Block(10, 8, 5), true, 6, 6, 12},
      {"round pocket filled", block - Cylinder(10, 5), Cylinder(10, 5), true, 6, 6, 12},
      {"slot filled", block - Block(10, 30, 5), Block(10, 30, 5), true, 6, 6, 12},
      {"boss taken off", block + Block(10, 8, 5).At(0, 0, 5), Block(10, 8, 5).At(0, 0, 5), false, 6, 6, 12},
      {"step on the whole length filled", block - Block(10, 30, 5).At(15, 0), Block(10, 30, 5).At(15, 0), true, 6, 6,
       12},
      {"flat on a shaft filled", Cylinder(20, 30) - Block(30, 30, 40).At(23, 0), Cylinder(20, 30), true, 3, 4, 2},
      {"groove deepened", block - Block(10, 30, 5), Block(10, 30, 3).At(0, 0, -5), false, 10, 10, 24},
      {"hole drilled", block, Drill(6, 20), false, 7, 10, 14},
      {"contact in a face", block, Block(10, 8, 5).At(0, 0, 5), true, 11, 12, 24},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part.Body(), tool = c.tool.Body();
    const double expected = OcctVolumeOf(c.unite ? (c.part + c.tool).Shape() : (c.part - c.tool).Shape());
    MOD_BODY changed = body;
    ASSERT_EQ(c.unite ? changed.unite(tool) : changed.subtract(tool), 1);
    MODENT_LIST edges;
    EXPECT_EQ(body.num_faces(), c.faces);
    EXPECT_EQ(NumLoops(body), c.loops);
    EXPECT_EQ(body.all_edges(edges), c.edges);
    EXPECT_NEAR(OcctVolumeOf(body), expected, 1e-6 * expected);
    EXPECT_TRUE(IsValid(body));
    EXPECT_TRUE(tool.isNULL());
  }
}

// What was found on a part is looked up again after every change of it.
TEST(Boolean, SurvivorsAndPiecesAreKnownAfterAChainOfCuts) {
  MOD_BODY body = Cylinder(60, 80) + Block(80, 40, 40).At(0, 0, -20);
  MOD_ATTRIB_DEF* type = MOD_ATTRIB_DEF::define_attrib_type("origin", body);
  const MODENT_LIST faces = FacesOf(body);
  for (int i = 0; i < faces.num_ents(); ++i) new Origin(faces[i], *type);

  const Part tools[] = {
      Drill(8, 100),
      Drill(8, 100).At(12, 0),
      Block(10, 100, 10),
      Block(100, 6, 8).At(0, 0, -2),
      Cylinder(10, 200).Facing(1, 0, 0).At(100, 0, -50),
      Block(20, 20, 15).At(38, 18, -20),
      Cone(20, 4, 12).At(20, 0, -2),
      Sphere(14).At(-38, 0, -20),
      Torus(30, 3).At(0, 0, -70),
      Block(200, 200, 10).At(0, 0, -75),
  };
  for (const Part& tool : tools) {
    const MODENT_LIST before = FacesOf(body);
    const double expected = OcctVolumeOf((Part(ShapeFromBody(body)) - tool).Shape());
    MODENT_LIST touched;
    ASSERT_EQ(body.subtract(tool.Body(), nullptr, &touched), 1);
    EXPECT_TRUE(IsValid(body));
    EXPECT_NEAR(OcctVolumeOf(body), expected, 1e-6 * expected);

    const MODENT_LIST after = FacesOf(body);
    int last = -1, place;
    for (int i = 0; i < after.num_ents(); ++i) {
      const auto* origin = static_cast<Origin*>(MOD_ATTRIB::find_attrib(after[i], type));
      EXPECT_TRUE(!origin || origin->IsOfFace(after[i]));
      if (!before.find(after[i], &place)) continue;
      EXPECT_GT(place, last) << "survivors in another order";
      last = place;
    }
    for (int i = 0; i < touched.num_ents(); ++i) EXPECT_TRUE(before.find(touched[i]) && after.find(touched[i]));
  }
  MOD_ATTRIB_DEF::remove_attrib_type(type);
}

// Callers look each face that was touched up in what they knew of the body before.
TEST(Boolean, FillingAPocketTouchesOnlyTheFaceAroundIt) {
  const Part halves = Block(30, 40, 20).At(-15, 0) + Block(30, 40, 20).At(15, 0), pocket = Block(10, 8, 5).At(15, 0);
  MOD_BODY body = halves - pocket;
  const MOD_FACE around = FaceAt(body, {2, 0, 0}), beside = FaceAt(body, {-2, 0, 0});
  const MODENT_LIST before = FacesOf(body);
  MODENT_LIST touched;
  ASSERT_EQ(body.unite(pocket.Body(), &touched), 1);
  EXPECT_EQ(body.num_faces(), 10) << "the top stays divided";
  EXPECT_TRUE(around.is_live() && beside.is_live());
  ASSERT_EQ(touched.num_ents(), 1);
  EXPECT_EQ(touched[0], around);
  const MODENT_LIST after = FacesOf(body);
  for (int i = 0; i < after.num_ents(); ++i) EXPECT_TRUE(before.find(after[i]));
}
