#pragma once

#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Whether one can walk over common edges from the first of these faces to all others.
bool HangTogether(const std::vector<MOD_FACE>& faces);

/// The pieces into which a feature cut a body, as a slot can cut the corner off a shaft. When
/// the feature goes they have to join: each closed by itself, they would lie in one another.
class FRCutPieces {
 public:
  /// To be made before the faces are removed.
  explicit FRCutPieces(const AFREntList<FRFACE>& feature);
  bool Overlap() const;

 private:
  std::vector<std::vector<MOD_FACE>> m_beside;  // each connected group of the feature's faces
};
