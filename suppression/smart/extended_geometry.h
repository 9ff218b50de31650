#pragma once

#include "suppression/smart/run.h"

/// Lets the faces around the hole reach across it, and works out along which curves its
/// external edges will run there.
int ExtendSurfaces(FRSmartRun& run, FRLoopHole& hole);

/// The curve that an edge will have. A trailing edge has its own already.
FREdgeCurve GetExternalEdgeGeometry(const FRSmartRun& run, const MOD_EDGE& edge, bool trailing);
inline FREdgeCurve GetExternalEdgeGeometry(const FRSmartRun& run, const FRExternalEdge& edge) {
  return GetExternalEdgeGeometry(run, edge.GetEdge(), edge.trailing);
}

/// Puts a new edge that leaves the external edge's vertex on that edge's curve; ahead of the
/// vertex or, with `ahead` false, back over the edge.
int ComputeExtendedEdgeGeometry(const FRSmartRun& run, const MOD_EDGE& newEdge, const FRExternalEdge& continued,
                                const MOD_VERTEX& start, bool ahead);

/// Curves on both faces through a point that they share.
struct FRSharpCurves {
  std::vector<MOD_CURVE> curves;
  bool iso = false;  // parameter lines, as the faces are tangent there
};
FRSharpCurves ComputeSharpEdgeGeometry(const FRSmartRun& run, const MOD_FACE& face1, const MOD_FACE& face2,
                                       const FRPosition& point);
