#pragma once

#include "neighbourhood.h"

/// A step may go on around the corners of its floor, where the library finds no other.
Faces StepRoundCorners(const Shape& step, const Neighbourhood& all, const Blends& blends);
/// What both stand on, one around a corner of the other where the floor nearly ends; null if there is none.
MOD_FACE FloorBeyondNeck(const Faces& step, const Faces& other);
/// A ledge along an edge of the part: square, longer than wide or high, and small beside the part. Else two bodies meet
/// there, as in an angle or where a lug stands on a plate.
bool IsRebate(const Faces& hollow, double partVolume);
/// Flat floors with a wall that bends around them, as where room is made for the head of a screw. Such a wall may also
/// lead on into one of the other hollows: then it's no ledge.
std::vector<Faces> RoundedLedgesIn(const Faces& hollow, const Faces& others);
/// Around what takes up nearly all of a side of the part: not that is seen, but the ledge in the edge of the side.
/// Empty if there is none.
Faces LedgeAlong(const Faces& block, double partVolume);
/// Lines may part a wall, as where a seat ends at it.
Faces WithFlushPieces(const Faces& step);
