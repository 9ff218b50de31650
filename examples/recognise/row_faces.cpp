#include <algorithm>

#include "print.h"
#include "round_rows.h"

namespace {

MODENT_LIST BorderOf(const MOD_FACE& face) {
  MODENT_LIST border;
  face.all_coedges(&border, nullptr);
  return border;
}

/// Whether the face stays within the widest cylinder of the row.
bool LiesInside(const MOD_FACE& face, const Chains& row) {
  const double width = WidthOf(row);
  const FRUnitVector axis = normalise(AxisOf(row));
  const MODENT_LIST border = BorderOf(face);
  const auto isInside = [&](const FRPosition& point) {
    return ((point - MouthOf(*row[0])) * axis).len() < width / 2 + FR_KERN_RESABS;
  };
  return std::all_of(border.begin(), border.end(), [&](const MOD_COEDGE& coedge) {
    return isInside(coedge.start_pos()) && isInside(coedge.mid_pos());
  });
}

/// No circle on its border is wider than the pin. Two halves of it may meet in any edge, and so may the pin and what it
/// stands on.
bool IsAsThin(const MOD_FACE& face, double diameter) {
  const MODENT_LIST border = BorderOf(face);
  return std::all_of(border.begin(), border.end(), [&](const MOD_COEDGE& coedge) {
    FRPosition centre;
    FRUnitVector axis;
    double radius = 0;
    return coedge.edge_mid_convexity() == mil_ed_convexity::concave ||
           face.geometry_is_same(coedge.owner_face_partner()) ||
           (coedge.edge().getAnalyticCircleParams(centre, axis, radius) && 2 * radius < diameter + FR_KERN_RESABS);
  });
}

/// A wire goes on behind its bends, up to its tip.
AFREntList<FRFACE> WithBends(AFREntList<FRFACE> pin, double diameter) {
  for (int i = 0; i < pin.Count(); ++i)
    for (const MOD_COEDGE coedge : BorderOf(pin[i])) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      const bool goesOn = coedge.edge_mid_convexity() != mil_ed_convexity::concave && SideOfAxis(beyond) >= 0;
      if (goesOn && !pin.Contains(beyond) && IsAsThin(beyond, diameter)) pin.Append(beyond);
    }
  return pin;
}

}  // namespace

bool ArePieces(const Chains& row) {
  const FRPosition mouth = MouthOf(*row[0]), end = EndOf(*row[0]);
  return row.size() > 1 && std::all_of(row.begin(), row.end(), [&](const FRHoleChain* chain) {
           return POSEQ(MouthOf(*chain), mouth, FR_KERN_RESABS) && POSEQ(EndOf(*chain), end, FR_KERN_RESABS);
         });
}

AFREntList<FRFACE> FacesOf(const Chains& row) {
  AFREntList<FRFACE> all, faces;
  for (const FRHoleChain* chain : row) chain->GetFeatureFaces(all, 0);
  for (const FRFACE& face : all)
    if (row[0]->GetVolumeType() == FRHoleVolumeType::Depression || LiesInside(face, row)) faces.Append(face);
  const bool isInPieces = row.size() > 1 && !ArePieces(row);
  for (int i = 0; isInPieces && i < faces.Count(); ++i) {
    MODENT_LIST around;
    MOD_FACE(faces[i]).get_adjacent_faces(around);
    for (const MOD_FACE face : around)
      if (LiesInside(face, row)) faces.AddUnique(face);
  }
  return row[0]->GetVolumeType() == FRHoleVolumeType::Protrusion ? WithBends(faces, WidthOf(row)) : faces;
}
