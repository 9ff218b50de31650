#include "modeler/bodies/volume_checks.h"
#include "suppression/smart/coincidence.h"
#include "suppression/smart/face_checks.h"
#include "suppression/smart/steps.h"

void MakeSheetBodies(const AFREntList<FRFACE>& faces, MODENT_LIST& sheets) {
  for (const MOD_FACE face : faces) sheets.push(face.make_sheet().entity());
}

void DeleteSheetBodies(MODENT_LIST& sheets) {
  for (int i = 0; i < sheets.num_ents(); ++i) MOD_BODY(sheets[i]).delete_body();
  sheets.clear();
}

namespace {

/// A face that its check rejects takes its geometry again, the other way round: a flipped
/// face is the likely error of a copy.
int RefreshFaceGeometry(const MOD_FACE& face) {
  int errors = 0;
  MDLCheckTopology(face, errors);
  if (errors <= 0) return 1;
  if (!MilSetGeometry::SetFaceGeometry(face, face, !face.sense())) return 0;
  MODENT_LIST edges, vertices;
  face.all_edges(edges);
  face.all_vertices(vertices);
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MOD_EDGE edge(edges[i]);
    if (!MilSetGeometry::SetEdgeGeometry(edge, edge, edge.sense())) return 0;
  }
  for (int i = 0; i < vertices.num_ents(); ++i)
    if (!MilSetGeometry::SetVertexGeometry(vertices[i], MOD_VERTEX(vertices[i]))) return 0;
  return 1;
}

int ShrinkZeroEdges(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  for (int i = 0; i < coedges.num_ents(); ++i) {
    const MOD_COEDGE coedge(coedges[i]);
    if (!coedge.is_live() || coedge.next() == coedge || !HasCoincidentEnds(coedge)) continue;
    if (!MilEulerOperators::DeleteEdgeMergeVertices(coedge.edge(), coedge.edge().start_vertex())) return 0;
  }
  return 1;
}

int DropEmptySheets(MODENT_LIST& sheets) {
  MODENT_LIST kept;
  for (int i = 0; i < sheets.num_ents(); ++i) {
    MOD_BODY sheet(sheets[i]);
    if (CheckZeroAreaFace(sheet.face())) {
      sheet.delete_body();
      continue;
    }
    kept.push(sheet.entity());
  }
  sheets = kept;
  for (int i = 0; i < sheets.num_ents(); ++i)
    if (!ShrinkZeroEdges(MOD_BODY(sheets[i]).face())) return 0;
  return 1;
}

int PrepareSheets(const MODENT_LIST& sheets, bool turn) {
  for (int i = 0; i < sheets.num_ents(); ++i) {
    MOD_BODY sheet(sheets[i]);
    if (!RefreshFaceGeometry(sheet.face())) return 0;
    if (turn) sheet.reverse();
  }
  return 1;
}

/// Closed, the right way out, and sound.
int IsSound(const MOD_BODY& solid, FRVolumeType type) {
  int valid = 0;
  if (type != FRVolumeType::neither && !IsRightWayOut(solid)) return 0;
  return solid.mil_check(valid) && valid;
}

}  // namespace

int CreateFeatureSolid(const FRVolumeFeature& feature, MODENT_LIST& featureSheets, MODENT_LIST& createdSheets,
                       MOD_BODY& solid) {
  const FRVolumeType type = feature.GetVolumeType();
  const bool isProtrusion = type == FRVolumeType::protrusion;
  if (!DropEmptySheets(createdSheets)) return 0;
  if (!PrepareSheets(featureSheets, !isProtrusion) || !PrepareSheets(createdSheets, isProtrusion)) return 0;
  MODENT_LIST all = featureSheets;
  all.push(createdSheets);
  MOD_BODY joined;
  if (!mil_modeler->StitchBodies(all, joined, 1)) return 0;
  if (!IsSound(joined, type)) {
    joined.delete_body();
    return 0;
  }
  solid = joined;
  DeleteSheetBodies(featureSheets);
  DeleteSheetBodies(createdSheets);
  return 1;
}
