#include <algorithm>
#include <cmath>
#include <iostream>

#include "print.h"

namespace {

using Faces = AFREntList<FRFACE>;

struct Foot {
  MOD_FACE wall, ground;
  FRPosition at;
};

/// A column that is half sunk in what it stands by: a round wall, and those that go on from it without an edge.
struct Column {
  Faces walls;
  std::vector<Foot> feet;
  int cuts = 0;  // other sharp edges along it
};

bool RunsAlong(const MOD_COEDGE& coedge, const FRUnitVector& axis) {
  const FRVector way = coedge.end_pos() - coedge.start_pos();
  return way.len() > FR_KERN_RESABS && std::abs(way % axis) > 0.99 * way.len();
}

FRUnitVector AxisOf(const MOD_FACE& round) {
  FRPosition root;
  FRUnitVector axis;
  double radius, halfAngle;
  round.GetSimplifiedConeParams(root, radius, halfAngle, axis);
  return axis;
}

Column ColumnAround(const MOD_FACE& round) {
  const FRUnitVector axis = AxisOf(round);
  Column column;
  column.walls.Append(round);
  for (int i = 0; i < column.walls.Count(); ++i) {
    const MOD_FACE wall = column.walls[i];
    MODENT_LIST coedges;
    wall.all_coedges(&coedges, nullptr);
    for (const MOD_COEDGE coedge : coedges) {
      if (!RunsAlong(coedge, axis)) continue;
      const mil_ed_convexity convexity = coedge.edge_mid_convexity();
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (convexity == mil_ed_convexity::concave || convexity == mil_ed_convexity::smoothConcave)
        column.feet.push_back({wall, beyond, coedge.mid_pos()});
      else if (convexity == mil_ed_convexity::convex)
        ++column.cuts;
      else
        column.walls.AddUnique(beyond);
    }
  }
  return column;
}

/// The least cosine between the normals that the feet have on one of their faces.
double LeastCosine(const std::vector<Foot>& feet, MOD_FACE Foot::*face) {
  double least = 1;
  for (const Foot& a : feet)
    for (const Foot& b : feet) least = std::min(least, (a.*face).normal(a.at) % (b.*face).normal(b.at));
  return least;
}

/// Its sides turn away from each other while what it stands on doesn't: that would be the round end of an arm.
/// Something may cut into a plain round wall, but a chain of walls with other edges is the outline of the part.
bool StandsOut(const Column& column) {
  constexpr double kTurned = -0.25, kSquare = -0.1;  // a lug on an edge stands on two faces in a right angle
  return LeastCosine(column.feet, &Foot::wall) < kTurned && LeastCosine(column.feet, &Foot::ground) > kSquare &&
         (column.cuts == 0 || column.walls.Count() == 1);
}

/// A boss that stands free on a face is found as a form feature.
bool IsIsland(const Column& column) {
  return std::any_of(column.feet.begin(), column.feet.end(), [](const Foot& foot) {
    MODENT_LIST all, acrossInner;
    foot.ground.get_adjacent_faces(all, nullptr, &acrossInner);
    return acrossInner.find(foot.wall.entity()) != 0;
  });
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
    seen.AddUniqueList(column.walls);
    if (!StandsOut(column) || IsIsland(column) || IsBentSheet(column.walls)) continue;
    known.AddUniqueList(column.walls);
    std::cout << "boss faces=" << number(column.walls) << std::endl;
  }
}
