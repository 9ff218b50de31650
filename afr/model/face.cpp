/*
 * Holds a face's chain of loops, keeps it in step with the modeller's face and answers questions
 * about neighbours from it. init either drops lost holes from the chain or gathers old and new
 * loops for take_loops, which owns the switch: it frees loops no longer wanted, links the rest,
 * and sets owners and places. Faces with many coedges also get an index, which must hear of loops
 * that come or go. The coedge queries use that index if there is one and walk the loops otherwise;
 * places number the walk, so both ways agree on which coedge comes first.
 */
#include <algorithm>
#include <unordered_map>

#include "afr/adjacency.h"
#include "afr/model/face_index.h"
#include "afr/model/walk.h"
#include "fr/afr.h"
#include "fr/topology.h"

namespace {

// The test is >=, so a face with 63 coedges is walked and one with 64 gets an index.
constexpr int kManyCoedges = 64;  // from here on an index beats a walk

// A snapshot of the chain, so that callers can relink or delete loops while they go over it.
std::vector<AFR_LOOP*> Chain(AFR_LOOP* first) {
  std::vector<AFR_LOOP*> loops;
  for (AFR_LOOP* loop = first; loop; loop = loop->next()) loops.push_back(loop);
  return loops;
}

// Also clears the link of the last loop, which may still point into the chain it came from.
AFR_LOOP* Link(const std::vector<AFR_LOOP*>& loops) {
  for (std::size_t i = 0; i < loops.size(); ++i) loops[i]->set_next(i + 1 < loops.size() ? loops[i + 1] : nullptr);
  return loops.empty() ? nullptr : loops.front();
}

using LoopQuery = int (AFR_LOOP::*)(AFR_Lin_List&, int, AFR_FACE_FILTER) const;

/// `isAsked` holds for loops at the start of the chain, where the external ones are: a plate may have thousands behind.
template <class IsAsked>
int AskLoops(const AFR_LOOP* first, LoopQuery query, AFR_Lin_List& faces, int withVertex, AFR_FACE_FILTER filter,
             IsAsked isAsked) {
  // One loop that answers 0 makes the total 0, yet the loops after it still add their faces.
  int complete = 1;
  for (const AFR_LOOP* loop = first; loop && isAsked(loop); loop = loop->next())
    complete &= (loop->*query)(faces, withVertex, filter);
  return complete;
}

// Without allLoops this asks the first loop alone. A face without loops gives 0 here, but 1 in
// AskBothRims.
int AskOuterBorder(const AFR_FACE& face, LoopQuery query, AFR_Lin_List& faces, int allLoops, int withVertex,
                   AFR_FACE_FILTER filter) {
  const AFR_LOOP* first = face.loop();
  return first && AskLoops(first, query, faces, withVertex, filter,
                           [=](const AFR_LOOP* loop) { return allLoops || loop == first; });
}

int AskBothRims(const AFR_FACE& face, LoopQuery query, AFR_Lin_List& faces, int allLoops, int withVertex,
                AFR_FACE_FILTER filter) {
  return AskLoops(face.loop(), query, faces, withVertex, filter,
                  [=](const AFR_LOOP* loop) { return allLoops || loop->is_external(); });
}

}  // namespace

AFR_FACE::AFR_FACE() : AFR_FACE(MOD_FACE()) {}

AFR_FACE::AFR_FACE(const MOD_FACE& face, mil_surf_type surface, int splineCase)
    : m_partFace(face), m_surface(surface), m_splineCase(splineCase) {}

// Delegates first, because the assignment resets m_fillet and frees the chain at m_loop, which
// must hold valid starting values by then.
AFR_FACE::AFR_FACE(const AFR_FACE& other) : AFR_FACE(other.m_partFace) {
  *this = other;
}

AFR_FACE& AFR_FACE::operator=(const AFR_FACE& other) {
  // Without this test the reset of m_fillet below would destroy the very data that is to be
  // copied.
  if (this == &other) return *this;
  AFR_ENT::operator=(other);
  m_numbers = other.m_numbers;
  m_partFace = other.m_partFace;
  m_faceType = other.m_faceType;
  m_clue = other.m_clue;
  m_previousClue = other.m_previousClue;
  m_id = other.m_id;
  m_surface = other.m_surface;
  m_splineCase = other.m_splineCase;
  m_udfId = other.m_udfId;
  m_fillet.reset();
  if (const AFR_FILLET_DATA* fillet = other.m_fillet.get()) {
    using Data = AFR_FILLET_DATA;
    set_cfl_feature_data(fillet->feature(), fillet->faces(Data::spring1), fillet->faces(Data::spring2),
                         fillet->faces(Data::cross));
  }
  m_isFillet = other.m_isFillet;
  m_mergedFaces = other.m_mergedFaces;
  m_isMerged = other.m_isMerged;
  m_isDegenerate = other.m_isDegenerate;
  m_neighbourMissing = other.m_neighbourMissing;

  // The loops are copied deeply, and their coedges start without partners, so the copy has no
  // links to neighbours until it is given some. set_loop_ptr then frees the loops that this face
  // had before.
  std::vector<AFR_LOOP*> loops = Chain(other.m_loop);
  for (AFR_LOOP*& loop : loops) loop = new AFR_LOOP(*loop);
  set_loop_ptr(Link(loops));
  return *this;
}

AFR_FACE::~AFR_FACE() {
  m_fillet.reset();
  // Walks a copy of the set, so the removals may change m_joiningFillets meanwhile.
  for (AFR_FACE* fillet : std::unordered_set<AFR_FACE*>(m_joiningFillets)) {
    fillet->remove_from_spring_faces1(this);
    fillet->remove_from_spring_faces2(this);
    fillet->remove_from_cross_faces(this);
  }
  // Frees the loops while the members still exist, as the destructor of a loop reads m_index of
  // its face.
  set_loop_ptr(nullptr);
}

/// Whether the loops of a flat face are those that it had, but for holes that are gone. `before` gets the loop ahead of
/// each of these.
bool AFR_FACE::only_lost_holes(std::vector<AFR_LOOP*>& before) const {
  if (m_surface != mil_surf_type::plane || !m_loop || !m_loop->next()) return false;
  const MOD_LOOP rim = m_partFace.external_loop();
  if (m_loop->get_part_loop() != rim || m_partFace.num_external_loops() != 1) return false;
  // Starts at 1 for the rim. With four holes of which one is gone, kept ends at 1 + 3 = 4 and
  // matches a part face with 4 loops. Had the part also gained a hole, it would have 5 and the
  // answer would be no.
  int kept = 1;
  AFR_LOOP* last = m_loop;
  // `last` moves on over lost holes too, so with two lost in a row the first of them is the entry
  // for the second.
  for (AFR_LOOP* loop = m_loop->next(); loop; last = loop, loop = loop->next()) {
    if (loop->is_external()) return false;
    if (loop->is_as_part_loop())
      ++kept;
    else
      before.push_back(last);
  }
  return kept == m_partFace.num_loops();
}

/// A plate may have thousands of holes, of which one is gone: the others aren't touched.
void AFR_FACE::drop_lost_holes(const std::vector<AFR_LOOP*>& before) {
  // Backwards, because an entry may itself be a lost hole. For rim, h1, h2, h3 with h1 and h2
  // lost, `before` is {rim, h1}: first h2 goes and h1 links to h3, then h1 goes and the rim links
  // to h3. Forwards, h1 would be read after its deletion.
  for (auto loop = before.rbegin(); loop != before.rend(); ++loop) {
    AFR_LOOP* const hole = (*loop)->next();
    (*loop)->set_next(hole->next());
    delete hole;
  }
  AFR_LOOP* const former = m_loop;
  // The rim is built anew from the part. Deleting the former one takes its coedges out of the
  // index, which has to happen before the new ones are added: they may stand for the same part
  // coedges, and the index keeps the first entry for a key.
  m_loop = new AFR_LOOP(former->get_part_loop(), former->next());
  delete former;
  m_loop->init();
  m_loop->set_owner(this);
  // A rim of 4 coedges gets places -4 to -1. The holes keep theirs, which are 0 or more, and the
  // rim still comes first in the order of the walk.
  int place = -m_loop->num_coedges();  // before those of the holes
  for (AFR_COEDGE* coedge : Ring(m_loop)) coedge->set_place(place++);
  if (m_index) m_index->Add(m_loop);
  // From this loop on the chain was left as it was. take_loops clears the mark and remove_afrloop
  // moves it along.
  m_firstKept = m_loop->next();
}

void AFR_FACE::init() {
  std::vector<AFR_LOOP*> beforeLost;
  if (only_lost_holes(beforeLost)) return drop_lost_holes(beforeLost);
  // Inner loops that still match the part, by their part loop. External loops are left out and so
  // are built anew.
  std::unordered_map<const MDLLoop*, AFR_LOOP*> unchanged;
  for (AFR_LOOP* loop : Chain(m_loop))
    if (!loop->is_external() && loop->is_as_part_loop()) unchanged.emplace(loop->get_part_loop().data(), loop);
  MODENT_LIST parts;
  m_partFace.all_loops(parts);
  std::vector<AFR_LOOP*> rims, inner;
  for (const MOD_LOOP part : parts) {
    const auto known = unchanged.find(part.data());
    AFR_LOOP* loop = known == unchanged.end() ? new AFR_LOOP(part, nullptr) : known->second;
    // A loop that was kept has its coedges already, so this just refreshes whether it is external.
    loop->init();
    (loop->is_external() ? rims : inner).push_back(loop);
  }
  // External loops must lead the chain, as AskBothRims stops at the first loop that isn't. The
  // inner ones follow in reverse: a rim R with holes A, B, C becomes R, C, B, A.
  rims.insert(rims.end(), inner.rbegin(), inner.rend());
  take_loops(rims);
}

// The face takes ownership of the chain and deletes those of its former loops that aren't in it;
// null deletes them all.
void AFR_FACE::set_loop_ptr(AFR_LOOP* first) {
  take_loops(Chain(first));
}

/// Loops that were the face's already stay in its index: a plate may have thousands, of which one goes.
void AFR_FACE::take_loops(const std::vector<AFR_LOOP*>& loops) {
  const std::unordered_set<const AFR_LOOP*> wanted(loops.begin(), loops.end());
  const std::vector<AFR_LOOP*> former = Chain(m_loop);
  const auto isWanted = [&](const AFR_LOOP* loop) { return wanted.count(loop) > 0; };
  // If no former loop stays, the index goes first, which spares the destructors of the loops from
  // taking out their coedges one by one.
  if (std::none_of(former.begin(), former.end(), isWanted)) m_index.reset();
  for (AFR_LOOP* loop : former)
    if (!isWanted(loop)) delete loop;
  m_loop = Link(loops);
  m_firstKept = nullptr;
  int places = 0;
  for (AFR_LOOP* loop : loops) {
    // Must come before set_owner: a loop with another owner is how a newcomer is told from one
    // that is in the index already.
    if (m_index && loop->get_owner() != this) m_index->Add(loop);
    loop->set_owner(this);
    for (AFR_COEDGE* coedge : Ring(loop)) coedge->set_place(places++);
  }
  // An index that survived is kept, even if the face now has fewer coedges than the limit.
  if (!m_index && places >= kManyCoedges) m_index = std::make_unique<AFR_FACE_INDEX>(m_loop);
}

void AFR_FACE::remove_afrloop(AFR_LOOP* gone) {
  // Compares successors, so the first loop of the chain stays, and a loop from elsewhere is
  // ignored. Without the test of `gone`, null would match the end of the chain.
  for (AFR_LOOP* loop = m_loop; loop && gone; loop = loop->next()) {
    if (loop->next() != gone) continue;
    loop->set_next(gone->next());
    // Moved on before the deletion, or the mark would point to a freed loop.
    if (m_firstKept == gone) m_firstKept = gone->next();
    delete gone;
    return;
  }
}

AFR_COEDGE* AFR_FACE::afrcoed_from_coed(const MOD_COEDGE& wanted) const {
  if (m_index) return m_index->Find(wanted);
  for (const AFR_LOOP* loop = m_loop; loop; loop = loop->next()) {
    for (AFR_COEDGE* coedge : Ring(loop))
      if (coedge->get_part_coedge() == wanted) return coedge;
  }
  return nullptr;
}

// If several edges lead to the neighbour, this is the first in the walk, with or without the
// index.
AFR_COEDGE* AFR_FACE::coedge_towards(const AFR_FACE* neighbour) const {
  if (!neighbour) return nullptr;
  if (m_index) return m_index->Towards(neighbour);
  for (const AFR_LOOP* loop = m_loop; loop; loop = loop->next()) {
    for (AFR_COEDGE* coedge : Ring(loop))
      if (coedge->get_neighbour() == neighbour) return coedge;
  }
  return nullptr;
}

// Asks the part for a common coedge and maps it to the face's own; the loop of that coedge is the
// answer.
AFR_LOOP* AFR_FACE::adjacency_loop(const AFR_FACE* other) const {
  if (!is_adjacent_face(this, other)) return nullptr;
  const AFR_COEDGE* common = afrcoed_from_coed(m_partFace.find_common_coedge(other->m_partFace));
  return common ? common->get_afrloop() : nullptr;
}

int AFR_FACE::get_adj_face_list(AFR_Lin_List& faces, int allLoops, int withVertex, AFR_FACE_FILTER filter) const {
  return AskOuterBorder(*this, &AFR_LOOP::get_adj_face_list, faces, allLoops, withVertex, filter);
}

int AFR_FACE::get_nonfillet_adj_face_list(AFR_Lin_List& faces, int allLoops, int withVertex,
                                          AFR_FACE_FILTER filter) const {
  return AskOuterBorder(*this, &AFR_LOOP::get_nonfillet_adj_face_list, faces, allLoops, withVertex, filter);
}

// make_afr_face creates this class for curved faces with two external loops, so even without
// allLoops both rims are asked.
int AFR_TWO_LOOP_FACE::get_adj_face_list(AFR_Lin_List& faces, int allLoops, int withVertex,
                                         AFR_FACE_FILTER filter) const {
  return AskBothRims(*this, &AFR_LOOP::get_adj_face_list, faces, allLoops, withVertex, filter);
}

int AFR_TWO_LOOP_FACE::get_nonfillet_adj_face_list(AFR_Lin_List& faces, int allLoops, int withVertex,
                                                   AFR_FACE_FILTER filter) const {
  return AskBothRims(*this, &AFR_LOOP::get_nonfillet_adj_face_list, faces, allLoops, withVertex, filter);
}

// Takes the difference of two queries: with {A, B} across edges and {A, C, B} including corners,
// it pushes C. The result counts entries that were in `faces` before as well.
int AFR_FACE::get_vtx_adj_faces_on_ext_loop(AFR_Lin_List& faces) const {
  AFR_Lin_List acrossEdges, all;
  get_adj_face_list(acrossEdges, 0, 0);
  get_adj_face_list(all, 0, 1);
  for (int i = 0; i < all.num_entry(); ++i)
    if (!acrossEdges.find(all[i])) faces.push(all[i]);
  return faces.num_entry();
}

// Measures at right angles to this face's plane: from a plane at z = 0, a point at z = 2 gives 2.
// If the other face is parallel any of its points will do, so the start of its loop saves the
// search for the closest one. A missing face or loop gives 0.
double AFR_FACE::distance_from_parallel_planar_face(const AFR_FACE* other) const {
  if (!other || !m_loop) return 0.0;
  const FRPosition here = m_loop->get_part_loop().start().start_pos();
  const FRUnitVector normal = m_partFace.planar_normal();
  const bool isAnyPointAsNear = other->m_loop && parallel(other->m_partFace.planar_normal(), normal);
  const FRPosition there =
      isAnyPointAsNear ? other->m_loop->get_part_loop().start().start_pos() : other->m_partFace.get_closest_point(here);
  return there.distance(there.project_on_plane(here, normal));
}

int AFR_FACE::is_face_four_edged() const {
  return get_dts1() == 4 && get_dts3() == 0;
}

// Covers the edges of holes too. A curved face gives 0, even if all its edges are lines.
int AFR_FACE::all_edges_linear() const {
  if (m_surface != mil_surf_type::plane) return 0;
  MODENT_LIST edges;
  m_partFace.all_edges(edges);
  for (const MOD_EDGE edge : edges)
    if (edge.geometry().type() != mil_curve_type::line) return 0;
  return 1;
}

// The comparison of identity() keeps a face with two rims from matching one without, whatever
// their numbers.
int AFR_FACE::are_DTS_values_identical(const AFR_FACE* other) const {
  return other && get_dts1() == other->get_dts1() && get_dts3() == other->get_dts3() &&
         get_dts4() == other->get_dts4() && get_dts5() == other->get_dts5() && identity() == other->identity();
}

int AFR_FACE::is_clue_sameas_before() const {
  const dts_values& n = m_numbers;
  for (const dts_number* number :
       {&n.dts1, &n.dts3, &n.dts4, &n.dts5, &n.dts6, &n.dfs0, &n.dfs1, &n.dfs3_cx, &n.dfs3_cv})
    if (!number->is_as_before()) return 0;
  return m_clue == m_previousClue;
}

void AFR_FACE::DetermineFaceDegeneracy() {
  m_isDegenerate = 0;
  // Ends at the first degenerate loop.
  for (AFR_LOOP* loop = m_loop; loop && !m_isDegenerate; loop = loop->next()) m_isDegenerate = loop->is_degenerate();
}

int AFR_FACE::is_face_degenerate() {
  DetermineFaceDegeneracy();
  return m_isDegenerate;
}

// Gives null if the face has no geometry or its surface is of no known kind. The caller owns the
// result, which has no loops until init. A cylinder with two external loops becomes an
// AFR_TWO_LOOP_FACE, while a plane with two stays an AFR_FACE.
AFR_FACE* make_afr_face(const MOD_FACE& face) {
  if (face.geometry().isNULL()) return nullptr;
  mil_surf_type surface = mil_surf_type::none;
  int splineCase = 0;
  face.surf_type(surface, splineCase);
  if (surface == mil_surf_type::none) return nullptr;
  const bool hasTwoRims = surface != mil_surf_type::plane && face.num_external_loops() == 2;
  return hasTwoRims ? new AFR_TWO_LOOP_FACE(face, surface, splineCase) : new AFR_FACE(face, surface, splineCase);
}
