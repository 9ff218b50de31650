#include "parameterisers/rounded_rib.h"

#include "fr/parameterisers/param_utils.h"
#include "fr/topology.h"
#include "parameterisers/rib_faces.h"

namespace {

using Faces = AFREntList<FRFACE>;

bool IsMarked(const MOD_FACE& face) {
  return QueryCflFeatureFaceAttrib(FRFACE(face)) != nullptr;
}

Faces AcrossConvexEdges(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  Faces across;
  for (const MOD_COEDGE coedge : coedges)
    if (ConvexityOf(coedge.edge_mid_convexity()) == FRConvexity::convex) across.AddUnique(coedge.owner_face_partner());
  return across;
}

/// A blend needs no mark when its shape shows it.
bool IsBlend(const MOD_FACE& face) {
  return IsMarked(face) || !face.is_planar();
}

struct Crossing {
  MOD_FACE opposite;
  Faces top;
};

Crossing CrossOneBlend(const MOD_FACE& from, const MOD_FACE& side) {
  for (const MOD_FACE face : AcrossConvexEdges(from))
    if (AreOpposite(side, face)) return {face, {}};
  return {};
}

Crossing CrossTop(const MOD_FACE& side) {
  for (const MOD_FACE blend : AcrossConvexEdges(side)) {
    if (!IsBlend(blend)) continue;
    Crossing crossing = CrossOneBlend(blend, side);
    for (const MOD_FACE second : AcrossConvexEdges(blend)) {
      if (!crossing.opposite.isNULL()) break;
      if (second == side || !IsBlend(second)) continue;
      crossing = CrossOneBlend(second, side);
      crossing.top.Append(second);
    }
    crossing.top.Insert(blend, 0);
    if (!crossing.opposite.isNULL()) return crossing;
  }
  return {};
}

}  // namespace

bool FindRoundedRib(const MOD_FACE& picked, Faces& rib, Faces& around) {
  const Crossing crossing = CrossTop(picked);
  if (crossing.opposite.isNULL()) return false;
  Faces own, convex;
  for (const MOD_FACE& side : {picked, crossing.opposite}) {
    own.AddUnique(side);
    TXPParamUtils().CollectSplitFaces(side, own);
  }
  Faces with_top = own;
  TXPParamUtils().GetNeigborFacesIgnoringChamfil(with_top.AddUniqueList(crossing.top), convex, around);
  if (around.Count() == 0) return false;
  for (const MOD_FACE face : crossing.top)
    if (!IsMarked(face)) own.AddUnique(face);
  rib = own;
  return true;
}
