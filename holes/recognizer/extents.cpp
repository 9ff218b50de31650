#include "holes/recognizer/extents.h"

#include <cmath>

#include "holes/recognizer/wall_geometry.h"

namespace {

struct Extent {
  FRPosition point;  // on the axis
  double radius;     // of the wall there
};

void AddExtents(const MOD_FACE& face, const FRHoleRecogInfo& info, std::vector<Extent>& extents) {
  FRPosition p1, p2;
  double r1 = 0, r2 = 0;
  int found = 0;
  if (IsConical(info.FeatureType))
    found = face.getConeParamsAxialExtents(p1, p2, r1, r2);
  else if (IsToroidal(info.FeatureType))
    found = face.getTorusParamsAxialExtents(p1, p2, r1, r2);
  else if (IsSpherical(info.FeatureType))
    found = face.getSphereParamsAxialExtents(info.Axis, p1, p2, r1, r2);
  else
    found = face.GetRevolveParamsAxialExtents(p1, p2, r1, r2);
  if (!found) return;
  extents.push_back({p1, r1});
  extents.push_back({p2, r2});
}

}  // namespace

void ComputeFeatureMaxExtents(FRHoleRecogInfo& info) {
  std::vector<Extent> extents;
  for (const FRFACE& face : info.ShellFaces) AddExtents(face, info, extents);
  if (extents.empty()) return;
  Extent upper = extents.front(), lower = extents.front();
  double apart = -1;
  for (std::size_t i = 0; i < extents.size(); ++i)
    for (std::size_t j = i + 1; j < extents.size(); ++j)
      if (extents[i].point.distance(extents[j].point) > apart) {
        apart = extents[i].point.distance(extents[j].point);
        upper = extents[i];
        lower = extents[j];
      }
  if (info.EndFaces2.Count() == 1) {
    const FRUnitVector floor = MOD_FACE(info.EndFaces2[0]).planar_normal();
    if (std::abs(floor % info.Axis - 1) < FR_RESABS) info.Axis = -info.Axis;
  }
  if (normalise(upper.point - lower.point) % info.Axis <= 0) std::swap(upper, lower);
  info.FeatureUpperMaxExtent = upper.point;
  info.FeatureLowerMaxExtent = lower.point;
  info.RadiusAtExtent1 = upper.radius;
  info.RadiusAtExtent2 = lower.radius;
}

namespace {

void AlignEnd(const FRHoleRecogInfo& info, FRPosition& endMax, const FRPosition& endMin, FRPosition& extent,
              double& radius) {
  const FRPosition foot = info.OnAxis(endMax);
  if (POSEQ(foot, info.OnAxis(endMin), FR_KERN_RESABS)) {
    if (info.VolumeType != FRHoleVolumeType::Mixed) extent = foot;
    radius = foot.distance(endMax);
    return;
  }
  endMax = extent + normalise(endMax.project(extent, info.Axis) - endMax) * radius;
}

}  // namespace

void AlignEndExtents(FRHoleRecogInfo& info) {
  AlignEnd(info, info.FirstEndMaxExtent, info.FirstEndMinExtent, info.FeatureUpperMaxExtent, info.RadiusAtExtent1);
  AlignEnd(info, info.SecondEndMaxExtent, info.SecondEndMinExtent, info.FeatureLowerMaxExtent, info.RadiusAtExtent2);
}

bool IsCircleAroundAxis(const MOD_CURVE& curve, const FRPosition& onAxis, const FRUnitVector& axis) {
  FRInterval range;
  if (!curve.getInterval(range)) return false;
  FRPosition points[5], centre;
  for (int i = 0; i < 5; ++i) curve.EvalAtParam(range.low() + 0.25 * i * range.length(), points[i]);
  FRVector spoke;
  FRUnitVector normal;
  constexpr double kTolerance = 0.001;
  return simArePointsCircular(points, 5, centre, spoke, normal) &&
         IdenticalAxis(centre, normal, onAxis, axis, kTolerance);
}

// ---- between features

bool HasExtentPointOnSegment(const FRHoleFeature* feature, const FRPosition& a, const FRPosition& b) {
  const FRHoleParam* param = feature ? feature->GetParam() : nullptr;
  if (!param) return false;
  const auto lies = [&](const FRPosition& p) {
    return std::abs(p.distance(a) + p.distance(b) - a.distance(b)) < FR_KERN_RESABS;
  };
  return lies(param->FeatureLowerMaxExtent()) || lies(param->FeatureUpperMaxExtent());
}

namespace {

bool RunOpposite(const FRHoleParam& a, const FRHoleParam& b) {
  return a.Axis() == -b.Axis();
}

FRUnitVector Offset(const FRPosition& from, const FRPosition& to) {
  return POSEQ(from, to, FR_KERN_RESABS) ? FRNullUnitVector : normalise(to - from);
}

}  // namespace

ExtentRelation ClassifyExtentRelation(const FRHoleFeature* a, const FRHoleFeature* b) {
  if (!a || !b || !a->GetParam() || !b->GetParam()) return ExtentRelation::None;
  const FRHoleParam &own = *a->GetParam(), &other = *b->GetParam();
  const bool opposite = RunOpposite(own, other);
  const FRPosition lower = opposite ? other.FeatureUpperMaxExtent() : other.FeatureLowerMaxExtent();
  const FRPosition upper = opposite ? other.FeatureLowerMaxExtent() : other.FeatureUpperMaxExtent();
  const FRUnitVector atLower = Offset(own.FeatureLowerMaxExtent(), lower);
  const FRUnitVector atUpper = Offset(own.FeatureUpperMaxExtent(), upper);
  const FRUnitVector up = own.Axis(), down = -up;
  const bool sameLower = atLower.len() == 0, sameUpper = atUpper.len() == 0;
  if (sameLower && sameUpper) return ExtentRelation::SameSpan;
  if (atLower == up && atUpper == down) return ExtentRelation::Inside;
  if (sameLower && atUpper == down) return ExtentRelation::SharesLowerEnd;
  if (atLower == up && sameUpper) return ExtentRelation::SharesUpperEnd;
  if (atLower == down) return ExtentRelation::BeyondLowerEnd;
  if (atUpper == up) return ExtentRelation::BeyondUpperEnd;
  return ExtentRelation::None;
}

bool ClassifyExtentRelationWithEnds(const FRHoleFeature* a, const FRHoleFeature* b, ExtentRelation& relation) {
  if (!a || !b || !a->GetParam() || !b->GetParam()) return false;
  relation = ClassifyExtentRelation(a, b);
  struct End {
    bool closed;  // by end faces
    FRHoleEndType type;
  };
  End upper{b->GetEndFaces1().Count() > 0, b->GetEndType1()}, lower{b->GetEndFaces2().Count() > 0, b->GetEndType2()};
  if (RunOpposite(*a->GetParam(), *b->GetParam())) std::swap(upper, lower);
  switch (relation) {
    case ExtentRelation::SameSpan:
      return !(lower.closed && lower.type == FRHoleEndType::Convex);
    case ExtentRelation::Inside:
      return !lower.closed && !upper.closed;
    case ExtentRelation::SharesLowerEnd:
      return !(lower.closed && lower.type == FRHoleEndType::Convex) && !upper.closed;
    case ExtentRelation::SharesUpperEnd:
      return !lower.closed;
    case ExtentRelation::BeyondLowerEnd:
      return upper.type == FRHoleEndType::Convex;
    case ExtentRelation::BeyondUpperEnd:
      return lower.type == FRHoleEndType::Convex && a->GetEndType1() != FRHoleEndType::Concave &&
             a->GetEndType1() != FRHoleEndType::Both;
    default:
      return true;
  }
}
