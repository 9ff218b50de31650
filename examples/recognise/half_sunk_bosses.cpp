#include <algorithm>
#include <cmath>
#include <iostream>

#include "fr/topology.h"
#include "print.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Where a wall stands on something, in a hollow corner.
struct Foot {
  MOD_FACE wall, ground;
  FRPosition at;
};
using Feet = std::vector<Foot>;

bool IsHollowCorner(const MOD_COEDGE& coedge) {
  const mil_ed_convexity convexity = coedge.edge_mid_convexity();
  return convexity == mil_ed_convexity::concave || convexity == mil_ed_convexity::smoothConcave;
}

std::vector<MOD_COEDGE> BorderOf(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.all_coedges(&coedges, nullptr);
  std::vector<MOD_COEDGE> border;
  for (const MOD_COEDGE coedge : coedges) border.push_back(coedge);
  return border;
}

/// The least cosine between the normals that the feet have on one of their faces.
double LeastCosine(const Feet& feet, MOD_FACE Foot::*face) {
  double least = 1;
  for (const Foot& a : feet)
    for (const Foot& b : feet) least = std::min(least, (a.*face).normal(a.at) % (b.*face).normal(b.at));
  return least;
}

/// Its walls turn away from each other while what it stands on doesn't: that would be the round end of an arm. On one
/// plane every bulge does; a lug on an edge stands on two faces in a right angle.
bool StandsOut(const Feet& feet) {
  constexpr double kBent = 0.9, kTurned = -0.25, kSquare = -0.1, kOnePlane = 0.99;
  const double walls = LeastCosine(feet, &Foot::wall), ground = LeastCosine(feet, &Foot::ground);
  return ground > kOnePlane ? walls < kBent : ground > kSquare && walls < kTurned;
}

/// A round wall, and those that go on from it without an edge.
struct Column {
  Faces walls;
  Feet feet;
  int cuts = 0;  // other sharp edges along it
};

FRUnitVector AxisOf(const MOD_FACE& round) {
  FRPosition root;
  FRUnitVector axis;
  double radius, halfAngle;
  round.GetSimplifiedConeParams(root, radius, halfAngle, axis);
  return axis;
}

bool RunsAlong(const MOD_COEDGE& coedge, const FRUnitVector& axis) {
  const FRVector way = coedge.end_pos() - coedge.start_pos();
  return way.len() > FR_KERN_RESABS && std::abs(way % axis) > 0.99 * way.len();
}

Column ColumnAround(const MOD_FACE& round) {
  const FRUnitVector axis = AxisOf(round);
  Column column;
  column.walls.Append(round);
  for (int i = 0; i < column.walls.Count(); ++i) {
    const MOD_FACE wall = column.walls[i];
    for (const MOD_COEDGE& coedge : BorderOf(wall)) {
      if (!RunsAlong(coedge, axis)) continue;
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (IsHollowCorner(coedge))
        column.feet.push_back({wall, beyond, coedge.mid_pos()});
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
  const FRUnitVector out = round.normal(foot.at), up = foot.ground.normal(foot.at);
  const std::vector<MOD_COEDGE> border = BorderOf(round);
  return std::any_of(border.begin(), border.end(), [&](const MOD_COEDGE& coedge) {
    const FRUnitVector side = round.normal(coedge.mid_pos());
    return FREdgeUtil::IsSmooth(coedge.edge()) && side % out < -0.99 && std::abs(side % up) < 0.01;
  });
}

bool StandsInOpening(const Foot& foot) {
  MODENT_LIST all, acrossInner;
  foot.ground.get_adjacent_faces(all, nullptr, &acrossInner);
  return acrossInner.find(foot.wall.entity()) != 0;
}

/// Something may cut into a plain round wall, but a chain of walls with other edges is the outline of the part.
bool IsHalfSunk(const Column& column) {
  return StandsOut(column.feet) && (column.cuts == 0 || column.walls.Count() == 1) &&
         std::none_of(column.feet.begin(), column.feet.end(), StandsInOpening) && !IsBentSheet(column.walls);
}

void Print(const Faces& walls, const Numbering& number, Faces& known) {
  known.AddUniqueList(walls);
  std::cout << "boss faces=" << number(walls) << std::endl;
}

}  // namespace

int SideOfAxis(const MOD_FACE& wall) {
  FRPosition root;
  FRUnitVector axis;
  double radius, halfAngle;
  if (wall.is_planar() || !wall.GetSimplifiedConeParams(root, radius, halfAngle, axis)) return 0;
  const FRPosition point = wall.get_point_on_face();
  return (point - root - ((point - root) % axis) * axis) % wall.normal(point) > 0 ? 1 : -1;
}

void PrintHalfSunkBosses(const FRBODY& body, const Numbering& number, Faces& known) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  Faces seen;
  for (const MOD_FACE face : all) {
    if (seen.Contains(face) || SideOfAxis(face) != 1) continue;
    const Column column = ColumnAround(face);
    if (IsFlushWithSide(face, column)) {
      Faces round;
      round.Append(face);
      Print(round, number, known);
    }
    if (IsHalfSunk(column)) Print(column.walls, number, known);
    seen.AddUniqueList(column.walls);
  }
}
