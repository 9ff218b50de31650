#include "cfl/recognizers/chamfer_recognizer.h"

#include <algorithm>

void CflChamferRecognizer::Recognize(const FRBODY& body, AFRList<CflFeature*>& features) {
  afr_notify_application(FRMsg::CHAMFER_REC_START, nullptr);
  CflRecognizer::Recognize(body, features);
  afr_notify_application(FRMsg::CHAMFER_REC_END, nullptr);
}

// Which coedges end a chamfer shows only with its neighbours known: so the region around
// the picked faces is settled first, then the candidates of the chosen spread are taken.
void CflChamferRecognizer::RecognizeLocal(const AFREntList<FRFACE>& picked, AFRList<CflFeature*>& features,
                                          CflLocalPropagation spread) {
  if (spread != CflLocalPropagation::None && picked.Count() != 0) {
    CflCandidates region;
    Reached reached;
    for (const FRFACE& face : picked) CollectRegionCandidatesFromFace(face, reached, region);
    ProcessCandidates(region);
  }
  CflRecognizer::RecognizeLocal(picked, features, spread);
}

CflGeom* CflChamferRecognizer::CreateGeom(const CflFace& face, const CflCoedgeList& springs1,
                                          const CflCoedgeList& springs2, const CflCoedgeList&) {
  if (face.GetTopolType() == CflTopolType::Vertex) return new CflVertexChamfer;
  if (face.GetTopolType() != CflTopolType::Edge) return nullptr;
  auto* chamfer = new CflEdgeChamfer;
  if (!springs1.empty()) chamfer->SetAngle1(AngleTo(LongestOf(springs1)));
  if (!springs2.empty()) chamfer->SetAngle2(AngleTo(LongestOf(springs2)));
  // Beside supports that taper, each side sees another width: the smaller one, whichever side comes first.
  if (!springs1.empty()) chamfer->SetWidth(GetWidth(LongestOf(springs1)));
  if (!springs2.empty()) chamfer->SetWidth(std::min(chamfer->GetWidth(), GetWidth(LongestOf(springs2))));
  return chamfer;
}

namespace {

bool LeansOnChamfer(const CflCoedge& spring) {
  return spring.Partner().OwnerFace().IsChamfer();
}

/// At a sharp corner between two springs, one that leans on another chamfer is none when
/// the other leans on a real support.
void SettleCorner(const CflCoedge& coedge) {
  const CflCoedge next = coedge.Next();
  if (!coedge.IsSupportType1() || !next.IsSupportType1()) return;
  if (coedge.Get().end_dir() % next.Get().start_dir() > 1.0 - CflGlobals::GetTangentTol()) return;
  const bool here = LeansOnChamfer(coedge), there = LeansOnChamfer(next);
  if (here && !there) coedge.ClearCoedgeType();
  if (there && !here) next.ClearCoedgeType();
}

/// An edge between two chamfers ends both when it lies between their springs.
bool EndsBothChamfers(const CflCoedge& coedge) {
  const CflCoedge partner = coedge.Partner();
  if (partner.IsNull() || coedge.IsEitherSideType1()) return false;
  if (coedge.OwnerFace().IsChamfer() != partner.OwnerFace().IsChamfer()) return false;
  const int own = coedge.Next().IsSupportType1() + coedge.Previous().IsSupportType1();
  const int across = partner.Next().IsSupportType1() + partner.Previous().IsSupportType1();
  return coedge.IsSmooth() ? own >= 1 && across >= 1 : own == 2 && across == 2;
}

}  // namespace

void CflChamferRecognizer::ProcessCandidates(const CflCandidates& candidates) {
  for (const CflFace& face : candidates)
    for (const CflCoedge& spring : face.GetCoedgesOfType(CflCoedgeType::Support1)) SettleCorner(spring);
  for (const CflFace& face : candidates)
    for (const CflCoedge& coedge : face.GetOuterLoopCoedges())
      if (EndsBothChamfers(coedge)) coedge.SetCrossCoedge();
}
