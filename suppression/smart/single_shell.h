#pragma once

#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Whether a body hangs together without some faces as it did with them.
class FRSingleShellCheck {
 public:
  /// To be made before the faces are removed.
  explicit FRSingleShellCheck(const AFREntList<FRFACE>& faces);
  int Passes() const;

 private:
  std::vector<std::vector<MOD_FACE>> m_around;  // a face at each border of each connected group
};
