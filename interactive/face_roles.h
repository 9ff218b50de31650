#pragma once

#include "fr/interactive/records.h"

/// Which part each face around a feature plays.
struct FaceRoles {
  using Faces = AFREntList<FRFACE>;

  Faces createdShell, createdEnd;
  Faces supportShell, supportEnd;
  Faces sharedShell, sharedEnd;
  Faces created;

  /// Moves created faces that also border a face outside the feature and its supports to the shared
  /// ones, and lists the others.
  void FindSharedFaces();
  void StoreIn(IfrFeature& feature) const;
};
