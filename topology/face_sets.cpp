#include "fr/topology/face_util.h"
#include "fr/topology/region.h"
#include "topology/coedges.h"

namespace {

double SizeOf(const FRBox& box) {
  return box.low().distance(box.high());
}

double SizeOf(const MOD_FACE& face) {
  return SizeOf(face.get_box());
}

double SizeOf(const FRBoundary& loop) {
  AFREntList<FREDGE> edges;
  loop.GetBoundaryEdges(edges);
  FRBox all;
  for (const MOD_EDGE edge : edges) {
    FRBox box;
    edge.GetBox(box);
    all |= box;
  }
  return SizeOf(all);
}

}  // namespace

MOD_FACE FRFaceUtil::GetLargerFace(const MOD_FACE& a, const MOD_FACE& b) {
  return SizeOf(b) > SizeOf(a) + FR_RESABS ? b : a;
}

void FRFaceUtil::GetNeighbourFaces(const MODENT_LIST& faces, MODENT_LIST& neighbours) {
  for (int i = 0; i < faces.num_ents(); ++i) {
    for (const MOD_FACE face : FacesAround(faces[i])) {
      if (!faces.find(face)) neighbours.add(face);
    }
  }
}

void FRFaceUtil::GetAdjacentFaces(const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& adjacent) {
  for (const MOD_FACE face : faces) {
    for (const MOD_FACE beside : FacesAround(face)) adjacent.AddUnique(beside);
  }
}

FRBox FRFaceUtil::GetUnionBox(const AFREntList<FRFACE>& faces) {
  FRBox box;
  for (const MOD_FACE face : faces) box |= face.get_box();
  return box;
}

int FRFaceUtil::AreConnected(const AFREntList<FRFACE>& faces) {
  return faces.Count() < 2 || GetNumRegions(faces) == 1;
}

void FRFaceUtil::GetFacesBoundedByFaceList(const AFREntList<FRFACE>& boundary, AFREntList<FRFACE>& faces) {
  for (int i = 0; i < faces.Count(); ++i) {
    for (const MOD_FACE face : FacesAround(faces[i])) {
      if (!boundary.Contains(face)) faces.AddUnique(face);
    }
  }
}

void FRFaceUtil::GetOuterBoundaryCoEdges(const AFREntList<FRFACE>& faces, AFREntList<FRCOEDGE>& coedges) {
  const FRRegion region(faces);
  const FRBoundary* outermost = nullptr;
  double largest = 0.0;
  for (const FRBoundary* loop : region.GetOuterLoops()) {
    const double size = SizeOf(*loop);
    if (size > largest + FR_RESABS) outermost = loop, largest = size;
  }
  if (!outermost) return;
  coedges.Clear();
  outermost->GetBoundaryCoedges(coedges);
}

void FRFaceUtil::GetOuterBoundaryEdges(const AFREntList<FRFACE>& faces, AFREntList<FREDGE>& edges) {
  AFREntList<FRCOEDGE> coedges;
  GetOuterBoundaryCoEdges(faces, coedges);
  for (const MOD_COEDGE c : coedges) edges.Append(c.edge());
}

void FRFaceUtil::SortFacesBasedOnSize(AFREntList<FRFACE>& faces) {
  // Faces of one size stay in order: rounding differs with the way the part lies.
  faces.Sort([](const MOD_FACE& a, const MOD_FACE& b) { return SizeOf(b) < SizeOf(a) - FR_RESABS ? -1 : 1; });
}

void FRFaceUtil::SortFaceListBasedOnSize(AFRList<AFREntList<FRFACE>*>& lists) {
  lists.Sort([](const AFREntList<FRFACE>* a, const AFREntList<FRFACE>* b) {
    return a && b && b->Count() > a->Count() ? -1 : 1;
  });
}
