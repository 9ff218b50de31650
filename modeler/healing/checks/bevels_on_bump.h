#pragma once

#include "modeler/healing/requests/face_groups.h"

/// The bevels and rounds at the edges of a bump's walls. When only the walls go, nothing holds these: they run on until
/// they meet, and the bump ends in a ridge, or leaves a rod in the air, instead of going.
class BevelsOnBump {
 public:
  explicit BevelsOnBump(const FaceGroup& walls);
  bool HaveRunOn() const;

 private:
  struct Bevel {
    MOD_FACE face;
    double area, border;  // along the walls

    bool HasGrown(double times) const;
  };
  std::vector<Bevel> m_bevels, m_rounds;
  double m_border = 0;  // of the walls
};
