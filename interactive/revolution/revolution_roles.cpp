#include "interactive/face_roles.h"

#include <cmath>

#include "interactive/revolution/surfaces.h"

namespace {

using Faces = AFREntList<FRFACE>;
using Coedges = AFREntList<FRCOEDGE>;

/// An opening of either face lies in it, not beside the feature.
bool MeetsInOpening(const MOD_COEDGE& coedge) {
  return !coedge.loop().external() || !coedge.partner().loop().external();
}

/// Whether the coedge lies at an end of the turned outline along the axis, not at the end of the turn.
bool IsAtEnd(const MOD_COEDGE& coedge, const FRUnitVector& axis) {
  FRPosition centre;
  FRUnitVector normal;
  double radius = 0;
  if (coedge.edge().getAnalyticCircleParams(centre, normal, radius)) return parallel(axis, normal) != 0;
  const MOD_COEDGE partner = coedge.partner();
  return std::abs(axis % partner.mid_norm()) >= std::abs(axis % partner.mid_tangent());
}

/// A flat face across an end closes the feature when it bends the feature's way and the feature's own
/// face isn't flat.
void ClassifyAcrossEnd(const MOD_COEDGE& coedge, VOLUME_TYPE type, FaceRoles& roles) {
  const MOD_FACE across = coedge.owner_face_partner();
  if (roles.createdShell.Contains(across) || roles.createdEnd.Contains(across)) return;
  const FRConvexity ownWay = type == FEA_DEPRESSION ? FRConvexity::concave : FRConvexity::convex;
  const FRConvexity convexity = ConvexityOf(coedge.edge_mid_convexity());
  if (!MeetsInOpening(coedge) && convexity == FRConvexity::undetermined) return;
  const bool isCreated =
      !MeetsInOpening(coedge) && convexity == ownWay && IsFlat(across) && !IsFlat(coedge.owner_face());
  if (!isCreated) {
    roles.supportEnd.AddUnique(across);
    return;
  }
  roles.createdEnd.AddUnique(across);
  roles.supportEnd.Remove(across);
}

/// The same across the end of the turn, sharp edges only.
void ClassifyAcrossSide(const MOD_COEDGE& coedge, VOLUME_TYPE type, FaceRoles& roles) {
  const MOD_FACE across = coedge.owner_face_partner();
  if (roles.createdShell.Contains(across) || roles.supportShell.Contains(across)) return;
  const auto ownWay = type == FEA_DEPRESSION ? mil_ed_convexity::concave : mil_ed_convexity::convex;
  const mil_ed_convexity convexity = coedge.edge_mid_convexity();
  const bool decides = !MeetsInOpening(coedge) && IsFlat(across);
  if (decides && ConvexityOf(convexity) == FRConvexity::undetermined) return;
  if (!decides || convexity != ownWay) {
    roles.supportShell.AddUnique(across);
    return;
  }
  roles.createdShell.AddUnique(across);
  roles.supportEnd.Remove(across);
}

}  // namespace

/// In the end the faces that close the feature count to its shell.
void InterAFRUtils::ClassifyRevolveFetureFaces(IfrRevolveFeature& feature, const Faces& picked, VOLUME_TYPE type) {
  const FRUnitVector axis(feature.GetRevolveAxis());
  FaceRoles roles;
  roles.createdShell = picked;
  const FRRegion region(picked);
  Coedges ends, sides;
  for (const MOD_COEDGE coedge : BoundaryCoedges(region.GetOuterLoops()))
    (IsAtEnd(coedge, axis) ? ends : sides).Append(coedge);
  for (const MOD_COEDGE coedge : ends) ClassifyAcrossEnd(coedge, type, roles);
  for (const MOD_COEDGE coedge : sides) ClassifyAcrossSide(coedge, type, roles);
  roles.FindSharedFaces();
  roles.createdShell.AddUniqueList(roles.createdEnd);
  roles.createdEnd.Clear();
  roles.StoreIn(feature);
}
