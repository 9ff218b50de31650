#pragma once

#include "holes/recognizer/recog_info.h"

// Questions about single faces and edges of a wall.

/// What kind of hole wall the face can be; worked out once and kept on the face.
FRHoleFeatureType GetFaceHoleType(const MOD_FACE& face);

struct HoleSurfaceParams {
  FRPosition position;  // on the axis; of a sphere its centre
  FRUnitVector axis;    // null for a sphere
  double radius = 0;
  double second = 0;  // half-angle of a cone, minor radius of a torus
};
/// False when the face has no surface or no such kind.
bool GetFaceSurfaceParams(const MOD_FACE& face, FRHoleFeatureType type, HoleSurfaceParams& params);

/// 1 when the normal at the point looks towards the axis, as on the wall of a hole, -1 when
/// it looks away, 0 when it does neither.
int GetNormalSense(const FRPosition& point, const FRUnitVector& normal, const FRPosition& onAxis,
                   const FRUnitVector& axis, double tolerance = FR_RESABS);

struct HoleTorus {
  FRPosition onAxis;
  FRUnitVector axis;
  double radius, minorRadius;
};
/// The same for the wall of a torus beside a point on its axis, on whichever side of the tube the wall runs there.
int GetTorusSense(const MOD_FACE& wall, const HoleTorus& torus, const FRPosition& beside, const FRUnitVector& outwards);

bool IsDiameterWithinLimit(const FRHoleRecogInfo& info, double limit);

/// Edges by what they say of an end. Smooth edges that run straight on and open edges count
/// as convex.
enum class HoleEdgeClass { Convex, Concave, Unknown };
HoleEdgeClass ClassOf(const MOD_COEDGE& coedge);
/// A sharp or smooth concave edge, but no slit.
bool IsConcaveRim(const MOD_COEDGE& coedge);

std::vector<MOD_COEDGE> RimOf(const FRBoundary& boundary);
/// What lies beyond a rim coedge: past a fillet along the rim, unless the wall is a torus.
struct BeyondRim {
  BeyondRim(const MOD_COEDGE& rim, FRHoleFeatureType wall);
  MOD_COEDGE coedge;
  MOD_FACE face;
  bool skippedFillet = false;
};

/// The farthest and nearest points of the coedges along a direction, and the coedge that
/// holds the farthest: of level ones that which runs more squarely to the direction.
struct ExtremePoints {
  FRPosition farthest, nearest;
  MOD_COEDGE coedge;
};
ExtremePoints GetExtremeCoedgePoints(const AFREntList<FRCOEDGE>& coedges, const FRUnitVector& direction);

inline AFREntList<FRCOEDGE> CoedgesOf(const MODENT_LIST& list) {
  AFREntList<FRCOEDGE> coedges;
  for (int i = 0; i < list.num_ents(); ++i) coedges.AddUnique(FRCOEDGE(list[i]));
  return coedges;
}
inline AFREntList<FRFACE> Union(const AFREntList<FRFACE>& a, const AFREntList<FRFACE>& b) {
  AFREntList<FRFACE> all = a;
  return all.AddUniqueList(b);
}
inline MODENT_LIST AllCoedges(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  return coedges;
}
