#include "fr/topology/coedge_util.h"

namespace {

double ParameterAt(const MOD_COEDGE& coedge, double fraction) {
  double start = 0.0, end = 0.0;
  coedge.start_end_params_pos(start, end);
  return start + (end - start) * fraction;
}

/// On the coedge and on the surface of its face.
struct PointOnFace {
  PointOnFace(const MOD_COEDGE& coedge, double fraction) {
    const double t = ParameterAt(coedge, fraction);
    coedge.GetParamInfo2(t, point, tangent);
    coedge.GetSurfaceParams(t, u, v);
  }
  FRPosition point;
  FRUnitVector tangent;
  double u = 0.0, v = 0.0;
};

FRCoedgeParam Evaluated(const MOD_SURFACE& surface, double u, double v, const FRPosition& point,
                        const FRUnitVector& tangent) {
  FRSurfParam at;
  FRSurfaceUtil::GetSurfaceParam(surface, 2, {u, v}, &at);
  return {{u, point, tangent}, at};
}

}  // namespace

void FRCoedgeUtil::GetCoedgeParam(const MOD_COEDGE& coedge, double fraction, FRCoedgeParam* out) {
  if (coedge.isNULL() || !out) return;
  const PointOnFace at(coedge, fraction);
  *out = Evaluated(coedge.owner_face().geometry(), at.u, at.v, at.point, at.tangent);
}

void FRCoedgeUtil::GetCoedgeParam(const MOD_COEDGE& coedge, double parameter, const MOD_FACE& face,
                                  FRCoedgeParam* out) {
  if (coedge.isNULL() || !out) return;
  FRPosition point;
  FRUnitVector tangent;
  double u = 0.0, v = 0.0;
  coedge.extract_info(parameter, point, tangent);
  const MOD_SURFACE surface = face.geometry();
  surface.param(point, u, v);
  *out = Evaluated(surface, u, v, point, tangent);
}

void FRCoedgeUtil::GetCoedgeMidParam(const MOD_COEDGE& coedge, FRCoedgeParam* out) {
  GetCoedgeParam(coedge, 0.5, out);
}

void FRCoedgeUtil::GetCoedgeCrvts(const MOD_COEDGE& coedge, double fraction, FRCoedgeCrvt* out) {
  if (coedge.isNULL() || !out) return;
  const PointOnFace at(coedge, fraction);
  const MOD_FACE face = coedge.owner_face();
  FRUnitVector axis1, axis2, normal;
  double crvt1 = 0.0, crvt2 = 0.0;
  face.geometry().EvalAtUVParam(at.u, at.v, axis1, crvt1, axis2, crvt2, normal);
  const double outward = face.sense() ? 1.0 : -1.0;
  *out = {at.point, at.tangent, {outward * crvt1, axis1, outward * crvt2, axis2}};
}

int FRCoedgeUtil::CheckIsoParametericCoedge(const MOD_COEDGE& coedge, double& value, MIL_PARAM_ENUM& which,
                                            double tolerance) {
  FRCoedgeParam middle;
  GetCoedgeMidParam(coedge, &middle);
  if (!middle.valid()) return 0;

  const double alongU = std::fabs(middle.tangent() % middle.UDirection());
  const double alongV = std::fabs(middle.tangent() % middle.VDirection());
  const auto isOne = [&](double cosine) { return std::fabs(cosine - 1) < tolerance; };
  if (alongU < tolerance || isOne(alongV)) {
    which = MIL_PARAM_ENUM::constantU;
    value = middle.ParamU();
    return 1;
  }
  if (alongV < tolerance || isOne(alongU)) {
    which = MIL_PARAM_ENUM::constantV;
    value = middle.ParamV();
    return 1;
  }
  return 0;
}

double FRCoedgeUtil::GetAngleBetweenFaces(const MOD_COEDGE& c1, const MOD_COEDGE& c2) {
  FRUnitVector normal2 = c2.mid_norm();
  // The middles of two round edges needn't lie abreast.
  if (c2 != c1.partner()) {
    FRPosition nearest;
    double t = 0.0;
    c2.edge().getClosestPointOn(c1.mid_pos(), nearest, &t);
    normal2 = c2.param_norm(t);
  }
  double angle = 0.0;
  c1.mid_norm().angle(normal2, angle);
  return angle;
}

void FRCoedgeUtil::SortCoedgesBasedOnLength(AFREntList<FRCOEDGE>& coedges) {
  coedges.Sort([](const MOD_COEDGE& a, const MOD_COEDGE& b) { return b.length() > a.length() + FR_RESABS ? -1 : 1; });
}
