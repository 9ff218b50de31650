#include "interactive/extrusion/grown_faces.h"

#include <cmath>

#include "cfl/interface/blends_at.h"
#include "cfl/model/leaning.h"
#include "fr/topology.h"
#include "interactive/extrusion/contents.h"
#include "interactive/extrusion/one_bend.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

bool LookAtEachOther(const MOD_FACE& a, const MOD_FACE& b) {
  return parallel(a.planar_normal(), b.planar_normal()) == -1 &&
         (b.get_point_on_face() - a.get_point_on_face()) % a.planar_normal() > FR_RESABS;
}

/// A T-slot is wider than its neck, whose two sides touch nothing but edges that bend outwards. They look at each
/// other, and the faces on which they stand look at the floor.
void AddNeck(Faces& slot) {
  const auto isCovered = [&](const MOD_FACE& face) {
    return std::any_of(slot.begin(), slot.end(), [&](const MOD_FACE& other) { return LookAtEachOther(face, other); });
  };
  Faces beside;
  for (const MOD_FACE face : slot) {
    if (!isCovered(face)) continue;
    for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
      const MOD_FACE next = coedge.owner_face_partner();
      if (next.is_planar() && !slot.Contains(next)) beside.AddUnique(next);
    }
  }
  const auto isSide = [](const MOD_FACE& face) { return WaysOn(face, FEA_DEPRESSION).empty(); };
  for (const MOD_FACE side : beside) {
    if (std::any_of(beside.begin(), beside.end(), [&](const MOD_FACE& other) {
          return LookAtEachOther(side, other) && isSide(side) && isSide(other);
        }))
      slot.AddUnique(side);
  }
}

/// An island in a pocket is what stands in it, not one of its walls: the floor leads on to these.
MOD_FACE FloorAround(const MOD_FACE& picked, VOLUME_TYPE type) {
  const std::vector<MOD_COEDGE> ways = WaysOn(picked, type);
  const bool isIsland = type == FEA_DEPRESSION && !ways.empty() && std::all_of(ways.begin(), ways.end(), LeavesOpening);
  return isIsland ? ways.front().owner_face_partner() : picked;
}

Faces WallsAndEnds(const MOD_FACE& picked, VOLUME_TYPE type) {
  Faces faces = FacesOfOneBend(FloorAround(picked, type), type);
  if (type == FEA_PROTRUSION) return faces;
  AddNeck(faces);
  if (faces.Count() > 1) return faces;
  for (const MOD_COEDGE& coedge : CoedgesOf(picked.external_loop())) {
    Faces slot = FacesOfOneBend(coedge.owner_face_partner(), type);
    AddNeck(slot);
    if (slot.Contains(picked)) return slot;
  }
  return faces;
}

MOD_FACE LargestOf(const Faces& faces) {
  constexpr double kAreaTolerance = 0.01;
  return *std::max_element(faces.begin(), faces.end(), [](const MOD_FACE& a, const MOD_FACE& b) {
    return a.area(kAreaTolerance) < b.area(kAreaTolerance);
  });
}

/// Blends that lean on the feature go with it, and those that lean on these. One at its open side may meet its floor
/// like a wall, but isn't one. A flat at the end of a shaft looks like a wide chamfer, though all the rest is smaller.
void AddBlends(GrownFeature& feature, VOLUME_TYPE type) {
  Faces around = feature.all;
  FRFaceUtil::GetAdjacentFaces(feature.all, around);
  const BlendsAt blends(around);
  for (int before = -1; before != feature.all.Count();) {
    before = feature.all.Count();
    for (const CflFeature* blend : blends)
      if (LeansOn(*blend, feature.all)) feature.all.AddUniqueList(blend->GetFeatureData()->GetFaceList());
  }
  const CflAngleType outwards = type == FEA_DEPRESSION ? CflAngleType::Convex : CflAngleType::Concave;
  const FRFACE largest = LargestOf(feature.wallsAndEnds);
  for (const CflFeature* blend : blends) {
    if (StandsFor(blend, outwards) && !blend->GetFeatureData()->GetFaceList().Contains(largest))
      feature.wallsAndEnds.RemoveList(blend->GetFeatureData()->GetFaceList());
  }
}

/// In the order of the body, so that the answer is the same from whichever face the feature was grown.
Faces InBodyOrder(const Faces& faces, const MOD_BODY& body) {
  MODENT_LIST all;
  body.all_faces(all);
  Faces ordered;
  for (const MOD_FACE face : all) {
    if (faces.Contains(face)) ordered.Append(face);
  }
  return ordered;
}

/// A flat face with openings and no walls is no feature, and a plate has thousands of them.
bool IsPlate(const Faces& wallsAndEnds) {
  const MOD_FACE face(wallsAndEnds[0]);
  return wallsAndEnds.Count() == 1 && face.is_planar() && face.num_internal_loops() > 0;
}

GrownFeature WithBlendsAndContents(const Faces& wallsAndEnds, VOLUME_TYPE type) {
  if (IsPlate(wallsAndEnds)) return {wallsAndEnds, {}};
  GrownFeature feature{wallsAndEnds, wallsAndEnds};
  AddBlends(feature, type);
  AddContents(feature.all, feature.wallsAndEnds, type);
  const MOD_BODY body = MOD_FACE(wallsAndEnds[0]).body();
  return {InBodyOrder(feature.wallsAndEnds, body), InBodyOrder(feature.all, body)};
}

}  // namespace

GrownFeature GrowFeature(const MOD_FACE& picked, VOLUME_TYPE type) {
  return WithBlendsAndContents(WallsAndEnds(picked, type), type);
}

GrownFeature GrowBossToItsFoot(const MOD_FACE& picked, BossPlace place) {
  GrownFeature boss = WithBlendsAndContents(FacesAboveFoot(picked, place), FEA_PROTRUSION);
  AddHolesBetweenSides(boss.all);
  return boss;
}
