/*
 * Builds the solid of a measured feature and checks the finished record. SweepOutline looks up the
 * draft of the wall behind each outline edge and sweeps the sheet in one go if all share a draft;
 * otherwise it sweeps upright and tapers the leaning sides singly. IsMeasuredRight needs the
 * solid, the bottom sheet, the depth and both positions filled in beforehand.
 */
#include "parameterisers/feature_solid.h"

#include <cmath>

#include "fr/parameterisers/param_utils.h"
#include "fr/profiles.h"
#include "parameterisers/extrude_faces.h"
#include "parameterisers/material.h"

namespace {

/// A side of the solid and how far it leans outwards.
struct Side {
  FRPosition onSide;
  double draft;
};

double DraftOf(const FRFACE& wall, const FRPocketTaperInfo& drafts) {
  for (const FRFaceTaperInfo* draft : drafts.GetFaceTaperInfoList())
    if (draft->GetFace() == wall) return draft->GetAngle();
  return 0;
}

/// Those that aren't upright, each with a point on it just above the outline's edge.
std::vector<Side> LeaningSides(const Outline& outline, const FRVector& sweep, const FRPocketTaperInfo& drafts) {
  std::vector<Side> sides;
  for (const auto& [edge, wall] : outline.wallOfEdge) {
    const double draft = wall.isNULL() ? 0 : DraftOf(wall, drafts);
    // The point lies half the sweep above the middle of the edge, 5 up for a sweep of 10. Taper
    // finds the side of the upright solid by it.
    if (std::abs(draft) >= FR_KERN_RESNOR) sides.push_back({MOD_EDGE(edge).mid_pos() + sweep / 2, draft});
  }
  return sides;
}

bool HaveOneDraft(const std::vector<Side>& sides, int count) {
  // Upright walls aren't among the sides: with three leaning walls of four the counts differ, and
  // a single sweep won't do.
  return !sides.empty() && static_cast<int>(sides.size()) == count &&
         std::all_of(sides.begin(), sides.end(),
                     [&](const Side& side) { return std::abs(side.draft - sides[0].draft) < FR_KERN_RESNOR; });
}

/// One after the other, as the body changes in between.
bool Taper(MOD_BODY& solid, std::vector<Side> sides, const FRPosition& onBase, const FRUnitVector& along) {
  MODENT_LIST faces, leaning;
  // Sides are matched to their points before the first taper, as the points were computed for
  // upright sides.
  solid.all_faces(faces);
  std::vector<double> drafts;
  for (const Side& side : sides)
    for (const MOD_FACE face : faces)
      if (face.isOnFace(side.onSide) && !leaning.find(face)) {
        leaning.push(face);
        drafts.push_back(side.draft);
      }
  for (int i = 0; i < leaning.num_ents(); ++i) {
    MODENT_LIST one;
    one.push(leaning[i]);
    if (!solid.taper_faces(one, onBase, along, drafts[i])) return false;
  }
  return true;
}

}  // namespace

MOD_BODY SweepOutline(const Outline& outline, const FRVector& sweep, const TXPExtrudeFeature& feature) {
  const FRUnitVector along = normalise(sweep);
  const FRUtilPocketFeature pocket = AsPocket(feature);
  FRPocketTaperInfo drafts;
  FRPocketParameterizer().GetPocketTaperInfo(&pocket, feature.ExtrudeType == TXP_BOSS ? -along : along, &drafts);
  const std::vector<Side> sides = LeaningSides(outline, sweep, drafts);

  MOD_BODY solid;
  if (HaveOneDraft(sides, outline.wallOfEdge.Count()) && outline.sheet.Sweep(sweep, sides[0].draft, solid))
    return solid;
  if (!outline.sheet.Sweep(sweep, 0, solid)) return {};
  // With no leaning sides, Taper succeeds at once and the upright solid is the result. If it fails
  // midway, some sides may be tapered already, so the solid is discarded.
  if (Taper(solid, sides, outline.sheet.face().get_point_on_face(), along)) return solid;
  solid.delete_body();
  return {};
}

bool IsMeasuredRight(const TXPExtrudeFeature& feature) {
  if (feature.FeatureSolid.isNULL() || std::abs(feature.Depth) < FR_KERN_RESABS) return false;
  // The axis has to point from top to bottom. With the top at 0 along it, the bottom at 10 and a
  // depth of 10, the middle is at 5 and passes; a depth of -10 puts it at 15 and fails.
  const FRPosition middle = feature.BottomProfileSheet.face().get_point_on_face() - feature.Axis * (feature.Depth / 2);
  const bool isBetween =
      (feature.TopPosition - middle) % feature.Axis < 0 && (feature.BottomPosition - middle) % feature.Axis > 0;
  return isBetween &&
         TXPParamUtils().ValidateFeature(feature.FeatureSolid, feature.FeatureFaces, feature.ExtrudeType != TXP_BOSS) &&
         LiesOnItsSideOfTheSkin(feature);
}
