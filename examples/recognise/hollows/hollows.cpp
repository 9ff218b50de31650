#include <algorithm>
#include <cmath>
#include <string>

#include "../print.h"
#include "../rooms.h"
#include "steps.h"

namespace {

/// Without the known faces.
Faces HollowAround(const MOD_FACE& seed, const Faces& known) {
  return HollowUpTo([&](const MOD_FACE& face) { return known.Contains(face); }, seed);
}

/// A round wall that goes at least a third around, such as a bearing seat.
bool LooksAtItself(const MOD_FACE& face) {
  if (!ConeOf(face)) return false;
  const std::vector<FRPosition> rim = PointsAround(face);
  return AnyOf(rim, [&](const FRPosition& a) {
    return AnyOf(rim, [&](const FRPosition& b) {
      const FRUnitVector out = face.normal(a), back = face.normal(b);
      return out % back < -0.5 && (b - a) % out > FR_RESABS && (a - b) % back > FR_RESABS;
    });
  });
}

/// Round walls with the floors they stand on, and not all that hangs together with these.
std::vector<Faces> SeatsIn(const Faces& hollow, const Blends& blends) {
  std::vector<Faces> seats;
  for (const MOD_FACE wall : hollow) {
    if (blends.Contain(wall) || !LooksAtItself(wall)) continue;
    Faces seat;
    seat.Append(wall);
    for (const MOD_COEDGE& coedge : OuterEdges(wall))
      if (IsHollowCorner(coedge) && hollow.Contains(coedge.owner_face_partner()))
        seat.AddUnique(coedge.owner_face_partner());
    const auto same = std::find_if(seats.begin(), seats.end(), [&](const Faces& other) {
      return AreAroundOneAxis(*ConeOf(wall), *ConeOf(other[0])) && Without(other, seat).Count() < other.Count();
    });
    (same == seats.end() ? seats.emplace_back() : *same).AddUniqueList(seat);
  }
  return seats;
}

/// Where round walls go more than half around a floor, a seat is a hole, though others cut into its side. Empty if it
/// is none: the round ends of a slot have an axis each.
Faces HoleIn(const Faces& seat) {
  Faces hole = Those(seat, LooksAtItself);
  if (AnyPair(hole, [](const MOD_FACE& a, const MOD_FACE& b) { return !AreAroundOneAxis(*ConeOf(a), *ConeOf(b)); }))
    return {};
  if (hole.Count() == 0) return {};
  const double leastArc = 1.1 * FR_PI * ConeOf(hole[0])->radius;
  for (const MOD_FACE floor : seat) {
    double arc = 0;
    for (const MOD_COEDGE& coedge : OuterEdges(floor))
      if (IsHollowCorner(coedge) && coedge.analytic_curve_type() != mil_curve_type::line &&
          hole.Contains(coedge.owner_face_partner()))
        arc += coedge.edge().length();
    if (!floor.is_planar() || arc < leastArc) continue;
    hole.Append(floor);
    return hole;
  }
  return {};
}

/// The other wall of a slit that ends in a bore, as in a clamp; null if there is none. Nothing joins the two but the
/// bore. Others across from it are farther away.
MOD_FACE WallAcrossBore(const MOD_FACE& wall, const Faces& known) {
  const FRPosition from = wall.get_point_on_face();
  double nearest = 0;
  MOD_FACE across;
  MODENT_LIST bores;
  wall.get_adjacent_faces(bores);
  for (const MOD_FACE bore : bores) {
    if (bore.is_planar() || !known.Contains(bore)) continue;
    MODENT_LIST around;
    bore.get_adjacent_faces(around);
    for (const MOD_FACE other : around) {
      if (known.Contains(other) || !StandFaceToFace(wall, other)) continue;
      const double gap = from.distance(other.get_closest_point(from));
      if (!across.isNULL() && gap > nearest) continue;
      nearest = gap;
      across = other;
    }
  }
  return across;
}

/// All that it borders on goes on beside the other face.
bool GoesOnBeside(const MOD_FACE& end, const MOD_FACE& other) {
  MODENT_LIST sides, beyond;
  end.get_adjacent_faces(sides);
  other.get_adjacent_faces(beyond);
  return AllOf(sides, [&](const MOD_FACE& side) {
    return AnyOf(beyond, [&](const MOD_FACE& next) {
      return side == next || AreInOnePlane(side, next) || (!side.is_planar() && side.geometry_is_same(next));
    });
  });
}

/// The other end of a frame or a ring that is cut through, whatever its section; null if there is none.
MOD_FACE EndAcrossGap(const MOD_FACE& end) {
  constexpr int kMostEdges = 200;  // what has more is no side of a frame
  const std::vector<MOD_COEDGE> border = EdgesOf(end);
  if (!end.is_planar() || AnyOf(border, IsHollowCorner)) return {};
  for (const MOD_COEDGE& edge : border) {
    const std::vector<MOD_COEDGE> around = OuterEdges(edge.owner_face_partner());
    if (around.size() > kMostEdges) continue;
    for (const MOD_COEDGE& rim : around) {
      const MOD_FACE other = rim.owner_face_partner();
      if (LooksTo(-end.planar_normal(), other) && StandFaceToFace(end, other) && GoesOnBeside(end, other)) return other;
    }
  }
  return {};
}

/// Completes one side of a slit by the other; false when there is none.
bool AddOtherSide(Faces& hollow, const Faces& known) {
  if (const MOD_FACE across = hollow.Count() == 1 ? EndAcrossGap(hollow[0]) : MOD_FACE(); !across.isNULL()) {
    hollow.Append(across);
    return true;
  }
  for (const FRFACE& wall : hollow) {
    const MOD_FACE across = WallAcrossBore(wall, known);
    if (across.isNULL() || hollow.Contains(across)) continue;
    hollow.AddUniqueList(HollowAround(across, known));
    return true;
  }
  return false;
}

/// In hollow corners with known walls that are larger than itself: no more than steps in these. A round boss has none.
bool IsLedgeOf(const Faces& hollow, const Faces& known) {
  Faces walls;
  for (const MOD_FACE face : hollow) {
    for (const MOD_COEDGE& coedge : OuterEdges(face))
      if (IsHollowCorner(coedge) && known.Contains(coedge.owner_face_partner()) &&
          SideOfAxis(coedge.owner_face_partner()) <= 0)
        walls.AddUnique(coedge.owner_face_partner());
  }
  return AreaOf(walls) > AreaOf(hollow);
}

/// What is sunk for the head of a screw at the edge of a part. A trough has flat ends across its round wall too, but
/// one looks at the other.
bool IsSeatOfScrew(const Faces& seat) {
  const MOD_FACE floor = LargestFace(seat);
  const auto standsOnIt = [&](const MOD_FACE& wall) {
    return LooksAtItself(wall) && LiesAcross(ConeOf(wall)->axis, floor);
  };
  const auto looksBack = [&](const MOD_FACE& face) { return face.planar_normal() % floor.planar_normal() < -0.9; };
  return floor.is_planar() && AnyOf(seat, standsOnIt) && NoneOf(seat, looksBack);
}

/// All that hangs together behind an opening in a face; empty when it is no opening or some of it is known. Its walls
/// may run as they like.
Faces BehindMouth(const MOD_LOOP& mouth, const Blends& blends, const Faces& known) {
  MODENT_LIST coedges, ring;
  mouth.all_coedges(coedges);
  mouth.all_adjacent_faces(ring);
  const bool isOpening = AllOf(coedges, IsSharpEdge);
  const auto isKnown = [&](const MOD_FACE& face) { return known.Contains(face); };
  if (!isOpening || AnyOf(ring, isKnown)) return {};
  Faces hollow;
  for (const MOD_FACE wall : ring) {
    hollow.AddUniqueList(HollowUpTo(isKnown, wall));
    if (!blends.Contain(wall)) continue;
    MODENT_LIST beyond;
    wall.get_adjacent_faces(beyond);
    for (const MOD_FACE next : beyond)
      if (!isKnown(next) && next != mouth.face()) hollow.AddUniqueList(HollowUpTo(isKnown, next));
  }
  return hollow;
}

void PrintOpenings(const Part& part, Faces& known) {
  for (const MOD_FACE& face : FacesOn(part.body)) {
    MODENT_LIST external, inner;
    face.all_loops(external, inner);
    for (const MOD_LOOP mouth : inner) {
      const Faces hollow = BehindMouth(mouth, part.blends, known);
      if (hollow.Count() == 0 || IsRestOfHole(hollow)) continue;
      known.AddUniqueList(hollow);
      part.Print("pocket", part.FacesToFill(part.blends.WithoutRim(hollow)), DepthOf(hollow));
    }
  }
}

/// What lies between walls is seen, even where nothing in it is a room of its own.
std::vector<Faces> RoomsBetweenWalls(const Faces& hollow) {
  if (IsOneRoom(hollow)) return {hollow};
  const std::vector<Faces> rooms = RoomsIn(hollow);
  return rooms.empty() ? std::vector<Faces>{hollow} : rooms;
}

/// The rooms in a ledge are no more than steps in the walls around it.
std::vector<Faces> RoomsOrChannelsIn(const Faces& hollow, bool isLedge) {
  const std::vector<Faces> rooms = RoomsIn(hollow);
  if (rooms.empty()) return ChannelsIn(hollow);
  return isLedge ? std::vector<Faces>() : rooms;
}

std::vector<Faces> StepsIn(const Faces& hollow, const Faces& round, double partVolume) {
  if (IsRebate(hollow, partVolume)) return {WithFlushPieces(hollow)};
  return RoundedLedgesIn(hollow, round);
}

bool EndsAtWall(const MOD_FACE& trough) {
  return AnyOf(OuterEdges(trough), IsHollowCorner);
}

/// The beds of cells or rods, which lie side by side, with walls at their ends.
std::vector<Faces> TroughsIn(const Faces& hollow, const std::vector<Faces>& known, const Blends& blends) {
  std::vector<Faces> troughs;
  for (const MOD_FACE face : hollow)
    if (IsTrough(face) && EndsAtWall(face) && !blends.Contain(face) &&
        NoneOf(known, [&](const Faces& feature) { return feature.Contains(face); }))
      troughs.emplace_back().Append(face);
  return troughs;
}

/// Along most of the floor that they stand on, however far they lean back.
bool HasWallsAcross(const Faces& feature) {
  const Faces flat = Those(feature, IsFlat);
  if (flat.Count() == 0) return false;
  const MOD_FACE floor = LargestFace(flat);
  std::vector<FRVector> ways;  // from a wall over the floor
  for (const MOD_COEDGE& coedge : OuterEdges(floor))
    if (feature.Contains(coedge.owner_face_partner()) && BoundsFloor(coedge.partner()))
      ways.push_back(floor.planar_normal() * coedge.mid_tangent());
  return AnyPair(ways, [&](const FRVector& a, const FRVector& b) { return a % b < -0.95; });
}

const char* KindOf(const Faces& feature, bool isBetweenWalls) {
  if (IsClosedAround(feature)) return "pocket";
  return isBetweenWalls || IsTrough(feature[0]) || LiesBetweenWalls(feature) || HasWallsAcross(feature) ? "slot"
                                                                                                        : "step";
}

/// Side by side in the floor of a slot, as those for the teeth of a belt.
void PrintTroughsIn(const Faces& slot, const Part& part) {
  const std::vector<Faces> troughs = TroughsIn(slot, {}, part.blends);
  if (troughs.size() < 2 || slot.Count() == static_cast<int>(troughs.size())) return;
  for (const Faces& trough : troughs) part.Print("slot", trough, WidthOf(trough));
}

void Print(Faces feature, const std::string& kind, const Part& part) {
  if (const Faces hole = HoleIn(feature); hole.Count() > 0) {
    part.Print("hole", hole, Word("diameters", 2 * ConeOf(hole[0])->radius));
    return;
  }
  if (kind == "slot") PrintTroughsIn(feature, part);
  const std::string sizes = kind == "slot" ? WidthOf(feature) : kind == "pocket" ? DepthOf(feature) : "";
  part.blends.AddThoseBetween(feature, kind == "pocket");
  part.Print(kind, part.FacesToFill(feature), sizes);
}

}  // namespace

void PrintOpenHollows(const Part& part, Faces known, const Faces& openAir) {
  const Faces round = known;
  const double partVolume = VolumeOf(part.body);
  PrintOpenings(part, known);
  known.AddUniqueList(openAir);
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (known.Contains(face)) continue;
    Faces hollow = HollowAround(face, known);
    const bool isLedge = IsLedgeOf(hollow, known);
    const bool isParted = !LiesBetweenWalls(hollow) && AddOtherSide(hollow, known);
    known.AddUniqueList(hollow);
    hollow = part.blends.WithoutRim(hollow);
    const bool isBetweenWalls = isParted || LiesBetweenWalls(hollow);
    const std::vector<Faces> seats = SeatsIn(hollow, part.blends);
    std::vector<Faces> features = isBetweenWalls ? RoomsBetweenWalls(hollow) : seats;
    if (features.empty()) features = RoomsOrChannelsIn(hollow, isLedge);
    if (features.empty() && !isLedge) features = StepsIn(hollow, round, partVolume);
    for (const Faces& trough : TroughsIn(hollow, features, part.blends)) features.push_back(trough);
    for (const Faces& feature : features)
      if (!OpensIntoBore(feature, round) && !IsRestOfHole(feature) && !IsBentSheet(feature))
        Print(feature, KindOf(feature, isBetweenWalls || (!seats.empty() && !IsSeatOfScrew(feature))), part);
  }
}
