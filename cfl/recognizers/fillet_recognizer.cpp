/*
 * Decides for one face at a time whether it rounds an edge, and records the outcome on the face
 * and its coedges. RecognizeFace turns unsuitable faces away early, sorts the smooth edges,
 * chooses springs for two sides and finds a substitute where a side has none. MarkCoedges then
 * writes the types, flags and edge marks, from which ProcessCandidates later settles the bends.
 */
#include "cfl/recognizers/fillet_recognizer.h"

#include <algorithm>

// RecognizeFace reads this flag from CflGlobals and not from m_controls, so a recogniser
// constructed later changes it for this one as well.
CflFilletRecognizer::CflFilletRecognizer(const CflFilletControls& controls) : m_controls(controls) {
  CflGlobals::SetRecognizeFilletAtNonManifoldEdgeFlag(controls.GetRecognizeFilletAtNonManifoldEdgeFlag());
}

void CflFilletRecognizer::Recognize(const FRBODY& body, AFRList<CflFeature*>& features) {
  afr_notify_application(FRMsg::FILLET_REC_START, nullptr);
  CflRecognizer::Recognize(body, features);
  afr_notify_application(FRMsg::FILLET_REC_END, nullptr);
}

bool CflHasSingleNeighbourFace(const CflCoedgeList& coedges) {
  MODENT_LIST faces;
  for (const CflCoedge& coedge : coedges) faces.add(coedge.Get().owner_face_partner());
  return faces.num_ents() == 1;
}

bool CflHasNonManifoldEdge(const CflCoedgeList& coedges) {
  return std::any_of(coedges.begin(), coedges.end(),
                     [](const CflCoedge& coedge) { return coedge.Get().edge().IsNonManifold() != 0; });
}

namespace {

/// For a side without springs: the outer coedge opposite, but never an end of the fillet.
CflCoedgeList FindOppositeSpring(const CflFace& face, const CflCoedgeList& side, const CflCoedgeList& cross) {
  CflCoedgeList candidates;
  // The list is needed besides the type, because MarkCoedges has not yet marked this face's own
  // ends when the search runs.
  for (const CflCoedge& coedge : face.GetOuterLoopCoedges())
    if (!coedge.IsInList(cross) && !coedge.IsCrossCoedge()) candidates.push_back(coedge);
  CflCoedge opposite;
  if (side.empty() || !side.front().FindOppositeCoedge(candidates, opposite)) return {};
  return {opposite};
}

void Append(CflCoedgeList& list, const CflCoedgeList& more) {
  list.insert(list.end(), more.begin(), more.end());
}

/// How far the fillet turns. Beside a notch in it one of several springs may see less, and which comes first hangs on
/// where the outline starts.
double WidestAngle(const CflCoedgeList& side, const CflCoedgeList& otherSide) {
  double widest = 0;
  for (const CflCoedge& spring : side) widest = std::max(widest, CflGetFilletAngle(spring, otherSide));
  return widest;
}

void SetType(const CflCoedgeList& coedges, CflCoedgeType type) {
  for (const CflCoedge& coedge : coedges) coedge.SetCoedgeType(type);
}

void MarkSprings(const CflCoedgeList& side, int flag) {
  for (const CflCoedge& coedge : side) {
    coedge.SetSupportType1();
    coedge.SetEdgeFlag(flag);
  }
}

}  // namespace

/// Flat, or sharp all round. Telling so at once spares a look at the openings, of which a plate has thousands.
bool CflFilletRecognizer::HasNoSprings(const CflFace& face) const {
  // A plane curves neither way, so with a least difference of 0.01 the test 0 + 0.01 > 0 in
  // IsCurvedAcross rejects it anyway. With a difference of 0 that test would let it through, hence
  // the first condition.
  if (m_controls.GetDiffCurvature() > 0 && !m_controls.GetRelaxForBendsFlag() && face.Get().is_planar()) return true;
  return face.Get().num_internal_loops() > 0 && CflGetSmoothCoedges(face.GetOuterLoopCoedges()).empty();
}

void CflFilletRecognizer::MarkCoedges(const Springs& springs, const SmoothEdges& edges, const CflCoedgeList& stoodIn,
                                      const CflCoedgeList& overAngle) {
  for (const CflCoedgeList* side : {&springs.sideA, &springs.sideB})
    for (const CflCoedge& coedge : *side)
      if (coedge.IsInList(edges.bends)) coedge.SetEdgeMark(1);
  MarkSprings(springs.sideA, 1);
  MarkSprings(springs.sideB, 0);
  for (const CflCoedge& coedge : edges.cross) coedge.SetCrossCoedge();
  for (const CflCoedge& coedge : stoodIn)
    coedge.SetCoedgeType(coedge.IsSmooth() ? CflCoedgeType::Support3 : CflCoedgeType::Support2);
  SetType(overAngle, CflCoedgeType::Support3);
  for (const CflCoedge& coedge : stoodIn)
    if (coedge.IsInList(edges.supports)) coedge.SetCoedgeType(CflCoedgeType::Support5);
}

int CflFilletRecognizer::RecognizeFace(const CflFace& face) {
  if (face.IsChamfer()) return 0;
  // A corner patch is a fillet too, but gives 0 here because only edge fillets count.
  if (face.IsFilletTested()) return face.IsFillet() && face.GetTopolType() == CflTopolType::Edge;
  if (HasNoSprings(face)) {
    face.SetFillet(0);
    return 0;
  }
  const CflCoedgeList coedges = face.GetAllCoedges();
  // These two exits leave the face's fillet state untouched, unlike the ones below, which come
  // after SetFillet(0).
  if (CflHasSingleNeighbourFace(coedges)) return 0;
  if (CflHasNonManifoldEdge(coedges) && !CflGlobals::GetRecognizeFilletAtNonManifoldEdgeFlag()) return 0;
  face.SetFillet(0);

  SmoothEdges edges = SortSmoothEdges(coedges);
  CflCoedgeList stoodIn;  // taken as springs where there are no regular ones
  // Bends serve as springs only if the face has at least two ends. They are remembered in stoodIn
  // so that MarkCoedges can give them other types than regular springs.
  if (edges.springs.empty() && edges.cross.size() > 1) stoodIn = edges.springs = edges.bends;
  Springs springs;
  if (edges.springs.empty() || !SelectSpringCoedges(edges, springs)) return 0;
  const CflCoedgeList overAngle = CollectOverAngleBends(springs, edges);
  // Checked before a substitute is added, so only chosen springs count. If both of two springs are
  // over the angle the face is dropped; if one is, the face goes on and that spring becomes
  // Support3.
  if (overAngle.size() == springs.sideA.size() + springs.sideB.size()) return 0;
  // The search may find nothing. The face is still a fillet then, but no angle is set on it.
  if (springs.sideB.empty()) {
    springs.sideB = FindOppositeSpring(face, springs.sideA, edges.cross);
    Append(stoodIn, springs.sideB);
  }
  MarkCoedges(springs, edges, stoodIn, overAngle);
  // The widest angle is found before SetAngle stores it, since CflGetFilletAngle may answer with
  // an angle already recorded.
  if (!springs.sideA.empty() && !springs.sideB.empty()) face.SetAngle(WidestAngle(springs.sideA, springs.sideB));
  face.SetFillet(1);
  face.SetTopolType(CflTopolType::Edge);
  // Sent last, so that a listener finds the types, the angle and the fillet state in place.
  CflNotifyRecognized(FRMsg::CFL_POST_FILLET_RECOG, face);
  return 1;
}
