#include "interactive/extrusion/one_bend.h"

#include "fr/topology.h"
#include "topology/coedges.h"

namespace {

/// A surface in pieces goes on whichever way it bends: the bottom of a round groove bends outwards around the shaft.
bool ContinuesFeature(const MOD_COEDGE& coedge, VOLUME_TYPE type) {
  const mil_ed_convexity bend = coedge.edge_mid_convexity();
  if (IsSmooth(bend) && coedge.owner_face_partner().geometry_is_same(coedge.owner_face())) return true;
  if (bend == mil_ed_convexity::smooth) return false;
  if (type == FEA_PROTRUSION) return ConvexityOf(bend) == FRConvexity::convex && !LeavesOpening(coedge);
  return ConvexityOf(bend) == FRConvexity::concave;
}

}  // namespace

bool LeavesOpening(const MOD_COEDGE& coedge) {
  const MOD_COEDGE partner = coedge.partner();
  return !partner.isNULL() && !partner.loop().external();
}

/// What stands or opens in a floor is another feature. But the side of a groove around a shaft has the bottom in
/// its opening, and no other edge over which the groove goes on.
std::vector<MOD_COEDGE> WaysOn(const MOD_FACE& face, VOLUME_TYPE type) {
  std::vector<MOD_COEDGE> acrossOutline, acrossOpenings;
  for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
    if (!coedge.partner().isNULL() && ContinuesFeature(coedge, type))
      (coedge.loop().external() ? acrossOutline : acrossOpenings).push_back(coedge);
  }
  return acrossOutline.empty() ? acrossOpenings : acrossOutline;
}

AFREntList<FRFACE> FacesOfOneBend(const MOD_FACE& face, VOLUME_TYPE type) {
  AFREntList<FRFACE> faces;
  faces.Append(face);
  for (int i = 0; i < faces.Count(); ++i) {
    for (const MOD_COEDGE& coedge : WaysOn(faces[i], type)) faces.AddUnique(coedge.owner_face_partner());
  }
  return faces;
}
