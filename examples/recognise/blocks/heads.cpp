#include <algorithm>
#include <vector>

#include "../print.h"

// A square flange, or a hexagon for a spanner, on a round neck, and the fork at the end of an arm: wider than this all
// around, so that no edge of it stands on anything.

namespace {

using Edges = std::vector<MOD_COEDGE>;

/// All edges of an opening, in which something stands. Empty where that is a bore, or more than one thing.
Edges NeckIn(const MOD_LOOP& opening) {
  Edges neck;
  MOD_COEDGE edge = opening.start();
  do {
    if (!IsHollowCorner(edge) || SideOfAxis(edge.owner_face_partner()) < 0) return {};
    neck.push_back(edge);
    edge = edge.next();
  } while (edge != opening.start());
  return neck;
}

std::vector<Edges> NecksOn(const MOD_FACE& face) {
  std::vector<Edges> necks;
  for (MOD_LOOP loop = face.loop(); !loop.isNULL(); loop = loop.next())
    if (const Edges neck = loop.external() ? Edges() : NeckIn(loop); !neck.empty()) necks.push_back(neck);
  return necks;
}

/// Also where there is a round at its foot.
bool IsRound(const Edges& neck) {
  return NoneOf(neck, [](const MOD_COEDGE& edge) { return edge.owner_face_partner().is_planar(); });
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

/// Nothing but a round neck stands on it, or one on either side.
bool StandsOnNecks(const Faces& head) {
  size_t necks = 0, edgesOfNecks = 0, corners = 0;
  for (const MOD_FACE face : head) {
    for (const MOD_COEDGE& edge : EdgesOf(face)) corners += IsHollowCorner(edge);
    for (const Edges& neck : NecksOn(face)) {
      if (!IsRound(neck)) return false;
      ++necks;
      edgesOfNecks += neck.size();
    }
  }
  return (necks == 1 || necks == 2) && corners == edgesOfNecks;
}

/// A post on a plate, or a stem below a head, doesn't.
bool LeadsToHub(const Edges& neck) {
  return AnyOf(neck, [](const MOD_COEDGE& edge) {
    return AnyOf(OuterEdges(edge.owner_face_partner()), [](const MOD_COEDGE& foot) {
      return IsHollowCorner(foot) && SideOfAxis(foot.owner_face_partner()) > 0;
    });
  });
}

/// Nothing but a flat arm stands on it. A fork has a slot of its own.
bool EndsArm(const Faces& head) {
  const std::vector<Edges> necks = NecksOn(head[0]);
  size_t corners = 0;
  for (const MOD_COEDGE& edge : EdgesOf(head))
    corners += IsHollowCorner(edge) && !head.Contains(edge.owner_face_partner());
  return necks.size() == 1 && !IsRound(necks[0]) && corners == necks[0].size() && LeadsToHub(necks[0]);
}

/// The plate on which a part stands is as wide as the part is high.
bool IsSmall(const Faces& head, const MOD_BODY& part) {
  constexpr double kLargest = 0.4;
  const MOD_FACE underside = head[0];
  MODENT_LIST edges;
  part.all_edges(edges);
  std::vector<FRPosition> points;
  for (const MOD_EDGE edge : edges) points.insert(points.end(), {edge.start_pos(), edge.mid_pos()});
  const double length = ExtentOf(points, underside.planar_normal()), area = underside.area(1e-3);
  const double height = ExtentOf(PointsAround(head), underside.planar_normal());
  return length * length > area && height * area < kLargest * VolumeOf(part);
}

/// A thin plate that reaches out far around a narrow stem is what the part stands on. A flange isn't.
bool IsFootPlate(const Faces& head) {
  constexpr double kThin = 0.25, kNarrow = 0.7;
  const MOD_FACE underside = head[0];
  const double height = ExtentOf(PointsAround(head), underside.planar_normal());
  return height * height < kThin * kThin * underside.area(1e-3) &&
         LengthOf(NecksOn(underside)[0]) < kNarrow * LengthOf(OuterEdges(underside));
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
    if (!face.is_planar() || seen.Contains(face) || part.known.Contains(face) || NecksOn(face).empty()) continue;
    const Faces head = HeadAbove(face);
    seen.AddUniqueList(head);
    const bool isRound = NoneOf(SidesOf(head), IsFlat);
    if (isRound || !(StandsOnNecks(head) || (EndsArm(head) && !IsFootPlate(head))) || !IsSmall(head, part.body))
      continue;
    const Faces own = Without(head, HollowsIn(head));  // the slot of a fork is looked for later
    part.known.AddUniqueList(own);
    part.Print("boss", part.FacesToTakeOff(part.blends.WithCorners(own, SidesOf(own))));
  }
}
