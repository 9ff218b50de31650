#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Circ.hxx>
#include <gp_Pln.hxx>

#include "modeler/bodies/make_sheet.h"
#include "modeler/faces/check_face.h"
#include "modeler/records/records.h"
#include "tests/solids.h"

namespace {

using Points = std::vector<std::pair<double, double>>;

TopoDS_Wire Polygon(const Points& points) {
  BRepBuilderAPI_MakePolygon polygon;
  for (const auto& [x, y] : points) polygon.Add({x, y, 0});
  polygon.Close();
  return polygon.Wire();
}

TopoDS_Wire Circle(double x, double y, double radius, bool clockwise) {
  return BRepBuilderAPI_MakeWire(
      BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2({x, y, 0}, clockwise ? -gp::DZ() : gp::DZ()), radius)));
}

/// A square with one round corner, whose arc begins this angle before it is level with the side.
TopoDS_Wire RoundedSquare(double early) {
  const TopoDS_Edge arc = BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2({9.5, 9.5, 0}, gp::DZ()), 0.5), -early, FR_PI_by_2);
  BRepBuilderAPI_MakeWire wire(arc);
  const gp_Pnt corners[] = {
      {9.5, 10, 0}, {0, 10, 0}, {0, 0, 0}, {10, 0, 0}, {9.5 + std::cos(early) / 2, 9.5 - std::sin(early) / 2, 0}};
  for (int i = 0; i < 4; ++i) wire.Add(BRepBuilderAPI_MakeEdge(corners[i], corners[i + 1]));
  return wire;
}

/// A sheet in the xy plane that looks up, with the wires as they are.
Part Sheet(const std::vector<TopoDS_Wire>& wires) {
  BRepBuilderAPI_MakeFace face(gp_Pln(), wires.front());
  for (std::size_t i = 1; i < wires.size(); ++i) face.Add(wires[i]);
  return Part(face.Face());
}

}  // namespace

TEST(Check, FindsWhatIsWrongWithAFace) {
  const TopoDS_Wire square = Polygon({{0, 0}, {10, 0}, {10, 10}, {0, 10}});
  const struct {
    const char* what;
    Part part;
    bool sound;
  } cases[] = {
      {"square", Sheet({square}), true},
      {"two round holes", Sheet({square, Circle(3, 3, 2, true), Circle(7, 7, 2, true)}), true},
      {"hole the wrong way round", Sheet({square, Circle(5, 5, 2, false)}), false},
      {"hole outside", Sheet({square, Circle(15, 5, 2, true)}), false},
      {"hole across the outline", Sheet({square, Circle(9, 5, 2, true)}), false},
      {"hole that touches the outline", Sheet({square, Circle(8, 5, 2, true)}), false},
      {"holes that cross", Sheet({square, Circle(4, 5, 2, true), Circle(6, 5, 2, true)}), false},
      {"hole within a hole", Sheet({square, Circle(5, 5, 3, true), Circle(5, 5, 1, true)}), false},
      {"narrow ring", Sheet({Circle(5, 5, 3, false), Circle(5, 5, 2.9999, true)}), true},
      {"bow tie", Sheet({Polygon({{0, 0}, {10, 10}, {10, 0}, {0, 10}})}), false},
      {"spike without width", Sheet({Polygon({{0, 0}, {10, 0}, {10, 10}, {5, 10}, {5, 15}, {5, 10}, {0, 10}})}), false},
      {"edge half along another", Sheet({Polygon({{0, 0}, {10, 0}, {4, 0}, {4, 5}, {0, 5}})}), false},
      {"arc that leaves along a line", Plate(5, 40, 20) - Cylinder(10, 20).At(15, 5) - Block(20, 10, 10).At(5, 5),
       true},
      {"arc that begins a hair early", Sheet({RoundedSquare(1.7e-6)}), true},
      {"ball", Sphere(10), true},
      {"ball with a side that passes over its pole", Sphere(2).At(0, 3) + Block(1, 4, 3).At(0.5, 3), true},
      {"ring with a hole", Torus(10, 3) - Cylinder(2, 30), true},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    int valid = -1, errors = -1;
    EXPECT_EQ(body.mil_check(valid), 1) << c.what;
    EXPECT_EQ(valid, c.sound) << c.what;
    EXPECT_EQ(body.check(), c.sound) << c.what;
    if (body.num_faces() > 1) continue;
    EXPECT_EQ(MDLCheckTopology(body.face(), errors), 1) << c.what;
    EXPECT_EQ(errors, !c.sound) << c.what;
  }
}

TEST(Check, FindsTurnedFacesAndEdgesOffTheirFaces) {
  const struct {
    const char* what;
    void (*harm)(MOD_BODY&);
  } cases[] = {
      {"face inside out", [](MOD_BODY& body) { body.face().data()->along ^= true; }},
      {"vertex moved away", [](MOD_BODY& body) { body.data()->vertices.first->point += FRVector(0, 0, 0.01); }},
      {"curve off its surfaces",
       [](MOD_BODY& body) {
         MDLCurve* curve = body.data()->edges.first->curve.get();
         curve->geom = Handle(Geom_Curve)::DownCast(curve->geom->Translated(gp_Vec(0.01, 0.01, 0.01)));
       }},
  };
  for (const auto& c : cases) {
    MOD_BODY body = Plate(10) - Drill(6, 5);
    c.harm(body);
    int valid = -1;
    EXPECT_EQ(body.mil_check(valid), 1) << c.what;
    EXPECT_EQ(valid, 0) << c.what;
  }
  int valid = -1;
  EXPECT_EQ(MOD_BODY().mil_check(valid), 0);
  EXPECT_EQ(valid, -1);
  EXPECT_EQ(MOD_BODY().check(), 0);
  EXPECT_EQ(MDLCheckTopology(MOD_ENT(), valid), 0);
}

// An edit of one hole among many is judged by what lies near it.
TEST(ChangedPart, HoldsWhatAnEditMayHaveReached) {
  Part plate = Plate(10);
  for (int x = -40; x <= 40; x += 10) plate = plate - Drill(4, 10).At(x, 0);
  const MOD_BODY body = plate;
  const MOD_FACE top = FaceAt(body, {0, 25, 0});
  const MOD_EDGE rim = EdgeAt(body, {2, 0, 0});
  const auto look = [&] {
    const ChangedPart part(top);
    return std::pair<int, int>(MOD_FACE(part.Face()).num_loops(), IsSound(part.Face()));
  };
  MilRollback undo;
  undo.SetMark(body);
  EXPECT_EQ(look(), std::pair(1, 1)) << "only the outline";
  const ChangedPart withHole(top, FaceAt(body, {18, 0, -5}).get_box());
  EXPECT_EQ(MOD_FACE(withHole.Face()).num_loops(), 2) << "and the hole where something went";
  FRPosition centre;
  FRUnitVector axis;
  double was;
  rim.getAnalyticCircleParams(centre, axis, was);
  for (const auto& [radius, expected] : {std::pair(3., std::pair(2, 1)), std::pair(9., std::pair(4, 0))}) {
    const FRPosition start(radius, 0, 0);
    ASSERT_EQ(MilSetGeometry::SetVertexGeometry(rim.start_vertex(), start), 1);
    ASSERT_EQ(MilSetGeometry::SetEdgeGeometry(rim, mil_modeler->CreateCircle(centre, axis, radius, start), rim.sense()),
              1);
    EXPECT_EQ(look(), expected) << "radius " << radius;
  }
}
