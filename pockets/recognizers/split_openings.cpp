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

struct SeenLoop {
  std::vector<FRPosition> points;
  FRUnitVector outwards;
};

/// A round face looks in all directions: what lies on it is seen once it is unrolled. False for what goes around the
/// axis, as the end of a bore does.
bool Unroll(const MOD_FACE& face, SeenLoop& loop) {
  FRPosition root;
  FRUnitVector axis;
  double radius = 0, taper = 0, turn = 0;
  if (!face.GetSimplifiedConeParams(root, radius, taper, axis)) return true;
  const auto across = [&](const FRPosition& point) { return axis * (point - root); };
  const FRPosition start = loop.points.back();
  loop.outwards = axis * face.normal(start) % across(start) > 0 ? FRZAxis : -FRZAxis;
  FRVector last = across(start);
  for (FRPosition& point : loop.points) {
    const FRVector next = across(point);
    turn += std::atan2(last * next % axis, last % next);
    point = FRPosition(turn, (point - root) % axis, 0);
    last = next;
  }
  return std::fabs(turn) < FR_PI;
}

/// Seen from outside, a face lies on the left of its boundary: around an opening this runs clockwise.
int RunsAroundOpening(const AFREntList<FRCOEDGE>& loop) {
  SeenLoop seen;
  FRVector outwards;
  for (const MOD_COEDGE coedge : loop) {
    seen.points.push_back(coedge.start_pos());
    seen.points.push_back(coedge.mid_pos());
    outwards += coedge.mid_norm();
  }
  seen.outwards = normalise(outwards);
  return Unroll(MOD_COEDGE(loop[0]).owner_face(), seen) &&
         GetSignedAreaOfPolygon(static_cast<int>(seen.points.size()), seen.points.data(), seen.outwards) < -FR_RESABS;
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
