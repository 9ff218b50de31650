#include "modeler/healing/cells/space_cells.h"

#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopLoc_Location.hxx>
#include <algorithm>

#include "modeler/faces/external_loops.h"
#include "modeler/faces/framed_box.h"
#include "modeler/healing/cells/sheet_over.h"
#include "modeler/records/facts.h"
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
    m_space.Add(m_sheets.back());
  }
  if (!m_space.Cut(kMostSteps)) return false;
  FindOrigins();
  return std::all_of(m_walls.begin(), m_walls.end(), [this](Wall& wall) { return Describe(wall); }) && FindMaterial();
}

/// Of the neighbours only the edges, as they lie on the sheets: Open CASCADE doesn't reliably see that
/// closed faces coincide. All of it goes in as one: a body doesn't cut itself, and looking for that in each
/// pair of its faces takes as long as all the rest.
void SpaceCells::AddFaces() {
  TopoDS_Compound all;
  BRep_Builder().MakeCompound(all);
  for (const MDLFace* face : m_gap.faces)
    for (const TopoDS_Shape& image : m_faces.Images(face))
      m_gap.neighbours.count(face) ? AddBorder(image, all) : BRep_Builder().Add(all, image);
  m_space.Add(all);
}

void SpaceCells::FindOrigins() {
  for (const CutSpace::Wall& wall : m_space.Walls()) {
    m_walls.emplace_back();
    static_cast<CutSpace::Wall&>(m_walls.back()) = wall;
  }
  m_origins.resize(m_walls.size());
  const auto note = [this](MDLFace* origin, const TopoDS_Shape& image) {
    for (const int wall : m_space.WallsOn(image)) m_origins[wall].push_back(origin);
  };
  for (MDLFace* face : m_gap.faces)
    if (!m_gap.neighbours.count(face))
      for (const TopoDS_Shape& image : m_faces.Images(face)) note(face, image);
  for (std::size_t i = 0; i < m_sheets.size(); ++i)
    for (MDLFace* face : m_gap.sheets[i]) note(face, m_sheets[i]);
}

bool SpaceCells::Describe(Wall& wall) {
  const auto spot = m_space.SpotInside(wall);
  if (!spot) return false;
  const gp_Trsf back = m_gap.toFrame.Inverted();
  const FRPosition p = FromOcct(spot->point.Transformed(back));
  const FRUnitVector before = FromOcct(spot->normal.Transformed(back));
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
  std::vector<int> material(m_space.Volumes().size(), -1);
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
  for (const TopoDS_Shape& image : m_faces.Images(face))
    for (const TopoDS_Shape& piece : m_space.PiecesOf(image))
      for (TopExp_Explorer edge(piece, TopAbs_EDGE); edge.More(); edge.Next())
        if (edges.Contains(edge.Current())) return true;
  return false;
}
