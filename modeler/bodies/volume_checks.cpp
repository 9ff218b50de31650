#include "modeler/bodies/volume_checks.h"

#include <cmath>

#include "modeler/bodies/lumps.h"

bool IsRightWayOut(const MOD_BODY& solid) {
  double volume = 0;
  if (!solid.volume(volume) || volume < 0) return false;
  if (CountShells(solid.data()) == 1) return true;
  bool isRight = true;
  for (MOD_BODY& lump : CopyLumps(solid.data())) {
    isRight = isRight && lump.volume(volume) && volume >= 0;
    lump.delete_body();
  }
  return isRight;
}

double VolumeNoise(const MOD_BODY& solid) {
  double area = 0;
  solid.get_mass_properties(nullptr, nullptr, &area);
  return FR_RESABS * area;
}

bool IsWholeChange(const MOD_BODY& solid, double before, double after) {
  constexpr double kOfChange = 1e-4, kOfBody = 1e-8;  // what integration over curved faces leaves
  const double change = std::abs(after - before);
  double volume = 0;
  return solid.volume(volume) &&
         std::abs(std::abs(volume) - change) <= kOfChange * change + kOfBody * std::abs(before) + VolumeNoise(solid);
}
