#include <cmath>
#include <unordered_map>

#include "fr/topology.h"
#include "ribs/rib_recognizer.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// False when no face of `faces` has a counterpart. Faces without one are added to `unmatched`.
bool CollectUnmatchedFaces(const Faces& faces, const Faces& others, Faces& unmatched) {
  bool anyMatch = false;
  for (const MOD_FACE face : faces) {
    const bool isMatched =
        others.Contains(face) ||
        std::any_of(others.begin(), others.end(), [&](const MOD_FACE& other) { return face.geometry_is_same(other); });
    anyMatch |= isMatched;
    if (!isMatched) unmatched.AddUnique(face);
  }
  return anyMatch;
}

/// Whether the face goes on beyond an end of the coedge, and not only from one half of a round side to the other.
/// Where a fillet rounds the corner off, the edge behind the fillet tells.
bool GoesOnBeyond(const MOD_COEDGE& coedge, bool overFillets) {
  const auto turnsOutwards = [&](MOD_COEDGE before, MOD_COEDGE after) {
    if (before.owner_face_partner().geometry_is_same(after.owner_face_partner())) return false;
    if (FRVertexUtil::GetVertexConvexity(before, after) != FRConvexity::concave) return false;
    if (!overFillets || !parallel(before.end_dir(), after.start_dir())) return true;
    if (before == coedge)
      after = after.next();
    else
      before = before.previous();
    return (before.end_dir() * after.start_dir()) % coedge.mid_norm() < -FR_RESABS;
  };
  return turnsOutwards(coedge, coedge.next()) || turnsOutwards(coedge.previous(), coedge);
}

/// Whether the face across a neighbour of the coedge in its loop is one of these.
bool EndsAt(const MOD_COEDGE& coedge, const Faces& faces) {
  return faces.Contains(coedge.next().partner().owner_face()) ||
         faces.Contains(coedge.previous().partner().owner_face());
}

bool BelongsToRib(const MOD_FACE& face, const RibInfo& info) {
  return info.shellFaces.Contains(face) || info.sideFaces.Contains(face) || info.allSupportFaces.Contains(face);
}

/// Of the coedges that lie across the face from this one.
MOD_COEDGE FirstOpposite(const MOD_COEDGE& coedge) {
  MODENT_LIST opposite;
  FRCoedgeUtil::GetOppositeFacingCoedges(coedge, &opposite, 1);
  return opposite[0];
}

}  // namespace

bool RibRecognizer::SortEndFaces(RibInfo& info) const {
  const FRUnitVector first = MOD_FACE(info.sideFaces[0]).planar_normal();
  info.endFaces[0].Append(info.sideFaces[0]);
  for (int i = 1; i < info.sideFaces.Count(); ++i) {
    const MOD_FACE face = info.sideFaces[i];
    const bool looksAlike = !m_controls.GetAllowNonPlanarRibs() && face.planar_normal() % first > FR_RESABS;
    info.endFaces[looksAlike ? 0 : 1].Append(face);
  }
  return info.endFaces[1].Count() > 0;
}

/// Round sides are often written in halves.
void RibRecognizer::ExtendEndFaces(RibInfo& info) const {
  for (Faces& side : info.endFaces) {
    for (int i = 0; i < side.Count(); ++i) {
      for (const MOD_FACE next : FacesAround(side[i]))
        if (next.geometry_is_same(side[0])) side.AddUnique(next);
    }
    info.sideFaces.AddUniqueList(side);
  }
}

bool RibRecognizer::CollectSupportFaces(RibInfo& info) const {
  for (int side : {0, 1}) {
    for (const MOD_FACE face : info.endFaces[side])
      info.supportFaces[side].AddList(FacesAcross(OuterCoedges(face), m_supportKind));
    info.supportFaces[side].RemoveList(info.sideFaces);
    info.allSupportFaces.AddUniqueList(info.supportFaces[side]);
  }
  return info.allSupportFaces.Count() > 0;
}

/// Both sides must stand on something that they have in common, if only the surface.
bool RibRecognizer::CheckSupportSymmetry(RibInfo& info) const {
  Faces unmatched;
  const bool first = CollectUnmatchedFaces(info.supportFaces[0], info.supportFaces[1], unmatched);
  const bool second = CollectUnmatchedFaces(info.supportFaces[1], info.supportFaces[0], unmatched);
  if (!first || !second) return false;
  info.allSupportFaces.RemoveList(unmatched);
  info.supportFaces[0].RemoveList(unmatched);
  info.supportFaces[1].RemoveList(unmatched);
  info.otherFaces.AddUniqueList(unmatched);
  return true;
}

/// The faces at a right angle to both sides.
bool RibRecognizer::CollectShellFaces(RibInfo& info) const {
  Faces tops[2];
  for (int side : {0, 1}) {
    for (const MOD_COEDGE& coedge : OuterCoedges(info.endFaces[side][0])) {
      if (!m_endKind.Is(coedge.edge())) continue;
      const MOD_COEDGE across = Cross(coedge, m_endKind);
      if (AreAtRightAngle(coedge, across)) tops[side].AddUnique(across.owner_face());
    }
  }
  for (const FRFACE& top : tops[0]) {
    if (tops[1].Contains(top)) info.shellFaces.Append(top);
  }
  return info.shellFaces.Count() > 0;
}

void RibRecognizer::CollectRibCoedges(RibInfo& info) const {
  for (const MOD_FACE side : info.sideFaces) {
    for (const MOD_COEDGE& coedge : OuterCoedges(side)) {
      if (m_endKind.Is(coedge.edge())) {
        const MOD_COEDGE onShell = Cross(coedge, m_endKind);
        if (!info.shellFaces.Contains(onShell.owner_face())) continue;
        info.endCoedges.Append(coedge);
        info.shellCoedges.Append(onShell);
      } else if (m_supportKind.Is(coedge.edge()) &&
                 info.allSupportFaces.Contains(Cross(coedge, m_supportKind).owner_face())) {
        info.supportCoedges.Append(coedge);
      }
    }
  }
}

/// The ends of a free rib may stand evenly between its sides although only one of these leans: the top tells. Where a
/// curved side meets an end, the angle depends on how much a rounding took there.
bool RibRecognizer::LeansToOneSide(const RibInfo& info) const {
  std::unordered_map<const MDLEntity*, double> angles;
  for (int i = 0; i < info.shellCoedges.Count(); ++i) {
    const MOD_COEDGE onShell = info.shellCoedges[i], onSide = info.endCoedges[i];
    if (onSide.curve_type() == mil_curve_type::line && !onSide.owner_face().is_planar()) continue;
    const double angle = FRCoedgeUtil::GetAngleBetweenFaces(onSide, onShell);
    const auto known = angles.emplace(onShell.owner_face().entity().data(), angle).first;
    if (std::abs(known->second - angle) >= FR_RESABS) return true;
  }
  return false;
}

/// A side without a support, and a top that goes on beyond the rib, belong to the part as well.
void RibRecognizer::CollectSharedFaces(RibInfo& info) const {
  for (int side : {0, 1}) {
    if (info.supportFaces[side].Count() == 0) info.sharedFaces.AddUniqueList(info.endFaces[side]);
  }
  for (const MOD_COEDGE coedge : info.shellCoedges) {
    if (GoesOnBeyond(coedge, m_controls.GetAllowFillets())) info.sharedFaces.AddUnique(coedge.owner_face());
  }
  info.ribFaces = info.sideFaces;
  info.ribFaces.AddList(info.shellFaces);
  info.ribFaces.RemoveList(info.sharedFaces);
  for (const auto* coedges : {&info.shellCoedges, &info.endCoedges}) {
    for (const MOD_COEDGE coedge : *coedges) {
      if (info.sharedFaces.Contains(coedge.owner_face())) info.sharedCoedges.AddUnique(coedge);
    }
  }
}

/// Follows the top over the rib's ends down to what it stands on. Faces found are followed too.
void RibRecognizer::ExtendShellFaces(RibInfo& info) const {
  for (int i = 0; i < info.shellFaces.Count(); ++i) {
    const MOD_FACE shell = info.shellFaces[i];
    if (info.sharedFaces.Contains(shell)) continue;
    for (const MOD_COEDGE& coedge : OuterCoedges(shell)) {
      const MOD_COEDGE onEnd = coedge.partner();
      const MOD_FACE end = onEnd.owner_face();
      if (BelongsToRib(end, info)) continue;
      const MOD_COEDGE atFoot = FirstOpposite(onEnd);
      if (atFoot.isNULL() || !info.allSupportFaces.Contains(Cross(atFoot, m_supportKind).owner_face())) continue;
      if (!ClosesEnd(end, info)) continue;
      info.shellFaces.Append(end);
      info.ribFaces.Append(end);
      info.shellCoedges.Append(onEnd);
    }
  }
}

/// Whether the face stands between the sides: at a right angle to one, or at least touching them.
bool RibRecognizer::ClosesEnd(const MOD_FACE& face, const RibInfo& info) const {
  bool touchesSide = false;
  for (const MOD_COEDGE& coedge : OuterCoedges(face)) {
    const MOD_COEDGE across = coedge.partner();
    if (info.sideFaces.Contains(across.owner_face()))
      return m_endKind.Is(coedge.edge()) && AreAtRightAngle(across, Cross(across, m_endKind));
    touchesSide |= EndsAt(across, info.sideFaces);
  }
  return touchesSide;
}

void RibRecognizer::CollectEndSupportFaces(RibInfo& info) const {
  for (const MOD_FACE shell : info.shellFaces) {
    if (info.sharedFaces.Contains(shell)) continue;
    for (const MOD_COEDGE& coedge : OuterCoedges(shell)) {
      if (!m_supportKind.Is(coedge.edge())) continue;
      const MOD_COEDGE across = Cross(coedge, m_supportKind);
      const MOD_FACE support = across.owner_face();
      if (BelongsToRib(support, info) || !EndsAt(across, info.allSupportFaces)) continue;
      info.supportFaces[0].Append(support);
      info.allSupportFaces.Append(support);
      info.supportCoedges.Append(coedge);
    }
  }
}

/// What stands on the rib's faces, and whatever else its sides touch.
void RibRecognizer::CollectOtherFaces(RibInfo& info) const {
  const auto lookAcross = [&](const std::vector<MOD_COEDGE>& coedges) {
    for (const MOD_COEDGE& coedge : coedges) {
      const MOD_COEDGE beyond = FRCoedgeUtil::GetPartnerIgnoringFillets(coedge, m_controls.GetAllowFillets(), 1);
      if (!BelongsToRib(beyond.owner_face(), info)) info.otherFaces.AddUnique(coedge.partner().owner_face());
    }
  };
  for (const MOD_FACE face : info.ribFaces) {
    if (!m_controls.GetConsiderEndFacesWithInternalLoops() || !info.sideFaces.Contains(face))
      lookAcross(InnerCoedges(face));
  }
  for (const MOD_FACE side : info.sideFaces) {
    if (!info.sharedFaces.Contains(side)) lookAcross(OuterCoedges(side));
  }
}
