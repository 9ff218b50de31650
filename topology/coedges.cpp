#include "topology/coedges.h"

#include <algorithm>
#include <cmath>

std::vector<MOD_COEDGE> CoedgesOf(const MOD_LOOP& loop) {
  MODENT_LIST coedges;
  loop.all_coedges(coedges);
  return std::vector<MOD_COEDGE>(coedges.begin(), coedges.end());
}

std::vector<MOD_COEDGE> CoedgesOf(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  return std::vector<MOD_COEDGE>(coedges.begin(), coedges.end());
}

MOD_COEDGE CoedgeOn(const MOD_FACE& face, const MOD_EDGE& edge) {
  const MOD_COEDGE coedge = edge.coedge();
  return coedge.owner_face() == face ? coedge : coedge.partner();
}

bool IsConvex(const MOD_COEDGE& coedge) {
  const mil_ed_convexity convexity = coedge.edge_mid_convexity();
  return convexity == mil_ed_convexity::convex || convexity == mil_ed_convexity::smoothConvex;
}

bool IsConcave(const MOD_COEDGE& coedge) {
  const mil_ed_convexity convexity = coedge.edge_mid_convexity();
  return convexity == mil_ed_convexity::concave || convexity == mil_ed_convexity::smoothConcave;
}

CoedgeReach ReachAlong(const MODENT_LIST& coedges, const FRUnitVector& direction) {
  CoedgeReach reach{HUGE_VAL, -HUGE_VAL};
  for (const MOD_COEDGE coedge : coedges) {
    FRPosition ends[2];
    coedge.get_maxmin_points(direction, ends[0], ends[1]);
    for (const FRPosition& end : ends) {
      const double place = (end - FRPosition()) % direction;
      reach = {std::min(reach.low, place), std::max(reach.high, place)};
    }
  }
  return reach;
}

MODENT_LIST FacesAround(const MOD_FACE& face) {
  MODENT_LIST around;
  face.get_adjacent_faces(around);
  return around;
}

MODENT_LIST FacesAcrossOutline(const MOD_FACE& face) {
  MODENT_LIST all, across;
  face.get_adjacent_faces(all, &across);
  return across;
}
