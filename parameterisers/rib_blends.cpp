/*
 * Sorts the blends around a rib by the faces they touch, and has sharp edges recorded for them.
 * The steps in SortRibBlends share the feature and build on one another: the blends beside the two
 * sides are gathered first, those that round the top are picked out of them, and only then is the
 * rim of the remaining walls compared with the support faces. Ordinary blends go to
 * ParameterizeChamfils, while for the tri-tangent ones the corner is constructed here from
 * tangents of their cross-section.
 */
#include "parameterisers/rib_blends.h"

#include <cmath>

#include "cfl/model/leaning.h"
#include "fr/parameterisers/param_utils.h"
#include "fr/topology.h"
#include "parameterisers/edge_blends.h"

namespace {

using Faces = AFREntList<FRFACE>;
using Blends = AFRList<CflFeature*>;

Faces SidesOf(const TXPRibFeature& feature) {
  Faces sides = feature.m_EndFaces1;
  return sides.AddUniqueList(feature.m_EndFaces2);
}

Blends CornersOf(const Blends& blends) {
  Blends corners;
  for (const CflFeature* blend : blends) corners.AddUniqueList(blend->GetCrossFeatures());
  return corners;
}

// Blends that cross those of a side are added as its corners. Whatever already lies directly
// beside either side is taken out of the corners first, so that a blend of one side doesn't slip
// into the list of the other. A corner reached from both sides enters both lists.
void CollectEndFillets(TXPRibFeature& feature) {
  Blends &first = feature.m_EndFillets1, &second = feature.m_EndFillets2;
  first = BlendsBeside(feature.m_EndFaces1);
  second = BlendsBeside(feature.m_EndFaces2);
  Blends corners1 = CornersOf(first), corners2 = CornersOf(second);
  for (Blends* corners : {&corners1, &corners2}) corners->RemoveList(first).RemoveList(second);
  first.AddUniqueList(corners1);
  second.AddUniqueList(corners2);
}

bool IsConvexFillet(const CflFeature* blend) {
  return IsEdgeBlend(blend) && blend->GetType() == CflFeatureType::Fillet && StandsFor(blend, CflAngleType::Convex);
}

/// The fillet with those next to it that, together with it, reach from side to side; none when it ends on a
/// flat top.
Blends ReachOver(CflFeature* fillet, const TXPRibFeature& feature) {
  const TXPParamUtils utils;
  const bool first = utils.IsSpringFound(feature.m_EndFaces1, fillet);
  const bool second = utils.IsSpringFound(feature.m_EndFaces2, fillet);
  Blends group;
  group.Append(fillet);
  if (first && second) return group;
  // A support of the fillet may itself be a face of another blend. Such a partner counts only if
  // it touches the side that the fillet misses: when the fillet has a spring on m_EndFaces1 alone,
  // the partner needs one on m_EndFaces2.
  for (const FRFACE& face : SupportsOf(*fillet)) {
    CflFeature* partner = QueryCflFeatureFaceAttrib(face);
    if (IsEdgeBlend(partner) && (first || utils.IsSpringFound(feature.m_EndFaces1, partner)) &&
        (second || utils.IsSpringFound(feature.m_EndFaces2, partner)))
      group.AddUnique(partner);
  }
  // A group of one means that no partner closes the gap to the other side, so the fillet remains
  // an ordinary one.
  return group.Count() > 1 ? group : Blends();
}

void CollectTriTangentFillets(TXPRibFeature& feature) {
  // Works on a copy, because AddUniqueList extends the list on which it is called, and
  // m_EndFillets1 has to keep to its own side.
  Blends candidates = feature.m_EndFillets1;
  for (CflFeature* fillet : candidates.AddUniqueList(feature.m_EndFillets2))
    if (IsConvexFillet(fillet)) feature.m_TriTangentFillets.AddUniqueList(ReachOver(fillet, feature));
  Faces faces;
  GetCflFeatureFaces(feature.m_TriTangentFillets, faces);
  feature.m_ShellFaces.RemoveList(faces);
}

/// The rim of the rib's top and narrow ends lies on its supports, or on fillets between them.
void ClassifySupportFaces(TXPRibFeature& feature) {
  // The walls take back the tri-tangent fillets that were removed from the shell faces, since the
  // rim has to enclose the whole top. The sides are added to own only, so that the rim towards
  // them is skipped below.
  Faces walls = feature.m_ShellFaces, own = SidesOf(feature);
  GetCflFeatureFaces(feature.m_TriTangentFillets, walls);
  own.AddUniqueList(walls);
  AFREntList<FRCOEDGE> rim;
  TXPParamUtils().GetBoundaryCoedges(walls, rim);
  for (const MOD_COEDGE coedge : rim) {
    const FRFACE across = coedge.owner_face_partner();
    if (own.Contains(across)) continue;
    if (feature.m_SupportFaces.Contains(across)) feature.m_AdjacentSupportFaces.AddUnique(across);
    CflFeature* blend = QueryCflFeatureFaceAttrib(across);
    // The blend must lean on the very wall to which this coedge belongs. One that leans on other
    // faces and merely touches the wall is passed over.
    if (!IsEdgeBlend(blend) || !SupportsOf(*blend).Contains(coedge.owner_face())) continue;
    for (const FRFACE& beyond : SupportsOf(*blend)) {
      if (walls.Contains(beyond) || !feature.m_SupportFaces.Contains(beyond)) continue;
      feature.m_AdjacentSupportFaces.AddUnique(beyond);
      feature.m_SupportFillets.AddUnique(blend);
    }
  }
  // A blend between a wall and a support may have been gathered beside a side as well. From here
  // on it is listed as a support fillet only.
  feature.m_EndFillets1.RemoveList(feature.m_SupportFillets);
  feature.m_EndFillets2.RemoveList(feature.m_SupportFillets);
}

/// A point of a blend's cross-section, and the direction in which the section passes it.
struct SectionPoint {
  FRPosition point;
  FRVector tangent;
};

// The cross product of the surface normal and the direction along the blend lies in the section
// and touches the surface.
SectionPoint SectionAt(const MOD_FACE& blend, const FRPosition& point, const FRUnitVector& along) {
  return {point, FRVector(blend.normal(point)) * FRVector(along)};
}

/// The middle of the section that starts from the spring coedge.
SectionPoint MiddleOfSection(const MOD_COEDGE& spring) {
  const MOD_FACE blend = spring.owner_face();
  const MOD_SURFACE surface = blend.geometry();
  const FRUnitVector along = spring.mid_tangent();
  FRPosition point;
  FRUnitVector du, dv;
  double bounds[4] = {}, u = 0, v = 0;
  surface.param(spring.mid_pos(), u, v);
  surface.eval_UVparam_deriv(u, v, &point, &du, &dv, nullptr);
  blend.GetUVBounds(bounds);
  // The parameter that runs along the spring is kept, and the other is set to the middle of its
  // bounds. With bounds 0, 6, 0, 1 and u along the spring, u stays and v becomes 0.5.
  const bool runsAlongU = std::abs(du % along) > std::abs(dv % along);
  (runsAlongU ? v : u) = runsAlongU ? (bounds[2] + bounds[3]) / 2 : (bounds[0] + bounds[1]) / 2;
  surface.eval_UVparam(u, v, &point);
  return SectionAt(blend, point, along);
}

/// Where the side would meet the top if it weren't rounded: the top touches the fillet in the middle of its
/// section or, where two fillets meet, on their seam.
bool FindSharpCorner(const MOD_COEDGE& spring, const MOD_COEDGE& seam, FRPosition& corner) {
  // The corner is where the tangent at the spring meets the tangent at the top. For a full
  // rounding of radius 1 about the origin, the spring at (1, 0) has an upright tangent and the
  // middle at (0, 1) a level one: they meet at (1, 1).
  const MOD_FACE blend = spring.owner_face();
  const SectionPoint foot = SectionAt(blend, spring.mid_pos(), spring.mid_tangent());
  SectionPoint top = MiddleOfSection(spring);
  FRPosition onSeam;
  if (!seam.isNULL() && seam.edge().getClosestPointOn(spring.mid_pos(), onSeam))
    top = SectionAt(blend, onSeam, spring.mid_tangent());
  return FRIntersectLineLine(foot.point, top.point, foot.tangent, top.tangent, corner);
}

/// One sharp edge for each side on which the fillet leans. Those that it has already stay alone.
void ParameterizeTriTangentChamfils(const Blends& fillets) {
  for (const CflFeature* fillet : fillets) {
    if (fillet->GetTreeData()->GetEdgeFeatures().Count() > 0) continue;
    const CflFeatureData& data = *fillet->GetFeatureData();
    if (data.GetSpringCoedges1().Count() == 0 || data.GetSpringCoedges2().Count() == 0) continue;
    const MOD_COEDGE springs[] = {data.GetSpringCoedges1()[0], data.GetSpringCoedges2()[0]};
    // A spring that borders on a face with a feature attribute serves as the seam for the opposite
    // spring, not as a start of its own. A fillet that spans the top alone can thus get two
    // corners, one with a partner gets one at most.
    const bool onBlend[] = {QueryCflFeatureFaceAttrib(FRFACE(springs[0].owner_face_partner())) != nullptr,
                            QueryCflFeatureFaceAttrib(FRFACE(springs[1].owner_face_partner())) != nullptr};
    for (int side : {0, 1}) {
      FRPosition corner;
      if (onBlend[side] ||
          !FindSharpCorner(springs[side], onBlend[1 - side] ? springs[1 - side] : MOD_COEDGE(), corner))
        continue;
      RecordSharpEdge(*fillet, corner, onBlend[1 - side] ? data.GetPrimarySupport() : side + 1);
    }
  }
}

}  // namespace

void SortRibBlends(TXPRibFeature& feature) {
  CollectEndFillets(feature);
  CollectTriTangentFillets(feature);
  ClassifySupportFaces(feature);
  Blends ordinary = feature.m_EndFillets1;
  ordinary.AddUniqueList(feature.m_EndFillets2).AddUniqueList(feature.m_SupportFillets);
  // The tri-tangent fillets are still in the end lists and have to be left out here:
  // ParameterizeTriTangentChamfils passes over fillets that already have an edge feature.
  TXPParamUtils().ParameterizeChamfils(ordinary.RemoveList(feature.m_TriTangentFillets));
  ParameterizeTriTangentChamfils(feature.m_TriTangentFillets);
}
