/*
 * Builds test solids with Open CASCADE, hands them to the modeler as bodies, and finds faces and
 * edges of those bodies by points. A Part keeps its shape and its placement apart until Shape()
 * joins them. The boolean operators, blends and splits take that joined shape, so their result
 * starts again with no placement of its own. Body() converts the shape and enters the body in a
 * list that is emptied when the test ends.
 */
#include "tests/solids.h"

#include <gtest/gtest.h>

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepFilletAPI_MakeChamfer.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCone.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <BRepPrimAPI_MakeTorus.hxx>
#include <ShapeUpgrade_ShapeDivideAngle.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <cmath>
#include <gp_Quaternion.hxx>

#include "fr/occt.h"

namespace {

// The axis points down, so a cylinder or cone starts at z = 0 and grows to z = -height.
const gp_Ax2 kDown(gp::Origin(), -gp::DZ(), gp::DX());

/// Ends the bodies that a test made, as nothing else does.
class Bodies : public testing::EmptyTestEventListener {
 public:
  // Registers the listener on first use, from inside a running test. Append gives it to
  // GoogleTest, which deletes it at the end, so nothing here may.
  static Bodies& Made() {
    static Bodies* bodies = nullptr;
    if (!bodies) testing::UnitTest::GetInstance()->listeners().Append(bodies = new Bodies);
    return *bodies;
  }
  std::vector<MOD_BODY> all;

 private:
  void OnTestEnd(const testing::TestInfo&) override {
    for (MOD_BODY& body : all) body.delete_body();
    // The list outlives the test; left filled, it would have the next test delete the same bodies
    // again.
    all.clear();
  }
};

TopoDS_Edge NearestEdge(const TopoDS_Shape& shape, const FRPosition& point) {
  const TopoDS_Vertex vertex = BRepBuilderAPI_MakeVertex(gp_Pnt(point.x(), point.y(), point.z()));
  TopoDS_Edge nearest;
  double least = HUGE_VAL;
  for (TopExp_Explorer it(shape, TopAbs_EDGE); it.More(); it.Next()) {
    const double distance = BRepExtrema_DistShapeShape(vertex, it.Current()).Value();
    if (distance < least) least = distance, nearest = TopoDS::Edge(it.Current());
  }
  return nearest;
}

template <class Blend>
Part Blended(const Part& part, double size, std::initializer_list<FRPosition> points) {
  const TopoDS_Shape shape = part.Shape();
  Blend blend(shape);
  // The map takes an edge once, even if two faces share it or two points pick it, and numbers its
  // entries from 1.
  TopTools_IndexedMapOfShape edges;
  if (points.size() == 0) TopExp::MapShapes(shape, TopAbs_EDGE, edges);
  for (const FRPosition& point : points) edges.Add(NearestEdge(shape, point));
  for (int i = 1; i <= edges.Extent(); ++i) blend.Add(size, TopoDS::Edge(edges(i)));
  return Part(blend.Shape());
}

}  // namespace

// Sets the translation instead of adding to it: At(1, 0).At(2, 0) ends at x = 2. After a boolean
// or a blend the earlier move is part of the shape, and At shifts from there.
Part Part::At(double x, double y, double z) const {
  Part moved = *this;
  moved.m_place.SetTranslationPart({x, y, z});
  return moved;
}

Part Part::Facing(double x, double y, double z) const {
  Part turned = *this;
  turned.m_place.SetRotation(gp_Quaternion(gp::DZ(), gp_Vec(x, y, z)));
  // SetRotation clears the translation, so the old one is put back; this lets At and Facing come
  // in either order.
  turned.m_place.SetTranslationPart(m_place.TranslationPart());
  return turned;
}

MOD_BODY Part::Body() const {
  const MOD_BODY body = BodyFromShape(Shape());
  Bodies::Made().all.push_back(body);
  return body;
}

Part Block(double dx, double dy, double dz) {
  return Part(BRepPrimAPI_MakeBox(gp_Pnt(-dx / 2, -dy / 2, -dz), dx, dy, dz).Shape());
}
Part Plate(double thickness, double dx, double dy) {
  return Block(dx, dy, thickness);
}
Part Cylinder(double diameter, double height) {
  return Part(BRepPrimAPI_MakeCylinder(kDown, diameter / 2, height).Shape());
}
Part Cone(double top, double bottom, double height) {
  return Part(BRepPrimAPI_MakeCone(kDown, top / 2, bottom / 2, height).Shape());
}
Part Sphere(double diameter) {
  return Part(BRepPrimAPI_MakeSphere(diameter / 2).Shape());
}
Part Torus(double major, double minor) {
  return Part(BRepPrimAPI_MakeTorus(major, minor).Shape());
}

Drill::Drill(double diameter, double depth) : Part(Cylinder(diameter, depth)), m_diameter(diameter), m_depth(depth) {}

Drill Drill::Pointed(double angle) const {
  // With diameter 6, depth 5 and angle 90 the radius is 3, and the tip lies 5 + 3 / tan(45
  // degrees) = 8 below the datum.
  const double r = m_diameter / 2, tip = m_depth + r / std::tan(angle / 2 * FR_PI / 180);
  BRepBuilderAPI_MakePolygon outline({0, 0, 0}, {r, 0, 0}, {r, 0, -m_depth}, {0, 0, -tip}, true);
  Drill pointed = *this;
  pointed.m_shape = BRepPrimAPI_MakeRevol(BRepBuilderAPI_MakeFace(outline.Wire()).Shape(), gp::OZ()).Shape();
  return pointed;
}

Drill Drill::At(double x, double y, double z) const {
  Drill moved = *this;
  // Only the base is assigned, so the copy keeps its diameter and depth and can still be Pointed.
  // Facing returns a plain Part and has to come after Pointed.
  static_cast<Part&>(moved) = Part::At(x, y, z);
  return moved;
}

Part operator-(const Part& part, const Part& tool) {
  return Part(BRepAlgoAPI_Cut(part.Shape(), tool.Shape()).Shape());
}
Part operator+(const Part& part, const Part& tool) {
  return Part(BRepAlgoAPI_Fuse(part.Shape(), tool.Shape()).Shape());
}

Part Fillet(const Part& part, double radius, std::initializer_list<FRPosition> edges) {
  return Blended<BRepFilletAPI_MakeFillet>(part, radius, edges);
}
Part Chamfer(const Part& part, double width, std::initializer_list<FRPosition> edges) {
  return Blended<BRepFilletAPI_MakeChamfer>(part, width, edges);
}

namespace {

// The angle, in radians, is the most that one piece of a round face may span: for a full turn, pi
// gives two pieces and 2 pi / 3 gives three.
Part InPieces(const Part& part, double angle) {
  ShapeUpgrade_ShapeDivideAngle pieces(angle, part.Shape());
  pieces.Perform();
  return Part(pieces.Result());
}

}  // namespace

Part InHalves(const Part& part) {
  return InPieces(part, M_PI);
}
Part InThirds(const Part& part) {
  return InPieces(part, 2 * M_PI / 3);
}

// On a shared edge both faces are equally near and the first in the list wins, so a point should
// lie well inside the face it picks.
MOD_FACE FaceAt(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST faces;
  body.all_faces(faces);
  MOD_FACE nearest;
  double least = HUGE_VAL;
  for (int i = 0; i < faces.num_ents(); ++i) {
    const double distance = MOD_FACE(faces[i]).get_shortest_distance(point);
    if (distance < least) least = distance, nearest = faces[i];
  }
  return nearest;
}

AFREntList<FRFACE> FacesAt(const MOD_BODY& body, const std::vector<FRPosition>& points) {
  AFREntList<FRFACE> faces;
  for (const FRPosition& point : points) faces.Append(FaceAt(body, point));
  return faces;
}

MODENT_LIST PickedFaces(const MOD_BODY& body, const std::vector<FRPosition>& points) {
  MODENT_LIST faces;
  for (const FRPosition& point : points) faces.add(FaceAt(body, point));
  return faces;
}

double VolumeOf(const MOD_BODY& body) {
  double volume = 0;
  // ASSERT can't be used in a function that returns a value, so after a failure the test goes on
  // with what volume holds.
  EXPECT_EQ(body.volume(volume), 1);
  return volume;
}

MOD_EDGE EdgeAt(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST edges;
  body.all_edges(edges);
  MOD_EDGE nearest;
  double least = HUGE_VAL;
  for (int i = 0; i < edges.num_ents(); ++i) {
    FRPosition foot;
    MOD_EDGE(edges[i]).getClosestPointOn(point, foot);
    if (foot.distance(point) < least) least = foot.distance(point), nearest = edges[i];
  }
  return nearest;
}
