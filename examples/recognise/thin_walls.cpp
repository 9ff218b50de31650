#include <algorithm>
#include <iostream>
#include <map>
#include <vector>

#include "fr/suppression.h"
#include "print.h"
#include "rooms.h"
#include "shape_rules.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Two flat sides that look away from each other, and what closes the gap between their borders: a top, ends.
struct Wall {
  MOD_FACE sides[2];
  Faces caps;
  double thickness;
};

/// A flat face with all of a cap behind it, and how far the cap reaches.
struct Flank {
  MOD_FACE side;
  double depth;
};

/// Across the convex edges of a cap. Where the side has an opening there, the cap is the wall of a hole.
Faces SidesBeside(const MOD_FACE& cap) {
  Faces sides;
  for (const MOD_COEDGE& edge : OuterEdges(cap)) {
    const MOD_COEDGE beyond = edge.partner();
    if (edge.edge_mid_convexity() == mil_ed_convexity::convex && beyond.loop().external() &&
        beyond.owner_face().is_planar())
      sides.AddUnique(beyond.owner_face());
  }
  return sides;
}

std::vector<Flank> FlanksOf(const MOD_FACE& cap) {
  constexpr double kRoughness = 0.01;  // millimetres
  std::vector<FRPosition> border;
  for (const MOD_COEDGE& edge : OuterEdges(cap)) border.insert(border.end(), {edge.start_pos(), edge.mid_pos()});
  std::vector<Flank> flanks;
  for (const MOD_FACE side : SidesBeside(cap)) {
    const FRPosition root = side.get_point_on_face();
    double front = -1e99, depth = 0;
    for (const FRPosition& point : border) {
      const double ahead = (point - root) % side.planar_normal();
      front = std::max(front, ahead);
      depth = std::max(depth, -ahead);
    }
    if (front < kRoughness) flanks.push_back({side, depth});
  }
  return flanks;
}

/// Whatever lies between two flat faces, whether anybody would call it a wall or not.
std::vector<Wall> AllBetweenSides(const MOD_BODY& body) {
  constexpr double kAlmostOpposite = -0.95;
  std::vector<Wall> walls;
  std::map<std::pair<const MDLEntity*, const MDLEntity*>, std::size_t> bySides;
  MODENT_LIST all;
  body.all_faces(all);
  for (const MOD_FACE cap : all) {
    const std::vector<Flank> flanks = FlanksOf(cap);
    for (const Flank& a : flanks)
      for (const Flank& b : flanks) {
        if (&a >= &b || a.side.planar_normal() % b.side.planar_normal() > kAlmostOpposite) continue;
        const auto [known, isNew] =
            bySides.emplace(std::minmax(MOD_ENT(a.side).data(), MOD_ENT(b.side).data()), walls.size());
        if (isNew) walls.push_back({{a.side, b.side}, {}, 0});
        Wall& wall = walls[known->second];
        wall.caps.AddUnique(cap);
        wall.thickness = std::max(wall.thickness, std::min(a.depth, b.depth));
      }
  }
  return walls;
}

/// What a side of a wall borders on.
struct Border {
  Border(const MOD_FACE& side, const Faces& caps) {
    for (const MOD_COEDGE& edge : OuterEdges(side)) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (!IsHollowCorner(edge) && !caps.Contains(beyond)) flush.AddUnique(beyond);
      (IsHollowCorner(edge) ? foot : caps.Contains(beyond) ? closed : open) += edge.edge().length();
    }
  }
  double foot = 0, closed = 0, open = 0;  // lengths
  Faces flush;                            // sides of the part, in which the wall ends
};

/// The side ends with the wall, but for one end that may be flush with the part: a wall that is at both ends is what
/// two slots left.
bool EndsWithWall(const Border& border) {
  constexpr double kLeastClosed = 0.6;
  return border.closed > kLeastClosed * (border.closed + border.open) && border.flush.Count() < 2;
}

/// Longer than two thicknesses, also where it stands, and not much lower than one. What is much higher than long is a
/// pin or a tab.
bool IsThin(const MOD_FACE& side, double foot, double thickness) {
  constexpr double kShortest = 1.95, kShortestHigh = 3.95, kLowest = 0.49;  // no round ratios, as parts have
  const double length = LengthOf(side), area = side.area(1e-3);
  const bool isHigh = area > 2 * foot * foot;
  return foot > (isHigh ? kShortestHigh : kShortest) * thickness && length > kShortest * thickness &&
         area > kLowest * thickness * length;
}

bool IsRib(const Wall& wall, double partVolume) {
  constexpr double kLargest = 0.1;
  return wall.thickness * wall.sides[0].area(1e-3) < kLargest * partVolume &&
         std::all_of(std::begin(wall.sides), std::end(wall.sides), [&](const MOD_FACE& side) {
           const Border border(side, wall.caps);
           return EndsWithWall(border) && IsThin(side, border.foot, wall.thickness);
         });
}

}  // namespace

void PrintThinWalls(const FRBODY& body, const Numbering& number, Faces& known) {
  double partVolume = 0;
  MOD_BODY(body).volume(partVolume);
  std::vector<Faces> ribs;
  for (const Wall& wall : AllBetweenSides(body)) {
    if (!IsRib(wall, partVolume)) continue;
    Faces faces = wall.caps;
    for (const MOD_FACE& side : wall.sides) faces.Append(side);
    std::cout << "rib faces=" << number(faces) << " width=" << wall.thickness << HeightOf(faces) << std::endl;
    known.AddUniqueList(faces);
    ribs.push_back(faces);
  }
  for (const Faces& faces : ribs) {
    FRVolumeFeature rib(faces, {}, FRVolumeType::protrusion);
    FRSuppressor().DeleteFaces(body, &rib, FRDeleteFacesControls());
  }
}
