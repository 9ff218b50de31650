#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"

// A thin wall may be cut through down to the floor that it stands on, as for the key of a plug. What is left are two
// walls in line; nothing but their ends tells of the gap.

namespace {

/// Where a wall ends, between its two sides.
struct End {
  MOD_FACE face, sides[2], floor;
  double height = 0, run = 0;  // of the wall behind it
  bool isThin = false;
};

double LengthBehind(const MOD_FACE& end, const MOD_FACE& side) {
  double length = 0;
  for (const MOD_COEDGE& coedge : OuterEdges(side))
    length = std::max(length, (end.get_point_on_face() - coedge.start_pos()) % end.planar_normal());
  return length;
}

constexpr double kThin = 1.95;  // a wall, than long; no round number, as parts have

/// With flat sides that look away from each other, and all floor on one side: the wall of a window
/// meets others at both ends. False if it is none.
bool FindEnd(const MOD_FACE& face, End& end) {
  const std::vector<MOD_COEDGE> rim = OuterEdges(face);
  if (!face.is_planar() || rim.size() < 4) return false;  // more where its top is stepped
  int sides = 0;
  end = End();
  for (const MOD_COEDGE& coedge : rim) {
    const MOD_FACE beyond = coedge.owner_face_partner();
    if (!beyond.is_planar() || std::abs(beyond.planar_normal() % face.planar_normal()) > 0.01) return false;
    if (IsHollowCorner(coedge)) {
      if (!end.floor.isNULL() && !LooksTo(end.floor.planar_normal(), beyond)) return false;
      end.floor = beyond;
    } else if (sides < 2 && (sides == 0 || LooksTo(-end.sides[0].planar_normal(), beyond))) {
      end.sides[sides++] = beyond;
    }
  }
  if (sides < 2 || end.floor.isNULL()) return false;
  end.face = face;
  for (const MOD_COEDGE& coedge : rim)
    if (coedge.owner_face_partner() == end.sides[0]) end.height = coedge.edge().length();
  end.run = std::min(LengthBehind(face, end.sides[0]), LengthBehind(face, end.sides[1]));
  const double thickness = face.area(1e-3) / end.height;
  end.isThin = thickness < end.height && kThin * thickness < end.run;
  return true;
}

bool AreInLine(const End& a, const End& b) {
  return (AreInOnePlane(a.sides[0], b.sides[0]) && AreInOnePlane(a.sides[1], b.sides[1])) ||
         (AreInOnePlane(a.sides[0], b.sides[1]) && AreInOnePlane(a.sides[1], b.sides[0]));
}

/// From one end over the gap to where the wall goes on, no farther away than its pieces are long; null if it doesn't.
const End* EndAcross(const End& end, const std::vector<End>& others, double& gap) {
  const End* nearest = nullptr;
  for (const End& other : others) {
    const double way = (other.face.get_point_on_face() - end.face.get_point_on_face()) % end.face.planar_normal();
    const bool isNext = way > FR_RESABS && 2 * way < end.run + other.run && (!nearest || way < gap);
    if (!isNext || !LooksTo(-end.face.planar_normal(), other.face) || !AreInLine(end, other)) continue;
    nearest = &other;
    gap = way;
  }
  return nearest;
}

std::vector<End> EndsAt(const std::vector<MOD_FACE>& faces) {
  std::vector<End> ends(1);
  for (const MOD_FACE& face : faces)
    if (face.is_live() && FindEnd(face, ends.back())) ends.emplace_back();
  ends.pop_back();
  return ends;
}

/// One that is not as thin is known by a row of slots, narrow and deep: others lie between blocks side by side.
std::vector<MOD_FACE> EndsOfWalls(const std::vector<MOD_FACE>& faces) {
  constexpr int kRow = 6;  // three slots
  constexpr double kNarrow = 0.51;
  const std::vector<End> ends = EndsAt(faces);
  std::vector<MOD_FACE> chosen;
  const auto isAtSlot = [&](const End& end) {
    double gap = 0;
    const End* across = EndAcross(end, ends, gap);
    return across && gap < end.height && gap < kNarrow * std::max(end.run, across->run);
  };
  for (const End& end : ends) {
    const auto isInRow = [&](const End& other) { return (&other == &end || AreInLine(end, other)) && isAtSlot(other); };
    if (end.isThin || (isAtSlot(end) && std::count_if(ends.begin(), ends.end(), isInRow) >= kRow))
      chosen.push_back(end.face);
  }
  return chosen;
}

/// The last way from one room of a box to the next: the wall between them would be no more than a piece of the box. One
/// that stands free may go all the way round.
bool PartsRoom(const End& end, const End& across) {
  const MOD_LOOP ground = end.face.find_common_coedge(end.floor).partner().loop();
  const auto standsOnGround = [&](const MOD_FACE& side) {
    return AnyOf(OuterEdges(side),
                 [&](const MOD_COEDGE& foot) { return IsHollowCorner(foot) && foot.partner().loop() == ground; });
  };
  return ground.external() && ground == across.face.find_common_coedge(across.floor).partner().loop() &&
         standsOnGround(end.sides[0]) && standsOnGround(end.sides[1]);
}

/// A cut across several walls side by side leaves a row of them on both of its sides: these are seen instead.
bool IsOneOfRow(const End& end, const std::vector<End>& others) {
  constexpr int kRow = 3;  // a box has two
  return std::count_if(others.begin(), others.end(),
                       [&](const End& other) { return &other == &end || AreInOnePlane(end.face, other.face); }) >= kRow;
}

/// The two pieces grow together, so that other ends have new sides.
bool FillOneOf(const std::vector<MOD_FACE>& faces, Part& part) {
  const std::vector<End> ends = EndsAt(faces);
  for (const End& end : ends) {
    double gap = 0;
    const End* across = EndAcross(end, ends, gap);
    if (!across || PartsRoom(end, *across) || IsOneOfRow(end, ends)) continue;
    Faces slot;
    slot.Append(end.face);
    slot.Append(across->face);
    const Picked faces = part.FacesToFill(slot);
    if (!part.Fill(slot)) continue;
    part.Print("slot", faces, Word("width", gap) + Word("depth", end.height));
    return true;
  }
  return false;
}

}  // namespace

void PrintGapsInWalls(Part& part) {
  const std::vector<MOD_FACE> all = FacesOn(part.body);
  std::unordered_map<const MDLEntity*, std::vector<MOD_FACE>> endsOn;  // a floor
  for (const MOD_FACE& face : all) {
    End end;
    if (FindEnd(face, end)) endsOn[MOD_ENT(end.floor).data()].push_back(face);
  }
  for (const MOD_FACE& floor : all) {
    const auto ends = endsOn.find(MOD_ENT(floor).data());
    if (ends == endsOn.end()) continue;
    const std::vector<MOD_FACE> chosen = EndsOfWalls(ends->second);
    while (FillOneOf(chosen, part)) continue;
  }
}
