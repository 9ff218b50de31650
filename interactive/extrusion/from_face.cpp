#include <cmath>

#include "fr/interactive/suppressor.h"
#include "fr/topology.h"
#include "interactive/extrusion/heights.h"
#include "topology/coedges.h"

namespace {

/// The one face beyond these walls; null when there are several.
MOD_FACE FaceBeyond(const std::vector<MOD_FACE>& walls, const MOD_FACE& start) {
  MODENT_LIST faces, beyond;
  for (const MOD_FACE& wall : walls) faces.add(wall);
  FRFaceUtil::GetNeighbourFaces(faces, beyond);
  beyond.remove(start);
  return beyond.num_ents() == 1 ? MOD_FACE(beyond[0]) : MOD_FACE();
}

/// The whole face is the outline. Islands may end elsewhere than the walls around them: then the
/// shortest counts, else the longest.
FROutcome ExtrudeFromFlatFace(ExtrusionWork& work, const MOD_FACE& face) {
  VOLUME_TYPE side = work.type;
  ExtrusionProfile profile{face, CoedgesOf(face.external_loop())};
  const std::optional<ProfileHeight> outer = ComputeHeightFromProfile(profile, work.type, side, false);
  if (!outer) return FRMsg::IFR_ERROR_height_check_failed;
  const std::optional<double> draft = ComputeDraftAngle(SharedCoedges(face, outer->sideFaces), work.type);
  if (!draft) return FRMsg::IFR_ERROR_draft_angle_check_failed;

  const MOD_FACE beyond = FaceBeyond(outer->sideFaces, face);
  double shortest = outer->height, longest = outer->height;
  bool endTogether = true;
  MODENT_LIST outerLoops, openings;
  face.all_loops(outerLoops, openings);
  for (const MOD_LOOP opening : openings) {
    const ExtrusionProfile island{face, CoedgesOf(opening)};
    profile.coedges.insert(profile.coedges.end(), island.coedges.begin(), island.coedges.end());
    const std::optional<double> ownDraft = ComputeDraftAngle(island.coedges, work.type);
    if (!ownDraft || std::abs(*ownDraft - *draft) >= FR_RESABS) return FRMsg::IFR_ERROR_draft_angle_check_failed;
    const std::optional<ProfileHeight> own = ComputeHeightFromProfile(island, work.type, side, false);
    if (!own) continue;
    const MOD_FACE ownBeyond = FaceBeyond(own->sideFaces, face);
    endTogether &= !beyond.isNULL() && !ownBeyond.isNULL() && beyond.geometry_is_same(ownBeyond);
    shortest = std::min(shortest, own->height);
    longest = std::max(longest, own->height);
  }
  const FRVector up = face.planar_normal() * (endTogether ? longest : shortest);
  return SweepProfileSheet(work, profile, work.type == FEA_PROTRUSION ? -up : up, *draft, face.make_sheet());
}

/// A wall tells the feature by one of its convex edges, or by two flat faces at its ends. A flat wall has
/// convex edges at its sides as well: only one at an opening counts.
FROutcome ExtrudeFromWall(ExtrusionWork& work, const MOD_FACE& wall) {
  FROutcome outcome = FRMsg::IFR_ERROR_wrong_inputs;
  const std::vector<MOD_COEDGE> coedges = CoedgesOf(wall);
  const auto rim = std::find_if(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
    return coedge.edge_mid_convexity() == mil_ed_convexity::convex &&
           (!wall.is_planar() || !coedge.partner().loop().external());
  });
  if (rim != coedges.end()) {
    AFREntList<FREDGE> edge;
    edge.Append(MOD_COEDGE(*rim).edge());
    outcome = ExtrudeFeatureFromEdges(work, edge);
  }
  MODENT_LIST tried;
  MOD_FACE first, second;
  while (!outcome.ok() && FindOppositeEndFaces(wall, tried, first, second)) {
    outcome = ExtrudeFeatureFromEndFaces(work, first, second);
    tried.add(first);
    tried.add(second);
  }
  return outcome;
}

/// Whether the outline tells all of the feature: it has these faces, and each side and end of its solid lies on one
/// that is known.
bool IsPlain(const ExtrusionWork& work, const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> own = work.feature.GetCreatedShellFaces();
  own.AddUniqueList(work.feature.GetCreatedEndFaces());
  if (own.Count() != faces.Count() || !own.ContainsAll(faces)) return false;
  double sweep[3];
  work.feature.GetSweepDir(sweep);
  int needsCheck = 1;
  IfrSuppressor().AnalyzeFeature(work.feature, work.type, FRUnitVector(sweep), needsCheck);
  return !needsCheck;
}

/// A side of the feature, with another one opposite to it. From side to side nothing is deep.
bool IsSide(const MOD_FACE& face, const AFREntList<FRFACE>& wallsAndEnds, VOLUME_TYPE type) {
  const FRUnitVector inwards = type == FEA_PROTRUSION ? -face.planar_normal() : face.planar_normal();
  return std::any_of(wallsAndEnds.begin(), wallsAndEnds.end(), [&](const MOD_FACE& other) {
    return parallel(face.planar_normal(), other.planar_normal()) == -1 &&
           (other.get_point_on_face() - face.get_point_on_face()) % inwards > FR_RESABS;
  });
}

/// Inside the part, without a mouth: any face that is picked may be its floor.
bool IsVoid(const AFREntList<FRFACE>& faces) {
  return faces.Count() > 0 && FRRegion(faces).GetOuterLoops().Count() == 0;
}

}  // namespace

/// An outline with one height tells all of a plain feature: its direction, draft and profile. Where other features cut
/// into it, where it leans at its sides and not at its open ends, or where a side was picked, its faces have the last
/// word. A flat face that can't be an end may still be a wall between two.
FROutcome ExtrudeFeatureFromFace(ExtrusionWork& work, const MOD_FACE& picked) {
  if (picked.num_edges() == 0) return FRMsg::IFR_ERROR_wrong_inputs;  // such as a datum plane
  const bool isFlat = picked.is_planar();
  const FROutcome outcome = isFlat ? ExtrudeFromFlatFace(work, picked) : ExtrudeFromWall(work, picked);
  const GrownFeature grown = GrowFeature(picked, work.type);
  const bool isTold = outcome.ok() && (IsVoid(grown.all) || !IsSide(picked, grown.wallsAndEnds, work.type));
  if (isTold && IsPlain(work, grown.all)) return ExtrudeWithCompanions(work, grown) ? FROutcome() : outcome;
  if (ExtrudeFeatureFromGrownFaces(work, grown) || ExtrudeCutFromFloor(work, grown)) return {};
  if (ExtrudeFlushBoss(work, picked)) return {};
  return !outcome.ok() && isFlat && ExtrudeFromWall(work, picked).ok() ? FROutcome() : outcome;
}
