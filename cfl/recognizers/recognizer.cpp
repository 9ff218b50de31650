/*
 * Runs the face tests over a whole body and builds a feature from each candidate that can be
 * measured. Candidates pass from the two test passes through ProcessCandidates to CreateFeatures,
 * which reads the coedge types settled on the way, so the order is fixed.
 */
#include "cfl/recognizers/recognizer.h"

#include "cfl/model/interaction_checker.h"

void CflNotifyRecognized(FRMsg message, const CflFace& face) {
  afr_notify_application(message, face.Get().data());
}

void CflRecognizer::Recognize(const FRBODY& body, AFRList<CflFeature*>& features) {
  MODENT_LIST faces;
  int count = MOD_BODY(body).all_faces(faces);
  afr_notify_application(FRMsg::CFL_FACES_TO_PROCESS, &count);

  CflCandidates candidates;
  const auto pass = [&](const auto& accepts) {  // until the host has seen enough
    for (const MOD_FACE neighbour : faces) {
      const CflFace face{neighbour};
      if (accepts(face)) candidates.Add(face);
      // The face just tested is kept even if the host says stop. A stop ends only the pass under
      // way; the second still starts and asks again after its first face.
      if (!afr_notify_application(FRMsg::CFL_POST_FACE_PROCESSED, face.Get().data())) return;
    }
  };
  pass([&](const CflFace& face) { return Accepts(face); });
  pass([&](const CflFace& face) { return RecognizeVertexFace(face); });

  ProcessCandidates(candidates);
  CreateFeatures(candidates, features);
}

void CflRecognizer::CreateFeatures(const CflCandidates& candidates, AFRList<CflFeature*>& features) {
  for (const CflFace& face : candidates)
    if (CflFeature* feature = CreateFeature(face)) features.Append(feature);
}

namespace {

/// One side of a blend: its best kind of support, and the coedges of that kind.
struct SpringSide {
  explicit SpringSide(const CflCoedgeList& supports) {
    // An empty side keeps type None and no springs; otherwise the first coedge sets the type and
    // those of other types are dropped.
    if (supports.empty()) return;
    type = supports.front().GetCoedgeType();
    springs = CflFilterCoedgesByType(supports, type);
  }
  CflCoedgeType type = CflCoedgeType::None;
  CflCoedgeList springs;
};

}  // namespace

CflFeature* CflRecognizer::CreateFeature(const CflFace& face) {
  CflCoedgeList supports1, supports2;
  CflSplitCoedgesByDirection(face.GetSupportCoedges(), supports1, supports2);
  const SpringSide side1(supports1), side2(supports2);
  const CflCoedgeList cross = face.GetCoedgesOfType(CflCoedgeType::Cross);
  const CflCoedgeList mitter = face.GetCoedgesOfType(CflCoedgeType::Mitter);
  // Made before the feature data is allocated, so that giving up here leaves nothing to free.
  CflGeom* geometry = CreateGeom(face, side1.springs, side2.springs, cross);
  if (!geometry) return nullptr;

  AFREntList<FRFACE> faces;
  faces.Append(face.Get());
  auto* topology = new CflFeatureData(faces, CflToEntityList(side1.springs), CflToEntityList(side2.springs),
                                      CflToEntityList(cross), CflToEntityList(mitter));
  const CflFeatureType type = face.IsFillet() ? CflFeatureType::Fillet : CflFeatureType::Chamfer;
  auto* feature = new CflFeature(type, face.GetTopolType(), topology, geometry, nullptr);
  topology->SetSupportCoedgeType1(side1.type);
  topology->SetSupportCoedgeType2(side2.type);
  // The checker takes the feature itself, so this can't move above its construction.
  topology->SetInteracting(CflInteractionChecker(feature).IsInteracting());
  topology->SetDangling(face.IsDangling());
  // The answer is 2 whenever the primary support is not among the springs of side 1, even if side
  // 2 is empty.
  topology->SetPrimarySupport(face.GetPrimarySupportCoedge().IsInList(side1.springs) ? 1 : 2);
  return feature;
}
