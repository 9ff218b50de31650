#pragma once

#include <map>

#include "blends/blends.h"

/// The faces of a body by their surfaces, but for those that are known.
class FacesBySurface {
 public:
  FacesBySurface(const MOD_BODY& body, const Blends& known);
  /// Those that lie on a face of another body.
  AFREntList<FRFACE> On(const MOD_FACE& whole) const;
  /// Those that have the same surface.
  AFREntList<FRFACE> Beside(const MOD_FACE& face) const;

 private:
  std::multimap<double, MOD_FACE> m_bySurface;
};
