/*
 * Looks at the faces around a feature as though its edge blends were gone, and finds the sharp
 * edges that they replaced. A blend is reached through the attribute on its faces. Its record has
 * two sides of spring faces and coedges, and the side that holds a given face tells which one is
 * far. Crossing the surfaces of both sides gives the sharp edge. Lists of faces and coedges passed
 * in are added to, not cleared.
 */
#include "fr/parameterisers/param_utils.h"

#include <algorithm>

#include "foundation/entity_lists.h"
#include "fr/interactive.h"
#include "fr/topology.h"
#include "parameterisers/edge_blends.h"

namespace {

using Faces = AFREntList<FRFACE>;
using Coedges = AFREntList<FRCOEDGE>;

const CflFeatureData* DataOf(const CflFeature* blend, CflTopolType type) {
  return blend && blend->GetTopolType() == type ? blend->GetFeatureData() : nullptr;
}

/// The blend's coedges on the side away from the face; with them those of the corner blends at its ends.
Coedges FarCoedges(const CflFeatureData& blend, const MOD_FACE& face) {
  Coedges coedges;
  if (blend.GetSpringFaces1().Contains(face))
    coedges = blend.GetSpringCoedges2();
  else if (blend.GetSpringFaces2().Contains(face))
    coedges = blend.GetSpringCoedges1();
  else
    return {};
  for (const FRFACE& end : blend.GetCrossFaces()) {
    const CflFeatureData* corner = DataOf(QueryCflFeatureFaceAttrib(end), CflTopolType::Vertex);
    if (corner) coedges.AddUniqueList(corner->GetCrossCoedges());
  }
  return coedges;
}

void AddAcross(const MOD_COEDGE& coedge, Faces& convex, Faces& concave) {
  const FRConvexity kind = ConvexityOf(coedge.edge_mid_convexity());
  if (kind == FRConvexity::convex) convex.AddUnique(coedge.owner_face_partner());
  if (kind == FRConvexity::concave) concave.AddUnique(coedge.owner_face_partner());
}

/// The coedge of the blend from which its sharp edge is looked for; null for a blend without any.
MOD_COEDGE ReferenceCoedge(const CflFeatureData& blend) {
  return blend.GetSpringCoedges1().Count() > 0 ? blend.GetSpringCoedges1()[0] : blend.GetSpringCoedges2()[0];
}

/// Inside faces, not around them.
bool IsOpening(const Coedges& boundary) {
  // An empty boundary passes as an opening too, so GetBoundaryCoedges leaves it out.
  return std::all_of(boundary.begin(), boundary.end(),
                     [](const MOD_COEDGE& coedge) { return !coedge.loop().external(); });
}

// A curve without a closest point counts as endlessly far, so it loses to one that has a distance.
double DistanceTo(const MOD_CURVE& curve, const FRPosition& point) {
  FRPosition closest;
  return curve.GetClosestPoint(point, closest) ? closest.distance(point) : HUGE_VAL;
}

}  // namespace

// Which side comes first rests on the blend's record alone, so callers ask about both. Null, or a
// blend that is not on an edge, gives 0.
int TXPParamUtils::IsSpring1Found(const Faces& faces, const CflFeature* blend) const {
  const CflFeatureData* data = DataOf(blend, CflTopolType::Edge);
  return data && HoldsAny(faces, data->GetSpringFaces1());
}
int TXPParamUtils::IsSpring2Found(const Faces& faces, const CflFeature* blend) const {
  const CflFeatureData* data = DataOf(blend, CflTopolType::Edge);
  return data && HoldsAny(faces, data->GetSpringFaces2());
}

void TXPParamUtils::GetNeigborFacesIgnoringChamfil(const MOD_FACE& face, Faces& convex, Faces& concave,
                                                   Faces* blends) const {
  MODENT_LIST coedges;
  FRFaceUtil::GetAllCoedges(face, &coedges, nullptr);
  Faces around;
  for (const MOD_COEDGE coedge : coedges) {
    AddAcross(coedge, convex, concave);
    around.AddUnique(coedge.owner_face_partner());
  }
  for (const FRFACE& neighbour : around) {
    const CflFeatureData* blend = DataOf(QueryCflFeatureFaceAttrib(neighbour), CflTopolType::Edge);
    const Coedges far = blend ? FarCoedges(*blend, face) : Coedges();
    // Without a far side the neighbour stays listed as it is: it is no edge blend, or the face is
    // on neither of its sides. This also keeps a null blend from the lines below.
    if (far.Count() == 0) continue;
    for (const MOD_COEDGE coedge : far) AddAcross(coedge, convex, concave);
    convex.RemoveList(blend->GetFaceList());
    concave.RemoveList(blend->GetFaceList());
    if (blends) blends->AddUniqueList(blend->GetFaceList());
  }
}

void TXPParamUtils::GetNeigborFacesIgnoringChamfil(const Faces& faces, Faces& convex, Faces& concave) const {
  Faces own = faces;
  for (const MOD_FACE face : faces) {
    Faces ownConvex, ownConcave;
    GetNeigborFacesIgnoringChamfil(face, ownConvex, ownConcave, &own);
    convex.AddUniqueList(ownConvex);
    concave.AddUniqueList(ownConcave);
  }
  // A blend passed over from one face may be a plain neighbour of another and so come back into
  // the lists. It is taken out, with the faces themselves, only once all of them are done.
  convex.RemoveList(own);
  concave.RemoveList(own);
}

// Whole surfaces are crossed, not the trimmed faces, as a blend keeps its supports apart. The
// first surface that meets the face ends the search; with none, curves is left alone.
int TXPParamUtils::GetIntersectionCurves(const MOD_FACE& face, const Faces& others, MODENT_LIST& curves) const {
  for (const MOD_FACE other : others) {
    MODENT_LIST found;
    if (!MilIntersectors::IntersectSurfaceWithSurface(face.geometry(), other.geometry(), found)) continue;
    curves = found;
    return 1;
  }
  return 0;
}

int TXPParamUtils::GetIntersectionEdgeCurve(const CflFeature* blend, MOD_CURVE& curve) const {
  const CflFeatureData* data = DataOf(blend, CflTopolType::Edge);
  if (!data || data->IsCliff() || ReferenceCoedge(*data).isNULL()) return 0;
  const FRPosition reference = ReferenceCoedge(*data).mid_pos();
  for (const MOD_FACE support : data->GetSpringFaces1()) {
    MODENT_LIST curves;
    if (!GetIntersectionCurves(support, data->GetSpringFaces2(), curves)) continue;
    curve = *std::min_element(curves.begin(), curves.end(), [&](const MOD_CURVE& a, const MOD_CURVE& b) {
      return DistanceTo(a, reference) < DistanceTo(b, reference);
    });
    // The chosen curve has to leave the list before the rest is deleted. It then belongs to the
    // caller.
    curves.remove(curve);
    FRCurveUtil::DeleteCurves(curves);
    return 1;
  }
  return 0;
}

void TXPParamUtils::ParameterizeChamfils(const AFRList<CflFeature*>& blends) const {
  for (const CflFeature* blend : blends) {
    MOD_CURVE sharp;
    if (!blend || blend->GetTreeData()->GetEdgeFeatures().Count() > 0 || !GetIntersectionEdgeCurve(blend, sharp))
      continue;
    FRPosition closest;
    sharp.GetClosestPoint(ReferenceCoedge(*blend->GetFeatureData()).mid_pos(), closest);
    sharp.delete_curve();
    RecordSharpEdge(*blend, closest, blend->GetFeatureData()->GetPrimarySupport());
  }
}

// With opposite set, normals must point against each other, as between a cut's walls and the solid
// that fills it. A face without a counterpart in the solid does not count against it, but an empty
// solid or face list fails.
int TXPParamUtils::ValidateFeature(const MOD_BODY& solid, const Faces& faces, int opposite) const {
  MODENT_LIST solidFaces;
  solid.all_faces(solidFaces);
  if (solidFaces.num_ents() == 0 || faces.Count() == 0) return 0;
  return std::all_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) {
    const FRPosition point = face.get_point_on_face();
    const auto twin = std::find_if(solidFaces.begin(), solidFaces.end(), [&](const MOD_FACE& other) {
      return other.geometry_is_same2(face) && other.isOnFace(point);
    });
    return twin == solidFaces.end() ||
           parallel(face.normal(point), MOD_FACE(*twin).normal(point)) == (opposite ? -1 : 1);
  });
}

void TXPParamUtils::CollectSplitFaces(const MOD_FACE& face, Faces& faces) const {
  faces.Append(face);
  Faces others;
  // The list grows while it is walked, so pieces that touch only through other pieces are reached
  // as well. Faces that the caller had in it are searched from, too.
  for (int i = 0; i < faces.Count(); ++i) {
    const MOD_FACE piece = faces[i];
    Faces around;
    InterAFRUtils::GetExternalVertexAdjacentFaces(piece, around);
    for (const FRFACE& next : around)
      if (!faces.Contains(next) && !others.Contains(next))
        (piece.geometry_is_same2(next) ? faces : others).Append(next);
  }
}

void TXPParamUtils::GetBoundaryCoedges(const Faces& faces, Coedges& coedges) const {
  const FRRegion region(faces);
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    Coedges own;
    boundary->GetBoundaryCoedges(own);
    if (!IsOpening(own)) coedges.AddUniqueList(own);
  }
}

void TXPParamUtils::GetSmoothlyConnectedOrderedCoedges(const MOD_COEDGE& coedge, Coedges& coedges) const {
  if (coedge.isNULL() || coedge.loop().isNULL()) return;
  const CflFeature* blend = QueryCflFeatureFaceAttrib(FRFACE(coedge.owner_face_partner()));
  const Faces blendFaces = blend && blend->GetChain() ? blend->GetChain()->GetFeatureFaces() : Faces();
  // The last argument is the coedge to be gained, which is the earlier one on the way back. A
  // sharp corner is passed if the face across it belongs to the chain of the blend beside the
  // start.
  const auto goesOn = [&](const MOD_COEDGE& from, const MOD_COEDGE& to, const MOD_COEDGE& next) {
    return parallel(from.end_dir(), to.start_dir()) == 1 || blendFaces.Contains(next.owner_face_partner());
  };
  // Forward first, then back as far as the forward end. In a smooth loop a, b, c, d started at b,
  // last stops at a; first cannot move, and the result is b, c, d, a without repeats.
  MOD_COEDGE first = coedge, last = coedge;
  while (last.next() != coedge && goesOn(last, last.next(), last.next())) last = last.next();
  while (first.previous() != last && goesOn(first.previous(), first, first.previous())) first = first.previous();
  for (MOD_COEDGE at = first; at != last; at = at.next()) coedges.AddUnique(at);
  coedges.AddUnique(last);
}
