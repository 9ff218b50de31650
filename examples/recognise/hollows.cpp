#include <algorithm>
#include <iostream>

#include "print.h"
#include "rooms.h"
#include "shape_rules.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The faces that hang together in hollow corners, without the known ones.
Faces HollowAround(const MOD_FACE& seed, const Faces& known) {
  Faces hollow;
  hollow.Append(seed);
  for (int i = 0; i < hollow.Count(); ++i) {
    MODENT_LIST coedges;
    MOD_FACE(hollow[i]).all_coedges(&coedges, nullptr);
    for (const MOD_COEDGE coedge : coedges) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (IsHollowCorner(coedge) && !known.Contains(beyond)) hollow.AddUnique(beyond);
    }
  }
  return hollow;
}

/// A round wall that goes at least a third around, such as a bearing seat.
bool LooksAtItself(const MOD_FACE& face) {
  FRPosition root;
  FRUnitVector axis;
  double radius, halfAngle;
  if (!face.GetSimplifiedConeParams(root, radius, halfAngle, axis)) return false;
  MODENT_LIST coedges;
  face.all_coedges(&coedges, nullptr);
  std::vector<FRPosition> rim;
  for (const MOD_COEDGE coedge : coedges) rim.insert(rim.end(), {coedge.start_pos(), coedge.mid_pos()});
  return std::any_of(rim.begin(), rim.end(), [&](const FRPosition& a) {
    return std::any_of(rim.begin(), rim.end(), [&](const FRPosition& b) {
      const FRUnitVector out = face.normal(a), back = face.normal(b);
      return out % back < -0.5 && (b - a) % out > FR_RESABS && (a - b) % back > FR_RESABS;
    });
  });
}

/// Round walls with the floors they stand on, and not all that hangs together with these.
Faces SeatsIn(const Faces& hollow, const Blends& blends) {
  Faces seats;
  for (const MOD_FACE wall : hollow) {
    if (blends.Contain(wall) || !LooksAtItself(wall)) continue;
    seats.AddUnique(wall);
    MODENT_LIST coedges;
    wall.all_coedges(&coedges, nullptr);
    for (const MOD_COEDGE coedge : coedges)
      if (IsHollowCorner(coedge) && hollow.Contains(coedge.owner_face_partner()))
        seats.AddUnique(coedge.owner_face_partner());
  }
  return seats;
}

/// The other wall of a slit that ends in a bore, as in a clamp; null if there is none. Nothing joins the two but the
/// bore.
MOD_FACE WallAcrossBore(const MOD_FACE& wall, const Faces& known) {
  MODENT_LIST bores;
  wall.get_adjacent_faces(bores);
  for (const MOD_FACE bore : bores) {
    if (bore.is_planar() || !known.Contains(bore)) continue;
    MODENT_LIST around;
    bore.get_adjacent_faces(around);
    for (const MOD_FACE other : around)
      if (!known.Contains(other) && StandFaceToFace(wall, other)) return other;
  }
  return {};
}

/// Completes one side of a slit by the other; false when there is none.
bool AddOtherSide(Faces& hollow, const Faces& known) {
  for (const FRFACE& wall : hollow) {
    const MOD_FACE across = WallAcrossBore(wall, known);
    if (across.isNULL()) continue;
    hollow.AddUniqueList(HollowAround(across, known));
    return true;
  }
  return false;
}

/// In hollow corners with known walls that are larger than itself: no more than steps in these.
bool IsLedgeOf(const Faces& hollow, const Faces& known) {
  Faces walls;
  for (const MOD_FACE face : hollow) {
    MODENT_LIST coedges;
    face.all_coedges(&coedges, nullptr);
    for (const MOD_COEDGE coedge : coedges)
      if (IsHollowCorner(coedge) && known.Contains(coedge.owner_face_partner()))
        walls.AddUnique(coedge.owner_face_partner());
  }
  return AreaOf(walls) > AreaOf(hollow);
}

/// The outside of something round, with what is around its foot.
bool IsFoot(const Faces& hollow) {
  double round = 0, others = 0;
  for (const MOD_FACE face : hollow) (Bulges(face) ? round : others) += face.area(1e-3);
  return 3 * round > others;
}

/// As a corner is that three faces bound: its hollow edges are nearly half as long as its rim.
bool IsDeepCorner(const Faces& hollow) {
  constexpr double kDeep = 0.4;
  double inside = 0, rim = 0;
  for (const MOD_FACE face : hollow) {
    MODENT_LIST coedges;
    face.all_coedges(&coedges, nullptr);
    for (const MOD_COEDGE coedge : coedges) {
      const bool isInside = IsHollowCorner(coedge) && hollow.Contains(coedge.owner_face_partner());
      (isInside ? inside : rim) += coedge.edge().length();
    }
  }
  return hollow.Count() > 2 && inside / 2 > kDeep * rim && !IsFoot(hollow);
}

/// All that hangs together behind an opening in a face; empty when it is no opening or some of it is known. Its walls
/// may run as they like.
Faces BehindMouth(const MOD_LOOP& mouth, const Blends& blends, const Faces& known) {
  MODENT_LIST coedges, ring;
  mouth.all_coedges(coedges);
  mouth.all_adjacent_faces(ring);
  const bool isOpening = std::all_of(coedges.begin(), coedges.end(), [](const MOD_COEDGE& coedge) {
    return coedge.edge_mid_convexity() == mil_ed_convexity::convex;
  });
  const auto isKnown = [&](const MOD_FACE& face) { return known.Contains(face); };
  if (!isOpening || std::any_of(ring.begin(), ring.end(), isKnown)) return {};
  Faces hollow;
  for (const MOD_FACE wall : ring) {
    hollow.AddUniqueList(HollowAround(wall, known));
    if (!blends.Contain(wall)) continue;
    MODENT_LIST beyond;
    wall.get_adjacent_faces(beyond);
    for (const MOD_FACE next : beyond)
      if (!isKnown(next) && next != mouth.face()) hollow.AddUniqueList(HollowAround(next, known));
  }
  return hollow;
}

/// Openings without a flat wall are holes.
void PrintOpenings(const FRBODY& body, const Numbering& number, const Blends& blends, Faces& known) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  for (const MOD_FACE face : all) {
    MODENT_LIST external, inner;
    face.all_loops(external, inner);
    for (const MOD_LOOP mouth : inner) {
      const Faces hollow = BehindMouth(mouth, blends, known);
      if (std::none_of(hollow.begin(), hollow.end(), [](const MOD_FACE& wall) { return wall.is_planar(); })) continue;
      const bool isGroove = OpensIntoBore(hollow, known);
      known.AddUniqueList(hollow);
      if (isGroove) continue;
      std::cout << "pocket faces=" << number(hollow) << std::endl;
    }
  }
}

/// The largest first.
std::vector<Faces> RoomsIn(Faces hollow) {
  std::vector<Faces> rooms;
  for (Faces room = LargestRoom(hollow); room.Count() > 0; room = LargestRoom(hollow)) {
    for (const FRFACE& face : room) hollow.Remove(face);
    rooms.push_back(room);
  }
  return rooms;
}

}  // namespace

void PrintOpenHollows(const FRBODY& body, const Numbering& number, const Blends& blends, Faces known) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  const Faces round = known;
  PrintOpenings(body, number, blends, known);
  for (const MOD_FACE face : all) {
    if (known.Contains(face)) continue;
    Faces hollow = HollowAround(face, known);
    const bool isLedge = IsLedgeOf(hollow, known);
    const bool isBetweenWalls = LiesBetweenWalls(hollow) || AddOtherSide(hollow, known);
    known.AddUniqueList(hollow);
    const Faces seats = SeatsIn(hollow, blends);
    if (!isBetweenWalls && seats.Count() > 0)
      hollow = seats;
    else if (!isBetweenWalls && (isLedge || !IsDeepCorner(hollow)))
      hollow = isLedge ? Faces() : LargestRoom(hollow);
    std::vector<Faces> rooms;
    if (isBetweenWalls && !IsOneRoom(hollow)) rooms = RoomsIn(hollow);
    if (rooms.empty()) rooms = {hollow};
    for (const Faces& room : rooms)
      if (room.Count() > 0 && !OpensIntoBore(room, round) && !IsBentSheet(room))
        std::cout << (IsClosedAround(room) ? "pocket" : "slot") << " faces=" << number(room) << std::endl;
  }
}
