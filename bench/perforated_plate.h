#pragma once

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <cmath>
#include <gp_Circ.hxx>
#include <gp_Pln.hxx>

#include "fr/occt.h"

/// A plate, 5 thick, with round holes of diameter 6, 10 apart; the first at the origin. Its
/// two large faces carry as many loops as it has holes.
inline TopoDS_Shape PerforatedPlate(int holes) {
  const int columns = static_cast<int>(std::ceil(std::sqrt(holes)));
  BRepBuilderAPI_MakeFace face(gp_Pln(), -5, 10. * columns, -5, 10. * columns);
  for (int i = 0; i < holes; ++i) {
    const gp_Pnt centre(10 * (i % columns), 10 * (i / columns), 0);
    face.Add(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(centre, -gp::DZ()), 3))));
  }
  return BRepPrimAPI_MakePrism(face.Face(), gp_Vec(0, 0, 5));
}
