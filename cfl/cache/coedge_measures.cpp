/*
 * Compares coedges as points (u, v, 0) with unit tangents and goes back to space only for the
 * final distance or arc. Middle frames come from the edge cache through GetData, whose result is
 * mostly dereferenced untested, so the coedges passed in must have a cache. The two arc measures
 * ask the face's curvature summary which parameter to vary, hold the other one fixed and fit a
 * circle through three surface points.
 */
#include <algorithm>
#include <cmath>

#include "cfl/cache/local_geometry.h"
#include "fr/cfl/controls.h"

// Measures across a face, taken in its parameter plane: which coedge lies opposite, how
// wide the face is, and whether a section across it is an arc.

namespace {

constexpr int kSamplesOfClosedEdge = 4;

/// The offset of a point from the line through the frame along its coedge.
FRVector Offset(const FRPosition& point, const CflEdgePointFrame& from) {
  const FRVector along = from.GetParameterTangent();
  const FRVector difference = point - from.GetParameterPoint();
  // The tangent is a unit vector, so the dot product is the length to remove: with the tangent (1,
  // 0) a difference of (3, 2) leaves (0, 2).
  return difference - along * (difference % along);
}

struct UVBounds {
  explicit UVBounds(const MOD_FACE& face) {
    double bounds[4] = {0, 0, 0, 0};
    face.GetUVBounds(bounds);
    uLow = bounds[0], uHigh = bounds[1], vLow = bounds[2], vHigh = bounds[3];
  }
  double uLow, uHigh, vLow, vHigh;
};

int ArcThrough(const MOD_SURFACE& surface, const double u[3], const double v[3], FRPosition points[3], double& radius,
               FRPosition* centre, FRUnitVector* axis) {
  for (int i = 0; i < 3; ++i) surface.eval_UVparam(u[i], v[i], &points[i]);
  FRPosition middle;
  FRVector spoke;
  FRUnitVector normal;
  const int circular = simArePointsCircular(points, 3, middle, spoke, normal);
  // Without a circle the radius becomes 0, while the centre and the axis keep whatever the caller
  // had in them.
  radius = circular ? spoke.len() : 0.0;
  if (circular && centre) *centre = middle;
  if (circular && axis) *axis = normal;
  return circular;
}

/// The index of the parameter that lies nearest to either bound.
int NearestToBorder(const double parameters[3], double low, double high) {
  // With bounds 0 and 10 the parameters 3, 6 and 9 have gaps 3, 4 and 1, so index 2 wins; on a tie
  // the first one does.
  const auto gap = [&](double p) { return std::min(std::abs(low - p), std::abs(high - p)); };
  return static_cast<int>(
      std::min_element(parameters, parameters + 3, [&](double a, double b) { return gap(a) < gap(b); }) - parameters);
}

}  // namespace

std::vector<CflEdgePointFrame> CflCoedge::GetSampleFrames() const {
  const CflEdgePointFrame* middle = GetData();
  if (!middle) return {};
  std::vector<CflEdgePointFrame> frames{*middle};
  if (m_coedge.GetStartVertex() != m_coedge.GetEndVertex()) return frames;
  double t0 = 0, t1 = 0;
  m_coedge.start_end_params_pos(t0, t1);
  for (int i = 1; i < kSamplesOfClosedEdge; ++i) {
    // Gives 0.75, 0 and 0.25 of the range, which together with the middle at 0.5 puts the four
    // frames a quarter apart.
    const double way = std::fmod(0.5 + double(i) / kSamplesOfClosedEdge, 1.0);  // a spline has nothing beyond its ends
    frames.push_back(GetPointFrameAt(t0 + (t1 - t0) * way));
  }
  return frames;
}

int CflCoedge::IsIsoParametric() const {
  const CflEdgePointFrame& frame = *GetData();
  const FRUnitVector& line = frame.GetIsoDirection() == 1 ? frame.uDirection : frame.vDirection;
  // Both are unit vectors, so the length is the sine of the angle between them; the limit is a
  // hundred times tighter than the one in IsSmooth.
  return (line * frame.tangent).len() < CflGlobals::GetTangentTol() / 100;
}

int CflCoedge::FindOppositeCoedge(const CflCoedgeList& list, CflCoedge& opposite) const {
  const CflEdgePointFrame& own = *GetData();
  double best = 0.0;
  int found = 0;
  for (const CflCoedge& coedge : list) {
    const CflEdgePointFrame& frame = *coedge.GetData();
    const double against = -(frame.GetParameterTangent() % own.GetParameterTangent());
    // Distance is weighted by how squarely the coedge runs against this one. Exactly against at
    // distance 4 scores 4, perpendicular at distance 9 scores 0, and the same direction scores
    // below 0 and can't win. This coedge itself has no offset, so it may be in the list.
    const double score = against * Offset(frame.GetParameterPoint(), own).len();
    if (score <= best + FR_KERN_RESNOR) continue;
    best = score;
    opposite = coedge;
    found = 1;
  }
  return found;
}

// Closed edges count with points all round, this one's own included, so that the answer
// doesn't depend on where a circle starts: a disc answers its diameter.
double CflCoedge::GetDistanceAcross(const CflCoedgeList& list, CflCoedge& farthest) const {
  const CflEdgePointFrame& own = *GetData();
  double best = 0.0;
  FRPosition foot = own.GetParameterPoint();
  for (const CflCoedge& coedge : list)
    for (const CflEdgePointFrame& frame : coedge.GetSampleFrames()) {
      const FRVector across = Offset(frame.GetParameterPoint(), own);
      if (across.len() <= best + FR_KERN_RESNOR) continue;
      best = across.len();
      // The foot lies straight across from the own middle, not at the sample: from (0, 0) with
      // tangent (1, 0), a sample at (3, 2) gives (0, 2). If nothing lies off the line, the foot
      // stays at the own point and `farthest` is not set.
      foot = own.GetParameterPoint() + across;
      farthest = coedge;
    }
  FRPosition opposite;
  m_coedge.owner_face().geometry().eval_UVparam(foot.x(), foot.y(), &opposite);
  return opposite.distance(own.position);
}

int CflCoedge::GetEdgeArcRadius(double relativeTolerance, int samples, double& radius, FRPosition& point) const {
  const MOD_FACE face = m_coedge.owner_face();
  const int direction = CflFace(face).GetCurvatureInfo(relativeTolerance, samples).GetCircularDirection();
  double t0 = 0, t1 = 0;
  m_coedge.start_end_params_pos(t0, t1);
  double u[3], v[3];
  const double parameters[] = {t0, (t0 + t1) * 0.5, t1};
  for (int i = 0; i < 3; ++i) m_coedge.GetSurfaceParams(parameters[i], u[i], v[i]);

  // All three on the parameter line through the sample that is nearest to the face's border.
  const UVBounds bounds(face);
  const int nearest =
      direction == 1 ? NearestToBorder(v, bounds.vLow, bounds.vHigh) : NearestToBorder(u, bounds.uLow, bounds.uHigh);
  double* fixed = direction == 1 ? v : u;
  // In direction 1 with v = 0.1, 0.2, 0.4 and bounds 0 and 1, all three take v = 0.1 and keep
  // their own u. Only the nearest sample is sure to keep both its parameters, which is why `point`
  // is taken from it.
  std::fill(fixed, fixed + 3, double(fixed[nearest]));
  FRPosition points[3];
  const int circular = ArcThrough(face.geometry(), u, v, points, radius, nullptr, nullptr);
  point = points[nearest];
  return circular;
}

int CflCoedge::GetSectionArc(double relativeTolerance, int samples, const FRPosition& point, double& radius,
                             FRPosition* centre, FRUnitVector* axis) const {
  const MOD_FACE face = m_coedge.owner_face();
  const int direction = CflFace(face).GetCurvatureInfo(relativeTolerance, samples).GetCircularDirection();
  double pu = 0, pv = 0;
  face.geometry().param(point, pu, pv);
  const UVBounds bounds(face);
  const double wholeU[] = {bounds.uLow, (bounds.uLow + bounds.uHigh) * 0.5, bounds.uHigh};
  const double wholeV[] = {bounds.vLow, (bounds.vLow + bounds.vHigh) * 0.5, bounds.vHigh};
  const double atU[] = {pu, pu, pu}, atV[] = {pv, pv, pv};
  FRPosition points[3];
  // An arc in u needs the whole u range at the point's v, and the other way round.
  return direction == 1 ? ArcThrough(face.geometry(), wholeU, atV, points, radius, centre, axis)
                        : ArcThrough(face.geometry(), atU, wholeV, points, radius, centre, axis);
}

void CflSplitCoedgesByDirection(const CflCoedgeList& list, CflCoedgeList& same, CflCoedgeList& opposite) {
  if (list.empty()) return;
  const FRVector first = list.front().GetData()->GetParameterTangent();
  for (const CflCoedge& coedge : list) {
    const double with = coedge.GetData()->GetParameterTangent() % first;
    // The first coedge itself lands in `same`. One that runs square to it has a dot product of 0
    // and goes into neither list. Both lists are appended to, not cleared.
    if (with > FR_RESABS) same.push_back(coedge);
    if (with < -FR_RESABS) opposite.push_back(coedge);
  }
}

int CflOrderCoedgesAlongLoop(CflCoedgeList& list, const CflCoedge& start) {
  CflCoedgeList ordered;
  // The walk never looks at `start`, so a list that holds it comes out short and gives 0. So does
  // a list with a duplicate, since each coedge of the loop is added once. `list` is replaced only
  // after the count matches.
  for (MOD_COEDGE at = start.Get().next(); at != start.Get() && ordered.size() < list.size(); at = at.next()) {
    const auto it = std::find(list.begin(), list.end(), CflCoedge(at));
    if (it != list.end()) ordered.push_back(*it);
  }
  if (ordered.size() != list.size()) return 0;
  list = ordered;
  return 1;
}
