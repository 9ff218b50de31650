#include <algorithm>
#include <cmath>
#include <sstream>

#include "../print.h"
#include "../rooms.h"

// Slots of one depth that cross or branch leave blocks standing between them. As long as more stands than was cut,
// nobody calls these bosses. Other slots would go with the screw or the thin wall that they are cut into.

namespace {

struct Wall {
  /// Up to the mouth: that of a T slot is narrower, under lips on both sides.
  Faces Sides() const {
    Faces sides = necks;
    sides.AddUniqueList(lips).AddUnique(face);
    return sides;
  }

  MOD_FACE face;
  FRPosition foot;
  FRUnitVector out;  // over the floor
  double length;
  Faces lips = {}, necks = {};  // in pieces where another slot crosses
};

struct Slot {
  std::vector<Wall> walls;
  double width;
};

void FindLips(Wall& wall, const FRUnitVector& up) {
  for (const MOD_COEDGE& top : OuterEdges(wall.face)) {
    const MOD_FACE lip = top.owner_face_partner();
    if (!IsHollowCorner(top) || !LooksTo(-up, lip)) continue;
    for (const MOD_COEDGE& rim : EdgesOf(lip)) {
      const MOD_FACE neck = rim.owner_face_partner();
      if (IsHollowCorner(rim) || !LooksTo(wall.out, neck)) continue;
      wall.lips.AddUnique(lip);
      wall.necks.AddUnique(neck);
    }
  }
}

std::vector<Wall> WallsAround(const MOD_FACE& floor) {
  const FRUnitVector up = floor.planar_normal();
  std::vector<Wall> walls;
  for (const MOD_COEDGE& coedge : EdgesOf(floor)) {
    const MOD_FACE face = coedge.owner_face_partner();
    if (!IsSharpCorner(coedge) || !face.is_planar()) continue;
    const FRUnitVector normal = face.planar_normal();
    walls.push_back({face, coedge.mid_pos(), (normal - up * (normal % up)).normalize(), coedge.edge().length()});
    FindLips(walls.back(), up);
  }
  return walls;
}

/// From a wall straight to the other's line; 0 unless they look at each other.
double GapBetween(const Wall& wall, const Wall& other) {
  const double gap = (other.foot - wall.foot) % wall.out;
  return wall.out % other.out < -0.999 && gap > FR_RESABS ? gap : 0;
}

double GapAcross(const Wall& wall, const std::vector<Wall>& walls) {
  double nearest = 0;
  for (const Wall& other : walls) {
    const double gap = GapBetween(wall, other);
    if (gap > 0 && (nearest == 0 || gap < nearest)) nearest = gap;
  }
  return nearest;
}

/// The walls on the line of one, and those across from them.
Slot SlotAlong(const Wall& wall, const std::vector<Wall>& walls) {
  Slot slot{{}, GapAcross(wall, walls)};
  for (const Wall& other : walls) {
    const bool isInLine = other.out % wall.out > 0.999 && std::abs((other.foot - wall.foot) % wall.out) < FR_RESABS;
    if (isInLine || (slot.width > 0 && std::abs(GapBetween(wall, other) - slot.width) < FR_RESABS))
      slot.walls.push_back(other);
  }
  return slot;
}

double LengthOf(const Slot& slot) {
  double length = 0;
  for (const Wall& wall : slot.walls) length += wall.length / 2;  // of two sides
  return length;
}

std::vector<Slot> SlotsIn(const std::vector<Wall>& walls) {
  constexpr double kShortest = 2;  // widths
  std::vector<Slot> slots;
  Faces known;
  for (const Wall& wall : walls) {
    if (known.Contains(wall.face)) continue;
    const Slot slot = SlotAlong(wall, walls);
    const bool isNarrow =
        AllOf(slot.walls, [&](const Wall& other) { return GapAcross(other, walls) > slot.width - FR_RESABS; });
    if (slot.width == 0 || !isNarrow || LengthOf(slot) < kShortest * slot.width) continue;
    slots.push_back(slot);
    for (const Wall& other : slot.walls) known.Append(other.face);
  }
  return slots;
}

double HeightOf(const Wall& wall, const FRUnitVector& up) {
  double height = 0;
  for (const MOD_COEDGE& edge : EdgesOf(wall.Sides())) height = std::max(height, (edge.start_pos() - wall.foot) % up);
  return height;
}

/// Its rim leads along all the walls: they were cut into it.
bool IsCutBy(const std::vector<Wall>& walls, const MOD_FACE& side) {
  const std::vector<MOD_COEDGE> rim = OuterEdges(side);
  return AllOf(walls, [&](const Wall& wall) {
    return AnyOf(rim, [&](const MOD_COEDGE& coedge) { return coedge.owner_face_partner() == wall.face; });
  });
}

/// A cut through a thin wall, which else would be a rib together with all that is cut into it.
bool IsSlit(const std::vector<Wall>& walls, const MOD_FACE& floor) {
  constexpr double kDeep = 1.95;  // no round number, as parts have
  if (walls.size() != 2) return false;
  const double width = GapBetween(walls[0], walls[1]), run = walls[0].length;
  const double depth = std::min(HeightOf(walls[0], floor.planar_normal()), HeightOf(walls[1], floor.planar_normal()));
  if (width == 0 || depth < kDeep * std::max(width, run)) return false;
  MODENT_LIST sides;
  floor.get_adjacent_faces(sides);
  return std::count_if(sides.begin(), sides.end(), [&](const MOD_FACE& side) { return IsCutBy(walls, side); }) == 2;
}

/// The head of a screw may fill the bore that it sits in: a slot in it ends at the wall of that, which goes on above.
Faces BoreAround(const MOD_FACE& floor, const std::vector<Wall>& walls) {
  const FRUnitVector up = floor.planar_normal();
  double top = 0;
  for (const Wall& wall : walls) top = std::max(top, HeightOf(wall, up));
  Faces bore;
  for (const MOD_COEDGE& coedge : OuterEdges(floor)) {
    const MOD_FACE beyond = coedge.owner_face_partner();
    if (SideOfAxis(beyond) < 0 && HeightOf({beyond, coedge.mid_pos(), up, 0}, up) > top + FR_RESABS)
      bore.AddUnique(beyond);
  }
  return bore;
}

/// Else they are a pocket, whatever its shape.
bool ComesOut(const MOD_FACE& floor) {
  return AnyOf(OuterEdges(floor), IsSharpEdge);
}

bool DoCross(const std::vector<Slot>& slots) {
  return AnyOf(slots, [&](const Slot& slot) { return !AreParallel(slot.walls[0].out, slots[0].walls[0].out); });
}

/// The slot of a screw, which would go with its head.
bool LiesInRound(const MOD_FACE& floor) {
  return AllOf(OuterEdges(floor), [](const MOD_COEDGE& coedge) {
    const MOD_FACE beyond = coedge.owner_face_partner();
    return IsSharpCorner(coedge) || (!beyond.is_planar() && Bulges(beyond));
  });
}

std::vector<Slot> SlotsOver(const MOD_FACE& floor, const std::vector<Wall>& walls) {
  if (IsSlit(walls, floor)) return {{walls, GapBetween(walls[0], walls[1])}};
  const std::vector<Slot> slots = SlotsIn(walls);
  const bool isCrossedAbove =  // a T slot, by one that doesn't reach its floor
      AnyOf(walls, [](const Wall& wall) { return wall.necks.Count() > 1; });
  return DoCross(slots) || LiesInRound(floor) || isCrossedAbove ? slots : std::vector<Slot>();
}

bool MeetInCorner(const Slot& slot, const Slot& other) {
  return AnyOf(slot.walls, [&](const Wall& wall) {
    return AnyOf(EdgesOf(wall.face), [&](const MOD_COEDGE& coedge) {
      return IsSharpCorner(coedge) &&
             AnyOf(other.walls, [&](const Wall& next) { return next.face == coedge.owner_face_partner(); });
    });
  });
}

/// A slot that goes round corners is one. Where slots cross, all corners stand out.
std::vector<Slot> WithBendsJoined(std::vector<Slot> slots) {
  for (std::size_t i = 0; i < slots.size(); ++i) {
    for (std::size_t j = i + 1; j < slots.size();) {
      if (!MeetInCorner(slots[i], slots[j])) {
        ++j;
        continue;
      }
      slots[i].walls.insert(slots[i].walls.end(), slots[j].walls.begin(), slots[j].walls.end());
      slots.erase(slots.begin() + j);
      j = i + 1;
    }
  }
  return slots;
}

/// By the faces around the walls that look where the floor does.
double AreaLeftStanding(const std::vector<Slot>& slots, const FRUnitVector& up) {
  Faces tops;
  for (const Slot& slot : slots)
    for (const Wall& wall : slot.walls)
      for (const MOD_COEDGE& edge : EdgesOf(wall.Sides())) {
        const MOD_FACE top = edge.owner_face_partner();
        if (LooksTo(up, top) && (top.get_point_on_face() - wall.foot) % up > FR_RESABS) tops.AddUnique(top);
      }
  return AreaOf(tops);
}

/// The floor, and all that rises from it.
Faces HollowOver(const MOD_FACE& floor, const std::vector<Wall>& walls) {
  Faces hollow;
  hollow.Append(floor);
  for (const MOD_COEDGE& coedge : EdgesOf(floor))
    if (IsSharpCorner(coedge)) hollow.AddUnique(coedge.owner_face_partner());
  for (const Wall& wall : walls) hollow.AddUniqueList(wall.Sides());
  return hollow;
}

/// Of its mouth.
double WidthOf(const Slot& slot) {
  double width = slot.width;
  for (const Wall& wall : slot.walls)
    for (const MOD_FACE neck : wall.necks)
      width = std::min(width, slot.width - 2 * ((neck.get_point_on_face() - wall.foot) % wall.out));
  return width;
}

/// Its walls with the floor, and those at its ends.
Faces FacesOf(const Slot& slot, const std::vector<Slot>& slots, const Faces& hollow) {
  Faces ends = hollow, faces;
  for (const Slot& any : slots)
    for (const Wall& wall : any.walls)
      for (const FRFACE& side : wall.Sides()) ends.Remove(side);
  for (const Wall& wall : slot.walls) faces.AddUniqueList(wall.Sides());
  for (const Wall& wall : slot.walls) {
    MODENT_LIST around;
    wall.face.get_adjacent_faces(around);
    for (const MOD_FACE beyond : around)
      if (ends.Contains(beyond)) faces.AddUnique(beyond);
  }
  return faces;
}

/// Slots that are less deep end in the walls of the deeper ones, which can't be filled alone then.
std::vector<Faces> ShallowOnesInto(const Faces& hollow, const MOD_FACE& floor) {
  const auto isDeep = [&](const FRFACE& face) { return hollow.Contains(face); };
  std::vector<Faces> channels;
  Faces known = hollow;
  for (const MOD_COEDGE& coedge : OuterEdges(hollow)) {
    const MOD_FACE beyond = coedge.owner_face_partner();
    if (known.Contains(beyond) || !floor.find_common_coedge(beyond).isNULL()) continue;
    const Faces channel = HollowUpTo(isDeep, beyond);
    known.AddUniqueList(channel);
    const bool isVee = channel.Count() == 2 && EndInOneSurface(channel[0], channel[1]);
    if (isVee || LiesBetweenWalls(channel)) channels.push_back(channel);
  }
  return channels;
}

}  // namespace

void PrintCrossingSlots(Part& part) {
  for (const MOD_FACE& floor : FacesOn(part.body)) {
    if (!floor.is_live() || !floor.is_planar()) continue;
    const std::vector<Wall> walls = WallsAround(floor);
    const Faces bore = BoreAround(floor, walls);
    if (walls.empty() || (bore.Count() == 0 && !ComesOut(floor))) continue;
    const std::vector<Slot> slots = SlotsOver(floor, walls);
    const auto isOpen = [](const Slot& slot) { return WidthOf(slot) > FR_RESABS; };  // between its lips
    if (slots.empty() || !AllOf(slots, isOpen)) continue;
    if (AreaLeftStanding(slots, floor.planar_normal()) < floor.area(1e-3)) continue;
    const Faces hollow = Without(HollowOver(floor, walls), bore);
    std::vector<Feature> found;
    for (const Slot& slot : WithBendsJoined(slots))
      found.push_back({"slot",
                       {part.number(FacesOf(slot, slots, hollow)), {}},
                       Word("width", WidthOf(slot)) +
                           DepthAlong(floor.planar_normal(), HeightOf(slot.walls[0], floor.planar_normal()))});
    if (part.Fill(hollow)) {
      part.Print(found);
      continue;
    }
    Faces whole = hollow;
    for (const Faces& channel : ShallowOnesInto(hollow, floor)) {
      found.push_back({"slot", {part.number(channel), {}}, WidthOf(channel)});
      whole.AddUniqueList(channel);
    }
    if (whole.Count() > hollow.Count() && part.Fill(whole)) part.Print(found);
  }
}
