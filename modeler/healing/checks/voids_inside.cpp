#include "modeler/healing/checks/voids_inside.h"

#include <BRepAlgoAPI_Section.hxx>
#include <TopExp_Explorer.hxx>

#include "modeler/bodies/volume_checks.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/faces_near.h"
#include "modeler/healing/checks/bevels_on_bump.h"
#include "modeler/healing/checks/room_to_grow.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/records/guarded.h"
#include "modeler/transfer/transfer.h"

// A void may lie inside what goes, or reach into it from below. It hangs together with nothing around the gap, so no
// way of closing that takes notice of it.

namespace {

/// The faces that hang together with this one; none if they lead to some that are known to belong elsewhere, which they
/// join then.
FaceGroup ShellFrom(MDLFace* start, FaceSet& elsewhere) {
  FaceSet piece{start};
  FaceGroup open{start};
  bool isSeparate = true;
  for (std::size_t i = 0; i < open.size() && isSeparate; ++i)
    for (const MDLLoop* loop = open[i]->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        MDLFace* const next = coedge->partner[0] ? coedge->partner[0]->loop->face : nullptr;
        isSeparate = isSeparate && next && !elsewhere.count(next);
        if (next && piece.insert(next).second) open.push_back(next);
      }
  if (isSeparate) return open;
  elsewhere.insert(piece.begin(), piece.end());
  return {};
}

FRBox BoxOf(const FaceGroup& faces) {
  FRBox box;
  for (MDLFace* face : faces) box |= MOD_FACE(face).get_box();
  return box;
}

struct Shells {
  FaceSet faces;
  bool isOneInside = false;
};

/// The closed shells that reach into the box but hang together with none of the faces. Most solids have none.
Shells OtherShellsIn(const FRBox& box, const FaceGroup& faces) {
  MODENT_LIST near;
  FacesNear(MOD_BODY(faces.front()->body), box, near);
  FaceSet elsewhere(faces.begin(), faces.end());
  Shells shells;
  for (const MOD_FACE face : near) {
    if (elsewhere.count(face.data()) || shells.faces.count(face.data())) continue;
    const FaceGroup shell = ShellFrom(face.data(), elsewhere);
    shells.faces.insert(shell.begin(), shell.end());
    shells.isOneInside = shells.isOneInside || (!shell.empty() && box >> BoxOf(shell));
  }
  return shells;
}

/// Whether what closed the gap in the box runs through one of the shells.
bool AreCutOpen(const FaceSet& shells, const MOD_BODY& body, const FRBox& box) {
  MODENT_LIST near;
  FacesNear(body, box, near);
  FaceGroup own, others;
  for (const MOD_FACE face : near) (shells.count(face.data()) ? own : others).push_back(face.data());
  if (own.empty() || others.empty()) return false;
  BRepAlgoAPI_Section section(ShapeOf(own).shape, ShapeOf(others).shape);
  return !section.IsDone() || TopExp_Explorer(section.Shape(), TopAbs_EDGE).More();
}

}  // namespace

bool RemoveRoundNoVoid(const FaceGroup& faces, const std::function<bool()>& remove) {
  const MOD_BODY body(faces.front()->body);
  EditScope scope(body.data());
  return Guarded([&] {
    const FRBox box = BoxOf(faces);
    const RoomToGrow room(faces);  // one by one, they may run on a little each time
    const BevelsOnBump bevels(faces);
    const Shells shells = OtherShellsIn(box, faces);
    const bool mayTurnOut = shells.isOneInside && IsRightWayOut(body);  // measuring all takes long
    return remove() && room.HoldsAll() && !bevels.HaveRunOn() && (!mayTurnOut || IsRightWayOut(body)) &&
           !AreCutOpen(shells.faces, body, box) && scope.Keep();
  });
}
