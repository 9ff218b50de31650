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

bool IsLoopPlanar(const std::vector<MOD_COEDGE>& loop) {
  std::vector<FRPosition> points;
  for (const MOD_COEDGE& coedge : loop) {
    points.push_back(coedge.start_pos());
    points.push_back(coedge.mid_pos());
  }
  FRPosition root;
  FRUnitVector normal;
  return simArePointsCoplanar(points.data(), static_cast<int>(points.size()), root, normal);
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

/// A flat loop that bends one way all round, on one plane or cylinder of the part.
bool IsSimpleMouth(const std::vector<MOD_COEDGE>& loop, VOLUME_TYPE type) {
  if (loop.empty() || !IsLoopPlanar(loop)) return false;
  const mil_ed_convexity bends = loop.front().edge_mid_convexity();
  const MOD_FACE around = loop.front().owner_face_partner();
  const FRConvexity wrong = type == FEA_PROTRUSION ? FRConvexity::convex : FRConvexity::concave;
  return ConvexityOf(bends) != wrong && IsPlaneOrCylinder(around) &&
         std::all_of(loop.begin(), loop.end(), [&](const MOD_COEDGE& coedge) {
           return coedge.edge_mid_convexity() == bends && coedge.owner_face_partner().geometry_is_same(around);
         });
}

bool HasSimpleMouths(const IfrFeature& feature, VOLUME_TYPE type) {
  Faces own = feature.GetCreatedShellFaces();
  own.AddUniqueList(feature.GetCreatedEndFaces());
  const FRRegion region(own);
  const AFRList<FRBoundary*>& mouths = region.GetOuterLoops();
  return mouths.Count() > 0 && std::all_of(mouths.begin(), mouths.end(), [&](const FRBoundary* mouth) {
           AFREntList<FRCOEDGE> coedges;
           mouth->GetBoundaryCoedges(coedges);
           return IsSimpleMouth(std::vector<MOD_COEDGE>(coedges.begin(), coedges.end()), type);
         });
}

}  // namespace

int IfrSuppressor::TagShellFaces(const IfrFeature& feature, const FRUnitVector& direction) const {
  return AreSolidFacesKnown(feature, direction, false);
}

int IfrSuppressor::TagEndFaces(const IfrFeature& feature, const FRUnitVector& direction) const {
  return AreSolidFacesKnown(feature, direction, true);
}

int IfrSuppressor::AnalyzeFeature(const IfrFeature& feature, VOLUME_TYPE type, const FRUnitVector& direction,
                                  int& needsCheck) const {
  const bool knowsSolid = TagShellFaces(feature, direction) &&
                          ((feature.GetSharedShellFaces().Count() == 0 && TagEndFaces(feature, direction)) ||
                           HasSimpleMouths(feature, type));
  needsCheck = !knowsSolid;
  return 1;
}
