/*
 * Turns a completed rib candidate into an FRRibFeature with its thickness, draft angle and middle.
 * MakeRibFeature first asks the side surfaces for their distance and, when they can't tell,
 * measures between edges near the shell faces. The thickness must be settled before the middle is
 * sought, because the middle of conical sides is one side's surface offset by half of it. An empty
 * optional has two meanings on the way: no distance leads to the fallback, no middle drops the
 * rib.
 */
#include <cmath>
#include <optional>

#include "fr/topology.h"
#include "ribs/rib_recognizer.h"
#include "topology/sheets.h"

namespace {

/// What lies halfway between the sides.
struct RibMiddle {
  // In radians. For planes it is half the angle between the sides, for cones the half angle of the
  // surface.
  double draft = 0.0;
  FRPosition point;
  FRUnitVector normal;
  MOD_BODY sheet;
};

/// The plane that halves the angle between the sides. It passes through the middle of the line
/// that runs at a right angle to it from a point of one side to the other.
std::optional<RibMiddle> MiddleOfPlanes(const MOD_FACE& side, const MOD_FACE& other) {
  // The other normal is turned round, so for parallel sides that face apart both vectors are equal
  // and the draft is 0. Sides that lean by 2 degrees each put them 4 degrees apart, which gives a
  // draft of 2.
  const FRUnitVector out = side.planar_normal(), in = -other.planar_normal();
  const double cosine = out % in;
  RibMiddle middle;
  middle.draft = std::atan2((out * in).len(), std::abs(cosine)) / 2;
  if (cosine < -FR_RESABS) middle.draft = -middle.draft;
  middle.normal = normalise(out + in);
  const FRPosition onSide = side.get_point_on_face(), onOther = other.get_point_on_face();
  const double along = middle.normal % in;
  // The line along the middle's normal would never reach the other side, and the division below
  // needs a value other than zero.
  if (along == 0) return std::nullopt;
  // For parallel sides at x = 10 and x = 4 with normals facing apart, along is 1 and the step is
  // (10 - 4) / 2 = 3, so the point lies at x = 7.
  middle.point = onSide - middle.normal * (((onSide - onOther) % in) / (2 * along));
  middle.sheet = SheetInPlane(middle.point, middle.normal);
  return middle;
}

std::optional<RibMiddle> MiddleOfCones(const MOD_FACE& side, const MOD_FACE& other, double thickness) {
  FRPosition root;
  FRUnitVector axis;
  double radius = 0, halfAngle = 0, otherHalfAngle = 0;
  side.geometry().get_cyl_params(root, radius, halfAngle, axis);
  other.geometry().get_cyl_params(root, radius, otherHalfAngle, axis);
  // Only the half angles are used from the two calls; the second one overwrites root, radius and
  // axis. Sides of unequal slope have no middle that is an offset of one of them.
  if (std::abs(halfAngle - otherHalfAngle) >= FR_KERN_RESNOR) return std::nullopt;
  MOD_SURFACE offset;
  // Half the thickness, signed by the sense of the face: a thickness of 4 gives -2 or 2.
  const double inwards = side.sense() ? -thickness / 2 : thickness / 2;
  if (!mil_modeler->CreateOffsetSurface(side.body(), side.geometry(), inwards, offset)) return std::nullopt;
  RibMiddle middle;
  middle.draft = halfAngle;
  middle.sheet = WholeSheet(offset);
  if (middle.sheet.isNULL()) return std::nullopt;
  return middle;
}

std::optional<RibMiddle> MiddleBetween(const MOD_FACE& side, const MOD_FACE& other, double thickness) {
  switch (FRFaceUtil::GetSimplifiedSurfaceType(side)) {
    case mil_surf_type::plane:
      return MiddleOfPlanes(side, other);
    case mil_surf_type::cone:
      return MiddleOfCones(side, other, thickness);
    default:
      // Other surfaces still make a rib, with zero draft and no middle sheet. An empty optional
      // here would reject it.
      return RibMiddle();
  }
}

std::optional<double> BetweenPlanes(const MOD_FACE& side, const MOD_FACE& other, const AFREntList<FRFACE>& shell) {
  const FRPosition onSide = side.get_point_on_face(), onOther = other.get_point_on_face();
  const FRUnitVector out = side.planar_normal(), otherOut = other.planar_normal();
  if (parallel(out, otherOut)) return std::abs((onSide - onOther) % out);
  for (const MOD_FACE top : shell) {
    // A top face serves only if both sides would cut it in parallel lines; otherwise the width
    // would change along the rib.
    if (!top.is_planar() || !parallel(top.planar_normal() * out, top.planar_normal() * otherOut)) continue;
    const FRPosition p = top.get_point_on_face();
    const FRUnitVector across = normalise(out - top.planar_normal() * (out % top.planar_normal()));
    // Each quotient tells how far from p, along across, a side's plane cuts the top's plane. Cuts
    // at 3 and -1 give a width of 4.
    return std::abs(((onSide - p) % out) / (across % out) - ((onOther - p) % otherOut) / (across % otherOut));
  }
  return std::nullopt;
}

std::optional<double> BetweenCylinders(const MOD_FACE& side, const MOD_FACE& other) {
  FRPosition root, otherRoot;
  FRUnitVector axis, otherAxis;
  double radius = 0, halfAngle = 0, otherRadius = 0, otherHalfAngle = 0;
  if (!side.geometry().get_cyl_params(root, radius, halfAngle, axis) ||
      !other.geometry().get_cyl_params(otherRoot, otherRadius, otherHalfAngle, otherAxis) || halfAngle != 0 ||
      otherHalfAngle != 0 || !parallel(axis, otherAxis) || !root.is_on_line(axis, otherRoot, FR_KERN_RESABS))
    return std::nullopt;
  // Reached only for true cylinders on a common axis, so radii of 12 and 9.5 leave 2.5 between the
  // sides.
  return std::abs(radius - otherRadius);
}

/// What the surfaces of the sides tell, drafted planes on the flat top. Their edges may lie farther apart, where a
/// blend moved one of them down, or nearer together.
std::optional<double> DistanceBetween(const MOD_FACE& side, const MOD_FACE& other, const AFREntList<FRFACE>& shell) {
  return side.is_planar() && other.is_planar() ? BetweenPlanes(side, other, shell) : BetweenCylinders(side, other);
}

}  // namespace

std::unique_ptr<FRRibFeature> RibRecognizer::MakeRibFeature(const RibInfo& info) const {
  auto rib = std::make_unique<FRRibFeature>(&info);
  const MOD_FACE side = info.endFaces[0][0], other = info.endFaces[1][0];
  // The distance between the candidate's edges stays in force if neither way of measuring below
  // succeeds.
  double thickness = info.thickness;
  if (const std::optional<double> told = DistanceBetween(side, other, info.shellFaces))
    thickness = *told;
  else
    ComputeRibThickness(*rib, thickness);
  // A rounded top is narrower than the rib under it.
  if (thickness > m_controls.GetMaxAllowedRibThickness() + FR_RESABS) return nullptr;
  const std::optional<RibMiddle> middle = MiddleBetween(side, other, thickness);
  if (!middle) return nullptr;
  auto* param = new FRRibParam;
  rib->SetRibParam(param);
  param->SetRibThickness(thickness);
  param->SetRibDraftAngle(middle->draft);
  param->SetRibMidPlane(middle->sheet);
  double point[3], normal[3];
  middle->point.get(point);
  middle->normal.get(normal);
  // The plane is stored beside the sheet because BuildRibProfile cuts with the plane first and
  // turns to the sheet when that gives no section. For conical sides point and normal keep their
  // default values.
  param->SetRibMidPlane(point, normal);
  rib->SetUnEqualDraft(info.isAsymmetric);
  return rib;
}

/// The distance between the sides where they meet a shell face, or the fillets towards it. False, with the
/// thickness untouched, when no such edges run abreast.
bool RibRecognizer::ComputeRibThickness(const FRRibFeature& rib, double& thickness) const {
  const auto onSide = [&](const MOD_COEDGE& coedge) {
    return FRCoedgeUtil::GetPartnerIgnoringFillets(coedge, m_controls.GetAllowFillets(), 1);
  };
  for (const MOD_FACE shell : rib.GetRibShellFaces()) {
    MODENT_LIST along[2];
    for (const MOD_COEDGE& coedge : OuterCoedges(shell)) {
      const MOD_FACE beyond = onSide(coedge).owner_face();
      if (rib.GetRibEndFaces1().Contains(beyond))
        along[0].add(coedge);
      else if (rib.GetRibEndFaces2().Contains(beyond))
        along[1].add(coedge);
    }
    // The shell face doesn't touch the second side, so there is nothing to measure across it.
    if (along[1].num_ents() == 0) continue;
    for (int i = 0; i < along[0].num_ents(); ++i) {
      const MOD_COEDGE coedge(along[0][i]);
      MODENT_LIST facing;
      FRCoedgeUtil::GetOppositeFacingCoedges(coedge, &facing, 1);
      const MOD_COEDGE other = FRCoedgeUtil::GetClosestCoedgeIn3D(coedge, facing);
      double distance = 0;
      // The closest facing coedge must belong to the other side. The distance is then taken
      // between the edges that onSide yields, so the width of skipped fillets counts towards the
      // thickness. The first pair that fits decides.
      if (!along[1].find(other) ||
          !FRCurveUtil::AreCurvesOffset(onSide(coedge).edge(), onSide(other).edge(), distance, 0.01))
        continue;
      thickness = distance;
      return true;
    }
  }
  return false;
}
