#include <vector>

#include "fr/interactive/utils.h"
#include "interactive/revolution/surfaces.h"

namespace {

void AddFace(const MOD_FACE& face, AFREntList<FRFACE>& faces) {
  if (!face.isNULL()) faces.AddUnique(face);
}

}  // namespace

int CompareSplitHoles(const MOD_FACE& a, const MOD_FACE& b) {
  return a.geometry_is_same2(b);
}

int IsFacePresentInList(const MOD_FACE& face, const AFREntList<FRFACE>& faces) {
  return faces.Contains(face);
}

int CollectSplitPlanarFaces(const MOD_FACE& face, AFREntList<FRFACE>& pieces) {
  pieces.AddUnique(face);
  if (face.num_external_loops() != 1) return 0;
  std::vector<MOD_FACE> open = {face};
  while (!open.empty()) {
    const MOD_FACE piece = open.back();
    open.pop_back();
    MODENT_LIST coedges;
    piece.external_loop().all_coedges(coedges);
    for (const MOD_COEDGE coedge : coedges) {
      const MOD_FACE across = coedge.partner().owner_face();
      if (pieces.Contains(across) || across.num_external_loops() != 1 || !across.geometry_is_same2(piece)) continue;
      pieces.Append(across);
      open.push_back(across);
    }
  }
  return 1;
}

void InterAFRUtils::GetExternalVertexAdjacentFaces(const MOD_FACE& face, AFREntList<FRFACE>& faces) {
  MODENT_LIST vertices, edges;
  face.all_vertices(vertices);
  for (const MOD_VERTEX vertex : vertices) {
    MODENT_LIST own;
    vertex.all_edges(own);
    edges.add(own);
  }
  for (const MOD_EDGE edge : edges) {
    const MOD_COEDGE coedge = edge.coedge(), partner = coedge.partner();
    const MOD_FACE first = coedge.owner_face(), second = partner.owner_face();
    if (first == face) {
      if (coedge.loop().external()) AddFace(second, faces);
    } else if (second == face) {
      if (partner.loop().external()) AddFace(first, faces);
    } else {
      AddFace(first, faces);
      AddFace(second, faces);
    }
  }
}

int CollectSplitHolesFaces(const MOD_FACE& face, AFREntList<FRFACE>& pieces) {
  if (face.isNULL()) return 0;
  AFREntList<FRFACE> others;
  std::vector<MOD_FACE> open = {face};
  while (!open.empty()) {
    const MOD_FACE piece = open.back();
    open.pop_back();
    AFREntList<FRFACE> around;
    InterAFRUtils::GetExternalVertexAdjacentFaces(piece, around);
    for (const MOD_FACE candidate : around) {
      if (pieces.Contains(candidate) || others.Contains(candidate)) continue;
      if (CompareSplitHoles(piece, candidate)) {
        pieces.Append(candidate);
        open.push_back(candidate);
      } else {
        others.Append(candidate);
      }
    }
  }
  pieces.AddUnique(face);
  return 1;
}
