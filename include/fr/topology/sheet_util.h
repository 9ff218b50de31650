#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Turns the faces of a sheet into as few as possible.
class FR_API FRSimplifyTopology {
 public:
  /// Merges the faces of each connected patch. A sheet that ends with one face gets its surface
  /// extended. 0 leaves the body as it was.
  static int SimplifySheetBody(MOD_BODY& sheet);
  /// Removes the edges between the faces, and the vertices that this leaves useless on the
  /// border. `remaining` receives the faces left. 0 may leave the job half done, for the caller
  /// to roll back.
  static int MergeFacesOfRegion(const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& remaining);
};

class FR_API FRSheetUtil {
 public:
  /// The part of the sheet inside the box; 0 when they do not meet.
  static int GetBoxSheetIntersection(const FRBox& box, const MOD_BODY& sheet, MOD_BODY& result);
};
