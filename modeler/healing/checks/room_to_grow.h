#pragma once

#include "modeler/healing/requests/face_groups.h"

/// How far the faces around a gap may grow when it closes: by the gap's size. The sides of two fins that taper meet as
/// well, but far outside the part.
class RoomToGrow {
 public:
  explicit RoomToGrow(const FaceGroup& gone);
  /// Of the faces that were there before and still are.
  bool HoldsAll() const;

 private:
  FRBox m_room;
  MODENT_LIST m_around;
};
