#pragma once

#include "faces.h"
#include "fr/afr.h"
#include "print.h"

// What a person would call a feature. The library finds every volume that was taken off or put on; many of them are
// only the part's own outline, or a ledge in a larger feature.

/// Flat, so many times as wide as thick, and higher than thick.
bool IsThinWall(const MOD_FACE& side, double thickness, double leastWidth);

/// A form feature with what the rules ask of it again and again.
struct Shape {
  Shape(const AFS& found, const Blends& blends);

  const AFS* found;
  const ATOMIC_FORM_FEATURE* feature;
  Faces faces;
  double volume;
  int openSides;
};

/// Where a hollow opens, and how deep it is from there.
struct Mouth {
  FRUnitVector out;
  double area, depth;
};
/// A notch is open on several sides: the largest is its mouth, or the one from which it's less deep.
Mouth MouthOf(const Shape& notch);
/// Of a flat or a keyway, in the outside of what that is cut into; without an area for others.
Mouth MouthInRound(const Shape& slot);

/// Its ends look away from each other: those of half a ring don't.
bool RunsStraight(const Shape& channel);

/// Without the sides of the part with which a boss or a rib is flush.
Faces OwnFaces(const Shape& shape);
bool IsSlot(const Shape& shape);
bool IsStep(const Shape& shape);
const char* KindOf(const Shape& shape);
/// Rounding leaves films and splinters that nobody sees.
bool IsFilm(const Shape& shape);
/// Between walls that are so far apart for their size that nothing else makes a hollow of them either.
bool IsOpenAir(const Shape& shape);
/// A depression that is no more than a side, a bend or an open corner of the part, or what is most of the part itself.
bool IsOutline(const Shape& shape, double partVolume);
