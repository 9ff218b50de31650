#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// A copy of a body without the fillets and chamfers around some of its faces, so that these meet in
/// sharp edges. Faces can be followed from the body to the copy and back.
class PlainCopy {
 public:
  explicit PlainCopy(const AFREntList<FRFACE>& faces);
  ~PlainCopy() { copy_.delete_body(); }
  PlainCopy(const PlainCopy&) = delete;
  PlainCopy& operator=(const PlainCopy&) = delete;

  const MOD_BODY& Body() const { return copy_; }
  /// Null for a blend that has gone.
  MOD_FACE Of(const MOD_FACE& face) const;
  AFREntList<FRFACE> Of(const AFREntList<FRFACE>& faces) const;
  AFREntList<FRFACE> Originals(const AFREntList<FRFACE>& copies) const;

 private:
  MOD_BODY copy_;
  MODENT_LIST originals_, copies_;  // in the same order
};
