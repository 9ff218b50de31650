#include "interactive/extrusion/companions.h"

#include <algorithm>

#include "foundation/entity_lists.h"
#include "fr/topology.h"
#include "interactive/extrusion/removed_volume.h"
#include "modeler/healing/changes/removal_volume.h"
#include "modeler/healing/requests/quick_removal.h"
#include "suppression/undo_mark.h"
#include "topology/feature_room.h"

// The walls and the floor make a feature, but the fillet around its mouth, a chamfer that it cuts through, or the ledge
// through which a bore opens into it have nothing to stand on without it: the gap only closes when they go as well.
// They lie in the room that the feature takes up, and are small against it.

namespace {

using Faces = AFREntList<FRFACE>;

double AreaOf(const Faces& faces) {
  constexpr double kAreaTolerance = 0.01;
  double area = 0;
  for (const MOD_FACE face : faces) area += face.area(kAreaTolerance);
  return area;
}

FRFeatureRoom RoomAround(FRFeatureRoom own) {
  constexpr double kMargin = 0.1;  // of the feature's size
  return own.Grow(kMargin);
}

enum class Companions { thatEndHere, all };

/// A face that goes on beyond the feature comes in pieces or, as the side of a plate in which a pocket opens, in one.
Faces BesideInRoom(const Faces& feature, const FRFeatureRoom& own, Companions wanted) {
  const FRFeatureRoom room = RoomAround(own);
  Faces around, beside;
  FRFaceUtil::GetAdjacentFaces(feature, around);
  around.RemoveList(feature);
  const auto goesOn = [&](const MOD_FACE& face) {
    return own.IsPassedBy(face) || std::any_of(around.begin(), around.end(), [&](const MOD_FACE& other) {
             return other != face && other.geometry_is_same(face);
           });
  };
  for (const MOD_FACE face : around)
    if (room.Holds(face) && (wanted == Companions::all || !goesOn(face))) beside.Append(face);
  return beside;
}

/// Takes the feature off and hands over its volume. Null as well when faces far from the feature had to change.
MOD_BODY RemoveInRoom(const Faces& feature, VOLUME_TYPE type, const FRFeatureRoom& room) {
  const MODENT_LIST faces = EntitiesOf(feature);
  const RemovalVolume change(faces);
  if (!DeleteFacesQuickly(MOD_FACE(feature[0]).body(), faces) || (type == FEA_DEPRESSION) != (change.Gained() > 0))
    return {};
  MOD_BODY solid = change.Make(Crossing::allowed);
  if (solid.isNULL() || room.Holds(solid)) return solid;
  solid.delete_body();
  return {};
}

MOD_BODY VolumeInRoom(const Faces& feature, VOLUME_TYPE type, const FRFeatureRoom& room) {
  return VolumeOfRemoval(MOD_FACE(feature[0]).body(), [&] { return RemoveInRoom(feature, type, room); });
}

MOD_BODY AddCompanions(Faces& feature, VOLUME_TYPE type, Companions wanted, int& facesLeft) {
  constexpr int kMostRounds = 3;  // companions have companions, as the fillet around an island
  const FRFeatureRoom own(feature), room = RoomAround(own);
  const double mostArea = 2 * AreaOf(feature);
  Faces whole = feature;
  for (int round = 0; round < kMostRounds; ++round) {
    const Faces beside = BesideInRoom(whole, own, wanted);
    if (beside.Count() == 0 || AreaOf(whole.AddUniqueList(beside)) > mostArea) return {};
    facesLeft -= whole.Count();
    if (facesLeft < 0) return {};
    const MOD_BODY solid = VolumeInRoom(whole, type, room);
    if (solid.isNULL()) continue;
    feature = whole;
    return solid;
  }
  return {};
}

}  // namespace

bool GoesAlone(const Faces& feature, VOLUME_TYPE type) {
  const FRUndoMark justToLook(MOD_FACE(feature[0]).body());
  MOD_BODY solid = RemoveInRoom(feature, type, RoomAround(FRFeatureRoom(feature)));
  const bool isGone = !solid.isNULL();
  solid.delete_body();
  return isGone;
}

MOD_BODY VolumeAlone(const Faces& feature, VOLUME_TYPE type) {
  return VolumeInRoom(feature, type, RoomAround(FRFeatureRoom(feature)));
}

/// A face that goes on beyond the feature joins again without it, so those that end there are tried first. Trying takes
/// as long as there are faces: a user who picks a face waits for it.
MOD_BODY AddCompanions(Faces& feature, VOLUME_TYPE type) {
  int facesLeft = 300;
  const MOD_BODY solid = AddCompanions(feature, type, Companions::thatEndHere, facesLeft);
  return solid.isNULL() ? AddCompanions(feature, type, Companions::all, facesLeft) : solid;
}
