/*
 * Measures the edge between two neighbouring faces, seen from one of its coedges. Convexity and
 * curve type become small codes, the angle between the faces is sampled along the edge, and the
 * ends of the run are found by walking the loop both ways. The directions compared come from the
 * data of the two faces, which must be computed beforehand.
 */
#include "fr/topology.h"
#include "fr/udf/tolerances.h"
#include "udf/faces/face_data.h"

namespace {

/// Knife edges of air are contacts like any other concave edge.
int ConvexityCode(mil_ed_convexity convexity) {
  if (convexity == mil_ed_convexity::slit) return static_cast<int>(mil_ed_convexity::concave);
  // Values above 5 share the code 5: 7 becomes 5, while 3 stays.
  return std::min(static_cast<int>(convexity), 5);
}

/// The angle between the faces' normals at fractions of an edge.
class NormalsAcross {
 public:
  explicit NormalsAcross(const MOD_COEDGE& coedge) : m_coedge(coedge), m_partner(coedge.partner()) {
    m_coedge.start_end_params_pos(m_start, m_end);
    m_partner.start_end_params_pos(m_partnerStart, m_partnerEnd);
  }
  /// The partner runs the other way.
  double At(double fraction) const {
    const FRUnitVector own = m_coedge.param_norm(m_start + fraction * (m_end - m_start));
    // Counted back from the partner's end to reach the same place: with partner parameters from 0
    // to 8, the fraction 0.25 gives 8 - 2 = 6.
    const FRUnitVector other = m_partner.param_norm(m_partnerEnd + fraction * (m_partnerStart - m_partnerEnd));
    // Sine and cosine together give 0 to pi and stay exact near both ends, where an arc cosine
    // loses digits.
    return std::atan2((own * other).len(), own % other);
  }

 private:
  MOD_COEDGE m_coedge, m_partner;
  double m_start = 0.0, m_end = 0.0, m_partnerStart = 0.0, m_partnerEnd = 0.0;
};

void MeasureDihedralAngle(const MOD_COEDGE& coedge, UdfArcGeometry& geometry) {
  const NormalsAcross angle(coedge);
  const double middle = angle.At(0.5), start = angle.At(0.0), quarter = angle.At(0.25);
  const double tolerance = udf_tols::UDF_ANGLE_TOL;
  geometry.ConstantAngle = std::fabs(middle - start) <= tolerance && std::fabs(middle - quarter) <= tolerance;
  // A varying angle is averaged: 1.0, 1.2, 1.4 and 1.6 give 1.3.
  geometry.DihedralAngle = geometry.ConstantAngle ? middle : (start + middle + quarter + angle.At(0.75)) / 4;
}

void MeasureAnalyticAngle(const FRVector& a, const FRVector& b, UdfArcGeometry& geometry) {
  if (a.len() < FR_RESABS || b.len() < FR_RESABS) return;
  geometry.HasAnalyticAngle = 1;
  // The absolute value makes opposite directions count as equal, so 150 degrees reads as 30.
  geometry.AnalyticAngle = std::atan2((a * b).len(), std::fabs(a % b));
}

/// The last coedge before (or after) this one that borders the same face.
template <class Step>
MOD_COEDGE EndOfRun(const MOD_COEDGE& coedge, const Step& step) {
  const MOD_FACE neighbour = coedge.owner_face_partner();
  MOD_COEDGE end = coedge;
  for (MOD_COEDGE c = step(end); c.owner_face_partner() == neighbour; c = step(end)) {
    end = c;
    // Where one face borders the whole loop the neighbour never changes. Back at the first coedge
    // the walk stops, and the run has that coedge's own ends.
    if (c == coedge) break;
  }
  return end;
}

}  // namespace

double UdfFoldedAngle(const FRVector& a, const FRVector& b) {
  double angle = 0.0;
  a.angle(b, angle);
  return angle >= udf_tols::FR_PI / 2 ? std::fabs(angle - udf_tols::FR_PI) : angle;
}

UdfArcGeometry ComputeArcGeometry(const MOD_COEDGE& coedge, const UdfFaceData& first, const UdfFaceData& second) {
  constexpr int kOtherCurve = 8;
  UdfArcGeometry geometry;
  geometry.Convexity = ConvexityCode(FREdgeUtil::GetMidConvexity(coedge.edge()));
  geometry.CurveType = std::min(static_cast<int>(coedge.edge().geometry().type()), kOtherCurve);
  MeasureDihedralAngle(coedge, geometry);
  MeasureAnalyticAngle(first.Direction, second.Direction, geometry);
  geometry.MidTangent = coedge.mid_tangent();
  geometry.MidPoint = coedge.mid_pos();
  geometry.RunStart = EndOfRun(coedge, [](const MOD_COEDGE& c) { return c.previous(); }).start_pos();
  geometry.RunEnd = EndOfRun(coedge, [](const MOD_COEDGE& c) { return c.next(); }).end_pos();
  return geometry;
}
