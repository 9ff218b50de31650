#include "parameterisers/rib_faces.h"

#include <algorithm>
#include <cmath>

#include "fr/parameterisers/param_utils.h"
#include "fr/topology.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

Faces OnSurfaceOf(const MOD_FACE& face, const Faces& among) {
  Faces found;
  found.Append(face);
  for (const MOD_FACE other : among)
    if (other.geometry_is_same(face)) found.AddUnique(other);
  return found;
}

/// The first side may have several at different heights opposite to it, on a stepped rib.
Faces FindSecondSide(const MOD_FACE& first, const Faces& others) {
  Faces side;
  for (const MOD_FACE face : others)
    if (AreOpposite(first, face)) side.AddUnique(face);
  return side;
}

/// Of the marked blends, those between the faces lie on the rib. Others lead to what it stands on.
void KeepBlendsWithin(Faces& faces) {
  for (const FRFACE& face : Faces(faces))
    if (QueryCflFeatureFaceAttrib(face)) faces.Remove(face);
  const TXPParamUtils utils;
  Faces around;
  FRFaceUtil::GetAdjacentFaces(faces, around);
  for (const FRFACE& face : around) {
    const CflFeature* blend = QueryCflFeatureFaceAttrib(face);
    if (utils.IsSpring1Found(faces, blend) && utils.IsSpring2Found(faces, blend)) faces.AddUnique(face);
  }
}

}  // namespace

double DepthBehind(const MOD_FACE& side, const MOD_FACE& other) {
  return (side.get_point_on_face() - other.get_point_on_face()) % side.planar_normal();
}

bool AreOpposite(const MOD_FACE& a, const MOD_FACE& b) {
  constexpr double kMostDraft = 0.2;  // radians, of each side
  return a.is_planar() && b.is_planar() && a.planar_normal() % b.planar_normal() < -std::cos(2 * kMostDraft) &&
         DepthBehind(a, b) > FR_KERN_RESABS;
}

void SortRibFaces(TXPRibFeature& feature) {
  const MOD_FACE first(feature.m_FeatureFaces[0]);
  if (!first.is_planar()) return;
  feature.m_EndFaces1 = OnSurfaceOf(first, feature.m_FeatureFaces);
  feature.m_ShellFaces = feature.m_FeatureFaces;
  feature.m_ShellFaces.RemoveList(feature.m_EndFaces1);
  feature.m_EndFaces2 = FindSecondSide(first, feature.m_ShellFaces);
  feature.m_ShellFaces.RemoveList(feature.m_EndFaces2);
  KeepBlendsWithin(feature.m_ShellFaces);
}

namespace {

/// No corner lies beyond the plane of the side.
bool IsBehind(const MOD_FACE& side, const MOD_FACE& face) {
  const FRPosition onSide = side.get_point_on_face();
  const std::vector<MOD_COEDGE> coedges = CoedgesOf(face);
  return std::all_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
    return (coedge.start_pos() - onSide) % side.planar_normal() < FR_KERN_RESABS;
  });
}

struct Sides {
  MOD_FACE first, second;
};

/// Across convex edges, without what reaches beyond the sides.
Faces NextBetween(const MOD_FACE& face, const Sides& sides) {
  MODENT_LIST coedges;
  face.external_loop().all_coedges(coedges);
  Faces next;
  for (const MOD_COEDGE coedge : coedges) {
    const MOD_FACE across = coedge.owner_face_partner();
    if (ConvexityOf(coedge.edge_mid_convexity()) == FRConvexity::convex && IsBehind(sides.first, across) &&
        IsBehind(sides.second, across))
      next.AddUnique(across);
  }
  return next;
}

/// From a face beside the first side to the second one, past none of the rib's known faces; none when it ends before.
Faces WayAcross(const MOD_FACE& start, const Sides& sides, const Faces& rib) {
  Faces way;
  way.Append(start);
  bool arrives = false;
  for (int i = 0; i < way.Count(); ++i)
    for (const FRFACE& next : NextBetween(way[i], sides)) {
      arrives |= next == sides.second;
      if (!rib.Contains(next)) way.AddUnique(next);
    }
  return arrives ? way : Faces();
}

}  // namespace

void AddFacesBetweenSides(Faces& rib) {
  const MOD_FACE first(rib[0]);
  const auto opposite =
      std::find_if(rib.begin(), rib.end(), [&](const MOD_FACE& face) { return AreOpposite(first, face); });
  if (opposite == rib.end()) return;
  const Sides sides{first, *opposite};
  const Faces known = rib;
  for (const FRFACE& start : NextBetween(first, sides)) {
    if (known.Contains(start)) continue;
    for (const FRFACE& face : WayAcross(start, sides, known))
      if (!QueryCflFeatureFaceAttrib(face)) rib.AddUnique(face);
  }
}
