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

/// The top of a wall may be all round, and go over into its sides.
bool IsConvex(const MOD_COEDGE& edge) {
  const mil_ed_convexity convexity = edge.edge_mid_convexity();
  return convexity == mil_ed_convexity::convex || convexity == mil_ed_convexity::smoothConvex;
}

/// Across the convex edges of a cap. Where the side has an opening there, the cap is the wall of a hole.
Faces SidesBeside(const MOD_FACE& cap) {
  Faces sides;
  for (const MOD_COEDGE& edge : OuterEdges(cap)) {
    const MOD_COEDGE beyond = edge.partner();
    if (IsConvex(edge) && beyond.loop().external() && beyond.owner_face().is_planar())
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
  Border(const MOD_FACE& side, const Faces& caps) : length(LengthOf(side)), area(side.area(1e-3)) {
    for (const MOD_COEDGE& edge : OuterEdges(side)) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (IsHollowCorner(edge)) feet.push_back(edge);
      if (!IsHollowCorner(edge) && !caps.Contains(beyond)) flush.AddUnique(beyond);
      (IsHollowCorner(edge) ? foot : caps.Contains(beyond) ? closed : open) += edge.edge().length();
    }
  }
  double Closed() const { return closed / (closed + open); }

  double length, area;
  double foot = 0, closed = 0, open = 0;  // lengths
  std::vector<MOD_COEDGE> feet;
  Faces flush;  // sides of the part, in which the wall ends
};

/// On more than one face, or around something.
bool StandsInCorner(const Border& side) {
  return side.foot > 1.1 * side.length;
}

/// One end may be flush with the part: a wall that is at both ends is what two slots left. One side may also go on
/// beside what the wall stands on.
bool EndWithWall(const Border& own, const Border& other) {
  constexpr double kMost = 0.6, kAll = 0.9, kSome = 0.4;
  if (own.flush.Count() > 1) return false;
  return (other.Closed() > kMost && other.flush.Count() < 2) || (own.Closed() > kAll && other.Closed() > kSome);
}

/// A narrow face beside the side, with something that looks back at it.
bool IsGap(const MOD_FACE& face, const MOD_FACE& side, double width) {
  if (face.area(1e-3) > width * LengthOf(face)) return false;
  const std::vector<MOD_COEDGE> border = OuterEdges(face);
  return std::any_of(border.begin(), border.end(), [&](const MOD_COEDGE& edge) {
    return IsHollowCorner(edge) && LookAtEachOther(side, edge.owner_face_partner());
  });
}

/// Low walls with hardly more room beside them than they are thick are the teeth of something, or the bars of a
/// grating.
bool IsTooth(const MOD_FACE& side, const Border& border, double thickness) {
  const double width = 2 * thickness;
  return border.area < width * border.length &&
         std::any_of(border.feet.begin(), border.feet.end(), [&](const MOD_COEDGE& foot) {
           return 2 * foot.edge().length() > border.length && IsGap(foot.owner_face_partner(), side, width);
         });
}

/// Short walls with one top are the arms of a cross, which is a boss.
bool AreOfArm(const Border& own, const Border& other, double thickness) {
  constexpr double kShort = 16;  // squares: four arms, four times as long as thick
  return std::any_of(own.flush.begin(), own.flush.end(), [&](const MOD_FACE& top) {
    return other.flush.Contains(top) && top.is_planar() && top.area(1e-3) < kShort * thickness * thickness;
  });
}

/// A gusset has a foot on more than one face, and needn't be as thin as a wall that stands free: that may as well be a
/// lug or a block. What stands on less, or is much higher, is a pin or a tab.
bool IsThin(const Border& side, double thickness) {
  constexpr double kShortest = 3.6, kFree = 4, kLowest = 0.49, kHighest = 2;  // no round ratios, as parts have
  const bool isWall = side.area > std::pow(kFree * thickness, 2) && side.area < kHighest * side.foot * side.foot;
  return side.foot > kShortest * thickness && side.area > kLowest * thickness * side.length &&
         (StandsInCorner(side) || isWall);
}

/// Else one of them is rather a ledge beside the other.
bool AreAlike(const Border& side, const Border& other) {
  return side.area < 2 * other.area && other.area < 2 * side.area;
}

/// In the corner between two faces, and flush with a side of these.
bool IsFlushGusset(const Border& own, double thickness) {
  constexpr double kThin = 2.5, kWhole = 0.99, kTriangle = 0.14;
  std::vector<FRUnitVector> grounds;
  for (const MOD_COEDGE& foot : own.feet) {
    const FRUnitVector up = foot.owner_face_partner().normal(foot.mid_pos());
    if (std::none_of(grounds.begin(), grounds.end(), [&](const FRUnitVector& ground) { return ground % up > kWhole; }))
      grounds.push_back(up);
  }
  return own.Closed() > kWhole && StandsInCorner(own) && grounds.size() == 2 &&
         (own.area > std::pow(kThin * thickness, 2) || own.area < kTriangle * own.foot * own.foot);
}

/// The faces that are the wall's own; none when nobody would call it a rib.
Faces RibIn(const Wall& wall, double partVolume) {
  constexpr double kLargest = 0.1;
  const Border borders[] = {{wall.sides[0], wall.caps}, {wall.sides[1], wall.caps}};
  const int own = borders[0].Closed() < borders[1].Closed();
  const Border &side = borders[own], &other = borders[1 - own];
  Faces rib;
  if (wall.thickness * side.area > kLargest * partVolume || !IsThin(side, wall.thickness)) return rib;
  const bool isBetweenSides = EndWithWall(side, other) && AreAlike(side, other) && IsThin(other, wall.thickness) &&
                              !IsTooth(wall.sides[0], borders[0], wall.thickness) &&
                              !IsTooth(wall.sides[1], borders[1], wall.thickness) &&
                              !AreOfArm(side, other, wall.thickness);
  if (!isBetweenSides && !IsFlushGusset(side, wall.thickness)) return rib;
  rib.Append(wall.sides[own]);
  if (isBetweenSides) rib.Append(wall.sides[1 - own]);
  return rib.AddUniqueList(wall.caps);
}

}  // namespace

Faces PrintThinWalls(const FRBODY& body, const Numbering& number, const Blends& blends) {
  double partVolume = 0;
  MOD_BODY(body).volume(partVolume);
  std::vector<Wall> walls = AllBetweenSides(body);
  std::vector<std::pair<const Wall*, Faces>> ribs;
  for (const Wall& wall : walls) {
    const Faces rib = RibIn(wall, partVolume);
    if (rib.Count() > 0) ribs.emplace_back(&wall, rib);
  }
  Faces known;
  for (const auto& [wall, rib] : ribs) {
    const std::string height = HeightOf(rib);
    RemoveBlock(body, rib, number, blends);
    std::cout << "rib faces=" << number(blends.WithCorners(rib, wall->caps)) << " width=" << wall->thickness << height
              << std::endl;
    known.AddUniqueList(rib);
  }
  return known;
}
