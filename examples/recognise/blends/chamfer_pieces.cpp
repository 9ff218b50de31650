#include "chamfer_pieces.h"

#include <algorithm>
#include <cmath>

#include "../rooms.h"

namespace {

/// How far a plane, or the axis of a cone, lies from a point that is on neither of any drawing.
double PlaceOf(const MOD_FACE& face) {
  MILSurfaceType kind = MILSurfaceType::general;
  int simplified = 0;
  FRPosition point;
  FRUnitVector direction;
  double radius = 0, angle = 0;
  face.GetSimplifiedSurfParams(kind, simplified, point, direction, radius, angle);
  const FRVector from = point - FRPosition(6.1, 5.7, 5.5);
  return kind == MILSurfaceType::plane ? std::abs(from % direction) : (from * direction).len();
}

/// The face bevels an edge in line with that of the chamfer.
bool GoesOnAs(const MOD_FACE& face, const CflFeature& chamfer) {
  const std::vector<MOD_COEDGE> border = OuterEdges(face);
  const auto leansOn = [&](const AFREntList<FRFACE>& support) {
    return support.Count() > 0 && std::any_of(border.begin(), border.end(), [&](const MOD_COEDGE& edge) {
             return edge.edge_mid_convexity() == mil_ed_convexity::convex &&
                    edge.owner_face_partner().geometry_is_same(support[0]);
           });
  };
  const CflFeatureData& place = *chamfer.GetFeatureData();
  return leansOn(place.GetSpringFaces1()) && leansOn(place.GetSpringFaces2());
}

}  // namespace

Pieces::Pieces(const MOD_BODY& body, const Blends& known) {
  MODENT_LIST all;
  body.all_faces(all);
  for (const MOD_FACE face : all)
    if (!known.Contain(face)) m_bySurface.emplace(PlaceOf(face), face);
}

AFREntList<FRFACE> Pieces::Beside(const MOD_FACE& face) const {
  const double place = PlaceOf(face);
  const auto end = m_bySurface.upper_bound(place + FR_RESABS);
  AFREntList<FRFACE> pieces;
  for (auto other = m_bySurface.lower_bound(place - FR_RESABS); other != end; ++other)
    if (other->second.geometry_is_same(face)) pieces.Append(other->second);
  return pieces;
}

AFREntList<FRFACE> Pieces::On(const MOD_FACE& whole) const {
  AFREntList<FRFACE> pieces;
  for (const MOD_FACE face : Beside(whole))
    if (whole.isOnFace(face.get_point_on_face())) pieces.Append(face);
  return pieces;
}

std::vector<std::pair<FRFACE, const CflFeature*>> OtherPieces(const MOD_BODY& body,
                                                              const AFRList<CflFeature*>& features,
                                                              const Blends& known) {
  const Pieces others(body, known);
  std::vector<std::pair<FRFACE, const CflFeature*>> pieces;
  AFREntList<FRFACE> taken;
  for (const CflFeature* feature : features) {
    const MOD_FACE face = feature->GetFeatureData()->GetFace();
    if (feature->GetType() != CflFeatureType::Chamfer || feature->GetTopolType() != CflTopolType::Edge) continue;
    if (!face.is_planar() || feature->GetGeom()->GetAngleType() != CflAngleType::Convex) continue;
    for (const FRFACE& piece : others.Beside(face)) {
      if (taken.Contains(piece) || !GoesOnAs(piece, *feature)) continue;
      taken.Append(piece);
      pieces.emplace_back(piece, feature);
    }
  }
  return pieces;
}
