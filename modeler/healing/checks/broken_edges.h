#pragma once

#include "modeler/healing/requests/face_groups.h"

/// The chamfers at the edges of a hollow, and the patches where they meet. When only the hollow's faces go, nothing
/// holds these: they run on into it until they meet, and leave a V where it was, or a ditch where it ends below them.
class BrokenEdges {
 public:
  explicit BrokenEdges(const FaceGroup& gone);
  /// They stand round what is left of the hollow, or cut off a corner that nobody had seen.
  bool AreLeftAlone() const;

 private:
  struct Break {
    MOD_FACE face;
    double size, width, mostInnerCorners;
    double leftOpen;  // how much of the gap lies outside of it. Little where a relief is cut into the bottom of a V.
  };
  std::vector<Break> m_breaks;
};
