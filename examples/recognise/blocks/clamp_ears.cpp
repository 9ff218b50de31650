#include <algorithm>
#include <cmath>
#include <iostream>
#include <vector>

#include "../faces_by_surface.h"
#include "../print.h"
#include "../rooms.h"

// A ring that a screw closes has an ear on either side of the slit in it. Both are flush with the ring at their ends,
// or shorter. They are one boss, which the slit parts.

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
  const std::vector<FRPosition> border = PointsAround(face);
  return SideOfAxis(face) < 0 || std::any_of(border.begin(), border.end(),
                                             [&](const FRPosition& point) { return (point - cone.root) % out < 0; });
}

/// From the slit around the ear to where it stands on the ring; empty if it doesn't. Rounds that couldn't be removed
/// lead on around the ring.
Faces EarBehind(const Jaw& jaw, const Blends& blends) {
  constexpr int kMostFaces = 25;  // what has more is rather the part
  Faces ear;
  ear.Append(jaw.wall);
  bool stands = false;
  for (int i = 0; i < ear.Count() && ear.Count() < kMostFaces; ++i)
    for (const MOD_COEDGE& edge : OuterEdges(ear[i])) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (IsHollowCorner(edge))
        stands = true;
      else if (!IsOfRing(beyond, jaw) && !blends.Contain(beyond))
        ear.AddUnique(beyond);
    }
  return stands && ear.Count() > 2 && ear.Count() < kMostFaces ? ear : Faces();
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
  return std::any_of(ear.begin(), ear.end(), [&](const MOD_FACE& face) {
    const std::vector<MOD_COEDGE> edges = OuterEdges(face);
    return std::any_of(edges.begin(), edges.end(), isBent);
  });
}

/// Without the walls of the slit, and of hollows for the screw. Empty if there are none.
Faces EarsAround(const Faces& bore, const Blends& blends) {
  std::vector<Jaw> jaws;
  for (const FRFACE& piece : bore) {
    const std::vector<Jaw> own = JawsAt(piece);
    jaws.insert(jaws.end(), own.begin(), own.end());
  }
  for (const Jaw& a : jaws)
    for (const Jaw& b : jaws) {
      if (!AreAcrossSlit(a, b)) continue;
      const Faces ear = EarBehind(a, blends), other = EarBehind(b, blends);
      if (ear.Count() == 0 || other.Count() == 0 || Without(ear, other).Count() < ear.Count()) continue;
      if (!StandsOnRing(ear, a) && !StandsOnRing(other, b)) continue;
      Faces ears = Without(ear, HollowsIn(ear)).AddUniqueList(Without(other, HollowsIn(other)));
      ears.Remove(a.wall);
      ears.Remove(b.wall);
      return ears;
    }
  return {};
}

}  // namespace

void PrintClampEars(const FRBODY& body, const Numbering& number, const Blends& blends, Faces& known) {
  const FacesBySurface bySurface(body, Blends());
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  Faces seen;
  for (const MOD_FACE face : all) {
    if (seen.Contains(face) || SideOfAxis(face) >= 0) continue;
    const Faces bore = bySurface.Beside(face);
    seen.AddUniqueList(bore);
    const Faces ears = EarsAround(bore, blends);
    if (ears.Count() == 0 || Without(ears, known).Count() < ears.Count()) continue;
    Faces walls;
    for (const MOD_FACE ear : ears)
      if (!LooksAlong(ear, ConeOf(face)->axis)) walls.Append(ear);
    std::cout << "boss faces=" << FacesToTakeOff(blends.WithCorners(ears, walls), number, blends) << std::endl;
    known.AddUniqueList(ears);
  }
}
