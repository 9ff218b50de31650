#include "suppression/smart/face_checks.h"

#include <cmath>

#include "fr/topology/region.h"
#include "modeler/bodies/make_sheet.h"
#include "suppression/smart/coincidence.h"
#include "suppression/smart/steps.h"

int CheckZeroAreaFace(const MOD_FACE& face) {
  if (std::abs(face.area(0.01)) < FR_KERN_RESABS * FR_KERN_RESABS) return 1;
  MODENT_LIST edges;
  if (face.all_edges(edges) != 2) return 0;
  const MOD_EDGE first(edges[0]), second(edges[1]);
  const FRPosition middle = first.mid_pos();
  FRPosition closest;
  second.getClosestPointOn(middle, closest);
  return !Coincide(middle, first.start_pos()) && !Coincide(middle, first.end_pos()) && Coincide(middle, closest);
}

namespace {

void ShrinkZeroEdges(const MOD_FACE& face) {
  MODENT_LIST edges;
  face.all_edges(edges);
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MOD_EDGE edge(edges[i]);
    if (HasCoincidentEnds(edge)) MilEulerOperators::DeleteEdgeMergeVertices(edge, edge.start_vertex());
  }
}

/// The border runs back over itself at a corner.
bool FoldsBack(const MOD_FACE& face) {
  MODENT_LIST coedges;
  if (face.GetAllCoedges(coedges) < 3) return false;
  for (int i = 0; i < coedges.num_ents(); ++i) {
    const MOD_COEDGE coedge(coedges[i]);
    if (HasCoincidentEnds(coedge)) continue;
    if (coedge.next().edge().is_on_edge(coedge.start_pos()) || coedge.previous().edge().is_on_edge(coedge.end_pos()))
      return true;
  }
  return false;
}

int IsValidSheet(const MOD_BODY& sheet) {
  int valid = 0;
  return sheet.mil_check(valid) && valid;
}

}  // namespace

int CheckCreatedFace(const MOD_FACE& face) {
  MOD_BODY sheet = face.make_sheet();
  if (sheet.isNULL()) return 0;
  ShrinkZeroEdges(sheet.face());
  const int sound = CheckZeroAreaFace(sheet.face()) || (IsValidSheet(sheet) && !FoldsBack(sheet.face()));
  sheet.delete_body();
  return sound;
}

int CheckFaces(const AFREntList<FRFACE>& faces) {
  for (const MOD_FACE face : faces) {
    if (!face.is_live()) continue;
    MOD_BODY sheet = MakeChangedSheet(face);
    const int valid = !sheet.isNULL() && IsValidSheet(sheet);
    sheet.delete_body();
    if (!valid) return 0;
  }
  return 1;
}

namespace {

/// Whether the border of a face lies on another that looks the other way, and runs along
/// that one's border in one stretch at most.
int CheckFaceEnclosure(const MOD_FACE& face, const MOD_FACE& around) {
  if (face.sense() == around.sense()) return 1;
  MODENT_LIST border, edgesAround;
  face.loop().all_coedges(border);
  MOD_LOOP loopAround = around.loop();
  loopAround.all_coedges(edgesAround);
  const auto runsAlongBorder = [&](const MOD_COEDGE& coedge) {
    for (int i = 0; i < edgesAround.num_ents(); ++i)
      if (MOD_COEDGE(edgesAround[i]).edge().is_on_edge(coedge.mid_pos())) return true;
    return false;
  };
  int changes = 0;
  for (int i = 0; i < border.num_ents(); ++i) {
    const MOD_COEDGE coedge(border[i]);
    if (!around.isOnFace(coedge.start_pos())) return 0;
    changes += i > 0 && runsAlongBorder(coedge) != runsAlongBorder(border[i - 1]);
  }
  return changes <= 2;
}

}  // namespace

int PerformLocalCheckCreatedFaces(const FRSmartRun& run) {
  for (const FRFACE& face : run.createdFaces)
    if (!CheckCreatedFace(face)) return 0;
  const FRRegion region(run.createdFaces);
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    AFREntList<FRCOEDGE> coedges;
    boundary->GetBoundaryCoedges(coedges);
    for (const MOD_COEDGE coedge : coedges) {
      const bool foldsBack = coedge.mid_norm() % coedge.partner().mid_norm() < 0;
      if (foldsBack && !CheckFaceEnclosure(coedge.owner_face(), coedge.owner_face_partner())) return 0;
    }
  }
  return 1;
}
