/*
 * Gathers the faces that lie behind the inner loops of given faces, and keeps holes open when a
 * hollow is filled. WallsOfWideningHoles and FacesOfPins differ only in the test they give to
 * FacesInside, which walks on from each loop that passes. LeaveRoomForHoles uses the same walk
 * with a looser test, then cuts a swept prism out of the filling for each hole mouth it finds.
 */
#include "afr/features/widening_holes.h"

#include "afr/adjacency.h"
#include "topology/coedges.h"

namespace {

bool IsWideningMouth(const MOD_LOOP& loop) {
  const MOD_COEDGE mouth = loop.start(), inHole = mouth.partner();
  if (inHole.isNULL() || compute_edge_angle_type(mouth, nullptr) != AFR_EDGE_CONVEX) return false;
  MODENT_LIST walls;
  const MOD_FACE wall = inHole.owner_face();
  if (loop.all_adjacent_faces(walls) != 1 || wall.is_planar()) return false;
  const FRPosition rim = mouth.mid_pos();
  // A straight bore square to the face gives 0 here, as the two normals are at right angles; a 45
  // degree cone gives about 0.71 and passes.
  return std::abs(wall.normal(rim) % loop.face().normal(rim)) > FR_RESANG;
}

/// Down the hole, until it leaves the part through the inside of another face.
void FollowHole(const MOD_FACE& mouthWall, MODENT_LIST& walls) {
  MODENT_LIST hole;
  hole.add(mouthWall);
  // The count is read again on each pass, so faces added at the end are visited too.
  for (int i = 0; i < hole.num_ents(); ++i)
    for (const MOD_COEDGE& coedge : CoedgesOf(MOD_FACE(hole[i]))) {
      const MOD_COEDGE beyond = coedge.partner();
      // A partner on an inner loop belongs to a face that the hole merely pierces. Leaving that
      // face out ends the walk there, and also keeps it from climbing back through the mouth.
      if (!beyond.isNULL() && beyond.loop().external()) hole.add(beyond.owner_face());
    }
  walls.push(hole);
}

/// The faces behind the inner borders that the test takes, up to where they leave the part through another face.
template <class Takes>
MODENT_LIST FacesInside(const MODENT_LIST& faces, const Takes& takes) {
  MODENT_LIST inside;
  // The test has to refuse loops without a partner, because the walk starts from the partner's
  // face unchecked.
  for (const MOD_FACE face : faces) {
    MODENT_LIST outer, inner;
    face.all_loops(outer, inner);
    for (const MOD_LOOP loop : inner)
      if (takes(loop)) FollowHole(loop.start().partner().owner_face(), inside);
  }
  return inside;
}

}  // namespace

MODENT_LIST WallsOfWideningHoles(const MODENT_LIST& faces) {
  return FacesInside(faces, IsWideningMouth);
}

MODENT_LIST FacesOfPins(const MODENT_LIST& floor) {
  return FacesInside(floor, [](const MOD_LOOP& loop) {
    return !loop.start().partner().isNULL() && compute_edge_angle_type(loop.start(), nullptr) == AFR_EDGE_NOT_CONVEX;
  });
}

void LeaveRoomForHoles(MODENT_LIST floor, MOD_BODY& filling) {
  const FRBox box = filling.get_box();
  // The diagonal of the box is at least as long as the filling in any direction: a box of 3 by 4
  // by 12 gives 13.
  const double height = (box.high() - box.low()).len();
  // The list is a copy, so the caller's floor doesn't grow by the faces of the pins.
  floor.add(FacesInside(floor, [](const MOD_LOOP& loop) { return !loop.start().partner().isNULL(); }));
  for (const MOD_FACE face : floor) {
    MODENT_LIST outer, inner;
    face.all_loops(outer, inner);
    for (const MOD_LOOP loop : inner) {
      // The foot of a pin is an inner loop as well, but not a convex one; sweeping it would cut
      // the pin's outline out of the filling.
      if (compute_edge_angle_type(loop.start(), nullptr) != AFR_EDGE_CONVEX) continue;
      for (const double way : {height, -height}) {
        MOD_BODY room = loop.sweep(face.planar_normal() * way, 0, nullptr);
        if (!room.isNULL() && !filling.subtract(room)) room.delete_body();
      }
    }
  }
}
