/*
 * Tells whether a toroidal wall turns both towards and away from its axis along the rim, and finds
 * the rim coedges at the two ends of the tube angle. For the ends, each face is measured in its
 * own surface parameters: the one that changes along the tube is found first, then the rim coedges
 * nearest its lower and upper bounds are gathered. When the wall has several faces, what was
 * gathered is narrowed down by position along the axis of the first one.
 */
#include "holes/recognizer/mixed_torus.h"

#include <cmath>

#include "holes/recognizer/extents.h"
#include "holes/recognizer/wall_geometry.h"

namespace {

struct TorusOf {
  explicit TorusOf(const MOD_FACE& face) { face.get_analytic_torus_params(centre, major, minor, axis); }
  FRPosition centre;
  double major = 0, minor = 0;
  FRUnitVector axis;
};

}  // namespace

bool IsMixedTorusRim(const FRHoleRecogInfo& info) {
  if (!IsToroidal(info.FeatureType) || !info.HoleBoundary) return false;
  bool facesAxis = false, looksAway = false;
  for (const MOD_COEDGE& coedge : RimOf(*info.HoleBoundary)) {
    const MOD_FACE face = coedge.owner_face();
    const TorusOf torus(face);
    const FRPosition middle = coedge.mid_pos();
    // The cosine of the angle between the normal and the way to the axis: 1 faces it squarely, -1
    // looks straight away. Values within the tolerance of 0 count for neither side.
    const double inwards = face.normal(middle) % normalise(middle.project(torus.centre, torus.axis) - middle);
    facesAxis = facesAxis || inwards > FR_KERN_RESABS;
    looksAway = looksAway || inwards < -FR_KERN_RESABS;
  }
  return facesAxis && looksAway;
}

namespace {

// A circle is told by its normal alone: one that goes round the torus has the axis as its normal,
// while a circle of the tube has a normal square to it.
bool RunsAroundAxis(const MOD_CURVE& curve, const TorusOf& torus) {
  FRPosition centre;
  FRUnitVector normal;
  double radius = 0;
  if (curve.getCircleParams(centre, normal, radius)) return normal == torus.axis;
  return curve.type() == mil_curve_type::general && IsCircleAroundAxis(curve, torus.centre, torus.axis);
}

/// The coedges whose value is least, within the tolerance.
class Least {
 public:
  void Offer(const MOD_COEDGE& coedge, double value) {
    // Only a value lower by more than the tolerance starts the list afresh. Near ties join it and
    // leave the value compared against as it was.
    if (m_least - value > FR_KERN_RESABS) {
      m_coedges.Clear();
      m_least = value;
    }
    if (std::abs(value - m_least) < FR_KERN_RESABS) m_coedges.AddUnique(coedge);
  }
  const AFREntList<FRCOEDGE>& Coedges() const { return m_coedges; }

 private:
  double m_least = 1e6;
  AFREntList<FRCOEDGE> m_coedges;
};

/// Of coedges gathered from several faces, those that lie farthest towards one side.
AFREntList<FRCOEDGE> SelectExtremeRimCoedges(const AFREntList<FRCOEDGE>& coedges, const TorusOf& torus) {
  if (coedges.Count() <= 1) return coedges;
  const MOD_COEDGE first(coedges[0]);
  const FRUnitVector side = normalise(first.mid_norm() * first.mid_tangent());
  const double along = side % torus.axis;
  // The sign decides which coedges win. Of two at mean heights 2 and 5, the one at 2 stays when up
  // runs along the axis; against it the places are -2 and -5, and the one at 5 stays. With a null
  // vector every place is 0, so all of them tie and are kept.
  const FRVector up = along > FR_KERN_RESABS    ? FRVector(torus.axis)
                      : along < -FR_KERN_RESABS ? -FRVector(torus.axis)
                                                : FRVector();
  const auto place = [&](const MOD_COEDGE& c) {
    return ((c.start_pos() - torus.centre) % up + (c.mid_pos() - torus.centre) % up +
            (c.end_pos() - torus.centre) % up) /
           3;
  };
  Least lowest;
  for (const FRCOEDGE& coedge : coedges) lowest.Offer(coedge, place(coedge));
  return lowest.Coedges();
}

}  // namespace

void FindToroidalEndCoedges(const FRHoleRecogInfo& info, AFREntList<FRCOEDGE>& low, AFREntList<FRCOEDGE>& high) {
  if (!IsToroidal(info.FeatureType) || !info.HoleBoundary || info.ShellFaces.Count() == 0) return;
  AFREntList<FRCOEDGE> rim, lows, highs;
  for (const MOD_COEDGE& coedge : RimOf(*info.HoleBoundary)) rim.AddUnique(coedge);

  for (const FRFACE& entity : info.ShellFaces) {
    const MOD_FACE face(entity);
    const TorusOf torus(face);
    const MOD_SURFACE surface = face.geometry();
    double bounds[4] = {0, 0, 0, 0};
    face.GetUVBounds(bounds);
    // If a curve of constant v goes round the axis, v itself changes along the tube; otherwise the
    // same must hold for u.
    const bool tubeIsV = RunsAroundAxis(surface.getConstParamCurve(MIL_PARAM_ENUM::constantV, bounds[2]), torus);
    if (!tubeIsV && !RunsAroundAxis(surface.getConstParamCurve(MIL_PARAM_ENUM::constantU, bounds[0]), torus)) return;
    const double lowest = bounds[tubeIsV ? 2 : 0], highest = bounds[tubeIsV ? 3 : 1];

    Least nearLow, nearHigh;
    const MODENT_LIST coedges = AllCoedges(face);
    for (const MOD_COEDGE coedge : coedges) {
      double u = 0, v = 0;
      if (!rim.Contains(coedge) || !surface.GetParam(coedge.mid_pos(), u, v)) continue;
      nearLow.Offer(coedge, (tubeIsV ? v : u) - lowest);
      nearHigh.Offer(coedge, highest - (tubeIsV ? v : u));
    }
    lows.AddUniqueList(nearLow.Coedges());
    highs.AddUniqueList(nearHigh.Coedges());
  }
  const bool single = info.ShellFaces.Count() == 1;
  const TorusOf torus(info.ShellFaces[0]);
  low = single ? lows : SelectExtremeRimCoedges(lows, torus);
  high = single ? highs : SelectExtremeRimCoedges(highs, torus);
}
