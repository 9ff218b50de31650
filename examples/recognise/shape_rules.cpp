#include "shape_rules.h"

#include <algorithm>
#include <cmath>

#include "rooms.h"

namespace {

constexpr double kWalls = -0.49;  // cosine, just below 60 degrees: the walls on both sides of a slot, also for a nut

struct Place {
  FRPosition at;
  FRUnitVector out;
};

std::vector<Place> PlacesOn(const Faces& faces) {
  std::vector<Place> places;
  for (const MOD_FACE face : faces) {
    if (face.is_planar()) places.push_back({face.get_point_on_face(), face.planar_normal()});
    for (const FRPosition& point : face.is_planar() ? std::vector<FRPosition>() : PointsAround(face))
      places.push_back({point, face.normal(point)});
  }
  return places;
}

/// Of the angle between two places that count.
template <typename Condition>
double LeastCosine(const Faces& faces, const Condition& counts) {
  const std::vector<Place> places = PlacesOn(faces);
  double least = 1;
  for (const Place& a : places)
    for (const Place& b : places)
      if (counts(a, b)) least = std::min(least, a.out % b.out);
  return least;
}

/// How much of it looks at some other part of it, as the walls on both sides of a slot do.
double FacingShare(const Faces& hollow) {
  const std::vector<Place> places = PlacesOn(hollow);
  const auto looksBack = [&](const Place& a) {
    return AnyOf(places, [&](const Place& b) { return a.out % b.out < kWalls && (b.at - a.at) % a.out > -FR_RESABS; });
  };
  double facing = 0;
  for (const MOD_FACE face : hollow) {
    Faces alone;
    alone.Append(face);
    const std::vector<Place> own = PlacesOn(alone);
    if (AnyOf(own, looksBack)) facing += face.area(1e-3);
  }
  return facing / AreaOf(hollow);
}

/// A floor and a wall, either of which may come in pieces.
bool IsLedge(const Faces& hollow) {
  constexpr double kSquare = -0.1;
  return !LookThreeWays(hollow) && MostFacing(hollow) > kSquare && AllOf(hollow, IsFlat);
}

MOD_COEDGE LongestEdge(const MOD_FACE& face) {
  const std::vector<MOD_COEDGE> border = OuterEdges(face);
  return *std::max_element(border.begin(), border.end(), [](const MOD_COEDGE& a, const MOD_COEDGE& b) {
    return a.edge().length() < b.edge().length();
  });
}

/// Between the teeth of a grip. What is cut off at an edge of the part lies along the outline of its ends.
bool IsNotchAslant(const Shape& shape) {
  constexpr double kLeast = 0.4;
  if (!RunsThrough(shape) || shape.faces.Count() != 2) return false;
  const MOD_FACE a = shape.faces[0], b = shape.faces[1];
  MODENT_LIST ends;
  a.get_adjacent_faces(ends);
  if (!a.is_planar() || !b.is_planar() || a.planar_normal() % b.planar_normal() > kWidestCorner) return false;
  return AnyOf(ends, [&](const MOD_FACE& end) {
    const FRUnitVector way = LongestEdge(end).mid_tangent();
    return end != b && !end.find_common_coedge(b).isNULL() && std::abs(way % a.planar_normal()) > kLeast &&
           std::abs(way % b.planar_normal()) > kLeast;
  });
}

/// A flat across a shaft: its floor ends in the same round face on two sides.
bool CrossesRound(const Shape& shape) {
  const MOD_FACE floor = LargestFace(shape.faces);
  if (!floor.is_planar()) return false;
  const std::vector<MOD_COEDGE> rim = OuterEdges(floor);
  return AnyOf(rim, [&](const MOD_COEDGE& a) {
    const MOD_FACE round = a.owner_face_partner();
    return !round.is_planar() && !shape.faces.Contains(round) && AnyOf(rim, [&](const MOD_COEDGE& b) {
      return b.owner_face_partner() == round && a.mid_tangent() % b.mid_tangent() < -0.95;
    });
  });
}

/// What stands free on all sides may as well be a low block, whose largest face is its top, or the island in a letter.
bool IsRib(const Shape& shape) {
  const FEA_TYPE type = shape.feature->get_feature_type();
  const MOD_FACE side = LargestFace(OwnFaces(shape));
  return IsThinWall(side, shape.volume / side.area(1e-3), type == FEA_SLOT || type == FEA_CORNER_SLOT ? 2 : 4);
}

}  // namespace

bool StandsInCorner(const MOD_FACE& face) {
  return AnyOf(OuterEdges(face), IsSharpCorner);
}

bool IsThinWall(const MOD_FACE& side, double thickness, double leastWidth) {
  const double area = side.area(1e-3);
  return side.is_planar() && StandsInCorner(side) && leastWidth * thickness < std::sqrt(area) &&
         thickness < area / LengthOf(side);
}

double MostFacing(const Faces& hollow) {
  return LeastCosine(hollow, [](const Place& a, const Place& b) { return (b.at - a.at) % a.out > -FR_RESABS; });
}

double MostTurned(const Faces& block) {
  return LeastCosine(block, [](const Place&, const Place&) { return true; });
}

bool IsVee(const Shape& shape) {
  return shape.openSides == 1 && shape.faces.Count() == 2 && EndInOneSurface(shape.faces[0], shape.faces[1]);
}

bool IsPocket(const Shape& shape) {
  const bool opensOnce = !RunsThrough(shape) && MouthsOf(*shape.feature).Count() == 1;
  return (shape.openSides == 0 || opensOnce || IsClosedAround(shape.faces)) && !CrossesRound(shape);
}

bool IsFlatBetweenShoulders(const Shape& shape) {
  constexpr double kLong = 4;
  if (shape.faces.Count() != 3 || !CrossesRound(shape)) return false;
  const MOD_FACE floor = LargestFace(shape.faces);
  return AllOf(shape.faces, [&](const MOD_FACE& wall) {
    const double length = ExtentOf(PointsAround(floor), wall.planar_normal());
    return wall == floor || length > kLong * ExtentOf(PointsAround(wall), floor.planar_normal());
  });
}

bool IsSlot(const Shape& shape) {
  if (!shape.found->is_negative_vol() || IsPocket(shape) || IsFlatBetweenShoulders(shape)) return false;
  constexpr double kLeast = 0.035;  // less are notches in the edge of a step
  const bool isChannel = shape.openSides == 1 && shape.found->is_through() && !IsLedge(shape.faces);
  const bool hasWalls = isChannel ? MostFacing(shape.faces) < kWidestCorner : FacingShare(shape.faces) > kLeast;
  return hasWalls || IsVee(shape) || (shape.faces.Count() == 1 && IsTrough(shape.faces[0]));
}

bool IsStep(const Shape& shape) {
  return shape.found->is_negative_vol() && !IsPocket(shape) && !IsSlot(shape);
}

const char* KindOf(const Shape& shape) {
  if (shape.feature->get_volume_type() == FEA_PROTRUSION) return IsRib(shape) ? "rib" : "boss";
  if (IsPocket(shape)) return "pocket";
  return IsSlot(shape) || IsNotchAslant(shape) ? "slot" : "step";
}
