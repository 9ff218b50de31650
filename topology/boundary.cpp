#include "fr/topology/region.h"
#include "topology/corner.h"

FRBoundary::FRBoundary(const AFREntList<FRCOEDGE>& coedges) {
  m_fins.reserve(static_cast<std::size_t>(coedges.Count()));
  for (const MOD_COEDGE coedge : coedges) m_fins.emplace_back(coedge);
  Link();
}

FRBoundary::FRBoundary(const FRBoundary& other) : m_fins(other.m_fins) {
  Link();
}

FRBoundary& FRBoundary::operator=(const FRBoundary& other) {
  m_fins = other.m_fins;
  Link();
  return *this;
}

void FRBoundary::Link() {
  for (std::size_t i = 0; i < m_fins.size(); ++i) {
    FRFin& next = m_fins[(i + 1) % m_fins.size()];
    m_fins[i].SetNext(&next);
    next.SetPrevious(&m_fins[i]);
  }
}

void FRBoundary::GetFins(AFRList<FRFin*>& fins) const {
  fins.Clear();
  for (const FRFin& fin : m_fins) fins.Append(const_cast<FRFin*>(&fin));
}

void FRBoundary::GetBoundaryCoedges(AFREntList<FRCOEDGE>& coedges) const {
  for (const FRFin& fin : m_fins) coedges.AddUnique(fin.GetCoedge());
}

void FRBoundary::GetBoundaryEdges(AFREntList<FREDGE>& edges) const {
  for (const FRFin& fin : m_fins) edges.AddUnique(fin.GetCoedge().edge());
}

void FRBoundary::GetBoundaryVertices(AFREntList<FRVERTEX>& vertices) const {
  for (const FRFin& fin : m_fins) {
    const MOD_EDGE edge = fin.GetCoedge().edge();
    for (const MOD_VERTEX& vertex : {edge.end_vertex(), edge.start_vertex()}) {
      if (!vertex.isNULL()) vertices.AddUnique(vertex);
    }
  }
}

void FRBoundary::GetExternalCoedges(AFREntList<FRCOEDGE>& coedges) const {
  for (const FRFin& fin : m_fins) {
    for (const MOD_COEDGE& c : CornerBetween(fin.GetCoedge(), fin.GetNext()->GetCoedge()).outside) coedges.Append(c);
  }
}

Corner CornerBetween(const MOD_COEDGE& before, const MOD_COEDGE& after) {
  Corner corner;
  const MOD_COEDGE first = before.partner().previous();
  MOD_COEDGE c = first;
  for (; !c.isNULL() && c.partner() != after; c = c.partner().previous()) {
    // A boundary that was not traced may have no way from one coedge to the next.
    if (c == first && !corner.outside.empty()) return corner;
    corner.outside.push_back(c);
  }
  corner.isOpen = c.isNULL();
  return corner;
}
