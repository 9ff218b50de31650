#include "modeler/healing/hollows/rounds_between.h"

#include <algorithm>

#include "modeler/healing/bumps/bump_ground.h"
#include "modeler/records/records.h"

namespace {

bool IsSmooth(MDLCoEdge* side) {
  const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
  return side->partner[0] && bend != mil_ed_convexity::convex && bend != mil_ed_convexity::concave;
}

/// From one side to the other. A wall that rounds lean on on both sides goes straight on there.
bool Turns(const MOD_FACE& round, MDLCoEdge* side, MDLCoEdge* other) {
  constexpr double kStraight = 0.95;  // cosine
  const FRPosition from = MOD_COEDGE(side).mid_pos();
  FRPosition to;
  return MOD_EDGE(other->edge).geometry().GetClosestPoint(from, to) &&
         round.normal(from) % round.normal(to) < kStraight;
}

bool IsRoundBetween(const MODENT_LIST& faces, const MOD_FACE& face) {
  if (face.is_planar()) return false;
  std::vector<MDLCoEdge*> sides;
  ForEachSide(face.data(), [&](MDLCoEdge* side) {
    if (IsSmooth(side) && faces.find(MOD_FACE(side->partner[0]->loop->face))) sides.push_back(side);
  });
  return std::any_of(sides.begin(), sides.end(), [&](MDLCoEdge* side) { return Turns(face, sides.front(), side); });
}

}  // namespace

// The ball in a corner lies between such rounds.
MODENT_LIST WithRoundsBetween(const MODENT_LIST& faces) {
  MODENT_LIST all = faces;
  for (int i = 0; i < all.num_ents(); ++i) {
    MDLFace* const face = Live(MOD_FACE(all[i]));
    if (!face) continue;
    ForEachSide(face, [&](MDLCoEdge* side) {
      if (!IsSmooth(side)) return;
      const MOD_FACE next(side->partner[0]->loop->face);
      if (!all.find(next) && IsRoundBetween(all, next)) all.push(next);
    });
  }
  return all;
}
