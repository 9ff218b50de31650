#include "fr/topology.h"
#include "pockets/recognizers/through_recognizer.h"
#include "topology/coedges.h"

// Many systems write a round face as two halves. An opening over the joint is an inner loop of
// neither, but still one of both together.

namespace {

using Faces = AFREntList<FRFACE>;

/// The face and all that continue its surface over smooth edges.
Faces PiecesOfSurface(const FRFACE& face) {
  Faces pieces;
  pieces.Append(face);
  for (int i = 0; i < pieces.Count(); ++i) {
    const MOD_FACE piece = pieces[i];
    for (const MOD_COEDGE& coedge : CoedgesOf(piece)) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (beyond.isNULL() || pieces.Contains(beyond) || !FREdgeUtil::IsSmooth(coedge.edge())) continue;
      if (piece.geometry_is_same(beyond)) pieces.Append(beyond);
    }
  }
  return pieces;
}

int LiesInOneFace(const AFREntList<FRCOEDGE>& loop) {
  const MOD_FACE first = MOD_COEDGE(loop[0]).owner_face();
  return std::all_of(loop.begin(), loop.end(), [&](const MOD_COEDGE& coedge) { return coedge.owner_face() == first; });
}

/// Seen from outside, a face lies on the left of its boundary: around an opening this runs
/// clockwise. Around the end of a tube, where the normals point everywhere, it does neither.
int RunsAroundOpening(const AFREntList<FRCOEDGE>& loop) {
  std::vector<FRPosition> points;
  FRVector outwards;
  for (const MOD_COEDGE coedge : loop) {
    points.push_back(coedge.start_pos());
    points.push_back(coedge.mid_pos());
    outwards += coedge.mid_norm();
  }
  return GetSignedAreaOfPolygon(static_cast<int>(points.size()), points.data(), normalise(outwards)) < -FR_RESABS;
}

}  // namespace

std::vector<AFREntList<FRCOEDGE>> FindSplitOpenings(const Faces& faces) {
  std::vector<AFREntList<FRCOEDGE>> openings;
  Faces done;
  for (const FRFACE& face : faces) {
    if (done.Contains(face)) continue;
    const Faces pieces = PiecesOfSurface(face);
    done.AddUniqueList(pieces);
    if (pieces.Count() == 1) continue;
    const FRRegion surface(pieces);
    for (const FRBoundary* boundary : surface.GetOuterLoops()) {
      AFREntList<FRCOEDGE> loop;
      boundary->GetBoundaryCoedges(loop);
      if (!LiesInOneFace(loop) && RunsAroundOpening(loop)) openings.push_back(loop);
    }
  }
  return openings;
}
