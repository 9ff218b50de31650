#include "modeler/bodies/volume_gain.h"

#include <optional>

#include "modeler/edits/journal.h"
#include "modeler/faces/face_moments.h"

double VolumeGained(const MOD_BODY& handle) {
  MDLBody* const body = Live(handle);
  if (!body || body->openEdges > 0) return 0;
  double gained = 0;
  std::optional<FRPosition> apex;  // near what has changed
  const auto add = [&](const FaceMoments& moments, int times) {
    if (!apex) apex = moments.origin;
    gained += times * moments.Volume(*apex);
  };
  for (const FaceBefore& before : body->journal->FacesBeforeMark()) {
    if (before.face->live) add(MomentsOf(before.face.get()), 1);
    if (before.moments) add(*before.moments, -1);
  }
  return gained;
}
