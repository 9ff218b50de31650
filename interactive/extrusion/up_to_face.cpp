#include "interactive/extrusion/heights.h"

FROutcome ExtrudeFeatureFromEdgesUptoFace(ExtrusionWork& work, const AFREntList<FREDGE>& picked,
                                          const MOD_FACE& limit) {
  MODENT_LIST edges;
  const bool isChain = OrderProfileEdges(picked, edges);
  const MOD_FACE face = FindProfileFace(edges);
  if (face.isNULL()) return FRMsg::IFR_ERROR_wrong_inputs;
  if (!isChain) return ExtrudeFeatureFromEndFaces(work, face, limit);

  const ExtrusionProfile profile{face, GetCoedgesOnFace(edges, face)};
  VOLUME_TYPE side = work.type;
  const std::vector<MOD_FACE> walls = GetSideFaces(profile.coedges, side, true);
  if (walls.empty() || !CheckProfileChord(profile, work.type, side)) return FRMsg::IFR_ERROR_wrong_inputs;
  const std::optional<double> draft = ComputeDraftAngle(SharedCoedges(face, walls), work.type);
  if (!draft) return FRMsg::IFR_ERROR_draft_angle_check_failed;

  double height = GetHeightToFace(BaseOf(profile, *draft), limit, side == FEA_PROTRUSION);
  double highestWall = 0;
  for (const MOD_FACE& wall : walls) {
    highestWall = std::max(highestWall, GetSideFaceHeight(face, wall, work.type, side, HeightOf::farEnd).value_or(0));
  }
  if (!RoundedBottom(face, walls, work.type).find(limit)) height = std::min(height, highestWall);
  const FRVector up = face.planar_normal() * height;
  const FRVector sweep = side == FEA_PROTRUSION ? -up : up;
  if (!LeadsTowards(sweep, face, limit)) return FRMsg::IFR_ERROR_wrong_inputs;
  const MOD_BODY sheet = CreateExtrusionProfileSheet(work, edges, face);
  if (sheet.isNULL()) return FRMsg::IFR_ERROR_create_feature_solid_failed;
  return SweepProfileSheet(work, profile, sweep, *draft, sheet);
}
