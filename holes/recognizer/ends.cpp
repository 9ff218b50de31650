#include "holes/recognizer/ends.h"

#include <algorithm>
#include <cmath>

#include "holes/recognizer/extents.h"
#include "holes/recognizer/wall_geometry.h"

namespace {

bool IsSquareToAxis(const MOD_FACE& face, const FRUnitVector& axis, double tolerance) {
  mil_surf_type kind = mil_surf_type::none;
  int curved = 0;
  face.surf_type(kind, curved);
  double angle = 0;
  if (kind != mil_surf_type::plane || !axis.angle(face.planar_normal(), angle)) return false;
  return angle < tolerance || FR_PI - angle < tolerance;
}

/// A hole ends at concave edges, a boss at convex ones. A mixed wall is either, depending on
/// where it looks at this edge.
bool IsEndEdge(const MOD_COEDGE& rim, const FRHoleRecogInfo& info) {
  if (info.VolumeType == FRHoleVolumeType::Depression) return ClassOf(rim) == HoleEdgeClass::Concave;
  if (info.VolumeType == FRHoleVolumeType::Protrusion) return ClassOf(rim) == HoleEdgeClass::Convex;
  const mil_ed_convexity code = FREdgeUtil::GetMidConvexity(rim.edge());
  const FRPosition middle = rim.mid_pos();
  const int sense = GetNormalSense(middle, rim.owner_face().normal(middle), info.AxisPosition, info.Axis);
  return (sense == 1 && code == mil_ed_convexity::concave) || (sense == -1 && code == mil_ed_convexity::convex);
}

void FindEnd(const AFREntList<FRCOEDGE>& rim, double tolerance, FRHoleRecogInfo& info, AFREntList<FRFACE>& endFaces,
             AFREntList<FRFACE>& supports) {
  for (const FRCOEDGE& entity : rim) {
    const MOD_COEDGE coedge(entity);
    if (!coedge.partner().data()) continue;
    const BeyondRim beyond(coedge, info.FeatureType);
    if (IsEndEdge(coedge, info) && IsSquareToAxis(beyond.face, info.Axis, tolerance)) {
      endFaces.AddUnique(beyond.face);
      info.EndSearchCoedges.AddUnique(beyond.coedge);
    } else {
      supports.AddUnique(coedge.owner_face_partner());
      supports.AddUnique(beyond.face);
    }
  }
  if (endFaces.Count() != 0) supports.Clear();
}

}  // namespace

void OrderEnds(FRHoleRecogInfo& info) {
  if (info.EndCoedges1.Count() == 0 || info.EndCoedges2.Count() == 0) return;
  const auto rise = [&](const AFREntList<FRCOEDGE>& rim) {
    const ExtremePoints extremes = GetExtremeCoedgePoints(rim, info.Axis);
    return (extremes.farthest - extremes.nearest) % info.Axis;
  };
  if (rise(info.EndCoedges1) > rise(info.EndCoedges2) + FR_KERN_RESABS) std::swap(info.EndCoedges1, info.EndCoedges2);
}

void FindEndFaces(double angleTolerance, FRHoleRecogInfo& info) {
  FindEnd(info.EndCoedges1, angleTolerance, info, info.EndFaces1, info.SupportEndFaces1);
  FindEnd(info.EndCoedges2, angleTolerance, info, info.EndFaces2, info.SupportEndFaces2);
}

RimOnEndFace::RimOnEndFace(const FRHoleRecogInfo& info, const MOD_FACE& endFace) {
  FRPosition root;
  FRUnitVector normal;
  endFace.GetSimplifiedPlaneParams(root, normal);
  centre = info.OnAxis(root);
  for (const FRCOEDGE& entity : info.EndSearchCoedges) {
    const MOD_COEDGE coedge(entity);
    if (coedge.owner_face() == endFace && coedge.mid_pos().distance(centre) > radius + FR_KERN_RESABS)
      radius = coedge.mid_pos().distance(centre);
  }
}

void FindVirtualEndFaces(FRHoleRecogInfo& info) {
  const AFREntList<FRFACE> endFaces = Union(info.EndFaces1, info.EndFaces2);
  if (endFaces.Count() == 0) return;
  info.VirtualEndFaces.Clear();
  for (const FRFACE& entity : endFaces) {
    const MOD_FACE face(entity);
    const RimOnEndFace rim(info, face);
    const MODENT_LIST coedges = AllCoedges(face);
    for (const MOD_COEDGE coedge : coedges) {
      if (coedge.mid_pos().distance(rim.centre) <= rim.radius + FR_KERN_RESABS) continue;
      info.VirtualEndFaces.AddUnique(face);
      break;
    }
  }
}

namespace {

/// Edges of one class make the end of that type. Straight smooth edges say nothing: they
/// run along the wall.
FRHoleEndType EndTypeOf(const AFREntList<FRCOEDGE>& rim, FRHoleFeatureType wall) {
  if (rim.Count() == 0) return FRHoleEndType::Concave;
  MOD_COEDGE last;
  HoleEdgeClass kind = HoleEdgeClass::Unknown;
  for (const FRCOEDGE& entity : rim) {
    const MOD_COEDGE coedge(entity);
    const bool smoothConcave = FREdgeUtil::GetMidConvexity(coedge.edge()) == mil_ed_convexity::smoothConcave;
    if (smoothConcave && coedge.type() == mil_curve_type::line) continue;
    if (last.data() && ClassOf(coedge) != kind) return FRHoleEndType::Both;
    kind = ClassOf(coedge);
    last = coedge;
  }
  if (!last.data() || kind == HoleEdgeClass::Unknown) return FRHoleEndType::None;
  if (kind == HoleEdgeClass::Convex) return FRHoleEndType::Convex;
  const bool runsIntoCylinder = IsToroidal(wall) &&
                                FREdgeUtil::GetMidConvexity(last.edge()) == mil_ed_convexity::smoothConcave &&
                                last.owner_face_partner().analytic_type() == mil_surf_type::cone;
  return runsIntoCylinder ? FRHoleEndType::Convex : FRHoleEndType::Concave;
}

}  // namespace

void ComputeEndTypes(FRHoleRecogInfo& info) {
  info.EndType1 = EndTypeOf(info.EndCoedges1, info.FeatureType);
  info.EndType2 = EndTypeOf(info.EndCoedges2, info.FeatureType);
}

// ---- orientation, extents, up-to faces

namespace {

void Reverse(FRHoleRecogInfo& info) {
  info.Axis = -info.Axis;
  std::swap(info.FeatureUpperMaxExtent, info.FeatureLowerMaxExtent);
  std::swap(info.RadiusAtExtent1, info.RadiusAtExtent2);
}

/// The mean height of a rim's highest and lowest points: independent of where a closed edge
/// starts, which on an inclined mouth may lie anywhere.
double HeightOf(const AFREntList<FRCOEDGE>& rim, const FRHoleRecogInfo& info) {
  const ExtremePoints extremes = GetExtremeCoedgePoints(rim, info.Axis);
  return ((extremes.farthest - info.AxisPosition) % info.Axis + (extremes.nearest - info.AxisPosition) % info.Axis) / 2;
}

/// A closed end, such as an apex, belongs at the narrower extent; with both ends open the
/// axis points from end 2 to end 1.
void OrientCandidate(FRHoleRecogInfo& info) {
  const bool open1 = info.EndCoedges1.Count() != 0, open2 = info.EndCoedges2.Count() != 0;
  const double r1 = info.RadiusAtExtent1, r2 = info.RadiusAtExtent2;
  const bool reversed =
      (!open1 && r1 > r2 + FR_KERN_RESABS) || (!open2 && r2 > r1 + FR_KERN_RESABS) ||
      (open1 && open2 && HeightOf(info.EndCoedges1, info) < HeightOf(info.EndCoedges2, info) - FR_RESABS);
  if (reversed) Reverse(info);
}

struct End {
  FRPosition farthest, nearest;
  MOD_FACE face;  // across the extreme coedge
};

End MeasureEnd(const AFREntList<FRCOEDGE>& rim, const FRUnitVector& outwards, const FRPosition& closedAt) {
  if (rim.Count() == 0) return {closedAt, closedAt, {}};
  const ExtremePoints extremes = GetExtremeCoedgePoints(rim, outwards);
  return {extremes.farthest, extremes.nearest, extremes.coedge.owner_face_partner()};
}

/// The face that an end runs up to leans over the hole, or under the boss.
void SetUptoFace(const End& end, double tolerance, const FRHoleRecogInfo& info, FRFACE& upto) {
  if (!end.face.data()) return;
  const int sense =
      GetNormalSense(end.farthest, end.face.normal(end.farthest), info.AxisPosition, info.Axis, tolerance);
  const bool runsUpTo = info.VolumeType == FRHoleVolumeType::Mixed ||
                        (sense == -1 && info.VolumeType == FRHoleVolumeType::Depression) ||
                        (sense == 1 && info.VolumeType == FRHoleVolumeType::Protrusion);
  if (runsUpTo) upto = end.face;
}

bool HasFlatFloorAlongAxis(const FRHoleRecogInfo& info) {
  return info.EndFaces2.Count() == 1 &&
         std::abs(MOD_FACE(info.EndFaces2[0]).planar_normal() % info.Axis - 1) < FR_RESABS;
}

/// The wall proper ends where the first concave rim edge begins.
void CutUpperExtent(FRHoleRecogInfo& info) {
  const FRPosition lower = info.FeatureLowerMaxExtent;
  double depth = info.FeatureUpperMaxExtent.distance(lower);
  for (const FRCOEDGE& entity : info.EndCoedges1) {
    const MOD_COEDGE coedge(entity);
    if (ClassOf(coedge) != HoleEdgeClass::Concave) continue;
    FRPosition farthest, nearest;
    coedge.get_maxmin_points(info.Axis, farthest, nearest);
    const FRPosition foot = nearest.project(lower, info.Axis);
    if (foot.distance(lower) >= depth - FR_RESABS) continue;
    depth = foot.distance(lower);
    info.FeatureUpperMaxExtent = foot;
  }
}

void MoveToFront(AFREntList<FRFACE>& faces, const MOD_FACE& face) {
  if (faces.Count() < 2 || !faces.Contains(face)) return;
  faces.Remove(face);
  faces.Insert(face, 0);
}

}  // namespace

void CompleteCandidateEnds(FRHoleRecogInfo& info) {
  constexpr double kAlmostLevel = 0.01;
  ComputeFeatureMaxExtents(info);
  OrientCandidate(info);
  const double r1 = info.RadiusAtExtent1, r2 = info.RadiusAtExtent2;

  const End end1 = MeasureEnd(info.EndCoedges1, info.Axis, info.FeatureUpperMaxExtent);
  SetUptoFace(end1, HasFlatFloorAlongAxis(info) ? kAlmostLevel : FR_RESABS, info, info.End1UptoFace);
  if (info.VolumeType != FRHoleVolumeType::Mixed) CutUpperExtent(info);
  const End end2 = MeasureEnd(info.EndCoedges2, -info.Axis, info.FeatureLowerMaxExtent);
  SetUptoFace(end2, FR_RESABS, info, info.End2UptoFace);

  info.FirstEndMaxExtent = end1.farthest;
  info.FirstEndMinExtent = end1.nearest;
  info.SecondEndMaxExtent = end2.farthest;
  info.SecondEndMinExtent = end2.nearest;
  AlignEndExtents(info);
  if (IsConical(info.FeatureType) && info.DraftOrMinorRadius > FR_RESABS) info.Radius = std::min(r1, r2);
  MoveToFront(info.SupportEndFaces1, end1.face);
  MoveToFront(info.SupportEndFaces2, end2.face);
}
