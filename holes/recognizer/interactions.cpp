#include "holes/recognizer/interactions.h"

#include <algorithm>
#include <cmath>

#include "holes/recognizer/ends.h"
#include "holes/recognizer/wall_geometry.h"
#include "topology/coedges.h"

namespace {

bool IsAlong(const FRUnitVector& direction, const FRUnitVector& axis) {
  return parallel(direction, axis) != 0;
}

template <class Faces>
bool HasCoaxialFace(const Faces& faces, const FRUnitVector& axis) {
  return std::any_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) {
    FRPosition root;
    FRUnitVector direction;
    double radius = 0, halfAngle = 0;
    return !face.is_planar() && face.get_analytic_cyl_params(root, radius, halfAngle, direction) &&
           IsAlong(direction, axis);
  });
}

/// The straight sides of a rounded corner lie on planes that it touches smoothly.
bool IsRoundedCorner(const std::vector<MOD_COEDGE>& rim) {
  MODENT_LIST planes;
  for (const MOD_COEDGE& coedge : rim)
    if (coedge.curve_type() == mil_curve_type::line && FREdgeUtil::IsSmooth(coedge.edge()) &&
        coedge.owner_face_partner().is_planar())
      planes.add(coedge.owner_face_partner());
  return planes.num_ents() >= 2;
}

/// The rim edge runs along the border of the wall's parameter range.
bool RunsAlongBorder(const MOD_COEDGE& coedge, const MOD_FACE& wall) {
  double bounds[4] = {0, 0, 0, 0}, u = 0, v = 0;
  wall.GetUVBounds(bounds);
  wall.geometry().param(coedge.mid_pos(), u, v);
  const auto near = [](double a, double b) { return std::abs(a - b) < FR_KERN_RESABS; };
  return near(u, bounds[0]) || near(u, bounds[1]) || near(v, bounds[2]) || near(v, bounds[3]);
}

/// Whether every concave edge of a partial wall's rim leads to a support or to a plane across the axis. Planes that
/// lean count where `mayLean` says so.
template <class MayLean>
bool IsRimClosed(const std::vector<MOD_COEDGE>& rim, const FRHoleRecogInfo& info, const MayLean& mayLean) {
  const AFREntList<FRFACE> supports = Union(info.SupportEndFaces1, info.SupportEndFaces2);
  return std::all_of(rim.begin(), rim.end(), [&](const MOD_COEDGE& coedge) {
    if (!IsConcaveRim(coedge)) return true;
    const MOD_FACE beyond = BeyondRim(coedge, info.FeatureType).face;
    if (beyond.analytic_type() != mil_surf_type::plane) return supports.Contains(beyond) != 0;
    return IsAlong(beyond.planar_normal(), info.Axis) || mayLean(supports);
  });
}

}  // namespace

bool CheckPartialRim(const FRHoleRecogInfo& info) {
  if (!info.Partial) return true;
  if (!info.HoleBoundary) return false;
  constexpr std::size_t kManyEdges = 5;
  std::vector<MOD_COEDGE> rim = RimOf(*info.HoleBoundary);
  if (IsRoundedCorner(rim)) return false;
  if (info.ShellFaces.Count() != 1) return IsRimClosed(rim, info, [](const AFREntList<FRFACE>&) { return true; });
  const MOD_FACE single(info.ShellFaces[0]);
  if (rim.size() >= kManyEdges) {
    const auto isInside = [&](const MOD_COEDGE& coedge) { return !RunsAlongBorder(coedge, single); };
    rim.erase(std::remove_if(rim.begin(), rim.end(), isInside), rim.end());
  }
  return IsRimClosed(rim, info,
                     [&](const AFREntList<FRFACE>&) { return HasCoaxialFace(FacesAround(single), info.Axis); });
}

namespace {

/// The same for every edge, with the coaxial face among the supports.
bool IsRimClosedBySupportFaces(const FRHoleRecogInfo& info) {
  if (!info.Partial) return true;
  return info.HoleBoundary && IsRimClosed(RimOf(*info.HoleBoundary), info, [&](const AFREntList<FRFACE>& supports) {
           return HasCoaxialFace(supports, info.Axis);
         });
}

/// A plane met along part of a rim is foreign. One that alone closes the whole rim is the
/// hole's floor, inclined or not.
bool MeetsForeignPlane(const AFREntList<FRCOEDGE>& rim, const FRHoleRecogInfo& info, const AFREntList<FRFACE>& ends) {
  MODENT_LIST beyondRim, foreign;
  for (const FRCOEDGE& entity : rim) {
    const MOD_COEDGE coedge(entity);
    const MOD_FACE beyond = BeyondRim(coedge, info.FeatureType).face;
    beyondRim.add(beyond);
    if (beyond.analytic_type() == mil_surf_type::plane && !ends.Contains(beyond) &&
        FREdgeUtil::GetMidConvexity(coedge.edge()) == mil_ed_convexity::concave)
      foreign.add(beyond);
  }
  return foreign.num_ents() > 0 && beyondRim.num_ents() > 1;
}

/// An edge that none of the candidate's own faces borders lies inside the rim's circle.
bool HasEdgeInsideEndCircle(FRHoleRecogInfo& info, const MOD_FACE& endFace, const RimOnEndFace& rim) {
  const AFREntList<FRFACE> own = Union(Union(info.EndFaces1, info.EndFaces2), info.ShellFaces);
  const bool isVirtual = info.VirtualEndFaces.Contains(endFace);
  const MODENT_LIST coedges = AllCoedges(endFace);
  for (const MOD_COEDGE coedge : coedges) {
    if (info.EndSearchCoedges.Contains(coedge) || ClassOf(coedge) == HoleEdgeClass::Convex) continue;
    if (own.Contains(coedge.owner_face_partner()) || own.Contains(BeyondRim(coedge, info.FeatureType).face)) continue;
    if (coedge.mid_pos().distance(rim.centre) <= rim.radius - FR_KERN_RESABS) return true;
    if (info.Partial && isVirtual) info.HasInteractions = true;
  }
  return false;
}

bool HasInnerLoopEdgeInsideCircle(FRHoleRecogInfo& info, const MOD_FACE& endFace, const RimOnEndFace& rim) {
  const bool isVirtual = info.VirtualEndFaces.Contains(endFace);
  MODENT_LIST inner;
  endFace.all_coedges(nullptr, &inner);
  for (const MOD_COEDGE coedge : inner) {
    if (ClassOf(coedge) == HoleEdgeClass::Convex) continue;
    if (coedge.mid_pos().distance(rim.centre) <= rim.radius + FR_KERN_RESABS) return true;
    if (info.Partial && isVirtual) info.HasInteractions = true;
  }
  return false;
}

bool HasProtrusionOnEndFaces(FRHoleRecogInfo& info) {
  for (const FRFACE& face : Union(info.EndFaces1, info.EndFaces2)) {
    const RimOnEndFace rim(info, face);
    if (HasEdgeInsideEndCircle(info, face, rim) || HasInnerLoopEdgeInsideCircle(info, face, rim)) return true;
  }
  return false;
}

bool FacesAway(const AFREntList<FRCOEDGE>& rim, const FRHoleRecogInfo& info) {
  for (const FRCOEDGE& entity : rim) {
    const MOD_COEDGE coedge(entity);
    if (!IsConcaveRim(coedge)) continue;
    const BeyondRim beyond(coedge, info.FeatureType);
    const FRPosition middle = coedge.mid_pos();
    FRPosition at = middle;
    if (beyond.skippedFillet) beyond.face.GetClosestPointOn(middle, at);
    if (beyond.face.normal(at) % info.TowardsAxis(middle) < -FR_RESABS) return true;
  }
  return false;
}

bool HasProtrusionAcrossEnds(FRHoleRecogInfo& info) {
  const AFREntList<FRFACE> ends = Union(info.EndFaces1, info.EndFaces2);
  if (MeetsForeignPlane(info.EndCoedges1, info, ends) || MeetsForeignPlane(info.EndCoedges2, info, ends)) return true;
  return HasProtrusionOnEndFaces(info) || FacesAway(info.EndCoedges1, info) || FacesAway(info.EndCoedges2, info);
}

bool HasNonConvexInnerLoopEdge(const AFREntList<FRFACE>& wall) {
  for (const FRFACE& face : wall) {
    MODENT_LIST inner;
    MOD_FACE(face).all_coedges(nullptr, &inner);
    for (const MOD_COEDGE coedge : inner)
      if (ClassOf(coedge) != HoleEdgeClass::Convex) return true;
  }
  return false;
}

}  // namespace

bool HasInteractingProtrusion(FRHoleRecogInfo& info) {
  return HasNonConvexInnerLoopEdge(info.ShellFaces) || !IsRimClosedBySupportFaces(info) ||
         HasProtrusionAcrossEnds(info);
}
