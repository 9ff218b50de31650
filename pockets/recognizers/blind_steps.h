#pragma once

#include "pockets/pool/blends.h"

// What the recognizer of blind pockets asks about one candidate, in the order in which it asks.
// A candidate is a floor and the coedges of one loop on it: its boundary, or the foot of an island.
// Every step fills its lists of the record.

struct PocketFloor {
  AFREntList<FRFACE> faces;  // of one plane
  MODENT_LIST boundary;
  std::vector<MODENT_LIST> islands;  // the loops around them, and around openings
};
PocketFloor FloorAround(const MOD_FACE& face);

// ---- walls
/// 0 when nothing rises from an inner loop, or what rises has no top and the options don't allow that.
int CheckGenericProtrusion(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop);
/// The walls on the loop: those that rise from it, those that fall, and all in the loop's order.
void ClassifyWallFaces(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop);
/// Takes the blends between two walls out of the ring.
void RemoveFilletWalls(const McPocketUtil& util, McPocketFeatureData& record);

// ---- gaps in the ring of walls, where blends stand between them
void CompleteOrderedShellFaces(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop);
/// Puts a face between two neighbours in the ring; false when they aren't.
bool InsertBetween(AFREntList<FRFACE>& ring, const FRFACE& face, const FRFACE& wall1, const FRFACE& wall2);
/// The face of the last blend that leads from the floor to each wall.
using BlendFaceOfWall = FRMap<FRFACE, FRFACE>;
/// Two walls that follow each other may both end at a face that only the ends of the floor's blends
/// touch: puts it between them.
void InsertCornerFaces(const McPocketUtil& util, McPocketFeatureData& record, const BlendFaceOfWall& blends,
                       const MOD_FACE& wall, const MOD_FACE& next);

// ---- edges between the walls
void CollectShellEdges(McPocketFeatureData& record);
/// Tells apart the walls that reach beyond the pocket.
void FindVirtualWalls(const McPocketUtil& util, McPocketFeatureData& record);

// ---- the opening
void FindTopBoundary(McPocketFeatureData& record);
/// The faces around the opening, which carry the pocket.
void FindSupportFaces(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop);
void FindSupportFacesFromVirtualWalls(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop);

/// What goes on above a wall without a free top, and the coedge beyond the last wall there.
struct UpperWalls {
  AFREntList<FRFACE> faces;
  MOD_COEDGE top;
};
bool FindUpperWalls(const McPocketUtil& util, const MOD_COEDGE& topOfWall, const FRUnitVector& up, UpperWalls& upper);
/// True when there were any.
bool AddUpperWalls(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop);

// ---- the verdict
/// 1 for a hole, and for walls that belong to something else. The host hears of the latter.
int IsCandidateRejected(const McPocketUtil& util, const McPocketFeatureData& record);
/// Whether a wall of something else closes a ring of walls around the floor.
int HasClosedRingAcrossVirtualFace(const McPocketUtil& util, const McPocketFeatureData& record);
/// The area of the polygon through the middles of the edges, seen along the axis: positive when they
/// go round it counter-clockwise.
double AreaAroundEdges(const std::vector<MOD_EDGE>& edges, const FRUnitVector& axis);

// ---- small questions of several steps
/// The first face of the floor.
inline MOD_FACE FloorOf(const McPocketFeatureData& record) {
  return record.CreatedEndFaces[0];
}

struct Plane {
  FRPosition root;
  FRUnitVector up;
};
inline Plane PlaneOfFloor(const McPocketFeatureData& record) {
  Plane plane;
  FloorOf(record).GetSimplifiedPlaneParams(plane.root, plane.up);
  return plane;
}

/// The coedge that faces this one across its face; null when there is none.
enum class Across { Face, Surface };  // up to the face's border, or on to where its surface ends
inline MOD_COEDGE OppositeCoedge(const McPocketUtil& util, const MOD_COEDGE& coedge, Across extent = Across::Surface) {
  MOD_COEDGE opposite;
  util.GetOppositeCoedge(coedge, opposite, extent == Across::Surface);
  return opposite;
}

inline bool Touch(const MOD_FACE& a, const MOD_FACE& b) {
  return !a.find_common_coedge(b).isNULL();
}

/// How a coedge leads from its face to the next one, over a blend if there is one.
struct WallStep {
  MOD_COEDGE across;
  CflFeature* blend = nullptr;
  int cliff = 0;  // the way ended at a blend whose sides are apart

  bool IsConcave(const McPocketUtil& util, const MOD_COEDGE& coedge) {
    return util.IsConcaveAcrossFillets(coedge, across, blend, cliff);
  }
  bool IsConvex(const McPocketUtil& util, const MOD_COEDGE& coedge) {
    return util.IsConvexAcrossFillets(coedge, across, blend, cliff);
  }
};
