#include "modeler/boundary/coedge_samples.h"
#include "modeler/boundary/extremes.h"
#include "modeler/records/guarded.h"
#include "modeler/records/walk.h"

// A coedge as callers see it. While bodies are shown reversed, a coedge runs the other way:
// start and end, next and previous are exchanged, tangents and normals turned.

namespace {

bool Reversed() {
  return !controls.bodySense;
}

FRUnitVector Seen(const FRUnitVector& direction) {
  return Reversed() ? -direction : direction;
}

const CoEdgeFacts::Sample* SeenSample(const MOD_COEDGE& handle, Place place) {
  const MDLCoEdge* coedge = Live(handle);
  if (!coedge) return nullptr;
  if (Reversed() && place != Place::middle) place = place == Place::start ? Place::end : Place::start;
  return &SampleAt(coedge, place);
}

FRPosition PointOf(const CoEdgeFacts::Sample* sample) {
  return sample ? sample->point : FRPosition();
}
FRUnitVector TangentOf(const CoEdgeFacts::Sample* sample) {
  return sample ? Seen(sample->tangent) : FRNullUnitVector;
}
FRUnitVector NormalOf(const CoEdgeFacts::Sample* sample) {
  return sample ? Seen(sample->normal) : FRNullUnitVector;
}

}  // namespace

// ---- topology

MOD_COEDGE MOD_COEDGE::partner() const {
  const MDLCoEdge* coedge = Live(*this);
  return MOD_COEDGE(coedge ? Across(coedge) : nullptr);
}
MOD_COEDGE MOD_COEDGE::next() const {
  const MDLCoEdge* coedge = Live(*this);
  return MOD_COEDGE(!coedge ? nullptr : Reversed() ? coedge->previous : coedge->next);
}
MOD_COEDGE MOD_COEDGE::previous() const {
  const MDLCoEdge* coedge = Live(*this);
  return MOD_COEDGE(!coedge ? nullptr : Reversed() ? coedge->next : coedge->previous);
}
MOD_EDGE MOD_COEDGE::edge() const {
  const MDLCoEdge* coedge = Live(*this);
  return MOD_EDGE(coedge ? coedge->edge : nullptr);
}
MOD_LOOP MOD_COEDGE::loop() const {
  const MDLCoEdge* coedge = Live(*this);
  return MOD_LOOP(coedge ? coedge->loop : nullptr);
}
MOD_FACE MOD_COEDGE::owner_face() const {
  const MDLCoEdge* coedge = Live(*this);
  return MOD_FACE(coedge ? coedge->loop->face : nullptr);
}
MOD_FACE MOD_COEDGE::owner_face_partner() const {
  const MDLCoEdge* coedge = Live(*this);
  const MDLCoEdge* partner = coedge ? Across(coedge) : nullptr;
  return MOD_FACE(partner ? partner->loop->face : nullptr);
}
int MOD_COEDGE::sense() const {
  const MDLCoEdge* coedge = Live(*this);
  return coedge && coedge->along != Reversed();
}
MOD_VERTEX MOD_COEDGE::GetStartVertex() const {
  const MDLCoEdge* coedge = Live(*this);
  return MOD_VERTEX(!coedge ? nullptr : sense() ? coedge->edge->start : coedge->edge->end);
}
MOD_VERTEX MOD_COEDGE::GetEndVertex() const {
  const MDLCoEdge* coedge = Live(*this);
  return MOD_VERTEX(!coedge ? nullptr : sense() ? coedge->edge->end : coedge->edge->start);
}

// ---- points, directions, normals

FRPosition MOD_COEDGE::start_pos() const {
  return PointOf(SeenSample(*this, Place::start));
}
FRPosition MOD_COEDGE::mid_pos() const {
  return PointOf(SeenSample(*this, Place::middle));
}
FRPosition MOD_COEDGE::end_pos() const {
  return PointOf(SeenSample(*this, Place::end));
}
FRUnitVector MOD_COEDGE::start_dir() const {
  return TangentOf(SeenSample(*this, Place::start));
}
FRUnitVector MOD_COEDGE::mid_tangent() const {
  return TangentOf(SeenSample(*this, Place::middle));
}
FRUnitVector MOD_COEDGE::end_dir() const {
  return TangentOf(SeenSample(*this, Place::end));
}
FRUnitVector MOD_COEDGE::start_norm() const {
  return NormalOf(SeenSample(*this, Place::start));
}
FRUnitVector MOD_COEDGE::mid_norm() const {
  return NormalOf(SeenSample(*this, Place::middle));
}
FRUnitVector MOD_COEDGE::end_norm() const {
  return NormalOf(SeenSample(*this, Place::end));
}

int MOD_COEDGE::start_end_params_pos(double& t0, double& t1, FRPosition* start, FRPosition* end) const {
  const MDLCoEdge* coedge = Live(*this);
  if (!coedge) return 0;
  t0 = Reversed() ? EndParameter(coedge) : StartParameter(coedge);
  t1 = Reversed() ? StartParameter(coedge) : EndParameter(coedge);
  if (start) *start = start_pos();
  if (end) *end = end_pos();
  return 1;
}

double MOD_COEDGE::mid_param() const {
  const MDLCoEdge* coedge = Live(*this);
  return coedge ? (coedge->edge->t0 + coedge->edge->t1) / 2 : 0.0;
}

FRPosition MOD_COEDGE::param_pos(double t) const {
  const MDLCoEdge* coedge = Live(*this);
  return coedge ? Guarded([&] { return PointAt(coedge->edge, t); }) : FRPosition();
}
FRUnitVector MOD_COEDGE::param_dir(double t) const {
  const MDLCoEdge* coedge = Live(*this);
  return coedge ? Guarded([&] { return Seen(TangentAt(coedge, t)); }) : FRNullUnitVector;
}
FRUnitVector MOD_COEDGE::param_norm(double t) const {
  const MDLCoEdge* coedge = Live(*this);
  return coedge ? Guarded([&] { return Seen(NormalAt(coedge, t)); }) : FRNullUnitVector;
}

int MOD_COEDGE::GetParamInfo(double t, FRPosition& point) const {
  if (!Live(*this)) return 0;
  point = param_pos(t);
  return 1;
}
int MOD_COEDGE::extract_info(double t, FRPosition& point, FRUnitVector& tangent) const {
  if (!GetParamInfo(t, point)) return 0;
  tangent = param_dir(t);
  return 1;
}
int MOD_COEDGE::GetParamInfo2(double t, FRPosition& point, FRUnitVector& tangent, FRUnitVector* normal) const {
  if (!extract_info(t, point, tangent)) return 0;
  if (normal) *normal = param_norm(t);
  return 1;
}
int MOD_COEDGE::GetSurfaceParams(double t, double& u, double& v) const {
  const MDLCoEdge* coedge = Live(*this);
  return coedge && Guarded([&] { return SurfaceParametersAt(coedge, t, u, v); });
}

// ---- measures and kind

double MOD_COEDGE::length() const {
  return edge().length();
}

void MOD_COEDGE::get_maxmin_points(const FRUnitVector& dir, FRPosition& farthest, FRPosition& nearest) const {
  const MDLCoEdge* coedge = Live(*this);
  if (!coedge) return;
  const Extremes extremes = Guarded([&] { return ExtremesOf(coedge->edge, dir); });
  const bool level = (extremes.farthest - extremes.nearest) % dir < FR_KERN_RESABS;
  farthest = level ? start_pos() : extremes.farthest;
  nearest = level ? start_pos() : extremes.nearest;
}

mil_curve_type MOD_COEDGE::curve_type() const {
  const MDLCoEdge* coedge = Live(*this);
  return coedge && coedge->edge->curve ? coedge->edge->curve->type : mil_curve_type::general;
}

mil_curve_type MOD_COEDGE::type(FRPosition* centre) const {
  FRUnitVector normal;
  double radius = 0;
  if (centre) edge().getAnalyticCircleParams(*centre, normal, radius);
  return curve_type();
}

mil_curve_type MOD_COEDGE::analytic_curve_type(FRPosition* centre, FRVector* radius) const {
  FRPosition middle;
  FRUnitVector normal;
  double length = 0;
  if (edge().getAnalyticCircleParams(middle, normal, length)) {
    if (centre) *centre = middle;
    if (radius) *radius = start_pos() - middle;
  }
  return edge().analytic_type();
}
