#include "modeler/transfer/solid_around.h"

#include <BRepBndLib.hxx>

#include "fr/values.h"

void SolidsAround::Add(const TopoDS_Shape& solid) {
  Solid added{solid, {}, nullptr};
  BRepBndLib::Add(solid, added.box, false);
  m_solids.push_back(std::move(added));
}

int SolidsAround::IndexOf(const gp_Pnt& point) {
  int innermost = -1;
  for (int i = 0; i < static_cast<int>(m_solids.size()); ++i) {
    Solid& solid = m_solids[i];
    const bool isLarger = innermost >= 0 && solid.box.SquareExtent() >= m_solids[innermost].box.SquareExtent();
    if (isLarger || solid.box.IsOut(point)) continue;
    if (!solid.places) solid.places = std::make_unique<BRepClass3d_SolidClassifier>(solid.shape);
    solid.places->Perform(point, FR_KERN_RESABS);
    if (solid.places->State() == TopAbs_IN) innermost = i;
  }
  return innermost;
}
