#include "modeler/healing/space_cells.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <BRepGProp.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <TopExp_Explorer.hxx>
#include <TopLoc_Location.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <algorithm>

#include "modeler/faces/external_loops.h"
#include "modeler/faces/framed_box.h"
#include "modeler/healing/sheet_over.h"
#include "modeler/healing/step_limit.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr int kMostSteps = 10000;  // gaps that close take up to 8000

/// A face may have thousands of them.
std::unordered_set<const MDLLoop*> HolesElsewhere(const GapSurroundings& gap) {
  std::unordered_set<const MDLLoop*> elsewhere;
  const FRBox around = BoxBefore(gap.toFrame, gap.region);
  for (const MDLFace* face : gap.faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      if (IsHole(loop) && !((BoxOfEdges(loop) && around) && (BoxIn(gap.toFrame, loop) && gap.region)))
        elsewhere.insert(loop);
  return elsewhere;
}

/// A point in the face and the surface's normal there.
bool LookInside(const TopoDS_Face& face, const Handle(IntTools_Context) & context, gp_Pnt& point, gp_Dir& normal) {
  gp_Pnt2d uv;
  // It throws when an edge is too short to have parameters of its own.
  bool found = Guarded([&] { return BOPTools_AlgoTools3D::PointInFace(face, point, uv, context) == 0; });
  for (TopExp_Explorer edges(face, TopAbs_EDGE); edges.More() && !found; edges.Next()) {
    const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
    if (BRep_Tool::Degenerated(edge)) continue;
    double low, high;
    BRep_Tool::Range(edge, low, high);
    found = BOPTools_AlgoTools3D::PointNearEdge(edge, face, (low + high) / 2, uv, point, context) == 0;
  }
  return found && BOPTools_AlgoTools3D::GetNormalToSurface(BRep_Tool::Surface(face), uv.X(), uv.Y(), normal);
}

}  // namespace

bool SpaceCells::Make() {
  m_faces = ShapeOf(m_gap.faces, HolesElsewhere(m_gap));
  if (m_faces.shape.IsNull()) return false;
  const TopLoc_Location place(m_gap.toFrame);  // one for all: edges are shared only in the same place
  for (auto& [record, images] : m_faces.images)
    for (TopoDS_Shape& image : images) image.Move(place);
  AddFaces();
  for (const std::vector<MDLFace*>& sheet : m_gap.sheets) {
    m_sheets.push_back(SheetOver(sheet.front(), m_gap.toFrame, m_gap.region));
    if (m_sheets.back().IsNull()) return false;
    m_maker.AddArgument(m_sheets.back());
  }
  const Handle(StepLimit) limit = new StepLimit(kMostSteps);
  m_maker.SetIntersect(true);
  m_maker.SetAvoidInternalShapes(true);
  m_maker.SetNonDestructive(true);
  m_maker.Perform(limit->Start());
  if (m_maker.HasErrors()) return false;
  FindWalls();
  return !m_volumes.empty() &&
         std::all_of(m_walls.begin(), m_walls.end(), [this](Wall& wall) { return Describe(wall); }) && FindMaterial();
}

/// Of the neighbours only the edges, as they lie on the sheets: Open CASCADE doesn't reliably see that
/// closed faces coincide. All of it goes in as one: a body doesn't cut itself, and looking for that in each
/// pair of its faces takes as long as all the rest.
void SpaceCells::AddFaces() {
  BRep_Builder builder;
  TopoDS_Compound all;
  builder.MakeCompound(all);
  for (const MDLFace* face : m_gap.faces)
    for (const TopoDS_Shape& image : m_faces.Images(face)) {
      if (!m_gap.neighbours.count(face)) {
        builder.Add(all, image);
        continue;
      }
      for (TopExp_Explorer edges(image, TopAbs_EDGE); edges.More(); edges.Next()) {
        const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
        if (!BRep_Tool::Degenerated(edge) && !BRep_Tool::IsClosed(edge, TopoDS::Face(image))) builder.Add(all, edge);
      }
    }
  m_maker.AddArgument(all);
}

template <class Visit>
void SpaceCells::VisitPieces(const TopTools_ListOfShape& images, const Visit& visit) {
  for (const TopoDS_Shape& image : images) {
    const TopTools_ListOfShape& pieces = m_maker.Modified(image);
    for (const TopoDS_Shape& piece : pieces) visit(piece);
    if (pieces.IsEmpty()) visit(image);
  }
}

void SpaceCells::NoteOrigin(MDLFace* origin, const TopTools_ListOfShape& images,
                            const TopTools_IndexedMapOfShape& known) {
  VisitPieces(images, [&](const TopoDS_Shape& piece) {
    if (const int index = known.FindIndex(piece)) m_origins[index - 1].push_back(origin);
  });
}

void SpaceCells::FindWalls() {
  TopTools_IndexedMapOfShape known;
  for (TopExp_Explorer cells(m_maker.Shape(), TopAbs_SOLID); cells.More(); cells.Next()) {
    const int cell = static_cast<int>(m_volumes.size());
    GProp_GProps properties;
    BRepGProp::VolumeProperties(cells.Current(), properties);
    m_volumes.push_back(std::fabs(properties.Mass()));
    for (TopExp_Explorer faces(cells.Current(), TopAbs_FACE); faces.More(); faces.Next()) {
      const int index = known.Add(faces.Current()) - 1;
      if (index == static_cast<int>(m_walls.size())) {
        m_walls.emplace_back();
        m_walls.back().shape = TopoDS::Face(faces.Current().Oriented(TopAbs_FORWARD));
      }
      m_walls[index].cell[faces.Current().Orientation() == TopAbs_REVERSED] = cell;
    }
  }
  m_origins.resize(m_walls.size());
  for (MDLFace* face : m_gap.faces)
    if (!m_gap.neighbours.count(face)) NoteOrigin(face, m_faces.Images(face), known);
  for (std::size_t i = 0; i < m_sheets.size(); ++i) {
    TopTools_ListOfShape own;
    own.Append(m_sheets[i]);
    for (MDLFace* face : m_gap.sheets[i]) NoteOrigin(face, own, known);
  }
}

bool SpaceCells::Describe(Wall& wall) {
  gp_Pnt point;
  gp_Dir normal;
  if (!LookInside(wall.shape, m_context, point, normal)) return false;
  const gp_Trsf back = m_gap.toFrame.Inverted();
  const FRPosition p = FromOcct(point.Transformed(back));
  const FRUnitVector before = FromOcct(normal.Transformed(back));
  for (MDLFace* face : m_origins[&wall - m_walls.data()]) {
    const int side = MOD_FACE(face).normal(p) % before > 0 ? 0 : 1;
    const bool isNeighbour = m_gap.neighbours.count(face) > 0;
    wall.mayHold[side] |= isNeighbour;
    wall.isGone |= m_gap.gone.count(face) > 0;
    wall.stays |= !isNeighbour && !m_gap.gone.count(face);
    if (!isNeighbour || MOD_FACE(face).isOnFace(p)) wall.material = side;
  }
  return true;
}

bool SpaceCells::OutsideWas(const Wall& wall, int side) const {
  if (wall.material >= 0) return wall.material == side;
  return m_were[wall.cell[1 - side]];
}

/// The faces of the body tell, and what no face parts is the same.
bool SpaceCells::FindMaterial() {
  std::vector<int> material(m_volumes.size(), -1);
  bool isConsistent = true;
  const auto set = [&](int cell, int value) {
    if (cell < 0 || value < 0 || material[cell] == value) return false;
    if (material[cell] >= 0) return isConsistent = false;
    material[cell] = value;
    return true;
  };
  for (bool more = true; more && isConsistent;) {
    more = false;
    for (const Wall& wall : m_walls)
      for (const int side : {0, 1}) {
        const int other = wall.cell[1 - side];
        more |= set(wall.cell[side], wall.material >= 0 ? wall.material == side : other < 0 ? -1 : material[other]);
      }
  }
  m_were.assign(material.begin(), material.end());
  return isConsistent && std::find(material.begin(), material.end(), -1) == material.end();
}

bool SpaceCells::Touches(const MDLFace* face, const TopTools_IndexedMapOfShape& edges) {
  bool touches = false;
  VisitPieces(m_faces.Images(face), [&](const TopoDS_Shape& piece) {
    for (TopExp_Explorer edge(piece, TopAbs_EDGE); edge.More() && !touches; edge.Next())
      touches = edges.Contains(edge.Current());
  });
  return touches;
}
