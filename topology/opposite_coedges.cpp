#include <vector>

#include "fr/topology/coedge_util.h"
#include "fr/topology/edge_util.h"
#include "topology/periods.h"

// Finds what lies across a face from one of its coedges, such as the far boundary of a blend:
// every coedge that the line leading from the coedge's middle straight into the face meets.
// All this happens in the face's parameter plane.

namespace {

/// The parameter plane around a reference point, with both directions stretched to real
/// lengths: on a cylinder u is an angle, and angles don't compare with heights.
class ParameterPlane {
 public:
  ParameterPlane(const MOD_FACE& face, const FRCoedgeParam& reference)
      : reference_(reference),
        scale_u_(reference.surface().derivs().deriv_u().len()),
        scale_v_(reference.surface().derivs().deriv_v().len()),
        periods_(PeriodsOf(face)) {}

  /// From the reference point to a point of the plane.
  FRVector To(double u, double v) const {
    return {(u - reference_.ParamU()) * scale_u_, (v - reference_.ParamV()) * scale_v_, 0};
  }
  FRParPosition At(const FRVector& offset) const {
    return {reference_.ParamU() + offset.x() / scale_u_, reference_.ParamV() + offset.y() / scale_v_};
  }

  struct Trace {
    FRVector start, middle, end;
  };
  /// A coedge of the face, with its middle in the same turn of a closed face as the reference point.
  Trace Of(const MOD_COEDGE& coedge) const {
    double t0 = 0.0, t1 = 0.0;
    coedge.start_end_params_pos(t0, t1);
    double u[3] = {}, v[3] = {};
    for (int i = 0; i < 3; ++i) coedge.GetSurfaceParams(t0 + (t1 - t0) * i / 2, u[i], v[i]);
    const double turn_u = TurnsTowards(reference_.ParamU(), u[1], periods_.u);
    const double turn_v = TurnsTowards(reference_.ParamV(), v[1], periods_.v);
    return {To(u[0] + turn_u, v[0] + turn_v), To(u[1] + turn_u, v[1] + turn_v), To(u[2] + turn_u, v[2] + turn_v)};
  }

  /// The shifts under which a closed face repeats itself around the reference point.
  std::vector<FRVector> Repeats() const {
    std::vector<FRVector> shifts{FRNullVector};
    const FRVector once_u(periods_.u * scale_u_, 0, 0), once_v(0, periods_.v * scale_v_, 0);
    if (periods_.u) shifts.insert(shifts.end(), {once_u, -once_u});
    if (periods_.v) shifts.insert(shifts.end(), {once_v, -once_v});
    return shifts;
  }

 private:
  const FRCoedgeParam& reference_;
  double scale_u_, scale_v_;
  Periods periods_;
};

/// Whether the line into the face meets a straight piece. A piece that only touches it counts.
int IsMet(const FRVector& from, const FRVector& to, const FRUnitVector& along, const FRUnitVector& inwards) {
  const double a = from % along, b = to % along;
  if (std::min(a, b) > FR_RESABS || std::max(a, b) < -FR_RESABS) return 0;
  const double part = a == b ? 0.5 : std::clamp(a / (a - b), 0.0, 1.0);
  return (from + part * (to - from)) % inwards > -FR_RESABS;
}

MODENT_LIST Candidates(const MOD_FACE& face, int includeInner) {
  MODENT_LIST outer, inner;
  face.all_coedges(&outer, includeInner ? &inner : nullptr);
  outer.push(inner);
  return outer;
}

/// A strip between two sides and two ends: the common case, without any geometry.
int IsOneOfFourSides(const MOD_COEDGE& coedge, const MOD_FACE& face, int includeInner) {
  return coedge.loop().external() && coedge.loop().num_coedges() == 4 && face.num_external_loops() == 1 &&
         !(includeInner && face.num_internal_loops());
}

int BordersOneFace(const MOD_LOOP& loop) {
  MODENT_LIST faces;
  return loop.all_adjacent_faces(faces) == 1;
}

void AddCoedgesOfOtherLoops(const MOD_FACE& face, const MOD_LOOP& loop, int includeInner, MODENT_LIST& out) {
  MODENT_LIST loops, inner;
  face.all_loops(loops, inner);
  if (includeInner) loops.push(inner);
  for (int i = 0; i < loops.num_ents(); ++i) {
    const MOD_LOOP other = loops[i];
    if (other != loop) other.all_coedges(out);
  }
}

void AddCoedgesAcross(const MOD_FACE& face, const FRCoedgeParam& reference, const MOD_COEDGE& own, int includeInner,
                      MODENT_LIST& out) {
  const ParameterPlane plane(face, reference);
  const FRUnitVector along = reference.ParametricTangent();
  const FRUnitVector inwards = normalise(FRVector(0, 0, face.sense() ? 1 : -1) * along);
  const std::vector<FRVector> repeats = plane.Repeats();

  const MODENT_LIST candidates = Candidates(face, includeInner);
  for (int i = 0; i < candidates.num_ents(); ++i) {
    const MOD_COEDGE candidate = candidates[i];
    if (candidate == own) continue;
    const ParameterPlane::Trace trace = plane.Of(candidate);
    const int is_met = std::any_of(repeats.begin(), repeats.end(), [&](const FRVector& shift) {
      return IsMet(trace.start + shift, trace.middle + shift, along, inwards) ||
             IsMet(trace.middle + shift, trace.end + shift, along, inwards);
    });
    if (is_met) out.add(candidate);
  }
}

template <class GetReference>
void FindAcross(const MOD_COEDGE& coedge, MODENT_LIST* out, int includeInner, GetReference get_reference) {
  if (!out || coedge.isNULL()) return;
  const MOD_FACE face = coedge.owner_face();
  if (IsOneOfFourSides(coedge, face, includeInner)) return out->add(coedge.next().next());
  if (BordersOneFace(coedge.loop())) return AddCoedgesOfOtherLoops(face, coedge.loop(), includeInner, *out);
  AddCoedgesAcross(face, get_reference(), coedge, includeInner, *out);
}

/// The candidate of least cost, the first of equals.
template <class Cost>
MOD_COEDGE Best(const MODENT_LIST& candidates, Cost cost) {
  MOD_COEDGE best;
  double least = 0.0;
  for (int i = 0; i < candidates.num_ents(); ++i) {
    const MOD_COEDGE candidate = candidates[i];
    const double own = cost(candidate);
    if (best.isNULL() || own < least) best = candidate, least = own;
  }
  return best;
}

/// `sign` 1 looks for the nearest, -1 for the farthest.
MOD_COEDGE ExtremeCoedgeIn3D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates, int sign, double* distance,
                             FRPosition* position) {
  const FRPosition middle = coedge.mid_pos();
  const auto nearest_point = [&](const MOD_COEDGE& candidate) {
    FRPosition point;
    candidate.edge().getClosestPointOn(middle, point);
    return point;
  };
  const MOD_COEDGE best =
      Best(candidates, [&](const MOD_COEDGE& candidate) { return sign * middle.distance(nearest_point(candidate)); });
  if (distance) *distance = best.isNULL() ? -1.0 : middle.distance(nearest_point(best));
  if (position && !best.isNULL()) *position = nearest_point(best);
  return best;
}

}  // namespace

void FRCoedgeUtil::GetOppositeFacingCoedges(const MOD_COEDGE& coedge, MODENT_LIST* out, int includeInner) {
  FindAcross(coedge, out, includeInner, [&] {
    FRCoedgeParam middle;
    GetCoedgeMidParam(coedge, &middle);
    return middle;
  });
}

void FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(const MOD_COEDGE& coedge, MODENT_LIST* out, const FRPosition& position,
                                                 int includeInner) {
  FindAcross(coedge, out, includeInner, [&] {
    FRPosition nearest;
    double t = 0.0;
    coedge.edge().getClosestPointOn(position, nearest, &t);
    FRCoedgeParam at;
    GetCoedgeParam(coedge, t, coedge.owner_face(), &at);
    return at;
  });
}

void FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(const MOD_FACE& face, MODENT_LIST* out, const FRPosition& position,
                                                 const FRUnitVector& direction, int includeInner) {
  if (!out || face.isNULL()) return;
  const MOD_LOOP outline = face.external_loop();
  if (BordersOneFace(outline)) return AddCoedgesOfOtherLoops(face, outline, includeInner, *out);

  double u = 0.0, v = 0.0;
  const MOD_SURFACE surface = face.geometry();
  surface.param(position, u, v);
  FRSurfParam at;
  FRSurfaceUtil::GetSurfaceParam(surface, 2, {u, v}, &at);
  AddCoedgesAcross(face, {{u, position, direction}, at}, MOD_COEDGE(), includeInner, *out);
}

MOD_COEDGE FRCoedgeUtil::GetPartnerIgnoringFillets(const MOD_COEDGE& coedge, int ignoreFillets, int includeInner) {
  const MOD_COEDGE partner = coedge.partner();
  if (!ignoreFillets || !FREdgeUtil::IsSmooth(coedge.edge())) return partner;
  MODENT_LIST beyond;
  GetOppositeFacingCoedges(partner, &beyond, includeInner);
  return beyond.num_ents() ? MOD_COEDGE(beyond[0]).partner() : partner;
}

MOD_COEDGE FRCoedgeUtil::GetClosestCoedgeIn3D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates, double* distance,
                                              FRPosition* position) {
  return ExtremeCoedgeIn3D(coedge, candidates, 1, distance, position);
}

MOD_COEDGE FRCoedgeUtil::GetFarthestCoedgeIn3D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates,
                                               double* distance, FRPosition* position) {
  return ExtremeCoedgeIn3D(coedge, candidates, -1, distance, position);
}

MOD_COEDGE FRCoedgeUtil::GetClosestCoedgeIn2D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates, double* distance,
                                              FRPosition* position) {
  FRCoedgeParam middle;
  GetCoedgeMidParam(coedge, &middle);
  const MOD_FACE face = coedge.owner_face();
  const ParameterPlane plane(face, middle);
  const FRUnitVector along = middle.ParametricTangent();
  const auto away_from_line = [&](const MOD_COEDGE& candidate) {
    const FRVector offset = plane.Of(candidate).middle;
    return offset - along * (offset % along);
  };

  MODENT_LIST others;
  for (int i = 0; i < candidates.num_ents(); ++i) {
    if (candidates[i] != coedge) others.push(candidates[i]);
  }
  const MOD_COEDGE best = Best(others, [&](const MOD_COEDGE& candidate) { return away_from_line(candidate).len(); });
  if (distance) *distance = -1.0;
  if (best.isNULL()) return best;

  const FRParPosition foot = plane.At(away_from_line(best));
  FRPosition point;
  face.geometry().eval_UVparam(foot.u(), foot.v(), &point);
  if (distance) *distance = point.distance(middle.point());
  if (position) *position = point;
  return best;
}
