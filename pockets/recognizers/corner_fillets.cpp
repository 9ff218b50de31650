#include "pockets/pool/blends.h"
#include "pockets/recognizers/corner_steps.h"
#include "pockets/recognizers/passage.h"
#include "topology/coedges.h"

// Where blended walls meet under a blended edge, further blends turn the corner: one that touches a
// blend along the edge, and from there on whatever lies between the walls.

namespace {

using Faces = AFREntList<FRFACE>;

int TouchesAny(const MOD_FACE& face, const Faces& others) {
  return std::any_of(others.begin(), others.end(), [&](const FRFACE& other) { return face.IsAdjoining(other); });
}

/// The first face that is a blend and touches one of the others; null when there is none.
template <class Candidates>
MOD_FACE FirstBlendBeside(const McPocketUtil& util, const Candidates& candidates, const Faces& known,
                          const Faces& others) {
  for (const MOD_FACE face : candidates)
    if (!known.Contains(face) && TouchesAny(face, others) && BlendOf(util, face)) return face;
  return {};
}

Faces CornerBlends(const McPocketUtil& util, const MOD_VERTEX& vertex, const CornerPocket& pocket) {
  const Faces alongEdges = FacesOfFillets(pocket.EdgeFillets);
  Faces around = alongEdges;
  around.AddUniqueList(pocket.Walls);
  Faces known = around, found;
  known.AddUnique(pocket.Base);

  MODENT_LIST atVertex;
  vertex.all_faces(atVertex);
  MOD_FACE next = FirstBlendBeside(util, atVertex, known, alongEdges);
  while (!next.isNULL()) {
    found.Append(next);
    known.Append(next);
    const MODENT_LIST beside = FacesAround(next);
    next = FirstBlendBeside(util, beside, known, around);
  }
  return found;
}

}  // namespace

void CollectCornerFillets(const McPocketUtil& util, const MOD_VERTEX& vertex, CornerPocket& pocket) {
  if (pocket.EdgeFillets.Count() == 0) return;
  for (const MOD_FACE face : CornerBlends(util, vertex, pocket)) {
    const int isAtEdge = face.AreConnected(pocket.Base, 1) || face.AreConnected(pocket.FarFace, 1);
    (isAtEdge ? pocket.EdgeFillets : pocket.WallFillets).AddUnique(BlendOf(util, face));
  }
}
