#include "afr/adjacency.h"
#include "afr/model/face_list.h"
#include "fr/afr.h"
#include "fr/topology.h"

// A corner of a face is concave when the border turns into the face there. On a plane this
// shows in the three edges that meet at the corner, without any geometry: an L-shaped top has
// its concave corner where two convex edges meet a concave one.

namespace {

/// Clockwise about the normal, the border turns away from the face on its left.
ANGLE_TYPE TypeOfTurn(const MOD_COEDGE& into, const MOD_COEDGE& outOf) {
  const bool concave = is_clockwise_turn(into.end_dir(), outOf.start_dir(), into.end_norm());
  return concave ? AFR_CORNER_CONCAVE : AFR_CORNER_CONVEX;
}

/// The edge in which the two neighbours of a corner meet: the one that runs up to the corner,
/// if it does, as they may also meet elsewhere and otherwise.
ANGLE_TYPE TypeOfThirdEdge(const AFR_COEDGE* into, const AFR_COEDGE* outOf) {
  AFR_COEDGE* third = into->get_partner()->previous();
  if (third && third->get_neighbour() == outOf->get_neighbour()) return third->get_edge_type();
  return get_edge_type_between(into->get_neighbour(), outOf->get_neighbour());
}

bool AreOnePlane(const AFR_FACE* a, const AFR_FACE* b) {
  return a->get_part_face().is_planar() && a->get_part_face().geometry_is_same(b->get_part_face());
}

ANGLE_TYPE TypeOnPlane(AFR_COEDGE* into, AFR_COEDGE* outOf, ANGLE_TYPE third) {
  const ANGLE_TYPE type = into->get_edge_type();
  const bool concave =
      type == outOf->get_edge_type() && type != third && !AreOnePlane(into->get_neighbour(), outOf->get_neighbour());
  return concave ? AFR_CORNER_CONCAVE : AFR_CORNER_CONVEX;
}

ANGLE_TYPE TypeOnCurvedFace(const MOD_COEDGE& into, const MOD_COEDGE& outOf) {
  if (!parallel(into.end_dir(), outOf.start_dir())) return TypeOfTurn(into, outOf);
  const bool concave = FRVertexUtil::GetVertexConvexity(into, outOf) == FRConvexity::concave;
  return concave ? AFR_CORNER_CONCAVE : AFR_CORNER_CONVEX;
}

/// Positive when the coedge bends to its left in the parameters of its face, seen from outside.
double BendInParameters(const MOD_COEDGE& coedge) {
  double start = 0, end = 0;
  coedge.start_end_params_pos(start, end);
  double u[3] = {}, v[3] = {};
  const double at[3] = {start, coedge.mid_param(), end};
  for (int i = 0; i < 3; ++i) coedge.GetSurfaceParams(at[i], u[i], v[i]);
  const double bend = (u[1] - u[0]) * (v[2] - v[1]) - (v[1] - v[0]) * (u[2] - u[1]);
  return coedge.owner_face().sense() ? bend : -bend;
}

bool IsStraight(const MOD_COEDGE& coedge) {
  return coedge.curve_type() == mil_curve_type::line;
}

}  // namespace

ANGLE_TYPE AFR_COEDGE::compute_vertex_type(AFR_COEDGE* into, AFR_COEDGE* outOf) {
  const AFR_FACE* face = into ? into->get_neighbour() : nullptr;
  const AFR_FACE* nextFace = outOf ? outOf->get_neighbour() : nullptr;
  if (!face || !nextFace) return AFR_ANGLE_UNKNOWN;
  if (face == nextFace) return AFR_CORNER_CONVEX;

  const ANGLE_TYPE third = TypeOfThirdEdge(into, outOf);
  if (third == AFR_ANGLE_UNKNOWN) return TypeOfTurn(into->m_coedge, outOf->m_coedge);
  const ANGLE_TYPE corner =
      IsPlane(get_owner()) ? TypeOnPlane(into, outOf, third) : TypeOnCurvedFace(into->m_coedge, outOf->m_coedge);
  measure_bending(corner);
  return corner;
}

/// A bend into the face counts only beside a corner that is not concave itself.
void AFR_COEDGE::measure_bending(ANGLE_TYPE corner) {
  if (IsStraight(m_coedge)) return;
  bool bendsIn = false, bendsOut = false;
  if (IsPlane(get_owner())) {
    const FRPosition middle = m_coedge.mid_pos();
    bendsIn = is_clockwise_turn(normalise(middle - m_coedge.start_pos()), normalise(m_coedge.end_pos() - middle),
                                m_coedge.mid_norm());
    bendsOut = !bendsIn;
  } else if (!IsPlane(get_neighbour())) {
    const double bend = BendInParameters(m_coedge);
    bendsIn = bend < -FR_RESABS;
    bendsOut = bend > FR_RESABS;
  }
  if (bendsIn && corner == AFR_CORNER_CONVEX) m_bendsIn = 1;
  if (bendsOut) m_bendsOut = 1;
}

void AFR_COEDGE::init_start_end_types() {
  if (!m_partner) return;
  if (m_startType == AFR_ANGLE_UNKNOWN) m_startType = compute_vertex_type(m_previous, this);
  if (m_endType == AFR_ANGLE_UNKNOWN) m_endType = compute_vertex_type(this, m_next);
}

ANGLE_TYPE AFR_COEDGE::get_start_type() {
  init_start_end_types();
  return m_startType;
}

ANGLE_TYPE AFR_COEDGE::get_end_type() {
  init_start_end_types();
  return m_endType;
}

int AFR_COEDGE::is_concave() {
  init_start_end_types();
  return m_startType == AFR_CORNER_CONCAVE || m_endType == AFR_CORNER_CONCAVE || m_bendsIn;
}
