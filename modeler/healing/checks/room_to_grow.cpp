#include "modeler/healing/checks/room_to_grow.h"

#include <algorithm>

#include "modeler/faces/faces_near.h"

RoomToGrow::RoomToGrow(const FaceGroup& gone) : m_room(BoxOf(gone)) {
  FacesNear(MOD_BODY(gone.front()->body), m_room, m_around);
  const double size = (m_room.high() - m_room.low()).len();
  for (const MOD_FACE face : m_around) m_room |= face.get_box();
  m_room.expand(size);
}

bool RoomToGrow::HoldsAll() const {
  return std::all_of(m_around.begin(), m_around.end(),
                     [this](const MOD_FACE& face) { return !Live(face) || (m_room >> face.get_box()); });
}
