#include "topology/air.h"

MOD_BODY AirAround(const FRBox& change, const MOD_BODY& part) {
  constexpr double kMargin = 0.0517;  // odd, so that the box has no plane in common with the part
  FRBox room = change;
  room.expand(kMargin * (room.high() - room.low()).len());
  MOD_BODY air = mil_modeler->create_body_from_box(room, FRZAxis), solid = part.copy();
  if (air.subtract(solid)) return air;
  solid.delete_body();
  air.delete_body();
  return {};
}
