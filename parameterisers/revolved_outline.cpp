#include "parameterisers/revolved_outline.h"

#include <vector>

#include "fr/parameterisers/param_utils.h"

namespace {

/// The half-plane in which the outline lies.
class HalfPlane {
 public:
  HalfPlane(const MOD_BODY& outline, const RevolveAxis& axis) : m_axis(axis) {
    const FRPosition point = outline.face().get_point_on_face();
    m_outwards = normalise(point - FootOf(point));
  }
  /// Where the point gets when it is turned about the axis.
  FRPosition Turn(const FRPosition& point) const {
    const FRPosition foot = FootOf(point);
    return foot + m_outwards * point.distance(foot);
  }

 private:
  FRPosition FootOf(const FRPosition& point) const {
    return m_axis.point + m_axis.direction * ((point - m_axis.point) % m_axis.direction);
  }

  RevolveAxis m_axis;
  FRUnitVector m_outwards;
};

/// From the line of a straight edge; 0 for others.
double DistanceFromLine(const MOD_EDGE& edge, const FRPosition& point) {
  if (edge.analytic_type() != mil_curve_type::line) return 0;
  const FRUnitVector along = normalise(edge.end_pos() - edge.start_pos());
  return (FRVector(along) * FRVector(point - edge.start_pos())).len();
}

/// Two sides of the outline meet where the blend begins. The one that leads on to the sharp edge is a face of the
/// feature, the other one closes the outline: it has to move.
int ClosingSideAt(const MODENT_LIST& sides, const FRPosition& rim, const FRPosition& sharp) {
  int closing = -1;
  double farthest = FR_KERN_RESABS;
  for (int i = 0; i < sides.num_ents(); ++i) {
    const MOD_EDGE side(sides[i]);
    if (side.start_pos() != rim && side.end_pos() != rim) continue;
    const double distance = DistanceFromLine(side, sharp);
    if (distance <= farthest) continue;
    farthest = distance;
    closing = i;
  }
  return closing;
}

}  // namespace

MOD_BODY ProlongToSharpEdges(const MOD_BODY& outline, const RevolveAxis& axis, const AFRList<CflFeature*>& blends) {
  const HalfPlane plane(outline, axis);
  MODENT_LIST sides;
  outline.all_edges(sides);
  std::vector<double> distances(sides.num_ents());
  bool isPlain = true;
  for (const CflFeature* blend : blends) {
    MOD_CURVE curve;
    if (!TXPParamUtils().GetIntersectionEdgeCurve(blend, curve)) continue;
    AFREntList<FRCOEDGE> rims = blend->GetFeatureData()->GetSpringCoedges1();
    for (const MOD_COEDGE coedge : rims.AddUniqueList(blend->GetFeatureData()->GetSpringCoedges2())) {
      FRPosition closest;
      curve.GetClosestPoint(coedge.mid_pos(), closest);
      const FRPosition sharp = plane.Turn(closest);
      const int side = ClosingSideAt(sides, plane.Turn(coedge.mid_pos()), sharp);
      if (side < 0) continue;
      distances[side] = DistanceFromLine(sides[side], sharp);
      isPlain = false;
    }
    curve.delete_curve();
  }
  return isPlain ? outline.copy() : mil_modeler->CreateDiffExtrapolSheetBody(outline, sides, distances.data(), 1);
}
