#include "topology/body_volume.h"

double BodyVolume(const MOD_BODY& body) {
  double volume = 0;
  return body.isNULL() || body.volume(volume) ? volume : std::nan("");
}
