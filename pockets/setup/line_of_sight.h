#pragma once

#include "pockets/setup/face_sheet.h"

/// A look from a point of the reference plane at the body.
class McPocketLineOfSight {
 public:
  McPocketLineOfSight(const FRPosition& from, const McPocketReferencePlane& plane) : m_from(from), m_plane(plane) {}
  ~McPocketLineOfSight() { m_line.delete_curve(); }
  McPocketLineOfSight(const McPocketLineOfSight&) = delete;
  McPocketLineOfSight& operator=(const McPocketLineOfSight&) = delete;

  /// Where it meets the face first; `limit` when it doesn't before that.
  double DepthOf(const MOD_FACE& face, double limit);

 private:
  std::vector<FRPosition> Meet(const MOD_FACE& face);

  const FRPosition m_from;
  const McPocketReferencePlane& m_plane;
  MOD_CURVE m_line;  // made for the first curved face
};
