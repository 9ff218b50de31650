/*
 * Checks how attribute kinds compare a value with a face or arc record, how they are written as
 * text, and which of them a template graph gives to the faces of a block. ArcKind and NodeKind
 * take a definition from the registered lists and set its value and level, and Match then decides.
 * Written collects the output of Save through a temporary file.
 */
#include <gtest/gtest.h>

#include "fr/udf.h"
#include "tests/solids.h"
#include "udf/faces/kind_registry.h"
#include "udf/templates/template_graph.h"

namespace {

/// The object of a kind with a value of its own.
UdfAttribKind<UdfArcRecord> ArcKind(int id, double value, int level) {
  for (const auto& definition : UdfArcAttributes()) {
    if (definition.id != id) continue;
    UdfAttribKind<UdfArcRecord> kind(definition);
    kind.Value = value;
    kind.SetLevel(level);
    return kind;
  }
  // An id that isn't registered ends the test with an exception instead of passing as a mismatch.
  throw std::out_of_range("no such kind");
}
UdfAttribKind<UdfNodeRecord> NodeKind(int id, double value, int level) {
  for (const auto& definition : UdfNodeAttributes()) {
    if (definition.id != id) continue;
    UdfAttribKind<UdfNodeRecord> kind(definition);
    kind.Value = value;
    kind.SetLevel(level);
    return kind;
  }
  throw std::out_of_range("no such kind");
}

template <class Work>
std::string Written(const Work& work) {
  FILE* const file = std::tmpfile();
  work(file);
  std::rewind(file);
  std::string text;
  // The character is kept as an int until it is compared, since EOF lies outside the range of
  // characters.
  for (int c; (c = std::fgetc(file)) != EOF;) text += static_cast<char>(c);
  std::fclose(file);
  return text;
}

}  // namespace

TEST(Kinds, CompareByLevel) {
  UdfNodeRecord face;
  face.Face.Data.InnerLoops = 2;
  face.Face.Data.SurfaceCode = kUdfTorus;
  const struct {
    int id;
    double value;
    // The level selects the comparison. With two inner loops, level 0 takes a value of 1 but not
    // 3, level 1 takes 2 but not 1, and level -1 takes even 9.
    int level, matches;
  } faces[] = {
      {UDF_KIND_DTS3, 1, 0, 1},  {UDF_KIND_DTS3, 3, 0, 0},         {UDF_KIND_DTS3, 1, 1, 0},
      {UDF_KIND_DTS3, 2, 1, 1},  {UDF_KIND_DTS3, 3, 3, 1},         {UDF_KIND_DTS3, 2, 7, 0},
      {UDF_KIND_DTS3, 9, -1, 1}, {UDF_KIND_SURFACE_TYPE, 0, 0, 1}, {UDF_KIND_SURFACE_TYPE, 0, 1, 0},
  };
  for (const auto& c : faces) {
    EXPECT_EQ(NodeKind(c.id, c.value, c.level).Match(face), c.matches) << c.id << " at level " << c.level;
  }

  UdfArcRecord arc;
  arc.Arc.Geometry.Convexity = 1;
  arc.Arc.Geometry.DihedralAngle = 1.0;
  const struct {
    int id;
    double value;
    // At level 1 an angle may differ by 0.01 unless told otherwise: 1.005 fits 1.0, 1.02 does not.
    int level, matches;
  } arcs[] = {
      {UDF_KIND_ANGLE, 1.005, 1, 1}, {UDF_KIND_ANGLE, 1.02, 1, 0},       {UDF_KIND_ANGLE, 0.9, 2, 1},
      {UDF_KIND_ANGLE, 0.9, 3, 0},   {UDF_KIND_ANGLE, 1.0, 4, 0},        {UDF_KIND_CONVEXITY, 0, 1, 0},
      {UDF_KIND_CONVEXITY, 0, 7, 1}, {UDF_KIND_CONVEXITY_SIGN, 1, 1, 1},
  };
  for (const auto& c : arcs) {
    EXPECT_EQ(ArcKind(c.id, c.value, c.level).Match(arc), c.matches) << c.id << " at level " << c.level;
  }

  UdfAttribKind<UdfArcRecord> relaxed = ArcKind(UDF_KIND_ANGLE, 1.1, -1);
  // The values 1.1 and 1.0 differ by 0.1, which lies within 0.15 but not within 0.05, although
  // level -1 by itself compares nothing.
  relaxed.SetTolerance(0.15);
  EXPECT_TRUE(relaxed.Match(arc));
  relaxed.SetTolerance(0.05);
  EXPECT_FALSE(relaxed.Match(arc)) << "a tolerance switches the comparison on";
}

TEST(Kinds, AreWrittenAsText) {
  EXPECT_EQ(Written([](FILE* file) { NodeKind(UDF_KIND_DTS3, 2, 1).Save(file); }),
            "<attribute id=\"15\" name=\"udf_dts3\">\n<Value>2</Value>\n<Level>1</Level>\n<Tol>0.000000</Tol>\n"
            "</attribute>\n");
  EXPECT_EQ(Written([](FILE* file) { ArcKind(UDF_KIND_ANGLE, 0.5, 1).Save(file); }),
            "<attribute id=\"1\" name=\"udf_angle\">\n<high>0.000000</high>\n<low>0.000000</low>\n"
            "<Value>0.500000</Value>\n<Level>1</Level>\n<Tol>0.010000</Tol>\n</attribute>\n");
}

TEST(Kinds, DescribeTheFacesOfATemplate) {
  UdfInitializeSession();
  const MOD_BODY body = Block(10, 20, 30);
  MODENT_LIST top, sides;
  top.push(FaceAt(body, {0, 0, 0}));
  for (const MOD_FACE& side : {FaceAt(body, {5, 0, -9}), FaceAt(body, {0, 10, -9}), FaceAt(body, {-5, 0, -9})}) {
    sides.push(side);
  }
  UdfTemplateGraph graph(top, sides);
  std::vector<int> arcs, related;
  for (const GTL::node& n : graph.nodes()) {
    arcs.push_back(n.degree());
    related.push_back(static_cast<int>(graph.Record(n).Relations.size()));
  }
  // Nodes follow the order top, x = 5, y = 10, x = -5. The top meets the three sides, and the side
  // at y = 10 meets the top and both others, while those two don't touch each other and have 2
  // arcs.
  EXPECT_EQ(arcs, (std::vector<int>{3, 2, 3, 2}));
  EXPECT_EQ(related, (std::vector<int>{0, 1, 0, 1})) << "the two sides that face each other";
  const auto& attributes = graph.Record(*graph.edges_begin()).Attributes;
  ASSERT_EQ(attributes.size(), 3u);
  EXPECT_EQ(attributes[1].GetKindId(), UDF_KIND_RIGHT_ANGLE);
  EXPECT_NEAR(attributes[1].Value, FR_PI_by_2, 1e-9);
  UdfTerminateSession();
}
