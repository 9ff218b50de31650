#pragma once

#include <Interface_Check.hxx>
#include <Interface_InterfaceModel.hxx>
#include <STEPControl_Reader.hxx>

/// Entities of the part are missing from the file that was read, or aren't what they should be. Open CASCADE crashes on
/// such files when it makes shapes of them. What only tells how the part is drawn may be wrong.
inline bool IsDamaged(const STEPControl_Reader& reader) {
  const Handle(Interface_InterfaceModel) model = reader.Model();
  if (model->GlobalCheck()->HasFailed()) return true;
  for (int i = 1; i <= model->NbEntities(); ++i)
    if (model->Check(i, true)->HasFailed() && model->Value(i)->IsKind("StepRepr_RepresentationItem")) return true;
  return false;
}
