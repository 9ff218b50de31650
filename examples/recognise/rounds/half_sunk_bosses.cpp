#include <algorithm>
#include <cmath>
#include <vector>

#include "../faces_by_surface.h"
#include "../print.h"
#include "fr/topology.h"

namespace {

/// Where a wall stands on something, in a hollow corner.
struct Foot {
  MOD_FACE wall, ground;
  FRPosition at;
  FRUnitVector out, up;  // the normals of wall and ground
};
using Feet = std::vector<Foot>;

/// A round in the corner takes the way from the wall to the ground: what counts is where it ends.
FRUnitVector NormalBeyond(const MOD_FACE& ground, const FRUnitVector& out) {
  FRUnitVector farthest = out;
  for (const MOD_COEDGE& coedge : OuterEdges(ground)) {
    const FRUnitVector normal = ground.normal(coedge.mid_pos());
    if (normal % out < farthest % out) farthest = normal;
  }
  return farthest;
}

Foot FootAt(const MOD_FACE& wall, const MOD_COEDGE& corner) {
  const MOD_FACE ground = corner.owner_face_partner();
  const FRPosition at = corner.mid_pos();
  const FRUnitVector out = wall.normal(at);
  const bool isRounded = corner.edge_mid_convexity() == mil_ed_convexity::smoothConcave;
  return {wall, ground, at, out, isRounded ? NormalBeyond(ground, out) : ground.normal(at)};
}

/// The least cosine between normals of two feet.
double LeastCosine(const Feet& feet, FRUnitVector Foot::*normal) {
  double least = 1;
  for (const Foot& a : feet)
    for (const Foot& b : feet) least = std::min(least, a.*normal % b.*normal);
  return least;
}

/// Its walls turn away from each other while what it stands on doesn't: that would be the round end of an arm. On one
/// plane every bulge does; a lug on an edge stands on two faces in a right angle.
bool StandsOut(const Feet& feet) {
  constexpr double kBent = 0.9, kTurned = -0.25, kSquare = -0.1, kOnePlane = 0.99;
  const double walls = LeastCosine(feet, &Foot::out), ground = LeastCosine(feet, &Foot::up);
  return ground > kOnePlane ? walls < kBent : ground > kSquare && walls < kTurned;
}

/// A round wall, and those that go on from it without an edge.
struct Column {
  Faces walls;
  Feet feet;
  int cuts = 0;  // other sharp edges along it
};

bool RunsAlong(const MOD_COEDGE& coedge, const FRUnitVector& axis) {
  const FRVector way = coedge.end_pos() - coedge.start_pos();
  return way.len() > FR_KERN_RESABS && std::abs(way % axis) > 0.99 * way.len();
}

Column ColumnAround(const MOD_FACE& round) {
  const FRUnitVector axis = ConeOf(round)->axis;
  Column column;
  column.walls.Append(round);
  for (int i = 0; i < column.walls.Count(); ++i) {
    const MOD_FACE wall = column.walls[i];
    for (const MOD_COEDGE& coedge : OuterEdges(wall)) {
      if (!RunsAlong(coedge, axis)) continue;
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (IsHollowCorner(coedge))
        column.feet.push_back(FootAt(wall, coedge));
      else if (FREdgeUtil::IsSmooth(coedge.edge()))
        column.walls.AddUnique(beyond);
      else
        ++column.cuts;
    }
  }
  return column;
}

/// A column in a corner of the part stands on one side and, half a turn on, is flush with the other.
bool IsFlushWithSide(const MOD_FACE& round, const Column& column) {
  if (column.feet.size() != 1 || column.feet[0].wall != round) return false;
  const Foot& foot = column.feet[0];
  return AnyOf(OuterEdges(round), [&](const MOD_COEDGE& coedge) {
    const FRUnitVector side = round.normal(coedge.mid_pos());
    return FREdgeUtil::IsSmooth(coedge.edge()) && side % foot.out < -0.99 && std::abs(side % foot.up) < 0.01;
  });
}

/// Between its feet, which may then look nearly the same way, it turns away from both.
bool GoesMostlyAround(const Column& column) {
  constexpr double kTurned = -0.25, kSquare = -0.1;
  return column.walls.Count() == 1 && column.feet.size() > 1 && LeastCosine(column.feet, &Foot::up) > kSquare &&
         AnyOf(OuterEdges(column.walls[0]), [&](const MOD_COEDGE& edge) {
           return AllOf(column.feet, [&](const Foot& foot) { return edge.mid_norm() % foot.out < kTurned; });
         });
}

/// Much higher than wide between its feet. The eye of a hinge may be twice as high.
bool IsArm(const Column& column) {
  constexpr double kHighest = 2.5;
  double width = 0, height = 0;
  for (const Foot& foot : column.feet) {
    for (const Foot& other : column.feet) width = std::max(width, foot.at.distance(other.at));
    for (const MOD_COEDGE& coedge : OuterEdges(column.walls))
      height = std::max(height, (coedge.mid_pos() - foot.at) % foot.up);
  }
  return height > kHighest * width;
}

/// An arch on one plane whose walls are much larger than the ground beside it: that is rather the part's own foot.
bool IsPart(const Column& column) {
  constexpr double kOnePlane = 0.99, kLargest = 2;  // cosine; times the ground
  Faces ground;
  for (const Foot& foot : column.feet) ground.AddUnique(foot.ground);
  return ground.Count() > 1 && column.walls.Count() > 1 && LeastCosine(column.feet, &Foot::up) > kOnePlane &&
         AreaOf(column.walls) > kLargest * AreaOf(ground);
}

/// Something may cut into a plain round wall, but a chain of walls with other edges is the outline of the part.
bool IsHalfSunk(const Column& column) {
  return (StandsOut(column.feet) || GoesMostlyAround(column)) && (column.cuts == 0 || column.walls.Count() == 1) &&
         !IsArm(column) && !IsBentSheet(column.walls);
}

/// Along a good part of its own way round: a lug at the foot of a wall isn't what the wall stands on.
bool StandsOnFloor(const MOD_FACE& round, const FRUnitVector& axis) {
  constexpr double kLeast = 0.25;  // of both its ends
  double standing = 0, ends = 0;
  for (const MOD_COEDGE& edge : OuterEdges(round)) {
    const MOD_FACE floor = edge.owner_face_partner();
    if (!RunsAlong(edge, axis)) ends += edge.edge().length();
    if (IsHollowCorner(edge) && LiesAcross(axis, floor)) standing += edge.edge().length();
  }
  return standing > kLeast * ends;
}

/// Leans on a wall, but stands upright on a floor. With no more than a quarter of a turn it is the rounded corner of a
/// block, as it is when much higher than thick.
bool IsUpright(const MOD_FACE& round, const Column& column) {
  constexpr double kQuarterTurn = -0.2, kFlattest = 0.1, kHighest = 3;  // cosine, diameters
  const FRUnitVector axis = ConeOf(round)->axis;
  const std::vector<MOD_COEDGE> border = OuterEdges(round);
  if (column.feet.empty() || !StandsOnFloor(round, axis)) return false;
  double turn = 1, height = 0, width = 0;
  for (const MOD_COEDGE& a : border)
    for (const MOD_COEDGE& b : border) {
      const FRVector way = a.start_pos() - b.start_pos();
      turn = std::min(turn, round.normal(a.start_pos()) % round.normal(b.start_pos()));
      height = std::max(height, way % axis);
      width = std::max(width, (way * axis).len());
    }
  return turn < kQuarterTurn && height > kFlattest * width && height < kHighest * width;
}

/// With walls at its ends as well: a groove leads over something round.
bool IsFloorOfGroove(const Column& column) {
  return AllOf(OuterEdges(column.walls), [&](const MOD_COEDGE& edge) {
    return IsHollowCorner(edge) || column.walls.Contains(edge.owner_face_partner());
  });
}

/// The outline of a flange goes from one ear to the next.
bool LiesBetweenBosses(const Column& column, const Faces& known) {
  return !column.feet.empty() && AllOf(column.feet, [&](const Foot& foot) { return known.Contains(foot.ground); });
}

/// Halfway between its ends.
double MiddleAlong(const FRUnitVector& axis, const MOD_FACE& wall) {
  std::vector<double> heights;
  for (const FRPosition& point : PointsAround(wall)) heights.push_back((point - FRPosition()) % axis);
  const auto [low, high] = std::minmax_element(heights.begin(), heights.end());
  return (*low + *high) / 2;
}

/// Ribs on both sides of a ring part its wall: the other pieces lie beside this one, not farther along the axis.
Faces OtherPiecesOf(const MOD_FACE& round, const FacesBySurface& bySurface) {
  const FRUnitVector axis = ConeOf(round)->axis;
  const double middle = MiddleAlong(axis, round);
  return Those(bySurface.Beside(round), [&](const MOD_FACE& other) {
    return other != round && std::abs(MiddleAlong(axis, other) - middle) < FR_KERN_RESABS &&
           IsHalfSunk(ColumnAround(other));
  });
}

/// Flat, and between these walls and what they stand on.
bool IsEndOf(const Faces& walls, const MOD_FACE& face) {
  return face.is_planar() && AllOf(OuterEdges(face), [&](const MOD_COEDGE& edge) {
           return IsHollowCorner(edge) || walls.Contains(edge.owner_face_partner());
         });
}

/// The end of a column may be rounded too, up to a ball.
Faces WithEnds(const Column& column) {
  Faces walls = column.walls;
  const auto isGround = [&](const MOD_FACE& face) {
    return AnyOf(column.feet, [&](const Foot& foot) { return foot.ground == face; });
  };
  for (int i = 0; i < walls.Count(); ++i)
    for (const MOD_COEDGE& coedge : OuterEdges(walls[i])) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      const bool goesOn = FREdgeUtil::IsSmooth(coedge.edge()) && !IsHollowCorner(coedge);
      if (goesOn && !beyond.is_planar() && !isGround(beyond)) walls.AddUnique(beyond);
    }
  Faces ends;
  for (const MOD_FACE wall : walls)
    for (const MOD_COEDGE& edge : OuterEdges(wall))
      if (!IsHollowCorner(edge) && IsEndOf(walls, edge.owner_face_partner())) ends.AddUnique(edge.owner_face_partner());
  return walls.AddUniqueList(ends);
}

/// As in a groove over an arch: it has walls all around.
bool IsFloor(const MOD_FACE& round) {
  return AllOf(OuterEdges(round), IsHollowCorner);
}

void Print(const Faces& walls, const MOD_FACE& round, const Part& part) {
  const Cone cone = *ConeOf(round);
  const bool isStraight = std::abs(cone.halfAngle) < FR_RESANG;
  part.Print("boss", part.FacesToTakeOff(walls), isStraight ? Word("diameters", 2 * cone.radius) : "");
}

}  // namespace

void PrintHalfSunkBosses(Part& part) {
  const FacesBySurface bySurface(part.body, Blends());
  Faces seen;
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (seen.Contains(face) || part.known.Contains(face) || SideOfAxis(face) != 1 || IsFloor(face)) continue;
    const Column column = ColumnAround(face);
    if (LiesBetweenBosses(column, part.known) || IsFloorOfGroove(column)) continue;
    if (IsHalfSunk(column) && IsPart(column)) {
      part.known.AddUniqueList(column.walls);  // nor is the ground beside it a step
    } else if (IsHalfSunk(column)) {
      Faces walls = WithEnds(column);
      walls.AddUniqueList(Without(OtherPiecesOf(face, bySurface), part.known));
      part.known.AddUniqueList(walls);
      Print(walls, face, part);
    } else if (IsFlushWithSide(face, column) || IsUpright(face, column)) {
      Faces round;  // stays unknown: what it leans on would fall into pieces without it
      round.Append(face);
      Print(round, face, part);
    }
    seen.AddUniqueList(column.walls);
  }
}
