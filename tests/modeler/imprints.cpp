#include <gtest/gtest.h>

#include "tests/solids.h"

namespace {

/// A new sheet in the plane z = 0, 100 by 60.
MOD_BODY Sheet() {
  const MOD_BODY plate = Plate(10);
  return FaceAt(plate, {0, 0, 0}).make_sheet();
}

MODENT_LIST BorderOf(const MOD_FACE& face) {
  MODENT_LIST edges;
  face.all_edges(edges);
  return edges;
}

std::vector<double> Areas(const MODENT_LIST& faces) {
  std::vector<double> areas;
  for (int i = 0; i < faces.num_ents(); ++i) areas.push_back(MOD_FACE(faces[i]).area(1e-6));
  std::sort(areas.begin(), areas.end());
  return areas;
}

std::vector<double> AreasOf(const MOD_BODY& sheet) {
  MODENT_LIST faces;
  sheet.all_faces(faces);
  return Areas(faces);
}

/// Lines to draw.
struct Wires {
  ~Wires() {
    for (MOD_BODY& body : bodies) body.delete_body();
  }
  /// Ends the curve.
  void Add(MOD_CURVE curve, const FRInterval& range) {
    curve.createWireBody(range, bodies.emplace_back());
    bodies.back().all_edges(edges);
    curve.delete_curve();
  }
  void AddLine(const FRPosition& from, const FRPosition& to) {
    Add(mil_modeler->CreateLineSegment(from, to, 0), FRInterval(0, from.distance(to)));
  }

  std::vector<MOD_BODY> bodies;
  MODENT_LIST edges;
};

void ExpectAreas(const std::vector<double>& areas, const std::vector<double>& wanted) {
  ASSERT_EQ(areas.size(), wanted.size());
  for (std::size_t i = 0; i < areas.size(); ++i) EXPECT_NEAR(areas[i], wanted[i], 1e-4);
}

}  // namespace

TEST(Imprint, EdgesDivideASheetBelowThem) {
  const struct {
    const char* what;
    Part part;
    FRPosition face;  // whose border falls on the sheet
    std::vector<double> areas;
  } cases[] = {
      {"a square", Block(20, 10, 5).At(0, 0, 30), {0, 0, 30}, {200, 5800}},
      {"a circle", Cylinder(20, 5).At(0, 0, 30), {0, 0, 30}, {100 * FR_PI, 6000 - 100 * FR_PI}},
      {"a leaning circle",
       Cylinder(20, 5).Facing(0, 1, 1).At(0, 0, 30),
       {0, 0, 30},
       {70.7107 * FR_PI, 6000 - 70.7107 * FR_PI}},
      {"a circle seen edge-on", Cylinder(20, 5).Facing(1, 0, 0).At(0, 0, 30), {0, 0, 30}, {6000}},
      {"a wall seen edge-on", Block(20, 60, 5).At(0, 0, 30), {10, 0, 27}, {2400, 3600}},
      {"one that runs out", Block(20, 20, 5).At(50, 0, 30), {50, 0, 30}, {200, 5800}},
      {"the sheet's own border", Plate(10).At(0, 0, 30), {0, 0, 30}, {6000}},
      {"nearly its border", Block(99.9999, 60, 5).At(0, 0, 30), {0, 0, 30}, {6000}},
      {"one beside it", Block(10, 10, 5).At(90, 0, 30), {90, 0, 30}, {6000}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY above = c.part;
    MOD_BODY sheet = Sheet();
    const MOD_FACE before = sheet.face();
    ASSERT_EQ(mil_modeler->ImprintEdgesNormalToBody(BorderOf(FaceAt(above, c.face)), sheet), 1);
    ExpectAreas(AreasOf(sheet), c.areas);
    EXPECT_EQ(sheet.face(), before) << "the largest piece goes on";
    sheet.delete_body();
  }
}

TEST(Imprint, AnArcMayPassTheStartOfItsCircle) {
  const FRPosition centre(0, 0, 30);
  MOD_CURVE circle = mil_modeler->CreateCircle(centre, FRUnitVector(1, 2, 2), 10, centre + FRUnitVector(0, 1, -1) * 10);
  const FRInterval half(5, 5 + FR_PI);
  FRPosition ends[2];
  circle.eval_position(half.low(), ends[0]);
  circle.eval_position(half.high(), ends[1]);
  Wires wires;
  wires.Add(circle, half);
  wires.AddLine(ends[0], ends[1]);
  MOD_BODY sheet = Sheet();
  ASSERT_EQ(mil_modeler->ImprintEdgesNormalToBody(wires.edges, sheet), 1);
  ExpectAreas(AreasOf(sheet), {100 * FR_PI / 3, 6000 - 100 * FR_PI / 3});
  sheet.delete_body();
}

TEST(Imprint, ACircleSeenEdgeOnReachesTheLinesBesideIt) {
  Wires wires;
  const double start = 0.05;  // away from its widest place
  wires.Add(mil_modeler->CreateCircle({0, 0, 20}, FRYAxis, 10, {10 * std::cos(start), 0, 20 + 10 * std::sin(start)}),
            FRInterval(0, 2 * FR_PI));
  wires.AddLine({-10, 0, 5}, {-10, 5, 5});
  wires.AddLine({-10, 5, 5}, {10, 5, 5});
  wires.AddLine({10, 5, 5}, {10, 0, 5});
  MOD_BODY sheet = Sheet();
  ASSERT_EQ(mil_modeler->ImprintEdgesNormalToBody(wires.edges, sheet), 1);
  ExpectAreas(AreasOf(sheet), {100, 5900});
  sheet.delete_body();
}

TEST(Imprint, AnOutlineThatTouchesOtherLinesStaysAHole) {
  const MOD_BODY shaft = (Cylinder(20, 60) - Cylinder(6, 60).Facing(0, 1, 0).At(0, 30, -30)).Facing(1, 0, 0).At(30, 0);
  Wires wires;
  for (const double y : {-10., 10.}) {
    wires.AddLine({30, y, 0}, {3, y, 0});
    wires.AddLine({-3, y, 0}, {-30, y, 0});
  }
  for (const double x : {3., -3.}) wires.AddLine({x, 10, 0}, {x, -10, 0});
  shaft.all_edges(wires.edges);
  MOD_BODY sheet = Sheet();
  ASSERT_EQ(mil_modeler->ImprintEdgesNormalToBody(wires.edges, sheet), 1);
  const double middle = 60 + 182 * std::asinh(3 / std::sqrt(91));  // the hole takes a little off both sides
  ExpectAreas(AreasOf(sheet), {middle, 540, 540, 4920 - middle});
  sheet.delete_body();
}

/// A bore through a ball ends along two splines, which lie over its outline.
TEST(Imprint, ABoreDrawsItsOutlineWhateverItEndsOn) {
  const MOD_BODY above = Sphere(40) - Cylinder(8, 60).At(6, 0, 30);
  MOD_BODY sheet = Sheet();
  ASSERT_EQ(mil_modeler->ImprintEdgesNormalToBody(BorderOf(FaceAt(above, {10, 0, 0})), sheet), 1);
  ExpectAreas(AreasOf(sheet), {16 * FR_PI, 6000 - 16 * FR_PI});
  MODENT_LIST edges;
  sheet.all_edges(edges);
  for (const MOD_EDGE edge : edges) EXPECT_LE(edge.geometry().type(), mil_curve_type::circle);
  sheet.delete_body();
}

TEST(Imprint, SmoothBordersKeepTheirEdges) {
  const MOD_BODY above = Fillet(Block(20, 10, 5), 2, {{10, 5, -2}, {-10, 5, -2}, {10, -5, -2}, {-10, -5, -2}});
  MOD_BODY sheet = Sheet();
  ASSERT_EQ(mil_modeler->ImprintEdgesNormalToBody(BorderOf(FaceAt(above, {0, 0, 0})), sheet), 1);
  MODENT_LIST edges;
  sheet.all_edges(edges);
  EXPECT_EQ(edges.num_ents(), 4 + 8);
  sheet.delete_body();
}

TEST(Imprint, ASolidLeavesItsOutline) {
  MOD_BODY sheet = Sheet();
  const MOD_BODY post = Cylinder(20, 10).At(0, 0, 5), far = Cylinder(20, 10).At(0, 0, 50);
  MOD_FACE inside;
  for (const char* when : {"new", "there already"}) {
    SCOPED_TRACE(when);
    ASSERT_EQ(mil_modeler->ImprintBodies(sheet, post, inside), 1);
    EXPECT_NEAR(inside.area(1e-6), 100 * FR_PI, 1e-4);
    EXPECT_EQ(sheet.num_faces(), 2);
  }
  EXPECT_EQ(mil_modeler->ImprintBodies(sheet, far, inside), 0);
  EXPECT_TRUE(inside.isNULL());
  MOD_BODY none;
  EXPECT_EQ(mil_modeler->ImprintBodies(none, post, inside), 0);
  sheet.delete_body();
}

TEST(Imprint, ProfilesKnowTheirShadows) {
  const MOD_BODY a = Block(20, 20, 5).At(0, 0, 30), b = Block(20, 20, 5).At(10, 0, 50),
                 off = Block(9, 9, 5).At(90, 0, 9);
  MODENT_LIST profiles;
  for (const MOD_BODY& body :
       {FaceAt(a, {0, 0, 30}).make_sheet(), FaceAt(b, {10, 0, 50}).make_sheet(), FaceAt(off, {90, 0, 9}).make_sheet()})
    profiles.push(body);
  MOD_BODY sheet = Sheet();
  MILMap<FRBODY, MODENT_LIST> faces;
  ASSERT_EQ(mil_modeler->ProjectProfilesAndImprint(profiles, {0, 0, -100}, sheet, faces), 1);
  ExpectAreas(AreasOf(sheet), {200, 200, 200, 5400});
  ASSERT_EQ(faces.Count(), 2);
  for (int i : {0, 1}) ExpectAreas(Areas(*faces.Find(MOD_BODY(profiles[i]))), {200, 200});
  EXPECT_EQ(mil_modeler->ProjectProfilesAndImprint(profiles, {1, 0, 0}, sheet, faces), 0) << "along the sheet";
  for (int i = 0; i < profiles.num_ents(); ++i) MOD_BODY(profiles[i]).delete_body();
  sheet.delete_body();
}

// New faces run backwards until they are merged, as if they were all that lies outside them.
TEST(Imprint, FacesCutEachOtherOnlyWithinTheirOutlines) {
  const MOD_BODY plate = Plate(10);
  for (const auto& [x, cuts] : {std::pair(0, 1), {80, 0}}) {
    const MOD_BODY post = Block(10, 10, 20).At(x, 0, 10);
    MOD_BODY top = FaceAt(plate, {45, 25, 0}).make_sheet(), side = FaceAt(post, {x + 5., 0, 0}).make_sheet();
    for (const bool isBackwards : {false, true}) {
      if (isBackwards) MilSetGeometry::SetFaceGeometry(top.face(), top.face(), !top.face().sense());
      EXPECT_EQ(mil_modeler->CheckImprint(top, side), cuts) << isBackwards;
      EXPECT_EQ(mil_modeler->CheckImprint(side, top), cuts) << isBackwards;
    }
    top.delete_body();
    side.delete_body();
  }
}
