#include "afr/adjacency.h"

#include "fr/topology.h"

namespace {

/// A fillet between the faces is known to both; one of them may have thousands.
const std::unordered_set<AFR_FACE*>& FilletsOfEither(const AFR_FACE* a, const AFR_FACE* b) {
  const auto &of_a = a->get_joining_fillets(), &of_b = b->get_joining_fillets();
  return of_a.size() < of_b.size() ? of_a : of_b;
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

int is_nonfillet_adjacent_face(const AFR_FACE* a, const AFR_FACE* b) {
  if (is_adjacent_face(a, b)) return 1;
  if (!a || !b || !afr_controls::m_bFilletedFeature) return 0;
  for (const AFR_FACE* fillet : FilletsOfEither(a, b)) {
    const AFR_COEDGE* rim = a->coedge_towards(fillet);
    const AFR_Lin_List* beyond = FacesBeyond(fillet, a);
    if (!rim || !rim->get_afrloop()->is_external() || !beyond) continue;
    if (beyond->find(const_cast<AFR_FACE*>(b))) return 1;
  }
  return 0;
}

AFR_COEDGE* get_adjacency_coedge(const AFR_FACE* a, const AFR_FACE* b) {
  if (!a || !b) return nullptr;
  AFR_COEDGE* first = a->coedge_towards(b);
  if (!afr_controls::m_bFilletedFeature) return first;
  if (b->isFilletFace()) return nullptr;
  for (const AFR_FACE* fillet : FilletsOfEither(a, b)) {
    AFR_COEDGE* rim = a->coedge_towards(fillet);
    const AFR_Lin_List* beyond = FacesBeyond(fillet, a);
    if (!rim || !beyond || (*beyond)[0] != b) continue;
    if (!first || rim->get_place() < first->get_place()) first = rim;
  }
  return first;
}

int is_clockwise_turn(const FRVector& from, const FRVector& to, const FRUnitVector& normal) {
  return !parallel(from, to) && normalise(from * to) % normal <= FR_RESABS;
}
