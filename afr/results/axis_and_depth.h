#pragma once

#include "fr/afr.h"
#include "fr/topology.h"

// Where a feature points and how deep it is.

/// The feature's faces on its solid, as the parameters of pockets are told from them.
FRUtilPocketFeature build_util_pocket_feature(const ATOMIC_FORM_FEATURE& feature);

/// Null for null and for faces that the solid hasn't got.
inline MOD_FACE SolidFace(const FEA_FACE* face) {
  return face ? face->second_face : MOD_FACE();
}

/// From the second end to the first: into a pocket, and up a boss. Null when it can't be told. `on_axis` may get a
/// point of it.
FRUnitVector FindFeatureAxis(const ATOMIC_FORM_FEATURE& feature, FRPosition& onAxis);

// Measures of the depth: true when they were taken.
bool MeasurePocketDepth(const ATOMIC_FORM_FEATURE& feature, const FRUnitVector& axis, double& depth);
/// The distance between the middles of the two ends, 0 for ends without solid faces.
void MeasureBetweenCentroids(const ATOMIC_FORM_FEATURE& feature, const FRUnitVector& axis, double& depth);
/// The largest between the borders of the two ends.
bool MeasureBetweenBorders(const ATOMIC_FORM_FEATURE& feature, const FRUnitVector& axis, double& depth);
bool MeasureSolid(const ATOMIC_FORM_FEATURE& feature, const FRPosition& onAxis, const FRUnitVector& axis,
                  double& depth);

/// A cone that runs out to its tip has no second end.
enum class ConeDepth { noCone, measured, unknown };
ConeDepth MeasurePointedCone(const ATOMIC_FORM_FEATURE& feature, const FRUnitVector& axis, double& depth);
