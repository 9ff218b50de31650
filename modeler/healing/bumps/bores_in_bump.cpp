/*
 * Fills bores by gathering the faces round each one and having the modeler delete them and heal
 * the gap. HoleRound spreads from the bore across its neighbours and gives up with an empty group
 * once a face leaves the bump's region, which makes the fill fail. One EditScope spans all bores
 * and is kept only when each of them was filled.
 */
#include "modeler/healing/bumps/bores_in_bump.h"

#include <algorithm>

#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/framed_box.h"
#include "modeler/healing/checks/walls.h"

namespace {

/// As that of a nut's seat or of a counterbore.
bool IsFloor(const MDLFace* face) {
  const auto isRim = [](const MDLLoop* loop) { return !IsHole(loop); };
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    if (isRim(loop))
      for (MDLCoEdge* side : Ring(loop->start))
        if (!IsInnerCorner(side)) return false;
  return true;
}

/// All that bounds the hole. None when it leads out of the bump.
FaceGroup HoleRound(MDLFace* bore, const GapSurroundings& bump) {
  FaceGroup hole{bore};
  FaceSet seen{bore};
  // The group grows while it is walked, so it goes by index: push_back may move the elements.
  for (std::size_t i = 0; i < hole.size(); ++i) {
    if (!(bump.region >> BoxIn(bump.toFrame, hole[i]))) return {};
    ForEachSide(hole[i], [&](MDLCoEdge* side) {
      MDLFace* const next = FaceAcross(side);
      if (!next || (bump.gone.count(next) && !IsHollowRound(next))) return;
      if ((IsInnerCorner(side) || AreInOneHole(bore, next) || IsFloor(next)) && seen.insert(next).second)
        hole.push_back(next);
    });
  }
  return hole;
}

}  // namespace

bool FillBoresIn(const GapSurroundings& bump, const FaceSet& bores) {
  const MOD_BODY body(bump.faces.front()->body);
  EditScope scope(body.data());
  const auto fill = [&](const MDLFace* bore) {
    // A bore may have gone along with an earlier one of the same hole, and then counts as filled.
    if (!bore->live) return true;
    MODENT_LIST hole;
    for (MDLFace* face : HoleRound(const_cast<MDLFace*>(bore), bump)) hole.add(MOD_FACE(face));
    return hole.num_ents() > 0 && MOD_BODY(body).delete_faces_heal(hole) != 0;
  };
  return std::all_of(bores.begin(), bores.end(), fill) && scope.Keep();
}
