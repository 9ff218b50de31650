#pragma once

#include "fr/topology/pocket_feature.h"

// The faces of a pocket-like feature as its measures need them.

using PocketFaces = AFREntList<FRFACE>;

inline PocketFaces Without(PocketFaces faces, const PocketFaces& others) {
  return faces.RemoveList(others);
}
inline PocketFaces Union(PocketFaces faces, const PocketFaces& others) {
  return faces.AddUniqueList(others);
}

inline PocketFaces CreatedEnds(const FRUtilPocketFeature& feature) {
  return Without(feature.GetCreatedEndFaces(), feature.GetEndFilletFaces());
}
inline PocketFaces SharedEnds(const FRUtilPocketFeature& feature) {
  return Without(feature.GetSharedEndFaces(), feature.GetEndFilletFaces());
}
inline PocketFaces CreatedWalls(const FRUtilPocketFeature& feature) {
  return Without(feature.GetCreatedShellFaces(), feature.GetShellFilletFaces());
}
/// Created, shared and rounded ones.
inline PocketFaces AllWalls(const FRUtilPocketFeature& feature) {
  return Union(Union(feature.GetCreatedShellFaces(), feature.GetSharedShellFaces()), feature.GetShellFilletFaces());
}

/// Null without a planar face.
FRUnitVector FirstPlanarNormal(const PocketFaces& faces);
