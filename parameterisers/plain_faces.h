#pragma once

#include "fr/foundation.h"
#include "suppression/undo_mark.h"

/// Faces as they are without the marked fillets and chamfers around them: they meet in sharp edges. Their body gets
/// the blends back when this ends.
class PlainFaces {
 public:
  explicit PlainFaces(const AFREntList<FRFACE>& faces);
  PlainFaces(const PlainFaces&) = delete;
  PlainFaces& operator=(const PlainFaces&) = delete;

  const AFREntList<FRFACE>& Get() const { return m_faces; }

 private:
  const FRUndoMark m_undo;
  AFREntList<FRFACE> m_faces;
};
