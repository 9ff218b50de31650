#pragma once

#include "shapes.h"

// What a person would call a feature. Many of the volumes that the library finds are only the part's own outline, or a
// ledge in a larger feature.

constexpr double kWidestCorner = 0.35;  // cosine, 110 degrees: a floor and a wall that leans back

/// Something stands on it, or it stands on something.
bool StandsInCorner(const MOD_FACE& face);
/// The most that two places in a hollow look at each other: -1 right at each other, 0 in a right angle.
double MostFacing(const Faces& hollow);
/// The most that two sides turn away from each other.
double MostTurned(const Faces& block);
/// Flat, so many times as wide as thick, and higher than thick.
bool IsThinWall(const MOD_FACE& side, double thickness, double leastWidth);

/// A vee in a surface.
bool IsVee(const Shape& shape);
bool IsPocket(const Shape& shape);
/// For fingers or a spanner, between two shoulders that are far lower than it is long. Less long, it is a slot.
bool IsFlatBetweenShoulders(const Shape& shape);
bool IsSlot(const Shape& shape);
bool IsStep(const Shape& shape);
const char* KindOf(const Shape& shape);
/// Rounding leaves films and splinters that nobody sees.
bool IsFilm(const Shape& shape);
/// Between walls that are so far apart for their size that nothing else makes a hollow of them either.
bool IsOpenAir(const Shape& shape);
/// A depression that is no more than a side, a bend or an open corner of the part, or what is most of the part itself.
bool IsOutline(const Shape& shape, double partVolume);
/// Away from its corner, as the side of a bearing block does over its plate: two bodies meet there.
bool GoesOnAroundTop(const MOD_FACE& side);
