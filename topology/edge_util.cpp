#include "fr/topology/edge_util.h"

#include "fr/topology/coedge_util.h"
#include "topology/utility_attributes.h"

mil_ed_convexity FREdgeUtil::GetMidConvexity(const MOD_EDGE& edge, double* angle) {
  FRUtilEdgeAttrib* const known = FindFRUtilEdgeAttrib(edge);
  if (!known) return edge.coedge().edge_mid_convexity(angle);
  const FRUtilEdgeAttrib::Answer& answer = known->GetAnswer(edge);
  if (angle) *angle = answer.angle;
  return answer.convexity;
}

FRConvexity FREdgeUtil::GetMidConvexityType(const MOD_EDGE& edge) {
  return ConvexityOf(GetMidConvexity(edge));
}

int FREdgeUtil::IsSmooth(const MOD_EDGE& edge) {
  return ::IsSmooth(GetMidConvexity(edge));
}

double FREdgeUtil::GetAngleBetweenFaces(const MOD_EDGE& edge) {
  const MOD_COEDGE coedge = edge.coedge();
  return FR_PI - FRCoedgeUtil::GetAngleBetweenFaces(coedge, coedge.partner());
}

void FREdgeUtil::SortEdgesBasedOnLength(AFREntList<FREDGE>& edges) {
  edges.Sort([](const MOD_EDGE& a, const MOD_EDGE& b) { return b.length() < a.length() - FR_RESABS ? -1 : 1; });
}
