#pragma once

#include <array>
#include <vector>

#include "fr/export.h"
#include "fr/values.h"

enum class CflGeomType {
  None = 0,
  ConstEdgeFillet = 1,
  VariableEdgeFillet = 2,
  VertexFillet = 3,
  EdgeChamfer = 4,
  VertexChamfer = 5,
};

/// Whether the edge that a feature stands for is concave or convex.
enum class CflAngleType { None = 0, Concave = 1, Convex = 2 };

/// The shape parameters of a fillet or chamfer. Radii and chamfer angles are signed:
/// negative on a concave edge. Lengths are model units, angles radians.
class FR_API CflGeom {
 public:
  virtual ~CflGeom() = default;
  virtual CflGeomType GetType() const = 0;
  virtual CflAngleType GetAngleType() const { return CflAngleType::None; }
  /// A new object with the same values, owned by the caller.
  virtual CflGeom* Copy() = 0;
};

class FR_API CflConstEdgeFillet : public CflGeom {
 public:
  CflGeomType GetType() const override { return CflGeomType::ConstEdgeFillet; }
  CflAngleType GetAngleType() const override;
  CflGeom* Copy() override { return new CflConstEdgeFillet(*this); }

  double GetRadius() const { return m_radius; }
  void SetRadius(double radius) { m_radius = radius; }
  double GetAngle() const { return m_angle; }
  void SetAngle(double angle) { m_angle = angle; }

 private:
  double m_radius = 0;
  double m_angle = 0;
};

/// Radii sampled in order along the edge, the first and last at its ends. Samples that aren't given stay 0.
class FR_API CflVariableEdgeFillet : public CflGeom {
 public:
  CflVariableEdgeFillet(const double* radii, const double* const* positions, int n, const double* direction);
  CflVariableEdgeFillet(const double* radii, int n, const double* direction);
  CflVariableEdgeFillet(const CflVariableEdgeFillet& other);
  CflVariableEdgeFillet& operator=(const CflVariableEdgeFillet& other);

  CflGeomType GetType() const override { return CflGeomType::VariableEdgeFillet; }
  CflAngleType GetAngleType() const override;
  CflGeom* Copy() override { return new CflVariableEdgeFillet(*this); }

  int GetNumSamples() const { return static_cast<int>(m_radii.size()); }
  double* GetRadiusSamples() const { return const_cast<double*>(m_radii.data()); }
  /// x, y and z of each sample; null when the fillet was made without positions.
  double** GetPositionSamples() const { return const_cast<double**>(m_rows.empty() ? nullptr : m_rows.data()); }
  void GetDirection(double direction[3]) const;
  void SetRadiusSamples(const double* radii);
  void SetPositionSamples(const double* const* positions);
  void SetStartEndRadiusSamples(const double radii[2]);
  double GetAngle() const { return m_angle; }
  void SetAngle(double angle) { m_angle = angle; }

 private:
  void PointRowsAtPositions();

  std::vector<double> m_radii;
  std::vector<std::array<double, 3>> m_positions;
  std::vector<double*> m_rows;  // one into each position, for callers that read plain arrays
  FRVector m_direction;
  double m_angle = 0;
};

class FR_API CflVertexFillet : public CflGeom {
 public:
  CflGeomType GetType() const override { return CflGeomType::VertexFillet; }
  CflAngleType GetAngleType() const override;
  CflGeom* Copy() override { return new CflVertexFillet(*this); }

  double GetRadius() const { return m_radius; }
  void SetRadius(double radius) { m_radius = radius; }

 private:
  double m_radius = 0;
};

/// An angle on the side of each support face.
class FR_API CflEdgeChamfer : public CflGeom {
 public:
  CflGeomType GetType() const override { return CflGeomType::EdgeChamfer; }
  CflAngleType GetAngleType() const override;
  CflGeom* Copy() override { return new CflEdgeChamfer(*this); }

  double GetAngle1() const { return m_angle1; }
  void SetAngle1(double angle) { m_angle1 = angle; }
  double GetAngle2() const { return m_angle2; }
  void SetAngle2(double angle) { m_angle2 = angle; }
  double GetWidth() const { return m_width; }
  void SetWidth(double width) { m_width = width; }

 private:
  double m_angle1 = 0;
  double m_angle2 = 0;
  double m_width = 0;
};

class FR_API CflVertexChamfer : public CflGeom {
 public:
  CflGeomType GetType() const override { return CflGeomType::VertexChamfer; }
  CflGeom* Copy() override { return new CflVertexChamfer(*this); }
};
