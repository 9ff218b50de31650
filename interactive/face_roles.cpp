#include "interactive/face_roles.h"

#include "fr/interactive/utils.h"

void FaceRoles::FindSharedFaces() {
  created = created_shell;
  created.AddUniqueList(created_end);
  Faces supports = support_end, goingOn;
  supports.AddUniqueList(support_shell);
  InterAFRUtils::GetVirtualFaces(created, supports, {}, &goingOn);
  for (const FRFACE& face : goingOn) {
    if (created_shell.Remove(face)) shared_shell.AddUnique(face);
    if (created_end.Remove(face)) shared_end.AddUnique(face);
    created.Remove(face);
  }
}

void FaceRoles::StoreIn(IfrFeature& feature) const {
  feature.SetCreatedFaces(created);
  feature.SetCreatedShellFaces(created_shell);
  feature.SetCreatedEndFaces(created_end);
  feature.SetSupportShellFaces(support_shell);
  feature.SetSupportEndFaces(support_end);
  feature.SetSharedShellFaces(shared_shell);
  feature.SetSharedEndFaces(shared_end);
}
