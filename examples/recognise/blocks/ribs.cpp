#include "fr/ribs.h"

#include <algorithm>
#include <cmath>

#include "../faces_by_surface.h"
#include "../print.h"
#include "../rooms.h"
#include "teeth.h"

namespace {

double ThicknessOf(const FRRibFeature& rib) {
  return rib.GetRibParam()->GetRibThickness();
}

template <typename Condition>
bool BothSides(const FRRibFeature& rib, const Condition& condition) {
  return AllOf(rib.GetRibEndFaces(), condition);
}

/// Whether both sides are less high than so many thicknesses.
bool IsLowerThan(double thicknesses, const FRRibFeature& rib) {
  const double height = thicknesses * ThicknessOf(rib);
  return BothSides(rib, [=](const MOD_FACE& side) { return side.area(1e-3) < height * LengthOf(side); });
}

/// Most faces around what pockets, slots and steps left standing go on beyond it. A wall may end flush with the part on
/// both sides, but then nothing else is as high, and it is no low ledge between two steps.
bool IsRemainder(const FRRibFeature& rib, const FacesBySurface& allFaces) {
  const Faces& shell = rib.GetRibShellFaces();
  Faces known = rib.GetRibEndFaces();
  known.AddUniqueList(shell).AddUniqueList(rib.GetRibSupportFaces());
  const auto goesOn = [&](const MOD_FACE& face) {
    MODENT_LIST around;
    face.get_adjacent_faces(around);
    return !AllOf(around, [&](const MOD_FACE& other) { return known.Contains(other); });
  };
  const auto isHighest = [&](const MOD_FACE& top) {
    return !goesOn(top) && allFaces.Beside(top).Count() < 2;  // itself
  };
  return 2 * std::count_if(shell.begin(), shell.end(), goesOn) > shell.Count() &&
         (IsLowerThan(2, rib) || NoneOf(shell, isHighest));
}

using WallsUnder = std::unordered_map<const MDLEntity*, int>;

/// Short walls with one top are the arms of a cross, which is a boss.
bool IsArm(const FRRibFeature& rib, const WallsUnder& wallsUnder) {
  constexpr double kShort = 4;  // thicknesses
  const Faces& tops = rib.GetRibShellFaces();
  const double square = std::pow(ThicknessOf(rib), 2);
  return AnyOf(tops, [&](const FRFACE& top) {
    const int count = wallsUnder.at(MOD_ENT(top).data());
    return count > 1 && MOD_FACE(top).area(1e-3) < count * kShort * square;
  });
}

bool IsFootOf(const FRRibFeature& rib, const MOD_COEDGE& edge) {
  return rib.GetRibSupportFaces().Contains(edge.owner_face_partner());
}

double FootOf(const MOD_FACE& side, const FRRibFeature& rib) {
  return LengthOf(OuterEdges(side), [&](const MOD_COEDGE& edge) { return IsFootOf(rib, edge); });
}

/// Stands on less than two thicknesses of its length, or on some more when it is much higher.
bool IsPin(const FRRibFeature& rib) {
  constexpr double kShort = 1.95, kShortForHigh = 3.95;  // thicknesses; no round ratios, as parts have
  const double thickness = ThicknessOf(rib);
  return BothSides(rib, [&](const MOD_FACE& side) {
    const double foot = FootOf(side, rib);
    const bool isHigh = side.area(1e-3) > 2 * foot * foot;
    return foot < (isHigh ? kShortForHigh : kShort) * thickness;
  });
}

/// A pin of bent sheet: free in front, behind and at its tip, and much longer than thick in that direction.
bool IsLead(const FRRibFeature& rib) {
  const auto isSlender = [](const MOD_FACE& side) { return side.area(1e-3) < std::pow(LengthOf(side) / 2, 2); };
  return IsPin(rib) && rib.GetRibShellFaces().Count() > 2 && BothSides(rib, isSlender);
}

/// Stands free, and isn't much larger than thick: a lug rather than a wall.
bool IsLug(const FRRibFeature& rib) {
  constexpr double kLeaning = 1.1, kThin = 2.51;
  const double thickness = ThicknessOf(rib);
  return BothSides(rib, [&](const MOD_FACE& side) {
    return FootOf(side, rib) < kLeaning * LengthOf(side) && side.area(1e-3) < std::pow(kThin * thickness, 2);
  });
}

/// As thick as its sides are large.
bool IsBlock(const FRRibFeature& rib) {
  const double thickness = ThicknessOf(rib);
  return !IsLead(rib) && BothSides(rib, [=](const MOD_FACE& side) { return side.area(1e-3) < thickness * thickness; });
}

/// Between two blocks or round bosses that look at each other, without a floor below it.
bool IsNeck(const FRRibFeature& rib) {
  if (rib.GetRibSupportFaces().Count() != 2) return false;
  const MOD_FACE side = rib.GetRibEndFaces()[0];
  const auto isEnd = [&](const MOD_COEDGE& edge) {
    return IsFootOf(rib, edge) && SideOfAxis(edge.owner_face_partner()) >= 0;
  };
  return AnyPair(OuterEdges(side), [&](const MOD_COEDGE& a, const MOD_COEDGE& b) {
    return isEnd(a) && isEnd(b) && a.partner().mid_norm() % b.partner().mid_norm() < -0.9;
  });
}

/// Leads from one round boss to another, not around one, without a floor below it: it carries them.
bool IsArmOfPart(const FRRibFeature& rib) {
  const Faces& supports = rib.GetRibSupportFaces();
  return supports.Count() == 2 && AllOf(supports, [](const MOD_FACE& boss) { return SideOfAxis(boss) > 0; }) &&
         !AreAroundOneAxis(*ConeOf(supports[0]), *ConeOf(supports[1]));
}

/// Less than half as high as thick: no wall but a low boss, such as a stroke of raised writing.
bool IsRidge(const FRRibFeature& rib) {
  return IsLowerThan(0.5, rib);
}

/// Its top goes on in other strokes of the same letter.
bool IsStroke(const FRRibFeature& rib) {
  constexpr double kMore = 1.5;
  const MOD_FACE side = rib.GetRibEndFaces()[0];
  const double length = LengthOf(side);
  return IsRidge(rib) && AnyOf(OuterEdges(side), [&](const MOD_COEDGE& edge) {
           const MOD_FACE top = edge.owner_face_partner();
           return 2 * edge.edge().length() > length && rib.GetRibShellFaces().Contains(top) &&
                  top.area(1e-3) > kMore * ThicknessOf(rib) * length;
         });
}

/// How far a face reaches ahead of a flat one and behind it.
struct Reach {
  Reach(const MOD_FACE& face, const MOD_FACE& flat) {
    const FRPosition root = flat.get_point_on_face();
    for (const MOD_COEDGE& edge : OuterEdges(face)) {
      const double way = (edge.start_pos() - root) % flat.planar_normal();
      ahead = std::max(ahead, way);
      behind = std::max(behind, -way);
    }
  }
  double ahead = 0, behind = 0;
};

/// Wider than the rib, and goes on below its ground.
bool IsSideOfPart(const MOD_FACE& cap, const FRRibFeature& rib) {
  constexpr double kRoughness = 0.01;  // millimetres
  const Faces &sides = rib.GetRibEndFaces(), &grounds = rib.GetRibSupportFaces();
  return AnyOf(sides, [&](const MOD_FACE& side) { return Reach(cap, side).ahead > kRoughness; }) &&
         AnyOf(grounds,
               [&](const MOD_FACE& ground) { return ground.is_planar() && Reach(cap, ground).behind > kRoughness; });
}

/// What lies between its sides. A rib may end flush with a face that goes on over the whole part.
Faces OwnCaps(const FRRibFeature& rib) {
  constexpr double kWidest = 3;  // thicknesses; where ribs cross, the arms of a top count
  return Those(rib.GetRibShellFaces(), [&](const MOD_FACE& cap) {
    return cap.area(1e-3) < kWidest * ThicknessOf(rib) * LengthOf(cap) && !IsSideOfPart(cap, rib);
  });
}

/// A spoke or a bar leads from something in a bore to the wall around it.
bool IsSpoke(const FRRibFeature& rib) {
  constexpr double kOpposite = -0.9;
  return BothSides(rib, [&](const MOD_FACE& side) {
    return AnyPair(OuterEdges(side), [&](const MOD_COEDGE& a, const MOD_COEDGE& b) {
      return IsFootOf(rib, a) && IsFootOf(rib, b) && SideOfAxis(a.owner_face_partner()) < 0 &&
             a.partner().mid_norm() % b.partner().mid_norm() < kOpposite;
    });
  });
}

bool IsBoss(const FRRibFeature& rib, const Faces& faces) {
  return !IsSpoke(rib) && (IsRidge(rib) || IsPin(rib) || IsLug(rib)) && ThicknessOfGusset(faces) == 0;
}

Faces NarrowGroundBeside(const FRRibFeature& rib) {
  const double widest = 2 * ThicknessOf(rib);
  return Those(rib.GetRibSupportFaces(),
               [&](const MOD_FACE& gap) { return MOD_FACE(gap).area(1e-3) < widest * LengthOf(gap); });
}

Teeth TeethAmong(const AFRList<FRRibFeature*>& ribs) {
  Teeth teeth;
  for (const FRRibFeature* rib : ribs)
    if (IsLowerThan(2, *rib)) teeth.Add(rib, NarrowGroundBeside(*rib));
  return teeth;
}

/// From a side to the wall across from it, over the ground between them; 0 if there is none.
double GapBeside(const MOD_FACE& side, const FRRibFeature& rib) {
  double gap = 0;
  for (const MOD_FACE ground : rib.GetRibSupportFaces())
    for (const MOD_COEDGE& coedge : OuterEdges(ground)) {
      const MOD_FACE wall = coedge.owner_face_partner();
      if (ground.find_common_coedge(side).isNULL() || !IsHollowCorner(coedge) || !LookAtEachOther(side, wall)) continue;
      const FRPosition from = side.get_point_on_face();
      const double across = from.distance(wall.get_closest_point(from));
      if (gap == 0 || across < gap) gap = across;
    }
  return gap;
}

/// Much wider than the slits on both sides of it, which are seen.
bool IsTongue(const FRRibFeature& rib) {
  constexpr double kWider = 1.95;  // no round number, as parts have
  return BothSides(rib, [&](const MOD_FACE& side) {
    const double gap = GapBeside(side, rib);
    return gap > 0 && kWider * gap < ThicknessOf(rib);
  });
}

/// As the leaf of a hinge is.
bool IsMostOfPart(const FRRibFeature& rib, double volumeOfPart) {
  constexpr double kMost = 0.45;
  return LargestFace(rib.GetRibEndFaces()).area(1e-3) * ThicknessOf(rib) > kMost * volumeOfPart;
}

void LeaveOutWhatIsNone(const MOD_BODY& body, AFRList<FRRibFeature*>& ribs) {
  const FacesBySurface allFaces(body, Blends());
  WallsUnder wallsUnder;
  for (const FRRibFeature* rib : ribs)
    for (const FRFACE& top : rib->GetRibShellFaces()) ++wallsUnder[MOD_ENT(top).data()];
  const double volume = VolumeOf(body);
  AFRList<FRRibFeature*> others, kept;
  for (FRRibFeature* rib : ribs)
    (IsMostOfPart(*rib, volume) || IsRemainder(*rib, allFaces) || IsTongue(*rib) || IsStroke(*rib) || IsNeck(*rib) ||
             IsBlock(*rib) || IsArm(*rib, wallsUnder)
         ? others
         : kept)
        .Append(rib);
  RfrCleanupList(others);
  ribs = kept;
}

/// Its sides, and what lies between them.
Faces FacesOf(const FRRibFeature& rib) {
  return rib.GetRibEndFaces().AddUniqueList(OwnCaps(rib));
}

/// Any two sides of a pin may count as its flanks: it is as wide as it's thinnest.
double WidthOf(const FRRibFeature& rib) {
  double width = ThicknessOf(rib);
  if (!IsPin(rib)) return width;
  for (const MOD_FACE side : rib.GetRibEndFaces()) {
    const double foot = FootOf(side, rib);
    if (foot > FR_RESABS) width = std::min(width, foot);
  }
  return width;
}

/// Along which its sides are longest.
MOD_FACE GroundOf(const FRRibFeature& rib) {
  double longest = 0;
  MOD_FACE ground;
  for (const MOD_COEDGE& edge : OuterEdges(rib.GetRibEndFaces())) {
    const double length = edge.edge().length();
    if (length < longest + FR_RESABS || !rib.GetRibSupportFaces().Contains(edge.owner_face_partner())) continue;
    longest = length;
    ground = edge.owner_face_partner();
  }
  return ground;
}

/// What is thicker is no wall but the part itself. The pads under a chip may be as wide as most of it.
double ThickestRib(const MOD_BODY& body) {
  constexpr double kOfAll = 0.25, kWidestPad = 4.9;
  return std::max(kWidestPad, kOfAll * LengthOf(body));
}

/// Of the fork at the end of an arm. With eyes on its prongs the arm can't be looked at alone. What is bent from a
/// strip has none.
Faces PrintForkIn(const Faces& arm, const Part& part) {
  const Faces slot = HollowsIn(arm);
  if (!LiesBetweenWalls(slot) || AreOfOneThickness(slot)) return {};
  part.Print("slot", part.FacesToFill(slot), WidthOf(slot));
  return slot;
}

}  // namespace

FROutcome PrintRibs(Part& part) {
  FRRibControls controls;
  controls.SetMaxAllowedRibThickness(ThickestRib(part.body));
  AFRList<FRRibFeature*> ribs;
  const FROutcome outcome = RfrRecognizeRibs(part.body, ribs, controls);
  LeaveOutWhatIsNone(part.body, ribs);
  const Teeth teeth = TeethAmong(ribs);
  for (const FRRibFeature* rib : ribs) {
    const bool isTooth = !IsPin(*rib) && teeth.Contain(rib);
    const Faces faces = FacesOf(*rib);
    if (isTooth) part.number.Attach(faces, GroundOf(*rib));
    if (isTooth || part.known.Contains(faces[0])) continue;
    part.known.AddUniqueList(faces);
    if (IsArmOfPart(*rib)) continue;
    const bool isBoss = IsBoss(*rib, faces);
    Faces hollows = PrintHollowsInWall(part, faces);
    if (hollows.Count() == 0) hollows = PrintForkIn(faces, part);
    const Faces all = part.blends.WithCorners(Without(faces, hollows), Without(OwnCaps(*rib), hollows));
    part.Print(isBoss ? "boss" : "rib", part.FacesToTakeOff(all), Word("width", WidthOf(*rib)) + HeightOf(faces));
  }
  FRRibSuppressionControls any;
  any.SetAllowSingleSupportFlag(1);
  any.SetAllowSharedFacesFlag(1);
  RfrSuppressRibs(part.body, ribs, any);
  RfrCleanupList(ribs);
  return outcome;
}
