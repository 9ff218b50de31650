#include "chamfer_pieces.h"

#include <algorithm>

#include "../faces.h"
#include "../faces_by_surface.h"

namespace {

/// The face bevels an edge in line with that of the chamfer.
bool GoesOnAs(const MOD_FACE& face, const CflFeature& chamfer) {
  const std::vector<MOD_COEDGE> border = OuterEdges(face);
  const auto leansOn = [&](const AFREntList<FRFACE>& support) {
    return support.Count() > 0 && AnyOf(border, [&](const MOD_COEDGE& edge) {
             return IsSharpEdge(edge) && edge.owner_face_partner().geometry_is_same(support[0]);
           });
  };
  const CflFeatureData& place = *chamfer.GetFeatureData();
  return leansOn(place.GetSpringFaces1()) && leansOn(place.GetSpringFaces2());
}

}  // namespace

std::vector<std::pair<FRFACE, const CflFeature*>> OtherPieces(const MOD_BODY& body,
                                                              const AFRList<CflFeature*>& features,
                                                              const Blends& known) {
  const FacesBySurface others(body, known);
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
