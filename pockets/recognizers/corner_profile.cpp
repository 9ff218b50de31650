/*
 * Turns the faces gathered around a corner notch into an open profile: first a row of faces with
 * gaps closed where a touching face is found, then the edges between neighbours in that row. The
 * second step pairs each face only with its successor, so it relies on the order made by the
 * first.
 */
#include "pockets/recognizers/corner_steps.h"
#include "pockets/recognizers/passage.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The blends of the pocket stand between its walls without being among them.
MOD_FACE FaceInGap(const MOD_FACE& a, const MOD_FACE& b, const Faces& candidates) {
  for (const MOD_FACE face : FacesAround(a))
    if (face != b && candidates.Contains(face) && face.IsAdjoining(b)) return face;
  return {};
}

double DistanceFrom(const MOD_FACE& base, const MOD_COEDGE& coedge) {
  return std::min(base.get_shortest_distance(coedge.start_pos()), base.get_shortest_distance(coedge.end_pos()));
}

}  // namespace

Faces OrderedProfileFaces(const CornerPocket& pocket) {
  Faces ring;
  if (!pocket.FaceBefore.isNULL()) ring.Append(pocket.FaceBefore);
  ring.AddUniqueList(pocket.Walls);
  if (!pocket.FaceAfter.isNULL()) ring.AddUnique(pocket.FaceAfter);
  // Only blends between walls, or faces of the row itself, may close a gap; those in EdgeFillets
  // alone may not.
  Faces own = FacesOfFillets(pocket.WallFillets);
  own.AddUniqueList(ring);

  Faces ordered;
  for (const MOD_FACE face : ring) {
    const MOD_FACE last = ordered[ordered.Count() - 1];
    if (!last.isNULL() && !last.IsAdjoining(face)) {
      const MOD_FACE between = FaceInGap(last, face, own);
      if (!between.isNULL()) ordered.Append(between);
    }
    ordered.Append(face);
  }
  ordered.Reverse();
  return ordered;
}

AFREntList<FREDGE> ProfileEdges(const Faces& faces, const MOD_FACE& base) {
  AFREntList<FREDGE> edges;
  // Last and first face aren't paired: four faces give at most three edges, fewer when neighbours
  // share none.
  for (int i = 0; i + 1 < faces.Count(); ++i) {
    MOD_COEDGE nearest;
    for (const MOD_COEDGE coedge : MOD_FACE(faces[i]).find_common_coedge_list(faces[i + 1]))
      if (nearest.isNULL() || DistanceFrom(base, coedge) < DistanceFrom(base, nearest)) nearest = coedge;
    if (!nearest.isNULL()) edges.Append(nearest.edge());
  }
  return edges;
}
