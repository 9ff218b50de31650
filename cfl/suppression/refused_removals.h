#pragma once

#include <array>
#include <set>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Faces that couldn't be removed, which is long work to find out again. The answer holds as long as the
/// edges of the faces and of those around them run as they did.
class RefusedRemovals {
 public:
  void Add(const AFREntList<FRFACE>& faces) { m_layouts.insert(LayoutOf(faces)); }
  bool Contains(const AFREntList<FRFACE>& faces) const {
    return !m_layouts.empty() && m_layouts.count(LayoutOf(faces)) != 0;
  }

 private:
  using Points = std::vector<std::array<double, 3>>;
  /// The faces' own edges tell them from others between the same neighbours.
  struct Layout {
    Points own, around;
    bool operator<(const Layout& other) const { return own != other.own ? own < other.own : around < other.around; }
  };

  static Layout LayoutOf(const AFREntList<FRFACE>& faces);

  std::set<Layout> m_layouts;
};
