#include "modeler/healing/edge_blends.h"

#include <algorithm>

#include "modeler/healing/face_groups.h"
#include "modeler/healing/gap.h"
#include "modeler/healing/quick_removal.h"
#include "modeler/healing/removal_request.h"

// A bevel along the rim of a part turns with the rim where a corner of that is rounded. When the round goes, no face
// around can close over its piece of the bevel; that piece has lost its edge and goes as well. Then the bevels before
// and behind it meet in a mitre.

namespace {

double LengthOf(const GapArm& arm) {
  return MOD_COEDGE(arm.out).length();
}

/// At both ends of its side of the gap the face ends in a short edge, beyond which another piece runs on between it and
/// the next neighbour.
bool TurnsWithGap(const GapRing& ring, const MDLCoEdge* side) {
  const GapArm *ahead[2] = {}, *behind[2] = {};
  for (const GapArm& arm : ring.arms) {
    if (arm.arriving == side) ahead[ahead[0] ? 1 : 0] = &arm;
    if (arm.leaving == side) behind[1] = behind[0], behind[0] = &arm;
  }
  if (!ahead[1] || !behind[1] || ahead[0]->after == behind[0]->before) return false;
  return LengthOf(*ahead[0]) < LengthOf(*ahead[1]) && LengthOf(*behind[0]) < LengthOf(*behind[1]);
}

MODENT_LIST PiecesAlong(const FaceGroup& faces) {
  MODENT_LIST pieces;
  std::vector<GapRing> rings;
  if (!FindGapRings(faces, FaceSet(faces.begin(), faces.end()), rings)) return pieces;
  for (const GapRing& ring : rings)
    for (const MDLCoEdge* side : ring.border)
      if (TurnsWithGap(ring, side)) pieces.add(MOD_FACE(side->loop->face));
  return pieces;
}

}  // namespace

bool RemoveWithEdgeBlends(const MOD_BODY& body, const MODENT_LIST& list) {
  MDLBody* const record = Live(body);
  const FaceGroup faces = record ? LiveFaces(record, list) : FaceGroup();
  if (faces.empty()) return false;
  MODENT_LIST all = PiecesAlong(faces);
  if (all.num_ents() == 0) return false;
  for (MDLFace* face : faces) all.add(MOD_FACE(face));
  return DeleteFacesQuickly(body, all);
}
