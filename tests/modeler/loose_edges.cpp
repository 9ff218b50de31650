#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRep_Builder.hxx>
#include <Geom2d_Line.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_OffsetSurface.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Pln.hxx>

#include "fr/occt.h"
#include "modeler/records/records.h"
#include "tests/solids.h"

// Files whose edges, corners and surfaces don't quite meet.

namespace {

constexpr double kSide = 10;

/// An arch over a square, whose surface ends `gap` short of the side at y = 0.
Handle(Geom_BezierSurface) Arch(double gap) {
  TColgp_Array2OfPnt poles(1, 3, 1, 2);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 2; ++j) poles(i + 1, j + 1) = {kSide / 2 * i, j ? kSide : gap, i == 1 ? kSide / 2 : 0};
  return new Geom_BezierSurface(poles);
}

TopoDS_Face Vault(double gap) {
  const Handle(Geom_Surface) whole = Arch(0);
  const auto side = [](const Handle(Geom_Curve) & curve) { return BRepBuilderAPI_MakeEdge(curve).Edge(); };
  BRepBuilderAPI_MakeWire outline(side(whole->VIso(0)), side(whole->UIso(1)), side(whole->VIso(1)),
                                  side(whole->UIso(0)));
  TopoDS_Face face;
  BRep_Builder().MakeFace(face, Arch(gap), FR_RESABS);
  BRep_Builder().Add(face, outline.Wire());
  return face;
}

/// A sail with three sides: where the fourth one would be, the surface has shrunk to a point, which the sides miss by
/// less than matters.
TopoDS_Face Sail(const gp_Vec& miss) {
  TColgp_Array2OfPnt poles(1, 3, 1, 3);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j) poles(i + 1, j + 1) = {0.05 * i * j, 0.1 * j, 0.05 * (i % 2) * j};
  const Handle(Geom_Surface) sail = new Geom_BezierSurface(poles);
  gp_Trsf beside;
  beside.SetTranslation(miss);
  BRepBuilderAPI_MakeWire outline;
  for (const Handle(Geom_Curve) & side : {sail->UIso(0), sail->VIso(1), sail->UIso(1)})
    outline.Add(BRepBuilderAPI_MakeEdge(Handle(Geom_Curve)::DownCast(side->Transformed(beside))).Edge());
  TopoDS_Face face;
  BRep_Builder().MakeFace(face, sail, FR_RESABS);
  BRep_Builder().Add(face, outline.Wire());
  return face;
}

}  // namespace

TEST(LooseEdges, LeaveAFaceItsArea) {
  const double whole = Part(Sail({})).Body().face().area(0.01);
  for (const gp_Vec& miss :
       {gp_Vec(3e-7, 3e-7, 0), {-3e-7, -3e-7, 0}, {1e-6, 1e-6, 0}, {3e-7, 0, 3e-7}, {-4e-6, 0, 4e-6}})
    EXPECT_NEAR(Part(Sail(miss)).Body().face().area(0.01), whole, 2e-6) << miss.X() << ' ' << miss.Z();
}

TEST(LooseEdges, LeaveAFaceSound) {
  EXPECT_EQ(Part(Vault(0.002)).Body().check(), 1) << "a surface that ends short of its edge";

  const TopoDS_Wire outline =
      BRepBuilderAPI_MakePolygon(gp_Pnt(0, 0, 0), gp_Pnt(9, 0, 0), gp_Pnt(10, 5, 0), gp_Pnt(0, 5, 0), true);
  const MOD_BODY sheet = Part(BRepBuilderAPI_MakeFace(gp_Pln(), outline).Face());
  MDLEdge* last = sheet.data()->edges.last;
  last->t0 += 4e-5;
  last->start->tolerance = 1e-4;
  EXPECT_EQ(sheet.check(), 1) << "an edge that starts short of its corner";
}

// The file's curve in the parameters of the face lags 0.1 behind the edge, where the surface is turned.
TEST(LooseEdges, HaveTheNormalsAtTheirFeet) {
  const TopoDS_Face face = Vault(0);
  const TopoDS_Edge front = TopoDS::Edge(TopExp_Explorer(face, TopAbs_EDGE).Current());
  BRep_Builder().UpdateEdge(front, new Geom2d_Line({0.01, 0}, {1, 0}), face, 0.2);
  const MOD_BODY body = Part(face);
  EXPECT_EQ(EdgeAt(body, {kSide / 2, 0, kSide / 4}).coedge().mid_norm(), FRZAxis);
}

// Open CASCADE would crash on them, or look for a normal for minutes.
TEST(LooseEdges, SurfacesFromNowhereAreNone) {
  TColgp_Array2OfPnt line(1, 2, 1, 2);
  for (int i = 1; i <= 2; ++i)
    for (int j = 1; j <= 2; ++j) line(i, j) = gp_Pnt(i + j, 0, 0);
  const auto bent = [](double pole) {
    const Handle(Geom_BezierSurface) arch = Arch(0);
    arch->SetPole(2, 1, {0, 0, pole});
    return Handle(Geom_Surface)(arch);
  };
  const struct {
    const char* what;
    Handle(Geom_Surface) surface;
    bool isKept;
  } cases[] = {
      {"high arch", bent(1e4), true},
      {"pole out of reach", bent(1e300), false},
      {"pole that is no number", bent(std::nan("")), false},
      {"offset of a line", new Geom_OffsetSurface(new Geom_BezierSurface(line), 1), false},
  };
  for (const auto& c : cases) {
    TopoDS_Face face;
    BRep_Builder().MakeFace(face, c.surface, FR_RESABS);
    EXPECT_EQ(Part(face).Body().face().geometry().isNULL(), !c.isKept) << c.what;
  }
  const MOD_BODY block = Block(1, 1, 1);
  MOD_SURFACE made;
  EXPECT_EQ(mil_modeler->CreateOffsetSurface(block, block.face().geometry(), 1e300, made), 0);
}

TEST(LooseEdges, NothingClosesBesideAFaceWithoutSurface) {
  MOD_BODY block = Block(40, 30, 20) - Block(10, 10, 5);
  MODENT_LIST floor;
  floor.add(FaceAt(block, {0, 0, -5}));
  ASSERT_EQ(MilSetGeometry::SetFaceGeometry(FaceAt(block, {5, 0, -2}), MOD_SURFACE(), 1), 1);
  EXPECT_EQ(block.delete_faces_heal(floor), 0);
}

TEST(LooseEdges, WithoutACurveLeaveABodyWithoutShapeAndAsItIs) {
  MOD_BODY body = Plate(10);
  const MOD_LOOP outline = FaceAt(body, {0, 0, 0}).loop();
  MOD_EDGE edge;
  MOD_VERTEX tip;
  ASSERT_TRUE(MilEulerOperators::CreateEdgeAndVertex(outline, outline.start(), edge, tip));
  VolumeOf(body);
  EXPECT_TRUE(ShapeFromBody(body).IsNull());
  for (const MOD_FACE& side : {outline.start().owner_face_partner(), outline.start().next().owner_face_partner()}) {
    MODENT_LIST faces;
    faces.add(side);
    EXPECT_FALSE(body.taper_faces(faces, {0, 0, -10}, FRZAxis, 0.1));
    EXPECT_FALSE(body.delete_faces_heal_loop_independent(faces));
  }
}

TEST(LooseEdges, SheetsJoinAlongASplinter) {
  const MOD_BODY block = Block(kSide, kSide, kSide);
  MODENT_LIST sheets;
  for (const FRPosition& side : {FRPosition(5, 0, -5), {-5, 0, -5}, {0, 5, -5}, {0, -5, -5}, {0, 0, -10}})
    sheets.push(FaceAt(block, side).make_sheet());
  BRepBuilderAPI_MakePolygon top;
  for (const gp_Pnt& corner : {gp_Pnt(5, -5, 0), {5, -5 + 5e-7, 0}, {5, 5, 0}, {-5, 5, 0}, {-5, -5, 0}})
    top.Add(corner);
  top.Close();
  sheets.push(BodyFromShape(BRepBuilderAPI_MakeFace(top.Wire())));
  MOD_BODY solid;
  ASSERT_TRUE(mil_modeler->StitchBodies(sheets, solid, 1));
  EXPECT_EQ(solid.num_faces(), 6);
  EXPECT_TRUE(solid.check());
  solid.delete_body();
  for (const MOD_ENT& sheet : sheets) MOD_BODY(sheet).delete_body();
}
