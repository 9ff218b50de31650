#include "fr/topology/region.h"

#include "foundation/delete_all.h"
#include "topology/coedges.h"
#include "topology/corner.h"

namespace {

using Faces = AFREntList<FRFACE>;

AFRList<FRBoundary*> CopyOf(const AFRList<FRBoundary*>& loops) {
  AFRList<FRBoundary*> copies;
  for (const FRBoundary* loop : loops) copies.Append(new FRBoundary(*loop));
  return copies;
}

/// Takes the first waiting face and all that hang together with it by shared edges.
Faces TakeConnected(Faces& waiting) {
  Faces group;
  group.Append(waiting[0]);
  waiting.RemoveAt(0);
  for (int i = 0; i < group.Count(); ++i) {
    for (const MOD_COEDGE& coedge : CoedgesOf(group[i])) {
      const FRFACE across = coedge.owner_face_partner();
      if (waiting.Remove(across)) group.Append(across);
    }
  }
  return group;
}

template <class Use>
void ForEachGroup(const Faces& faces, Use use) {
  Faces waiting;
  waiting.AddUniqueList(faces);
  while (waiting.Count()) use(TakeConnected(waiting));
}

}  // namespace

FRRegion::FRRegion(const AFREntList<FRFACE>& faces) {
  AddFaces(faces);
}

FRRegion::FRRegion(const FRRegion& other)
    : m_faces(other.m_faces),
      m_outerLoops(CopyOf(other.m_outerLoops)),
      m_innerLoops(CopyOf(other.m_innerLoops)),
      m_edges(other.m_edges),
      m_nonManifold(other.m_nonManifold) {}

FRRegion& FRRegion::operator=(const FRRegion& other) {
  if (this == &other) return *this;
  ResetLoops();
  m_faces = other.m_faces;
  m_outerLoops = CopyOf(other.m_outerLoops);
  m_innerLoops = CopyOf(other.m_innerLoops);
  m_edges = other.m_edges;
  m_nonManifold = other.m_nonManifold;
  return *this;
}

FRRegion::~FRRegion() {
  ResetLoops();
}

void FRRegion::AddFaces(const AFREntList<FRFACE>& faces) {
  ResetLoops();
  m_faces.AddUniqueList(faces);
  m_nonManifold = -1;
  ComputeOuterLoops();
}

int FRRegion::IsNonManifold() const {
  if (m_nonManifold < 0) {
    m_nonManifold = std::any_of(m_edges.begin(), m_edges.end(), [](const MOD_EDGE& e) { return e.IsNonManifold(); });
  }
  return m_nonManifold;
}

int FRRegion::GetBoundaryFaces(AFREntList<FRFACE>& faces) const {
  for (const MOD_COEDGE c : LoopCoedges()) faces.AddUnique(c.owner_face());
  return 1;
}

AFREntList<FRFACE> FRRegion::GetNeighbourFaces() const {
  Faces neighbours;
  for (const MOD_COEDGE c : LoopCoedges()) {
    const MOD_FACE across = c.owner_face_partner();
    if (!across.isNULL()) neighbours.AddUnique(across);
  }
  return neighbours;
}

int FRRegion::GetAdjacentFacesAndCoedges(AFREntList<FRFACE>& faces) const {
  AFREntList<FRCOEDGE> ignored;
  return GetAdjacentFacesAndCoedges(faces, ignored);
}

int FRRegion::GetAdjacentFacesAndCoedges(AFREntList<FRFACE>& faces, AFREntList<FRCOEDGE>& coedges) const {
  const auto addAcross = [&](const MOD_COEDGE& c) {
    const MOD_FACE across = c.owner_face_partner();
    if (!across.isNULL()) faces.AddUnique(across);
  };
  int isClosed = 1;
  const FRRegion present(m_faces);  // the body may have changed since the loops were traced
  for (const FRBoundary* loop : present.GetOuterLoops()) {
    AFRList<FRFin*> fins;
    loop->GetFins(fins);
    for (const FRFin* fin : fins) {
      addAcross(fin->GetCoedge());
      const Corner corner = CornerBetween(fin->GetCoedge(), fin->GetNext()->GetCoedge());
      if (corner.isOpen) isClosed = 0;
      for (const MOD_COEDGE& c : corner.outside) {
        coedges.Append(c);
        addAcross(c);
      }
    }
  }
  return isClosed;
}

AFREntList<FRCOEDGE> FRRegion::LoopCoedges() const {
  AFREntList<FRCOEDGE> coedges;
  for (const FRBoundary* loop : m_outerLoops) loop->GetBoundaryCoedges(coedges);
  for (const FRBoundary* loop : m_innerLoops) loop->GetBoundaryCoedges(coedges);
  return coedges;
}

void FRRegion::ResetLoops() {
  DeleteAll(m_outerLoops);
  DeleteAll(m_innerLoops);
}

void FRRegion::ComputeOuterLoops() {
  AFREntList<FRCOEDGE> coedges;
  for (const MOD_FACE face : m_faces) {
    MODENT_LIST ownCoedges, ownEdges;
    face.GetAllCoedges(ownCoedges);
    face.all_edges(ownEdges);
    for (const MOD_COEDGE coedge : ownCoedges) coedges.AddUnique(coedge);
    for (const MOD_EDGE edge : ownEdges) m_edges.AddUnique(edge);
  }
  m_outerLoops = ComputeLoops(coedges);
}

void FRRegion::ComputeInnerLoops() {
  AFREntList<FRCOEDGE> coedges;
  for (const MOD_FACE face : m_faces) {
    MODENT_LIST inner;
    face.all_coedges(nullptr, &inner);
    for (const MOD_COEDGE coedge : inner) coedges.AddUnique(coedge);
  }
  m_innerLoops = ComputeLoops(coedges);
}

int CreateRegions(const AFREntList<FRFACE>& faces, AFRList<FRRegion*>& regions) {
  ForEachGroup(faces, [&](const Faces& group) { regions.Append(new FRRegion(group)); });
  return 1;
}

int GetNumRegions(const AFREntList<FRFACE>& faces) {
  int count = 0;
  ForEachGroup(faces, [&](const Faces&) { ++count; });
  return count;
}

void DeleteRegions(AFRList<FRRegion*>& regions) {
  DeleteAll(regions);
}
