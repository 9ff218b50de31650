#pragma once

#include "fr/interactive/records.h"

/// Which part each face around a feature plays.
struct FaceRoles {
  using Faces = AFREntList<FRFACE>;

  Faces created_shell, created_end;
  Faces support_shell, support_end;
  Faces shared_shell, shared_end;
  Faces created;

  /// Moves created faces that also border a face outside the feature and its supports to the shared
  /// ones, and lists the others.
  void FindSharedFaces();
  void StoreIn(IfrFeature& feature) const;
};
