#include "interactive/extrusion/above_foot.h"

#include <algorithm>

#include "fr/topology.h"
#include "interactive/extrusion/one_bend.h"

// A lug at the edge of a plate has one side in common with it, and past that side convex edges lead on around the
// whole part. But the foot of the lug ends at the side, at two corners: between them runs the lug's stretch of its
// border, and beyond them the plate's.

namespace {

/// An edge that bends inwards comes there from beside the face.
bool IsFootCorner(const MOD_VERTEX& corner, const MOD_FACE& face) {
  MODENT_LIST edges;
  corner.all_edges(edges);
  return std::any_of(edges.begin(), edges.end(), [&](const MOD_EDGE& edge) {
    MOD_FACE a, b;
    edge.adjacent_faces(a, b);
    return a != face && b != face && ConvexityOf(edge.coedge().edge_mid_convexity()) == FRConvexity::concave;
  });
}

/// The border around a coedge, up to the next such corners.
MODENT_LIST StretchAround(const MOD_COEDGE& coedge) {
  const MOD_FACE face = coedge.owner_face();
  MODENT_LIST stretch;
  stretch.push(coedge);
  for (MOD_COEDGE at = coedge; !IsFootCorner(at.GetEndVertex(), face);) {
    at = at.next();
    if (at == coedge) return stretch;
    stretch.push(at);
  }
  for (MOD_COEDGE at = coedge; !IsFootCorner(at.GetStartVertex(), face);) {
    at = at.previous();
    if (at == coedge) return stretch;
    stretch.push(at);
  }
  return stretch;
}

}  // namespace

AFREntList<FRFACE> FacesAboveFoot(const MOD_FACE& picked) {
  AFREntList<FRFACE> own, reached;
  own.Append(picked);
  reached.Append(picked);
  std::vector<MOD_COEDGE> ways = WaysOn(picked, FEA_PROTRUSION);
  for (std::size_t i = 0; i < ways.size(); ++i) {
    const MOD_FACE face = ways[i].owner_face_partner();
    if (!reached.AddUnique(face)) continue;
    const MODENT_LIST stretch = StretchAround(ways[i].partner());
    bool isShared = false;
    for (const MOD_COEDGE& way : WaysOn(face, FEA_PROTRUSION)) {
      if (stretch.find(way))
        ways.push_back(way);
      else
        isShared = true;
    }
    if (!isShared) own.Append(face);
  }
  return own;
}
