/*
 * Picks one of a face's two families of parameter lines by its angle to an edge, and tests whether
 * curves run parallel. Both FindSweepDirection overloads measure at the start of a coedge through
 * DeviationsAt and compare the two angles, but with opposite preference: without a given edge the
 * line turned farther away wins, with one the line closer to it.
 */
#include <cmath>

#include "fr/profiles/sweep_parameterizer.h"
#include "fr/topology/curve_util.h"

FRSweepParameterizer::~FRSweepParameterizer() = default;

namespace {

/// How far the face's two parameter lines through a point turn away from a direction there.
struct Deviations {
  double ofConstantU = 0, ofConstantV = 0;
};

int DeviationsAt(const MOD_FACE& face, const FRPosition& point, const FRUnitVector& direction, Deviations& found) {
  const MOD_SURFACE surface = face.geometry();
  double u = 0, v = 0;
  surface.param(point, u, v);
  const auto deviation = [&](const MOD_CURVE& line, double& angle) {
    double t = 0;
    FRUnitVector tangent;
    if (line.isNULL() || !line.GetParam(point, t) || !line.GetTangent(t, tangent)) return 0;
    // The absolute value makes a tangent and its reverse count alike, so a line that runs against
    // the direction gives 0 and not pi. The largest angle is a right angle.
    angle = std::acos(std::abs(tangent % direction));
    return 1;
  };
  return deviation(surface.getConstParamCurve(MIL_PARAM_ENUM::constantU, u), found.ofConstantU) &&
         deviation(surface.getConstParamCurve(MIL_PARAM_ENUM::constantV, v), found.ofConstantV);
}

}  // namespace

int FRSweepParameterizer::FindSweepDirection(const MOD_FACE& face, int& family) const {
  const MOD_COEDGE first = face.external_loop().start();
  Deviations from;
  if (!DeviationsAt(face, first.start_pos(), first.start_dir(), from)) return 0;
  // Angles of 1.5 for constant u and 0.1 for constant v give 0. Equal angles favour neither line
  // and give -2, still with a return of 1.
  family = from.ofConstantU > from.ofConstantV ? 0 : from.ofConstantV > from.ofConstantU ? 1 : -2;
  return 1;
}

int FRSweepParameterizer::FindSweepDirection(const MOD_FACE& face, const MOD_EDGE& edge, int& family) const {
  const MOD_COEDGE along = edge.coedge();
  Deviations from;
  if (!DeviationsAt(face, along.start_pos(), along.start_dir(), from)) return 0;
  // The smaller angle wins here, so the same 1.5 and 0.1 give 1.
  family = from.ofConstantU < from.ofConstantV ? 0 : from.ofConstantV < from.ofConstantU ? 1 : -2;
  return 1;
}

int FRSweepParameterizer::CompareIfCurvesParallel(const MODENT_LIST& curves, double tolerance) const {
  // Only neighbours in the list are compared, so its order matters. Fewer than two curves pass.
  for (int i = 0; i + 1 < curves.num_ents(); ++i) {
    double offset = 0;
    if (!FRCurveUtil::AreCurvesOffset(MOD_CURVE(curves[i]), MOD_CURVE(curves[i + 1]), offset, tolerance)) return 0;
  }
  return 1;
}

int FRSweepParameterizer::CompareIfCurvesParallel(const MODENT_LIST& curves, double tolerance,
                                                  const MODENT_LIST& across) const {
  for (int i = 0; i + 1 < curves.num_ents(); ++i) {
    double offset = 0;
    if (!FRCurveUtil::AreCurvesOffset(MOD_CURVE(curves[i]), MOD_CURVE(curves[i + 1]), offset, across, tolerance))
      return 0;
  }
  return 1;
}
