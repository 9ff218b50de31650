#pragma once

#include <TopoDS_Shape.hxx>
#include <gp_Ax1.hxx>
#include <vector>

/// Puts surfaces that turn round one axis, but for rounding, exactly on it. Only then does Open CASCADE find the
/// circles in which they meet at once. Else it walks along them, and where the two touch, as a round and a bore do,
/// that takes it minutes and yields hundreds of splinters.
class SharedAxes {
 public:
  /// Changes the geometry of the shape's faces, which must belong to nobody else.
  void PutOn(const TopoDS_Shape& shape);

 private:
  std::vector<gp_Ax1> m_axes;
};
