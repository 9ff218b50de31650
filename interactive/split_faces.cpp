#include <vector>

#include "fr/interactive/utils.h"

namespace {

void AddFace(const MOD_FACE& face, AFREntList<FRFACE>& faces) {
  if (!face.isNULL()) faces.AddUnique(face);
}

AFREntList<FRFACE> AcrossExternalLoop(const MOD_FACE& face) {
  AFREntList<FRFACE> faces;
  MODENT_LIST coedges;
  face.external_loop().all_coedges(coedges);
  for (const MOD_COEDGE coedge : coedges) AddFace(coedge.partner().owner_face(), faces);
  return faces;
}

AFREntList<FRFACE> AroundVertices(const MOD_FACE& face) {
  AFREntList<FRFACE> faces;
  InterAFRUtils::GetExternalVertexAdjacentFaces(face, faces);
  return faces;
}

/// Adds the pieces depth first. It keeps its own stack, as a surface may lie in very many pieces.
template <class Neighbours, class Joins>
void Spread(const MOD_FACE& seed, Neighbours neighbours, Joins joins, AFREntList<FRFACE>& pieces) {
  struct Visit {
    MOD_FACE face;
    AFREntList<FRFACE> around;
    int next;
  };
  std::vector<Visit> path;
  path.push_back({seed, neighbours(seed), 0});
  while (!path.empty()) {
    Visit& visit = path.back();
    if (visit.next == visit.around.Count()) {
      path.pop_back();
      continue;
    }
    const MOD_FACE candidate = visit.around[visit.next++];
    if (pieces.Contains(candidate) || !joins(visit.face, candidate)) continue;
    pieces.Append(candidate);
    path.push_back({candidate, neighbours(candidate), 0});
  }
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
  const auto joins = [](const MOD_FACE& piece, const MOD_FACE& across) {
    return across.num_external_loops() == 1 && across.geometry_is_same2(piece);
  };
  Spread(face, AcrossExternalLoop, joins, pieces);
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
  const auto joins = [&others](const MOD_FACE& piece, const MOD_FACE& candidate) {
    if (others.Contains(candidate)) return false;
    if (CompareSplitHoles(piece, candidate)) return true;
    others.Append(candidate);
    return false;
  };
  Spread(face, AroundVertices, joins, pieces);
  pieces.AddUnique(face);
  return 1;
}
