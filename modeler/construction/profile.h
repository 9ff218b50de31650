#pragma once

#include <vector>

#include "modeler/records/records.h"

/// A stretch of a curve, run from t0 to t1 (t0 > t1 against the curve).
struct ProfileSide {
  CurveState curve;
  double t0, t1;

  FRPosition At(double t) const;
  FRPosition Start() const { return At(t0); }
  FRPosition End() const { return At(t1); }
  bool IsClosed() const;
  ProfileSide Reversed() const { return {curve, t1, t0}; }
};

/// Sides chained end to end and closed.
using ProfileLoop = std::vector<ProfileSide>;
ProfileLoop Reversed(const ProfileLoop& loop);
/// How far apart two sides in a row may end: edges that were drawn on a sheet meet no nearer than this.
constexpr double kJoint = 100 * FR_RESABS;

/// The stretch of an edge, in the edge's direction. The edge must have a curve.
ProfileSide SideOf(const MDLEdge* edge);
/// A straight side.
ProfileSide StraightSide(const FRPosition& from, const FRPosition& to);
/// The stretch of `curve` from `from` to `to`, run as told; when unknown, the one inside
/// the curve's limits if the points are its ends, else the shorter way round.
ProfileSide SideBetween(const CurveState& curve, const FRPosition& from, const FRPosition& to, MILGeomOrientation run);

/// The area that the loop encloses, positive when it runs counter-clockwise about `normal`.
double SignedArea(const ProfileLoop& loop, const FRVector& normal);

/// A one-face sheet with the given normal, bounded by the loops in any direction; the
/// largest is the outer one. One edge for each side. Null for a null normal, no loops,
/// sides that don't chain or that leave the plane.
MOD_BODY PlanarSheet(std::vector<ProfileLoop> loops, const FRUnitVector& normal);

/// A one-face sheet on the surface, running with it. The loops have the face on their left.
MOD_BODY SheetOn(const SurfaceState& surface, const std::vector<ProfileLoop>& loops);

/// The loops of a planar face, as its coedges run.
std::vector<ProfileLoop> LoopsOf(const MDLFace* face);
ProfileLoop LoopOf(const MDLLoop* loop);

/// A new face without loops in a plane.
MDLFace* AddCap(MDLBody* body, const FRPosition& root, const FRUnitVector& normal);
/// Gives the face the surface that a side leaves behind when it moves `ahead`. Its outside lies to the side's right,
/// which is out of the solid.
void AttachWall(MDLFace* wall, const ProfileSide& side, const SurfaceState& surface, const FRVector& ahead);
/// A new edge over the side, in its direction.
MDLEdge* AddSide(MDLBody* body, const ProfileSide& side, MDLVertex* start, MDLVertex* end);
/// A new loop that passes the edges in turn, along their direction or against it.
void AddRing(MDLFace* face, const std::vector<std::pair<MDLEdge*, bool>>& edges);
