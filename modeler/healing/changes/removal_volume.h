#pragma once

#include <memory>

#include "fr/modeler.h"

/// Whether a solid may run through itself: it does where a face gained on one side what it lost on the other.
enum class Crossing { refused, allowed };

/// What a removal takes from a body or adds to it, as a solid. Before the faces go this notes them and the borders
/// around them. Afterwards the same surfaces have other borders, and the solid's faces follow from the difference: no
/// Boolean is needed, and nothing but the surroundings is looked at.
class RemovalVolume {
 public:
  explicit RemovalVolume(const MODENT_LIST& faces);
  ~RemovalVolume();
  RemovalVolume(const RemovalVolume&) = delete;
  RemovalVolume& operator=(const RemovalVolume&) = delete;

  /// How much the body gained; negative when it lost material.
  double Gained() const;
  /// Where the body changed. Empty when nothing is known of it.
  FRBox Room() const;
  /// Null when its faces don't close, or when the body gained material in one place and lost some in another.
  MOD_BODY Make(Crossing crossing = Crossing::refused) const;
  /// The pieces by which the faces around the gap grew, as sheets that look the way these do. Null when one of them
  /// shrank somewhere.
  MOD_BODY MakeGrowth() const;

 private:
  struct Before;
  std::unique_ptr<Before> m_before;
};
