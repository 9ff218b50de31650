#include "fr/topology.h"
#include "ribs/rib_recognizer.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// False when no face of `faces` has a counterpart. Faces without one are added to `unmatched`.
bool CollectUnmatchedFaces(const Faces& faces, const Faces& others, Faces& unmatched) {
  bool any_match = false;
  for (const MOD_FACE face : faces) {
    const bool is_matched =
        others.Contains(face) ||
        std::any_of(others.begin(), others.end(), [&](const MOD_FACE& other) { return face.geometry_is_same(other); });
    any_match |= is_matched;
    if (!is_matched) unmatched.AddUnique(face);
  }
  return any_match;
}

/// Whether the face goes on beyond an end of the coedge. Where a fillet rounds the corner off, the edge
/// behind the fillet tells.
bool GoesOnBeyond(const MOD_COEDGE& coedge, bool over_fillets) {
  const auto turns_outwards = [&](MOD_COEDGE before, MOD_COEDGE after) {
    if (FRVertexUtil::GetVertexConvexity(before, after) != FRConvexity::concave) return false;
    if (!over_fillets || !parallel(before.end_dir(), after.start_dir())) return true;
    if (before == coedge)
      after = after.next();
    else
      before = before.previous();
    return (before.end_dir() * after.start_dir()) % coedge.mid_norm() < -FR_RESABS;
  };
  return turns_outwards(coedge, coedge.next()) || turns_outwards(coedge.previous(), coedge);
}

/// Whether the face across a neighbour of the coedge in its loop is one of these.
bool EndsAt(const MOD_COEDGE& coedge, const Faces& faces) {
  return faces.Contains(coedge.next().partner().owner_face()) ||
         faces.Contains(coedge.previous().partner().owner_face());
}

bool BelongsToRib(const MOD_FACE& face, const RibInfo& info) {
  return info.shell_faces.Contains(face) || info.side_faces.Contains(face) || info.all_support_faces.Contains(face);
}

/// Of the coedges that lie across the face from this one.
MOD_COEDGE FirstOpposite(const MOD_COEDGE& coedge) {
  MODENT_LIST opposite;
  FRCoedgeUtil::GetOppositeFacingCoedges(coedge, &opposite, 1);
  return opposite[0];
}

}  // namespace

bool RibRecognizer::SortEndFaces(RibInfo& info) const {
  const FRUnitVector first = MOD_FACE(info.side_faces[0]).planar_normal();
  info.end_faces[0].Append(info.side_faces[0]);
  for (int i = 1; i < info.side_faces.Count(); ++i) {
    const MOD_FACE face = info.side_faces[i];
    const bool looks_alike = !controls_.GetAllowNonPlanarRibs() && face.planar_normal() % first > FR_RESABS;
    info.end_faces[looks_alike ? 0 : 1].Append(face);
  }
  return info.end_faces[1].Count() > 0;
}

bool RibRecognizer::CollectSupportFaces(RibInfo& info) const {
  for (int side : {0, 1}) {
    for (const MOD_FACE face : info.end_faces[side])
      info.support_faces[side].AddList(FacesAcross(OuterCoedges(face), support_kind_));
    info.all_support_faces.AddUniqueList(info.support_faces[side]);
  }
  return info.all_support_faces.Count() > 0;
}

/// Both sides must stand on something that they have in common, if only the surface.
bool RibRecognizer::CheckSupportSymmetry(RibInfo& info) const {
  Faces unmatched;
  const bool first = CollectUnmatchedFaces(info.support_faces[0], info.support_faces[1], unmatched);
  const bool second = CollectUnmatchedFaces(info.support_faces[1], info.support_faces[0], unmatched);
  if (!first || !second) return false;
  info.all_support_faces.RemoveList(unmatched);
  info.support_faces[0].RemoveList(unmatched);
  info.support_faces[1].RemoveList(unmatched);
  info.other_faces.AddUniqueList(unmatched);
  return true;
}

/// The faces at a right angle to both sides.
bool RibRecognizer::CollectShellFaces(RibInfo& info) const {
  Faces tops[2];
  for (int side : {0, 1}) {
    for (const MOD_COEDGE& coedge : OuterCoedges(info.end_faces[side][0])) {
      if (!end_kind_.Is(coedge.edge())) continue;
      const MOD_COEDGE across = Cross(coedge, end_kind_);
      if (AreAtRightAngle(coedge, across)) tops[side].AddUnique(across.owner_face());
    }
  }
  for (const FRFACE& top : tops[0]) {
    if (tops[1].Contains(top)) info.shell_faces.Append(top);
  }
  return info.shell_faces.Count() > 0;
}

void RibRecognizer::CollectRibCoedges(RibInfo& info) const {
  for (const MOD_FACE side : info.side_faces) {
    for (const MOD_COEDGE& coedge : OuterCoedges(side)) {
      if (end_kind_.Is(coedge.edge())) {
        const MOD_COEDGE on_shell = Cross(coedge, end_kind_);
        if (!info.shell_faces.Contains(on_shell.owner_face())) continue;
        info.end_coedges.Append(coedge);
        info.shell_coedges.Append(on_shell);
      } else if (support_kind_.Is(coedge.edge()) &&
                 info.all_support_faces.Contains(Cross(coedge, support_kind_).owner_face())) {
        info.support_coedges.Append(coedge);
      }
    }
  }
}

/// A side without a support, and a top that goes on beyond the rib, belong to the part as well.
void RibRecognizer::CollectSharedFaces(RibInfo& info) const {
  for (int side : {0, 1}) {
    if (info.support_faces[side].Count() == 0) info.shared_faces.AddUniqueList(info.end_faces[side]);
  }
  for (const MOD_COEDGE coedge : info.shell_coedges) {
    if (GoesOnBeyond(coedge, controls_.GetAllowFillets())) info.shared_faces.AddUnique(coedge.owner_face());
  }
  info.rib_faces = info.side_faces;
  info.rib_faces.AddList(info.shell_faces);
  info.rib_faces.RemoveList(info.shared_faces);
  for (const auto* coedges : {&info.shell_coedges, &info.end_coedges}) {
    for (const MOD_COEDGE coedge : *coedges) {
      if (info.shared_faces.Contains(coedge.owner_face())) info.shared_coedges.AddUnique(coedge);
    }
  }
}

/// Follows the top over the rib's ends down to what it stands on. Faces found are followed too.
void RibRecognizer::ExtendShellFaces(RibInfo& info) const {
  for (int i = 0; i < info.shell_faces.Count(); ++i) {
    const MOD_FACE shell = info.shell_faces[i];
    if (info.shared_faces.Contains(shell)) continue;
    for (const MOD_COEDGE& coedge : OuterCoedges(shell)) {
      const MOD_COEDGE on_end = coedge.partner();
      const MOD_FACE end = on_end.owner_face();
      if (BelongsToRib(end, info)) continue;
      const MOD_COEDGE at_foot = FirstOpposite(on_end);
      if (at_foot.isNULL() || !info.all_support_faces.Contains(Cross(at_foot, support_kind_).owner_face())) continue;
      if (!ClosesEnd(end, info)) continue;
      info.shell_faces.Append(end);
      info.rib_faces.Append(end);
      info.shell_coedges.Append(on_end);
    }
  }
}

/// Whether the face stands between the sides: at a right angle to one, or at least touching them.
bool RibRecognizer::ClosesEnd(const MOD_FACE& face, const RibInfo& info) const {
  bool touches_side = false;
  for (const MOD_COEDGE& coedge : OuterCoedges(face)) {
    const MOD_COEDGE across = coedge.partner();
    if (info.side_faces.Contains(across.owner_face()))
      return end_kind_.Is(coedge.edge()) && AreAtRightAngle(across, Cross(across, end_kind_));
    touches_side |= EndsAt(across, info.side_faces);
  }
  return touches_side;
}

void RibRecognizer::CollectEndSupportFaces(RibInfo& info) const {
  for (const MOD_FACE shell : info.shell_faces) {
    if (info.shared_faces.Contains(shell)) continue;
    for (const MOD_COEDGE& coedge : OuterCoedges(shell)) {
      if (!support_kind_.Is(coedge.edge())) continue;
      const MOD_COEDGE across = Cross(coedge, support_kind_);
      const MOD_FACE support = across.owner_face();
      if (BelongsToRib(support, info) || !EndsAt(across, info.all_support_faces)) continue;
      info.support_faces[0].Append(support);
      info.all_support_faces.Append(support);
      info.support_coedges.Append(coedge);
    }
  }
}

/// What stands on the rib's faces, and whatever else its sides touch.
void RibRecognizer::CollectOtherFaces(RibInfo& info) const {
  for (const MOD_FACE face : info.rib_faces) {
    if (controls_.GetConsiderEndFacesWithInternalLoops() && info.side_faces.Contains(face)) continue;
    MODENT_LIST all, across_inner;
    face.get_adjacent_faces(all, nullptr, &across_inner);
    for (int i = 0; i < across_inner.num_ents(); ++i) {
      const MOD_FACE other(across_inner[i]);
      if (!BelongsToRib(other, info)) info.other_faces.AddUnique(other);
    }
  }
  for (const MOD_FACE side : info.side_faces) {
    if (info.shared_faces.Contains(side)) continue;
    for (const MOD_COEDGE& coedge : OuterCoedges(side)) {
      const MOD_COEDGE beyond = FRCoedgeUtil::GetPartnerIgnoringFillets(coedge, controls_.GetAllowFillets(), 1);
      if (!BelongsToRib(beyond.owner_face(), info)) info.other_faces.AddUnique(coedge.partner().owner_face());
    }
  }
}
