#include "rooms.h"

#include <algorithm>
#include <cmath>

#include "print.h"

namespace {

bool AreNear(const MOD_FACE& a, const MOD_FACE& b) {
  constexpr double kFarthest = 1.5;
  const FRPosition from = a.get_point_on_face();
  const double gap = (b.get_closest_point(from) - from) % a.normal(from);
  return gap < kFarthest * std::sqrt(std::min(a.area(1e-3), b.area(1e-3)));
}

/// A slope of so much behind it does no harm.
bool HasInFront(const MOD_FACE& wall, const MOD_FACE& face, double slope = 0) {
  constexpr double kRoughness = 0.01;  // millimetres
  const bool isFlat = wall.is_planar();
  const FRPosition root = wall.get_point_on_face();
  return AllOf(PointsAround(face), [&](const FRPosition& point) {
    const FRPosition foot = isFlat ? root : wall.get_closest_point(point);
    const FRVector way = point - foot;
    return way % wall.normal(foot) > -std::max(kRoughness, slope * way.len());
  });
}

/// As far as a floor that bulges does.
bool AllFaceInwards(const Faces& walls) {
  constexpr double kBulge = 0.15;
  return AllOf(walls, [&](const FRFACE& a) {
    return AllOf(walls, [&](const FRFACE& b) { return a == b || HasInFront(a, b, kBulge); });
  });
}

/// What rises from a floor, and has all of it in front: feet that stand on it don't.
Faces RoomAround(const MOD_FACE& floor, const Faces& hollow) {
  return GrownFrom(Faces().Append(floor), [&](const MOD_COEDGE& edge) {
    const MOD_FACE beyond = edge.owner_face_partner();
    return IsHollowCorner(edge) && hollow.Contains(beyond) && HasInFront(floor, beyond) && HasInFront(beyond, floor);
  });
}

/// Across hollow edges that are a good part of its border, or all there is where something cuts into the floor between
/// larger walls. Unlike the walls of a room they may go on below the floor,
/// as where a notch comes down beside the wall of a housing.
Faces LongWallsAround(const MOD_FACE& floor, const Faces& hollow) {
  constexpr double kLong = 0.2;
  const std::vector<MOD_COEDGE> coedges = OuterEdges(floor);
  const double border = LengthOf(coedges);
  Faces walls;
  for (const MOD_COEDGE& coedge : coedges) {
    const MOD_FACE wall = coedge.owner_face_partner();
    const bool isCutShort = BoundsFloor(coedge.partner()) && !BoundsFloor(coedge);
    if ((isCutShort || coedge.edge().length() > kLong * border) && IsHollowCorner(coedge) && hollow.Contains(wall) &&
        HasInFront(wall, floor))
      walls.AddUnique(wall);
  }
  return walls;
}

/// Else it's a bend in the outline of the part.
bool TurnFar(const MOD_FACE& a, const MOD_FACE& b) {
  constexpr double kWidestCorner = 0.4;  // cosine
  return a.normal(a.get_point_on_face()) % b.normal(b.get_point_on_face()) < kWidestCorner;
}

/// As a corner is that three faces bound: its hollow edges are nearly half as long as its rim.
bool IsDeepCorner(const Faces& room) {
  constexpr double kDeep = 0.4;
  double inside = 0, rim = 0;
  for (const MOD_FACE face : room) {
    for (const MOD_COEDGE& coedge : OuterEdges(face)) {
      const bool isInside = IsHollowCorner(coedge) && room.Contains(coedge.owner_face_partner());
      (isInside ? inside : rim) += coedge.edge().length();
    }
  }
  return inside / 2 > kDeep * rim && LookThreeWays(room) && AnyPair(room, TurnFar);
}

/// Null unless walls stand all around one of its faces. Its mouth may lie across an edge of the part, as that of a
/// nut's seat.
MOD_FACE WalledFloor(const Faces& hollow) {
  const auto floor = std::find_if(hollow.begin(), hollow.end(), [&](const MOD_FACE& face) {
    return face.is_planar() && AllOf(OuterEdges(face), [&](const MOD_COEDGE& coedge) {
             return IsHollowCorner(coedge) && hollow.Contains(coedge.owner_face_partner());
           });
  });
  return floor == hollow.end() ? MOD_FACE() : MOD_FACE(*floor);
}

/// That all walls of a window run along, outwards. Null if one leans or turns.
FRVector WayBetween(const Faces& walls, const FRVector& out) {
  FRVector way;
  for (const MOD_FACE wall : walls) {
    const FRVector across = LargestFace(walls).planar_normal() * wall.planar_normal();
    if (across.len() > way.len()) way = across;
  }
  if (way.len() < FR_RESABS) return {};
  const FRUnitVector along = normalise(way % out < 0 ? -way : way);
  const auto runsAlong = [&](const MOD_FACE& wall) {
    const std::optional<Cone> round = ConeOf(wall);
    if (!round) return wall.is_planar() && std::abs(wall.planar_normal() % along) < FR_RESANG;
    return std::abs(round->halfAngle) < FR_RESANG && AreParallel(round->axis, along);
  };
  if (!AllOf(walls, runsAlong)) return {};
  return along;
}

/// What stands on a face has its foot in a loop like that of a mouth.
bool IsMouth(const MOD_COEDGE& rim) {
  return !rim.partner().loop().external() && !IsHollowCorner(rim);
}

/// Between the edges along its run; 0 for a face that is no trough.
double MouthOfTrough(const MOD_FACE& face) {
  if (SideOfAxis(face) >= 0) return 0;
  const std::vector<MOD_COEDGE> border = OuterEdges(face);
  for (const MOD_COEDGE& a : border)
    for (const MOD_COEDGE& b : border)
      if (a.mid_tangent() % b.mid_tangent() < -0.99 && AreInOnePlane(a.owner_face_partner(), b.owner_face_partner()))
        return ((b.mid_pos() - a.mid_pos()) * a.mid_tangent()).len();
  return 0;
}

/// Of walls that lean a little, where they stand on the floor; 0 if they don't run side by side.
double BetweenFeet(const MOD_FACE& floor, const Faces& walls) {
  const std::vector<MOD_COEDGE> border = OuterEdges(floor);
  const auto isFoot = [&](const MOD_COEDGE& edge) {
    return BoundsFloor(edge.partner()) && IsHollowCorner(edge) && walls.Contains(edge.owner_face_partner());
  };
  const auto faceEachOther = [](const MOD_COEDGE& a, const MOD_COEDGE& b) {
    return a.mid_tangent() % b.mid_tangent() < -0.999 && a.partner().mid_norm() % b.partner().mid_norm() < -0.7;
  };
  double gap = 0;
  for (const MOD_COEDGE& a : border)
    for (const MOD_COEDGE& b : border)
      if (faceEachOther(a, b) && isFoot(a) && isFoot(b))
        gap = std::max(gap, ((b.mid_pos() - a.mid_pos()) * a.mid_tangent()).len());
  return gap;
}

/// Left where two surfaces were meant to meet.
bool IsSliver(const MOD_FACE& face) {
  constexpr double kThinnest = 0.01;  // millimetres
  return face.area(1e-3) < kThinnest * LengthOf(face);
}

/// Empty if there is none.
Faces LargestRoom(const Faces& hollow) {
  constexpr double kTwoSidesOfFour = 0.49;
  Faces largest;
  for (const MOD_FACE floor : hollow) {
    if (!floor.is_planar() || IsSliver(floor)) continue;
    const Faces room = RoomAround(floor, hollow);
    const bool isBetweenWalls = WalledShare(floor, room) > kTwoSidesOfFour && AnyPair(room, LookAtEachOther);
    if (room.Count() > 2 && AreaOf(room) > AreaOf(largest) && (isBetweenWalls || IsDeepCorner(room))) largest = room;
  }
  return largest;
}

/// Across the outer edges that run this way, more or less: not those at its ends.
Faces FlatFacesBeside(const MOD_FACE& wall, const FRUnitVector& way) {
  return FacesBeyond(OuterEdges(wall), [&](const MOD_COEDGE& coedge) {
    return IsSharpEdge(coedge) && coedge.owner_face_partner().is_planar() && std::abs(coedge.mid_tangent() % way) > 0.7;
  });
}

/// Else posts stand on its floor, or a small face looks at a side of the part.
bool WallsAreLarge(const Faces& hollow) {
  constexpr double kLeast = 0.2;  // of the hollow
  double walls = 0;
  for (const MOD_FACE a : hollow) {
    double across = 0;
    for (const MOD_FACE b : hollow)
      if (b.area(1e-3) > across && StandFaceToFace(a, b)) across = b.area(1e-3);
    walls += std::min(a.area(1e-3), across);
  }
  return walls > kLeast * AreaOf(hollow);
}

constexpr double kMostTurned = -0.3;  // cosine, of two faces that look at each other

/// From a place on one face to a place on another.
bool LooksAt(const MOD_FACE& face, const FRPosition& from, const MOD_FACE& other, const FRPosition& to) {
  constexpr double kMostAslant = 0.45;
  const FRUnitVector out = face.normal(from), back = other.normal(to);
  if (out % back > kMostTurned) return false;
  const FRVector way = to - from;
  const double gap = way % out;
  return gap > FR_RESABS && way % back < -FR_RESABS && gap > kMostAslant * way.len();
}

/// Where their floor runs smoothly into them, the sides of a channel turn towards each other only at its mouth.
bool LookAtEachOtherAtRim(const MOD_FACE& a, const MOD_FACE& b) {
  return a != b && AnyPair(PointsAround(a), PointsAround(b),
                           [&](const FRPosition& from, const FRPosition& to) { return LooksAt(a, from, b, to); });
}

/// What cuts into the floor leaves as little as it likes of its border with them.
Faces RoundSidesOf(const MOD_FACE& floor, const Faces& hollow) {
  const Faces sides = FacesBeyond(OuterEdges(floor), [&](const MOD_COEDGE& coedge) {
    const MOD_FACE side = coedge.owner_face_partner();
    return coedge.edge_mid_convexity() == mil_ed_convexity::smoothConcave && hollow.Contains(side) &&
           SideOfAxis(side) < 0;
  });
  return AnyPair(sides, LookAtEachOtherAtRim) ? sides : Faces();
}

}  // namespace

bool BoundsFloor(const MOD_COEDGE& foot) {
  if (!IsHollowCorner(foot)) return false;
  const FRPosition from = foot.mid_pos();
  double low = 0, high = 0;
  for (const MOD_COEDGE& coedge : OuterEdges(foot.owner_face_partner())) {
    const double along = (coedge.start_pos() - from) % foot.mid_tangent();
    low = std::min(low, along);
    high = std::max(high, along);
  }
  return foot.edge().length() > 0.51 * (high - low);
}

bool LookAtEachOther(const MOD_FACE& a, const MOD_FACE& b) {
  if (!(a.is_planar() && b.is_planar()) && !a.geometry_is_same(b)) return false;
  if (a.is_planar() && b.is_planar() && a.planar_normal() % b.planar_normal() > kMostTurned) return false;
  const FRPosition from = a.get_point_on_face();
  return LooksAt(a, from, b, b.get_closest_point(from));
}

bool LookThreeWays(const Faces& faces) {
  std::vector<FRUnitVector> ways;
  for (const MOD_FACE face : faces) {
    const FRUnitVector out = face.normal(face.get_point_on_face());
    if (NoneOf(ways, [&](const FRUnitVector& way) { return way % out > 0.999; })) ways.push_back(out);
  }
  return ways.size() > 2;
}

bool EndInOneSurface(const MOD_FACE& a, const MOD_FACE& b) {
  constexpr double kMostAslant = 0.6;
  if (!a.is_planar() || !b.is_planar() || a.planar_normal() % b.planar_normal() > kMostAslant) return false;
  const FRVector across = a.planar_normal() * b.planar_normal();
  if (across.len() < FR_RESABS) return false;
  const FRUnitVector way = normalise(across);
  return AnyPair(FlatFacesBeside(a, way), FlatFacesBeside(b, way), [&](const MOD_FACE& end, const MOD_FACE& other) {
    return end != b && other != a && std::abs(end.planar_normal() % way) < 0.5 && AreInOnePlane(end, other);
  });
}

bool StandFaceToFace(const MOD_FACE& a, const MOD_FACE& b) {
  return LookAtEachOther(a, b) && AreNear(a, b);
}

bool LookAcrossBore(const MOD_FACE& a, const MOD_FACE& b, const MOD_FACE& bore) {
  constexpr double kLevel = 0.1;
  const std::optional<Cone> cone = ConeOf(bore);
  const FRVector way = b.get_point_on_face() - a.get_point_on_face();
  return cone && std::abs(way % cone->axis) < kLevel * way.len() && LookAtEachOther(a, b);
}

bool IsTrough(const MOD_FACE& face) {
  return MouthOfTrough(face) > 0;
}

Faces HollowUpTo(const std::function<bool(const MOD_FACE&)>& isEnd, const MOD_FACE& seed) {
  return GrownFrom(Faces().Append(seed),
                   [&](const MOD_COEDGE& edge) { return IsHollowCorner(edge) && !isEnd(edge.owner_face_partner()); });
}

double WalledShare(const MOD_FACE& floor, const Faces& walls) {
  const std::vector<MOD_COEDGE> border = OuterEdges(floor);
  return LengthOf(border,
                  [&](const MOD_COEDGE& edge) {
                    return IsHollowCorner(edge) && walls.Contains(edge.owner_face_partner());
                  }) /
         LengthOf(border);
}

bool LiesBetweenWalls(const Faces& hollow) {
  if (hollow.Count() < 3) return false;
  return WallsAreLarge(hollow) ||
         ((AnyPair(hollow, LookAtEachOther) || AnyPair(hollow, EndInOneSurface)) && AllFaceInwards(hollow));
}

std::vector<Faces> RoomsIn(Faces hollow) {
  std::vector<Faces> rooms;
  for (Faces room = LargestRoom(hollow); room.Count() > 0; room = LargestRoom(hollow)) {
    for (const FRFACE& face : room) hollow.Remove(face);
    rooms.push_back(room);
  }
  return rooms;
}

std::vector<Faces> ChannelsIn(const Faces& hollow) {
  std::vector<Faces> channels;
  for (const MOD_FACE floor : hollow) {
    if (!floor.is_planar()) continue;
    Faces walls = LongWallsAround(floor, hollow);
    if (!AnyPair(walls, LookAtEachOther)) walls = RoundSidesOf(floor, hollow);
    if (walls.Count() == 0) continue;
    const auto goesOn = [&](const Faces& channel) { return Without(walls, channel).Count() == 0; };
    const auto known = std::find_if(channels.begin(), channels.end(), goesOn);
    (known == channels.end() ? channels.emplace_back(walls) : *known).Append(floor);
  }
  return channels;
}

bool OpensIntoBore(const Faces& hollow, const Faces& round) {
  double inBore = 0, elsewhere = 0;
  for (const MOD_FACE face : hollow) {
    for (const MOD_COEDGE& coedge : OuterEdges(face)) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (hollow.Contains(beyond)) continue;
      (round.Contains(beyond) && SideOfAxis(beyond) < 0 ? inBore : elsewhere) += coedge.edge().length();
    }
  }
  return inBore > 4 * elsewhere;
}

Faces FacesWithMouth(const Faces& hollow) {
  Faces around;
  for (const MOD_FACE wall : hollow) {
    for (const MOD_COEDGE& coedge : EdgesOf(wall)) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (!hollow.Contains(beyond) && IsMouth(coedge)) around.AddUnique(beyond);
    }
  }
  return around;
}

bool IsClosedAround(const Faces& hollow) {
  return FacesWithMouth(hollow).Count() > 0 || !WalledFloor(hollow).isNULL();
}

double DepthBehind(const MOD_FACE& side, const Faces& all) {
  const FRPosition root = side.get_point_on_face();
  const FRUnitVector out = side.planar_normal();
  double depth = 0;
  for (const MOD_FACE face : all)
    for (const FRPosition& point : PointsAround(face)) depth = std::max(depth, (root - point) % out);
  return depth;
}

double HeightOver(const MOD_FACE& floor, const Faces& walls) {
  double height = 0;
  for (const MOD_FACE wall : walls) {
    for (const MOD_COEDGE& coedge : OuterEdges(wall))
      height = std::max(height, (coedge.start_pos() - floor.get_point_on_face()) % floor.planar_normal());
  }
  return height;
}

std::string DepthOfWindow(const Faces& walls, const FRVector& out) {
  const auto cornersOf = [&](const MOD_FACE& wall) {  // beyond them it may go on as a side of the part
    std::vector<MOD_COEDGE> corners;
    for (const MOD_COEDGE& edge : OuterEdges(wall))
      if (walls.Contains(edge.owner_face_partner())) corners.push_back(edge);
    return corners;
  };
  const bool isClosed = AllOf(walls, [&](const MOD_FACE& wall) { return cornersOf(wall).size() > 1; });
  const FRVector way = isClosed ? WayBetween(walls, out) : FRVector();
  std::vector<FRPosition> points;
  for (const MOD_FACE wall : walls)
    for (const FRPosition& point : PointsOn(cornersOf(wall))) points.push_back(point);
  return DepthAlong(way, ExtentOf(points, way));
}

std::string DepthOf(const Faces& pocket) {
  const Faces around = FacesWithMouth(pocket);
  const MOD_FACE floor = WalledFloor(pocket);
  if (around.Count() > 0 && IsFlat(around[0]))
    return DepthAlong(MOD_FACE(around[0]).planar_normal(), DepthBehind(around[0], pocket));
  return floor.isNULL() ? "" : DepthAlong(floor.planar_normal(), HeightOver(floor, pocket));
}

bool IsOneRoom(const Faces& hollow) {
  const MOD_FACE largest = LargestFace(hollow);
  return AllOf(hollow, [&](const FRFACE& face) { return HasInFront(largest, face); });
}

bool IsRestOfHole(const Faces& hollow) {
  return IsClosedAround(hollow) &&
         AllOf(hollow, [&](const MOD_FACE& wall) { return SideOfAxis(wall) < 0 && wall.geometry_is_same(hollow[0]); });
}

std::string WidthOf(const AFREntList<FRFACE>& slot) {
  double largest = 0, gap = MouthOfTrough(LargestFace(slot));
  if (gap > 0) largest = AreaOf(slot);
  for (const MOD_FACE a : slot)
    for (const MOD_FACE b : slot) {
      if (!b.is_planar() || !LooksTo(-b.planar_normal(), a)) continue;
      const double across = (b.get_point_on_face() - a.get_point_on_face()) % a.planar_normal();
      const double area = std::min(a.area(1e-3), b.area(1e-3));
      if (across < FR_RESABS || area < largest + FR_RESABS) continue;
      largest = area;
      gap = across;
    }
  for (const MOD_FACE floor : slot)
    if (largest == 0) gap = std::max(gap, BetweenFeet(floor, slot));
  return gap > 0 ? Word("width", gap) : "";
}
