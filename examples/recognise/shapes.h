#pragma once

#include "faces.h"
#include "fr/afr.h"
#include "print.h"

// The volumes that the library finds: what was taken off or put on to make the part. What bounds one belongs to the
// part, or is open.

/// A form feature with what the rules ask of it again and again.
struct Shape {
  Shape(const AFS& found, const Blends& blends);

  const AFS* found;
  const ATOMIC_FORM_FEATURE* feature;
  Faces faces;
  double volume;
  int openSides;
};

bool RunsThrough(const Shape& shape);
/// How much of the sides of its volume the part bounds.
double BoundedShare(const Shape& shape);

/// All that bounds a volume.
Faces SidesOf(const ATOMIC_FORM_FEATURE& feature);
/// The sides of a volume where it opens out of the part.
Faces MouthsOf(const ATOMIC_FORM_FEATURE& feature);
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
