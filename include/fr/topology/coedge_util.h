#pragma once

#include "fr/foundation.h"
#include "fr/topology/surface_util.h"

class FR_API FRCoedgeUtil {
 public:
  // The coedges that lie across a face: from the middle of a coedge, from its point nearest to
  // a position, or from a point of the face in a direction, which on a convex face tells those on
  // both sides. With `includeInner` the inner loops' coedges are candidates too.
  static void GetOppositeFacingCoedges(const MOD_COEDGE& coedge, MODENT_LIST* out, int includeInner);
  static void GetOppositeFacingCoedgesAtPos(const MOD_COEDGE& coedge, MODENT_LIST* out, const FRPosition& position,
                                            int includeInner);
  static void GetOppositeFacingCoedgesAtPos(const MOD_FACE& face, MODENT_LIST* out, const FRPosition& position,
                                            const FRUnitVector& direction, int includeInner);

  /// The coedge's partner or, when a blend lies behind its smooth edge, the coedge beyond the blend.
  static MOD_COEDGE GetPartnerIgnoringFillets(const MOD_COEDGE& coedge, int ignoreFillets, int includeInner);

  /// The candidate whose edge passes nearest to the coedge's middle, with the distance (-1
  /// without candidates) and the point of that edge. The first of equals.
  static MOD_COEDGE GetClosestCoedgeIn3D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates,
                                         double* distance = nullptr, FRPosition* position = nullptr);
  static MOD_COEDGE GetFarthestCoedgeIn3D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates,
                                          double* distance = nullptr, FRPosition* position = nullptr);
  /// The candidate whose middle lies nearest to the coedge's line in the parameter plane of
  /// its face. The position is the face's point abreast of the coedge's middle, as far away.
  static MOD_COEDGE GetClosestCoedgeIn2D(const MOD_COEDGE& coedge, const MODENT_LIST& candidates,
                                         double* distance = nullptr, FRPosition* position = nullptr);

  /// The point at a fraction of the coedge, 0 its start and 1 its end, on its own face.
  static void GetCoedgeParam(const MOD_COEDGE& coedge, double fraction, FRCoedgeParam* out);
  /// The point at a parameter of the coedge, on the given face, which may be the partner's.
  static void GetCoedgeParam(const MOD_COEDGE& coedge, double parameter, const MOD_FACE& face, FRCoedgeParam* out);
  static void GetCoedgeMidParam(const MOD_COEDGE& coedge, FRCoedgeParam* out);
  /// Curvatures are positive where the face bends away from its outward normal.
  static void GetCoedgeCrvts(const MOD_COEDGE& coedge, double fraction, FRCoedgeCrvt* out);

  /// 1 when the coedge runs along a parameter line of its face: which parameter stays constant, and its value.
  static int CheckIsoParametericCoedge(const MOD_COEDGE& coedge, double& value, MIL_PARAM_ENUM& which,
                                       double tolerance);
  /// Between the normals of the two coedges' faces, 0 to pi.
  static double GetAngleBetweenFaces(const MOD_COEDGE& c1, const MOD_COEDGE& c2);

  /// Longest first.
  static void SortCoedgesBasedOnLength(AFREntList<FRCOEDGE>& coedges);
};
