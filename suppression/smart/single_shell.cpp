#include "suppression/smart/single_shell.h"

#include <algorithm>

#include "fr/topology/region.h"
#include "suppression/connected.h"

// Only faces with several borders can have held parts of a body together. Their neighbours
// must still reach each other over common edges.

FRSingleShellCheck::FRSingleShellCheck(const AFREntList<FRFACE>& faces) {
  AFRList<FRRegion*> regions;
  CreateRegions(faces, regions);
  for (const FRRegion* region : regions) {
    std::vector<MOD_FACE>& around = m_around.emplace_back();
    for (const FRBoundary* border : region->GetOuterLoops()) {
      AFREntList<FRCOEDGE> coedges;
      border->GetBoundaryCoedges(coedges);
      around.push_back(MOD_COEDGE(coedges[0]).owner_face_partner());
    }
  }
  DeleteRegions(regions);
}

int FRSingleShellCheck::Passes() const {
  return std::all_of(m_around.begin(), m_around.end(), [](std::vector<MOD_FACE> around) {
    const auto hasJoined = [](const MOD_FACE& face) { return !face.is_live(); };  // another one of them
    around.erase(std::remove_if(around.begin(), around.end(), hasJoined), around.end());
    return HangTogether(around);
  });
}
