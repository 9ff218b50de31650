/*
 * Joins a pocket's floor with the concave blends at its edge and the patches between them,
 * imprints the outer rim of these faces on a plane sheet at the pocket's bottom and returns the
 * region enclosed there as a sheet of its own. The blends have to be collected before the rim is
 * taken, or the outline would shrink to the bare floor. An empty floor, a failed imprint or a
 * sheet without an inner face gives a null body.
 */
#include "pockets/profile/floor_shadow.h"

#include "foundation/entity_lists.h"
#include "pockets/pool/blends.h"
#include "pockets/profile/cluster_model.h"
#include "profiles/cutting_sheet.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Whether the face rounds the foot of a wall on the floor, and doesn't only end there.
bool IsFootOfWall(const McPocketUtil& util, const MOD_FACE& face, const MOD_FACE& floor) {
  const CflFeature* const blend = BlendOf(util, face);
  return blend && blend->GetGeom()->GetAngleType() == CflAngleType::Concave && LeansOn(*blend, floor);
}

/// Where blends meet, a patch stands between them that touches the floor in a point only.
bool IsPatchBetween(const Faces& blends, const MOD_FACE& face) {
  const MODENT_LIST around = FacesAround(face);
  return std::count_if(around.begin(), around.end(), [&](const MOD_FACE& next) { return blends.Contains(next); }) > 1;
}

Faces BlendsAround(const McPocketUtil& util, const MOD_FACE& floor) {
  MODENT_LIST besides, atCorners;
  floor.get_adjacent_faces(besides);
  floor.get_edge_and_vertex_adjacent_faces(atCorners);
  Faces blends, patches;
  for (const MOD_FACE face : besides)
    if (IsFootOfWall(util, face, floor)) blends.AddUnique(face);
  // Needs the finished list of blends, as a patch must touch at least two of them. Patches are
  // gathered apart, so one patch can't count as a blend for the next.
  for (const MOD_FACE face : atCorners)
    if (!blends.Contains(face) && BlendOf(util, face) && IsPatchBetween(blends, face)) patches.AddUnique(face);
  return blends.AddUniqueList(patches);
}

/// The largest face of a sheet that doesn't reach its border.
MOD_FACE InnerFace(const MOD_BODY& sheet) {
  const FRBox whole = sheet.get_box();
  MODENT_LIST faces;
  sheet.all_faces(faces);
  MOD_FACE largest;
  for (const MOD_FACE face : faces) {
    // What is left around the imprint has the same box as the whole sheet. If nothing was cut out,
    // the single face is skipped here too and the result stays null.
    if (face.get_box() == whole) continue;
    if (largest.isNULL() || face.area(FR_RESABS) > largest.area(FR_RESABS)) largest = face;
  }
  return largest;
}

}  // namespace

MOD_BODY ShadowOfFloor(const McPocketUtil& util, const FRMcPocketFeature& pocket, const FRBox& part) {
  const Faces& floor = pocket.GetCreatedEndFaces();
  if (floor.Count() == 0) return {};
  Faces covered = floor;
  for (const FRFACE& face : floor) covered.AddUniqueList(BlendsAround(util, face));
  AFREntList<FREDGE> rim;
  FRFaceUtil::GetOuterBoundaryEdges(covered, rim);

  const CuttingSheet plane(BottomOf(pocket), AxisOf(pocket), RoomForOutlines(part));
  MOD_BODY sheet = plane.Body();
  if (!mil_modeler->ImprintEdgesNormalToBody(EntitiesOf(rim), sheet)) return {};
  const MOD_FACE inner = InnerFace(sheet);
  return inner.isNULL() ? MOD_BODY() : inner.make_sheet();
}
