#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"

// Pads, lugs and knuckles at the edge of a part are flush with one of its sides or more. No edge parts them from it
// there, so they are followed from their feet up to the sides in which these end. They may have steps and hooks.

namespace {

/// A bend of a few degrees in the wall is none of its feet.
bool IsFoot(const MOD_COEDGE& edge) {
  constexpr double kBend = 0.9;
  return IsHollowCorner(edge) && edge.mid_norm() % edge.partner().mid_norm() < kBend;
}

/// The wall above a foot and the ground below it border on the same side of the part, or the wall on a slope or a
/// round that rises from the edge of that side.
bool AreFlush(const MOD_COEDGE& ofWall, const MOD_COEDGE& ofGround) {
  constexpr double kSteep = 0.5;  // cosine
  if (IsFoot(ofWall) || IsFoot(ofGround)) return false;
  const MOD_FACE above = ofWall.owner_face_partner(), side = ofGround.owner_face_partner();
  if (above == side) return true;
  if (AreInOnePlane(above, side)) return false;
  const MOD_COEDGE between = above.find_common_coedge(side);
  return !between.isNULL() && !IsHollowCorner(between) && between.mid_norm() % between.partner().mid_norm() > kSteep;
}

/// On which it stands up to a side of the part; null if it doesn't.
MOD_FACE GroundAtSide(const MOD_FACE& wall) {
  for (const MOD_COEDGE& edge : OuterEdges(wall))
    if (IsFoot(edge) &&
        (AreFlush(edge.next(), edge.partner().previous()) || AreFlush(edge.previous(), edge.partner().next())))
      return edge.owner_face_partner();
  return {};
}

/// Over flat ground, and no part of it.
bool LiesAbove(const MOD_FACE& ground, const MOD_FACE& face) {
  constexpr double kRoughness = 0.01;  // millimetres
  if (!ground.is_planar() || face == ground || AreInOnePlane(face, ground)) return false;
  return AllOf(PointsAround(face), [&, root = ground.get_point_on_face()](const FRPosition& point) {
    return (point - root) % ground.planar_normal() > -kRoughness;
  });
}

/// Where a foot ends in a side of the part, and how that and the ground look there.
struct End {
  FRPosition at;
  FRUnitVector out, up;
};

struct Peninsula {
  /// Over its base a wall may have steps and hooks.
  Peninsula(const MOD_FACE& wall, const MOD_FACE& foundation) : base(foundation) {
    while (!IsGrownFrom(wall)) {
    }
    for (const MOD_COEDGE& foot : feet) ground.AddUnique(foot.owner_face_partner());
    isWhole = !feet.empty() && faces.Count() < kMostFaces && Without(ground, faces).Count() == ground.Count() &&
              Without(sides, faces).Count() == sides.Count();
  }

  MOD_FACE base;
  Faces faces, sides, ground;
  std::vector<MOD_COEDGE> feet;
  std::vector<End> ends;
  bool isWhole, isStepped = false;

 private:
  static constexpr int kMostFaces = 40;  // what has more is rather the part

  /// False as soon as another side shows, which may have been taken for its own.
  bool IsGrownFrom(const MOD_FACE& wall) {
    const int known = sides.Count();
    faces.Clear();
    feet.clear();
    ends.clear();
    faces.Append(wall);
    for (int i = 0; i < faces.Count() && faces.Count() < kMostFaces; ++i) {
      Follow(faces[i]);
      if (sides.Count() > known) return false;
    }
    return true;
  }

  void Follow(const MOD_FACE& face) {
    for (const MOD_COEDGE& edge : EdgesOf(face)) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (IsFoot(edge) && LiesAbove(base, beyond)) {
        faces.AddUnique(beyond);
        isStepped = true;
      } else if (IsFoot(edge)) {
        feet.push_back(edge);
        AddSideAt(edge.end_pos(), edge.next(), edge.partner().previous());
        AddSideAt(edge.start_pos(), edge.previous(), edge.partner().next());
      } else if (!sides.Contains(beyond)) {
        faces.AddUnique(beyond);
      }
    }
  }

  void AddSideAt(const FRPosition& end, const MOD_COEDGE& ofWall, const MOD_COEDGE& ofGround) {
    if (!AreFlush(ofWall, ofGround)) return;
    const MOD_FACE side = ofGround.owner_face_partner();
    sides.AddUnique(side);
    ends.push_back({end, side.normal(end), ofGround.owner_face().normal(end)});
  }
};

/// From one side of the part to another, or back to the same, they go around a good part of it.
bool GoAround(const Peninsula& peninsula) {
  constexpr double kAround = 1.15;
  return peninsula.ends.size() == 2 &&
         LengthOf(peninsula.feet) > kAround * peninsula.ends[0].at.distance(peninsula.ends[1].at);
}

/// From one side of the part to the other, with a foot along each flank. Those without a head are blocks or ribs.
bool IsRailWithHead(const Peninsula& peninsula) {
  return peninsula.isStepped && peninsula.ends.size() == 4 && peninsula.feet.size() == 2 &&
         AllOf(peninsula.ground, [&](const MOD_FACE& side) {
           return side == peninsula.ground[0] || AreInOnePlane(side, peninsula.ground[0]);
         });
}

/// Two walls look different ways. Two flat faces are rather a tooth, or what is left beside a notch.
bool HasWallsAround(const Peninsula& peninsula) {
  constexpr double kSquare = 0.1;
  const auto isFlat = IsFlat;
  std::vector<FRUnitVector> ways;
  for (const MOD_COEDGE& foot : peninsula.feet)
    ways.insert(ways.end(), {foot.start_norm(), foot.mid_norm(), foot.end_norm()});
  const bool turns = AnyPair(ways, [&](const FRUnitVector& a, const FRUnitVector& b) { return a % b < kSquare; });
  return turns && (peninsula.faces.Count() > 2 || !AllOf(peninsula.faces, isFlat));
}

/// Those of a hollow look at it.
bool WallsLookAway(const Peninsula& peninsula) {
  const double length = LengthOf(peninsula.feet);
  FRVector middle;
  for (const MOD_COEDGE& foot : peninsula.feet)
    middle = middle + (foot.mid_pos() - FRPosition()) * (foot.edge().length() / length);
  const auto outwards = [&](const MOD_COEDGE& foot) {
    return (foot.mid_pos() - FRPosition() - middle) % foot.mid_norm();
  };
  return AllOf(peninsula.feet, [&](const MOD_COEDGE& foot) { return outwards(foot) > -FR_KERN_RESABS; }) &&
         AnyOf(peninsula.feet, [&](const MOD_COEDGE& foot) { return outwards(foot) > FR_KERN_RESABS; });
}

/// Its ground may go down beside it, as over the edge of a plate. What rises there is leant on, by a web as well.
bool StandsUpright(const Peninsula& peninsula) {
  constexpr double kRoughness = 0.01;  // millimetres
  return AllOf(peninsula.feet, [&](const MOD_COEDGE& a) {
    const FRUnitVector up = a.partner().mid_norm();
    return AllOf(peninsula.feet, [&](const MOD_COEDGE& b) {
      return (b.mid_pos() - a.mid_pos()) % up < kRoughness || b.partner().mid_norm() % up > 0.5;
    });
  });
}

/// What its feet surround, up to the straight line between their ends.
double SectionOf(const Peninsula& peninsula) {
  const FRPosition root = peninsula.ends[0].at;
  FRVector twice;
  for (const MOD_COEDGE& foot : peninsula.feet) {
    const FRVector start = foot.start_pos() - root, middle = foot.mid_pos() - root, end = foot.end_pos() - root;
    twice = twice + start * middle + middle * end;
  }
  return twice.len() / 2;
}

/// What is larger than its ground is rather the part, and that a ledge beside it. One with steps has to be smaller.
bool IsSmall(const Peninsula& peninsula) {
  constexpr double kWidest = 0.3;
  if (peninsula.isStepped && SectionOf(peninsula) > kWidest * peninsula.base.area(1e-3)) return false;
  return LargestFace(peninsula.faces).area(1e-3) < AreaOf(peninsula.ground);
}

/// What leans on nothing but a boss is the part on which that stands, unless it is small beside it: a foot or a lug.
bool CarriesBoss(const Peninsula& peninsula, const Faces& known) {
  constexpr double kSmall = 0.5;
  return AreaOf(peninsula.faces) > kSmall * AreaOf(peninsula.ground) &&
         AllOf(peninsula.ground, [&](const MOD_FACE& face) { return SideOfAxis(face) > 0 && known.Contains(face); });
}

/// A single round wall stands on the leaf of a hinge and goes on around to the back of that.
bool IsEyeOfLeaf(const Peninsula& peninsula) {
  const MOD_FACE round = peninsula.faces[0];
  if (peninsula.faces.Count() > 1 || peninsula.feet.size() != 1 || SideOfAxis(round) <= 0) return false;
  return AnyOf(OuterEdges(round), [up = peninsula.feet[0].partner().mid_norm()](const MOD_COEDGE& edge) {
    return !IsSharpEdge(edge) && !IsHollowCorner(edge) && edge.mid_norm() % up < -0.99;
  });
}

bool IsBoss(const Peninsula& peninsula) {
  if (IsEyeOfLeaf(peninsula)) return true;
  return peninsula.isWhole && (GoAround(peninsula) || IsRailWithHead(peninsula)) && HasWallsAround(peninsula) &&
         WallsLookAway(peninsula) && StandsUpright(peninsula) && IsSmall(peninsula);
}

/// A latch on the side of a plate stands on that and on the plate: its hook is seen over one of these.
Peninsula PeninsulaFrom(const MOD_FACE& wall) {
  const Peninsula first(wall, GroundAtSide(wall));
  if (IsBoss(first)) return first;
  for (const FRFACE& ground : first.ground)
    if (const Peninsula other(wall, ground); IsBoss(other)) return other;
  return first;
}

}  // namespace

void PrintPeninsulas(Part& part) {
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (!face.is_live() || part.known.Contains(face) || GroundAtSide(face).isNULL()) continue;
    const Peninsula peninsula = PeninsulaFrom(face);
    if (!IsBoss(peninsula)) continue;
    if (Without(peninsula.faces, part.known).Count() < peninsula.faces.Count()) continue;
    if (CarriesBoss(peninsula, part.known)) {
      part.known.AddUniqueList(Without(peninsula.faces, HollowsIn(peninsula.faces)));
      continue;
    }
    const std::string height = HeightOf(peninsula.faces);
    const Faces walls = WallsOf(peninsula.faces);
    Faces hollows = RemoveBlock(part, peninsula.faces);
    if (MOD_FACE(peninsula.faces[0]).is_live()) hollows = HollowsIn(peninsula.faces);  // they are looked for later
    const Faces own = part.blends.WithCorners(Without(peninsula.faces, hollows), Without(walls, hollows));
    part.Print("boss", part.FacesToTakeOff(own), height);
    part.known.AddUniqueList(Without(peninsula.faces, hollows));
  }
}
