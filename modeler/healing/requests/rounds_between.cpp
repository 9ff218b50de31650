#include "modeler/healing/requests/rounds_between.h"

#include <algorithm>

#include "modeler/edits/edit.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/hollows/fill_hollow.h"
#include "modeler/healing/hollows/shared_walls.h"
#include "modeler/healing/requests/face_groups.h"

// Recognisers report the rounds in the corners of a pocket as fillets, so a host that removes the pocket doesn't name
// them. Nothing closes between them once their walls are gone; together with these they go like any pocket, and what
// opens into its floor runs on.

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

/// The ball in a corner lies between such rounds.
MODENT_LIST WithRoundsBetween(const MODENT_LIST& walls) {
  MODENT_LIST all = walls;
  for (int i = 0; i < all.num_ents(); ++i)
    ForEachSide(MOD_FACE(all[i]).data(), [&](MDLCoEdge* side) {
      if (!IsSmooth(side)) return;
      const MOD_FACE next(side->partner[0]->loop->face);
      if (!all.find(next) && IsRoundBetween(all, next)) all.push(next);
    });
  return all;
}

}  // namespace

bool FillWithRoundsBetween(const MOD_BODY& body, const MODENT_LIST& list) {
  MDLBody* const record = Live(body);
  const FaceGroup faces = record ? LiveFaces(record, list) : FaceGroup();
  if (faces.size() < 2 || DirectionOfGap(faces, BorderTells::always) < 0 || !LookAtEachOther(faces)) return false;
  MODENT_LIST walls;
  for (MDLFace* face : faces) walls.add(MOD_FACE(face));
  const MODENT_LIST all = WithRoundsBetween(walls);
  double before = 0, after = 0;
  EditScope scope(record);
  return all.num_ents() > walls.num_ents() && body.volume(before) && FillHollows(body, all) && body.volume(after) &&
         after > before && scope.Keep();
}
