/*
 * Gathers blend candidates from the picked faces, alone or by walking outwards from each, then
 * settles their coedge types and turns them into features. Each walk is a list of faces that grows
 * while it is read, and the faces it reached are shared between picks. The face tests leave coedge
 * types behind that the walks read to find the next faces, so a face is tested before its coedges
 * are asked for.
 */
#include "cfl/recognizers/recognizer.h"
#include "topology/coedges.h"

// Recognition around picked faces, and the ways in which it spreads.

void CflRecognizer::RecognizeLocal(const AFREntList<FRFACE>& picked, AFRList<CflFeature*>& features,
                                   CflLocalPropagation spread) {
  CflCandidates candidates;
  Reached reached;
  switch (spread) {
    case CflLocalPropagation::None:
      CollectCandidates(picked, candidates);
      break;
    case CflLocalPropagation::AcrossAcceptedCross:
    case CflLocalPropagation::AcrossVisitedCross:
    case CflLocalPropagation::ToNeighbours:
      for (const FRFACE& face : picked) CollectCandidatesFromFace(face, spread, reached, candidates);
      break;
    case CflLocalPropagation::ThroughRegions:
      for (const FRFACE& face : picked) CollectRegionCandidatesFromFace(face, reached, candidates);
      break;
  }
  if (picked.Count() != 0) ProcessCandidates(candidates);
  CreateFeatures(candidates, features);
  // Runs over the whole list, with whatever the caller had in it before. It only sets the mark and
  // leaves one that CreateFeature has set.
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
      // RecognizeFace has to run before the support type is read, since it is the test that leaves
      // the type on the partner coedge.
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

bool CflRecognizer::TakeCandidate(const CflFace& face, CflCandidates& candidates) {
  const bool accepted = Accepts(face) != 0;
  if (accepted) candidates.Add(face);
  if (RecognizeVertexFace(face)) candidates.Add(face);
  // A face that only rounds a corner is kept as a candidate but answers false, so most kinds of
  // spread stop at it.
  return accepted;
}

// Across the ends of blends, or of every face on the way, or else to all neighbours of blends.
void CflRecognizer::CollectCandidatesFromFace(const FRFACE& start, CflLocalPropagation spread, Reached& reached,
                                              CflCandidates& candidates) {
  if (reached.Contains(start)) return;
  AFREntList<FRFACE> front;
  front.Append(start);
  // By index, because the body appends to the list. AddUnique keeps a face from coming up twice,
  // which also ends the walk.
  for (int i = 0; i < front.Count(); ++i) {
    const CflFace face{MOD_FACE(front[i])};
    if (!TakeCandidate(face, candidates) && spread != CflLocalPropagation::AcrossVisitedCross) continue;
    if (spread == CflLocalPropagation::ToNeighbours) {
      for (const MOD_FACE neighbour : FacesAround(face.Get())) front.AddUnique(neighbour);
    } else {
      for (const CflCoedge& cross : face.GetCoedgesOfType(CflCoedgeType::Cross))
        front.AddUnique(cross.Get().owner_face_partner());
    }
  }
  // Refused faces are included. If B was met on the walk from A, a later pick of B returns at
  // once.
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
    // Checked after the body, which may have added faces. From blend F with ends E1, E2 and
    // supports S1, S2 the order is F, E1, E2, and S1, S2 follow once E2 adds nothing.
    if (i == front.Count() - 1) {
      front.AddUniqueList(heldBack);
      heldBack.Clear();
    }
  }
  // The answers are not used, only the marks the test leaves. By now every face of the walk has
  // been through the loop, and accepted ones skipped this test there.
  for (const FRFACE& face : front) RecognizeVertexFace(MOD_FACE(face));
  reached.AddUniqueList(front);
}
