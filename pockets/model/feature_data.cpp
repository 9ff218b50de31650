/*
 * Fills the caller's list afresh from two lists, adding from the second only what is new.
 */
#include "pockets/model/feature_data.h"

void McPocketFeatureData::GetVirtualFaces(Faces& faces) const {
  faces = VirtualShellFaces;
  faces.AddUniqueList(VirtualOpenShellFaces);
}

void McPocketFeatureData::GetSharedEndFaces(Faces& faces) const {
  faces = SharedEndFaces2;
  faces.AddUniqueList(SharedEndFaces1);
}
