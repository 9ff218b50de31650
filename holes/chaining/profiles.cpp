/*
 * Builds the solid of a chain by revolving half of its axial section. The builder walks the
 * features from first to last and appends the start point of each segment to the outline, whose
 * arrays then go to the modeller as one planar sheet. The sheet is only a means: its loop is
 * revolved through a full turn and the sheet deleted. A failure in one chain is caught before the
 * next is begun.
 */
#include "holes/chaining/profiles.h"
#include "holes/model/feature_kinds.h"

#include <vector>

namespace {

/// A closed outline; each segment starts at its point. A point that is added twice, as between a
/// wall and the rounding of its floor, counts with its second segment.
struct Outline {
  // The four vectors run in parallel, one entry for each segment, so they have to grow and shrink
  // together.
  std::vector<FRPosition> points, centres;
  std::vector<mil_curve_type> types;
  std::vector<double> radii;

  void Add(const FRPosition& point, mil_curve_type type = mil_curve_type::line, double radius = 0,
           const FRPosition& centre = {}) {
    // Only the point just before is compared. If one feature closes with its top at radius 3 and
    // the next opens its step there too, the first entry goes and the step's line stays.
    if (!points.empty() && POSEQ(points.back(), point, FR_KERN_RESABS)) RemoveLast();
    points.push_back(point);
    types.push_back(type);
    radii.push_back(radius);
    centres.push_back(centre);
  }

 private:
  void RemoveLast() {
    points.pop_back();
    types.pop_back();
    radii.pop_back();
    centres.pop_back();
  }
};

bool IsZero(double radius) {
  return std::abs(radius) <= FR_KERN_RESABS;
}

/// Square to the axis, towards a rim. A feature that ends in a point has its rim below.
FRUnitVector RadialDirection(const FRHoleParam& first, const FRUnitVector& axis) {
  for (const FRVector& toRim : {first.FirstEndMaxExtent() - first.FeatureUpperMaxExtent(),
                                first.SecondEndMaxExtent() - first.FeatureLowerMaxExtent()}) {
    // Takes away the part along the axis. What is left is 0 when the end is a point, and then the
    // other end is tried.
    const FRVector across = toRim - axis * (toRim % axis);
    if (across.len() > FR_KERN_RESABS) return normalise(across);
  }
  // The helper must not be parallel to the axis, or the cross product would vanish. For an axis
  // along z, x is 0 and the X axis is taken; from 0.5 upwards the Y axis is at least 30 degrees
  // off.
  const FRVector aside = std::abs(axis.x()) < 0.5 ? FRXAxis : FRYAxis;
  return normalise(axis * aside);
}

class ProfileBuilder {
 public:
  ProfileBuilder(const FRPosition& onAxis, const FRUnitVector& axis, const FRUnitVector& radial)
      : m_onAxis(onAxis), m_axis(axis), m_radial(radial) {}

  /// From the lower rim to the upper one, after a step from the feature before. All about one axis: those
  /// of fitted surfaces are a little aside.
  void Add(FRHoleFeature& feature, bool isFirst, bool isLast) {
    const FRHoleParam& param = *feature.GetParam();
    const FRPosition top = OnAxis(param.FeatureUpperMaxExtent()) + m_radial * param.GetRadiusAtExtent1();
    const FRPosition bottom = OnAxis(param.FeatureLowerMaxExtent()) + m_radial * param.GetRadiusAtExtent2();
    // The outline starts on the axis, unless the feature begins in a point, which is there
    // already. A lone cylinder of radius 5 and height 10 gives (0,0), (5,0), (5,10), (0,10) as
    // radius and height, and the closing line runs back down the axis.
    if (isFirst && !IsZero(param.GetRadiusAtExtent2())) m_outline.Add(OnAxis(bottom));
    // The line across the step starts at the top of the feature before, so m_lastTop may be
    // overwritten only after this.
    if (!isFirst && feature.GetEndFaces2().Count() > 0) m_outline.Add(m_lastTop);
    m_lastTop = top;
    AddWall(feature, bottom);
    // Without end faces the wall's segment runs straight on to the bottom of the next feature.
    if (feature.GetEndFaces1().Count() > 0 || isLast) m_outline.Add(top);
    if (isLast && !IsZero(param.GetRadiusAtExtent1())) m_outline.Add(OnAxis(top));
  }

  MOD_BODY MakeSheet() {
    return mil_modeler->CreateSheetBody(static_cast<int>(m_outline.points.size()), m_outline.points.data(),
                                        normalise(m_radial * m_axis), m_outline.types.data(), m_outline.radii.data(),
                                        m_outline.centres.data());
  }

 private:
  FRPosition OnAxis(const FRPosition& point) const { return point.project(m_onAxis, m_axis); }

  void AddWall(FRHoleFeature& feature, const FRPosition& bottom) {
    auto* const torus = dynamic_cast<FRHoleTorusParam*>(feature.GetParam());
    if (!torus) return m_outline.Add(bottom);
    double point[3];
    torus->GetTorusCenterPoint(point);
    // A sphere has its centre on the axis; the arc of a torus is centred one main radius away from
    // it.
    const double aside = IsSpherical(feature.GetFeatureType()) ? 0 : torus->GetRadius();
    m_outline.Add(bottom, mil_curve_type::circle, torus->GetMinorRadius(),
                  OnAxis(FRPosition(point)) + m_radial * aside);
  }

  const FRPosition m_onAxis;
  const FRUnitVector m_axis, m_radial;
  Outline m_outline;
  FRPosition m_lastTop;
};

}  // namespace

MOD_BODY CreateChainProfileSheet(const FRHoleChain& chain) {
  const HoleFeatures& features = chain.GetFeatures();
  const auto isMeasured = [](const FRHoleFeature* feature) { return feature && feature->GetParam(); };
  // ProfileBuilder::Add uses the parameters unchecked, so a single unmeasured feature rules out
  // the section.
  if (features.Count() == 0 || !std::all_of(features.begin(), features.end(), isMeasured)) return {};
  double direction[3];
  chain.GetFeatureChainAxis(direction);
  const FRUnitVector axis(direction);
  const FRHoleParam& first = *features[0]->GetParam();

  ProfileBuilder profile(first.AxisPostion(), axis, RadialDirection(first, axis));
  for (int i = 0; i < features.Count(); ++i) profile.Add(*features[i], i == 0, i == features.Count() - 1);
  return profile.MakeSheet();
}

void GenerateChainFeatureSolid(FRHoleChain& chain) {
  MOD_BODY sheet = CreateChainProfileSheet(chain);
  if (sheet.isNULL()) return;
  double direction[3], onAxis[3];
  chain.GetFeatureChainAxis(direction);
  chain.GetChainLowerMaxExtent(onAxis);
  const MOD_BODY solid = sheet.face().loop().revolvePlanarLoop(FRPosition(onAxis), FRUnitVector(direction), 2 * FR_PI);
  sheet.delete_body();
  if (solid.isNULL()) return;
  // The old solid is deleted only once its successor exists, so a null result costs the chain
  // nothing.
  MOD_BODY(chain.GetChainFeatureSolid()).delete_body();
  chain.SetChainFeatureSolid(solid);
}

void GenerateChainProfiles(const HoleChains& chains) {
  for (FRHoleChain* chain : chains) {
    if (!chain) continue;
    try {
      GenerateChainFeatureSolid(*chain);
    } catch (...) {
      continue;
    }
  }
}
