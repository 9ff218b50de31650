/*
 * Describes a piece of a face or a bare surface between two limits, each of which is an edge, a
 * curve or a point. Every public form of the constructor ends in the one that takes all five
 * values. What differs is the flip: with an edge of a face as first limit it is worked out from
 * the topology, with a bare surface the caller gives it, and otherwise it is 0.
 */
#include "fr/profiles/face_with_limits.h"

#include "fr/topology/convexity.h"
#include "topology/coedges.h"

int FRFaceWithLimits::Limit::GetEdge(FREDGE& out) const {
  if (edge.isNULL()) return 0;
  out = edge;
  return 1;
}
// Writes the output even when it returns 0, so only the result tells whether there is a curve.
int FRFaceWithLimits::Limit::GetCurve(FRCURVE& out) const {
  out = curve;
  return hasCurve;
}
int FRFaceWithLimits::Limit::GetPoint(FRPosition& out) const {
  if (hasCurve) return 0;
  out = point;
  return 1;
}

namespace {

/// Exactly one coedge lies between the two limits, behind a concave corner at the first.
bool AreAdjacent(const MOD_COEDGE& first, const MOD_COEDGE& second) {
  const MOD_COEDGE next = first.next(), previous = first.previous();
  const auto isConcave = [](const MOD_COEDGE& a, const MOD_COEDGE& b) {
    return FRVertexUtil::GetVertexConvexity(a, b) == FRConvexity::concave;
  };
  // The second limit may follow or precede the first around the loop. In a loop of four both hold
  // for opposite coedges, and a concave corner at either end of the first will do.
  return (next.next() == second && isConcave(first, next)) ||
         (previous.previous() == second && isConcave(previous, first));
}

/// Which way the section leaves the first limit.
int FlipFor(const MOD_FACE& face, const MOD_EDGE& edge, bool adjacent) {
  // The flip starts as true when the sense of the face equals the adjacency.
  const bool flip = face.sense() == adjacent;
  // Differing senses of edge and coedge turn the flip over: true becomes 0 and false becomes 1.
  // Equal senses leave it alone.
  return flip != (edge.sense() != CoedgeOn(face, edge).sense());
}

}  // namespace

FRFaceWithLimits::FRFaceWithLimits(const FRFACE& face, const FRSURFACE& surface, const Limit& limit1,
                                   const Limit& limit2, int flip)
    : m_face(face), m_surface(surface), m_limit1(limit1), m_limit2(limit2), m_flip(flip) {}

FRFaceWithLimits::FRFaceWithLimits(const FRFACE& face, const FRPosition& limit1, const FRPosition& limit2)
    : FRFaceWithLimits(face, MOD_FACE(face).geometry(), Limit(limit1), Limit(limit2), 0) {}
FRFaceWithLimits::FRFaceWithLimits(const FRFACE& face, const FRPosition& limit1, const FREDGE& limit2)
    : FRFaceWithLimits(face, MOD_FACE(face).geometry(), Limit(limit1), Limit(limit2), 0) {}
// A point has no coedge to be adjacent to, hence the fixed false.
FRFaceWithLimits::FRFaceWithLimits(const FRFACE& face, const FREDGE& limit1, const FRPosition& limit2)
    : FRFaceWithLimits(face, MOD_FACE(face).geometry(), Limit(limit1), Limit(limit2), FlipFor(face, limit1, false)) {}
FRFaceWithLimits::FRFaceWithLimits(const FRFACE& face, const FREDGE& limit1, const FREDGE& limit2)
    : FRFaceWithLimits(face, MOD_FACE(face).geometry(), Limit(limit1), Limit(limit2),
                       FlipFor(face, limit1, AreAdjacent(CoedgeOn(face, limit1), CoedgeOn(face, limit2)))) {}
FRFaceWithLimits::FRFaceWithLimits(const FRSURFACE& surface, const FRPosition& limit1, const FRPosition& limit2,
                                   int flip)
    : FRFaceWithLimits(FRFACE(), surface, Limit(limit1), Limit(limit2), flip) {}
FRFaceWithLimits::FRFaceWithLimits(const FRSURFACE& surface, const FRPosition& limit1, const FRCURVE& limit2, int flip)
    : FRFaceWithLimits(FRFACE(), surface, Limit(limit1), Limit(limit2), flip) {}
FRFaceWithLimits::FRFaceWithLimits(const FRSURFACE& surface, const FRCURVE& limit1, const FRPosition& limit2, int flip)
    : FRFaceWithLimits(FRFACE(), surface, Limit(limit1), Limit(limit2), flip) {}
FRFaceWithLimits::FRFaceWithLimits(const FRSURFACE& surface, const FRCURVE& limit1, const FRCURVE& limit2, int flip)
    : FRFaceWithLimits(FRFACE(), surface, Limit(limit1), Limit(limit2), flip) {}
