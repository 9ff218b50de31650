#include "cfl/recognizers/recognizer.h"
#include "topology/coedges.h"

// Recognition around picked faces, and the ways in which it spreads.

void CflRecognizer::RecognizeLocal(const AFREntList<FRFACE>& picked, AFRList<CflFeature*>& features,
                                   CflLocalPropagation spread) {
  CflCandidates candidates;
  if (spread == CflLocalPropagation::None) CollectCandidates(picked, candidates);
  Reached reached;
  for (const FRFACE& face : picked) {
    if (spread == CflLocalPropagation::AcrossAcceptedCross)
      CollectCrossCandidatesFromFace(face, false, reached, candidates);
    if (spread == CflLocalPropagation::AcrossVisitedCross)
      CollectCrossCandidatesFromFace(face, true, reached, candidates);
    if (spread == CflLocalPropagation::ToNeighbours) CollectNeighbourCandidatesFromFace(face, reached, candidates);
    if (spread == CflLocalPropagation::ThroughRegions) CollectRegionCandidatesFromFace(face, reached, candidates);
  }
  if (picked.Count() != 0) ProcessCandidates(candidates);
  CreateFeatures(candidates, features);
  for (const CflFeature* feature : features)
    if (feature->GetFeatureData() && LeansOnUnpickedBlend(feature, candidates))
      feature->GetFeatureData()->SetInteracting(1);
}

bool CflRecognizer::LeansOnUnpickedBlend(const CflFeature* feature, const CflCandidates& candidates) {
  for (const FRFACE& face : feature->GetFeatureData()->GetFaceList())
    for (const CflCoedge& coedge : CflFace(MOD_FACE(face)).GetOuterLoopCoedges()) {
      const CflCoedge partner = coedge.Partner();
      if (partner.IsNull()) continue;
      const CflFace neighbour = partner.OwnerFace();
      if (!candidates.Contains(neighbour) && RecognizeFace(neighbour) == 1 && partner.IsSupportType1()) return true;
    }
  return false;
}

void CflRecognizer::CollectCandidates(const AFREntList<FRFACE>& picked, CflCandidates& candidates) {
  for (const FRFACE& face : picked)
    if (Accepts(MOD_FACE(face))) candidates.Add(MOD_FACE(face));
  for (const FRFACE& face : picked)
    if (RecognizeVertexFace(MOD_FACE(face))) candidates.Add(MOD_FACE(face));
}

namespace {

void AddCrossNeighbours(const CflFace& face, AFREntList<FRFACE>& faces) {
  for (const CflCoedge& cross : face.GetCoedgesOfType(CflCoedgeType::Cross))
    faces.AddUnique(cross.Get().owner_face_partner());
}

}  // namespace

bool CflRecognizer::TakeCandidate(const CflFace& face, CflCandidates& candidates) {
  const bool accepted = Accepts(face) != 0;
  if (accepted) candidates.Add(face);
  if (RecognizeVertexFace(face)) candidates.Add(face);
  return accepted;
}

void CflRecognizer::CollectCrossCandidatesFromFace(const FRFACE& start, bool throughRejected, Reached& reached,
                                                   CflCandidates& candidates) {
  if (reached.Contains(start)) return;
  AFREntList<FRFACE> front;
  front.Append(start);
  for (int i = 0; i < front.Count(); ++i) {
    const CflFace face{MOD_FACE(front[i])};
    if (TakeCandidate(face, candidates) || throughRejected) AddCrossNeighbours(face, front);
  }
  reached.AddUniqueList(front);
}

void CflRecognizer::CollectNeighbourCandidatesFromFace(const FRFACE& start, Reached& reached,
                                                       CflCandidates& candidates) {
  if (reached.Contains(start)) return;
  AFREntList<FRFACE> front;
  front.Append(start);
  for (int i = 0; i < front.Count(); ++i) {
    const CflFace face{MOD_FACE(front[i])};
    if (!TakeCandidate(face, candidates)) continue;
    for (const MOD_FACE neighbour : FacesAround(face.Get())) front.AddUnique(neighbour);
  }
  reached.AddUniqueList(front);
}

// Faces that join blends other than as their supports come first; the supports of a wave
// wait until it has ended.
void CflRecognizer::CollectRegionCandidatesFromFace(const FRFACE& start, Reached& reached, CflCandidates& candidates) {
  if (reached.Contains(start)) return;
  AFREntList<FRFACE> front, heldBack;
  front.Append(start);
  for (int i = 0; i < front.Count(); ++i) {
    const CflFace face{MOD_FACE(front[i])};
    if (Accepts(face) || RecognizeVertexFace(face)) {
      candidates.Add(face);
      AFREntList<FRFACE> supports;
      for (const CflCoedge& spring : face.GetSupportCoedges()) supports.AddUnique(spring.Get().owner_face_partner());
      heldBack.AddUniqueList(supports);
      for (const MOD_FACE neighbour : FacesAround(face.Get()))
        if (!supports.Contains(neighbour)) front.AddUnique(neighbour);
    }
    if (i == front.Count() - 1) {
      front.AddUniqueList(heldBack);
      heldBack.Clear();
    }
  }
  for (const FRFACE& face : front) RecognizeVertexFace(MOD_FACE(face));
  reached.AddUniqueList(front);
}
