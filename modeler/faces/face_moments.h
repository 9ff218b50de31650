#pragma once

#include "modeler/records/records.h"

/// Integrals over a face, taken about a point of its own so that they hold wherever the
/// body lies: q is the way from that point, n the outward normal.
struct FaceMoments {
  FRPosition origin;
  double area = 0;
  FRVector first;       // of q
  FRVector normal;      // of n
  FRVector product[3];  // of q.x n, q.y n and q.z n
  FRVector solid;       // of q (q . n)

  /// Others about the same origin, or takes them away.
  void Add(const FaceMoments& other, int times = 1);

  /// What the face adds to its body, seen from `apex`: the cone from there to the face. Not a number where that
  /// can't be told.
  double Volume(const FRPosition& apex) const;
  /// The same of the position relative to `apex`.
  FRVector VolumeMoment(const FRPosition& apex) const;
};

/// Worked out once for a face and kept until it changes.
const FaceMoments& MomentsOf(const MDLFace* face);
