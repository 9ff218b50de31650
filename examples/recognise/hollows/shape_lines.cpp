#include "shape_lines.h"

#include <algorithm>
#include <cmath>

#include "../rooms.h"
#include "../shape_rules.h"

namespace {

/// Out of the feature, for hollows. Where it comes out at both ends, the part's own faces tell which one counts.
FRVector AxisOf(const Shape& shape, const Numbering& number) {
  const AFS& found = *shape.found;
  const FRVector axis = found.is_negative_vol() ? -found.get_axis() : found.get_axis();
  if (!RunsAlong(shape)) return axis;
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
std::string SizesOfNotch(const Shape& notch, bool isSlot) {
  const Mouth mouth = MouthOf(notch), inRound = MouthInRound(notch);
  const double length = notch.found->get_depth();
  if (inRound.area > mouth.area && (isSlot || IsFlatBetweenShoulders(notch)))
    return (isSlot ? WidthOf(notch.faces) : "") + DepthAlong(inRound.out, inRound.depth);
  if (RunsAlong(notch) && mouth.area > 0 && RunsStraight(notch))
    return (isSlot ? Word("width", mouth.area / length) : "") + Word("depth", mouth.depth) + Word("length", length) +
           Word("axis", mouth.out);
  return (isSlot ? WidthOf(notch.faces) : "") + (RunsAlong(notch) ? "" : DepthAlong(mouth.out, mouth.depth));
}

/// Those side by side in a wider slot are seen, and that itself only where it has walls of its own, as the seat of a
/// toothed belt. False if it has none.
bool PrintChannelsIn(const Shape& slot, const Part& part) {
  std::vector<Faces> channels = RoomsIn(slot.faces);
  if (channels.size() < 2) return false;
  Faces seat = slot.faces;
  for (const Faces& channel : channels) seat = Without(seat, channel);
  if (AnyPair(seat, LookAtEachOther)) channels.push_back(seat);
  for (const Faces& channel : channels) part.Print("slot", part.FacesToFill(channel), WidthOf(channel));
  return true;
}

/// Pockets from several sides may run into each other: they have no hollow corner in common. Empty if one of the pieces
/// is no pocket with a mouth of its own.
std::vector<Faces> PocketsThatMeet(const Faces& hollow) {
  std::vector<Faces> pockets;
  for (Faces left = hollow; left.Count() > 0; left = Without(left, pockets.back())) {
    pockets.push_back(GrownFrom(Faces().Append(left[0]), [&](const MOD_COEDGE& edge) {
      return IsHollowCorner(edge) && hollow.Contains(edge.owner_face_partner());
    }));
    if (!LiesBetweenWalls(pockets.back()) || Without(FacesWithMouth(pockets.back()), hollow).Count() == 0) return {};
  }
  return pockets;
}

/// False if it is a single one.
bool PrintPocketsIn(const Faces& hollow, const Part& part) {
  const std::vector<Faces> pockets = PocketsThatMeet(hollow);
  if (pockets.size() < 2) return false;
  for (const Faces& pocket : pockets) part.Print("pocket", part.FacesToFill(pocket), DepthOf(pocket));
  return true;
}

/// Along its walls, also where it opens in a slope. What is known by a wall instead of its floor is measured from its
/// mouth.
std::string SizesOfPocket(const Shape& pocket, const Numbering& number) {
  constexpr double kSteepestSlope = 0.5;  // cosine
  if (pocket.openSides > 0) return SizesOfNotch(pocket, false);
  if (IsPassage(pocket)) return DepthOf(pocket.faces);
  const FRVector axis = AxisOf(pocket, number);
  const Mouth mouth = MouthOf(pocket);
  const bool isAlong = pocket.found->is_through() || mouth.out % axis > kSteepestSlope;
  return isAlong ? DepthAlong(axis, pocket.found->get_depth()) : DepthAlong(mouth.out, mouth.depth);
}

std::string SizesOf(const Shape& hollow, const std::string& kind, const Numbering& number) {
  if (kind != "pocket") return SizesOfNotch(hollow, kind == "slot");
  const auto isLeft = [](const MOD_FACE& face) { return face.is_live(); };  // blends have gone
  const std::string through = DepthOfWindow(Those(hollow.faces, isLeft), AxisOf(hollow, number));
  return through.empty() ? SizesOfPocket(hollow, number) : through;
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

/// The wall of a bore that a slit lets give way: it still goes nearly all the way round. Null for other pockets.
MOD_FACE SlitBoreIn(const Faces& pocket) {
  constexpr double kNearlyAround = 0.9;
  const Faces round = Those(pocket, [](const MOD_FACE& face) { return !face.is_planar(); });
  const std::optional<Cone> cone = round.Count() == 1 && SideOfAxis(round[0]) < 0 ? ConeOf(round[0]) : std::nullopt;
  if (!cone || std::abs(cone->halfAngle) > FR_RESANG || !AnyPair(pocket, LookAtEachOther)) return {};
  const MOD_FACE wall = round[0];
  const double whole = 2 * FR_PI * cone->radius * ExtentOf(PointsAround(wall), cone->axis);
  return wall.area(1e-3) > kNearlyAround * whole ? wall : MOD_FACE();
}

/// A hole and a slot, with a floor in common.
void PrintSlitBore(const MOD_FACE& wall, const Faces& pocket, const Part& part) {
  const Cone bore = *ConeOf(wall);
  const Faces hole = Those(pocket, [&](const MOD_FACE& face) {
    return face == wall || (LiesAcross(bore.axis, face) && !face.find_common_coedge(wall).isNULL());
  });
  const Faces slit = Without(pocket, Faces().Append(wall));
  part.Print("hole", part.FacesOfHole(hole), Word("diameters", 2 * bore.radius) + DepthOf(pocket));
  part.Print("slot", part.FacesToFill(slit), WidthOf(slit));
}

}  // namespace

bool RunsAlong(const Shape& shape) {
  return shape.found->is_through() && shape.feature->get_feature_type() != FEA_HOLE;
}

bool IsPassage(const Shape& shape) {
  return shape.feature->get_feature_type() == FEA_GENERIC_HOLE && shape.found->is_through();
}

void PrintLine(const Shape& shape, const Faces& faces, const Part& part) {
  if (IsSlot(shape) && PrintChannelsIn(shape, part)) return;
  const std::string kind = KindOf(shape);
  if (!shape.found->is_negative_vol()) {
    part.Print(kind, part.FacesToTakeOff(faces), HeightOf(OwnFaces(shape)));
    return;
  }
  if (kind == "pocket" && PrintPocketsIn(faces, part)) return;
  const double diameter = DiameterOf(shape);
  const MOD_FACE slitBore = kind == "pocket" && diameter == 0 ? SlitBoreIn(faces) : MOD_FACE();
  if (!slitBore.isNULL()) return PrintSlitBore(slitBore, faces, part);
  part.Print(diameter > 0 ? "hole" : kind, part.FacesToFill(faces),
             (diameter > 0 ? Word("diameters", diameter) : "") + SizesOf(shape, kind, part.number));
  if (kind == "pocket") PrintNichesIn(faces, part);
}
