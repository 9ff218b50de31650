/*
 * Answers how two faces meet: whether they do, over which coedge, over what kind of edge and at
 * which corners. Direct edges are looked up with coedge_towards; the wider queries also accept a
 * fillet that has one face on its rim and the other beyond it, once m_bFilletedFeature is on.
 * Fillets come from an unordered set, so they are ranked by their place along the first face to
 * keep results steady.
 */
#include "afr/adjacency.h"

#include <algorithm>

#include "fr/topology.h"
#include "topology/coedges.h"
#include "values/entries.h"

namespace {

/// A fillet between the faces is known to both; one of them may have thousands.
const std::unordered_set<AFR_FACE*>& FilletsOfEither(const AFR_FACE* a, const AFR_FACE* b) {
  const auto &ofA = a->get_joining_fillets(), &ofB = b->get_joining_fillets();
  return ofA.size() < ofB.size() ? ofA : ofB;
}

const AFR_Lin_List* FacesBeyond(const AFR_FACE* fillet, const AFR_FACE* face) {
  return fillet->isFilletFace() ? fillet->get_fillet_data()->other_side(face) : nullptr;
}

}  // namespace

ANGLE_TYPE compute_edge_angle_type(const MOD_COEDGE& coedge, double* angle) {
  return ConvexityOf(coedge.edge_mid_convexity(angle)) == FRConvexity::convex ? AFR_EDGE_CONVEX : AFR_EDGE_NOT_CONVEX;
}

ANGLE_TYPE get_edge_type_between(const AFR_FACE* a, const AFR_FACE* b) {
  AFR_COEDGE* common = a ? a->coedge_towards(b) : nullptr;
  return common ? common->get_edge_type() : AFR_ANGLE_UNKNOWN;
}

int is_adjacent_face(const AFR_FACE* a, const AFR_FACE* b) {
  return a && a->coedge_towards(b);
}

std::vector<AFR_FACE*> get_fillets_between(const AFR_FACE* a, const AFR_FACE* b) {
  if (!a || !b) return {};
  std::vector<std::pair<int, AFR_FACE*>> found;
  for (AFR_FACE* fillet : FilletsOfEither(a, b)) {
    const AFR_COEDGE* rim = a->coedge_towards(fillet);
    const AFR_Lin_List* beyond = FacesBeyond(fillet, a);
    if (!rim || !rim->get_afrloop()->is_external() || !beyond) continue;
    if (beyond->find(const_cast<AFR_FACE*>(b))) found.emplace_back(rim->get_place(), fillet);
  }
  // Pairs compare by place first, so fillets with rims at places 7 and 2 come out as 2, 7.
  std::sort(found.begin(), found.end());
  std::vector<AFR_FACE*> fillets;
  for (const auto& entry : found) fillets.push_back(entry.second);
  return fillets;
}

int is_nonfillet_adjacent_face(const AFR_FACE* a, const AFR_FACE* b) {
  if (is_adjacent_face(a, b)) return 1;
  return afr_controls::m_bFilletedFeature && !get_fillets_between(a, b).empty();
}

ANGLE_TYPE get_nonfillet_edge_type_between(const AFR_FACE* a, const AFR_FACE* b) {
  // A direct edge wins over a fillet; with the control off, faces that don't touch get unknown
  // from the direct query.
  if (!afr_controls::m_bFilletedFeature || is_adjacent_face(a, b)) return get_edge_type_between(a, b);
  const std::vector<AFR_FACE*> fillets = get_fillets_between(a, b);
  return fillets.empty() ? AFR_ANGLE_UNKNOWN : fillets.front()->get_fillet_angle_type();
}

AFR_COEDGE* get_adjacency_coedge(const AFR_FACE* a, const AFR_FACE* b) {
  if (!a || !b) return nullptr;
  AFR_COEDGE* first = a->coedge_towards(b);
  if (!afr_controls::m_bFilletedFeature) return first;
  // With the control on, a fillet is itself no neighbour, even when a direct edge was found.
  if (b->isFilletFace()) return nullptr;
  for (const AFR_FACE* fillet : FilletsOfEither(a, b)) {
    AFR_COEDGE* rim = a->coedge_towards(fillet);
    const AFR_Lin_List* beyond = FacesBeyond(fillet, a);
    // Stricter than get_fillets_between: b has to be the first face beyond the fillet, not just
    // one of them.
    if (!rim || !beyond || (*beyond)[0] != b) continue;
    if (!first || rim->get_place() < first->get_place()) first = rim;
  }
  return first;
}

AFR_COEDGE* get_coedge_towards_list(const AFR_Lin_List& faces, const AFR_FACE* face) {
  for (const AFR_FACE* other : EntriesOf<AFR_FACE>(faces))
    if (AFR_COEDGE* coedge = get_adjacency_coedge(face, other)) return coedge;
  return nullptr;
}

int faces_share_vertex(const AFR_FACE* a, const AFR_FACE* b) {
  if (!a || !b) return 0;
  // One of them may have thousands of edges; its corners are looked up, not walked.
  const bool firstIsSmall = a->get_dts1() < b->get_dts1();
  const MOD_FACE small = (firstIsSmall ? a : b)->get_part_face(), other = (firstIsSmall ? b : a)->get_part_face();
  // Each corner of a loop starts one of its coedges, so the start vertices are enough.
  for (const MOD_COEDGE& coedge : CoedgesOf(small)) {
    MODENT_LIST around;
    coedge.GetStartVertex().all_faces(around);
    if (around.find(other)) return 1;
  }
  return 0;
}

int is_clockwise_turn(const FRVector& from, const FRVector& to, const FRUnitVector& normal) {
  // Parallel directions are sorted out first, as their cross product has no direction to
  // normalise. About normal (0,0,1), from (1,0,0) to (0,-1,0) gives -1 and so 1; to (0,1,0) gives
  // +1 and so 0.
  return !parallel(from, to) && normalise(from * to) % normal <= FR_RESABS;
}
