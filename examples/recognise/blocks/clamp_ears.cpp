#include <algorithm>
#include <cmath>
#include <vector>

#include "../faces_by_surface.h"
#include "../print.h"
#include "../rooms.h"

// A ring that a screw closes has an ear on either side of the slit in it. Both are flush with the ring at their ends,
// or shorter. They are one boss, which the slit parts; the ring is another where it stands on the part.

namespace {

/// A wall of the slit, where it comes out in the bore.
struct Jaw {
  MOD_FACE wall, bore;
};

bool LooksAlong(const MOD_FACE& face, const FRUnitVector& axis) {
  return face.is_planar() && std::abs(face.planar_normal() % axis) > 0.99;
}

std::vector<Jaw> JawsAt(const MOD_FACE& bore) {
  std::vector<Jaw> jaws;
  for (const MOD_COEDGE& edge : OuterEdges(bore)) {
    const MOD_FACE wall = edge.owner_face_partner();
    if (!IsHollowCorner(edge) && wall.is_planar() && !LooksAlong(wall, ConeOf(bore)->axis))
      jaws.push_back({wall, bore});
  }
  return jaws;
}

/// An end of the ring, or its outside, has some of it across the axis from the slit. An ear hasn't.
bool IsOfRing(const MOD_FACE& face, const Jaw& jaw) {
  const Cone cone = *ConeOf(jaw.bore);
  const FRVector way = jaw.wall.get_point_on_face() - cone.root, out = way - (way % cone.axis) * cone.axis;
  return SideOfAxis(face) < 0 ||
         AnyOf(PointsAround(face), [&](const FRPosition& point) { return (point - cone.root) % out < 0; });
}

/// With which the ear is flush: it goes on over much more of the part.
bool IsSideOfPart(const MOD_FACE& face, const Jaw& jaw) {
  constexpr double kLargest = 10;
  return face.area(1e-3) > kLargest * jaw.wall.area(1e-3);
}

/// From the slit around the ear to where it stands on the ring; empty if that leads around the part. Rounds that
/// couldn't be removed lead on around the ring.
Faces EarBehind(const Jaw& jaw, const Blends& blends) {
  constexpr int kMostFaces = 25;  // what has more is rather the part
  Faces ear;
  ear.Append(jaw.wall);
  for (int i = 0; i < ear.Count(); ++i) {
    if (ear.Count() >= kMostFaces) return {};
    for (const MOD_COEDGE& edge : OuterEdges(ear[i])) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (!IsHollowCorner(edge) && !IsOfRing(beyond, jaw) && !IsSideOfPart(beyond, jaw) && !blends.Contain(beyond))
        ear.AddUnique(beyond);
    }
  }
  return ear;
}

bool AreAcrossSlit(const Jaw& a, const Jaw& b) {
  constexpr double kWidest = 0.5;
  const FRPosition from = a.wall.get_point_on_face();
  return a.wall != b.wall && LookAtEachOther(a.wall, b.wall) &&
         from.distance(b.wall.get_closest_point(from)) < kWidest * ConeOf(a.bore)->radius;
}

/// A ring is bent outside as in its bore, or hollow at the foot of the ear. A block with a slit is flat there.
bool StandsOnRing(const Faces& ear, const Jaw& jaw) {
  const auto isBent = [&](const MOD_COEDGE& edge) {
    const auto beyond = ConeOf(edge.owner_face_partner());
    return IsHollowCorner(edge) && beyond && std::abs(beyond->axis % ConeOf(jaw.bore)->axis) > 0.99;
  };
  return AnyOf(ear, [&](const MOD_FACE& face) { return AnyOf(OuterEdges(face), isBent); });
}

/// An ear that is flush with the part ends in one of its sides, beyond which its outer side begins.
bool IsOuterSide(const MOD_FACE& face, const Faces& ears, const FRUnitVector& axis) {
  return !LooksAlong(face, axis) && AnyOf(OuterEdges(face), [&](const MOD_COEDGE& edge) {
    const MOD_FACE side = edge.owner_face_partner();
    return !IsHollowCorner(edge) && !LooksAlong(side, axis) &&
           AnyOf(ears, [&](const MOD_FACE& ear) { return !ear.find_common_coedge(side).isNULL(); });
  });
}

struct Clamp {
  Faces ears, ring;
};

/// The outside of the ring counts where it leans on more than the ears: else it is the part.
void AddRingOnPart(Clamp& clamp, const Cone& bore) {
  const Faces& ears = clamp.ears;
  Faces ring;
  for (const MOD_COEDGE& foot : OuterEdges(ears)) {
    const MOD_FACE beyond = foot.owner_face_partner();
    if (IsHollowCorner(foot) && SideOfAxis(beyond) > 0 && std::abs(ConeOf(beyond)->axis % bore.axis) > 0.99)
      ring.AddUnique(beyond);
  }
  double leaning = 0;
  Faces outerSides;
  for (const MOD_COEDGE& edge : OuterEdges(ring)) {
    const MOD_FACE beyond = edge.owner_face_partner();
    if (!IsHollowCorner(edge) || ears.Contains(beyond)) continue;
    leaning += edge.edge().length();
    if (IsOuterSide(beyond, ears, bore.axis)) outerSides.AddUnique(beyond);
  }
  if (leaning <= bore.radius) return;
  clamp.ring = ring;
  clamp.ears.AddUniqueList(outerSides);
}

/// Without the walls of the slit, and of hollows for the screw. Empty if there are none.
Clamp ClampAround(const Faces& bore, const Blends& blends) {
  std::vector<Jaw> jaws;
  for (const FRFACE& piece : bore) {
    const std::vector<Jaw> own = JawsAt(piece);
    jaws.insert(jaws.end(), own.begin(), own.end());
  }
  for (const Jaw& a : jaws)
    for (const Jaw& b : jaws) {
      if (!AreAcrossSlit(a, b)) continue;
      const Faces ear = EarBehind(a, blends), other = EarBehind(b, blends);
      if (!StandsOnRing(ear, a) && !StandsOnRing(other, b)) continue;
      Clamp clamp{Without(ear, HollowsIn(ear)).AddUniqueList(Without(other, HollowsIn(other))), {}};
      AddRingOnPart(clamp, *ConeOf(a.bore));
      clamp.ears.Remove(a.wall);
      clamp.ears.Remove(b.wall);
      return clamp;
    }
  return {};
}

/// Nobody calls what is beside them a step.
Faces EndsOfRing(const Faces& clamp, const FRUnitVector& axis) {
  Faces ends;
  for (const MOD_FACE face : clamp)
    for (const MOD_COEDGE& edge : OuterEdges(face))
      if (SideOfAxis(face) > 0 && !IsHollowCorner(edge) && LooksAlong(edge.owner_face_partner(), axis))
        ends.AddUnique(edge.owner_face_partner());
  return ends;
}

}  // namespace

void PrintClampEars(Part& part) {
  const FacesBySurface bySurface(part.body, Blends());
  Faces seen;
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (seen.Contains(face) || SideOfAxis(face) >= 0) continue;
    const Faces bore = bySurface.Beside(face);
    seen.AddUniqueList(bore);
    const Clamp clamp = ClampAround(bore, part.blends);
    const Faces all = Faces(clamp.ears).AddUniqueList(clamp.ring);
    if (clamp.ears.Count() == 0 || Without(all, part.known).Count() < all.Count()) continue;
    const Faces walls = Those(clamp.ears, [&](const MOD_FACE& ear) { return !LooksAlong(ear, ConeOf(face)->axis); });
    part.Print("boss", part.FacesToTakeOff(part.blends.WithCorners(clamp.ears, walls)));
    if (clamp.ring.Count() > 0)
      part.Print("boss", part.FacesToTakeOff(part.blends.WithCorners(clamp.ring, clamp.ring)),
                 Word("diameters", 2 * ConeOf(clamp.ring[0])->radius));
    part.known.AddUniqueList(all).AddUniqueList(EndsOfRing(all, ConeOf(face)->axis));
  }
}
