#include "steps.h"

#include <algorithm>
#include <cmath>

#include "../rooms.h"
#include "../shape_rules.h"

namespace {

bool IsSharp(const MOD_COEDGE& coedge) {
  const mil_ed_convexity convexity = coedge.edge_mid_convexity();
  return convexity == mil_ed_convexity::concave || convexity == mil_ed_convexity::convex;
}

Faces FacesStandingOn(const MOD_FACE& floor) {
  return FacesBeyond(OuterEdges(floor), IsHollowCorner);
}

/// All other faces stand on it. In a plain ledge the wall passes for one as well.
bool IsFloorOf(const MOD_FACE& face, const Faces& step) {
  return face.is_planar() && Without(step, FacesStandingOn(face)).Count() < 2;
}

/// What a wall ends in above its floor.
Faces TopsOf(const MOD_FACE& wall, const MOD_FACE& floor) {
  constexpr double kSteepest = 0.5;  // cosine
  return FacesBeyond(OuterEdges(wall), [&](const MOD_COEDGE& coedge) {
    return IsSharpEdge(coedge) &&
           coedge.owner_face_partner().normal(coedge.mid_pos()) % floor.planar_normal() > kSteepest;
  });
}

/// From a point at the foot of a wall straight over the floor to where that ends free.
double WidthAt(const FRPosition& point, const MOD_COEDGE& foot) {
  const MOD_FACE floor = foot.owner_face();
  double width = LengthOf(floor);
  for (const MOD_COEDGE& rim : OuterEdges(floor)) {
    FRPosition nearest;
    if (IsHollowCorner(rim) || !rim.edge().getClosestPointOn(point, nearest)) continue;
    const FRVector way = nearest - point;
    if (std::abs(way % foot.mid_tangent()) < 0.7 * way.len()) width = std::min(width, way.len());
  }
  return width;
}

double MeanWidth(const MOD_FACE& floor) {
  return floor.area(1e-3) / LengthOf(OuterEdges(floor), IsHollowCorner);
}

/// From the middle of a wall round the corner to that of the next, the floor nearly ends somewhere, as where a bore
/// runs close to them.
bool HasNeck(const MOD_FACE& floor, const MOD_FACE& wall, const MOD_FACE& next) {
  constexpr double kNarrow = 0.3;
  constexpr int kPlaces = 8;
  const double narrow = kNarrow * MeanWidth(floor);
  const MOD_COEDGE feet[] = {floor.find_common_coedge(wall), floor.find_common_coedge(next)};
  const bool comesFirst =
      feet[0].end_pos().distance(feet[1].start_pos()) < feet[0].start_pos().distance(feet[1].end_pos());
  const FRPosition corner = comesFirst ? feet[0].end_pos() : feet[0].start_pos();
  for (const MOD_COEDGE& foot : feet)
    for (int i = 0; i <= kPlaces; ++i)
      if (WidthAt(corner + (foot.mid_pos() - corner) * (double(i) / kPlaces), foot) < narrow) return true;
  return false;
}

/// Not the side of a leg.
bool IsOfBody(const MOD_FACE& wall) {
  const double thickness = ThicknessBehind(wall);
  return thickness == 0 || !IsThinWall(wall, thickness, 4);
}

/// Around the corners of a ledge's wall, where it goes on: they have a top in common. A hollow one is the seat of
/// something else.
Faces NextWalls(const MOD_FACE& wall, const MOD_FACE& floor) {
  const Faces tops = TopsOf(wall, floor);
  return Those(FacesStandingOn(floor), [&](const MOD_FACE& next) {
    return !next.find_common_coedge(wall).isNULL() && SideOfAxis(next) >= 0 && IsOfBody(next) &&
           Without(tops, TopsOf(next, floor)).Count() < tops.Count();
  });
}

Faces WallsOn(const MOD_FACE& floor, const Faces& step) {
  const Faces standing = FacesStandingOn(floor);
  return Without(standing, Without(standing, step));
}

Faces WallsAlong(const MOD_FACE& floor, const Faces& step) {
  Faces walls = WallsOn(floor, step);
  for (int i = 0; i < walls.Count(); ++i)
    for (const FRFACE& next : NextWalls(walls[i], floor))
      if (!HasNeck(floor, walls[i], next)) walls.AddUnique(next);
  return walls;
}

bool StandsSquareOn(const MOD_FACE& floor, const MOD_FACE& wall) {
  return AllOf(OuterEdges(wall), [&](const MOD_COEDGE& coedge) {
    return std::abs(wall.normal(coedge.mid_pos()) % floor.planar_normal()) < 0.1;
  });
}

/// Else they bound several things on one floor.
bool HangTogether(const Faces& walls) {
  Faces together;
  if (walls.Count() > 0) together.Append(walls[0]);
  for (int i = 0; i < together.Count(); ++i)
    for (const MOD_FACE next : walls)
      if (!next.find_common_coedge(together[i]).isNULL()) together.AddUnique(next);
  return together.Count() == walls.Count();
}

/// From one end to the other: holes and seats may part it. 0 where the part ends between its pieces: pins stand there
/// in a row.
double LengthOfFoot(const MOD_FACE& wall, const MOD_FACE& floor) {
  std::vector<FRPosition> ends;
  double standing = 0, free = 0;
  for (const MOD_COEDGE& coedge : OuterEdges(wall)) {
    const bool isFoot = IsHollowCorner(coedge) && LooksTo(floor.planar_normal(), coedge.owner_face_partner());
    const double height = (coedge.mid_pos() - floor.get_point_on_face()) % floor.planar_normal();
    if (isFoot) ends.insert(ends.end(), {coedge.start_pos(), coedge.end_pos()});
    if (std::abs(height) < FR_RESABS) (isFoot ? standing : free) += coedge.edge().length();
  }
  double length = 0;
  for (const FRPosition& a : ends)
    for (const FRPosition& b : ends) length = std::max(length, a.distance(b));
  return standing > free ? length : 0;
}

bool IsRebateOver(const MOD_FACE& floor, const Faces& hollow, double partVolume) {
  constexpr double kThinnest = 0.045, kMost = 0.25;  // millimetres; of the part
  Faces walls;
  double floors = 0, length = 0;
  for (const MOD_FACE face : hollow)
    LooksTo(floor.planar_normal(), face) ? void(floors += face.area(1e-3)) : void(walls.Append(face));
  for (const MOD_FACE wall : walls) {
    const double foot = LengthOfFoot(wall, floor), area = wall.area(1e-3);
    if (!StandsSquareOn(floor, wall) || foot * foot < area || area < kThinnest * foot) return false;
    length += foot;
  }
  const double height = AreaOf(walls) / length, width = floors / length;
  return HangTogether(walls) && length > std::max(width, height) && width > kThinnest &&
         length * width * height < kMost * partVolume;
}

/// The smooth wall that goes on from one face along its floor.
Faces SmoothWallOn(const MOD_FACE& floor, const MOD_FACE& seed) {
  const Faces standing = FacesStandingOn(floor);
  return GrownFrom(Faces().Append(seed), [&](const MOD_COEDGE& edge) {
    return !IsSharp(edge) && standing.Contains(edge.owner_face_partner());
  });
}

/// Around it, from one end to the other, as a cutter leaves a wall. What two bodies leave between them where they meet
/// is flat, or bulges.
bool BendsAround(const Faces& wall, const MOD_FACE& floor) {
  constexpr double kLeastTurn = 0.5;  // cosine
  std::vector<std::pair<FRPosition, FRUnitVector>> foot;
  for (const MOD_COEDGE& coedge : OuterEdges(floor)) {
    const MOD_FACE face = coedge.owner_face_partner();
    if (!wall.Contains(face)) continue;
    for (const FRPosition& point : {coedge.start_pos(), coedge.mid_pos(), coedge.end_pos()}) {
      const FRUnitVector out = face.normal(point), up = floor.planar_normal();
      foot.push_back({point, (out - up * (out % up)).normalize()});
    }
  }
  return AnyPair(foot, [&](const auto& a, const auto& b) {
    return a.second % b.second < kLeastTurn && (b.first - a.first) % a.second > FR_RESABS &&
           (a.first - b.first) % b.second > FR_RESABS;
  });
}

/// Else it leads on into another hollow.
bool HasTop(const Faces& wall, const MOD_FACE& floor, const Faces& hollows) {
  return AnyOf(wall, [&](const MOD_FACE& face) { return Without(TopsOf(face, floor), hollows).Count() > 0; });
}

}  // namespace

std::vector<Faces> RoundedLedgesIn(const Faces& hollow, const Faces& others) {
  std::vector<Faces> ledges;
  for (const MOD_FACE floor : hollow) {
    if (!floor.is_planar()) continue;
    Faces ledge;
    for (const FRFACE& seed : FacesStandingOn(floor)) {
      if (MOD_FACE(seed).is_planar() || !hollow.Contains(seed) || ledge.Contains(seed)) continue;
      const Faces wall = SmoothWallOn(floor, seed);
      if (BendsAround(wall, floor) && HasTop(wall, floor, others)) ledge.AddUniqueList(wall);
    }
    if (ledge.Count() == 0) continue;
    ledge.Append(floor);
    ledges.push_back(ledge);
  }
  return ledges;
}

bool IsRebate(const Faces& hollow, double partVolume) {
  Faces plain;  // the rounds between them have been removed
  for (const MOD_FACE face : hollow)
    if (face.is_live()) plain.Append(face);
  return plain.Count() > 1 && NoneOf(plain, GoesOnAroundTop) && AnyOf(plain, [&](const MOD_FACE& floor) {
           return floor.is_planar() && IsRebateOver(floor, plain, partVolume);
         });
}

Faces LedgeAlong(const Faces& block, double partVolume) {
  constexpr double kMost = 0.5;  // of the top
  Faces ledge, floor;
  for (const MOD_FACE wall : block)
    for (const MOD_COEDGE& foot : OuterEdges(wall)) {
      if (!IsHollowCorner(foot) || block.Contains(foot.owner_face_partner())) continue;
      ledge.AddUnique(wall);
      floor.AddUnique(foot.owner_face_partner());
    }
  ledge.AddUniqueList(floor);
  const bool isNarrow = floor.Count() > 0 && AreaOf(floor) < kMost * LargestFace(block).area(1e-3);
  return isNarrow && IsRebate(ledge, partVolume) ? ledge : Faces();
}

Faces WithFlushPieces(const Faces& step) {
  return GrownFrom(step,
                   [](const MOD_COEDGE& edge) { return AreInOnePlane(edge.owner_face_partner(), edge.owner_face()); });
}

Faces StepRoundCorners(const Shape& shape, const Neighbourhood& all, const Blends& blends) {
  Faces step = all.WithCorners(shape), plain, walls;  // rounds stand on nothing any more
  for (const FRFACE& face : step)
    if (!blends.Contain(face)) plain.Append(face);
  for (const FRFACE& floor : plain) {
    if (!IsFloorOf(floor, plain)) continue;
    for (const FRFACE& wall : WallsAlong(floor, plain))
      if (!all.IsInHollow(wall)) walls.AddUnique(wall);
  }
  if (walls.Count() > 0) blends.AddThoseBetween(step.AddUniqueList(walls), false);
  return WithFlushPieces(step);
}

MOD_FACE FloorBeyondNeck(const Faces& step, const Faces& other) {
  for (const MOD_FACE floor : step) {
    if (!floor.is_planar()) continue;
    for (const FRFACE& wall : WallsOn(floor, step))
      for (const FRFACE& next : NextWalls(wall, floor))
        if (!step.Contains(next) && other.Contains(next) && HasNeck(floor, wall, next)) return floor;
  }
  return {};
}
