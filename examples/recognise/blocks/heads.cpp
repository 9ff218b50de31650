#include <algorithm>
#include <vector>

#include "../print.h"

// A square flange, or a hexagon for a spanner, on a round neck: wider than this all around, so that no edge of it
// stands on anything.

namespace {

/// How many edges a round neck has in the middle of a flat face: all of an opening's. 0 where something else is.
int EdgesOfNeck(const MOD_LOOP& opening) {
  int edges = 0;
  MOD_COEDGE edge = opening.start();
  do {
    const MOD_FACE wall = edge.owner_face_partner();  // or a round at its foot
    if (!IsHollowCorner(edge) || wall.is_planar() || SideOfAxis(wall) < 0) return 0;
    ++edges;
    edge = edge.next();
  } while (edge != opening.start());
  return edges;
}

/// The walls of bores lead through it, and are none of its sides.
Faces HeadAbove(const MOD_FACE& underside) {
  Faces head;
  head.Append(underside);
  for (int i = 0; i < head.Count(); ++i)
    for (const MOD_COEDGE& edge : EdgesOf(head[i])) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (!IsHollowCorner(edge) && SideOfAxis(beyond) >= 0) head.AddUnique(beyond);
    }
  return head;
}

/// Nothing but a neck stands on it, or one on either side.
bool StandsOnNecks(const Faces& head) {
  int necks = 0, edgesOfNecks = 0, corners = 0;
  for (const MOD_FACE face : head) {
    for (const MOD_COEDGE& edge : EdgesOf(face)) corners += IsHollowCorner(edge);
    for (MOD_LOOP loop = face.loop(); !loop.isNULL(); loop = loop.next()) {
      const int edges = loop.external() ? 0 : EdgesOfNeck(loop);
      necks += edges > 0;
      edgesOfNecks += edges;
    }
  }
  return (necks == 1 || necks == 2) && corners == edgesOfNecks;
}

/// The plate on which a part stands is as wide as the part is high.
bool IsSmall(const Faces& head, const MOD_BODY& part) {
  constexpr double kLargest = 0.35;
  const MOD_FACE underside = head[0];
  MODENT_LIST edges;
  part.all_edges(edges);
  std::vector<FRPosition> points;
  for (const MOD_EDGE edge : edges) points.insert(points.end(), {edge.start_pos(), edge.mid_pos()});
  const double length = ExtentOf(points, underside.planar_normal()), area = underside.area(1e-3);
  const double height = ExtentOf(PointsAround(head), underside.planar_normal());
  return length * length > area && height * area < kLargest * VolumeOf(part);
}

Faces SidesOf(const Faces& head) {
  constexpr double kUpright = 0.1;
  const FRUnitVector up = MOD_FACE(head[0]).planar_normal();
  return Those(head,
               [&](const MOD_FACE& face) { return std::abs(face.normal(face.get_point_on_face()) % up) < kUpright; });
}

}  // namespace

void PrintHeads(Part& part) {
  Faces seen;
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (!face.is_planar() || face.num_loops() < 2 || seen.Contains(face) || part.known.Contains(face)) continue;
    const Faces head = HeadAbove(face);
    seen.AddUniqueList(head);
    const Faces sides = SidesOf(head);
    const bool isRound = NoneOf(sides, IsFlat);
    if (isRound || !StandsOnNecks(head) || !IsSmall(head, part.body)) continue;
    part.known.AddUniqueList(head);
    part.Print("boss", part.FacesToTakeOff(part.blends.WithCorners(head, sides)));
  }
}
