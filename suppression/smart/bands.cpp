#include "suppression/smart/bands.h"

#include "fr/topology.h"
#include "fr/topology/region.h"
#include "modeler/intersections/branch_through.h"

// A blend round the mouth of a hole, the end of a pin or the foot of a boss: a band of faces
// between two rims, each of which runs once round. No edge runs into the gap from one side,
// so nothing could be extended across it. The face there takes the band in as it is, and the
// edges of the other rim then move to where the two surfaces meet.

namespace {

struct Rim {
  AFREntList<FRCOEDGE> coedges;
  bool isPlain = false;  // no edge but its own touches it
  MOD_FACE Across() const { return MOD_COEDGE(coedges[0]).owner_face_partner(); }
  /// The face across would be unbounded without it.
  bool IsNeeded() const {
    const mil_surf_type type = Across().analytic_type();
    return MOD_COEDGE(coedges[0]).partner().loop().external() && type != mil_surf_type::sphere;
  }
};

std::vector<Rim> RimsOf(const FRRegion& region) {
  std::vector<Rim> rims;
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    Rim& rim = rims.emplace_back();
    AFREntList<FRCOEDGE> external;
    boundary->GetBoundaryCoedges(rim.coedges);
    boundary->GetExternalCoedges(external);
    rim.isPlain = external.Count() == 0;
  }
  return rims;
}

/// Removes the plain rim, so that the face across takes in the cover.
int MergeAcross(const Rim& plain, const MOD_FACE& cover) {
  const MOD_EDGE first = MOD_COEDGE(plain.coedges[0]).edge();
  if (!MilEulerOperators::DeleteEdgeMergeFaces(first, cover)) return 0;
  for (const MOD_COEDGE coedge : plain.coedges) {
    MOD_LOOP split;
    if (coedge.is_live() && !MilEulerOperators::DeleteEdgeSplitLoop(coedge.edge(), split)) return 0;
  }
  return 1;
}

bool Meets(const Rim& rim, const MOD_FACE& face, const FRBox& band) {
  AFREntList<FRFACE> seen;
  for (const MOD_COEDGE coedge : rim.coedges) {
    const MOD_FACE across = coedge.owner_face_partner();
    if (!seen.AddUnique(across)) continue;
    if (BranchThrough(across.geometry(), face.geometry(), coedge.mid_pos(), band).isNULL()) return false;
  }
  return true;
}

bool IsBand(const AFREntList<FRFACE>& faces) {
  const std::vector<Rim> rims = RimsOf(FRRegion(faces));
  if (rims.size() != 2 || !(rims[0].isPlain || rims[1].isPlain)) return false;
  if (!rims[0].IsNeeded() && !rims[1].IsNeeded()) return false;
  const int plain = rims[0].isPlain ? 0 : 1;
  return Meets(rims[1 - plain], rims[plain].Across(), FRFaceUtil::GetUnionBox(faces));
}

/// Corners of the band that are none of the faces it lay between.
int JoinRim(const Rim& rim) {
  for (const MOD_COEDGE coedge : rim.coedges) {
    if (!coedge.is_live() || coedge.next() == coedge || coedge.partner().previous() != coedge.next().partner())
      continue;
    if (!MilEulerOperators::DeleteVertexMergeEdges(coedge.GetEndVertex(), coedge.edge())) return 0;
  }
  return 1;
}

int CloseBand(FRSmartRun& run, const AFREntList<FRFACE>& faces) {
  const std::vector<Rim> rims = RimsOf(FRRegion(faces));
  const Rim &plain = rims[rims[0].isPlain ? 0 : 1], &other = rims[rims[0].isPlain ? 1 : 0];
  run.reshapedFaces.AddUnique(plain.Across());
  MODENT_LIST replaced, covers, loops[2];
  FaceListToModentList(faces, replaced);
  for (int i = 0; i < 2; ++i)
    for (const MOD_COEDGE coedge : rims[i].coedges) loops[i].add(coedge.edge());
  if (!MilEulerOperators::CoverBoundaryLoops(replaced, {}, 0, 2, loops, covers) || covers.num_ents() != 1) return 0;
  if (!MergeAcross(plain, covers[0]) || !JoinRim(other)) return 0;
  for (const MOD_COEDGE coedge : other.coedges) {
    if (!coedge.is_live()) continue;
    run.reshapedFaces.AddUnique(coedge.owner_face_partner());
    run.externalEdges.AddUnique(coedge.edge());
    run.mergeVertices.AddUnique(coedge.GetEndVertex());
  }
  return 1;
}

using Band = AFREntList<FRFACE>;

std::vector<Band> BandsAmong(const AFREntList<FRFACE>& faces) {
  std::vector<Band> bands;
  AFRList<FRRegion*> regions;
  CreateRegions(faces, regions);
  for (const FRRegion* region : regions)
    if (IsBand(region->GetFaces())) bands.push_back(region->GetFaces());
  DeleteRegions(regions);
  return bands;
}

}  // namespace

int CloseBands(FRSmartRun& run, AFREntList<FRFACE>& faces) {
  for (const Band& band : BandsAmong(faces)) {
    if (!CloseBand(run, band)) return 0;
    faces.RemoveList(band);
  }
  return 1;
}
