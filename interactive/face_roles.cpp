#include "interactive/face_roles.h"

#include "fr/interactive/utils.h"

void FaceRoles::FindSharedFaces() {
  created = createdShell;
  created.AddUniqueList(createdEnd);
  Faces supports = supportEnd, goingOn;
  supports.AddUniqueList(supportShell);
  InterAFRUtils::GetVirtualFaces(created, supports, {}, &goingOn);
  for (const FRFACE& face : goingOn) {
    if (createdShell.Remove(face)) sharedShell.AddUnique(face);
    if (createdEnd.Remove(face)) sharedEnd.AddUnique(face);
    created.Remove(face);
  }
}

void FaceRoles::StoreIn(IfrFeature& feature) const {
  feature.SetCreatedFaces(created);
  feature.SetCreatedShellFaces(createdShell);
  feature.SetCreatedEndFaces(createdEnd);
  feature.SetSupportShellFaces(supportShell);
  feature.SetSupportEndFaces(supportEnd);
  feature.SetSharedShellFaces(sharedShell);
  feature.SetSharedEndFaces(sharedEnd);
}
