#include "modeler/healing/hollows/fill_over.h"

#include <algorithm>
#include <cmath>

#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/hollows/cut_bore.h"
#include "modeler/healing/hollows/faces_beyond.h"
#include "modeler/healing/hollows/hollow_plug.h"
#include "modeler/healing/hollows/mouths_in.h"

// What stands in a hollow cuts its walls and its floor to pieces, so that no edge around them says where it ends. But
// their surfaces still do, with those of the flat faces round its mouth. The solid between these takes in whatever is
// there.

namespace {

/// Flat faces that the hollow was cut into, with all of it behind them.
FaceSet LidsOf(const FaceGroup& walls) {
  const FaceSet set(walls.begin(), walls.end());
  FaceSet seen, lids;
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      MDLFace* const face = FaceAcross(side);
      if (!face || set.count(face) || !MOD_FACE(face).is_planar() || IsInnerCorner(side)) return;
      if (seen.insert(face).second && ShareBefore(face, walls) < FR_RESNOR) lids.insert(face);
    });
  return lids;
}

/// As a tray does at its top and at one end. Steps round a neck are open on more sides, and have no bounds there.
bool OpensTwoWaysAtMost(const FaceSet& lids) {
  std::vector<FRUnitVector> ways;
  for (const MDLFace* lid : lids) {
    const FRUnitVector out = MOD_FACE(const_cast<MDLFace*>(lid)).planar_normal();
    const auto isSame = [&](const FRUnitVector& way) { return std::abs(way % out) > 1 - FR_RESNOR; };
    if (std::none_of(ways.begin(), ways.end(), isSame)) ways.push_back(out);
  }
  return ways.size() <= 2;
}

/// Nothing but the walls and the lids.
GapSurroundings EmptyHollow(const FaceGroup& walls, const FaceSet& lids) {
  GapSurroundings gap(walls);
  const auto isOther = [&](const MDLFace* face) { return !lids.count(face) && !gap.gone.count(face); };
  const auto dropOthers = [&](FaceGroup& faces) {
    faces.erase(std::remove_if(faces.begin(), faces.end(), isOther), faces.end());
  };
  dropOthers(gap.faces);
  std::for_each(gap.sheets.begin(), gap.sheets.end(), dropOthers);
  gap.sheets.erase(std::remove_if(gap.sheets.begin(), gap.sheets.end(), std::mem_fn(&FaceGroup::empty)),
                   gap.sheets.end());
  gap.neighbours = lids;
  return gap;
}

/// The mouths of bores that lead right through the part, in faces that look the same way as the lid.
std::vector<MDLLoop*> BoresBehind(const MDLFace* lid, const FaceGroup& near) {
  const FRUnitVector out = MOD_FACE(const_cast<MDLFace*>(lid)).planar_normal();
  FaceGroup floors;
  std::copy_if(near.begin(), near.end(), std::back_inserter(floors), [&](MDLFace* face) {
    return face != lid && MOD_FACE(face).is_planar() && MOD_FACE(face).planar_normal() % out > 1 - FR_RESNOR;
  });
  std::vector<MDLLoop*> mouths = MouthsIn(floors);
  const auto isBlind = [&](const MDLLoop* mouth) { return FirstSeen(MiddleOf(mouth), -out, near).face != nullptr; };
  mouths.erase(std::remove_if(mouths.begin(), mouths.end(), isBlind), mouths.end());
  return mouths;
}

bool CutBores(MOD_BODY& filling, const FaceSet& lids, const FaceGroup& near, double reach) {
  for (const MDLFace* lid : lids) {
    const std::vector<MDLLoop*> mouths = BoresBehind(lid, near);
    if (mouths.size() > kMostBores ||
        !std::all_of(mouths.begin(), mouths.end(), [&](MDLLoop* mouth) { return CutBore(filling, mouth, reach); }))
      return false;
  }
  return true;
}

}  // namespace

bool FillOver(const FaceGroup& walls) {
  const FaceSet lids = LidsOf(walls);
  if (lids.empty() || !OpensTwoWaysAtMost(lids)) return false;
  MOD_BODY body(walls.front()->body);
  const GapSurroundings whole(walls), gap = EmptyHollow(walls, lids);
  MOD_BODY filling = HollowPlug(gap, HollowPlug::Growing::flatOverAll).Make({});
  if (filling.isNULL()) return false;
  const double reach = (whole.region.high() - whole.region.low()).len();
  if (CutBores(filling, lids, whole.faces, reach) && body.unite(filling))
    return std::none_of(walls.begin(), walls.end(), [](const MDLFace* wall) { return wall->live; });
  filling.delete_body();
  return false;
}
