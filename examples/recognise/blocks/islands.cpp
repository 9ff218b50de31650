#include <algorithm>
#include <cmath>
#include <string>

#include "../print.h"
#include "../rooms.h"
#include "../shape_rules.h"

namespace {

/// The floor of a hollow has nothing but walls around it.
bool IsFloorWithin(const MOD_FACE& floor, const Faces& faces) {
  return AllOf(OuterEdges(floor), [&](const MOD_COEDGE& edge) {
    return IsHollowCorner(edge) && faces.Contains(edge.owner_face_partner());
  });
}

/// A stem goes from the middle of one flat face to that of another, which look at each other: the smaller one is the
/// underside of a head. Null for other things.
MOD_FACE HeadOf(const Faces& stem) {
  Faces ends;
  for (const MOD_COEDGE& edge : EdgesOf(stem)) {
    if (!IsHollowCorner(edge)) continue;
    if (edge.partner().loop().external() || !edge.owner_face_partner().is_planar()) return {};
    ends.AddUnique(edge.owner_face_partner());
  }
  if (ends.Count() != 2) return {};
  const MOD_FACE a = ends[0], b = ends[1];
  if (!LooksTo(-a.planar_normal(), b)) return {};
  return a.area(1e-3) < b.area(1e-3) ? a : b;
}

/// All that hangs together without a hollow corner, and where its sides stand on something else, looking away from its
/// middle. In hollows they look at it.
struct Island {
  explicit Island(const MOD_FACE& seed) {
    GrowFrom(seed);
    const MOD_FACE head = HeadOf(faces);
    if (!head.isNULL()) GrowFrom(head);
    std::vector<MOD_COEDGE> corners;
    FRVector sum;
    for (const MOD_COEDGE& edge : EdgesOf(faces))
      if (!faces.Contains(edge.owner_face_partner())) corners.push_back(edge);
    for (const MOD_COEDGE& corner : corners) sum = sum + (corner.mid_pos() - FRPosition());
    for (const MOD_COEDGE& corner : corners) {
      const FRVector out = corner.mid_pos() - FRPosition() - sum / double(corners.size());
      const bool looksAway = out % corner.owner_face().normal(corner.mid_pos()) > FR_KERN_RESABS;
      (looksAway && !IsFloorWithin(corner.owner_face_partner(), faces) ? feet : others).push_back(corner);
    }
    for (const MOD_COEDGE& foot : feet) ground.AddUnique(foot.owner_face_partner());
  }

  Faces faces, ground;
  std::vector<MOD_COEDGE> feet, others;

 private:
  void GrowFrom(const MOD_FACE& face) {
    int next = faces.Count();
    for (faces.AddUnique(face); next < faces.Count(); ++next)
      for (const MOD_COEDGE& edge : EdgesOf(faces[next]))
        if (!IsHollowCorner(edge)) faces.AddUnique(edge.owner_face_partner());
  }
};

/// The mean normal of the ground, shorter the more this turns.
FRVector Up(const Island& island) {
  FRVector up;
  for (const MOD_COEDGE& foot : island.feet) {
    const MOD_FACE ground = foot.owner_face_partner();
    up = up + (ground.normal(foot.start_pos()) + ground.normal(foot.mid_pos())) * (foot.edge().length() / 2);
  }
  return island.feet.empty() ? up : up / LengthOf(island.feet);
}

/// Looks up, and is free on so many times as much of its border as leans on something. What leans on walls that look at
/// each other lies between them, as does what has only the wall of a bore behind it.
bool IsFreeTop(const MOD_FACE& top, const FRVector& up, double least) {
  constexpr double kFacing = -0.25;
  double free = 0, leaning = 0, onBore = 0;
  std::vector<FRVector> walls;
  for (const MOD_COEDGE& edge : EdgesOf(top)) {
    const MOD_FACE wall = edge.owner_face_partner();
    const double length = edge.edge().length();
    (IsHollowCorner(edge) ? leaning : free) += length;
    if (!IsHollowCorner(edge)) continue;
    if (SideOfAxis(wall) < 0) onBore += length;
    for (const FRPosition& point : {edge.start_pos(), edge.mid_pos(), edge.end_pos()})
      walls.push_back(wall.normal(point));
  }
  const auto looksAtAnother = [&](const FRVector& a) {
    return AnyOf(walls, [&](const FRVector& b) { return a % b < kFacing; });
  };
  return free > least * leaning && top.normal(top.get_point_on_face()) % up > 0.5 * up.len() &&
         (onBore == 0 || onBore < leaning) && NoneOf(walls, looksAtAnother);
}

/// Two walls and a top, or a round wall: a post in a corner is free on half of its border, a bump there is no boss.
bool MayStandInCorner(const Island& island) {
  return island.faces.Count() > 2 || AnyOf(island.faces, [](const MOD_FACE& face) { return !face.is_planar(); });
}

/// A collar has such a foot on its shaft.
bool GoesAroundGround(const MOD_COEDGE& foot) {
  const MOD_FACE ground = foot.owner_face_partner();
  const FRVector start = ground.normal(foot.start_pos());
  return std::min(start % ground.normal(foot.mid_pos()), start % ground.normal(foot.end_pos())) < -0.9;
}

/// Its ground lies on one side of it, not all around as that of a collar.
bool StandsOut(const Island& island) {
  constexpr double kInCorner = 0.57;  // of three faces
  const FRVector up = Up(island);
  const double least = MayStandInCorner(island) ? 0.8 : 2;
  return up.len() > kInCorner && LengthOf(island.feet) > LengthOf(island.others) &&
         NoneOf(island.feet, GoesAroundGround) &&
         AnyOf(island.faces, [&](const MOD_FACE& face) { return IsFreeTop(face, up, least); });
}

/// On a single flat face that goes on all around it.
bool IsSurrounded(const Island& island) {
  return island.others.empty() && island.ground.Count() == 1 && MOD_FACE(island.ground[0]).is_planar() &&
         NoneOf(island.feet, [](const MOD_COEDGE& foot) { return foot.partner().loop().external(); });
}

/// As high as the rim of the pocket that it stands in: a tool went around it, and left its corners round.
bool IsLeftStanding(const Island& island) {
  const auto isTop = [&](const MOD_COEDGE& rim) {
    const MOD_FACE outside = rim.owner_face_partner();
    return AnyOf(island.faces, [&](const MOD_FACE& top) { return AreInOnePlane(top, outside); });
  };
  return AnyOf(island.ground, [&](const MOD_FACE& floor) {
    return AllOf(OuterEdges(floor), IsHollowCorner) && AnyOf(OuterEdges(floor), [&](const MOD_COEDGE& edge) {
             return AnyOf(OuterEdges(edge.owner_face_partner()), isTop);
           });
  });
}

/// What is larger than its ground is rather the part, or what slots left of it.
bool IsSmall(const Island& island) {
  if (IsSurrounded(island) && !IsLeftStanding(island)) return true;
  const double ground = AreaOf(island.ground);
  return AllOf(island.faces, [=](const MOD_FACE& face) { return face.area(1e-3) < ground; });
}

double HeightOf(const Island& island) {
  return ExtentOf(PointsAround(island.faces), normalise(Up(island)));
}

/// Upright between two cylinders around one axis, as a vane is. A clip lies on its side.
bool IsBentWall(const Island& island) {
  constexpr double kThin = 4, kLowest = 1.5, kUpright = 0.5;
  const FRUnitVector up = normalise(Up(island));
  const double height = HeightOf(island);
  return AnyOf(island.faces, [&](const MOD_FACE& inside) {
    if (SideOfAxis(inside) >= 0) return false;
    const Cone cone = *ConeOf(inside);
    if (std::abs(cone.axis % up) < kUpright) return false;
    return AnyOf(island.faces, [&](const MOD_FACE& outside) {
      if (SideOfAxis(outside) <= 0) return false;
      const Cone other = *ConeOf(outside);
      const double thickness = other.radius - cone.radius;
      return AreAroundOneAxis(cone, other) && thickness > 0 && height > kLowest * thickness &&
             inside.area(1e-3) > kThin * thickness * height;
    });
  });
}

/// Without the walls of hollows in it, which stand on ground of their own and are features of their own.
Faces OutsideOf(const Island& island) {
  Faces outside = island.faces;
  for (const MOD_COEDGE& corner : island.others)
    if (!island.ground.Contains(corner.owner_face_partner())) outside.Remove(corner.owner_face());
  return outside;
}

/// The hollows that open at its top, with their floors.
Faces HollowsOf(const Island& island) {
  Faces hollows;
  for (const MOD_COEDGE& corner : island.others) {
    if (island.ground.Contains(corner.owner_face_partner())) continue;
    hollows.AddUnique(corner.owner_face());
    hollows.AddUnique(corner.owner_face_partner());
  }
  return hollows;
}

std::string SizeOf(const Faces& boss, double thickness) {
  return (thickness > 0 ? Word("width", thickness) : "") + HeightOf(boss);
}

struct Boss {
  Faces faces, fresh, walls;  // `fresh` are those that weren't known, if it is new
  Faces inside;               // walls and floors of hollows
  Faces printed;              // before, such as holes
  std::string size;
  bool isRib;
};

/// The walls of one from the top to a bore, as in a clamp. It has no floor to be known by.
Faces SlitIn(const Faces& boss) {
  const Faces walls = Those(HollowsIn(boss), IsFlat);
  return walls.Count() == 2 && LookAtEachOther(walls[0], walls[1]) ? walls : Faces();
}

/// The hollows in a boss are features of their own; a notch in a rib is one more end of it as well.
void RemoveAndPrint(Part& part, const Boss& boss) {
  const Faces slit = SlitIn(boss.faces);
  std::vector<Feature> slits;  // told before their walls go
  if (slit.Count() > 0) slits.push_back({"slot", part.FacesToFill(slit), WidthOf(slit)});
  Faces hollows = RemoveBlock(part, boss.faces, boss.printed);
  if (MOD_FACE(boss.faces[0]).is_live() && boss.inside.Count() > 0) {
    Faces whole = boss.faces;
    const Faces holes = Those(boss.inside, [&](const MOD_FACE& face) { return part.known.Contains(face); });
    hollows = RemoveBlock(part, whole.AddUniqueList(boss.inside), holes);
  }
  if (!slits.empty() && Without(slit, hollows).Count() == slit.Count()) {
    part.Print(slits);
    hollows.AddUniqueList(slit);
  }
  if (boss.isRib) hollows.Clear();
  const Faces faces = part.blends.WithCorners(Without(boss.fresh, hollows), Without(boss.walls, hollows));
  if (boss.fresh.Count() > 0) part.Print(boss.isRib ? "rib" : "boss", part.FacesToTakeOff(faces), boss.size);
}

/// By its largest face: a bore may be larger than the ring around it.
bool IsKnown(const Faces& boss, const Faces& known) {
  const Faces own = Those(boss, [&](const MOD_FACE& face) { return SideOfAxis(face) >= 0; });
  return own.Count() == 0 || known.Contains(LargestFace(own));
}

/// Takes those that fit off the body, and prints them. Gives whether any came off.
template <typename Condition>
bool PrintThose(Part& part, const Condition& fits) {
  std::vector<Boss> bosses;
  Faces seen;
  const auto isOwn = [&](const MOD_FACE& face) { return !part.blends.Contain(face); };
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (seen.Contains(face)) continue;
    const Island island(face);
    seen.AddUniqueList(island.faces);
    if (!StandsOut(island) || !IsSmall(island) || !fits(island) || NoneOf(island.faces, isOwn)) continue;
    Faces outside = OutsideOf(island);
    const double thickness = ThicknessOfGusset(outside);
    if (thickness > 0) outside = Those(outside, isOwn);  // rounds at its foot may have stayed
    bosses.push_back({outside, IsKnown(outside, part.known) ? Faces() : Without(outside, part.known),
                      IsLeftStanding(island) ? Faces() : WallsOf(outside), HollowsOf(island),
                      Those(outside, [&](const MOD_FACE& wall) { return part.known.Contains(wall); }),
                      SizeOf(outside, thickness), IsBentWall(island) || thickness > 0});
    part.known.AddUniqueList(outside);
  }
  for (const Boss& boss : bosses) RemoveAndPrint(part, boss);
  return AnyOf(bosses, [](const Boss& boss) { return !MOD_FACE(boss.faces[0]).is_live(); });
}

}  // namespace

Faces HollowsIn(const Faces& boss) {
  Faces hollows;
  const auto isOutside = [&](const MOD_FACE& face) { return !boss.Contains(face); };
  for (const MOD_FACE face : boss) {
    const bool isWall =
        SideOfAxis(face) < 0 || AnyOf(boss, [&](const MOD_FACE& other) { return StandFaceToFace(face, other); });
    if (isWall && !hollows.Contains(face)) hollows.AddUniqueList(HollowUpTo(isOutside, face));
  }
  return hollows;
}

void PrintLeaningOnRounds(Part& part) {
  const auto isRound = [](const MOD_FACE& ground) { return SideOfAxis(ground) > 0; };
  PrintThose(
      part, [&](const Island& island) { return ThicknessOfGusset(island.faces) > 0 || AllOf(island.ground, isRound); });
}

void PrintIslands(Part& part) {
  const auto isAny = [](const Island&) { return true; };
  while (PrintThose(part, isAny)) {  // what others leant on shows without them
  }
}
