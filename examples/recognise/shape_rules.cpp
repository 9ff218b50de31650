#include "shape_rules.h"

#include <algorithm>
#include <cmath>

#include "rooms.h"

namespace {

// Cosines between two faces.
constexpr double kWidestCorner = 0.35;  // 110 degrees: a floor and a wall that leans back
constexpr double kWalls = -0.49;        // just below 60 degrees: the walls on both sides of a slot, also for a nut

constexpr double kLeastSeen = 0.2;  // of what bounds a volume

/// Those that it made, and those that end at an open side. Each is a face of the part and a side of the volume there.
std::vector<const FEA_FACE*> WallsOf(const ATOMIC_FORM_FEATURE& feature) {
  std::vector<const FEA_FACE*> walls;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next) walls.push_back(face);
  for (const FEA_FACE* face = feature.shared_face(); face; face = face->next)
    if (face->type == AFR_FACE_WALL_TO_OPEN_SIDE) walls.push_back(face);
  return walls;
}

Faces FacesOf(const ATOMIC_FORM_FEATURE& feature) {
  Faces faces;
  for (const FEA_FACE* wall : WallsOf(feature))
    if (!wall->face.isNULL()) faces.AddUnique(wall->face);
  return faces;
}

bool StandsInCorner(const MOD_FACE& face) {
  return AnyOf(OuterEdges(face), IsSharpCorner);
}

Faces SidesOf(const ATOMIC_FORM_FEATURE& feature) {
  MODENT_LIST all;
  feature.get_solid().all_faces(all);
  Faces sides;
  for (const MOD_FACE side : all) sides.Append(side);
  return sides;
}

/// What stands free on all sides may as well be a low block, whose largest face is its top, or the island in a letter.
bool IsRib(const Shape& shape) {
  const FEA_TYPE type = shape.feature->get_feature_type();
  const MOD_FACE side = LargestFace(OwnFaces(shape));
  return IsThinWall(side, shape.volume / side.area(1e-3), type == FEA_SLOT || type == FEA_CORNER_SLOT ? 2 : 4);
}

/// The sides of its volume that the part bounds.
Faces BoundedSides(const ATOMIC_FORM_FEATURE& feature) {
  Faces bounded;
  for (const FEA_FACE* wall : WallsOf(feature)) bounded.AddUnique(wall->second_face);
  return bounded;
}

bool Touch(const MOD_FACE& a, const MOD_FACE& b) {
  MODENT_LIST around;
  a.get_adjacent_faces(around);
  return AnyOf(around, [&](const MOD_FACE& face) { return face == b; });
}

/// The places along a wall's border that lie beyond a side of the volume.
MODENT_LIST BorderBeyond(const MOD_FACE& side, const MOD_FACE& wall) {
  constexpr double kRoughness = 0.01;  // millimetres
  const FRPosition root = side.get_point_on_face();
  MODENT_LIST border, beyond;
  wall.all_coedges(&border, nullptr);
  for (const MOD_COEDGE coedge : border)
    if ((coedge.mid_pos() - root) % side.planar_normal() > kRoughness) beyond.add(coedge);
  return beyond;
}

/// All walls that meet the side go on beyond it, to one that looks back: behind it lies the rest of the same hollow,
/// found as another feature.
bool LeadsOn(const ATOMIC_FORM_FEATURE& feature, const MOD_FACE& side) {
  if (!side.is_planar()) return false;
  const auto looksBack = [&](const MOD_COEDGE& coedge) {
    return IsHollowCorner(coedge) && coedge.owner_face_partner().planar_normal() % side.planar_normal() < -0.5;
  };
  int walls = 0;
  bool isClosed = false;
  for (const FEA_FACE* wall : WallsOf(feature)) {
    if (wall->face.isNULL() || !Touch(side, wall->second_face)) continue;
    const MODENT_LIST beyond = BorderBeyond(side, wall->face);
    if (beyond.num_ents() == 0) return false;
    isClosed = isClosed || AnyOf(beyond, looksBack);
    ++walls;
  }
  return isClosed && walls > 2;
}

/// The sides of its volume where it opens out of the part.
Faces MouthsOf(const ATOMIC_FORM_FEATURE& feature) {
  return Those(Without(SidesOf(feature), BoundedSides(feature)),
               [&](const MOD_FACE& side) { return !LeadsOn(feature, side); });
}

double ExtentOf(const MOD_FACE& face, const FRUnitVector& along) {
  double low = 1e99, high = -1e99;
  for (const FRPosition& point : PointsAround(face)) {
    low = std::min(low, (point - FRPosition()) % along);
    high = std::max(high, (point - FRPosition()) % along);
  }
  return high - low;
}

/// How many ways its volume opens to where the part doesn't bound it. A mouth in the edge of a part has several faces,
/// which look nearly the same way. Those over a single wall are no mouth: it may be a bend in the edge itself.
int CountMouths(const ATOMIC_FORM_FEATURE& feature) {
  // The sides of a hexagon look different ways, and so does the end of a slot that comes out in a bevel.
  const double kSameWay = feature.get_feature_sub_type() == FEA_THROUGH ? 0.75 : 0.51;
  const Faces bounded = BoundedSides(feature);
  std::vector<MOD_FACE> mouths;
  for (const MOD_FACE side : SidesOf(feature)) {
    const auto isSameMouth = [&](const MOD_FACE& mouth) {
      return mouth.normal(mouth.get_point_on_face()) % side.normal(side.get_point_on_face()) > kSameWay &&
             Touch(mouth, side);
    };
    const bool isKnown = bounded.Count() > 1 && AnyOf(mouths, isSameMouth);
    if (!bounded.Contains(side) && !isKnown) mouths.push_back(side);
  }
  return static_cast<int>(mouths.size());
}

/// How many sides of its volume, the ends apart, are not bounded by the part.
int CountOpenSides(const ATOMIC_FORM_FEATURE& feature) {
  const int ends = feature.get_feature_sub_type() == FEA_THROUGH ? 2 : 1;
  return std::max(0, CountMouths(feature) - ends);
}

bool RunsThrough(const Shape& shape) {
  return shape.feature->get_feature_sub_type() == FEA_THROUGH;
}

/// How much of the sides of its volume the part bounds.
double BoundedShare(const Shape& shape) {
  return AreaOf(BoundedSides(*shape.feature)) / AreaOf(SidesOf(*shape.feature));
}

/// A corner of which the part bounds less than a third is room around its shape. One that runs through is seen, unless
/// it is only an arc in the edge of a thin plate.
bool IsRoomAround(const Shape& shape) {
  if (shape.openSides < 2 || (RunsThrough(shape) && shape.faces.Count() > 1)) return false;
  return BoundedShare(shape) < (RunsThrough(shape) ? kLeastSeen : 1. / 3);
}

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

/// The most that two places in a hollow look at each other: -1 right at each other, 0 in a right angle.
double MostFacing(const Faces& hollow) {
  return LeastCosine(hollow, [](const Place& a, const Place& b) { return (b.at - a.at) % a.out > -FR_RESABS; });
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

/// The most that two sides turn away from each other.
double MostTurned(const Faces& block) {
  return LeastCosine(block, [](const Place&, const Place&) { return true; });
}

/// What stands out has sides that turn away from each other. Some may be flush with the part's, but a block in a corner
/// still has two sides and a top of its own; less is what steps around it left.
bool IsCornerPiece(const Shape& shape) {
  constexpr double kSquare = -0.1;
  const Faces own = OwnFaces(shape);
  return MostTurned(shape.faces) > kSquare || (own.Count() < 3 && MostTurned(own) > kSquare);
}

/// A floor and a wall, either of which may come in pieces.
bool IsLedge(const Faces& hollow) {
  constexpr double kSquare = -0.1;
  return !LookThreeWays(hollow) && MostFacing(hollow) > kSquare && AllOf(hollow, IsFlat);
}

/// A vee in a surface.
bool IsVee(const Shape& shape) {
  return shape.openSides == 1 && shape.faces.Count() == 2 && EndInOneSurface(shape.faces[0], shape.faces[1]);
}

/// Flush with the part on both sides, and thinner than anything else about it: a tab in the outline of a sheet.
bool IsTab(const Shape& shape) {
  constexpr double kThin = 0.25;
  if (!shape.found->is_through()) return false;
  const double thickness = shape.found->get_depth();
  return thickness < kThin * std::sqrt(shape.volume / thickness);
}

/// Sides that hardly turn are a bend in the part's outline. For a step a slanted wall will do, as long as the walls
/// are a good part of what bounds its volume.
bool IsBend(const Shape& shape) {
  constexpr double kSlight = 0.8;
  const double facing = MostFacing(shape.faces);
  if (shape.openSides < 1 || facing < kWidestCorner || IsVee(shape)) return false;
  if (shape.faces.Count() > 1 && facing > kSlight) return true;
  const bool isOpenAlong = shape.openSides == 1 && shape.found->is_through();
  return isOpenAlong || 3 * AreaOf(shape.faces) < AreaOf(SidesOf(*shape.feature));
}

/// A corner in the edge of a plate, or the shoulder of a lead: one of its walls is much longer than the plate is thick.
bool IsCornerOfPlate(const Shape& shape) {
  constexpr double kLongest = 5;  // thicknesses
  const double thickness = shape.found->get_depth();
  return shape.found->is_through() && shape.openSides > 1 &&
         LargestFace(shape.faces).area(1e-3) > kLongest * thickness * thickness;
}

/// More than there is of the part, such as what lies over a plate with posts, or between the legs of an angle.
bool IsRoomOverPart(const Shape& shape, double partVolume) {
  constexpr double kMuchMore = 2;
  return shape.volume > (shape.openSides > 3 ? 1 : kMuchMore) * partVolume;
}

/// Nothing bounds it but ground and what bulges from that, as where a rounded edge goes on in a sharp one.
bool LeansOnRound(const Shape& shape) {
  const Faces ground = Those(shape.faces, [&](const MOD_FACE& face) { return !Bulges(face); });
  return ground.Count() < shape.faces.Count() &&
         AllOf(ground, [&](const MOD_FACE& face) { return LooksTo(MOD_FACE(ground[0]).planar_normal(), face); });
}

/// The floor, or where this is bent: the part of it that a shape has.
bool StandsOn(const MOD_FACE& floor, const Shape& shape, const MOD_FACE& wall) {
  constexpr double kSlope = 0.7;
  return AnyOf(OuterEdges(wall), [&](const MOD_COEDGE& coedge) {
    const MOD_FACE ground = coedge.owner_face_partner();
    if (!IsHollowCorner(coedge)) return false;
    if (!ground.is_planar()) return ground == floor || shape.faces.Contains(ground);
    return ground.geometry_is_same(floor) ||
           (shape.faces.Contains(ground) && ground.planar_normal() % floor.planar_normal() > kSlope);
  });
}

/// With the walls beside it on the same floor, around the corners of what they bound.
bool TurnsBack(const MOD_FACE& wall, const MOD_FACE& floor, const Shape& shape) {
  Faces sides;
  std::vector<FRUnitVector> ways;
  sides.Append(wall);
  for (int i = 0; i < sides.Count(); ++i) {
    const MOD_FACE side = sides[i];
    const FRUnitVector out = side.normal(side.get_point_on_face());
    if (AnyOf(ways, [&](const FRUnitVector& way) { return way % out < -0.9; })) return true;
    if (NoneOf(ways, [&](const FRUnitVector& way) { return way % out > 0.999; })) ways.push_back(out);
    for (const MOD_COEDGE& coedge : OuterEdges(side)) {
      const MOD_FACE next = coedge.owner_face_partner();
      if (!IsHollowCorner(coedge) && !sides.Contains(next) && StandsOn(floor, shape, next)) sides.Append(next);
    }
  }
  return false;
}

/// The ground beside something that stands on it.
bool GoesAroundBlock(const Shape& shape) {
  return AnyOf(shape.faces, [&](const MOD_FACE& floor) {
    return floor.is_planar() && AnyOf(shape.faces, [&](const MOD_FACE& wall) {
             return wall != floor && StandsOn(floor, shape, wall) && TurnsBack(wall, floor, shape);
           });
  });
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

bool IsPocket(const Shape& shape) {
  const bool opensOnce = !RunsThrough(shape) && MouthsOf(*shape.feature).Count() == 1;
  return (shape.openSides == 0 || opensOnce || IsClosedAround(shape.faces)) && !CrossesRound(shape);
}

bool IsSheet(const MOD_FACE& side, double thickness) {
  constexpr double kSame = 0.05, kThinnest = 4;
  return side.is_planar() && thickness > 0 && side.area(1e-3) > std::pow(kThinnest * thickness, 2) &&
         std::abs(ThicknessBehind(side) - thickness) < kSame * thickness;
}

/// Between two that meet it stiffens their corner.
bool IsFoldedFromSheets(const MOD_FACE& side, double thickness) {
  const Faces ground = FacesBeyond(OuterEdges(side), IsHollowCorner);
  return ground.Count() > 0 && AllOf(ground, [&](const MOD_FACE& sheet) {
           return IsSheet(sheet, thickness) &&
                  NoneOf(ground, [&](const MOD_FACE& other) { return !sheet.find_common_coedge(other).isNULL(); });
         });
}

/// Stands on a sheet that is as thick as itself, flush with its edge: folded up, not put on. A rib stands on it with
/// both its sides.
bool IsLegOfSheet(const Shape& shape) {
  const Faces own = OwnFaces(shape);
  return AnyOf(own, [&](const MOD_FACE& side) {
    const double thickness = side.is_planar() && StandsInCorner(side) ? ThicknessBehind(side) : 0;
    const auto isOtherSide = [&](const MOD_FACE& face) {
      return LooksTo(-side.planar_normal(), face) && StandsInCorner(face);
    };
    return IsSheet(side, thickness) && NoneOf(own, isOtherSide) && IsFoldedFromSheets(side, thickness);
  });
}

}  // namespace

bool IsThinWall(const MOD_FACE& side, double thickness, double leastWidth) {
  const double area = side.area(1e-3);
  return side.is_planar() && StandsInCorner(side) && leastWidth * thickness < std::sqrt(area) &&
         thickness < area / LengthOf(side);
}

Shape::Shape(const AFS& shape, const Blends& blends)
    : found(&shape),
      feature(shape.get_feature()),
      faces(FacesOf(*feature)),
      volume(VolumeOf(feature->get_solid())),
      openSides(CountOpenSides(*feature)) {
  if (shape.is_negative_vol())
    blends.AddThoseBetween(faces, openSides == 0);
  else
    faces = blends.WithCorners(faces, WallsOf(faces));
}

Mouth MouthOf(const Shape& notch) {
  const FRUnitVector run = notch.found->get_axis();
  Mouth mouth{-run, 0, notch.found->get_depth()};
  for (const MOD_FACE side : MouthsOf(*notch.feature)) {
    const bool isEnd = RunsThrough(notch) && std::abs(side.normal(side.get_point_on_face()) % run) > 0.5;
    if (!side.is_planar() || isEnd) continue;
    const Mouth other{side.planar_normal(), side.area(1e-3), DepthBehind(side, SidesOf(*notch.feature))};
    const double more = other.area - mouth.area, same = FR_RESABS * other.area;
    if (more > same || (more > -same && other.depth < mouth.depth - FR_RESABS)) mouth = other;
  }
  return mouth;
}

Mouth MouthInRound(const Shape& slot) {
  Mouth mouth{{}, 0, 0};
  for (const MOD_FACE side : MouthsOf(*slot.feature)) {
    if (SideOfAxis(side) <= 0) continue;
    const Cone round = *ConeOf(side);
    for (const MOD_FACE floor : slot.faces) {
      if (!floor.is_planar() || std::abs(floor.planar_normal() % round.axis) > 0.001) continue;
      const FRUnitVector out = floor.planar_normal();
      const double height = (floor.get_point_on_face() - round.root) % out;
      const double area = ExtentOf(side, round.axis) * ExtentOf(side, normalise(round.axis * out));
      if (height > FR_KERN_RESABS && height < round.radius && area > mouth.area)  // a wall looks at the axis
        mouth = {out, area, round.radius - height};
    }
  }
  return mouth;
}

bool RunsStraight(const Shape& channel) {
  const Faces open = Without(SidesOf(*channel.feature), BoundedSides(*channel.feature));
  const auto looksAlong = [&](const FRUnitVector& way) {
    return AnyOf(open, [&](const MOD_FACE& side) { return side.normal(side.get_point_on_face()) % way > 0.5; });
  };
  return looksAlong(channel.found->get_axis()) && looksAlong(-channel.found->get_axis());
}

Faces OwnFaces(const Shape& shape) {
  if (shape.found->is_negative_vol()) return shape.faces;
  const auto goesOn = [](const FEA_FACE& side) {
    return !side.second_face.isNULL() && MOD_FACE(side.face).area(1e-3) > 2 * side.second_face.area(1e-3);
  };
  Faces faces = shape.faces;
  for (const FEA_FACE* side = shape.feature->shared_face(); side; side = side->next)
    if (faces.Contains(side->face) && goesOn(*side)) faces.Remove(side->face);
  return faces;
}

bool IsSlot(const Shape& shape) {
  if (!shape.found->is_negative_vol() || IsPocket(shape)) return false;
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

bool IsFilm(const Shape& shape) {
  constexpr double kThinnest = 0.045, kSmallest = 0.1;  // millimetres, and square ones; pads are 0.05 thick
  const Faces own = OwnFaces(shape);
  return own.Count() == 0 || shape.volume < kThinnest * std::max(kSmallest, LargestFace(own).area(1e-3));
}

bool IsOpenAir(const Shape& shape) {
  return shape.found->is_negative_vol() && shape.openSides > 1 && !RunsThrough(shape) &&
         BoundedShare(shape) < kLeastSeen;
}

bool IsOutline(const Shape& shape, double partVolume) {
  if (!shape.found->is_negative_vol())
    return 2 * shape.volume > partVolume || IsCornerPiece(shape) || IsTab(shape) || IsLegOfSheet(shape);
  return IsRoomAround(shape) || IsBend(shape) || IsCornerOfPlate(shape) ||
         (IsBentSheet(shape.faces) && !IsPocket(shape)) || LeansOnRound(shape) ||
         (IsStep(shape) && (IsRoomOverPart(shape, partVolume) || GoesAroundBlock(shape)));
}
