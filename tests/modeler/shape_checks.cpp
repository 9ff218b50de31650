#include "tests/modeler/shape_checks.h"

#include <BRepCheck_Analyzer.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>

#include "fr/occt.h"

double OcctVolumeOf(const TopoDS_Shape& shape) {
  GProp_GProps properties;
  BRepGProp::VolumeProperties(shape, properties, 1e-8);
  return properties.Mass();
}

double OcctVolumeOf(const MOD_BODY& body) {
  return OcctVolumeOf(ShapeFromBody(body));
}

bool IsValid(const MOD_BODY& body) {
  const TopoDS_Shape shape = ShapeFromBody(body);
  return !shape.IsNull() && BRepCheck_Analyzer(shape).IsValid();
}
