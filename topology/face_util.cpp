#include "fr/topology/face_util.h"

#include "fr/topology/edge_util.h"
#include "topology/periods.h"
#include "topology/utility_attributes.h"

namespace {

void AddCoedges(const MODENT_LIST& coedges, FRConvexity wanted, MODENT_LIST* out) {
  for (int i = 0; out && i < coedges.num_ents(); ++i) {
    if (FREdgeUtil::GetMidConvexityType(MOD_COEDGE(coedges[i]).edge()) == wanted) out->add(coedges[i]);
  }
}

void AddCoedges(const MOD_FACE& face, FRConvexity wanted, MODENT_LIST* first, MODENT_LIST* second) {
  FaceCoedges own;
  const FaceCoedges& coedges = CoedgesOf(face, own);
  AddCoedges(coedges.external, wanted, first);
  AddCoedges(coedges.inner, wanted, second);
}

int IsRightAngle(double angle) {
  const double rest = std::fmod(angle, 2 * FR_PI);
  return std::fabs(rest - FR_PI / 2) < FR_RESABS || std::fabs(rest - 3 * FR_PI / 2) < FR_RESABS;
}

void AddParameterCurves(const MOD_SURFACE& surface, MIL_PARAM_ENUM kind, double low, double high, int count,
                        MODENT_LIST& curves) {
  if (std::fabs(low) < FR_KERN_RESABS) low = 0.0;
  for (int i = 0; i < count; ++i) {
    curves.add(surface.getConstParamCurve(kind, low + i * std::fabs(high - low) / count));
  }
}

/// The turn that brings a parameter nearer to the face's bounds when it lies outside them.
double TurnInto(double low, double high, double value, double period) {
  if (!period) return 0.0;
  if (value < low - FR_RESABS && std::fabs(value + period - high) < std::fabs(low - value)) return period;
  if (value > high + FR_RESABS && std::fabs(low - value + period) < std::fabs(value - high)) return -period;
  return 0.0;
}

int IsAtAnEnd(double value, const FRInterval& range) {
  return std::fabs(value - range.low()) < FR_RESABS || std::fabs(value - range.high()) < FR_RESABS;
}

}  // namespace

void FRFaceUtil::GetAllCoedges(const MOD_FACE& face, MODENT_LIST* first, MODENT_LIST* second) {
  FaceCoedges own;
  const FaceCoedges& coedges = CoedgesOf(face, own);
  if (first) first->add(coedges.external);
  if (second) second->add(coedges.inner);
}

void FRFaceUtil::GetConcaveCoedges(const MOD_FACE& face, MODENT_LIST* first, MODENT_LIST* second) {
  AddCoedges(face, FRConvexity::concave, first, second);
}

void FRFaceUtil::GetConvexCoedges(const MOD_FACE& face, MODENT_LIST* first, MODENT_LIST* second) {
  AddCoedges(face, FRConvexity::convex, first, second);
}

int FRFaceUtil::CheckInnerLoopOfFaceForProtusions(const MOD_FACE& face) {
  FaceCoedges own;
  const MODENT_LIST& inner = CoedgesOf(face, own).inner;
  for (const MOD_COEDGE coedge : inner) {
    if (FREdgeUtil::GetMidConvexityType(coedge.edge()) != FRConvexity::convex) return 1;
  }
  return 0;
}

mil_surf_type FRFaceUtil::GetSimplifiedSurfaceType(const MOD_FACE& face) {
  const MOD_SURFACE surface = face.geometry();
  if (surface.isNULL()) return mil_surf_type::none;
  const mil_surf_type type = surface.type();
  return type == mil_surf_type::general ? face.analytic_type() : type;
}

int FRFaceUtil::IsDegenerate(const MOD_FACE& face) {
  MODENT_LIST loops;
  face.all_loops(loops);
  for (const MOD_LOOP loop : loops) {
    if (IsDegenerate(loop)) return 1;
  }
  return 0;
}

int FRFaceUtil::IsDegenerate(const MOD_LOOP& loop) {
  MODENT_LIST coedges, vertices;
  loop.all_coedges(coedges);
  for (const MOD_COEDGE coedge : coedges) {
    const MOD_EDGE edge = coedge.edge();
    vertices.add(edge.start_vertex());
    vertices.add(edge.end_vertex());
  }
  const int isClosedEdge = coedges.num_ents() == 1 && vertices.num_ents() == 0;
  return !isClosedEdge && coedges.num_ents() != vertices.num_ents();
}

int FRFaceUtil::AreAllSideFacesVertical(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.loop().all_coedges(coedges);
  for (const MOD_COEDGE coedge : coedges) {
    double angle = 0.0;
    FREdgeUtil::GetMidConvexity(coedge.edge(), &angle);
    if (!IsRightAngle(angle)) return 0;
  }
  return 1;
}

int FRFaceUtil::generateUVCurvesfromFace(const MOD_FACE& face, int uCount, int vCount, MODENT_LIST& uCurves,
                                         MODENT_LIST& vCurves) {
  constexpr int kMostCurves = 100000;  // each takes memory
  if ((uCount == 0 && vCount == 0) || std::max(uCount, vCount) > kMostCurves) return 0;
  double bounds[4] = {};
  face.GetUVBounds(bounds);
  const MOD_SURFACE surface = face.geometry();
  AddParameterCurves(surface, MIL_PARAM_ENUM::constantU, bounds[0], bounds[1], uCount, uCurves);
  AddParameterCurves(surface, MIL_PARAM_ENUM::constantV, bounds[2], bounds[3], vCount, vCurves);
  return 1;
}

int FRFaceUtil::GetSurfaceParam(const MOD_FACE& face, const FRPosition& point, double uv[2]) {
  if (!uv) return 0;
  const MOD_SURFACE surface = face.geometry();
  surface.param(point, uv[0], uv[1]);
  double bounds[4] = {};
  face.GetUVBounds(bounds);
  const Periods periods = PeriodsOf(surface);
  const double turnU = TurnInto(bounds[0], bounds[1], uv[0], periods.u);
  const double turnV = TurnInto(bounds[2], bounds[3], uv[1], periods.v);
  if (!turnU && !turnV) return 1;

  uv[0] += turnU;
  uv[1] += turnV;
  FRParBox range;
  surface.getUVRange(range);
  return (!turnU || IsAtAnEnd(uv[0], range.u_range())) && (!turnV || IsAtAnEnd(uv[1], range.v_range()));
}
