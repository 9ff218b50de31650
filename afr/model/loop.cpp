/*
 * Builds the ring of coedges of a loop from the part, checks later whether it still matches, and
 * collects the faces around it. Facts derived from the ring are cached in m_known, which must be
 * reset when the ring changes. A coedge that goes must be taken from its partner and from the
 * index of the face before it is deleted.
 */
#include "afr/model/face_index.h"
#include "afr/model/walk.h"
#include "fr/afr.h"
#include "fr/modeler/body_version.h"
#include "fr/topology.h"

namespace {

enum class Verdict { take, leaveOut, stop };

// Without a filter every face is taken. The face is passed by reference, so a filter may put
// another in its place. A face that is refused ends the search if the filter also cleared goOn.
Verdict Ask(AFR_FACE_FILTER filter, AFR_FACE*& face) {
  int goOn = 1;
  if (!filter || filter(face, goOn)) return Verdict::take;
  return goOn ? Verdict::leaveOut : Verdict::stop;
}

/// The face that meets the loop only at the end of the coedge.
AFR_FACE* FaceAtCorner(const AFR_COEDGE& coedge) {
  // The partner runs the other way, so it starts where the coedge ends. The one before it ends at
  // that same corner, and across it lies the next face around the corner.
  const AFR_COEDGE* behind = coedge.get_partner() ? coedge.get_partner()->previous() : nullptr;
  return behind ? behind->get_neighbour() : nullptr;
}

template <class Neighbour, class IsWanted>
int AddFacesAcross(const AFR_LOOP& loop, AFR_Lin_List& faces, int withVertex, AFR_FACE_FILTER filter,
                   Neighbour neighbourOf, IsWanted isWantedAtCorner) {
  int complete = 1;
  for (const AFR_COEDGE* coedge : Ring(&loop)) {
    AFR_FACE* neighbour = neighbourOf(*coedge);
    // An edge without neighbour makes the answer incomplete, but the walk goes on.
    if (!neighbour) {
      complete = 0;
      continue;
    }
    Verdict verdict = Ask(filter, neighbour);
    if (verdict == Verdict::stop) return 0;
    if (verdict == Verdict::take) faces.add(neighbour);

    AFR_FACE* corner = withVertex ? FaceAtCorner(*coedge) : nullptr;
    // At the corner of a box three faces meet, and the one found here is the neighbour of the next
    // coedge, which gets its own turn. With four faces at the corner, the one opposite the owner
    // passes.
    if (!corner || corner == loop.get_owner() || corner == neighbourOf(*coedge->next())) continue;
    if (!isWantedAtCorner(*corner)) continue;
    // The filter only knows faces across edges: it decides on the corner by the edge before it.
    verdict = Ask(filter, neighbour);
    if (verdict == Verdict::stop) return 0;
    if (verdict == Verdict::take) faces.add(corner);
  }
  return complete;
}

}  // namespace

updation_info::~updation_info() = default;

AFR_LOOP::AFR_LOOP(const MOD_LOOP& loop, AFR_LOOP* next) : m_partLoop(loop), m_next(next) {}

AFR_LOOP::AFR_LOOP(const AFR_LOOP& other)
    : AFR_ENT(other), m_partLoop(other.m_partLoop), m_next(nullptr), m_external(other.m_external) {
  AFR_COEDGE* last = nullptr;
  for (const AFR_COEDGE* coedge : Ring(&other)) {
    auto* copy = new AFR_COEDGE(*coedge);
    copy->set_afrloop(nullptr);
    // The partners belong to the original; the copy must be linked afresh.
    copy->set_partner(nullptr);
    copy->set_previous(last);
    if (last) last->set_next(copy);
    if (!m_first) m_first = copy;
    last = copy;
  }
  close_ring(m_first, last);
}

/// Its coedges leave those across their edges without partner.
AFR_LOOP::~AFR_LOOP() {
  // Collected first, as a walk along the ring would read the link of a coedge already deleted.
  const std::vector<AFR_COEDGE*> ring = Ring(this);
  for (AFR_COEDGE* coedge : ring) {
    if (coedge->get_partner()) coedge->get_partner()->set_partner(nullptr);
    if (m_face && m_face->m_index) m_face->m_index->Remove(coedge);
    delete coedge;
  }
}

void AFR_LOOP::init() {
  // The single loop of a face counts as external, whatever the part says of it.
  m_external = m_partLoop.face().num_loops() == 1 || m_partLoop.external();
  if (m_first) return;
  MOD_COEDGE coedge = m_partLoop.start();
  if (coedge.isNULL()) return;
  AFR_COEDGE* last = nullptr;
  // Counts down, as the coedges of the part form a ring without an end.
  for (int left = m_partLoop.num_coedges(); left > 0; --left, coedge = coedge.next()) {
    last = new AFR_COEDGE(coedge, last, nullptr, AFR_ANGLE_UNKNOWN);
    if (!m_first) m_first = last;
  }
  close_ring(m_first, last);
}

bool AFR_LOOP::is_as_part_loop() const {
  const int version = VersionOf(m_partLoop);
  // Without a version nothing can be said, so the loop counts as changed.
  if (version < 0) return false;
  // This version was compared in full before, which spares the walk.
  if (version == m_known.version) return true;
  if (m_face && m_partLoop.face() != m_face->get_part_face()) return false;
  const MOD_COEDGE start = m_partLoop.start();
  MOD_COEDGE part = start;
  for (const AFR_COEDGE* coedge : Ring(this)) {
    if (coedge->get_part_coedge() != part || !coedge->get_partner()) return false;
    part = part.next();
  }
  // The part must be back at its start. With 4 coedges here and 5 in the part, the walk ends on
  // the fifth and the loop counts as changed.
  if (start.isNULL() || part != start) return false;
  m_known.version = version;
  return true;
}

void AFR_LOOP::close_ring(AFR_COEDGE* first, AFR_COEDGE* last) {
  m_known = {};
  if (!first) return;
  // A single coedge becomes its own previous and next.
  first->set_previous(last);
  last->set_next(first);
  for (AFR_COEDGE* coedge : Ring(this)) coedge->set_afrloop(this);
}

int AFR_LOOP::num_coedges() const {
  const Ring ring(this);
  // A negative count means not yet counted; close_ring and remove_coedge bring that state back.
  if (m_known.count < 0) m_known.count = static_cast<int>(std::distance(ring.begin(), ring.end()));
  return m_known.count;
}

bool AFR_LOOP::starts_along_one_face() const {
  if (m_known.alongOneFace < 0)
    m_known.alongOneFace =
        m_first && (m_first->next() == m_first ||
                    (m_first->get_neighbour() && m_first->get_neighbour() == m_first->next()->get_neighbour()));
  return m_known.alongOneFace != 0;
}

int AFR_LOOP::is_degenerate() {
  if (m_isDegenerate < 0) m_isDegenerate = FRFaceUtil::IsDegenerate(m_partLoop);
  return m_isDegenerate;
}

AFR_COEDGE* AFR_LOOP::first_nonfillet_coedge() const {
  return m_first && m_first->is_coed_due_to_fillet() ? m_first->nonfillet_next() : m_first;
}

int AFR_LOOP::get_adj_face_list(AFR_Lin_List& faces, int withVertex, AFR_FACE_FILTER filter) const {
  return AddFacesAcross(
      *this, faces, withVertex, filter, [](const AFR_COEDGE& coedge) { return coedge.get_neighbour(); },
      [](const AFR_FACE&) { return true; });
}

// Looks through fillets to the face beyond, and leaves out fillets that touch just at a corner.
int AFR_LOOP::get_nonfillet_adj_face_list(AFR_Lin_List& faces, int withVertex, AFR_FACE_FILTER filter) const {
  return AddFacesAcross(
      *this, faces, withVertex, filter, [](const AFR_COEDGE& coedge) { return coedge.get_nonfillet_neighbour(); },
      [](const AFR_FACE& corner) { return !corner.isFilletFace(); });
}

void AFR_LOOP::remove_coedge(AFR_COEDGE* coedge) {
  if (!coedge || !coedge->next() || !coedge->previous()) return;
  AFR_COEDGE* const next = coedge->next();
  AFR_COEDGE* const previous = coedge->previous();
  m_known = {};
  // The last coedge of the ring: its neighbours are itself, so there is nothing to relink.
  if (next == coedge) {
    m_first = nullptr;
  } else {
    // The two coedges now meet at a new corner; with their types unknown, init_start_end_types
    // works them out again when asked.
    next->set_start_type(AFR_ANGLE_UNKNOWN);
    previous->set_end_type(AFR_ANGLE_UNKNOWN);
    previous->set_next(next);
    next->set_previous(previous);
    if (m_first == coedge) m_first = next;
  }
  if (coedge->get_partner()) coedge->get_partner()->set_partner(nullptr);
  // Before the deletion, as the index reads the part coedge and the neighbour from it.
  if (m_face && m_face->m_index) m_face->m_index->Remove(coedge);
  delete coedge;
}
