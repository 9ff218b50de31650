#pragma once

#include <algorithm>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

// Planar outlines for the host: a plane and the curves in it.

enum class FRSketchEntityType { Unknown = 0, Point = 1, Line = 2, Circle = 3, Ellipse = 4, Spline = 5 };

class FRSketch;

class FR_API FRSketchEntity {
 public:
  explicit FRSketchEntity(FRSketch* parent = nullptr) : m_parent(parent) {}
  FRSketchEntity(const FRSketchEntity&) {}
  FRSketchEntity& operator=(const FRSketchEntity&) { return *this; }
  virtual ~FRSketchEntity();
  virtual FRSketchEntityType GetType() const { return FRSketchEntityType::Unknown; }
  /// A new entity with the same data and without a parent.
  virtual FRSketchEntity* Clone() const = 0;
  virtual void Transform(const FRTransf& motion) = 0;
  FRSketch* GetParent() const { return m_parent; }
  void SetParent(FRSketch* parent) { m_parent = parent; }

 private:
  FRSketch* m_parent;
};

/// An entity made of a fixed number of positions.
template <class Entity, FRSketchEntityType type, int count>
class FRSketchPositions : public FRSketchEntity {
 public:
  using FRSketchEntity::FRSketchEntity;
  FRSketchEntityType GetType() const override { return type; }
  FRSketchEntity* Clone() const override { return new Entity(static_cast<const Entity&>(*this)); }
  void Transform(const FRTransf& motion) override {
    for (FRPosition& position : m_positions) position *= motion;
  }

 protected:
  FRPosition m_positions[count];
};

class FR_API FRSketchPoint : public FRSketchPositions<FRSketchPoint, FRSketchEntityType::Point, 1> {
 public:
  FRSketchPoint() = default;
  explicit FRSketchPoint(const FRPosition& position, FRSketch* parent = nullptr) : FRSketchPositions(parent) {
    m_positions[0] = position;
  }
  void GetData(FRPosition& position) const { position = m_positions[0]; }
};

class FR_API FRSketchLine : public FRSketchPositions<FRSketchLine, FRSketchEntityType::Line, 2> {
 public:
  FRSketchLine() = default;
  FRSketchLine(const FRPosition& start, const FRPosition& end, FRSketch* parent = nullptr) : FRSketchPositions(parent) {
    SetData(start, end);
  }
  void GetData(FRPosition& start, FRPosition& end) const { start = m_positions[0], end = m_positions[1]; }
  void SetData(const FRPosition& start, const FRPosition& end) { m_positions[0] = start, m_positions[1] = end; }
};

class FR_API FRSketchCircle : public FRSketchPositions<FRSketchCircle, FRSketchEntityType::Circle, 4> {
 public:
  FRSketchCircle() = default;
  FRSketchCircle(const FRPosition& centre, const FRPosition& start, const FRPosition& end, const FRPosition& mid,
                 FRSketch* parent = nullptr)
      : FRSketchPositions(parent) {
    SetData(centre, start, end, mid);
  }
  void GetData(FRPosition& centre, FRPosition& start, FRPosition& end, FRPosition& mid) const {
    centre = m_positions[0], start = m_positions[1], end = m_positions[2], mid = m_positions[3];
  }
  void SetData(const FRPosition& centre, const FRPosition& start, const FRPosition& end, const FRPosition& mid) {
    m_positions[0] = centre, m_positions[1] = start, m_positions[2] = end, m_positions[3] = mid;
  }
};

/// The axis points are the ends of the two half axes.
class FR_API FRSketchEllipse : public FRSketchPositions<FRSketchEllipse, FRSketchEntityType::Ellipse, 6> {
 public:
  FRSketchEllipse() = default;
  /// A whole ellipse.
  FRSketchEllipse(const FRPosition& centre, const FRPosition& axis1, const FRPosition& axis2,
                  FRSketch* parent = nullptr)
      : FRSketchEllipse(centre, axis1, axis2, axis1, axis1, axis2, parent) {}
  FRSketchEllipse(const FRPosition& centre, const FRPosition& axis1, const FRPosition& axis2, const FRPosition& start,
                  const FRPosition& end, const FRPosition& mid, FRSketch* parent = nullptr)
      : FRSketchPositions(parent) {
    SetData(centre, axis1, axis2, start, end, mid);
  }
  void GetData(FRPosition& centre, FRPosition& axis1, FRPosition& axis2, FRPosition& start, FRPosition& end,
               FRPosition& mid) const {
    centre = m_positions[0], axis1 = m_positions[1], axis2 = m_positions[2];
    start = m_positions[3], end = m_positions[4], mid = m_positions[5];
  }
  void SetData(const FRPosition& centre, const FRPosition& axis1, const FRPosition& axis2, const FRPosition& start,
               const FRPosition& end, const FRPosition& mid) {
    m_positions[0] = centre, m_positions[1] = axis1, m_positions[2] = axis2;
    m_positions[3] = start, m_positions[4] = end, m_positions[5] = mid;
  }
};

/// The header tells the values for each control point, the order and the number of control
/// points; its fourth number is the host's.
class FR_API FRSketchSpline : public FRSketchEntity {
 public:
  FRSketchSpline() = default;
  FRSketchSpline(const int header[4], const double* knots, const double* points, FRSketch* parent = nullptr);
  FRSketchEntityType GetType() const override { return FRSketchEntityType::Spline; }
  FRSketchEntity* Clone() const override { return new FRSketchSpline(*this); }
  /// Moves whole triples of control point values.
  void Transform(const FRTransf& motion) override;
  int GetKnotValueArraySize() const { return static_cast<int>(m_knots.size()); }
  int GetControlPointArraySize() const { return static_cast<int>(m_points.size()); }
  /// Into arrays of these sizes.
  void GetData(int header[4], double* knots, double* points) const;

 private:
  int m_header[4] = {0, 0, 0, 0};
  std::vector<double> m_knots, m_points;
};

/// A curve of another kind, sampled.
class FR_API FRSketchUnknown : public FRSketchEntity {
 public:
  FRSketchUnknown() = default;
  FRSketchUnknown(int count, const FRPosition* points, FRSketch* parent = nullptr)
      : FRSketchEntity(parent), m_points(points, points + (points ? std::max(count, 0) : 0)) {}
  FRSketchUnknown(int count, const double* coordinates, FRSketch* parent = nullptr);
  FRSketchEntity* Clone() const override { return new FRSketchUnknown(*this); }
  void Transform(const FRTransf& motion) override;
  int GetPointCount() const { return static_cast<int>(m_points.size()); }
  /// Three for each point.
  void GetData(double* coordinates) const;

 private:
  std::vector<FRPosition> m_points;
};

/// Owns its entities. The functions that add answer 0 when nothing could be made.
class FR_API FRSketch {
 public:
  using Entities = AFRList<FRSketchEntity*>;

  FRSketch() = default;
  FRSketch(const FRSketch& other);
  FRSketch& operator=(const FRSketch& other);
  virtual ~FRSketch();

  void SetPlane(const FRPosition& root, const FRUnitVector& normal) { m_root = root, m_normal = normal; }
  void SetPlane(const FRPosition& p1, const FRPosition& p2, const FRPosition& p3);
  FRPosition GetRootPoint() const { return m_root; }
  FRUnitVector GetNormal() const { return m_normal; }
  /// Kept for the host.
  void SetXform(const FRTransf& transform) { m_transform = transform; }
  FRTransf GetXform() const { return m_transform; }

  /// Takes ownership.
  int AddEntity(FRSketchEntity* entity);
  int AddEntity(const MOD_CURVE& curve, const FRPosition& start, const FRPosition& end, const FRPosition& mid,
                const MOD_COEDGE* coedge = nullptr);
  int AddEntity(const MOD_CURVE& curve, double t0, double t1);
  int AddEntity(const MOD_COEDGE& coedge);
  int AddEntity(const MOD_FACE& face);
  int AddEntity(const CSimGeomCurve* curve);
  /// Deletes the entity if it is this sketch's.
  int RemoveEntity(FRSketchEntity* entity);
  /// A copy, so that entities can be removed while it is walked.
  Entities GetSketchEntityList() const { return m_entities; }
  void cleanSketch();

 private:
  Entities m_entities;
  FRPosition m_root;
  FRUnitVector m_normal;
  FRTransf m_transform;
};

/// Adds moved copies of the source's entities to the target, which takes over the moved plane.
FR_API void TransformSketch(const FRTransf& motion, const FRSketch& source, FRSketch& target);
