#include "fr/topology/region.h"

#include "topology/corner.h"

namespace {

using Faces = AFREntList<FRFACE>;

void DeleteAll(AFRList<FRBoundary*>& loops) {
  for (const FRBoundary* loop : loops) delete loop;
  loops.Clear();
}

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
    MODENT_LIST coedges;
    MOD_FACE(group[i]).GetAllCoedges(coedges);
    for (int j = 0; j < coedges.num_ents(); ++j) {
      const FRFACE across = MOD_COEDGE(coedges[j]).owner_face_partner();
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
    : faces_(other.faces_),
      outer_loops_(CopyOf(other.outer_loops_)),
      inner_loops_(CopyOf(other.inner_loops_)),
      edges_(other.edges_),
      non_manifold_(other.non_manifold_) {}

FRRegion& FRRegion::operator=(const FRRegion& other) {
  if (this == &other) return *this;
  ResetLoops();
  faces_ = other.faces_;
  outer_loops_ = CopyOf(other.outer_loops_);
  inner_loops_ = CopyOf(other.inner_loops_);
  edges_ = other.edges_;
  non_manifold_ = other.non_manifold_;
  return *this;
}

FRRegion::~FRRegion() {
  ResetLoops();
}

void FRRegion::AddFaces(const AFREntList<FRFACE>& faces) {
  ResetLoops();
  faces_.AddUniqueList(faces);
  non_manifold_ = -1;
  ComputeOuterLoops();
}

int FRRegion::IsNonManifold() const {
  if (non_manifold_ < 0) {
    non_manifold_ = std::any_of(edges_.begin(), edges_.end(), [](const MOD_EDGE& e) { return e.IsNonManifold(); });
  }
  return non_manifold_;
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
  const auto add_across = [&](const MOD_COEDGE& c) {
    const MOD_FACE across = c.owner_face_partner();
    if (!across.isNULL()) faces.AddUnique(across);
  };
  int isClosed = 1;
  const FRRegion present(faces_);  // the body may have changed since the loops were traced
  for (const FRBoundary* loop : present.GetOuterLoops()) {
    AFRList<FRFin*> fins;
    loop->GetFins(fins);
    for (const FRFin* fin : fins) {
      add_across(fin->GetCoedge());
      const Corner corner = CornerBetween(fin->GetCoedge(), fin->GetNext()->GetCoedge());
      if (corner.isOpen) isClosed = 0;
      for (const MOD_COEDGE& c : corner.outside) {
        coedges.Append(c);
        add_across(c);
      }
    }
  }
  return isClosed;
}

AFREntList<FRCOEDGE> FRRegion::LoopCoedges() const {
  AFREntList<FRCOEDGE> coedges;
  for (const FRBoundary* loop : outer_loops_) loop->GetBoundaryCoedges(coedges);
  for (const FRBoundary* loop : inner_loops_) loop->GetBoundaryCoedges(coedges);
  return coedges;
}

void FRRegion::ResetLoops() {
  DeleteAll(outer_loops_);
  DeleteAll(inner_loops_);
}

void FRRegion::ComputeOuterLoops() {
  AFREntList<FRCOEDGE> coedges;
  for (const MOD_FACE face : faces_) {
    MODENT_LIST own_coedges, own_edges;
    face.GetAllCoedges(own_coedges);
    face.all_edges(own_edges);
    for (int i = 0; i < own_coedges.num_ents(); ++i) coedges.AddUnique(own_coedges[i]);
    for (int i = 0; i < own_edges.num_ents(); ++i) edges_.AddUnique(own_edges[i]);
  }
  outer_loops_ = ComputeLoops(coedges);
}

void FRRegion::ComputeInnerLoops() {
  AFREntList<FRCOEDGE> coedges;
  for (const MOD_FACE face : faces_) {
    MODENT_LIST inner;
    face.all_coedges(nullptr, &inner);
    for (int i = 0; i < inner.num_ents(); ++i) coedges.AddUnique(inner[i]);
  }
  inner_loops_ = ComputeLoops(coedges);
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
  for (const FRRegion* region : regions) delete region;
  regions.Clear();
}
