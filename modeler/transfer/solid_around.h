#pragma once

#include <BRepClass3d_SolidClassifier.hxx>
#include <Bnd_Box.hxx>
#include <TopoDS_Shape.hxx>
#include <memory>
#include <vector>

/// Tells in which of some solids a void lies. Castings come with dozens of voids, so each solid is made ready once, and
/// only when a void may lie in it.
class SolidsAround {
 public:
  void Add(const TopoDS_Shape& solid);
  /// The index of the innermost solid round the point, in the order in which they were added; -1 when there is none.
  int IndexOf(const gp_Pnt& point);

 private:
  struct Solid {
    TopoDS_Shape shape;
    Bnd_Box box;
    std::unique_ptr<BRepClass3d_SolidClassifier> places;
  };
  std::vector<Solid> m_solids;
};
