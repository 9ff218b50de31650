/*
 * Joins the coedges of neighbouring faces and answers what kind of edge lies between them, with or
 * without the fillets. Partners point at each other, and an edge type computed from one side is
 * stored on both. A new partner clears what was stored, so the next question works it out afresh.
 * The nonfillet methods look past one fillet to the face on its other side.
 */
#include "afr/adjacency.h"
#include "afr/model/face_index.h"
#include "fr/afr.h"

namespace {

/// The first coedge from here on that stands there also without fillets.
template <class Step>
AFR_COEDGE* SkipFillets(const AFR_COEDGE* from, Step step) {
  // If all the others are due to fillets, the walk ends back at the start and returns that coedge.
  AFR_COEDGE* coedge = step(*from);
  while (coedge && coedge != from && coedge->is_coed_due_to_fillet()) coedge = step(*coedge);
  return coedge;
}

bool HoldsOnEitherSide(const AFR_FACE* fillet, const AFR_FACE* face) {
  const AFR_FILLET_DATA* data = fillet->get_fillet_data();
  return data && data->other_side(face);
}

}  // namespace

AFR_COEDGE::AFR_COEDGE(const MOD_COEDGE& coedge, AFR_COEDGE* previous, AFR_COEDGE* next, ANGLE_TYPE edgeType)
    : m_coedge(coedge), m_previous(previous), m_next(next), m_edgeType(edgeType) {
  if (previous) previous->m_next = this;
  if (next) next->m_previous = this;
}

AFR_FACE* AFR_COEDGE::get_owner() const {
  return m_loop ? m_loop->get_owner() : nullptr;
}

/// A new neighbour may meet the face otherwise than the one before: what hangs on that is asked
/// again.
void AFR_COEDGE::set_partner(AFR_COEDGE* partner) {
  const AFR_FACE* face = get_owner();
  AFR_FACE_INDEX* index = face ? face->m_index.get() : nullptr;
  if (index) index->Unlink(this);  // as long as it has the partner by which the index knows it
  // A former partner must not keep pointing here: it may outlive this coedge.
  if (m_partner && m_partner != partner && m_partner->m_partner == this) {
    AFR_COEDGE* const former = m_partner;
    // Cleared before the call: the former partner would otherwise find the two still pointing at
    // each other and call back without end.
    m_partner = nullptr;
    former->set_partner(nullptr);
  }
  m_partner = partner;
  if (index) index->Link(this);
  if (m_loop) m_loop->m_known = {};
  // A coedge that merely loses its partner keeps its types; only a new one makes them unknown.
  if (!partner) return;
  m_edgeType = m_startType = m_endType = AFR_ANGLE_UNKNOWN;
  m_bendsIn = m_bendsOut = 0;
  if (m_previous) m_previous->m_endType = AFR_ANGLE_UNKNOWN;
  if (m_next) m_next->m_startType = AFR_ANGLE_UNKNOWN;
}

ANGLE_TYPE AFR_COEDGE::get_edge_type(double* angle) {
  if (m_edgeType == AFR_ANGLE_UNKNOWN && m_partner) {
    m_edgeType = m_partner->m_edgeType;
    m_angle = m_partner->m_angle;
  }
  if (m_edgeType == AFR_ANGLE_UNKNOWN) {
    m_edgeType = compute_edge_angle_type(m_coedge, &m_angle);
    if (m_partner) {
      m_partner->m_edgeType = m_edgeType;
      m_partner->m_angle = m_angle;
    }
  }
  if (angle) *angle = m_angle;
  return m_edgeType;
}

ANGLE_TYPE AFR_COEDGE::get_fillet_edge_type(double* angle) {
  // A fillet across the edge decides first, then the owner if it is one. In both cases angle is
  // left unwritten.
  const AFR_FACE* neighbour = get_neighbour();
  if (neighbour && neighbour->isFilletFace()) return neighbour->get_fillet_angle_type();
  const AFR_FACE* owner = get_owner();
  if (owner && owner->isFilletFace()) return owner->get_fillet_angle_type();
  return get_edge_type(angle);
}

double AFR_COEDGE::angle_with_next_coed() const {
  // No turn gives FR_PI, as does a missing next coedge; a quarter turn leaves half of FR_PI.
  double turn = 0.0;
  if (m_next) m_coedge.end_dir().angle(m_next->m_coedge.start_dir(), turn);
  return FR_PI - turn;
}

AFR_FACE* AFR_COEDGE::get_nonfillet_neighbour() const {
  AFR_FACE* face = get_neighbour();
  if (face && face->isFilletFace()) {
    const AFR_FILLET_DATA* fillet = face->get_fillet_data();
    const AFR_Lin_List* beyond = fillet ? fillet->other_side(get_owner()) : nullptr;
    face = beyond ? static_cast<AFR_FACE*>((*beyond)[0]) : nullptr;
    // Only one fillet is looked past: if a second one follows, there is no answer.
    if (face && face->isFilletFace()) return nullptr;
  }
  return face && !face->get_part_face().isNULL() ? face : nullptr;
}

AFR_COEDGE* AFR_COEDGE::get_nonfillet_partner() const {
  const AFR_FACE* neighbour = get_neighbour();
  if (!neighbour) return nullptr;
  if (!neighbour->isFilletFace()) return m_partner;
  const AFR_FACE* beyond = get_nonfillet_neighbour();
  AFR_COEDGE* const first = beyond && beyond->loop() ? beyond->loop()->first_coedge() : nullptr;
  AFR_COEDGE* coedge = first;
  while (coedge && coedge->get_neighbour() != neighbour) {
    coedge = coedge->m_next;
    // Back at the first coedge, so this loop doesn't touch the fillet.
    if (coedge == first) return nullptr;
  }
  return coedge;
}

AFR_COEDGE* AFR_COEDGE::nonfillet_next() const {
  return SkipFillets(this, [](const AFR_COEDGE& coedge) { return coedge.m_next; });
}

AFR_COEDGE* AFR_COEDGE::nonfillet_previous() const {
  return SkipFillets(this, [](const AFR_COEDGE& coedge) { return coedge.m_previous; });
}

int AFR_COEDGE::is_coed_due_to_fillet() const {
  // A coedge without any neighbour counts as well, since none is found beyond it either.
  return afr_controls::m_bFilletedFeature && !get_nonfillet_neighbour();
}

int AFR_COEDGE::is_concavity_due_to_fillet() const {
  const AFR_FACE* neighbour = get_neighbour();
  const AFR_FACE* owner = get_owner();
  if (!m_bendsIn || !neighbour || !owner) return 0;
  // The two cases are opposite: a neighbouring fillet must not hold the owner on a side, while an
  // owning fillet must hold the neighbour, unless that is a plane.
  if (neighbour->isFilletFace()) return !HoldsOnEitherSide(neighbour, owner);
  if (!owner->isFilletFace()) return 0;
  return HoldsOnEitherSide(owner, neighbour) || neighbour->get_mil_face_type() == mil_surf_type::plane;
}
