#include "modeler/healing/cells/cut_space.h"

#include <BOPAlgo_BuilderSolid.hxx>
#include <BOPTools_AlgoTools3D.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepGProp.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <TopExp_Explorer.hxx>
#include <TopLoc_Location.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>

#include "fr/occt.h"
#include "modeler/healing/cells/sheet_over.h"
#include "modeler/healing/cells/step_limit.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"
#include "modeler/transfer/transfer.h"

namespace {

/// The edges at which the face ends, without its seams.
void AddBorder(const TopoDS_Shape& face, TopoDS_Compound& edges) {
  for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next())
    if (!BRep_Tool::Degenerated(TopoDS::Edge(edge.Current())) &&
        !BRep_Tool::IsClosed(TopoDS::Edge(edge.Current()), TopoDS::Face(face)))
      BRep_Builder().Add(edges, edge.Current());
}

}  // namespace

// All of it goes in as one: a body doesn't cut itself, and looking for that in each pair of its faces takes as long as
// all the rest.
bool CutSpace::AddFaces(const FaceGroup& faces, const std::function<bool(const MDLFace*)>& grows,
                        const std::unordered_set<const MDLLoop*>& without) {
  const BodyShape shapes = ShapeOf(faces, without);
  if (shapes.shape.IsNull()) return false;
  BRepBuilderAPI_Transform inFrame(shapes.shape, m_toFrame, true);
  m_axes.PutOn(inFrame.Shape());
  TopoDS_Compound all;
  BRep_Builder().MakeCompound(all);
  for (MDLFace* face : faces)
    for (const TopoDS_Shape& image : shapes.Images(face)) {
      const TopoDS_Shape placed = inFrame.ModifiedShape(image);
      if (grows(face)) {
        AddBorder(placed, all);
        continue;
      }
      BRep_Builder().Add(all, placed);
      m_surfaces.push_back({placed, face});
    }
  Add(all);
  return true;
}

bool CutSpace::AddSurface(MDLFace* face, const FRBox& region) {
  m_surfaces.push_back({SheetOver(face, m_toFrame, region), face});
  if (m_surfaces.back().shape.IsNull()) return false;
  m_axes.PutOn(m_surfaces.back().shape);
  Add(m_surfaces.back().shape);
  return true;
}

bool CutSpace::Cut(int mostSteps) {
  const Handle(StepLimit) limit = new StepLimit(mostSteps);
  m_maker.SetIntersect(true);
  m_maker.SetAvoidInternalShapes(true);
  m_maker.SetNonDestructive(true);
  m_maker.Perform(limit->Start());
  m_steps = limit->Taken();
  if (m_maker.HasErrors()) return false;
  FindWalls();
  return !m_volumes.empty();
}

void CutSpace::FindWalls() {
  for (TopExp_Explorer cells(m_maker.Shape(), TopAbs_SOLID); cells.More(); cells.Next()) {
    const int cell = static_cast<int>(m_volumes.size());
    GProp_GProps properties;
    BRepGProp::VolumeProperties(cells.Current(), properties);
    m_volumes.push_back(std::fabs(properties.Mass()));
    for (TopExp_Explorer faces(cells.Current(), TopAbs_FACE); faces.More(); faces.Next()) {
      const int index = m_shapes.Add(faces.Current()) - 1;
      if (index == static_cast<int>(m_walls.size()))
        m_walls.push_back({TopoDS::Face(faces.Current().Oriented(TopAbs_FORWARD))});
      m_walls[index].cell[faces.Current().Orientation() == TopAbs_REVERSED] = cell;
    }
  }
}

TopTools_ListOfShape CutSpace::PiecesOf(const Surface& surface) {
  TopTools_ListOfShape pieces = m_maker.Modified(surface.shape);
  if (pieces.IsEmpty()) pieces.Append(surface.shape);
  return pieces;
}

std::vector<int> CutSpace::WallsOn(const Surface& surface) {
  std::vector<int> walls;
  for (const TopoDS_Shape& piece : PiecesOf(surface))
    if (const int index = m_shapes.FindIndex(piece)) walls.push_back(index - 1);
  return walls;
}

std::optional<CutSpace::Spot> CutSpace::SpotInside(const Wall& wall) const {
  gp_Pnt2d uv;
  gp_Pnt point;
  gp_Dir normal;
  // It throws when an edge is too short to have parameters of its own.
  bool found = Guarded([&] { return BOPTools_AlgoTools3D::PointInFace(wall.shape, point, uv, m_context) == 0; });
  for (TopExp_Explorer edges(wall.shape, TopAbs_EDGE); edges.More() && !found; edges.Next()) {
    const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
    if (BRep_Tool::Degenerated(edge)) continue;
    double low, high;
    BRep_Tool::Range(edge, low, high);
    found = BOPTools_AlgoTools3D::PointNearEdge(edge, wall.shape, (low + high) / 2, uv, point, m_context) == 0;
  }
  if (!found || !BOPTools_AlgoTools3D::GetNormalToSurface(BRep_Tool::Surface(wall.shape), uv.X(), uv.Y(), normal))
    return {};
  const gp_Trsf back = m_toFrame.Inverted();
  return Spot{FromOcct(point.Transformed(back)), FromOcct(normal.Transformed(back))};
}

double CutSpace::AreaOf(const Wall& wall) {
  GProp_GProps properties;
  BRepGProp::SurfaceProperties(wall.shape, properties);
  return std::fabs(properties.Mass());
}

MOD_BODY CutSpace::SolidsOf(const std::vector<bool>& cells) const {
  TopTools_ListOfShape faces;
  const auto isIn = [&](int cell) { return cell >= 0 && cells[cell]; };
  for (const Wall& wall : m_walls)
    if (isIn(wall.cell[0]) != isIn(wall.cell[1]))
      faces.Append(wall.shape.Oriented(isIn(wall.cell[0]) ? TopAbs_FORWARD : TopAbs_REVERSED));
  if (faces.IsEmpty()) return {};
  BOPAlgo_BuilderSolid builder;
  builder.SetShapes(faces);
  builder.Perform();
  TopoDS_Compound solids;
  BRep_Builder().MakeCompound(solids);
  for (const TopoDS_Shape& solid : builder.Areas()) BRep_Builder().Add(solids, solid);
  return BodyFromShape(solids.Moved(TopLoc_Location(m_toFrame.Inverted())));
}
