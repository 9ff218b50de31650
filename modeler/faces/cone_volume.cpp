#include "modeler/faces/cone_volume.h"

#include "modeler/faces/face_moments.h"

double ConeVolume(const MOD_FACE& face, const FRPosition& apex) {
  const MDLFace* const record = Live(face);
  return record ? MomentsOf(record).Volume(apex) : 0;
}
