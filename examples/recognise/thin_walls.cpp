#include <algorithm>
#include <cmath>
#include <iostream>
#include <map>
#include <string>
#include <vector>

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

/// Low walls with hardly more room beside them than they are thick are the teeth of something, or the bars of a
/// grating.
bool IsTooth(const MOD_FACE& side, double thickness) {
  const double width = 2 * thickness;
  if (side.area(1e-3) > width * LengthOf(side)) return false;
  const std::vector<MOD_COEDGE> border = OuterEdges(side);
  return std::any_of(border.begin(), border.end(), [&](const MOD_COEDGE& edge) {
    const MOD_FACE gap = edge.owner_face_partner();
    return IsHollowCorner(edge) && 2 * edge.edge().length() > LengthOf(side) && gap.area(1e-3) < width * LengthOf(gap);
  });
}

/// Short walls with one top are the arms of a cross, which is a boss.
bool IsArm(const MOD_FACE& top, double thickness) {
  constexpr double kShort = 16;  // squares: four arms, four times as long as thick
  return top.is_planar() && top.area(1e-3) < kShort * thickness * thickness;
}

/// A gusset has a foot on more than one face, and needn't be as thin as a wall that stands free: that may as well be a
/// lug or a block. What stands on less is a pin.
bool IsThin(const MOD_FACE& side, double foot, double thickness) {
  constexpr double kLonger = 1.1, kShortest = 3.6, kFree = 4, kLowest = 0.49;  // no round ratios, as parts have
  const double length = LengthOf(side), area = side.area(1e-3);
  const bool isFree = foot < kLonger * length;
  return foot > kShortest * thickness && area > kLowest * thickness * length &&
         (!isFree || area > std::pow(kFree * thickness, 2));
}

/// Else one of them is rather a ledge beside the other.
bool AreAlike(const MOD_FACE& side, const MOD_FACE& other) {
  return side.area(1e-3) < 2 * other.area(1e-3) && other.area(1e-3) < 2 * side.area(1e-3);
}

bool IsRib(const Wall& wall, double partVolume) {
  constexpr double kLargest = 0.1;
  return wall.thickness * wall.sides[0].area(1e-3) < kLargest * partVolume && AreAlike(wall.sides[0], wall.sides[1]) &&
         std::all_of(std::begin(wall.sides), std::end(wall.sides), [&](const MOD_FACE& side) {
           const Border border(side, wall.caps);
           const auto isTopOfCross = [&](const FRFACE& beyond) { return IsArm(beyond, wall.thickness); };
           return EndsWithWall(border) && !IsTooth(side, wall.thickness) &&
                  std::none_of(border.flush.begin(), border.flush.end(), isTopOfCross) &&
                  IsThin(side, border.foot, wall.thickness);
         });
}

}  // namespace

Faces PrintThinWalls(const FRBODY& body, const Numbering& number) {
  double partVolume = 0;
  MOD_BODY(body).volume(partVolume);
  std::vector<Wall> ribs;
  for (const Wall& wall : AllBetweenSides(body))
    if (IsRib(wall, partVolume)) ribs.push_back(wall);
  Faces known;
  for (const Wall& rib : ribs) {
    Faces faces;
    for (const MOD_FACE& side : rib.sides) faces.Append(side);
    faces.AddList(rib.caps);
    const std::string height = HeightOf(faces);
    RemoveBlock(body, faces, number);
    std::cout << "rib faces=" << number(faces) << " width=" << rib.thickness << height << std::endl;
    known.AddUniqueList(faces);
  }
  return known;
}
