#include "modeler/healing/checks/bevels_on_bump.h"

#include <algorithm>
#include <cmath>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/faces/face_moments.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/edges/drop_loops.h"

namespace {

/// Of the face beyond, what runs along its other side.
MDLCoEdge* SideAcross(const MDLCoEdge* wallSide) {
  constexpr double kAlong = 0.9;  // cosine
  MDLCoEdge* across = nullptr;
  double length = 0;
  ForEachSide(wallSide->partner[0]->loop->face, [&](MDLCoEdge* side) {
    const double own = MOD_COEDGE(side).length();
    if (side->edge == wallSide->edge || own <= length) return;
    if (std::fabs(TangentAt(side, MiddleOf(side)) % TangentAt(wallSide, MiddleOf(wallSide))) < kAlong) return;
    across = side;
    length = own;
  });
  return across;
}

/// It turns from the wall to what the wall would meet without it. The faces beside a chain of bevels, which look much
/// the same, lie between two of these or turn on to the part's back.
bool IsBevelOf(const MDLCoEdge* wallSide, const FaceSet& walls) {
  constexpr double kTurnsBack = -0.3;  // cosine
  MDLCoEdge* const across = SideAcross(wallSide);
  if (!across || !across->partner[0] || walls.count(across->partner[0]->loop->face) || IsInnerCorner(across))
    return false;
  return NormalAt(wallSide, MiddleOf(wallSide)) % NormalAt(across->partner[0], MiddleOf(across)) > kTurnsBack;
}

/// At the edge of a flat wall. Beside a round that goes, another one rightly runs on.
bool LeadsToRound(MDLCoEdge* wallSide) {
  return MOD_COEDGE(wallSide).edge_mid_convexity() == mil_ed_convexity::smoothConvex &&
         !IsRound(wallSide->loop->face) && IsRound(FaceAcross(wallSide));
}

}  // namespace

BevelsOnBump::BevelsOnBump(const FaceGroup& walls) {
  if (!SurroundMaterial(walls)) return;
  const FaceSet set(walls.begin(), walls.end());
  bool isStanding = false;
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      MDLFace* const beyond = FaceAcross(side);
      if (!beyond || set.count(beyond)) return;
      const double length = MOD_COEDGE(side).length();
      m_border += length;
      isStanding |= IsInnerCorner(side);
      const bool isRound = LeadsToRound(side);
      if ((isRound || MOD_COEDGE(side).edge_mid_convexity() == mil_ed_convexity::convex) && IsBevelOf(side, set))
        (isRound ? m_rounds : m_bevels).push_back({MOD_FACE(beyond), MomentsOf(beyond).area, length});
    });
  if (!isStanding) m_bevels = m_rounds = {};
}

bool BevelsOnBump::Bevel::HasGrown(double times) const {
  return Live(face) && MomentsOf(face.data()).area > times * area;
}

bool BevelsOnBump::HaveRunOn() const {
  constexpr double kFar = 3;         // times its area
  constexpr double kFew = 0.25;      // of the border
  constexpr double kFarRound = 1.9;  // quarter rounds meet again after half a turn or more
  if (std::any_of(m_rounds.begin(), m_rounds.end(), [](const Bevel& round) { return round.HasGrown(kFarRound); }))
    return true;
  double runOn = 0;
  for (const Bevel& bevel : m_bevels)
    if (bevel.HasGrown(kFar)) runOn += bevel.border;
  return runOn > kFew * m_border;
}
