#include <algorithm>
#include <cmath>
#include <string>

#include "../print.h"
#include "../rooms.h"
#include "../shape_rules.h"
#include "found_shapes.h"
#include "neighbourhood.h"
#include "shape_lines.h"
#include "steps.h"

namespace {

/// Nothing but ends of round walls and pieces of them, as on a post that leans on the walls of a box.
bool BelongTo(const Faces& round, const Faces& faces) {
  return AllOf(faces, [&](const MOD_FACE& face) {
    const std::optional<Cone> own = ConeOf(face);
    return AnyOf(round, [&](const MOD_FACE& wall) {
      const std::optional<Cone> cone = ConeOf(wall);
      if (!cone || (!own && !face.is_planar())) return false;
      return AreParallel(own ? own->axis : face.planar_normal(), cone->axis);
    });
  });
}

/// Has been printed as a hole or boss, or as the holes that make up a bent bore: only its bends are left. One face more
/// is a flat side of the hole, or the ground between bosses. True as well for what has no face of the part at all.
bool IsRound(const Shape& shape, const Faces& round, const Blends& blends) {
  const Faces left = Without(shape.faces, round);
  if (left.Count() == 0 || IsRestOfHole(left)) return true;
  if (!shape.found->is_negative_vol()) {
    const Faces own = Those(shape.faces, [&](const MOD_FACE& face) { return !blends.Contain(face); });
    return 2 * Without(own, round).Count() < own.Count() || BelongTo(Without(shape.faces, left), left) ||
           (left.Count() < shape.faces.Count() && Without(left, HollowsIn(shape.faces)).Count() == 0);
  }
  if (left.Count() == 1 && shape.faces.Count() > 1) return true;
  return NoneOf(left, IsFlat) && 3 * AreaOf(left) < AreaOf(shape.faces);
}

/// What opens in a face is looked for there, as open hollows are. Without a flat wall it would pass for a hole, but one
/// may be as oval as it likes.
bool ShowsByMouth(const Shape& shape) {
  return IsPassage(shape) && AnyOf(shape.faces, [](const MOD_FACE& wall) { return wall.is_planar(); });
}

/// What opens into a bore may have been found as one winding hollow with it. Once the bore is printed, only what opens
/// elsewhere is left to see. Where the bore is the smaller part, it is no more than the way into a chamber.
bool IsMostlyBore(const Shape& shape, const Faces& round) {
  if (!shape.found->is_negative_vol() || shape.feature->get_feature_type() != FEA_GENERIC_HOLE) return false;
  const Faces bore =
      Those(shape.faces, [&](const MOD_FACE& wall) { return round.Contains(wall) && SideOfAxis(wall) < 0; });
  return 2 * AreaOf(bore) > AreaOf(shape.faces);
}

/// What the library finds, by what a person makes of it.
struct Sorted {
  std::vector<Shape> features, outlines;
  Faces printed, openAir, besideBores;
};

/// The corner that a blend takes off, where the blend couldn't be removed.
bool IsBlend(const Shape& shape, const Blends& blends) {
  return AllOf(shape.faces, [&](const MOD_FACE& face) { return blends.Contain(face); });
}

/// What leans on nothing but round bosses is the arm or the web that carries them. A thread goes around its boss.
bool CarriesBosses(const Shape& shape, const Faces& round) {
  if (shape.found->is_negative_vol()) return false;
  const auto isFoot = [&](const MOD_COEDGE& edge) {
    return IsHollowCorner(edge) && !shape.faces.Contains(edge.owner_face_partner());
  };
  const auto isBeside = [&](const MOD_COEDGE& foot) {
    const MOD_FACE boss = foot.owner_face_partner();
    return SideOfAxis(boss) > 0 && round.Contains(boss) &&
           boss.normal(foot.start_pos()) % boss.normal(foot.mid_pos()) > 0;
  };
  const std::vector<MOD_COEDGE> edges = OuterEdges(shape.faces);
  return AnyOf(edges, isFoot) && AllOf(edges, [&](const MOD_COEDGE& edge) { return !isFoot(edge) || isBeside(edge); });
}

/// Holes and bosses have been printed, but for the flats in these. A boss leaves its faces to others: its other wall
/// may be that of a slit.
Sorted SortedShapes(const FoundShapes& found, const Part& part) {
  const double partVolume = VolumeOf(part.body);
  Sorted sorted;
  sorted.printed = part.known;
  for (const Shape& shape : found.Get()) {
    if (CarriesBosses(shape, part.known)) continue;
    const bool isRound = IsRound(shape, part.known, part.blends);
    if (isRound && !shape.found->is_negative_vol())
      part.Print(FlatsIn(shape.faces, part.number));
    else if (isRound || IsBlend(shape, part.blends))
      sorted.printed.AddUniqueList(shape.faces);
    else if (IsOpenAir(shape))
      sorted.openAir.AddUniqueList(shape.faces);
    else if (IsMostlyBore(shape, part.known))
      sorted.besideBores.AddUniqueList(shape.faces);
    else if (!ShowsByMouth(shape) && !IsFilm(shape))
      (IsOutline(shape, partVolume) ? sorted.outlines : sorted.features).push_back(shape);
  }
  return sorted;
}

void Print(const WholePocket& pocket, const Part& part) {
  Faces faces = pocket.faces;
  part.blends.AddThoseBetween(faces, true);
  part.Print("pocket", part.FacesToFill(faces), DepthOf(pocket.faces));
  PrintNichesIn(pocket.faces, part);
}

Faces FacesOf(const std::vector<WholePocket>& pockets) {
  Faces faces;
  for (const WholePocket& pocket : pockets) faces.AddUniqueList(pocket.faces);
  return faces;
}

/// Has been printed with one of them, whose faces are known together, or is most of one.
bool IsPieceOf(const std::vector<WholePocket>& pockets, const Faces& whole, const Shape& shape) {
  const auto isMostOf = [&](const WholePocket& pocket) {
    const Faces left = Without(shape.faces, pocket.faces);
    return 2 * AreaOf(Without(shape.faces, left)) > AreaOf(pocket.faces);
  };
  return shape.found->is_negative_vol() && (Without(shape.faces, whole).Count() == 0 || AnyOf(pockets, isMostOf));
}

/// A slot that something parts.
void PrintWhole(const std::vector<const Shape*>& parts, const Part& part, const Neighbourhood& all) {
  const MOD_FACE floor = LargestFace(Without(parts[0]->faces, Without(parts[0]->faces, parts[1]->faces)));
  Faces faces;
  double depth = HeightOver(floor, parts[0]->faces);
  for (const Shape* part : parts) {
    faces.AddUniqueList(all.WithCorners(*part));
    depth = std::min(depth, HeightOver(floor, part->faces));
  }
  part.Print("slot", part.FacesToFill(faces), WidthOf(faces) + DepthAlong(floor.planar_normal(), depth));
}

/// The bore into which a slit leads: wider than that, it belongs to a hole of its own. The round end of a slot is as
/// wide as this.
Faces BoreIn(const Shape& slot, const Faces& round) {
  constexpr double kWider = 1.05;
  Faces bore;
  if (!IsSlot(slot) || !RunsAlong(slot)) return bore;
  const double width = MouthOf(slot).area / slot.found->get_depth();
  for (const MOD_FACE face : slot.faces)
    if (round.Contains(face) && SideOfAxis(face) < 0 && 2 * ConeOf(face)->radius > kWider * width) bore.Append(face);
  return slot.faces.Count() > bore.Count() + 1 ? bore : Faces();
}

/// From its mouth to where it opens into the bore.
void PrintSlit(const Shape& slit, const Faces& walls, const Part& part) {
  const Mouth mouth = MouthOf(slit);
  const double length = slit.found->get_depth();
  part.Print("slot", part.FacesToFill(walls),
             Word("width", mouth.area / length) + Word("depth", ExtentOf(PointsAround(walls), mouth.out)) +
                 Word("length", length) + Word("axis", mouth.out));
}

/// False for a hollow, or a boss of which more is seen than of what is around it.
bool PrintLedgeAlong(const Shape& boss, double partVolume, const Part& part) {
  if (boss.found->is_negative_vol()) return false;
  Faces ledge = LedgeAlong(OwnFaces(boss), partVolume);
  if (ledge.Count() == 0) return false;
  part.blends.AddThoseBetween(ledge, false);
  part.Print("step", ledge);
  return true;
}

/// A slot in the end of an arm, such as a fork's, is a feature of its own, and is left to be looked for.
Faces WithoutSlots(const Faces& boss) {
  const Faces hollows = HollowsIn(boss);
  return LiesBetweenWalls(hollows) ? Without(boss, hollows) : boss;
}

Faces FacesKnownWith(const Shape& shape, const Neighbourhood& all) {
  if (!shape.found->is_negative_vol()) return WithoutSlots(shape.faces);
  return all.WithCorners(shape).AddUniqueList(shape.faces);
}

/// Round bosses on an arm are bosses of their own.
Faces WholeShape(const Shape& shape, const Neighbourhood& all, const Blends& blends, const Faces& round) {
  if (!shape.found->is_negative_vol()) return WithoutSlots(Without(all.WithCorners(shape), round));
  return IsStep(shape) ? StepRoundCorners(shape, all, blends) : all.WithLayers(shape);
}

/// Only a corner of them is walled in, so that they look like a bend in the outline.
void PrintStepsBeyondNecks(const Faces& step, const std::vector<Shape>& outlines, const Part& part) {
  for (const Shape& outline : outlines) {
    const MOD_FACE floor = IsStep(outline) ? FloorBeyondNeck(step, outline.faces) : MOD_FACE();
    if (floor.isNULL()) continue;
    Faces faces = outline.faces;
    faces.AddUnique(floor);
    PrintLine(outline, faces, part);
  }
}

void PrintFeature(const Shape& shape, const Neighbourhood& all, const std::vector<Shape>& outlines, const Part& part) {
  if (PrintLedgeAlong(shape, VolumeOf(part.body), part)) return;
  const std::vector<const Shape*> parts = all.PartsOfSlot(shape);
  if (parts.size() > 1) {
    if (*std::min_element(parts.begin(), parts.end()) == &shape) PrintWhole(parts, part, all);
    return;
  }
  const Faces faces = WholeShape(shape, all, part.blends, part.known), bore = BoreIn(shape, part.known);
  if (const Faces lip = IsStep(shape) ? LipBeside(faces) : Faces(); lip.Count() > 0) {
    part.Print("boss", part.FacesToTakeOff(lip), HeightOf(lip));
    return;
  }
  bore.Count() > 0 ? PrintSlit(shape, Without(faces, bore), part) : PrintLine(shape, faces, part);
  if (IsStep(shape)) PrintStepsBeyondNecks(faces, outlines, part);
}

}  // namespace

void PrintFormFeatures(Part& part) {
  const FoundShapes found(part);
  Sorted sorted = SortedShapes(found, part);
  const Neighbourhood all(sorted.features);
  const std::vector<WholePocket> pockets = PocketsInPieces(part.body, all, part.known);
  for (const WholePocket& pocket : pockets) Print(pocket, part);
  const Faces whole = FacesOf(pockets);
  Faces& printed = sorted.printed.AddUniqueList(whole);
  for (const Shape& shape : sorted.features) {
    if (IsPieceOf(pockets, whole, shape) || all.IsWhereOthersMeet(shape, whole)) continue;
    const bool isPiece = all.IsPieceOfAnother(shape) || all.IsNamedWithAnother(shape);
    const bool isGroove = shape.found->is_negative_vol() && OpensIntoBore(Without(shape.faces, part.known), part.known);
    if (!isPiece || shape.faces.Count() == 1) printed.AddUniqueList(FacesKnownWith(shape, all));
    if (!isPiece && !isGroove) PrintFeature(shape, all, sorted.outlines, part);
  }
  printed.AddUniqueList(PrintChamfersBesideSlots(part, found.Rest()));
  for (const MOD_FACE face : sorted.besideBores)
    if (face.is_planar()) printed.Remove(face);  // a floor may be that of the bore and of what opens into it
  PrintOpenHollows(part, printed, sorted.openAir.AddUniqueList(sorted.besideBores));
}
