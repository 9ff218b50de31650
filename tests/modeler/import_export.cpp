#include <gtest/gtest.h>

#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepBuilderAPI_GTransform.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepGProp.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <Geom2d_Line.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_Line.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>

#include "fr/occt.h"
#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/records/occt_values.h"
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

/// Volume and area as Open CASCADE integrates them.
std::pair<double, double> Measure(const TopoDS_Shape& shape) {
  GProp_GProps volume, area;
  BRepGProp::VolumeProperties(shape, volume, 1e-9);
  BRepGProp::SurfaceProperties(shape, area, 1e-9);
  return {volume.Mass(), area.Mass()};
}

struct Case {
  const char* what;
  Part part;
  Counts expected;
};

std::vector<Case> MadeParts() {
  const Part shaft = Cylinder(20, 60), hole = Cylinder(8, 30);
  // A corner of a cube that points down, its rim passing the edge at (10, 0, 0).
  const double h = 10 / std::sqrt(3), x = 7 + h, y = -3 + h, z = -3 + 4 * h;
  return {
      {"block", Block(4, 3, 2), {6, 6, 12, 8}},
      {"sphere", Sphere(10), {1, 0, 0, 0}},
      {"torus", Torus(10, 2), {1, 0, 0, 0}},
      {"cylinder", Cylinder(10, 20), {3, 4, 2, 2}},
      {"frustum", Cone(4, 10, 20), {3, 4, 2, 2}},
      {"cone to its apex", Cone(0, 10, 20), {2, 2, 1, 1}},
      {"half a cone", Cone(0, 10, 20) - Block(50, 50, 50).Facing(-1, 0, 0), {3, 3, 4, 3}},
      {"drilled hole", Plate(20) - Drill(6, 10).Pointed(118), {8, 10, 14, 10}},
      {"cross hole on the seam", shaft - hole.Facing(1, 0, 0).At(15, 0, -15), {4, 8, 4, 4}},
      {"cross hole off the seam", shaft - hole.Facing(0, 1, 0).At(0, 15, -15), {4, 8, 4, 4}},
      {"cross holes over every possible seam",
       shaft - hole.Facing(1, 0, 0).At(15, 0, -10) - hole.Facing(1, 1, 0).At(11, 11, -22) -
           hole.Facing(0, 1, 0).At(0, 15, -34) - hole.Facing(-1, 1, 0).At(-11, 11, -46),
       {7, 20, 10, 10}},
      {"hole through the poles of a sphere", Sphere(20) - Cylinder(4, 30).At(0, 0, 15), {2, 4, 2, 2}},
      {"hole across the seam of a sphere", Sphere(20) - Cylinder(4, 30).Facing(1, 0, 0).At(15, 0), {2, 4, 2, 2}},
      {"half a sphere", Sphere(20) - Block(30, 30, 30).Facing(-1, 0, 0), {2, 2, 1, 1}},
      {"hole through a torus", Torus(10, 3) - Cylinder(1, 30).Facing(1, 0, 0).At(15, 0), {3, 8, 4, 4}},
      {"torus cut open", Torus(10, 3) - Block(30, 30, 30).Facing(-1, 0, 0), {3, 4, 2, 2}},
      {"blended block", Fillet(Block(40, 30, 20), 3), {26, 26, 48, 24}},
      {"leaning hole with a blended rim",
       Fillet(Plate(10) - Drill(6, 40).Facing(0.3, 0, 1).At(3, 0, 10), 1, {{0, 3, 0}}),
       {8, 12, 15, 11}},
      {"shaft with a bevelled cross hole",
       Chamfer(shaft - Drill(2, 10).Facing(1, 0, 0).At(10, 0, -30), 0.5, {{10, 1, -30}}),
       {7, 10, 9, 7}},
      {"hollow sphere", Sphere(20) - Sphere(10), {2, 0, 0, 0}},
      {"pit that touches an edge", Block(20, 20, 20) - Block(20, 20, 20).Facing(1, 1, 1).At(x, y, z), {9, 9, 19, 12}},
      {"block in two pieces", Block(40, 20, 20) - Block(10, 30, 30), {12, 12, 24, 16}},
  };
}

}  // namespace

// Seams and poles are Open CASCADE's, not the part's: none may be left.
TEST(Import, LeavesNeitherSeamsNorPoles) {
  for (const auto& c : MadeParts()) EXPECT_EQ(Count(c.part), c.expected) << c.what;
}

double LengthOfEdges(const MOD_BODY& body) {
  MODENT_LIST edges;
  body.all_edges(edges);
  double length = 0;
  for (const MOD_EDGE edge : edges) length += edge.length();
  return length;
}

TEST(Import, JoinsEdgesThatAFileGivesInPieces) {
  const struct {
    const char* edge;
    Part part;
    gp_Pnt on;
  } cases[] = {{"straight", Block(10, 10, 10), {5, 1, 0}},
               {"of which each piece passes for another circle",
                Cone(5.9, 5.7, 6) - Block(10, 10, 10).At(5.5, 0),
                {0.5, std::sqrt(2.9 * 2.9 - 0.25), -3}}};
  for (const auto& c : cases) {
    TopTools_ListOfShape part, corner;
    part.Append(c.part.Shape());
    corner.Append(BRepBuilderAPI_MakeVertex(c.on));
    BRepAlgoAPI_Splitter splitter;
    splitter.SetArguments(part);
    splitter.SetTools(corner);
    splitter.Build();
    const MOD_BODY whole = c.part, split = Part(splitter.Shape());
    EXPECT_EQ(Count(split), Count(whole)) << c.edge;
    EXPECT_NEAR(LengthOfEdges(split), LengthOfEdges(whole), 1e-5) << c.edge;
  }
}

/// Half an ellipsoid: its cut passes both poles of a free form that isn't closed.
Part HalfAnEgg() {
  gp_GTrsf longer;
  longer.SetValue(3, 3, 1.5);
  return Part(BRepBuilderAPI_GTransform((Sphere(20) - Block(30, 30, 30).Facing(-1, 0, 0)).Shape(), longer).Shape());
}

/// Two rounds of a groove in a shaft, each with a gap, and the step from one to the other between the gaps. Notches
/// draw the ends of the shaft's rims to the other side.
Part Winding() {
  const Part round = Cylinder(24, 2) - Cylinder(16, 2), gap = Block(9, 0.6, 2), notch = Block(4, 2, 1);
  return Cylinder(20, 20) - Part(round - gap.At(9, 1.74)).At(0, 0, -5) - Part(round - gap.At(9, -0.7)).At(0, 0, -10) -
         Block(4, 1, 7).At(10, 0.4, -5) - notch.At(-10, 0) - notch.At(-10, 0, -19);
}

/// Edges that pass a seam more than once, and others that come near a pole.
std::vector<Case> SkewParts() {
  const Part ring = Torus(12, 5), ball = Sphere(20);
  return {
      {"ring bitten by a pin", ring - Cylinder(7, 40).Facing(2, 3, 1).At(10, 3, 7), {}},
      {"ring bitten by a bar", ring - Block(13, 10, 40).Facing(0, -3, 2).At(-7, 9, 6), {}},
      {"ring with a skew pin", ring + Cylinder(6, 50).Facing(3, 1, 2).At(15, 10, 12), {}},
      {"ball with a round groove", ball - Torus(11, 4).Facing(1, 3, 2).At(1, 3, 2), {}},
      {"ball cut through", ball - Block(4, 40, 40).Facing(1, 2, 3).At(8, 9, 12), {}},
      {"edge that leaves its corner along the seam", ring + Cylinder(14, 40).Facing(2, -3, -3).At(-4, 13, -5), {}},
      {"hole that all but touches the seam", ring + Cone(5, 4, 30).Facing(0, -1, 0).At(4, 5, 5), {}},
      {"half an egg", HalfAnEgg(), {}},
      {"groove that winds nearly twice", Winding(), {}},
      {"groove that touches itself in a point",
       Block(40, 40, 40).At(0, 0, 20) - Torus(10, 4).Facing(0, -2, 1).At(14, -13, 1),
       {}},
  };
}

/// Parts that touch themselves, and edges that hardly lie on their faces.
std::vector<Case> TouchingParts() {
  const Part drilled = Block(40, 40, 20) - Drill(8, 20);
  return {
      {"bore that touches a wall all the way", drilled - Block(10, 10, 20).At(9, 0), {}},
      {"bore that touches a wall half the way", drilled - Block(10, 10, 8).At(9, 0), {}},
      {"two rims that touch", Block(20, 20, 20) - Cone(4, 2, 2).At(9, 0), {}},
      {"drill point on a rim", Cylinder(20, 20) - Drill(4, 2).Pointed(118).At(7.8, -6.2), {}},
      {"shaft whose seam has to move", Cylinder(60, 70) - Fillet(Block(15, 13.5, 10), 3).At(35, 15, 5), {}},
  };
}

TEST(Export, GivesTheSameSolid) {
  std::vector<Case> cases = MadeParts();
  for (const auto& more : {SkewParts(), TouchingParts()}) cases.insert(cases.end(), more.begin(), more.end());
  for (const auto& c : cases) {
    double own = 0;
    MOD_BODY(c.part).volume(own);
    const TopoDS_Shape shape = ShapeFromBody(c.part);
    ASSERT_FALSE(shape.IsNull()) << c.what;
    EXPECT_TRUE(BRepCheck_Analyzer(shape).IsValid()) << c.what;
    const auto [volume, area] = Measure(c.part.Shape());
    const auto [newVolume, newArea] = Measure(shape);
    EXPECT_NEAR(own / volume, 1, 1e-7) << c.what;
    EXPECT_NEAR(newVolume / volume, 1, 1e-7) << c.what;
    EXPECT_EQ(MOD_BODY(c.part).check(), 1) << c.what;
    const double loosest = BRep_Tool::MaxTolerance(c.part.Shape(), TopAbs_EDGE);
    EXPECT_LE(BRep_Tool::MaxTolerance(shape, TopAbs_EDGE), std::max(loosest, 1e-6)) << c.what;
    EXPECT_NEAR(newArea / area, 1, 1e-6) << c.what;
  }
}

// A file's shape need not be one solid. What is no face or edge is no body.
TEST(Import, TakesSheetsWiresAndSeveralSolids) {
  BRep_Builder builder;
  const auto compound = [&](const std::vector<TopoDS_Shape>& shapes) {
    TopoDS_Compound all;
    builder.MakeCompound(all);
    for (const TopoDS_Shape& shape : shapes) builder.Add(all, shape);
    return Part(all);
  };
  const TopoDS_Shape block = Block(1, 1, 1).Shape();
  const TopoDS_Shape face = TopExp_Explorer(block, TopAbs_FACE).Current();
  const TopoDS_Shape wire = TopExp_Explorer(block, TopAbs_WIRE).Current();
  const struct {
    const char* what;
    Part part;
    Counts expected;
    TopAbs_ShapeEnum back;
  } cases[] = {
      {"sheet", Part(face), {1, 1, 4, 4}, TopAbs_SHELL},
      {"wire", Part(wire), {0, 0, 4, 4}, TopAbs_COMPOUND},
      {"one solid in two places", compound({block, Part(block).At(5, 0).Shape()}), {12, 12, 24, 16}, TopAbs_COMPOUND},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    EXPECT_EQ(Count(body), c.expected) << c.what;
    EXPECT_EQ(body.check(), 1) << c.what;
    EXPECT_EQ(ShapeFromBody(body).ShapeType(), c.back) << c.what;
  }
  EXPECT_EQ(BodyFromShape(TopoDS_Shape()).isNULL(), 1);
  EXPECT_EQ(BodyFromShape(compound({}).Shape()).isNULL(), 1);
  EXPECT_TRUE(ShapeFromBody(MOD_BODY()).IsNull());
}

// Some exporters write edges only in the parameters of their faces, and between planes not at all.
TEST(Import, MakesTheCurvesThatAreMissing) {
  const TopoDS_Shape part = (Plate(20) - Drill(8, 40) - Cone(12, 4, 4)).Shape();
  for (TopExp_Explorer edges(part, TopAbs_EDGE); edges.More(); edges.Next())
    BRep_Builder().UpdateEdge(TopoDS::Edge(edges.Current()), Handle(Geom_Curve)(), FR_RESABS);
  EXPECT_NEAR(VolumeOf(Part(part)), VolumeOf(Plate(20) - Drill(8, 40) - Cone(12, 4, 4)), 1e-2);
  EXPECT_TRUE(MOD_BODY(Part(part)).check());
}

// Open CASCADE's algorithms would never come to an end on such a body.
TEST(Import, PlacesVerticesThatHaveNoNumbers) {
  const TopoDS_Shape part = Block(10, 10, 10).Shape();
  const TopoDS_Vertex lost = TopoDS::Vertex(TopExp_Explorer(part, TopAbs_VERTEX).Current());
  BRep_Builder().UpdateVertex(lost, gp_Pnt(std::nan(""), 0, 0), 1e-7);
  const MOD_BODY body = Part(part);
  for (const MDLEdge* edge : InOrder(body.data()->edges)) {
    EXPECT_LT(edge->start->point.distance(FromOcct(edge->curve->geom->Value(edge->t0))), FR_RESABS);
    EXPECT_LT(edge->end->point.distance(FromOcct(edge->curve->geom->Value(edge->t1))), FR_RESABS);
  }
}

// Beyond such a border the spline's polynomials come back over the same points.
TEST(Export, LeadsLinesToBordersWhereASurfaceStandsStill) {
  const double across[] = {0, 5, 10}, along[] = {0, 1e-4, 10 - 1e-4, 10};
  TColgp_Array2OfPnt poles(1, 3, 1, 4);
  for (int i : {1, 2, 3})
    for (int k : {1, 2, 3, 4}) poles(i, k) = gp_Pnt(across[i - 1], along[k - 1], i == 2 ? 3 : 0);
  const MOD_BODY body =
      Part(BRepBuilderAPI_MakeFace(new Geom_BezierSurface(poles), 0, 1, 1e-3, 1 - 1e-3, FR_RESABS).Shape());
  for (MDLEdge* edge : InOrder(body.data()->edges)) {
    DropParameterCurves(edge);
    const FRVector way = edge->end->point - edge->start->point;
    if (way.x() == 0) SetGeometry(edge, new Geom_Line(ToPnt(edge->start->point), ToDir(normalise(way))), 0, way.len());
  }
  EXPECT_TRUE(BRepCheck_Analyzer(ShapeFromBody(body)).IsValid());
}

// As in damaged files. A search for the seam would never get there.
TEST(Export, RefusesEdgesThatAreFarFromTheirFace) {
  const MOD_BODY body = Cylinder(10, 20);
  for (const MDLCoEdge* coedge : body.data()->edges.first->coedges)
    const_cast<MDLCoEdge*>(coedge)->pcurve = new Geom2d_Line(gp_Pnt2d(1e18, 0), gp::DX2d());
  EXPECT_TRUE(ShapeFromBody(body).IsNull());
}

// A ring in two halves that become one face keeps an edge with that face on both sides. The
// seam leaves it on one side and has to go all the way round to the other.
TEST(Export, LeadsTheSeamOfARingRoundToTheSameEdge) {
  const Part ring = Torus(10, 3), half = Block(40, 40, 40);
  const struct {
    const char* left;
    double y, z;  // across the cut
    FRPosition gone;
  } cases[] = {{"circle where the ring starts", 1, 0, {-13, 0, 0}},
               {"circle half a turn on", 1, 0, {13, 0, 0}},
               {"circle inside", 0, 1, {13, 0, 0}}};
  for (const auto& c : cases) {
    const MOD_BODY body = (ring - half.Facing(0, c.y, c.z)) + (ring - half.Facing(0, -c.y, -c.z));
    const MOD_EDGE edge = EdgeAt(body, c.gone);
    ASSERT_EQ(MilEulerOperators::DeleteEdgeMergeFaces(edge, MOD_FACE(edge.data()->coedges[0]->loop->face)), 1)
        << c.left;
    const TopoDS_Shape shape = ShapeFromBody(body);
    ASSERT_FALSE(shape.IsNull()) << c.left;
    EXPECT_NEAR(Measure(shape).first / Measure(ring.Shape()).first, 1, 1e-7) << c.left;
    EXPECT_TRUE(BRepCheck_Analyzer(shape).IsValid()) << c.left;
  }
}

// In the middle of an edit a body has entities that wait for their geometry.
TEST(Export, RefusesABodyWithoutGeometry) {
  for (const bool takeSurface : {true, false}) {
    const MOD_BODY body = Block(1, 1, 1);
    double volume = 0;
    takeSurface ? AttachSurface(body.face().data(), {}, true) : AttachCurve(body.data()->edges.first, {}, true);
    EXPECT_TRUE(ShapeFromBody(body).IsNull());
    EXPECT_EQ(body.volume(volume), 1);
    EXPECT_EQ(body.check(), 0);
  }
}
