#include "modeler/healing/requests/blend_patches.h"

#include "modeler/boundary/coedge_samples.h"
#include "modeler/faces/face_moments.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/requests/quick_removal.h"

namespace {

bool IsSmooth(MDLCoEdge* side) {
  const mil_ed_convexity convexity = MOD_COEDGE(side).edge_mid_convexity();
  return convexity != mil_ed_convexity::convex && convexity != mil_ed_convexity::concave;
}

/// How far the face turns from one end of its side to the other.
double TurnAlong(const MDLCoEdge* side) {
  return (NormalAt(side, side->edge->t0) * NormalAt(side, side->edge->t1)).len();
}

const MDLFace* FaceBeyond(const MDLCoEdge* side) {
  return side->partner[0]->loop->face;
}

/// At its ends are blends, or one blend and an edge that cuts it off, and at its sides what they lean on. A wall
/// between the rounds of both its rims turns the other way, or not at all.
bool IsPatch(const MDLFace* face, const FaceSet& blends) {
  if (!face->loops || face->loops->next) return false;
  double atEnds = 0, atSides = 0;
  int changes = 0;
  for (MDLCoEdge* side : Ring(face->loops->start)) {
    if (!side->partner[0] || !side->next->partner[0]) return false;
    const auto isEnd = [&](MDLCoEdge* edge) { return blends.count(FaceBeyond(edge)) > 0 || !IsSmooth(edge); };
    changes += isEnd(side) != isEnd(side->next);
    (isEnd(side) ? atEnds : atSides) += TurnAlong(side);
  }
  return changes == 4 && atEnds > 2 * atSides;
}

MODENT_LIST PatchesBetween(const FaceGroup& blends) {
  const FaceSet set(blends.begin(), blends.end());
  MODENT_LIST patches;
  for (const MDLFace* blend : blends)
    for (const MDLLoop* loop = blend->loops; loop; loop = loop->next)
      for (const MDLCoEdge* side : Ring(loop->start)) {
        MDLFace* const beyond = side->partner[0] ? side->partner[0]->loop->face : nullptr;
        if (!beyond || set.count(beyond) || MOD_FACE(beyond).analytic_type() != mil_surf_type::general) continue;
        if (IsPatch(beyond, set)) patches.add(MOD_FACE(beyond));
      }
  return patches;
}

}  // namespace

bool RemoveWithPatches(const MOD_BODY& body, const FaceGroup& blends) {
  MODENT_LIST all = PatchesBetween(blends);
  if (all.num_ents() == 0) return false;
  for (MDLFace* blend : blends) all.add(MOD_FACE(blend));
  return DeleteFacesQuickly(body, all);
}
