#include "pockets/setup/silhouette.h"

#include <algorithm>

// On nearly everything that is turned, drilled or swept, the silhouette runs along parameter lines:
// those of a cylinder and a cone, and of whatever is revolved about an axis along or across the
// direction. So it is mostly enough to look for it on one line across the face, and to see whether it
// stays on the parameter line that starts there.

namespace {

/// The face's surface with one parameter to search along.
class Strip {
 public:
  Strip(const MOD_FACE& face, const double uv[4], MIL_PARAM_ENUM constant, const FRUnitVector& direction)
      : m_surface(face.geometry()), m_constant(constant), m_direction(direction) {
    const int searched = constant == MIL_PARAM_ENUM::constantU ? 0 : 2;
    m_range = {uv[searched], uv[searched + 1]};
    m_along = {uv[2 - searched], uv[3 - searched]};
  }

  /// Where the surface turns away on a line across. That is not in the middle, where another part
  /// of the silhouette may run.
  std::vector<double> Turns() const {
    constexpr int kSteps = 37;  // odd, so that symmetric faces don't turn just at a step
    std::vector<double> turns;
    // A face that closes on itself has no border where it closes.
    if (std::fabs(Slope(m_range.low())) < FR_RESABS) turns.push_back(m_range.low());
    double last = m_range.low();
    for (int i = 1; i <= kSteps; ++i) {
      const double next = m_range.low() + i * m_range.length() / kSteps;
      if ((Slope(last) > 0) != (Slope(next) > 0)) turns.push_back(Bisect(last, next));
      last = next;
    }
    return turns;
  }

  int StaysOnLine(double turn) const {
    for (const double part : {0.05, 0.25, 0.75, 0.95})
      if (std::fabs(Slope(turn, part)) > FR_RESABS) return 0;
    return 1;
  }

  MOD_CURVE Line(double turn) const { return m_surface.getConstParamCurve(m_constant, turn); }
  const FRInterval& Along() const { return m_along; }

 private:
  double Slope(double searched, double part = 0.43) const {
    const double along = m_along.low() + part * m_along.length();
    const bool isU = m_constant == MIL_PARAM_ENUM::constantU;
    FRPosition point;
    FRUnitVector normal;
    m_surface.EvalAtUVParam(isU ? searched : along, isU ? along : searched, point, normal);
    return normal % m_direction;
  }

  double Bisect(double low, double high) const {
    constexpr int kHalvings = 48;
    const bool isUp = Slope(low) > 0;
    for (int i = 0; i < kHalvings; ++i) {
      const double middle = (low + high) / 2;
      ((Slope(middle) > 0) == isUp ? low : high) = middle;
    }
    return (low + high) / 2;
  }

  const MOD_SURFACE m_surface;
  const MIL_PARAM_ENUM m_constant;
  const FRUnitVector m_direction;
  FRInterval m_range, m_along;
};

/// Where the curve meets the border of the face, with the ends of its range.
std::vector<double> CutsBy(const MOD_FACE& face, const MOD_CURVE& curve, const FRInterval& range) {
  std::vector<double> cuts{range.low(), range.high()};
  MODENT_LIST edges;
  face.all_edges(edges);
  for (const MOD_EDGE edge : edges) {
    int count = 0;
    FRPosition* points = nullptr;
    MilIntersectors::IntersectCurveWithCurve(curve, edge.geometry(), count, points);
    for (int i = 0; i < count; ++i) {
      double at = 0;
      if (curve.GetParam(points[i], at) && at > range.low() && at < range.high()) cuts.push_back(at);
    }
    delete[] points;
  }
  std::sort(cuts.begin(), cuts.end());
  return cuts;
}

/// Ends the curve.
void AddPartsOnFace(MOD_CURVE curve, const FRInterval& range, const MOD_FACE& face, std::vector<MOD_BODY>& wires) {
  const std::vector<double> cuts = CutsBy(face, curve, range);
  for (std::size_t i = 1; i < cuts.size(); ++i) {
    FRPosition middle;
    if (cuts[i] - cuts[i - 1] < FR_RESABS || !curve.eval_position((cuts[i] + cuts[i - 1]) / 2, middle)) continue;
    if (!face.isOnFace(middle)) continue;
    wires.emplace_back();
    curve.createWireBody(FRInterval(cuts[i - 1], cuts[i]), wires.back());
  }
  curve.delete_curve();
}

MOD_CURVE GreatCircle(const FRPosition& centre, double radius, const FRUnitVector& direction) {
  const FRUnitVector across(direction * (std::fabs(direction.x()) < 0.5 ? FRXAxis : FRYAxis));
  return mil_modeler->CreateCircle(centre, direction, radius, centre + across * radius);
}

}  // namespace

void DrawSilhouette(const MOD_FACE& face, const FRUnitVector& direction, std::vector<MOD_BODY>& wires) {
  FRPosition centre;
  double radius = 0, uv[4];
  if (face.GetSimplifiedSphereParams(centre, radius)) {
    AddPartsOnFace(GreatCircle(centre, radius, direction), FRInterval(0, 2 * FR_PI), face, wires);
    return;
  }
  if (!face.GetUVBounds(uv)) return;
  std::vector<MOD_BODY> found;
  int isExact = 1;
  for (const MIL_PARAM_ENUM constant : {MIL_PARAM_ENUM::constantU, MIL_PARAM_ENUM::constantV}) {
    const Strip strip(face, uv, constant, direction);
    for (const double turn : strip.Turns()) {
      isExact = isExact && strip.StaysOnLine(turn);
      if (isExact) AddPartsOnFace(strip.Line(turn), strip.Along(), face, found);
    }
  }
  if (isExact) {
    wires.insert(wires.end(), found.begin(), found.end());
    return;
  }
  for (MOD_BODY& wire : found) wire.delete_body();
  TraceSilhouette(face, uv, direction, wires);
}
