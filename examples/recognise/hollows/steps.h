#pragma once

#include "neighbourhood.h"

/// A step may go on around the corners of its floor, where the library finds no other.
AFREntList<FRFACE> StepRoundCorners(const Shape& step, const Neighbourhood& all, const Blends& blends);
/// What both stand on, one around a corner of the other where the floor nearly ends; null if there is none.
MOD_FACE FloorBeyondNeck(const AFREntList<FRFACE>& step, const AFREntList<FRFACE>& other);
/// A ledge along an edge of the part: square, longer than wide or high, and small beside the part. Else two bodies meet
/// there, as in an angle or where a lug stands on a plate.
bool IsRebate(const AFREntList<FRFACE>& hollow, double partVolume);
/// Flat floors with a wall that bends around them, as where room is made for the head of a screw. Such a wall may also
/// lead on into one of the other hollows: then it's no ledge.
std::vector<AFREntList<FRFACE>> RoundedLedgesIn(const AFREntList<FRFACE>& hollow, const AFREntList<FRFACE>& others);
/// Around what takes up nearly all of a side of the part: not that is seen, but the ledge in the edge of the side.
/// Empty if there is none.
AFREntList<FRFACE> LedgeAlong(const AFREntList<FRFACE>& block, double partVolume);
/// Those in the edges of what stands on the part.
AFREntList<FRFACE> LedgesIn(const AFREntList<FRFACE>& block, double partVolume);
/// Lines may part a wall, as where a seat ends at it.
AFREntList<FRFACE> WithFlushPieces(const AFREntList<FRFACE>& step);
