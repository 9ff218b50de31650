/*
 * Walks from one picked side face over convex edges until it meets the other side of the same
 * wall, then gathers both sides, the faces between them and the neighbours. CrossTop supplies the
 * opposite side and the faces crossed on the way. FindRoundedRib refuses the pair unless both
 * sides have a concave neighbour, and writes to its output lists only after that.
 */
#include "parameterisers/rounded_rib.h"

#include <cmath>
#include <vector>

#include "fr/parameterisers/param_utils.h"
#include "fr/topology.h"
#include "parameterisers/rib_faces.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

bool IsMarked(const MOD_FACE& face) {
  return QueryCflFeatureFaceAttrib(FRFACE(face)) != nullptr;
}

Faces AcrossConvexEdges(const MOD_FACE& face) {
  Faces across;
  for (const MOD_COEDGE& coedge : CoedgesOf(face))
    if (ConvexityOf(coedge.edge_mid_convexity()) == FRConvexity::convex) across.AddUnique(coedge.owner_face_partner());
  return across;
}

/// Straight behind the face, rather than somewhere along its plane.
bool LiesBehind(const MOD_FACE& face, const MOD_FACE& other) {
  const FRPosition point = face.get_point_on_face();
  return other.isOnFace(point.project_on_plane(other.get_point_on_face(), other.planar_normal()));
}

// One direction is enough: a point of a large side may fall beside a small one, though the small
// one lies wholly behind it.
bool AreSidesOfOneWall(const MOD_FACE& a, const MOD_FACE& b) {
  return AreOpposite(a, b) && (LiesBehind(a, b) || LiesBehind(b, a));
}

struct Crossing {
  MOD_FACE opposite;
  Faces top;
  double thickness = HUGE_VAL;
};

/// The shortest way to the other side, the nearest of several: what lies beyond it belongs to other features. A bevel
/// on either edge of a flat top makes the way three faces long.
Crossing CrossTop(const MOD_FACE& side) {
  constexpr int kMostFaces = 3;
  Faces passed;
  passed.Append(side);
  // A single empty way makes round 0 start from the side itself. In round 3 a way holds three
  // faces, say bevel, top and bevel, and the next face is the opposite side.
  std::vector<Faces> ways(1);
  Crossing nearest;
  for (int length = 0; length <= kMostFaces && nearest.opposite.isNULL(); ++length) {
    std::vector<Faces> longer;
    for (const Faces& way : ways) {
      for (const MOD_FACE next : AcrossConvexEdges(length == 0 ? side : MOD_FACE(way[length - 1]))) {
        const double thickness = DepthBehind(side, next);
        if (thickness < nearest.thickness && AreSidesOfOneWall(side, next)) nearest = {next, way, thickness};
        if (!passed.AddUnique(next)) continue;
        longer.push_back(way);
        longer.back().Append(next);
      }
    }
    ways = longer;
  }
  return nearest;
}

bool StandsOnSomething(const MOD_FACE& side) {
  Faces convex, concave;
  TXPParamUtils().GetNeigborFacesIgnoringChamfil(side, convex, concave);
  return concave.Count() > 0;
}

}  // namespace

bool FindRoundedRib(const MOD_FACE& picked, Faces& rib, Faces& around) {
  const Crossing crossing = CrossTop(picked);
  if (crossing.opposite.isNULL() || !StandsOnSomething(picked) || !StandsOnSomething(crossing.opposite)) return false;
  Faces own, convex;
  for (const MOD_FACE& side : {picked, crossing.opposite}) {
    Faces pieces;
    TXPParamUtils().CollectSplitFaces(side, pieces);
    own.AddUniqueList(pieces);
  }
  for (const MOD_FACE face : crossing.top)
    if (!IsMarked(face)) own.AddUnique(face);
  AddFacesBetweenSides(own);
  rib = own;
  // The marked blends join own only after rib was copied, so neighbours are sought around the
  // whole top while rib stays without them.
  TXPParamUtils().GetNeigborFacesIgnoringChamfil(own.AddUniqueList(crossing.top), convex, around);
  return true;
}
