#include "fr/topology.h"
#include "interactive/extrusion/heights.h"

namespace {

/// Some edges of an opening stand for all of them when its walls end at one face.
void CompleteOpening(MODENT_LIST& edges, const MOD_FACE& face) {
  const MOD_LOOP loop = GetCoedgesOnFace(edges, face).front().loop();
  if (loop.external() || edges.num_ents() == loop.num_coedges()) return;
  MODENT_LIST coedges, allEdges, ends;
  loop.all_coedges(coedges);
  for (const MOD_COEDGE coedge : coedges) {
    allEdges.push(coedge.edge());
    MODENT_LIST opposite;
    FRCoedgeUtil::GetOppositeFacingCoedges(coedge.partner(), &opposite, 0);
    for (const MOD_COEDGE far : opposite) ends.add(far.owner_face_partner());
  }
  if (ends.num_ents() == 1) edges = allEdges;
}

}  // namespace

FROutcome ExtrudeFeatureFromEdges(ExtrusionWork& work, const AFREntList<FREDGE>& picked) {
  MODENT_LIST edges;
  if (!OrderProfileEdges(picked, edges)) return FRMsg::IFR_ERROR_wrong_inputs;
  const MOD_FACE face = FindProfileFace(edges);
  if (face.isNULL()) return FRMsg::IFR_ERROR_wrong_inputs;
  CompleteOpening(edges, face);
  const ExtrusionProfile profile{face, GetCoedgesOnFace(edges, face)};

  VOLUME_TYPE side = work.type;
  const std::optional<ProfileHeight> height = ComputeHeightFromProfile(profile, work.type, side, true);
  if (!height) return FRMsg::IFR_ERROR_height_check_failed;
  const std::optional<double> draft = ComputeDraftAngle(SharedCoedges(face, height->sideFaces), work.type);
  if (!draft) return FRMsg::IFR_ERROR_draft_angle_check_failed;
  if (!CheckProfileChord(profile, work.type, side)) return FRMsg::IFR_ERROR_wrong_inputs;

  const MOD_BODY sheet = CreateExtrusionProfileSheet(work, edges, face);
  if (sheet.isNULL()) return FRMsg::IFR_ERROR_create_feature_solid_failed;
  const FRVector up = face.planar_normal() * height->height;
  const FROutcome outcome = SweepProfileSheet(work, profile, side == FEA_PROTRUSION ? -up : up, *draft, sheet);
  // A cut can't start from a face that it made itself.
  const bool startsFromOwnEnd =
      work.type == FEA_DEPRESSION && side == FEA_PROTRUSION && work.feature.GetCreatedEndFaces().Contains(face);
  return outcome.ok() && startsFromOwnEnd ? FROutcome(FRMsg::IFR_ERROR_wrong_inputs) : outcome;
}
