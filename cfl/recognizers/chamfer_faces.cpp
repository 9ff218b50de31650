#include <algorithm>

#include "cfl/recognizers/chamfer_recognizer.h"

// The tests that tell edge and vertex chamfers from other faces. A face bevels an edge when
// 1. it has edges that can be springs: not too wide a face, flat across them, at a moderate angle to its neighbour,
// 2. two of them face each other, bend the same way and turn the solid by a chamfer's angle between them,
// 3. it is narrower there than the wider of the two supports,
// 4. it isn't a smooth part of a larger shape, nor a piece of a rounding,
// 5. it has other edges as well, where it ends or is open,
// 6. it is neither the wall between two chamfers nor the side of a block beside a narrower one.
// A face that closes a corner is judged by the chamfers that end there.

namespace {

/// A curved face between straight springs is a piece of a rounding, not a chamfer.
bool HasStraightSpringsOnCurvedFace(const CflFace& face, const CflCoedgeList& side1, const CflCoedgeList& side2) {
  mil_surf_type kind = mil_surf_type::none;
  int curved = 0;
  face.Get().surf_type(kind, curved);
  if (kind == mil_surf_type::plane || !curved) return false;
  const auto isStraight = [](const CflCoedge& coedge) { return coedge.Get().type() == mil_curve_type::line; };
  return std::all_of(side1.begin(), side1.end(), isStraight) && std::all_of(side2.begin(), side2.end(), isStraight);
}

void MarkSprings(const CflCoedgeList& springs) {
  for (const CflCoedge& spring : springs) spring.SetSupportType1();
}

void MarkCross(const CflCoedgeList& coedges) {
  for (const CflCoedge& coedge : coedges) coedge.SetCrossCoedge();
}

int Accept(const CflFace& face, CflTopolType type) {
  face.SetChamfer(1);
  face.SetTopolType(type);
  CflNotifyRecognized(FRMsg::CFL_POST_CHAMFER_RECOG, face);
  return 1;
}

}  // namespace

int CflChamferRecognizer::RecognizeFace(const CflFace& face) {
  if (face.IsChamferTested()) return face.IsChamfer() && face.GetTopolType() == CflTopolType::Edge;
  face.SetChamfer(0);
  const CflCoedgeList outline = face.GetOuterLoopCoedges();
  CflCoedgeList candidates;
  for (const CflCoedge& coedge : outline)
    if (IsSpringCandidate(coedge)) candidates.push_back(coedge);

  Springs springs;
  if (!PairSprings(candidates, springs) || HasStraightSpringsOnCurvedFace(face, springs.side1, springs.side2)) return 0;
  if (springs.all.size() == outline.size() && face.Get().num_loops() == 1) return 0;
  if (IsBetweenChamfers(springs) || IsSideBesideChamfer(springs)) return 0;

  MarkSprings(springs.side1);
  MarkSprings(springs.side2);
  const CflCoedge& measured = LongestOf(springs.side1);
  measured.SetSideValue(GetWidth(measured));
  return Accept(face, CflTopolType::Edge);
}

namespace {

/// The width of the face from the start of a coedge, whose middle may lie beside it.
double WidthAtStart(const CflCoedge& spring, const CflCoedgeList& outline) {
  const auto startFrame = [](const CflCoedge& coedge) {
    double start = 0, end = 0;
    coedge.Get().start_end_params_pos(start, end);
    return coedge.GetPointFrameAt(start);
  };
  const CflEdgePointFrame own = startFrame(spring);
  const FRVector along = own.GetParameterTangent();
  double best = 0.0;
  FRPosition target = own.GetParameterPoint();
  for (const CflCoedge& coedge : outline) {
    const FRVector difference = startFrame(coedge).GetParameterPoint() - own.GetParameterPoint();
    const FRVector across = difference - along * (difference % along);
    if (across.len() <= best + FR_KERN_RESNOR) continue;
    best = across.len();
    target = own.GetParameterPoint() + across;
  }
  FRPosition opposite;
  spring.Get().owner_face().geometry().eval_UVparam(target.x(), target.y(), &opposite);
  return opposite.distance(own.position);
}

}  // namespace

/// A piece of an edge chamfer's own surface, cut off where the chamfer meets others.
bool CflChamferRecognizer::RecognizeOffcut(const CflFace& face, const CflCoedgeList& outline,
                                           const CflCoedgeList& smooth) {
  for (const CflCoedge& cut : smooth) {
    const CflFace chamfer = cut.Partner().OwnerFace();
    if (!chamfer.Get().geometry_is_same(face.Get()) || !RecognizeFace(chamfer)) continue;
    const CflCoedgeList supports = chamfer.GetCoedgesOfType(CflCoedgeType::Support1);
    if (supports.empty()) continue;
    CflCoedgeList springs;
    for (const CflCoedge& coedge : outline)
      if (IsSpringCandidate(coedge) && (coedge.GetMidAngle() > 0) == (supports.front().GetMidAngle() > 0))
        springs.push_back(coedge);
    if (springs.empty()) continue;
    MarkSprings(springs);
    LongestOf(springs).SetSideValue(GetWidth(LongestOf(supports)));
    cut.SetCrossCoedge();
    return true;
  }
  return false;
}

// A piece that continues edge chamfers smoothly: every edge leads on to a chamfer or leans
// on one common support.
int CflChamferRecognizer::RecognizeFaceFallback(const CflFace& face) {
  if (face.IsChamfer()) return 0;
  face.SetChamfer(0);
  const CflCoedgeList outline = face.GetOuterLoopCoedges();
  const CflCoedgeList smooth = CflGetSmoothCoedges(outline);
  if (RecognizeTurnedBevel(face, outline) || RecognizeOffcut(face, outline, smooth))
    return Accept(face, CflTopolType::Edge);
  if (smooth.size() < 2) return 0;
  for (const CflCoedge& coedge : smooth)
    if (!RecognizeFace(coedge.Partner().OwnerFace())) return 0;

  CflCoedgeList springs;
  for (const CflCoedge& coedge : outline)
    if (IsSpringOnOneSupport(coedge)) springs.push_back(coedge);
  if (springs.empty()) return 0;
  for (const CflCoedge& spring : springs)
    if (!(spring.Partner().OwnerFace() == springs.front().Partner().OwnerFace())) return 0;
  for (const CflCoedge& coedge : outline)
    if (!coedge.IsInList(smooth) && !coedge.IsInList(springs)) return 0;

  CflCoedgeList side1, side2;
  CflSplitCoedgesByDirection(springs, side1, side2);
  MarkSprings(side1);
  MarkSprings(side2);
  MarkCross(smooth);
  if (!side1.empty()) LongestOf(side1).SetSideValue(WidthAtStart(LongestOf(side1), outline));
  return Accept(face, CflTopolType::Edge);
}

namespace {

/// Between two ends, on the face that both chamfers lean on: a corner whose chamfers differ
/// in angle or width reaches down to it. It doesn't reach along it: the top of a block whose upright
/// edges are bevelled is no corner.
bool ReachesCommonSupport(const CflCoedge& coedge, const CflCoedgeList& ends) {
  const CflCoedge before = coedge.Previous(), after = coedge.Next();
  if (coedge.Get().length() >= std::max(before.Get().length(), after.Get().length())) return false;
  const MOD_FACE support = coedge.Get().owner_face_partner();
  return before.IsInList(ends) && after.IsInList(ends) &&
         before.Partner().Previous().Get().owner_face_partner() == support &&
         after.Partner().Next().Get().owner_face_partner() == support;
}

}  // namespace

// A corner where at least three edge chamfers end.
int CflChamferRecognizer::RecognizeVertexFace(const CflFace& face) {
  RecognizeFace(face);
  const CflCoedgeList outline = face.GetOuterLoopCoedges();
  CflCoedgeList ends;
  MODENT_LIST chamfers;
  for (const CflCoedge& coedge : outline) {
    const CflCoedge partner = coedge.Partner();
    if (partner.IsNull() || partner.IsSupportType1()) continue;
    const CflFace neighbour = partner.OwnerFace();
    if (!RecognizeFace(neighbour)) continue;
    if (!partner.Next().IsSupportType1() || !partner.Previous().IsSupportType1()) continue;
    ends.push_back(coedge);
    chamfers.add(neighbour.Get());
  }
  if (chamfers.num_ents() < 3) return 0;
  const bool reachesSupports = ends.size() < outline.size();
  if (reachesSupports && !CflGetSmoothCoedges(outline).empty()) return 0;  // a rounding between chamfers
  for (const CflCoedge& coedge : outline)
    if (!coedge.IsInList(ends) && !ReachesCommonSupport(coedge, ends)) return 0;
  MarkCross(ends);
  return Accept(face, CflTopolType::Vertex);
}
