#include <algorithm>
#include <iostream>

#include "fr/suppression.h"
#include "print.h"
#include "rooms.h"
#include "shape_rules.h"

namespace {

std::vector<MOD_COEDGE> BorderOf(const MOD_FACE& face) {
  MODENT_LIST outer, inner;
  face.all_coedges(&outer, &inner);
  std::vector<MOD_COEDGE> border;
  for (const MODENT_LIST* loops : {&outer, &inner})
    for (const MOD_COEDGE coedge : *loops) border.push_back(coedge);
  return border;
}

/// All that hangs together without a hollow corner, and where it stands on something else.
struct Island {
  explicit Island(const MOD_FACE& seed) {
    faces.Append(seed);
    for (int i = 0; i < faces.Count(); ++i)
      for (const MOD_COEDGE& edge : BorderOf(faces[i]))
        if (!IsHollowCorner(edge)) faces.AddUnique(edge.owner_face_partner());
    for (const MOD_FACE face : faces)
      for (const MOD_COEDGE& edge : BorderOf(face))
        if (!faces.Contains(edge.owner_face_partner())) feet.push_back(edge);
    for (const MOD_COEDGE& foot : feet) {
      const MOD_FACE ground = foot.owner_face_partner();
      up = up + 0.5 / double(feet.size()) * (ground.normal(foot.start_pos()) + ground.normal(foot.mid_pos()));
      middle = middle + (foot.mid_pos() - FRPosition()) / double(feet.size());
    }
  }
  bool LooksAway(const MOD_COEDGE& foot) const {
    return (foot.mid_pos() - middle) % foot.owner_face().normal(foot.mid_pos()) > FR_KERN_RESABS;
  }

  AFREntList<FRFACE> faces;
  std::vector<MOD_COEDGE> feet;
  FRVector up;  // the mean normal of the ground, shorter the more this turns
  FRPosition middle;
};

/// Its sides look away from its middle, but for the walls of hollows in it. Its ground lies on one side of it, not all
/// around as that of a collar, and no foot touches its top, as one does that of a ledge.
bool StandsOut(const Island& island) {
  if (island.up.len() < 0.5) return false;
  double away = 0, others = 0;
  AFREntList<FRFACE> sides;
  for (const MOD_COEDGE& foot : island.feet) {
    (island.LooksAway(foot) ? away : others) += foot.edge().length();
    sides.AddUnique(foot.owner_face());
  }
  return away > 2 * others && sides.Count() < island.faces.Count();
}

/// What is larger than its ground is rather the part, or what slots left of it.
bool IsSmall(const Island& island) {
  AFREntList<FRFACE> ground;
  for (const MOD_COEDGE& foot : island.feet) ground.AddUnique(foot.owner_face_partner());
  double groundArea = 0;
  for (const MOD_FACE face : ground) groundArea += face.area(1e-3);
  return std::all_of(island.faces.begin(), island.faces.end(),
                     [=](const MOD_FACE& face) { return face.area(1e-3) < groundArea; });
}

double Extent(const AFREntList<FRFACE>& faces, const FRUnitVector& along) {
  double least = 1e99, most = -1e99;
  for (const MOD_FACE face : faces)
    for (const MOD_COEDGE& edge : BorderOf(face))
      for (const FRPosition& point : {edge.start_pos(), edge.mid_pos()}) {
        least = std::min(least, (point - FRPosition()) % along);
        most = std::max(most, (point - FRPosition()) % along);
      }
  return most - least;
}

bool IsWall(const Island& island) {
  const MOD_FACE side = LargestFace(island.faces);
  return side.is_planar() && IsThinWall(side, Extent(island.faces, side.planar_normal()), 4);
}

/// Without the walls of hollows in it, which stand on ground of their own and are features of their own.
AFREntList<FRFACE> OutsideOf(const Island& island) {
  AFREntList<FRFACE> around, outside = island.faces;
  for (const MOD_COEDGE& foot : island.feet)
    if (island.LooksAway(foot)) around.AddUnique(foot.owner_face_partner());
  for (const MOD_COEDGE& foot : island.feet)
    if (!around.Contains(foot.owner_face_partner())) outside.Remove(foot.owner_face());
  return outside;
}

void Print(const Island& island, const Numbering& number) {
  const FRUnitVector up = normalise(island.up);
  std::cout << (IsWall(island) ? "rib" : "boss") << " faces=" << number(OutsideOf(island));
  if (island.up.len() > 0.999) std::cout << " depth=" << Extent(island.faces, up) << " axis=" << Text(up);
  std::cout << std::endl;
}

}  // namespace

void PrintIslands(const FRBODY& body, const Numbering& number, AFREntList<FRFACE>& known) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  std::vector<AFREntList<FRFACE>> whole;
  AFREntList<FRFACE> seen;
  for (const MOD_FACE face : all) {
    if (seen.Contains(face)) continue;
    const Island island(face);
    seen.AddUniqueList(island.faces);
    if (!StandsOut(island) || !IsSmall(island)) continue;
    Print(island, number);
    const AFREntList<FRFACE> outside = OutsideOf(island);
    known.AddUniqueList(outside);
    if (outside.Count() == island.faces.Count()) whole.push_back(outside);
  }
  for (const AFREntList<FRFACE>& faces : whole) {
    FRVolumeFeature block(faces, {}, FRVolumeType::protrusion);
    FRSuppressor().DeleteFaces(body, &block, FRDeleteFacesControls());
  }
}
