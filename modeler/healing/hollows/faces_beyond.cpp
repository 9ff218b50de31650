#include "modeler/healing/hollows/faces_beyond.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/hollows/flat_lid.h"
#include "modeler/healing/hollows/mouths_in.h"

// A face that was cut by the hollow has all of it behind it, or nearly all where the part has an inner corner there. A
// wall of another hollow has some of it on both sides. But whether a bore in the floor runs on or ends there is told by
// what one sees through it.

namespace {

std::vector<FRPosition> PointsAround(const FaceGroup& faces) {
  std::vector<FRPosition> points;
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (MDLCoEdge* coedge : Ring(loop->start))
        for (const FRPosition& p : {MOD_COEDGE(coedge).start_pos(), MOD_COEDGE(coedge).mid_pos()}) points.push_back(p);
  return points;
}

/// Damaged parts may have edges without a curve, or with more or fewer faces than two.
bool IsWhole(const FaceGroup& faces) {
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start))
        if (!coedge->partner[0] || coedge->edge->coedges.size() != 2 || !coedge->edge->curve) return false;
  return true;
}

/// How far the hollow reaches before the face, as a share of all its reach across that.
double ShareBefore(MDLFace* face, const std::vector<FRPosition>& hollow) {
  constexpr std::size_t kEnough = 50;  // free forms take long to tell how far away a point is
  const std::size_t step = MOD_FACE(face).analytic_type() == mil_surf_type::general ? hollow.size() / kEnough + 1 : 1;
  double before = FR_SPLINE_POS_TOL, behind = FR_SPLINE_POS_TOL;
  for (std::size_t i = 0; i < hollow.size(); i += step) {
    const FRPosition foot = MOD_FACE(face).geometry().GetClosestPoint(hollow[i]);
    const double height = (hollow[i] - foot) % MOD_FACE(face).normal(foot);
    before = std::max(before, height), behind = std::max(behind, -height);
  }
  return before > FR_SPLINE_POS_TOL ? before / (before + behind) : 0;
}

}  // namespace

double ShareBefore(MDLFace* face, const FaceGroup& walls) {
  return ShareBefore(face, PointsAround(walls));
}

std::vector<FacesBeyond> FacesBeyondWalls(const FaceGroup& walls) {
  constexpr double kMostBefore = 0.35, kStep = 0.05;
  constexpr std::size_t kMostAnswers = 3;  // each takes its time
  if (!IsWhole(walls)) return {};
  FaceSet through, blind;
  for (const MDLLoop* mouth : MouthsIn(walls)) {
    FaceSet& faces = SeesOneOf(walls, mouth->start->partner[0]) ? blind : through;
    for (const MDLCoEdge* side : Ring(mouth->start)) faces.insert(side->partner[0]->loop->face);
  }
  const std::vector<FRPosition> hollow = PointsAround(walls);
  std::map<double, FaceSet> byShare{{0, through}};
  for (const MDLLoop* loop : BorderLoops(walls, {walls.begin(), walls.end()}))
    if (!through.count(loop->face) && !blind.count(loop->face))
      byShare[std::ceil(ShareBefore(loop->face, hollow) / kStep) * kStep].insert(loop->face);
  std::vector<FacesBeyond> answers;
  FaceSet lids;
  for (const auto& [share, faces] : byShare) {
    if (share > kMostBefore || answers.size() == kMostAnswers) break;
    lids.insert(faces.begin(), faces.end());
    answers.push_back({lids, {}, {}});
  }
  if (FacesBeyond flat = answers.front(); CloseBetweenRims(walls, flat)) answers.push_back(flat);
  if (through.empty()) return answers;
  answers.push_back(answers.front());
  for (const MDLFace* face : through) answers.back().lids.erase(face);
  return answers;
}
