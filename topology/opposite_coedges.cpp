#include "fr/topology/coedge_util.h"
#include "fr/topology/edge_util.h"
#include "topology/parameter_plane.h"

// Finds what lies across a face from one of its coedges, such as the far boundary of a blend:
// every coedge that the line leading from the coedge's middle straight into the face meets.
// All this happens in the face's parameter plane.

namespace {

/// How far along the line into the face a piece may lie that counts.
enum class Reach { Ahead, BothWays };

/// Whether the line into the face meets a straight piece. A piece that only touches it counts.
int IsMet(const FRVector& from, const FRVector& to, const FRUnitVector& along, const FRUnitVector& inwards,
          Reach reach) {
  const double a = from % along, b = to % along;
  if (std::min(a, b) > FR_RESABS || std::max(a, b) < -FR_RESABS) return 0;
  const double part = a == b ? 0.5 : std::clamp(a / (a - b), 0.0, 1.0);
  return reach == Reach::BothWays || (from + part * (to - from)) % inwards > -FR_RESABS;
}

/// The line into a flat face, in space. Of most edges their boxes tell that it passes them by: a side of a rack has
/// thousands.
class FlatLine {
 public:
  FlatLine(const MOD_FACE& face, const FRSurfParam& from, const FRUnitVector& along, const FRUnitVector& inwards,
           Reach reach)
      : m_isFlat(face.geometry().type() == mil_surf_type::plane), m_reach(reach), m_from(from.point() - FRPosition()) {
    const FRSurfDerivs& derivs = from.derivs();
    m_along = along.x() * derivs.deriv_u() + along.y() * derivs.deriv_v();
    m_inwards = inwards.x() * derivs.deriv_u() + inwards.y() * derivs.deriv_v();
  }
  bool PassesBy(const MOD_EDGE& edge) const {
    FRBox box;
    if (!m_isFlat || !edge.GetBox(box)) return false;
    const FRInterval beside = box % m_along;
    const double own = m_from % m_along;
    return beside.low() > own + kPlay || beside.high() < own - kPlay ||
           (m_reach == Reach::Ahead && (box % m_inwards).high() < m_from % m_inwards - kPlay);
  }

 private:
  static constexpr double kPlay = 10 * FR_RESABS;
  bool m_isFlat;
  Reach m_reach;
  FRVector m_from, m_along, m_inwards;
};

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
  for (const MOD_LOOP other : loops) {
    if (other != loop) other.all_coedges(out);
  }
}

void AddCoedgesAcross(const MOD_FACE& face, const FRCoedgeParam& reference, const MOD_COEDGE& own, int includeInner,
                      Reach reach, MODENT_LIST& out) {
  const ParameterPlane plane(face, reference);
  const FRUnitVector along = reference.ParametricTangent();
  const FRUnitVector inwards = normalise(FRVector(0, 0, face.sense() ? 1 : -1) * along);
  const std::vector<FRVector> repeats = plane.Repeats();
  const FlatLine line(face, reference.surface(), along, inwards, reach);

  const MODENT_LIST candidates = Candidates(face, includeInner);
  for (const MOD_COEDGE candidate : candidates) {
    if (candidate == own || line.PassesBy(candidate.edge())) continue;
    const ParameterPlane::Trace trace = plane.Of(candidate);
    const int isMet = std::any_of(repeats.begin(), repeats.end(), [&](const FRVector& shift) {
      return IsMet(trace.start + shift, trace.middle + shift, along, inwards, reach) ||
             IsMet(trace.middle + shift, trace.end + shift, along, inwards, reach);
    });
    if (isMet) out.add(candidate);
  }
}

template <class GetReference>
void FindAcross(const MOD_COEDGE& coedge, MODENT_LIST* out, int includeInner, GetReference getReference) {
  if (!out || coedge.isNULL()) return;
  const MOD_FACE face = coedge.owner_face();
  if (IsOneOfFourSides(coedge, face, includeInner)) return out->add(coedge.next().next());
  if (BordersOneFace(coedge.loop())) return AddCoedgesOfOtherLoops(face, coedge.loop(), includeInner, *out);
  AddCoedgesAcross(face, getReference(), coedge, includeInner, Reach::Ahead, *out);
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
  const Reach reach = face.IsConvex() && !face.num_internal_loops() ? Reach::BothWays : Reach::Ahead;
  AddCoedgesAcross(face, {{u, position, direction}, at}, MOD_COEDGE(), includeInner, reach, *out);
}

MOD_COEDGE FRCoedgeUtil::GetPartnerIgnoringFillets(const MOD_COEDGE& coedge, int ignoreFillets, int includeInner) {
  const MOD_COEDGE partner = coedge.partner();
  if (!ignoreFillets || !FREdgeUtil::IsSmooth(coedge.edge())) return partner;
  MODENT_LIST beyond;
  GetOppositeFacingCoedges(partner, &beyond, includeInner);
  return beyond.num_ents() ? MOD_COEDGE(beyond[0]).partner() : partner;
}
