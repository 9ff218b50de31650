#include "modeler/healing/cells/space_cells.h"

#include <TopExp_Explorer.hxx>
#include <algorithm>

#include "modeler/faces/external_loops.h"
#include "modeler/faces/framed_box.h"
#include "modeler/records/facts.h"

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
  const auto grows = [this](const MDLFace* face) { return m_gap.neighbours.count(face) > 0; };
  if (!m_space.AddFaces(m_gap.faces, grows, HolesElsewhere(m_gap))) return false;
  for (const FaceGroup& sheet : m_gap.sheets)
    if (!m_space.AddSurface(sheet.front(), m_gap.region)) return false;
  if (!m_space.Cut(kMostSteps)) return false;
  FindOrigins();
  return std::all_of(m_walls.begin(), m_walls.end(), [this](Wall& wall) { return Describe(wall); }) && FindMaterial();
}

/// A surface that grows is that of all neighbours on it.
void SpaceCells::FindOrigins() {
  for (const CutSpace::Wall& wall : m_space.Walls()) {
    m_walls.emplace_back();
    static_cast<CutSpace::Wall&>(m_walls.back()) = wall;
  }
  const auto facesOn = [this](MDLFace* face) {
    const auto sheet = std::find_if(m_gap.sheets.begin(), m_gap.sheets.end(),
                                    [face](const FaceGroup& other) { return other.front() == face; });
    return sheet == m_gap.sheets.end() ? FaceGroup{face} : *sheet;
  };
  for (const CutSpace::Surface& surface : m_space.Surfaces()) {
    const FaceGroup origins = facesOn(surface.face);
    for (const int wall : m_space.WallsOn(surface))
      m_walls[wall].origins.insert(m_walls[wall].origins.end(), origins.begin(), origins.end());
  }
}

bool SpaceCells::Describe(Wall& wall) {
  const auto spot = m_space.SpotInside(wall);
  if (!spot) return false;
  for (MDLFace* face : wall.origins) {
    const int side = MOD_FACE(face).normal(spot->point) % spot->normal > 0 ? 0 : 1;
    const bool isNeighbour = m_gap.neighbours.count(face) > 0;
    wall.mayHold[side] |= isNeighbour;
    wall.isGone |= m_gap.gone.count(face) > 0;
    wall.stays |= !isNeighbour && !m_gap.gone.count(face);
    if (!isNeighbour || MOD_FACE(face).isOnFace(spot->point)) wall.material = side;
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

FaceSet SpaceCells::FacesAt(const TopTools_IndexedMapOfShape& edges) {
  FaceSet faces;
  for (const CutSpace::Surface& surface : m_space.Surfaces())
    for (const TopoDS_Shape& piece : m_space.PiecesOf(surface))
      for (TopExp_Explorer edge(piece, TopAbs_EDGE); edge.More(); edge.Next())
        if (edges.Contains(edge.Current())) faces.insert(surface.face);
  return faces;
}
