#include <cmath>

#include "interactive/extrusion/heights.h"
#include "topology/coedges.h"

namespace {

double HighestWall(const MOD_FACE& start, const std::vector<MOD_FACE>& walls, VOLUME_TYPE type) {
  double height = 0;
  for (const MOD_FACE& wall : walls)
    height = std::max(height, GetSideFaceHeight(start, wall, type, type, HeightOf::farEnd).value_or(0));
  return height;
}

/// Whether one of the face's neighbours lies on the surface of the other face.
bool ReachesSurfaceOf(const MOD_FACE& wall, const MOD_FACE& end) {
  const MODENT_LIST around = FacesAround(wall);
  return std::any_of(around.begin(), around.end(), [&](const MOD_FACE& face) { return end.geometry_is_same(face); });
}

}  // namespace

FROutcome ExtrudeFeatureFromEndFaces(ExtrusionWork& work, const MOD_FACE& start, const MOD_FACE& end) {
  if (!start.is_planar()) return FRMsg::IFR_ERROR_wrong_inputs;
  VOLUME_TYPE side = work.type;
  ExtrusionProfile profile{start, CoedgesOf(start.external_loop())};
  const std::vector<MOD_FACE> walls = GetSideFaces(profile.coedges, side, false);
  if (walls.empty()) return FRMsg::IFR_ERROR_wrong_inputs;
  double height = HighestWall(start, walls, work.type);
  const std::optional<double> draft = ComputeDraftAngle(SharedCoedges(start, walls), work.type);
  if (!draft) return FRMsg::IFR_ERROR_draft_angle_check_failed;

  MODENT_LIST outer, openings;
  start.all_loops(outer, openings);
  for (const MOD_LOOP opening : openings) {
    const std::vector<MOD_COEDGE> coedges = CoedgesOf(opening);
    const std::vector<MOD_FACE> ownWalls = GetSideFaces(coedges, side, false);
    if (ownWalls.empty()) return FRMsg::IFR_ERROR_wrong_inputs;
    height = std::max(height, HighestWall(start, {ownWalls.front()}, work.type));
    if (!ReachesSurfaceOf(ownWalls.front(), end)) return FRMsg::IFR_ERROR_geometry_check_failed;
    const std::optional<double> ownDraft = ComputeDraftAngle(coedges, work.type);
    if (!ownDraft || std::abs(*ownDraft - *draft) >= FR_RESABS) return FRMsg::IFR_ERROR_draft_angle_check_failed;
    profile.coedges.insert(profile.coedges.end(), coedges.begin(), coedges.end());
  }

  height = std::min(height, GetHeightToFace(BaseOf(profile, *draft), end, work.type == FEA_PROTRUSION));
  const FRVector up = start.planar_normal() * height;
  const FRVector sweep = work.type == FEA_PROTRUSION ? -up : up;
  if (!LeadsTowards(sweep, start, end)) return FRMsg::IFR_ERROR_wrong_inputs;
  return SweepProfileSheet(work, profile, sweep, *draft, start.make_sheet());
}
