#include "pockets/profile/floor_shadow.h"

#include "pockets/profile/cluster_model.h"
#include "profiles/cutting_sheet.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Corner patches touch the floor in a point only.
Faces WithBlends(const McPocketUtil& util, const Faces& floor) {
  Faces covered = floor;
  for (const MOD_FACE face : floor) {
    MODENT_LIST around;
    face.get_edge_and_vertex_adjacent_faces(around);
    for (const MOD_FACE neighbour : around) {
      CflFeature* blend = nullptr;
      if (util.GetFilletFeature(neighbour, blend)) covered.AddUnique(neighbour);
    }
  }
  return covered;
}

/// The largest face of a sheet that doesn't reach its border.
MOD_FACE InnerFace(const MOD_BODY& sheet) {
  const FRBox whole = sheet.get_box();
  MODENT_LIST faces;
  sheet.all_faces(faces);
  MOD_FACE largest;
  for (const MOD_FACE face : faces) {
    if (face.get_box() == whole) continue;
    if (largest.isNULL() || face.area(FR_RESABS) > largest.area(FR_RESABS)) largest = face;
  }
  return largest;
}

}  // namespace

MOD_BODY ShadowOfFloor(const McPocketUtil& util, const FRMcPocketFeature& pocket, const MOD_BODY& body) {
  const Faces& floor = pocket.GetCreatedEndFaces();
  if (floor.Count() == 0) return {};
  AFREntList<FREDGE> rim;
  FRFaceUtil::GetOuterBoundaryEdges(WithBlends(util, floor), rim);
  MODENT_LIST edges;
  for (const FREDGE& edge : rim) edges.push(edge);

  FRBox room = body.get_box();
  room.expand((room.high() - room.low()).len());
  const CuttingSheet plane(BottomOf(pocket), AxisOf(pocket), room);
  MOD_BODY sheet = plane.Body();
  if (!mil_modeler->ImprintEdgesNormalToBody(edges, sheet)) return {};
  const MOD_FACE inner = InnerFace(sheet);
  return inner.isNULL() ? MOD_BODY() : inner.make_sheet();
}
