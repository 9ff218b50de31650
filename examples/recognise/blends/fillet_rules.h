#pragma once

#include "../faces_by_surface.h"
#include "fr/cfl.h"

AFREntList<FRFACE> SupportsOf(const CflFeature& blend);

/// Tells round walls from the edges that somebody rounded.
class FilletRules {
 public:
  explicit FilletRules(const MOD_BODY& body) : m_faces(body, {}) {}
  bool IsFalse(const CflFeature& fillet) const;

 private:
  bool IsRestOfBore(const CflFeature& fillet) const;

  FacesBySurface m_faces;
};
