#pragma once

#include "fr/modeler.h"

/// A face that a plane is to cut, and the two limits between which the section is wanted:
/// each an edge, a curve or a point.
class FR_API FRFaceWithLimits {
 public:
  FRFaceWithLimits(const FRFACE& face, const FRPosition& limit1, const FRPosition& limit2);
  FRFaceWithLimits(const FRFACE& face, const FRPosition& limit1, const FREDGE& limit2);
  FRFaceWithLimits(const FRFACE& face, const FREDGE& limit1, const FRPosition& limit2);
  FRFaceWithLimits(const FRFACE& face, const FREDGE& limit1, const FREDGE& limit2);
  FRFaceWithLimits(const FRSURFACE& surface, const FRPosition& limit1, const FRPosition& limit2, int flip);
  FRFaceWithLimits(const FRSURFACE& surface, const FRPosition& limit1, const FRCURVE& limit2, int flip);
  FRFaceWithLimits(const FRSURFACE& surface, const FRCURVE& limit1, const FRPosition& limit2, int flip);
  FRFaceWithLimits(const FRSURFACE& surface, const FRCURVE& limit1, const FRCURVE& limit2, int flip);

  FRFACE GetFace() const { return m_face; }
  void SetFace(const FRFACE& face) { m_face = face; }
  FRSURFACE GetSurface() const { return m_surface; }
  // 0 when the limit is something else. An edge has a curve, too.
  int GetEdge1(FREDGE& edge) const { return m_limit1.GetEdge(edge); }
  int GetEdge2(FREDGE& edge) const { return m_limit2.GetEdge(edge); }
  int GetCurve1(FRCURVE& curve) const { return m_limit1.GetCurve(curve); }
  int GetCurve2(FRCURVE& curve) const { return m_limit2.GetCurve(curve); }
  int GetPoint1(FRPosition& point) const { return m_limit1.GetPoint(point); }
  int GetPoint2(FRPosition& point) const { return m_limit2.GetPoint(point); }
  /// Whether the section runs against its usual direction, as seen from the first limit.
  int GetFlipDirectionFlag() const { return m_flip; }
  int GetCurveDirectionClueFlag() const { return m_hasStartDirection; }
  void SetCurveDirectionClueFlag(int flag) { m_hasStartDirection = flag; }
  FRUnitVector GetCurveStartDirection() const { return m_startDirection; }
  void SetCurveStartDirection(const FRUnitVector& direction) { m_startDirection = direction; }

 private:
  struct Limit {
    Limit(const FRPosition& point) : point(point) {}
    Limit(const FREDGE& edge) : edge(edge), curve(MOD_EDGE(edge).geometry().copy()), hasCurve(true) {}
    Limit(const FRCURVE& curve) : curve(MOD_CURVE(curve).copy()), hasCurve(true) {}
    int GetEdge(FREDGE& out) const;
    int GetCurve(FRCURVE& out) const;
    int GetPoint(FRPosition& out) const;

    MOD_EDGE edge;
    MOD_CURVE curve;
    bool hasCurve = false;
    FRPosition point;
  };
  FRFaceWithLimits(const FRFACE& face, const FRSURFACE& surface, const Limit& limit1, const Limit& limit2, int flip);

  MOD_FACE m_face;
  MOD_SURFACE m_surface;
  Limit m_limit1, m_limit2;
  int m_flip;
  int m_hasStartDirection = 0;
  FRUnitVector m_startDirection;
};
