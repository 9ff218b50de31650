#pragma once

#include <Interface_Check.hxx>
#include <Interface_InterfaceModel.hxx>
#include <STEPControl_Reader.hxx>
#include <StepGeom_CartesianPoint.hxx>
#include <StepGeom_Curve.hxx>
#include <StepGeom_Pcurve.hxx>
#include <StepRepr_DefinitionalRepresentation.hxx>
#include <StepRepr_RepresentationItem.hxx>
#include <StepShape_VertexPoint.hxx>
#include <cmath>

/// Farther away than any part goes, or no number.
inline bool IsOutOfReach(const StepGeom_CartesianPoint& point) {
  for (int i = 1; i <= point.NbCoordinates(); ++i)
    if (!(std::fabs(point.CoordinatesValue(i)) < 1e12)) return true;
  return false;
}

/// A point out of reach, or a vertex that isn't in space: at a point of the parameter plane, for instance.
inline bool IsNowhere(const Handle(Standard_Transient) & entity) {
  if (const auto point = Handle(StepGeom_CartesianPoint)::DownCast(entity)) return IsOutOfReach(*point);
  const auto vertex = Handle(StepShape_VertexPoint)::DownCast(entity);
  if (vertex.IsNull()) return false;
  const auto point = Handle(StepGeom_CartesianPoint)::DownCast(vertex->VertexGeometry());
  return point.IsNull() || point->NbCoordinates() != 3;
}

/// A curve in a face's parameters that is something else.
inline bool IsNoCurve(const Handle(Standard_Transient) & entity) {
  const auto curve = Handle(StepGeom_Pcurve)::DownCast(entity);
  if (curve.IsNull()) return false;
  const Handle(StepRepr_DefinitionalRepresentation) held = curve->ReferenceToCurve();
  return held.IsNull() || held->NbItems() < 1 || Handle(StepGeom_Curve)::DownCast(held->ItemsValue(1)).IsNull();
}

/// Entities of the part are missing from the file that was read, or aren't what they should be. Open CASCADE crashes on
/// such files when it makes shapes of them. What only tells how the part is drawn may be wrong.
inline bool IsDamaged(const STEPControl_Reader& reader) {
  const Handle(Interface_InterfaceModel) model = reader.Model();
  if (model->GlobalCheck()->HasFailed()) return true;
  for (int i = 1; i <= model->NbEntities(); ++i) {
    const Handle(Standard_Transient) entity = model->Value(i);
    if (IsNowhere(entity) || IsNoCurve(entity)) return true;
    if (model->Check(i, true)->HasFailed() && entity->IsKind("StepRepr_RepresentationItem")) return true;
  }
  return false;
}
