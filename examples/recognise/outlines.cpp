#include "shape_rules.h"

#include <algorithm>
#include <cmath>

#include "fr/topology.h"
#include "rooms.h"

// What is no feature, but the outline of the part, or room around it.

namespace {

constexpr double kLeastSeen = 0.2;  // of what bounds a volume

/// A corner of which the part bounds less than a third is room around its shape. One that runs through is seen, unless
/// it is only an arc in the edge of a thin plate.
bool IsRoomAround(const Shape& shape) {
  if (shape.openSides < 2 || (RunsThrough(shape) && shape.faces.Count() > 1)) return false;
  return BoundedShare(shape) < (RunsThrough(shape) ? kLeastSeen : 1. / 3);
}

/// What stands out has sides that turn away from each other. Some may be flush with the part's, but a block in a corner
/// still has two sides and a top of its own; less is what steps around it left.
bool IsCornerPiece(const Shape& shape) {
  constexpr double kSquare = -0.1;
  const Faces own = OwnFaces(shape);
  return MostTurned(shape.faces) > kSquare || (own.Count() < 3 && MostTurned(own) > kSquare);
}

/// Flush with the part on both sides, and thinner than anything else about it: a tab in the outline of a sheet.
bool IsTab(const Shape& shape) {
  constexpr double kThin = 0.25;
  if (!shape.found->is_through()) return false;
  const double thickness = shape.found->get_depth();
  return thickness < kThin * std::sqrt(shape.volume / thickness);
}

/// What is wider than long is an arc in the edge of a plate.
bool IsLongTrough(const Shape& shape) {
  const double length = shape.found->get_depth();
  return shape.faces.Count() == 1 && IsTrough(shape.faces[0]) && MouthOf(shape).area < length * length;
}

/// Sides that hardly turn are a bend in the part's outline. For a step a slanted wall will do, as long as the walls
/// are a good part of what bounds its volume.
bool IsBend(const Shape& shape) {
  constexpr double kSlight = 0.8;
  const double facing = MostFacing(shape.faces);
  if (shape.openSides < 1 || facing < kWidestCorner || IsVee(shape) || IsLongTrough(shape)) return false;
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

/// Nothing bounds it but ground and what bulges from that, as where a rounded edge goes on in a sharp one. What hardly
/// bends is as good as a flat wall on the ground.
bool LeansOnRound(const Shape& shape) {
  constexpr double kSlight = 0.8;  // cosine
  const Faces round = Those(shape.faces, Bulges), ground = Without(shape.faces, round);
  if (round.Count() == 0 || (ground.Count() > 0 && MostTurned(round) > kSlight)) return false;
  return AllOf(ground, [&](const MOD_FACE& face) { return LooksTo(MOD_FACE(ground[0]).planar_normal(), face); });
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

/// Three walls around a floor: moulded or milled, not folded.
bool IsTray(const Faces& faces) {
  return AnyOf(faces, [&](const MOD_FACE& floor) {
    const Faces walls = FacesBeyond(OuterEdges(floor), IsHollowCorner);
    return AnyOf(walls, [&](const MOD_FACE& back) {
      const auto meetsBack = [&](const MOD_FACE& side) {
        const MOD_COEDGE corner = side.find_common_coedge(back);
        return side != back && !corner.isNULL() && IsHollowCorner(corner);
      };
      return faces.Contains(back) && AnyPair(Those(walls, meetsBack), LookAtEachOther);
    });
  });
}

}  // namespace

bool GoesOnAroundTop(const MOD_FACE& side) {
  const std::vector<MOD_COEDGE> border = OuterEdges(side);
  return AnyPair(border, [](const MOD_COEDGE& foot, const MOD_COEDGE& edge) {
    return IsHollowCorner(foot) && FREdgeUtil::IsSmooth(edge.edge()) &&
           AreParallel(foot.mid_tangent(), edge.mid_tangent()) && Bulges(edge.owner_face_partner());
  });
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
         (IsBentSheet(shape.faces) && !IsPocket(shape) && !IsTray(shape.faces)) || LeansOnRound(shape) ||
         (IsStep(shape) &&
          (IsRoomOverPart(shape, partVolume) || GoesAroundBlock(shape) || AnyOf(shape.faces, GoesOnAroundTop)));
}
