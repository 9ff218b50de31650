#include <algorithm>
#include <cmath>
#include <iostream>
#include <string>

#include "../print.h"
#include "../rooms.h"
#include "../shape_rules.h"
#include "fr/afr.h"
#include "neighbourhood.h"
#include "steps.h"

namespace {

/// A slot or step that comes out at both ends has its axis, and what counts as depth, along its run.
bool RunsAlong(const AFS& shape) {
  return shape.is_through() && shape.get_feature()->get_feature_type() != FEA_HOLE;
}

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
bool IsRound(const Shape& shape, const Faces& round) {
  const Faces left = Without(shape.faces, round);
  if (left.Count() == 0 || IsRestOfHole(left)) return true;
  if (!shape.found->is_negative_vol())
    return 2 * left.Count() < shape.faces.Count() || BelongTo(Without(shape.faces, left), left) ||
           (left.Count() < shape.faces.Count() && Without(left, HollowsIn(shape.faces)).Count() == 0);
  if (left.Count() == 1 && shape.faces.Count() > 1) return true;
  return NoneOf(left, IsFlat) && 3 * AreaOf(left) < AreaOf(shape.faces);
}

/// Its walls may wind on their way through the part, so that it is measured by its mouth.
bool IsPassage(const Shape& shape) {
  return shape.feature->get_feature_type() == FEA_GENERIC_HOLE && shape.found->is_through();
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

/// Out of the feature, for hollows. Where it comes out at both ends, the part's own faces tell which one counts.
FRVector AxisOf(const Shape& shape, const Numbering& number) {
  const AFS& found = *shape.found;
  const FRVector axis = found.is_negative_vol() ? -found.get_axis() : found.get_axis();
  if (!RunsAlong(found)) return axis;
  AFREntList<FRCOEDGE> ahead, behind;
  for (const MOD_FACE face : shape.faces) {
    for (const MOD_COEDGE& coedge : OuterEdges(face)) {
      const double along = coedge.owner_face_partner().planar_normal() % axis;
      if (along > 0.5) ahead.Append(coedge);
      if (along < -0.5) behind.Append(coedge);
    }
  }
  return number.ComesFirst(behind, ahead) ? -axis : axis;
}

/// From where it opens. A channel that goes around something, or opens in a round face, has no more than a width.
void PrintSizesOfNotch(const Shape& notch, bool isSlot) {
  const Mouth mouth = MouthOf(notch), inRound = MouthInRound(notch);
  if (isSlot && inRound.area > mouth.area) {
    std::cout << WidthOf(notch.faces) << DepthAlong(inRound.out, inRound.depth) << std::endl;
    return;
  }
  const bool isThrough = RunsAlong(*notch.found);
  if (isThrough && mouth.area > 0 && RunsStraight(notch)) {
    const double length = notch.found->get_depth();
    if (isSlot) std::cout << " width=" << mouth.area / length;
    std::cout << " depth=" << mouth.depth << " length=" << length << " axis=" << Text(mouth.out) << std::endl;
    return;
  }
  if (isSlot) std::cout << WidthOf(notch.faces);
  if (!isThrough) std::cout << DepthAlong(mouth.out, mouth.depth);
  std::cout << std::endl;
}

/// The bore into which a slit leads: wider than that, it belongs to a hole of its own. The round end of a slot is as
/// wide as this.
Faces BoreIn(const Shape& slot, const Faces& round) {
  constexpr double kWider = 1.05;
  Faces bore;
  if (!IsSlot(slot) || !RunsAlong(*slot.found)) return bore;
  const double width = MouthOf(slot).area / slot.found->get_depth();
  for (const MOD_FACE face : slot.faces)
    if (round.Contains(face) && SideOfAxis(face) < 0 && 2 * ConeOf(face)->radius > kWider * width) bore.Append(face);
  return slot.faces.Count() > bore.Count() + 1 ? bore : Faces();
}

/// From its mouth to where it opens into the bore.
void PrintSlit(const Shape& slit, const Faces& walls, const Part& part) {
  const Mouth mouth = MouthOf(slit);
  const double length = slit.found->get_depth();
  std::cout << "slot faces=" << part.FacesToFill(walls) << " width=" << mouth.area / length
            << " depth=" << ExtentOf(PointsAround(walls), mouth.out) << " length=" << length
            << " axis=" << Text(mouth.out) << std::endl;
}

/// Those side by side in a wider slot are seen, rather than that. False if it has none.
bool PrintChannelsIn(const Shape& slot, const Part& part) {
  const std::vector<Faces> channels = RoomsIn(slot.faces);
  if (channels.size() < 2) return false;
  for (const Faces& channel : channels)
    std::cout << "slot faces=" << part.FacesToFill(channel) << WidthOf(channel) << std::endl;
  return true;
}

/// Along its walls, also where it opens in a slope. What is known by a wall instead of its floor is measured from its
/// mouth.
void PrintSizesOfPocket(const Shape& pocket, const Numbering& number) {
  if (IsPassage(pocket)) {
    std::cout << DepthOf(pocket.faces) << std::endl;
    return;
  }
  constexpr double kSteepestSlope = 0.5;  // cosine
  const FRVector axis = AxisOf(pocket, number);
  const Mouth mouth = MouthOf(pocket);
  if (pocket.found->is_through() || mouth.out % axis > kSteepestSlope)
    std::cout << DepthAlong(axis, pocket.found->get_depth()) << std::endl;
  else
    std::cout << DepthAlong(mouth.out, mouth.depth) << std::endl;
}

/// Of a recess that is round but for slivers, as where a strip is inlaid in its wall. 0 for others: what is wholly
/// round and was no hole went around a hub.
double DiameterOf(const Shape& pocket) {
  constexpr double kSame = 0.01, kMost = 0.95;
  const MOD_FACE floor = LargestFace(pocket.faces);
  if (!pocket.found->is_negative_vol() || pocket.openSides > 0 || !floor.is_planar()) return 0;
  double border = 0, arcs = 0, radius = 0;
  FRPosition middle;
  for (const MOD_COEDGE& coedge : OuterEdges(floor)) {
    FRPosition centre;
    FRUnitVector axis;
    double own = 0;
    border += coedge.edge().length();
    if (!IsHollowCorner(coedge) || !coedge.edge().getAnalyticCircleParams(centre, axis, own)) continue;
    if (radius == 0) middle = centre;
    if (radius == 0) radius = own;
    if (std::abs(own - radius) + centre.distance(middle) < kSame * radius) arcs += coedge.edge().length();
  }
  return arcs > kMost * border && arcs < border - FR_KERN_RESABS ? 2 * radius : 0;
}

void Print(const Shape& shape, const Faces& faces, const Part& part) {
  if (IsSlot(shape) && PrintChannelsIn(shape, part)) return;
  const AFS& found = *shape.found;
  const std::string kind = KindOf(shape);
  const double diameter = DiameterOf(shape);
  std::cout << (diameter > 0 ? "hole" : kind)
            << " faces=" << (found.is_negative_vol() ? part.FacesToFill(faces) : part.number(faces));
  if (diameter > 0) std::cout << " diameters=" << diameter;
  if (!found.is_negative_vol())
    std::cout << HeightOf(OwnFaces(shape)) << std::endl;
  else if (shape.openSides > 0 || kind == "slot")
    PrintSizesOfNotch(shape, kind == "slot");
  else
    PrintSizesOfPocket(shape, part.number);
  if (kind == "pocket") PrintNichesIn(faces, part.number);
}

void Print(const WholePocket& pocket, const Part& part) {
  Faces faces = pocket.faces;
  part.blends.AddThoseBetween(faces, true);
  std::cout << "pocket faces=" << part.FacesToFill(faces) << DepthOf(pocket.faces) << std::endl;
  PrintNichesIn(pocket.faces, part.number);
}

void PrintWhole(const std::vector<const Shape*>& parts, const Part& part, const Neighbourhood& all) {
  const MOD_FACE floor = LargestFace(Without(parts[0]->faces, Without(parts[0]->faces, parts[1]->faces)));
  Faces faces;
  double depth = HeightOver(floor, parts[0]->faces);
  for (const Shape* part : parts) {
    faces.AddUniqueList(all.WithCorners(*part));
    depth = std::min(depth, HeightOver(floor, part->faces));
  }
  std::cout << "slot faces=" << part.FacesToFill(faces) << WidthOf(faces) << DepthAlong(floor.planar_normal(), depth)
            << std::endl;
}

/// On one side of it the piece was joined to the part: that face is new, and has no number.
bool RunsDownToFoot(const Shape& shape, const Numbering& number) {
  return AnyOf(shape.faces, [&](const MOD_FACE& wall) {
    return AnyOf(OuterEdges(wall), [&](const MOD_COEDGE& edge) {
      Faces beyond;
      beyond.Append(edge.owner_face_partner());
      return number(beyond).empty();
    });
  });
}

/// Wider than the piece is thick there, as between the strokes of a raised letter. What a bore left that ran through
/// the top counts as well: a saddle is half a round.
bool IsBayOfOutline(const Shape& shape, const Numbering& number) {
  constexpr double kShallow = 0.4;
  if (!RunsAlong(*shape.found) || shape.openSides == 0) return false;
  const double thickness = shape.found->get_depth();
  const Mouth mouth = MouthOf(shape);
  const bool isArc = shape.faces.Count() == 1 && mouth.depth < kShallow * mouth.area / thickness;
  return (isArc || RunsDownToFoot(shape, number)) && mouth.area > thickness * thickness;
}

/// What is cut off at its foot or leaves little of the piece is its outline, as where a lead bends or a pin gets
/// thinner. As long as it is wide, it is a seat on an arm.
bool IsLedgeAtTop(const Shape& step, double pieceVolume, const Numbering& number) {
  constexpr double kSmall = 0.2, kMost = 0.7, kWidest = 2;
  const double length = step.found->get_depth(), width = LargestFace(step.faces).area(1e-3) / length;
  const bool isSeat = RunsAlong(*step.found) && width < kWidest * length && !AreOfOneThickness(step.faces);
  return step.faces.Count() > 1 && step.volume < (isSeat ? kMost : kSmall) * pieceVolume &&
         !RunsDownToFoot(step, number);
}

/// False for a hollow, or a boss of which more is seen than of what is around it.
bool PrintLedgeAlong(const Shape& boss, double partVolume, const Part& part) {
  if (boss.found->is_negative_vol()) return false;
  Faces ledge = LedgeAlong(OwnFaces(boss), partVolume);
  if (ledge.Count() == 0) return false;
  part.blends.AddThoseBetween(ledge, false);
  std::cout << "step faces=" << part.number(ledge) << std::endl;
  return true;
}

/// Round bosses on an arm are bosses of their own.
Faces WholeShape(const Shape& shape, const Neighbourhood& all, const Blends& blends, const Faces& round) {
  if (!shape.found->is_negative_vol()) return Without(all.WithCorners(shape), round);
  return IsStep(shape) ? StepRoundCorners(shape, all, blends) : all.WithLayers(shape);
}

/// Only a corner of them is walled in, so that they look like a bend in the outline.
void PrintStepsBeyondNecks(const Faces& step, const std::vector<Shape>& outlines, const Part& part) {
  for (const Shape& outline : outlines) {
    const MOD_FACE floor = IsStep(outline) ? FloorBeyondNeck(step, outline.faces) : MOD_FACE();
    if (floor.isNULL()) continue;
    Faces faces = outline.faces;
    faces.AddUnique(floor);
    Print(outline, faces, part);
  }
}

/// Their holes and bosses have been printed. A boss leaves its faces to others: its other wall may be that of a slit.
void PrintFlatsOf(const Shape& round, const Numbering& number, Faces& printed) {
  if (round.found->is_negative_vol())
    printed.AddUniqueList(round.faces);
  else
    std::cout << FlatsIn(round.faces, number) << std::flush;
}

/// The same but for its rounds, and for walls of what stands in it, which have been printed.
bool IsMostOf(const WholePocket& pocket, const Shape& hollow, const Faces& known, const Blends& blends) {
  const Faces left = Without(hollow.faces, pocket.faces);
  return 2 * AreaOf(Without(hollow.faces, left)) > AreaOf(pocket.faces) &&
         AllOf(left, [&](const FRFACE& face) { return known.Contains(face) || blends.Contain(face); });
}

Faces FacesOf(const std::vector<WholePocket>& pockets) {
  Faces faces;
  for (const WholePocket& pocket : pockets) faces.AddUniqueList(pocket.faces);
  return faces;
}

/// Has been printed with one of them, whose faces are known together.
bool IsPieceOf(const std::vector<WholePocket>& pockets, const Faces& whole, const Shape& shape, const Faces& round,
               const Blends& blends) {
  return shape.found->is_negative_vol() &&
         (Without(shape.faces, whole).Count() == 0 ||
          AnyOf(pockets, [&](const WholePocket& pocket) { return IsMostOf(pocket, shape, round, blends); }));
}

/// Features that others cut into are only found by the extractors that are off at first.
void LookForCutFeatures() {
  for (const AFR_CONTROL_TYPE control :
       {AFR_CONTROL_NEW_VIRTUAL_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GEN_THRU_FEATURE_TYPE_PREFERENCE,
        AFR_CONTROL_VIRTUAL_THRU_HOLE_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GENERIC_BLIND_HOLE_FEATURE_TYPE_PREFERENCE,
        AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE})
    afr_set_control_state(control, 1);
  // The rules here judge by the faces as they are: where one is in pieces, each may belong to another feature.
  afr_set_control_state(AFR_CONTROL_ALLOW_REMOVE_REDUNDANT_TOPOLOGY, 0);
}

/// What the library finds on a body, while it lives.
class FoundShapes {
 public:
  explicit FoundShapes(const Part& part) {
    LookForCutFeatures();
    const int count = afr_recog_atomic_features(part.body, m_rest, m_set);
    for (int i = 0; i < count; ++i)
      m_shapes.emplace_back(*static_cast<const FEAT_SET*>(m_set)->get_afs(i), part.blends);
  }
  ~FoundShapes() { afr_delete_atomic_features(m_set); }
  FoundShapes(const FoundShapes&) = delete;
  FoundShapes& operator=(const FoundShapes&) = delete;

  const std::vector<Shape>& Get() const { return m_shapes; }
  /// The body without them.
  const FRBODY& Rest() const { return m_rest; }

 private:
  FRBODY m_rest;
  void* m_set = nullptr;
  std::vector<Shape> m_shapes;
};

}  // namespace

void PrintFormFeatures(Part& part) {
  const Faces& round = part.known;
  const FoundShapes found(part);
  const double partVolume = VolumeOf(part.body);
  Faces printed = round, openAir, besideBores;
  std::vector<Shape> shapes, outlines;
  for (const Shape& shape : found.Get()) {
    if (IsRound(shape, round))
      PrintFlatsOf(shape, part.number, printed);
    else if (IsOpenAir(shape))
      openAir.AddUniqueList(shape.faces);
    else if (IsMostlyBore(shape, round))
      besideBores.AddUniqueList(shape.faces);
    else if (!ShowsByMouth(shape) && !IsFilm(shape))
      (IsOutline(shape, partVolume) ? outlines : shapes).push_back(shape);
  }
  const Neighbourhood all(shapes);
  const std::vector<WholePocket> pockets = PocketsInPieces(part.body, all, round);
  for (const WholePocket& pocket : pockets) Print(pocket, part);
  const Faces whole = FacesOf(pockets);
  printed.AddUniqueList(whole);
  std::vector<const Shape*> known;
  for (const Shape& shape : shapes) {
    if (IsPieceOf(pockets, whole, shape, round, part.blends)) continue;
    const bool isPiece = all.IsPieceOfAnother(shape) || all.IsNamedWithAnother(shape);
    const bool isGroove = shape.found->is_negative_vol() && OpensIntoBore(Without(shape.faces, round), round);
    if (!isPiece || shape.faces.Count() == 1) printed.AddUniqueList(all.WithCorners(shape)).AddUniqueList(shape.faces);
    if (isPiece || isGroove || std::count(known.begin(), known.end(), &shape) > 0) continue;
    if (PrintLedgeAlong(shape, partVolume, part)) continue;
    const std::vector<const Shape*> parts = all.PartsOfSlot(shape);
    if (parts.size() > 1) {
      PrintWhole(parts, part, all);
      known.insert(known.end(), parts.begin(), parts.end());
      continue;
    }
    const Faces faces = WholeShape(shape, all, part.blends, round);
    if (const Faces bore = BoreIn(shape, round); bore.Count() > 0)
      PrintSlit(shape, Without(faces, bore), part);
    else
      Print(shape, faces, part);
    if (IsStep(shape)) PrintStepsBeyondNecks(faces, outlines, part);
  }
  printed.AddUniqueList(PrintChamfersBesideSlots(part, found.Rest()));
  for (const MOD_FACE face : besideBores)
    if (face.is_planar()) printed.Remove(face);  // a floor may be that of the bore and of what opens into it
  PrintOpenHollows(part, printed, openAir.AddUniqueList(besideBores));
}

Faces PrintHollowsIn(Part& piece) {
  const FoundShapes found(piece);
  const double volume = VolumeOf(piece.body);
  std::vector<Shape> shapes;
  for (const Shape& shape : found.Get()) {
    if (piece.number(shape.faces).empty()) continue;  // where it was cut off
    const bool isHollow = shape.found->is_negative_vol() && (IsStep(shape) ? IsLedgeAtTop(shape, volume, piece.number)
                                                                           : !IsBayOfOutline(shape, piece.number));
    if (isHollow) shapes.push_back(shape);
  }
  const Neighbourhood all(shapes);
  for (const Shape& shape : shapes) {
    const Faces faces = WholeShape(shape, all, piece.blends, {});
    piece.known.AddUniqueList(faces);
    Print(shape, faces, piece);
  }
  return piece.known;
}
