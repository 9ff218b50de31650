#pragma once

#include "afr/model/candidate.h"
#include "afr/model/round_mouth.h"

// What several searches ask of the faces that they gather.

// Their tables tell a feature by the edges between its faces.
constexpr int kConcave = AFR_EDGE_NOT_CONVEX;
constexpr int kConvex = AFR_EDGE_CONVEX;

bool IsAllowed(FEA_SUB_TYPE subType);
bool IsAllowed(VOLUME_TYPE volume);
/// Whether the host wants holes with such a mouth: round ones only when it asks for them by their type.
bool IsMouthAllowed(const AFR_LOOP* mouth);

/// The walls of a floor: simple faces along its border. None when the face can't be a floor.
FaceList get_simple_neighbour_faces(const AFR_FACE* face);
/// The others along its border, where the feature opens.
FaceList get_open_neighbour_faces(const AFR_FACE* face);

/// The faces beyond the walls of a floor.
FaceList collect_end_faces(const FaceList& sides, const AFR_FACE* base);
/// Whether the end faces close the feature as one, with one kind of edge to the walls.
bool check_end_faces(const FaceList& ends, const FaceList& sides);
/// Where walls stand on walls, as on the rounded ones around a floor: climbs them up to the one face that encloses
/// them all, which becomes the end. False when there is none.
bool extend_multi_chain_side_faces(FaceList& sides, FaceList& ends);

/// Adds the fillets around the floor and walls to the walls, those towards the end to the open sides.
void collect_fillet_faces(const AFR_FACE* base, FaceList& sides, const FaceList& ends, FaceList& openSides);
/// The same for a feature that passes through, by the faces at both its ends.
void collect_hole_fillet_faces(const FaceList& bases, const FaceList& ends, FaceList& sides, FaceList& openSides);
/// Whether the feature has every face around its floor; always so unless the control asks.
bool check_closed_contour(const AFR_FACE* base, const FaceList& sides, const FaceList& openSides, const FaceList& ends);

/// A wall on which the feature can rather be built; null when none is better.
AFR_FACE* find_better_base_face(const AFR_FACE* face, const FaceList& sides);
/// The kind of the face's edge towards the first of the faces that it meets, or if asked the kind
/// of its edges towards all; unknown when it meets none or they differ.
ANGLE_TYPE get_edge_kind_to_faces(const AFR_FACE* face, const FaceList& faces, bool all = false);
