/*
 * Cuts the walls of a pocket with a plane and makes a sheet of the outline, with a map from the
 * sheet's edges to the walls. CreateProfileSheetBody leads: it has GetShellEdges walk round the
 * ring of walls, or bounds a lone round wall directly, and hands the face infos to FRParamUtils
 * for the cut. CreateEdgeFaceMapForProfile then matches sheet edges with profile segments by
 * geometry. It looks walls up by segment pointer, so it has to run while the profile still exists.
 */
#include "fr/profiles/pocket_parameterizer.h"
#include "profiles/lone_wall.h"
#include "profiles/pocket_faces.h"
#include "topology/coedges.h"
#include "topology/sheets.h"

namespace {

/// The next wall of the ring and the edge that leads to it, which no step has used yet.
bool StepAlongShell(const PocketFaces& walls, const MOD_FACE& before, MOD_FACE& wall, AFREntList<FREDGE>& edges) {
  for (const MOD_FACE next : FacesAround(wall)) {
    // With three or more walls the step may not turn back. With two, the way on is back to the
    // wall just left, over another edge they share.
    if (!walls.Contains(next) || (walls.Count() > 2 && next == before)) continue;
    const MODENT_LIST shared = wall.find_common_coedge_list(next);
    for (const MOD_COEDGE coedge : shared) {
      // AddUnique refuses an edge taken earlier, so two walls that share two edges use up one in
      // each direction.
      if (!edges.AddUnique(coedge.edge())) continue;
      wall = next;
      return true;
    }
  }
  return false;
}

}  // namespace

int FRPocketParameterizer::GetShellEdges(const FRUtilPocketFeature* feature, AFREntList<FREDGE>& edges) const {
  const Faces walls = feature ? AllWalls(*feature) : Faces();
  if (walls.Count() == 0) return 0;
  edges.Clear();
  MOD_FACE wall(walls[0]), before;
  // One step for each wall: with A, B and C the edges come out as AB, BC, CA. The first step may
  // go either way, as nothing has been left yet.
  for (int i = 0; i < walls.Count(); ++i) {
    const MOD_FACE here = wall;
    // A ring that breaks off gives 0, but the edges found so far stay in the list.
    if (!StepAlongShell(walls, before, wall, edges)) return 0;
    before = here;
  }
  return 1;
}

namespace {

/// Whether a point of a curve lies on the segment, not on the rest of its circle. A segment
/// whose run isn't known takes the shorter way round, as its sheet does.
bool LiesWithin(const FRProfileSegment& segment, const FRPosition& point) {
  const MOD_CURVE curve = segment.GetCurve();
  double start = 0, middle = 0, end = 0, period = 0;
  int isClosed = 0;
  curve.GetParam(segment.StartPos(), start);
  curve.GetParam(segment.EndPos(), end);
  curve.GetParam(point, middle);
  FRParamUtils().GetCurvePeriodicity(curve, isClosed, period);
  if (!isClosed) return middle > std::min(start, end) - FR_RESABS && middle < std::max(start, end) + FR_RESABS;

  // How far it is upwards from one parameter to another, over the seam if need be: with a period
  // of 360 degrees, 350 to 10 is 10 - 350 + 360 = 20.
  const auto onwards = [&](double from, double to) { return to < from ? to - from + period : to - from; };
  const ProfileOrientation run = segment.GetCurveOrientation();
  const bool isTurned =
      run == ProfileOrientation::Unknown ? onwards(start, end) > period / 2 : run == ProfileOrientation::Against;
  // After the swap the segment runs upwards from start to end, so one comparison of lengths
  // decides. With an unknown run, 10 to 350 measures 340, more than half, and becomes 350 to 10.
  if (isTurned) std::swap(start, end);
  return onwards(start, middle) < onwards(start, end) + FR_RESABS;
}

bool RunsAlong(const MOD_EDGE& edge, const FRProfileSegment& segment, bool isOnly) {
  const FRPosition middle = edge.mid_pos();
  if (!segment.GetCurve().isNULL() && !MOD_CURVE(segment.GetCurve()).TestPointOnCurve(middle, 1)) return false;
  // A lone segment may be a closed curve whose edge starts elsewhere, so the ends aren't compared.
  if (isOnly) return true;
  // Two arcs of one circle can share both ends; there the edge's middle decides. For a line the
  // ends are enough.
  const bool sameEnds = (edge.start_pos() == segment.StartPos() && edge.end_pos() == segment.EndPos()) ||
                        (edge.start_pos() == segment.EndPos() && edge.end_pos() == segment.StartPos());
  return sameEnds && (segment.GetCurveType() == FR_CURVE_TYPE::Line || LiesWithin(segment, middle));
}

}  // namespace

void FRPocketParameterizer::CreateEdgeFaceMapForProfile(const FRParamUtils& utils, const FRProfile* profile,
                                                        const AFR_Lin_List&, const MOD_BODY& sheet,
                                                        FRMap<FREDGE, FRFACE>& wallOfEdge) const {
  if (sheet.isNULL() || !profile || profile->Count() == 0) return;
  const FRParamUtils::FaceOfSegment faceOfSegment = utils.GetProfileFaceIndexMap();
  MODENT_LIST edges;
  sheet.face().all_edges(edges);
  for (const MOD_EDGE edge : edges) {
    FRFACE& wall = wallOfEdge[edge];
    // An edge without a matching segment, or whose segment has no known face, stays in the map
    // with a null face.
    wall = FRFACE();
    for (FRProfileSegment* segment : *profile) {
      if (!segment || !RunsAlong(edge, *segment, profile->Count() == 1)) continue;
      if (const FRFACE* const face = faceOfSegment.Find(segment)) wall = *face;
      break;
    }
  }
}

int FRPocketParameterizer::CreateProfileSheetBody(const FRUtilPocketFeature* feature, const FRPosition& onPlane,
                                                  const FRUnitVector& normal, MOD_BODY& sheet,
                                                  FRMap<FREDGE, FRFACE>& wallOfEdge, int) const {
  const Faces walls = feature ? AllWalls(*feature) : Faces();
  // A single wall with two outer loops closes on itself and has no neighbour to step to, so
  // GetShellEdges is passed over.
  const bool isRound = walls.Count() == 1 && MOD_FACE(walls[0]).num_external_loops() == 2;
  AFREntList<FREDGE> edges;
  if (!isRound && !GetShellEdges(feature, edges)) return 0;
  MOD_BODY cuttingSheet = SheetInPlane(onPlane, normal);
  if (cuttingSheet.isNULL()) return 0;

  FRParamUtils utils;
  AFR_Lin_List infos;
  FRProfile* profile = nullptr;
  if (isRound) {
    infos.push(BoundLoneWall(walls[0], onPlane, normal));
  } else {
    utils.BuildFaceInfoList(edges, walls, infos);
  }
  const int cut = utils.CreateProfileSketchUsingIntersection(infos, cuttingSheet, profile, 1, 0);
  sheet = utils.GetProfileSheetBody();
  // The cut may report success and still leave no face; that counts as failure too.
  const int made = cut && sheet.num_faces() > 0;
  if (made) CreateEdgeFaceMapForProfile(utils, profile, infos, sheet, wallOfEdge);
  cuttingSheet.delete_body();
  utils.DeleteProfiles(profile);
  utils.DeleteFaceInfoList(infos);
  return made;
}
