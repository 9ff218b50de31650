#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// What makes a body a prism.
struct FR_API FRExtrudeParams {
  FRUnitVector direction;  // from the start face into the body
  double depth = -1.0;
  MOD_FACE start_face;
  MOD_FACE end_face;
};

class FR_API FRBodyUtil {
 public:
  /// 1 when uniting the first body with the second adds nothing to the second's volume.
  static int IsBody1ContainedInBody2(const MOD_BODY& body1, const MOD_BODY& body2);
  /// 1 when two parallel caps are joined by faces at right angles. The largest caps count.
  static int IsExtrude(const MOD_BODY& body, FRExtrudeParams& params);
};

/// Whether more than two faces meet at one of the edges.
class FR_API FRNonManifoldUtil {
 public:
  static int IsNonManifoldEntityPresent(const AFREntList<FREDGE>& edges);
  static int IsNonManifoldEntityPresent(const AFREntList<FRCOEDGE>& coedges);
  static int IsNonManifoldEntityPresent(const AFREntList<FRFACE>& faces);
  static int IsNonManifoldEntityPresent(const MODENT_LIST& faces);
};
