#include <cmath>

#include "afr/removal/removal.h"
#include "modeler/healing/removal_volume.h"

MODENT_LIST PartFaces(const FaceList& faces) {
  MODENT_LIST part_faces;
  for (const AFR_FACE* face : faces) part_faces.push(face->get_part_face());
  return part_faces;
}

std::unique_ptr<TrialEdit> try_to_delete_faces(const FEATURE_CANDIDATE& candidate, MOD_BODY& body,
                                               const MOD_BODY& tool) {
  constexpr double kOfVolume = 1e-3;
  if (candidate.created.empty()) return nullptr;
  const MODENT_LIST faces = PartFaces(candidate.created);
  const int num_faces = body.num_faces();
  double own = 0;
  const RemovalVolume removal(faces);
  auto trial = std::make_unique<TrialEdit>(body);
  if (!tool.volume(own) || !body.delete_faces_heal(faces)) return nullptr;
  const double change = candidate.info.volume == FEA_DEPRESSION ? removal.Gained() : -removal.Gained();
  if (std::abs(change - own) > kOfVolume * own) return nullptr;
  const bool takes_others = num_faces - body.num_faces() != candidate.created.size();
  if (candidate.info.type == FEA_GENERIC_HOLE && takes_others) return nullptr;
  trial->TakeBack();
  return trial;
}
