#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Finds the faces of an extruded feature from one of them. A blind feature grows from its end face, the
/// floor of a pocket or the cap of a boss, a through one from the opening that it makes in a face. Marked
/// fillets and chamfers count as the sharp edges that they replaced.
class FR_API TXPExtrudeRecognizer {
  using Faces = AFREntList<FRFACE>;

 public:
  virtual ~TXPExtrudeRecognizer() = default;

  // A `cut` of 0 means a boss. Both append the feature's faces, the end face in front, and the faces around
  // it; 0 when the picked face belongs to no such feature.
  int RecognizeBlindPocket(const MOD_FACE& picked, int cut, Faces& feature, Faces& others) const;
  int RecognizeThroughPocket(const MOD_FACE& picked, int cut, Faces& feature, Faces& others) const;
  /// Appends those of the faces that can't be walls of an extrusion along the axis.
  void GetNonExtrudeSpuriousFeatureFaces(const FRUnitVector& axis, const Faces& faces, Faces& spurious) const;
};
