#pragma once

#include "fr/modeler.h"

/// How a face lies and curves at a point of one of its coedges. Curvatures and normal are
/// the face's, not the bare surface's: positive where the face bends away from its normal.
struct CflEdgePointFrame {
  FRPosition position;
  FRUnitVector tangent;  // of the coedge
  FRUnitVector normal;
  double curvature1 = -1.0, curvature2 = -1.0;
  FRUnitVector direction1, direction2;
  double u = 0, v = 0;
  FRUnitVector uDirection, vDirection;
  bool computed = false;

  /// The coedge in the face's parameter plane: a unit vector without z.
  FRVector GetParameterTangent() const;
  FRPosition GetParameterPoint() const { return {u, v, 0}; }
  /// 1 when the coedge runs closer to u than to v, else 2.
  int GetIsoDirection() const;

  double GetAlongCurvature() const { return RunsAlongFirst() ? curvature1 : curvature2; }
  double GetAcrossCurvature() const { return RunsAlongFirst() ? curvature2 : curvature1; }
  /// The principal curvature that belongs to the u or v direction.
  double GetUCurvature() const { return GetIsoDirection() == 1 ? GetAlongCurvature() : GetAcrossCurvature(); }
  double GetVCurvature() const { return GetIsoDirection() == 2 ? GetAlongCurvature() : GetAcrossCurvature(); }

 private:
  bool RunsAlongFirst() const;
};

/// The frame of the coedge's own face at a parameter of the coedge, or at its middle.
/// A null coedge leaves `frame` as it is.
void CflEvalEdgePointFrame(const MOD_COEDGE& coedge, double parameter, CflEdgePointFrame& frame);
void CflEvalMidPointFrame(const MOD_COEDGE& coedge, CflEdgePointFrame& frame);
