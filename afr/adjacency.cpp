#include "afr/adjacency.h"

#include "afr/model/walk.h"
#include "fr/topology.h"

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
  AFR_Lin_List neighbours;
  a->get_adj_face_list(neighbours, 0, 0);
  for (int i = 0; i < neighbours.num_entry(); ++i) {
    const auto* fillet = static_cast<const AFR_FACE*>(neighbours[i]);
    const AFR_FILLET_DATA* data = fillet->isFilletFace() ? fillet->get_fillet_data() : nullptr;
    const AFR_Lin_List* beyond = data ? data->other_side(a) : nullptr;
    if (beyond && beyond->find(const_cast<AFR_FACE*>(b))) return 1;
  }
  return 0;
}

AFR_COEDGE* get_adjacency_coedge(const AFR_FACE* a, const AFR_FACE* b) {
  if (!a || !b) return nullptr;
  if (!afr_controls::m_bFilletedFeature) return a->coedge_towards(b);
  for (const AFR_LOOP* loop = a->loop(); loop; loop = loop->next()) {
    for (AFR_COEDGE* coedge : Ring(loop))
      if (coedge->get_nonfillet_neighbour() == b) return coedge;
  }
  return nullptr;
}

int is_clockwise_turn(const FRVector& from, const FRVector& to, const FRUnitVector& normal) {
  return !parallel(from, to) && normalise(from * to) % normal <= FR_RESABS;
}
