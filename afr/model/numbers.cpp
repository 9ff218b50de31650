#include "afr/model/face_list.h"
#include "afr/model/round_mouth.h"
#include "afr/model/walk.h"
#include "fr/afr.h"
#include "values/entries.h"

// The numbers of a face. With the control for filleted features on, fillets are seen through:
// a filleted pocket has the numbers of a sharp one.

namespace {

using Coedges = std::vector<AFR_COEDGE*>;

int CountThroughFillets(const AFR_LOOP* loop) {
  return afr_controls::m_bFilletedFeature ? static_cast<int>(RingThroughFillets(loop).size()) : loop->num_coedges();
}

/// How often the answer for a coedge differs from that for the one before, once around.
template <class Answer>
int CountChanges(const std::vector<Answer>& answers) {
  int changes = 0;
  for (std::size_t i = 0; i < answers.size(); ++i) changes += answers[i] != answers[(i + 1) % answers.size()];
  return changes;
}

/// A run of concave corners comes from a fillet when, without the coedges at its ends that
/// bend only towards a fillet, hardly anything is left of it.
bool IsRunDueToFillet(const Coedges& run) {
  const std::size_t due = run.front()->is_concavity_due_to_fillet() + run.back()->is_concavity_due_to_fillet();
  return run.size() - due <= 1;
}

/// Runs of concave corners, each held as its coedges and the one that leads into it. The ring
/// is entered behind a convex corner, so that no run is cut in two.
int CountConcaveRuns(const Coedges& ring, std::size_t convex) {
  const std::size_t n = ring.size();
  int runs = 0;
  Coedges run;
  for (std::size_t i = convex + 1; i <= convex + n; ++i) {
    const ANGLE_TYPE corner = ring[i % n]->get_start_type();
    if (corner == AFR_CORNER_CONCAVE) {
      if (run.empty()) run.push_back(ring[(i - 1) % n]);
      run.push_back(ring[i % n]);
    } else if (corner == AFR_CORNER_CONVEX && !run.empty()) {
      runs += !IsRunDueToFillet(run);
      run.clear();
    }
  }
  return runs;
}

int CountConcaveCoedges(const Coedges& ring) {
  int concave = 0;
  for (AFR_COEDGE* coedge : ring) {
    const int bends = afr_controls::m_bFilletedFeature ? coedge->nonlin_concavity() : coedge->is_concave();
    concave += bends && !coedge->is_concavity_due_to_fillet();
  }
  return concave;
}

/// Whether the border is concave only where the face across is as well, or where an arc of a
/// small face bulges into it.
bool IsSimpleConcaveLoop(const AFR_LOOP* loop, int dts1) {
  for (AFR_COEDGE* coedge : Ring(loop)) {
    if (!coedge->is_concave()) continue;
    AFR_COEDGE* partner = coedge->get_partner();
    if (!partner) return false;
    if (partner->is_concave()) continue;
    const bool isArcAlone = coedge->get_start_type() != AFR_CORNER_CONCAVE &&
                            coedge->get_end_type() != AFR_CORNER_CONCAVE && coedge->nonlin_concavity();
    if (!isArcAlone || coedge->get_edge_type() != AFR_EDGE_NOT_CONVEX || dts1 > 4) return false;
  }
  return loop && loop->first_coedge();
}

}  // namespace

void AFR_FACE::compute_dts1() {
  int coedges = 0;
  for (const AFR_LOOP* loop = m_loop; loop; loop = loop->next())
    if (!IsPassedOver(loop)) coedges += CountThroughFillets(loop);
  m_numbers.dts1.renew(coedges);
}

void AFR_FACE::compute_dts3() {
  int inner = 0;
  for (const AFR_LOOP* loop = m_loop; loop; loop = loop->next()) inner += !loop->is_external() && !IsPassedOver(loop);
  m_numbers.dts3.renew(inner);
}

void AFR_FACE::compute_dts4() {
  std::vector<ANGLE_TYPE> types;
  for (AFR_COEDGE* coedge : RingThroughFillets(m_loop)) types.push_back(coedge->get_fillet_edge_type());
  bool known = !types.empty();
  for (ANGLE_TYPE type : types) known &= type != AFR_ANGLE_UNKNOWN;
  m_numbers.dts4.renew(known ? CountChanges(types) : -1);
}

void AFR_FACE::compute_dts5() {
  std::vector<int> fourEdged;
  if (!m_isFillet) {
    for (const AFR_COEDGE* coedge : RingThroughFillets(m_loop))
      if (const AFR_FACE* neighbour = coedge->get_nonfillet_neighbour())
        fourEdged.push_back(neighbour->is_face_four_edged());
  }
  m_numbers.dts5.renew(CountChanges(fourEdged));
}

int AFR_FACE::get_actual_chains_of_cv_verts() const {
  const Coedges ring = Ring(m_loop);
  if (ring.size() >= 3) {
    std::size_t convex = 0;
    while (convex < ring.size() && ring[convex]->get_start_type() != AFR_CORNER_CONVEX) ++convex;
    if (convex == ring.size()) return static_cast<int>(ring.size());
    if (const int runs = CountConcaveRuns(ring, convex)) return runs;
  }
  return CountConcaveCoedges(ring);
}

void AFR_FACE::compute_dts6() {
  m_numbers.dts6.renew(get_actual_chains_of_cv_verts());
}

void AFR_FACE::compute_dfs0() {
  const int runs = get_dts6();
  const bool isPlain = get_dts3() == 0 && get_dts4() <= 4 && get_dts5() <= 4;
  m_numbers.dfs0.renew(isPlain && (runs == 0 || ((runs == 1 || runs == 2) && IsSimpleConcaveLoop(m_loop, get_dts1()))));
}

void AFR_FACE::compute_dfs1() {
  AFR_Lin_List neighbours, adjacent;
  int complex = 0;
  if (m_loop) {
    m_loop->get_nonfillet_adj_face_list(neighbours, 0);
    m_loop->get_adj_face_list(adjacent, 0);
  }
  for (const AFR_FACE* neighbour : EntriesOf<AFR_FACE>(neighbours)) complex += !IsSimple(neighbour);
  for (const AFR_FACE* face : EntriesOf<AFR_FACE>(adjacent)) {
    complex += face->isFilletFace() && face->get_dts6() != 0 && face->get_dts1() >= 5;
  }
  m_numbers.dfs1.renew(complex);
}

void AFR_FACE::compute_dfs3() {
  const Coedges ring = RingThroughFillets(m_loop);
  if (ring.empty()) {
    m_numbers.dfs3_cx.renew(get_dfs3_cx());
    m_numbers.dfs3_cv.renew(get_dfs3_cv());
    return;
  }
  m_neighbourMissing = 0;
  AFR_Lin_List simple[2];  // by the type of the edge
  for (AFR_COEDGE* coedge : ring) {
    AFR_FACE* neighbour = coedge->get_nonfillet_neighbour();
    if (!neighbour) {
      m_neighbourMissing = 1;
    } else if (IsSimple(neighbour)) {
      const ANGLE_TYPE type = coedge->get_fillet_edge_type();
      if (type != AFR_ANGLE_UNKNOWN) simple[type].add(neighbour);
    }
  }
  m_numbers.dfs3_cx.renew(simple[AFR_EDGE_NOT_CONVEX].num_entry());
  m_numbers.dfs3_cv.renew(simple[AFR_EDGE_CONVEX].num_entry());
}
