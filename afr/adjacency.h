#pragma once

#include "fr/afr.h"

// Questions about faces and the edges between them that all of automatic recognition asks.
// Null faces are neighbours of none.

/// `angle` receives that of MOD_COEDGE::edge_mid_convexity.
ANGLE_TYPE compute_edge_angle_type(const MOD_COEDGE& coedge, double* angle);
/// The type of the first edge in the walk round `a` in which it meets `b`; unknown without one.
ANGLE_TYPE get_edge_type_between(const AFR_FACE* a, const AFR_FACE* b);

/// The same through a fillet that joins them, if the control for filleted features is on.
ANGLE_TYPE get_nonfillet_edge_type_between(const AFR_FACE* a, const AFR_FACE* b);

int is_adjacent_face(const AFR_FACE* a, const AFR_FACE* b);
/// With the control for filleted features on, faces joined by a fillet are adjacent too.
int is_nonfillet_adjacent_face(const AFR_FACE* a, const AFR_FACE* b);
/// The first coedge of `a` that has `b` across its edge, if the control says so beyond a fillet.
AFR_COEDGE* get_adjacency_coedge(const AFR_FACE* a, const AFR_FACE* b);

/// The first coedge of the face towards one of the others, earlier ones first.
AFR_COEDGE* get_coedge_towards_list(const AFR_Lin_List& faces, const AFR_FACE* face);

/// The fillets that join the faces, in the order in which they lie along `a`.
std::vector<AFR_FACE*> get_fillets_between(const AFR_FACE* a, const AFR_FACE* b);

int faces_share_vertex(const AFR_FACE* a, const AFR_FACE* b);

/// 1 when the way turns clockwise about the normal, or does not turn in its plane; 0 when it
/// goes straight on.
int is_clockwise_turn(const FRVector& from, const FRVector& to, const FRUnitVector& normal);
