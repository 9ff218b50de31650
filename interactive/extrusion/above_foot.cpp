#include "interactive/extrusion/above_foot.h"

#include <algorithm>
#include <cmath>

#include "fr/topology.h"
#include "interactive/extrusion/one_bend.h"
#include "topology/coedges.h"

// A lug at the edge of a plate has one side in common with it, and past that side convex edges lead on around the
// whole part. But the foot of the lug ends at the side, at two corners: between them runs the lug's stretch of its
// border, and beyond them the plate's. A boss in the corner of a block has two such sides, each with one corner of the
// foot: there its stretch also ends where the border runs down past the foot.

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

/// How far below a flat top its foot lies, at the first corner on the way down. A face level with that corner is no
/// top, but a side that stands on the foot.
class FootLevel {
 public:
  FootLevel() = default;
  explicit FootLevel(const MOD_FACE& top) {
    m_top = top.get_point_on_face();
    m_down = -top.planar_normal();
    for (const MOD_FACE face : FacesOfOneBend(top, FEA_PROTRUSION)) {
      for (const MOD_COEDGE& coedge : CoedgesOf(face.external_loop())) {
        if (!IsFootCorner(coedge.GetStartVertex(), face)) continue;
        const double depth = DepthOf(coedge.start_pos());
        if (depth > FR_RESABS) m_depth = depth;
        return;
      }
    }
  }
  bool IsPassedBy(const MOD_COEDGE& coedge) const {
    return std::max(DepthOf(coedge.start_pos()), DepthOf(coedge.end_pos())) > m_depth + FR_RESABS;
  }

 private:
  double DepthOf(const FRPosition& point) const { return (point - m_top) % m_down; }

  FRPosition m_top;
  FRUnitVector m_down;
  double m_depth = HUGE_VAL;
};

/// The border around a coedge, up to the next such corners.
MODENT_LIST StretchAround(const MOD_COEDGE& coedge, const FootLevel& foot) {
  const MOD_FACE face = coedge.owner_face();
  MODENT_LIST stretch;
  stretch.push(coedge);
  for (MOD_COEDGE at = coedge; !IsFootCorner(at.GetEndVertex(), face);) {
    at = at.next();
    if (at == coedge) return stretch;
    if (foot.IsPassedBy(at)) break;
    stretch.push(at);
  }
  for (MOD_COEDGE at = coedge; !IsFootCorner(at.GetStartVertex(), face);) {
    at = at.previous();
    if (at == coedge) return stretch;
    if (foot.IsPassedBy(at)) break;
    stretch.push(at);
  }
  return stretch;
}

}  // namespace

AFREntList<FRFACE> FacesAboveFoot(const MOD_FACE& picked, BossPlace place) {
  AFREntList<FRFACE> own, reached;
  own.Append(picked);
  reached.Append(picked);
  const FootLevel foot = place == BossPlace::inCorner ? FootLevel(picked) : FootLevel();
  std::vector<MOD_COEDGE> ways = WaysOn(picked, FEA_PROTRUSION);
  for (std::size_t i = 0; i < ways.size(); ++i) {
    const MOD_FACE face = ways[i].owner_face_partner();
    if (!reached.AddUnique(face)) continue;
    const MODENT_LIST stretch = StretchAround(ways[i].partner(), foot);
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
