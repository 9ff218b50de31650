/*
 * Replaces a group of connected faces by covers spanned over its outer loops. The border vertices
 * gathered from those loops also tell the pinch test which vertices to leave out, so they are
 * collected before it runs. The test comes before any cover is made, and a pinched vertex ends the
 * call with 0.
 */
#include <vector>

#include "foundation/entity_lists.h"
#include "fr/suppression/smart_suppressor.h"
#include "fr/topology/region.h"

namespace {

/// Turning about the end of `coedge` through the faces of one fan meets every edge there.
bool IsOneFan(const MOD_COEDGE& coedge) {
  // Each turn steps over an edge into the next face of the fan. A second fan at the same vertex is
  // never entered, so its edges are missing from `met` and the counts differ. The limit on turns
  // ends a walk that does not come back to its start.
  MODENT_LIST edges, met;
  const int count = coedge.GetEndVertex().all_edges(edges);
  MOD_COEDGE arriving = coedge;
  for (int turns = 0; turns < 2 * count && !arriving.isNULL(); ++turns) {
    met.add(arriving.edge());
    if (arriving.partner() == coedge.next()) break;
    arriving = arriving.partner().previous();
  }
  met.add(coedge.next().edge());
  return met.num_ents() == count;
}

/// Where two cones of removed faces touch in a point, no cover can take their place.
bool HasPinchedVertex(const AFREntList<FRFACE>& faces, const AFREntList<FRVERTEX>& border) {
  // Starting with the border vertices leaves them untested; each inner vertex is tested once, at
  // the first coedge that ends there.
  AFREntList<FRVERTEX> seen = border;
  for (const MOD_FACE face : faces) {
    MODENT_LIST coedges;
    face.GetAllCoedges(coedges);
    for (int i = 0; i < coedges.num_ents(); ++i) {
      const MOD_COEDGE coedge(coedges[i]);
      if (seen.AddUnique(coedge.GetEndVertex()) && !IsOneFan(coedge)) return true;
    }
  }
  return false;
}

}  // namespace

int FRSmartSuppressor::MergeInnerFaces(const MOD_BODY&, const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& covers,
                                       int perGroup) {
  const FRRegion region(faces);
  std::vector<MODENT_LIST> loops;
  AFREntList<FRVERTEX> border;
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    AFREntList<FREDGE> edges;
    boundary->GetBoundaryEdges(edges);
    boundary->GetBoundaryVertices(border);
    loops.push_back(EntitiesOf(edges));
  }
  if (HasPinchedVertex(faces, border)) return 0;
  MODENT_LIST made;
  const int covered = MilEulerOperators::CoverBoundaryLoops(EntitiesOf(faces), {}, perGroup,
                                                            static_cast<int>(loops.size()), loops.data(), made);
  for (int i = 0; i < made.num_ents(); ++i) covers.Append(made[i]);
  return covered;
}
