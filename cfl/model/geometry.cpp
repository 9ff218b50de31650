/*
 * Holds the sizes of fillets and chamfers and reads convexity from their signs: a negative radius
 * or angle means concave. The variable fillet also keeps its samples, and a table of row pointers
 * into its positions that must be rebuilt whenever the positions get new storage.
 */
#include "fr/cfl/geometry.h"

#include <algorithm>

namespace {

// Zero counts as convex.
CflAngleType AngleTypeOf(double radius) {
  return radius < 0.0 ? CflAngleType::Concave : CflAngleType::Convex;
}

}  // namespace

CflAngleType CflConstEdgeFillet::GetAngleType() const {
  return AngleTypeOf(m_radius);
}
CflAngleType CflVertexFillet::GetAngleType() const {
  return AngleTypeOf(m_radius);
}

CflAngleType CflEdgeChamfer::GetAngleType() const {
  return m_angle1 < 0.0 || m_angle2 < 0.0 ? CflAngleType::Concave : CflAngleType::Convex;
}

// One negative sample makes the whole fillet concave: 2, -1, 3 gives Concave.
CflAngleType CflVariableEdgeFillet::GetAngleType() const {
  const bool concave = std::any_of(m_radii.begin(), m_radii.end(), [](double radius) { return radius < 0.0; });
  return concave ? CflAngleType::Concave : CflAngleType::Convex;
}

// A negative `n` gives no samples. The setters overwrite samples but do not change their number.
CflVariableEdgeFillet::CflVariableEdgeFillet(const double* radii, int n, const double* direction)
    : m_radii(std::max(n, 0)), m_direction(direction) {
  SetRadiusSamples(radii);
}

CflVariableEdgeFillet::CflVariableEdgeFillet(const double* radii, const double* const* positions, int n,
                                             const double* direction)
    : CflVariableEdgeFillet(radii, n, direction) {
  if (!positions) return;
  // Room has to be made first, as the setter fills only the positions that exist.
  m_positions.resize(m_radii.size());
  SetPositionSamples(positions);
  PointRowsAtPositions();
}

CflVariableEdgeFillet::CflVariableEdgeFillet(const CflVariableEdgeFillet& other)
    : CflGeom(other),
      m_radii(other.m_radii),
      m_positions(other.m_positions),
      m_direction(other.m_direction),
      m_angle(other.m_angle) {
  // Copied rows would point into the positions of `other`.
  PointRowsAtPositions();
}

CflVariableEdgeFillet& CflVariableEdgeFillet::operator=(const CflVariableEdgeFillet& other) {
  m_radii = other.m_radii;
  m_positions = other.m_positions;
  m_direction = other.m_direction;
  m_angle = other.m_angle;
  PointRowsAtPositions();
  return *this;
}

void CflVariableEdgeFillet::PointRowsAtPositions() {
  m_rows.clear();
  for (auto& position : m_positions) m_rows.push_back(position.data());
}

void CflVariableEdgeFillet::GetDirection(double direction[3]) const {
  m_direction.get(direction);
}

// `radii` must hold as many values as there are samples; null leaves the samples alone.
void CflVariableEdgeFillet::SetRadiusSamples(const double* radii) {
  if (radii) std::copy(radii, radii + m_radii.size(), m_radii.begin());
}

void CflVariableEdgeFillet::SetPositionSamples(const double* const* positions) {
  for (std::size_t i = 0; positions && i < m_positions.size(); ++i) FRPosition(positions[i]).get(m_positions[i].data());
}

// With a single sample both writes hit it and the end radius stays: 2 and 5 leave 5.
void CflVariableEdgeFillet::SetStartEndRadiusSamples(const double radii[2]) {
  if (!radii || m_radii.empty()) return;
  m_radii.front() = radii[0];
  m_radii.back() = radii[1];
}
