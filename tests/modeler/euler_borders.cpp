#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRep_Builder.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS_Compound.hxx>
#include <algorithm>
#include <gp_Circ.hxx>
#include <gp_Pln.hxx>

#include "fr/occt.h"
#include "modeler/edits/consistency.h"
#include "tests/modeler/euler_steps.h"
#include "tests/solids.h"

namespace {

using Euler = MilEulerOperators;

template <class Wanted>
std::vector<MOD_FACE> Faces(const MOD_BODY& body, const Wanted& wanted) {
  MODENT_LIST all;
  body.all_faces(all);
  std::vector<MOD_FACE> faces;
  for (int i = 0; i < all.num_ents(); ++i)
    if (wanted(MOD_FACE(all[i]))) faces.push_back(all[i]);
  return faces;
}

/// The part without its bottom: a sheet.
Part Open(const Part& part) {
  const TopoDS_Shape shape = part.Shape();
  TopTools_IndexedMapOfShape faces;
  TopExp::MapShapes(shape, TopAbs_FACE, faces);
  MODENT_LIST records;
  const MOD_BODY body = part;
  body.all_faces(records);
  TopoDS_Shell shell;
  BRep_Builder().MakeShell(shell);
  for (int i = 0; i < records.num_ents(); ++i)
    if (MOD_FACE(records[i]).planar_normal() != -FRZAxis) BRep_Builder().Add(shell, faces(i + 1));
  return Part(shell);
}

// How many faces close a gap decides what can be healed.
TEST(Euler, CoversEachBorderUnlessAFaceGoesOnThrough) {
  const Part plate = Plate(20), through = plate - Drill(6, 20);
  const struct {
    const char* what;
    Part part;
    int perGroup, covers, loops;
  } cases[] = {
      {"through hole: each end by itself", through, 1, 2, 2},
      {"through hole, all in one", through, 0, 1, 2},
      {"through hole of a sheet", Open(through), 1, 1, 2},
      {"pocket round an island", plate - (Block(40, 30, 5) - Cylinder(10, 5)), 1, 1, 2},
      {"bore with both ends in one face", plate - Torus(8, 2).Facing(0, 1, 0), 1, 2, 2},
      {"two holes", through - Drill(6, 5).At(20, 0), 1, 3, 3},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    const std::vector<MOD_FACE> feature = Faces(body, [](const MOD_FACE& face) {
      const FRBox box = face.get_box();
      return box.high().x() < 50 && box.low().x() > -50 && face.get_point_on_face().z() < -0.01;
    });
    MODENT_LIST covers;
    ASSERT_EQ(Cover(feature, c.perGroup, covers), 1) << c.what;
    int loops = 0;
    for (int i = 0; i < covers.num_ents(); ++i) loops += MOD_FACE(covers[i]).num_loops();
    EXPECT_EQ(covers.num_ents(), c.covers) << c.what;
    EXPECT_EQ(loops, c.loops) << c.what;
    EXPECT_TRUE(IsConsistent(body.data())) << c.what;
  }
}

// At the border of a sheet the turn about a vertex is interrupted.
TEST(Euler, VertexOnABorderOpensBothWays) {
  const MOD_BODY sheet = Open(Block(20, 20, 20));
  const MOD_VERTEX corner = VertexAt(sheet, {10, 10, -20});
  std::vector<MOD_COEDGE> arriving;
  for (const MOD_FACE& face : Faces(sheet, [](const MOD_FACE&) { return true; }))
    for (const MOD_COEDGE& side : CoEdges(face))
      if (side.GetEndVertex() == corner) arriving.push_back(side);
  ASSERT_EQ(arriving.size(), 2u);
  for (int i : {0, 1}) {
    MOD_EDGE opened;
    MOD_VERTEX second;
    ASSERT_EQ(Euler::OpenVertexIntoEdge(corner, arriving[i], arriving[1 - i], opened, second), 1);
    EXPECT_TRUE(IsConsistent(sheet.data()));
    EXPECT_EQ(arriving[i].GetEndVertex(), corner) << "its own edge stays";
    EXPECT_EQ(arriving[1 - i].GetEndVertex(), second);
    ASSERT_EQ(Euler::DeleteEdgeMergeVertices(opened, second), 1);
    EXPECT_TRUE(IsConsistent(sheet.data()));
  }
}

}  // namespace

// Slivers between the lines of a drawing may lie on one another.
TEST(Euler, MergesARingAlongWhichOtherFacesGoOn) {
  const TopoDS_Edge line = BRepBuilderAPI_MakeEdge(gp_Pnt(-5, 0, 0), gp_Pnt(5, 0, 0));
  TopoDS_Compound lenses;
  BRep_Builder().MakeCompound(lenses);
  for (const double side : {1., -1.}) {
    const gp_Circ circle(gp_Ax2(gp_Pnt(), {0, 0, side}, {1, 0, 0}), 5);
    const TopoDS_Edge arc = BRepBuilderAPI_MakeEdge(circle, TopExp::LastVertex(line), TopExp::FirstVertex(line));
    const TopoDS_Wire border = BRepBuilderAPI_MakeWire(line, arc);
    BRep_Builder().Add(lenses, BRepBuilderAPI_MakeFace(gp_Pln(), border).Face());
    BRep_Builder().Add(lenses, BRepBuilderAPI_MakeFace(gp_Pln(), border).Face().Reversed());
  }
  const MOD_BODY body = Part(lenses);
  MODENT_LIST edges;
  ASSERT_EQ(body.all_edges(edges), 3);
  const auto isArc = [](const MOD_EDGE& edge) { return edge.analytic_type() != mil_curve_type::line; };
  const MOD_EDGE arc = *std::find_if(edges.begin(), edges.end(), isArc);
  MOD_FACE gone, kept;
  arc.adjacent_faces(gone, kept);
  ASSERT_TRUE(Euler::DeleteEdgeMergeFaces(arc, gone));
  for (const MOD_FACE& face : Faces(body, [&](const MOD_FACE& f) { return f != kept; })) EXPECT_EQ(face.num_edges(), 2);
  EXPECT_EQ(body.all_edges(edges = MODENT_LIST()), 2);
}
