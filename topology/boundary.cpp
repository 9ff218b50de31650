#include "fr/topology/region.h"
#include "topology/corner.h"

FRBoundary::FRBoundary(const AFREntList<FRCOEDGE>& coedges) {
  fins_.reserve(static_cast<std::size_t>(coedges.Count()));
  for (const MOD_COEDGE coedge : coedges) fins_.emplace_back(coedge);
  Link();
}

FRBoundary::FRBoundary(const FRBoundary& other) : fins_(other.fins_) {
  Link();
}

FRBoundary& FRBoundary::operator=(const FRBoundary& other) {
  fins_ = other.fins_;
  Link();
  return *this;
}

void FRBoundary::Link() {
  for (std::size_t i = 0; i < fins_.size(); ++i) {
    FRFin& next = fins_[(i + 1) % fins_.size()];
    fins_[i].SetNext(&next);
    next.SetPrevious(&fins_[i]);
  }
}

void FRBoundary::GetFins(AFRList<FRFin*>& fins) const {
  fins.Clear();
  for (const FRFin& fin : fins_) fins.Append(const_cast<FRFin*>(&fin));
}

void FRBoundary::GetBoundaryCoedges(AFREntList<FRCOEDGE>& coedges) const {
  for (const FRFin& fin : fins_) coedges.AddUnique(fin.GetCoedge());
}

void FRBoundary::GetBoundaryEdges(AFREntList<FREDGE>& edges) const {
  for (const FRFin& fin : fins_) edges.AddUnique(fin.GetCoedge().edge());
}

void FRBoundary::GetBoundaryVertices(AFREntList<FRVERTEX>& vertices) const {
  for (const FRFin& fin : fins_) {
    const MOD_EDGE edge = fin.GetCoedge().edge();
    for (const MOD_VERTEX& vertex : {edge.end_vertex(), edge.start_vertex()}) {
      if (!vertex.isNULL()) vertices.AddUnique(vertex);
    }
  }
}

void FRBoundary::GetExternalCoedges(AFREntList<FRCOEDGE>& coedges) const {
  for (const FRFin& fin : fins_) {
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
