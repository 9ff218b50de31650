#include "pockets/setup/silhouette.h"

// On nearly everything that is turned, drilled or swept, the silhouette runs along parameter lines:
// those of a cylinder and a cone, and of whatever is revolved about an axis along or across the
// direction. So it is enough to look for it on one line across the face, and to see whether it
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

  /// Where the surface turns away on the line across the middle.
  std::vector<double> Turns() const {
    constexpr int kSteps = 37;  // odd, so that symmetric faces don't turn just at a step
    std::vector<double> turns;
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

  MOD_BODY Line(double turn) const {
    MOD_BODY wire;
    MOD_CURVE curve = m_surface.getConstParamCurve(m_constant, turn);
    curve.createWireBody(m_along, wire);
    curve.delete_curve();
    return wire;
  }

 private:
  double Slope(double searched, double part = 0.5) const {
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

MOD_BODY GreatCircle(const FRPosition& centre, double radius, const FRUnitVector& direction) {
  const FRUnitVector across(direction * (std::fabs(direction.x()) < 0.5 ? FRXAxis : FRYAxis));
  MOD_CURVE circle = mil_modeler->CreateCircle(centre, direction, radius, centre + across * radius);
  MOD_BODY wire;
  circle.createWireBody(FRInterval(0, 2 * FR_PI), wire);
  circle.delete_curve();
  return wire;
}

}  // namespace

int DrawSilhouette(const MOD_FACE& face, const FRUnitVector& direction, std::vector<MOD_BODY>& wires) {
  FRPosition centre;
  double radius = 0, uv[4];
  if (face.GetSimplifiedSphereParams(centre, radius)) {
    wires.push_back(GreatCircle(centre, radius, direction));
    return 1;
  }
  if (!face.GetUVBounds(uv)) return 0;
  std::vector<MOD_BODY> found;
  int isExact = 1;
  for (const MIL_PARAM_ENUM constant : {MIL_PARAM_ENUM::constantU, MIL_PARAM_ENUM::constantV}) {
    const Strip strip(face, uv, constant, direction);
    for (const double turn : strip.Turns()) {
      isExact = isExact && strip.StaysOnLine(turn);
      if (isExact) found.push_back(strip.Line(turn));
    }
  }
  if (isExact)
    wires.insert(wires.end(), found.begin(), found.end());
  else
    for (MOD_BODY& wire : found) wire.delete_body();
  return isExact;
}
