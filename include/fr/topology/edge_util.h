#pragma once

#include "fr/foundation.h"
#include "fr/topology/convexity.h"

/// Edges that form one connected chain, in the order in which the chain grew.
class FR_API FREdgeRegion : public AFREntList<FREDGE> {
 public:
  explicit FREdgeRegion(const AFREntList<FREDGE>& edges) : AFREntList<FREDGE>(edges) {}
};

class FR_API FREdgeUtil {
 public:
  /// How the edge's faces meet at its middle and, when asked, at which angle. During a
  /// recognition run (FRUtilAttrib) each edge is worked out once.
  static mil_ed_convexity GetMidConvexity(const MOD_EDGE& edge, double* angle = nullptr);
  static FRConvexity GetMidConvexityType(const MOD_EDGE& edge);
  static int IsSmooth(const MOD_EDGE& edge);
  /// pi less the angle between the two faces' normals.
  static double GetAngleBetweenFaces(const MOD_EDGE& edge);

  /// Shortest first.
  static void SortEdgesBasedOnLength(AFREntList<FREDGE>& edges);

  /// Splits the edges into chains. Each grows from its first edge at both ends, so a branch
  /// becomes a chain of its own. The caller owns the regions.
  static int CreateEdgeRegions(const AFREntList<FREDGE>& edges, AFRList<FREdgeRegion*>& regions);
  static void DeleteEdgeRegions(AFRList<FREdgeRegion*>& regions);
};
