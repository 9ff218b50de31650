#pragma once

#include "fr/modeler.h"

inline bool Coincide(const FRPosition& a, const FRPosition& b) {
  return POSEQ(a, b, FR_KERN_RESABS);
}
/// Also true of closed edges.
inline bool HasCoincidentEnds(const MOD_EDGE& edge) {
  return Coincide(edge.start_pos(), edge.end_pos());
}
inline bool HasCoincidentEnds(const MOD_COEDGE& coedge) {
  return Coincide(coedge.start_pos(), coedge.end_pos());
}
/// Of a curve between its limits.
inline bool IsClosed(const MOD_CURVE& curve) {
  FRInterval range;
  FRPosition start, end;
  if (!curve.getInterval(range)) return false;
  curve.eval_position(range.start_pt(), start);
  curve.eval_position(range.end_pt(), end);
  return Coincide(start, end);
}
/// Whether the curve passes through a point, within its limits.
inline bool PassesThrough(const MOD_CURVE& curve, const FRPosition& point, double tolerance) {
  FRPosition closest;
  return !curve.isNULL() && curve.GetClosestPoint(point, closest) && POSEQ(point, closest, tolerance);
}
