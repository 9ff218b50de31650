/*
 * Evaluates where a coedge's point lies on its face and how the face is oriented and curved there,
 * and compares the coedge's tangent with the principal and parameter directions to tell which of
 * them it follows.
 */
#include "cfl/cache/edge_point_frame.h"

#include <cmath>

bool CflEdgePointFrame::RunsAlongFirst() const {
  return std::abs(tangent % direction1) > std::abs(tangent % direction2);
}

int CflEdgePointFrame::GetIsoDirection() const {
  return std::abs(tangent % uDirection) > std::abs(tangent % vDirection) ? 1 : 2;
}

FRVector CflEdgePointFrame::GetParameterTangent() const {
  return normalise(FRVector(tangent % uDirection, tangent % vDirection, 0));
}

void CflEvalEdgePointFrame(const MOD_COEDGE& coedge, double parameter, CflEdgePointFrame& frame) {
  if (coedge.isNULL()) return;
  const MOD_FACE face = coedge.owner_face();
  const MOD_SURFACE surface = face.geometry();
  coedge.GetParamInfo2(parameter, frame.position, frame.tangent);
  coedge.GetSurfaceParams(parameter, frame.u, frame.v);
  surface.EvalAtUVParam(frame.u, frame.v, frame.direction1, frame.curvature1, frame.direction2, frame.curvature2,
                        frame.normal);
  surface.eval_UVparam_deriv(frame.u, frame.v, &frame.position, &frame.uDirection, &frame.vDirection, &frame.normal);
  // Must follow both evaluations, since each writes the surface's normal; on a reversed face the
  // normal and the curvatures change sign together.
  if (!face.sense()) {
    frame.curvature1 = -frame.curvature1;
    frame.curvature2 = -frame.curvature2;
    frame.normal = -frame.normal;
  }
  frame.computed = true;
}

void CflEvalMidPointFrame(const MOD_COEDGE& coedge, CflEdgePointFrame& frame) {
  // The null test has to come before mid_param is asked for. The frame then stays uncomputed.
  if (!coedge.isNULL()) CflEvalEdgePointFrame(coedge, coedge.mid_param(), frame);
}
