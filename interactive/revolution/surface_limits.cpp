#include <algorithm>

#include "fr/interactive/revolved_volume.h"
#include "fr/profiles.h"
#include "interactive/revolution/surfaces.h"

// Where a surface of a revolution ends within the half plane from the axis outwards: at the edges to its neighbours in
// the feature, or at points where it has none.

namespace {

using Faces = AFREntList<FRFACE>;

/// A bore may have cut the tip of a drill in two, which is one end all the same. But a hole through the middle of a
/// ball has both ends on one surface: there only pieces that touch are one end.
bool IsPieceOf(const Faces& seen, const MOD_FACE& next) {
  if (GetFaceSurfaceClass(next) == static_cast<int>(MILSurfaceType::sphere)) return seen.Contains(next);
  return std::any_of(seen.begin(), seen.end(), [&](const MOD_FACE& face) { return face.geometry_is_same(next); });
}

/// The edges, at most two, at which the surface goes over into others of the feature. Flat faces only end
/// at curved ones. Rims count before openings.
std::vector<FREDGE> EdgesToNeighbours(const Faces& pieces, const Faces& feature) {
  MODENT_LIST rims, openings;
  for (const MOD_FACE piece : pieces) piece.all_coedges(&rims, &openings);
  const bool isPlane = IsPlane(pieces[0]);
  std::vector<FREDGE> edges;
  for (const MODENT_LIST* coedges : {&rims, &openings}) {
    Faces seen = pieces;
    for (const MOD_COEDGE coedge : *coedges) {
      const MOD_FACE next = coedge.owner_face_partner();
      if (edges.size() == 2 || !feature.Contains(next) || IsPieceOf(seen, next) || (isPlane && IsPlane(next))) continue;
      edges.push_back(coedge.edge());
      seen.AddUniqueList(PiecesOf(next));
    }
  }
  return edges;
}

std::size_t FindEdges(const MOD_FACE& face, const Faces& feature, MOD_EDGE& edge1, MOD_EDGE& edge2) {
  const std::vector<FREDGE> edges = EdgesToNeighbours(PiecesOf(face), feature);
  if (!edges.empty()) edge1 = edges[0];
  if (edges.size() > 1) edge2 = edges[1];
  return edges.size();
}

/// Whether anything borders the surface there. One that bulges may reach farther along the axis than its border: then
/// the end isn't known.
bool IsAtBorder(const FRPosition& end, const MOD_FACE& face, const RevolveAxis& axis) {
  if (axis.Holds(end)) return true;
  const FRRegion region(PiecesOf(face));
  const AFREntList<FRCOEDGE> border = BoundaryCoedges(region.GetOuterLoops());
  return std::any_of(border.begin(), border.end(), [&](const MOD_COEDGE& coedge) {
    const FRPosition there = coedge.mid_pos();
    return std::abs(axis.Station(there) - axis.Station(end)) < FR_RESABS &&
           std::abs(axis.Radius(there) - axis.Radius(end)) < FR_RESABS;
  });
}

struct RoundLimits {
  MOD_EDGE &edge1, &edge2;
  FRPosition &end1, &end2;
};

/// With one edge the second end is the one away from it.
int FindRoundLimits(const MOD_FACE& face, const Faces& feature, const RevolveAxis& axis, const FRUnitVector& out,
                    bool mayBulge, const RoundLimits& limits) {
  const std::size_t edges = FindEdges(face, feature, limits.edge1, limits.edge2);
  if (edges == 2) return 1;
  AxialExtents e;
  if (!InterAFRUtils::GetAxialExtentsOfSplitHoleFaces(face, axis.direction, e.end1, e.end2, e.radius1, e.radius2))
    return 0;
  limits.end1 = e.end1 + out * e.radius1;
  limits.end2 = e.end2 + out * e.radius2;
  if (edges == 1) {
    const double at = axis.Station(limits.edge1.mid_pos());
    if (std::abs(axis.Station(e.end1) - at) >= std::abs(axis.Station(e.end2) - at)) std::swap(limits.end1, limits.end2);
  }
  return !mayBulge || (IsAtBorder(limits.end2, face, axis) && (edges == 1 || IsAtBorder(limits.end1, face, axis)));
}

bool IsA(MILSurfaceType kind, const MOD_FACE& face) {
  return GetFaceSurfaceClass(face) == static_cast<int>(kind);
}
RevolveAxis OwnAxis(const MOD_FACE& face) {
  RevolveAxis axis;
  GetFaceRevolveAxis(face, axis.direction, &axis.point);
  return axis;
}

}  // namespace

int AFRRevFeature::CreatePlanarFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1,
                                        FRPosition& end2, const Faces& feature, const FRPosition& onAxis) const {
  if (!IsPlane(face)) return 0;
  end1 = end2 = onAxis.project_on_plane(face.get_point_on_face(), face.planar_normal());
  FindEdges(face, feature, edge1, edge2);
  return 1;
}

int AFRRevFeature::CreateConicalFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1,
                                         FRPosition& end2, const Faces& feature, const FRPosition&,
                                         const FRUnitVector& out) const {
  return IsA(MILSurfaceType::cone, face) &&
         FindRoundLimits(face, feature, OwnAxis(face), out, false, {edge1, edge2, end1, end2});
}

int AFRRevFeature::CreateSphericalFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1,
                                           FRPosition& end2, const Faces& feature, const FRPosition& onAxis,
                                           const FRUnitVector& out, const FRUnitVector& axis) const {
  return IsA(MILSurfaceType::sphere, face) &&
         FindRoundLimits(face, feature, {onAxis, axis}, out, false, {edge1, edge2, end1, end2});
}

int AFRRevFeature::CreateToroidalFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1,
                                          FRPosition& end2, const Faces& feature, const FRPosition&,
                                          const FRUnitVector& out) const {
  return IsA(MILSurfaceType::torus, face) &&
         FindRoundLimits(face, feature, OwnAxis(face), out, true, {edge1, edge2, end1, end2});
}

int AFRRevFeature::CreateRevolveFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1,
                                         FRPosition& end2, const Faces& feature, const FRPosition&,
                                         const FRUnitVector& out) const {
  return IsA(MILSurfaceType::revolution, face) &&
         FindRoundLimits(face, feature, OwnAxis(face), out, true, {edge1, edge2, end1, end2});
}

int AFRRevFeature::CreateFaceInfoList(AFR_Lin_List& infos, const Faces& faces, const FRPosition& onAxis,
                                      const FRUnitVector& out, const FRUnitVector& axis) const {
  Faces done;
  for (const MOD_FACE face : faces) {
    if (done.Contains(face)) continue;
    MOD_EDGE edge1, edge2;
    FRPosition end1, end2;
    if (!CreatePlanarFaceInfo(face, edge1, edge2, end1, end2, faces, onAxis) &&
        !CreateConicalFaceInfo(face, edge1, edge2, end1, end2, faces, onAxis, out) &&
        !CreateSphericalFaceInfo(face, edge1, edge2, end1, end2, faces, onAxis, out, axis) &&
        !CreateToroidalFaceInfo(face, edge1, edge2, end1, end2, faces, onAxis, out) &&
        !CreateRevolveFaceInfo(face, edge1, edge2, end1, end2, faces, onAxis, out)) {
      FRParamUtils().DeleteFaceInfoList(infos);
      infos.clear();
      return 0;
    }
    infos.push(edge1.isNULL()   ? new FRFaceWithLimits(face, end1, end2)
               : edge2.isNULL() ? new FRFaceWithLimits(face, edge1, end2)
                                : new FRFaceWithLimits(face, edge1, edge2));
    done.AddUniqueList(PiecesOf(face));
  }
  return 1;
}
