#pragma once

#include "afr/model/candidate.h"

// A search looks whether the surroundings of a face are a feature of its kind, and sorts them
// into a candidate; null when they aren't. Only the body's numbers and face types are read,
// a few searches also set face types.

/// Floors of pockets and tops of bosses.
Candidate search_pocket_feature(AFR_FACE* floor);
/// Floors with one open side. May move on to a better floor among the walls.
Candidate search_slot_feature(AFR_FACE* floor);
/// Floors with two open sides. Moves on to a better floor only if it may.
Candidate search_corner_slot_feature(AFR_FACE* floor, bool mayMove = true);
/// Floors in a corner, told only after everything simpler is gone.
Candidate search_corner_slot_depression(AFR_FACE* floor);

/// Inner loops where something passes through the face.
Candidate search_thru_hole_feature(const AFR_LOOP* mouth);
/// The same for a hole that has open sides.
Candidate search_virtual_thru_hole_feature(const AFR_LOOP* mouth);

/// Floors whose far end need not touch the walls. `try_again` tells that a better floor was
/// tried instead, and that the given one deserves a second search, with `may_move` false.
Candidate search_blind_hole_feature(AFR_FACE* floor, bool mayMove, bool* tryAgain);
/// Inner loops, with everything that lies behind them.
Candidate search_generic_blind_hole_feature(const AFR_LOOP* mouth);
/// Floors open on one or two sides, the far end as with blind holes.
Candidate search_new_virtual_feature(AFR_FACE* floor);
/// Floors that other features cut into, on however many sides.
Candidate search_cut_floor(AFR_FACE* floor);
