#include <cmath>

#include "fr/interactive/suppressor.h"
#include "fr/topology.h"

namespace {

using Faces = AFREntList<FRFACE>;

Faces KnownFaces(const IfrFeature& feature) {
  Faces faces = feature.GetCreatedShellFaces();
  return faces.AddUniqueList(feature.GetCreatedEndFaces())
      .AddUniqueList(feature.GetSharedEndFaces())
      .AddUniqueList(feature.GetSharedShellFaces())
      .AddUniqueList(feature.GetSupportEndFaces())
      .AddUniqueList(feature.GetSupportShellFaces());
}

/// Whether each side of the solid, or each of its ends, lies on one of the record's faces.
bool AreSolidFacesKnown(const IfrFeature& feature, const FRUnitVector& direction, bool ends) {
  const Faces known = KnownFaces(feature);
  MODENT_LIST faces;
  MOD_BODY(feature.GetSolid()).all_faces(faces);
  return std::all_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) {
    const bool isEnd = parallel(face.planar_normal(), direction) != 0;
    return isEnd != ends ||
           std::any_of(known.begin(), known.end(), [&](const MOD_FACE& own) { return own.geometry_is_same(face); });
  });
}

bool IsPlaneOrCylinder(const MOD_FACE& face) {
  mil_surf_type type = mil_surf_type::none;
  int fitted = 0;
  FRPosition point;
  FRUnitVector direction;
  double radius = 0, halfAngle = 0;
  face.surf_params(type, fitted, point, direction, radius, halfAngle);
  return type == mil_surf_type::plane || (type == mil_surf_type::cone && std::abs(halfAngle) < FR_KERN_RESNOR);
}

}  // namespace

int IfrSuppressor::TagShellFaces(const IfrFeature& feature, const FRUnitVector& direction) const {
  return AreSolidFacesKnown(feature, direction, false);
}

int IfrSuppressor::TagEndFaces(const IfrFeature& feature, const FRUnitVector& direction) const {
  return AreSolidFacesKnown(feature, direction, true);
}

int IfrSuppressor::IsLoopPlanar(const AFREntList<FRCOEDGE>& loop) const {
  std::vector<FRPosition> points;
  for (const MOD_COEDGE coedge : loop) {
    points.push_back(coedge.start_pos());
    points.push_back(coedge.mid_pos());
  }
  FRPosition root;
  FRUnitVector normal;
  return simArePointsCoplanar(points.data(), static_cast<int>(points.size()), root, normal);
}

int IfrSuppressor::GetNumConcavityTransitions(const AFREntList<FRCOEDGE>& loop) const {
  if (loop.Count() == 0) return 0;
  const mil_ed_convexity bends = MOD_COEDGE(loop[0]).edge_mid_convexity();
  return static_cast<int>(std::count_if(
      loop.begin(), loop.end(), [&](const MOD_COEDGE& coedge) { return coedge.edge_mid_convexity() != bends; }));
}

int IfrSuppressor::CheckPlanarBoundary(const AFREntList<FRCOEDGE>& loop, const IfrFeature&, VOLUME_TYPE type,
                                       int& needsCheck) const {
  if (loop.Count() == 0) return 0;
  needsCheck = 1;
  const MOD_COEDGE first = loop[0];
  const MOD_FACE around = first.owner_face_partner();
  const FRConvexity wrong = type == FEA_PROTRUSION ? FRConvexity::convex : FRConvexity::concave;
  if (ConvexityOf(first.edge_mid_convexity()) == wrong) return 0;
  const auto isAround = [&](const MOD_COEDGE& coedge) { return coedge.owner_face_partner().geometry_is_same(around); };
  if (!std::all_of(loop.begin(), loop.end(), isAround)) return 0;
  needsCheck = !IsPlaneOrCylinder(around);
  return 1;
}

int IfrSuppressor::AnalyzeFeature(const IfrFeature& feature, VOLUME_TYPE type, const FRUnitVector& direction,
                                  int& needsCheck) const {
  needsCheck = 1;
  if (!TagShellFaces(feature, direction)) return 1;
  if (feature.GetSharedShellFaces().Count() == 0 && TagEndFaces(feature, direction)) {
    needsCheck = 0;
    return 1;
  }
  const auto isOdd = [&](const FRBoundary* mouth) {
    AFREntList<FRCOEDGE> loop;
    mouth->GetBoundaryCoedges(loop);
    int isOddHere = 1;
    return !IsLoopPlanar(loop) || GetNumConcavityTransitions(loop) > 0 ||
           !CheckPlanarBoundary(loop, feature, type, isOddHere) || isOddHere;
  };
  Faces own = feature.GetCreatedShellFaces();
  const FRRegion region(own.AddUniqueList(feature.GetCreatedEndFaces()));
  const AFRList<FRBoundary*>& mouths = region.GetOuterLoops();
  needsCheck = mouths.Count() == 0 || std::any_of(mouths.begin(), mouths.end(), isOdd);
  return 1;
}
