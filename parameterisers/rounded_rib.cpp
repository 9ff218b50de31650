#include "parameterisers/rounded_rib.h"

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

struct Crossing {
  MOD_FACE opposite;
  Faces top;
};

/// The shortest way to the other side. A bevel on either edge of a flat top makes it three faces long.
Crossing CrossTop(const MOD_FACE& side) {
  constexpr int kMostFaces = 3;
  Faces passed;
  passed.Append(side);
  std::vector<Faces> ways(1);
  for (int length = 0; length <= kMostFaces; ++length) {
    std::vector<Faces> longer;
    for (const Faces& way : ways) {
      for (const MOD_FACE next : AcrossConvexEdges(length == 0 ? side : MOD_FACE(way[length - 1]))) {
        if (AreOpposite(side, next)) return {next, way};
        if (!passed.AddUnique(next)) continue;
        longer.push_back(way);
        longer.back().Append(next);
      }
    }
    ways = longer;
  }
  return {};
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
  Faces withTop = own;
  TXPParamUtils().GetNeigborFacesIgnoringChamfil(withTop.AddUniqueList(crossing.top), convex, around);
  for (const MOD_FACE face : crossing.top)
    if (!IsMarked(face)) own.AddUnique(face);
  rib = own;
  return true;
}
