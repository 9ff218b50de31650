#include <algorithm>
#include <cmath>
#include <iostream>
#include <map>
#include <string>
#include <vector>

#include "../print.h"
#include "../rooms.h"

namespace {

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

/// The top of a wall may be all round, and go over into its sides, exactly or not.
bool IsConvex(const MOD_COEDGE& edge) {
  constexpr double kSmooth = 0.995;
  const FRPosition middle = edge.mid_pos();
  return !IsHollowCorner(edge) || edge.owner_face().normal(middle) % edge.owner_face_partner().normal(middle) > kSmooth;
}

/// Across the convex edges of a cap, the edges of flat faces. Where the side has an opening there, the cap is the wall
/// of a hole.
std::vector<MOD_COEDGE> SideEdgesBeside(const MOD_FACE& cap, const Blends& blends) {
  std::vector<MOD_COEDGE> edges;
  for (const MOD_COEDGE& edge : OuterEdges(cap)) {
    const MOD_COEDGE beyond = blends.Beyond(edge);
    if (IsConvex(edge) && beyond.loop().external() && beyond.owner_face().is_planar()) edges.push_back(beyond);
  }
  return edges;
}

/// Rounds at the foot of a wall that couldn't be removed end in its cap or beside it, and that widens there: that isn't
/// the wall's.
std::vector<FRPosition> BorderOf(const MOD_FACE& cap, const Blends& blends) {
  const auto endsRound = [&](const MOD_COEDGE& edge) {
    return blends.Contain(edge.owner_face_partner()) && !blends.Beyond(edge).owner_face().is_planar();
  };
  std::vector<FRPosition> points;
  for (const MOD_COEDGE& edge : OuterEdges(cap)) {
    if (endsRound(edge)) continue;
    points.push_back(edge.mid_pos());
    if (!endsRound(edge.previous())) points.push_back(edge.start_pos());
  }
  return points;
}

std::vector<Flank> FlanksOf(const MOD_FACE& cap, const Blends& blends) {
  constexpr double kRoughness = 0.01;  // millimetres
  const std::vector<MOD_COEDGE> sideEdges = SideEdgesBeside(cap, blends);
  const std::vector<FRPosition> border = BorderOf(cap, blends), rims = PointsOn(sideEdges);
  Faces sides;
  for (const MOD_COEDGE& edge : sideEdges) sides.AddUnique(edge.owner_face());
  std::vector<Flank> flanks;
  for (const MOD_FACE side : sides) {
    const FRPosition root = side.get_point_on_face();
    const auto behind = [&](const FRPosition& point) { return (root - point) % side.planar_normal(); };
    double depth = 0;
    for (const std::vector<FRPosition>* points : {&border, &rims})
      for (const FRPosition& point : *points) depth = std::max(depth, behind(point));
    const bool isAllBehind = AllOf(border, [&](const FRPosition& point) { return behind(point) > -kRoughness; });
    if (isAllBehind) flanks.push_back({side, depth});
  }
  return flanks;
}

/// Whatever lies between two flat faces, whether anybody would call it a wall or not.
std::vector<Wall> AllBetweenSides(const Part& part) {
  constexpr double kAlmostOpposite = -0.95;
  std::vector<Wall> walls;
  std::map<std::pair<const MDLEntity*, const MDLEntity*>, std::size_t> bySides;
  for (const MOD_FACE& cap : FacesOn(part.body)) {
    const std::vector<Flank> flanks = FlanksOf(cap, part.blends);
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
  Border(const MOD_FACE& side, const Wall& wall, const Blends& blends)
      : side(side), length(LengthOf(side)), area(side.area(1e-3)) {
    constexpr double kLowest = 0.2;  // thicknesses
    for (const MOD_COEDGE& edge : OuterEdges(side)) {
      const MOD_COEDGE beyond = blends.Beyond(edge);
      const bool isCap = wall.caps.Contains(beyond.owner_face()), isFoot = !isCap && IsHollowCorner(edge);
      if (isFoot && HasBehind(beyond.owner_face(), side)) continue;  // a gusset that stands on the side itself
      if (isFoot) feet.push_back(beyond);
      if (!isFoot && !isCap)
        (edge.edge().length() > kLowest * wall.thickness ? flush : tips).AddUnique(beyond.owner_face());
      (isCap ? closed : isFoot ? foot : open) += edge.edge().length();
    }
  }
  double Closed() const { return closed / (closed + open); }

  MOD_FACE side;
  double length, area;
  double foot = 0, closed = 0, open = 0;  // lengths
  std::vector<MOD_COEDGE> feet;           // on the ground
  Faces flush;                            // sides of the part, in which the wall ends
  Faces tips;                             // what is left of an end that runs out on the ground
};

/// On more than one face, or around something.
bool StandsInCorner(const Border& side) {
  return side.foot > 1.1 * side.length;
}

/// Where a wall is flush with the part. It goes on beyond other faces that cut into it, as those of a way through its
/// foot.
Faces FlushEnds(const Border& side) {
  constexpr double kRoughness = 0.01;  // millimetres
  const std::vector<FRPosition> border = PointsAround(side.side);
  Faces ends;
  for (const MOD_FACE face : side.flush) {
    const auto isBehind = [&, root = face.get_point_on_face()](const FRPosition& point) {
      return (point - root) % face.planar_normal() < kRoughness;
    };
    if (!face.is_planar() || AllOf(border, isBehind)) ends.Append(face);
  }
  return ends;
}

/// One end may be flush with the part: a wall that is at both ends is what two slots left.
bool EndWithWall(const Border& own, const Border& other) {
  constexpr double kMost = 0.6;
  return FlushEnds(own).Count() < 2 && FlushEnds(other).Count() < 2 && other.Closed() > kMost;
}

/// A narrow face beside the side, with something that looks back at it.
bool IsGap(const MOD_FACE& face, const MOD_FACE& side, double width) {
  if (face.area(1e-3) > width * LengthOf(face)) return false;
  return AnyOf(OuterEdges(face), [&](const MOD_COEDGE& edge) {
    return IsHollowCorner(edge) && LookAtEachOther(side, edge.owner_face_partner());
  });
}

/// Low walls with hardly more room beside them than they are thick are the teeth of something, or the bars of a
/// grating.
bool IsTooth(const Border& border, double thickness) {
  const double width = 2 * thickness;
  return border.area < width * border.length && AnyOf(border.feet, [&](const MOD_COEDGE& foot) {
           return 2 * foot.edge().length() > border.length && IsGap(foot.owner_face(), border.side, width);
         });
}

/// Short walls with one top are the arms of a cross, which is a boss.
bool AreOfArm(const Border& own, const Border& other, double thickness) {
  constexpr double kShort = 16;  // squares: four arms, four times as long as thick
  return AnyOf(own.flush, [&](const MOD_FACE& top) {
    const bool isBranched = OuterEdges(top).size() > 4;  // else it is an end
    return isBranched && other.flush.Contains(top) && top.is_planar() &&
           top.area(1e-3) < kShort * thickness * thickness;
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

/// A fin of something that was cut off a long bar: both ends are flush, all along their height.
bool IsFin(const Border& side, double thickness) {
  constexpr double kHigh = 2.5, kWhole = 0.9;
  const double height = side.area / side.foot;
  return side.flush.Count() == 2 && side.open > 2 * kWhole * height && height > kHigh * thickness;
}

/// Else one of them is rather a ledge beside the other.
bool AreAlike(const Border& side, const Border& other) {
  return side.area < 2 * other.area && other.area < 2 * side.area;
}

bool IsBetweenSides(const Border& own, const Border& other, double thickness) {
  return EndWithWall(own, other) && !IsTooth(own, thickness) && !IsTooth(other, thickness) &&
         !AreOfArm(own, other, thickness);
}

struct Rib {
  Faces faces, caps;
  double thickness;
  bool isFin;
};

/// Without faces when nobody would call it a rib.
Rib RibIn(const Wall& wall, double partVolume, const Blends& blends) {
  constexpr double kLargest = 0.1;
  const Border borders[] = {{wall.sides[0], wall, blends}, {wall.sides[1], wall, blends}};
  const int own = borders[0].Closed() + FR_RESABS < borders[1].Closed();
  const Border &side = borders[own], &other = borders[1 - own];
  Rib rib{{}, wall.caps, wall.thickness, false};
  if (wall.thickness * side.area > kLargest * partVolume) return rib;
  if (!IsThin(side, wall.thickness) || !IsThin(other, wall.thickness) || !AreAlike(side, other)) return rib;
  rib.isFin = IsFin(side, wall.thickness) && IsFin(other, wall.thickness);
  if (!rib.isFin && !IsBetweenSides(side, other, wall.thickness)) return rib;
  rib.faces.Append(wall.sides[own]).Append(wall.sides[1 - own]);
  rib.faces.AddUniqueList(wall.caps);
  constexpr double kSplinter = 1e-3;  // of a thickness; where a side nearly meets the back
  for (const Border* border : {&side, &other})
    for (const MOD_FACE tip : border->tips) {
      const double height = tip.area(1e-3) / side.length;
      const bool isShared = side.tips.Contains(tip) && other.tips.Contains(tip);
      if (height < (isShared ? 1 : kSplinter) * wall.thickness) rib.faces.AddUnique(tip);
    }
  return rib;
}

std::vector<Rib> RibsOn(const Part& part, bool areFins) {
  const double volume = VolumeOf(part.body);
  std::vector<Rib> ribs;
  for (const Wall& wall : AllBetweenSides(part)) {
    const Rib rib = RibIn(wall, volume, part.blends);
    if (rib.faces.Count() > 0 && rib.isFin == areFins) ribs.push_back(rib);
  }
  return ribs;
}

/// The last fin of a row has the side of the part behind it. It is about as thick as the next one, at which it looks.
std::vector<Rib> LastOnesBeside(const std::vector<Rib>& fins, const Part& part) {
  constexpr double kThickest = 3.05;  // no round ratio, as parts have
  std::vector<Rib> last;
  if (fins.empty()) return last;
  Faces known;
  for (const Rib& fin : fins) known.AddUniqueList(fin.faces);
  for (const Wall& wall : AllBetweenSides(part))
    for (const int i : {0, 1}) {
      const Border side(wall.sides[i], wall, part.blends), outside(wall.sides[1 - i], wall, part.blends);
      const auto isNext = [&](const Rib& fin) {
        return wall.thickness < kThickest * fin.thickness &&
               AnyOf(fin.faces, [&](const MOD_FACE& face) { return StandFaceToFace(side.side, face); });
      };
      const bool isFin = !known.Contains(side.side) && IsThin(side, wall.thickness) && IsFin(side, wall.thickness);
      if (!isFin || NoneOf(fins, isNext)) continue;
      Rib fin{wall.caps, wall.caps, wall.thickness, true};
      fin.faces.Append(side.side);
      if (AreAlike(side, outside)) fin.faces.Append(outside.side);
      last.push_back(fin);
    }
  return last;
}

void Print(const Rib& rib, const std::string& height, const Part& part) {
  std::cout << "rib faces=" << part.FacesToTakeOff(part.blends.WithCorners(rib.faces, rib.caps))
            << " width=" << rib.thickness << height << std::endl;
}

/// Those in the top of a rib that can't be removed are looked for later, as other slots are.
Faces WithoutNotchesThatStay(const Rib& rib) {
  return MOD_FACE(rib.faces[0]).is_live() ? Without(rib.faces, HollowsIn(rib.caps)) : rib.faces;
}

}  // namespace

void PrintThinWalls(Part& part) {
  for (const Rib& rib : RibsOn(part, false)) {
    const std::string height = HeightOf(rib.faces);
    RemoveBlock(part, rib.faces);
    Print(rib, height, part);
    part.known.AddUniqueList(WithoutNotchesThatStay(rib));
  }
}

void PrintFins(const Part& part) {
  const std::vector<Rib> fins = RibsOn(part, true);
  for (const std::vector<Rib>& ribs : {fins, LastOnesBeside(fins, part)})
    for (const Rib& fin : ribs) Print(fin, HeightOf(fin.faces), part);
}
