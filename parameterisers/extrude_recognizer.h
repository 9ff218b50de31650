#pragma once

#include "fr/parameterisers/extrude.h"

/// Finds the faces of an extruded feature from one of them. A blind feature grows from its end face, a
/// through one from the opening that it makes in a face.
class TXPExtrudeRecognizer {
  using Faces = AFREntList<FRFACE>;

 public:
  explicit TXPExtrudeRecognizer(TXPExtrudeType type) : is_boss_(type == TXP_BOSS) {}

  int RecognizeBlindPocket(const MOD_FACE& picked, Faces& feature, Faces& others) const;
  int RecognizeThroughPocket(const MOD_FACE& picked, Faces& feature, Faces& others) const;

 private:
  /// Neighbours by how the feature bends there: towards its walls, and towards what lies around it.
  struct Neighbours {
    Faces inwards, outwards;
  };
  Neighbours NeighboursOf(const Faces& faces) const;
  MOD_FACE FindEndFace(const MOD_FACE& picked) const;
  /// An end face with blends alone around it that lean on edges.
  int RecognizeCliffPocket(const MOD_FACE& end, Faces& feature, Faces& others) const;
  MOD_LOOP FindOpening(const MOD_FACE& picked) const;
  bool LeadsOut(const MOD_COEDGE& coedge) const;

  const bool is_boss_;
};

/// Whether the face can't be a wall of an extrusion along the axis.
bool IsSpurious(const MOD_FACE& face, const FRUnitVector& axis);
