#include "fr/topology/coedge_util.h"
#include "topology/parameter_plane.h"

// Keeps one of several coedges by its distance. The first of equals wins.

namespace {

/// `sign` 1 looks for the nearest, -1 for the farthest.
MOD_COEDGE Choose(const MOD_COEDGE& coedge, const MODENT_LIST& candidates, int sign, double* distance,
                  FRPosition* position) {
  const FRPosition middle = coedge.mid_pos();
  MOD_COEDGE best;
  double bestDistance = -1.0;
  FRPosition bestPoint;
  for (const MOD_COEDGE candidate : candidates) {
    FRPosition point;
    candidate.edge().getClosestPointOn(middle, point);
    const double own = middle.distance(point);
    if (best.isNULL() || sign * own < sign * bestDistance) best = candidate, bestDistance = own, bestPoint = point;
  }
  if (distance) *distance = bestDistance;
  if (position && !best.isNULL()) *position = bestPoint;
  return best;
}

}  // namespace

MOD_COEDGE FRCoedgeUtil::GetClosestCoedgeIn3D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates, double* distance,
                                              FRPosition* position) {
  return Choose(coedge, candidates, 1, distance, position);
}

MOD_COEDGE FRCoedgeUtil::GetFarthestCoedgeIn3D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates,
                                               double* distance, FRPosition* position) {
  return Choose(coedge, candidates, -1, distance, position);
}

MOD_COEDGE FRCoedgeUtil::GetClosestCoedgeIn2D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates, double* distance,
                                              FRPosition* position) {
  FRCoedgeParam middle;
  GetCoedgeMidParam(coedge, &middle);
  const MOD_FACE face = coedge.owner_face();
  const ParameterPlane plane(face, middle);
  const FRUnitVector along = middle.ParametricTangent();

  MOD_COEDGE best;
  FRVector away;  // from the coedge's line
  for (const MOD_COEDGE candidate : candidates) {
    if (candidate == coedge) continue;
    const FRVector offset = plane.Of(candidate).middle;
    const FRVector own = offset - along * (offset % along);
    if (best.isNULL() || own.len() < away.len()) best = candidate, away = own;
  }
  if (distance) *distance = -1.0;
  if (best.isNULL()) return best;

  const FRParPosition abreast = plane.At(away);
  FRPosition point;
  face.geometry().eval_UVparam(abreast.u(), abreast.v(), &point);
  if (distance) *distance = point.distance(middle.point());
  if (position) *position = point;
  return best;
}
