#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Faces as they are without the marked fillets and chamfers around them: on a copy of their body, on which
/// they meet in sharp edges. Where nothing is marked, they are the faces themselves.
class PlainFaces {
 public:
  explicit PlainFaces(const AFREntList<FRFACE>& faces);
  ~PlainFaces() { m_copy.delete_body(); }
  PlainFaces(const PlainFaces&) = delete;
  PlainFaces& operator=(const PlainFaces&) = delete;

  const AFREntList<FRFACE>& Get() const { return m_faces; }

 private:
  void TakeBlendsOff();

  MOD_BODY m_copy;
  AFREntList<FRFACE> m_faces;
};
