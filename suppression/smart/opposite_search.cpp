/*
 * Finds what the extension of a hole's start edge can meet: faces across the hole, and edges that
 * continue it on the same curve. For each face, candidate points come from curve and surface
 * intersections or, where surfaces only touch, from tangent ends and vertices. Each point is then
 * rated by its distance and by the number of borders it misses. The start edge's own hole is
 * searched first and other open holes after it if the run allows, all into one list that is
 * finally sorted best first.
 */
#include "suppression/smart/opposite_search.h"

#include <algorithm>
#include <functional>

#include "suppression/smart/coincidence.h"
#include "suppression/smart/extended_geometry.h"

namespace {

using Points = std::vector<FRPosition>;

// Takes ownership of the array that an intersector allocated and frees it after copying, even if
// the copy throws.
Points TakePoints(int count, FRPosition* points) {
  const std::unique_ptr<FRPosition[]> owned(points);
  return Points(points, points + count);
}

Points Intersect(const MOD_CURVE& a, const MOD_CURVE& b) {
  FRPosition* points = nullptr;
  int count = 0;
  // CurveOf gives a null curve for a missing or dummy edge, which therefore simply yields no
  // points here.
  if (a.isNULL() || b.isNULL()) return {};
  MilIntersectors::IntersectCurveWithCurve(a, b, count, points);
  return TakePoints(count, points);
}

Points Intersect(const MOD_FACE& face, const MOD_CURVE& curve) {
  FRPosition* points = nullptr;
  int count = 0;
  if (curve.isNULL()) return {};
  MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), curve, count, points);
  return TakePoints(count, points);
}

/// Searches a hole for what the extension of a start edge meets. The start edge may belong
/// to another hole: then nothing here is next to it.
class OppositeFaceSearch {
 public:
  OppositeFaceSearch(FRSmartRun& run, const FRExternalEdge& start, FRLoopHole& hole)
      : m_run(run),
        m_start(start),
        m_hole(hole),
        m_from(start.GetVertex().get_point()),
        m_extension(GetExternalEdgeGeometry(run, start)) {
    // Edge i has face i - 1 on its left and face i on its right, so the faces beyond the
    // neighbouring edges are i - 2 and i + 1. With n = 5 and i = 0 the edges are 4 and 1 and the
    // faces 3 and 1. With n = 3 both faces are number 1, the only one across. Adding n first keeps
    // the remainder from going negative.
    const int i = hole.IndexOf(&start), n = hole.Count();
    // A start edge of another hole has no neighbours here; the pointers stay null and m_isOwn
    // false, which switches off the tests against neighbours and shared surfaces.
    if (i < 0) return;
    m_edgeBefore = hole.edges[(i + n - 1) % n].get();
    m_edgeAfter = hole.edges[(i + 1) % n].get();
    m_faceBefore = hole.faces[(i + n - 2) % n].get();
    m_faceAfter = hole.faces[(i + 1) % n].get();
    m_isOwn = true;
  }

  void Run(std::vector<FROppositeResult>& results) {
    for (int i = 0; i < m_hole.Count(); ++i) {
      FRExternalFace& face = *m_hole.faces[i];
      // The extension already runs along the start edge's two faces, so they are no targets, even
      // where they border the hole a second time. Leaving out the forbidden face keeps the hole
      // from being cut there again.
      if (face.face == m_start.left->face || face.face == m_start.right->face || &face == m_hole.forbidden) continue;
      for (const FRPosition& point : PointsOn(i)) Rate(face, point, results);
    }
  }

 private:
  bool IsOn(const MOD_FACE& face, const FRPosition& point) const {
    return POSEQ(face.geometry().GetClosestPoint(point), point, Tolerance());
  }
  double Tolerance() const { return m_run.controls.PositionTolerance; }
  MOD_CURVE CurveOf(const FRExternalEdge* edge) const {
    return edge && !edge->IsDummy() ? GetExternalEdgeGeometry(m_run, *edge).curve : MOD_CURVE();
  }
  // One accepted point lets the whole list through; if none is accepted the result is empty and
  // the caller tries its next way.
  Points If(const Points& points, const std::function<bool(const FRPosition&)>& accepts) const {
    return std::any_of(points.begin(), points.end(), accepts) ? points : Points();
  }

  /// The edge beyond which a neighbour face lies. Where a face only continues the start
  /// edge's own one, the edge that divides the two surfaces takes its place.
  const FRExternalEdge* EdgeTowards(int i, bool sameLeft, bool sameRight) const {
    const FRExternalFace* const face = m_hole.faces[i].get();
    const FRExternalEdge* edge = nullptr;
    if (m_isOwn && face == m_faceBefore) edge = m_edgeBefore;
    if (m_isOwn && face == m_faceAfter) edge = m_edgeAfter;
    if (m_start.redundant) return edge;
    const FRExternalEdge* const before = m_hole.edges[i].get();
    const FRExternalEdge* const after = m_hole.edges[(i + 1) % m_hole.Count()].get();
    if (sameLeft) return after->redundant ? after : edge;
    return sameRight && before->redundant ? before : edge;
  }

  /// Where the extension reaches the face, by the first way that gives an answer. Faces that
  /// touch or continue each other have no intersection, only shared edges.
  Points PointsOn(int i) const {
    const FRExternalFace& face = *m_hole.faces[i];
    const bool sameLeft = m_isOwn && m_start.left->face.geometry_is_same(face.face);
    const bool sameRight = m_isOwn && m_start.right->face.geometry_is_same(face.face);
    const bool isNew = !sameLeft && !sameRight;
    const MOD_CURVE& extension = m_extension.curve;

    if (isNew && m_start.iso) {
      const Points end = AtTangentEnd(face.face);
      if (!end.empty()) return end;
    }
    const MOD_CURVE towards = CurveOf(EdgeTowards(i, sameLeft, sameRight));
    // The test is against whole surfaces, not trimmed faces: the point has to lie on the face
    // across and on both faces of the start edge. Whether it is inside their borders is counted
    // later, in Rate.
    Points points = If(Intersect(extension, towards), [&](const FRPosition& point) {
      return IsOn(face.face, point) && IsOn(m_start.left->face, point) && IsOn(m_start.right->face, point);
    });
    if (!points.empty()) return points;

    const bool isBefore = m_isOwn && &face == m_faceBefore, isAfter = m_isOwn && &face == m_faceAfter;
    // A face on the same surface as one of the start edge's faces would contain the whole
    // extension, so only a new surface is intersected with it. For a neighbour, a hit must also
    // lie on the curve of the edge between.
    if (isNew) {
      points = Intersect(face.face, extension);
      const MOD_CURVE beside = CurveOf(isBefore ? m_edgeBefore : isAfter ? m_edgeAfter : nullptr);
      if (!beside.isNULL())
        points = If(points, [&](const FRPosition& point) { return PassesThrough(beside, point, Tolerance()); });
      if (!points.empty()) return points;
    }
    const auto isOnExtension = [&](const FRPosition& point) { return PassesThrough(extension, point, Tolerance()); };
    // The edge before already borders the start edge's left face, so the point where its curve
    // meets the right face's surface lies on both. The case after mirrors this. It serves when the
    // extension and the face gave no direct intersection.
    if (isBefore && !sameRight) points = If(Intersect(m_start.right->face, CurveOf(m_edgeBefore)), isOnExtension);
    if (points.empty() && isAfter && !sameLeft)
      points = If(Intersect(m_start.left->face, CurveOf(m_edgeAfter)), isOnExtension);
    if (points.empty() && isNew) return AtVertex(face);
    return points;
  }

  /// An edge between tangent faces runs along a parameter line, which may end where the face
  /// across begins.
  Points AtTangentEnd(const MOD_FACE& face) const {
    FRInterval range;
    FRPosition end;
    FRUnitVector tangent;
    const mil_curve_type type = m_extension.curve.type();
    // These curves do not stop at a parameter limit that could mark the beginning of the face
    // across.
    if (type == mil_curve_type::line || type == mil_curve_type::circle || type == mil_curve_type::ellipse) return {};
    if (!m_extension.curve.getInterval(range)) return {};
    // If coedge and curve run the same way, the hole lies towards the end of the parameter range,
    // otherwise towards its start.
    const bool along = m_start.coedge.sense() == m_extension.sense;
    m_extension.curve.eval_position(along ? range.end_pt() : range.start_pt(), end, &tangent);
    const FRPosition closest = face.geometry().GetClosestPoint(end);
    // The end counts only if it lies on the surface and the curve arrives there in the surface's
    // tangent plane, at right angles to its normal.
    const bool crosses =
        perpendicular(face.geometry().EvalNormalAtPos(closest), tangent, m_run.controls.DirectionTolerance);
    return crosses && POSEQ(end, closest, Tolerance()) ? Points{closest} : Points();
  }

  /// The face touches the start edge at its very end.
  Points AtVertex(const FRExternalFace& face) const {
    // Touching means that the surface passes through the vertex and that the edge's final
    // direction lies in its tangent plane. Corners of the face's border that lie on the extension
    // are offered as further points.
    const FRPosition closest = face.face.geometry().GetClosestPoint(m_from);
    const FRUnitVector normal = face.face.geometry().EvalNormalAtPos(closest);
    if (!Coincide(closest, m_from) ||
        !perpendicular(normal, m_start.coedge.end_dir(), m_run.controls.DirectionTolerance))
      return {};
    Points points{closest};
    for (const FRPosition& corner : {face.start.end_pos(), face.end.start_pos()})
      if (!face.IsClosed() && PassesThrough(m_extension.curve, corner, FR_KERN_RESABS)) points.push_back(corner);
    return points;
  }

  void Rate(FRExternalFace& face, const FRPosition& point, std::vector<FROppositeResult>& results) const {
    FROppositeResult result;
    result.distance = m_from.distance(point);
    if (result.distance > m_run.searchRadius) return;
    const EdgeExtension extension = CheckEdgeExtension(m_run, m_start, point);
    // An edge of the body is not run out to a point behind it. A trailing edge may be, at the
    // price of one miss.
    if (extension == EdgeExtension::Behind && !m_start.trailing) return;
    // The sign only records the direction, since ranking uses the absolute value: a point 4 back
    // along the edge gets -4 and ranks as 4.
    if (extension != EdgeExtension::Ahead) result.distance = -result.distance;
    result.misses = extension == EdgeExtension::Behind;
    result.hole = &m_hole;
    result.face = &face;
    result.point = point;
    result.faceDistance = face.GetClosestDistance(point);
    result.adjacent = m_isOwn && (&face == m_faceBefore || &face == m_faceAfter);
    // A trailing edge is held only against the target's border; an edge of the body also against
    // those of its own two faces, so it can collect three misses here.
    result.misses += !GetBoundaryType(m_run, face, point);
    if (!m_start.trailing)
      result.misses += !GetBoundaryType(m_run, *m_start.left, point) + !GetBoundaryType(m_run, *m_start.right, point);
    results.push_back(result);
  }

  FRSmartRun& m_run;
  const FRExternalEdge& m_start;
  FRLoopHole& m_hole;
  const FRPosition m_from;
  const FREdgeCurve m_extension;
  const FRExternalEdge *m_edgeBefore = nullptr, *m_edgeAfter = nullptr;
  const FRExternalFace *m_faceBefore = nullptr, *m_faceAfter = nullptr;
  bool m_isOwn = false;
};

/// From the start edge's vertex to a point on its curve, the way the edge runs on. On a
/// closed curve the nearest point may be the far end of the edge itself.
double DistanceAlong(const FRSmartRun& run, const FRExternalEdge& start, const FRPosition& to) {
  const FRPosition from = start.GetVertex().get_point();
  const FREdgeCurve extension = GetExternalEdgeGeometry(run, start);
  if (IsClosed(extension.curve)) {
    double t0 = 0, t1 = 0;
    FRInterval range;
    extension.curve.getInterval(range);
    extension.curve.GetParam(from, t0);
    extension.curve.GetParam(to, t1);
    // Swapping the parameters lets the length be measured in the curve's own direction. From 5 to
    // 1 on a range of length 6, t1 becomes 7 and the piece covers 2; against the curve it runs
    // from 1 to 5 and covers 4.
    if (start.coedge.sense() != extension.sense) std::swap(t0, t1);
    // Without this, a tiny parameter difference between coincident points could wrap round and
    // count as a full turn.
    if (Coincide(from, to)) return 0;
    if (t1 < t0) t1 += range.length();
    return extension.curve.length(t0, t1);
  }
  const double distance = from.distance(to);
  return CheckEdgeExtension(run, start, to) == EdgeExtension::Within ? -distance : distance;
}

void FindOppositeEdges(FRSmartRun& run, const FRExternalEdge& start, FRLoopHole& hole,
                       std::vector<FROppositeResult>& results) {
  // At most one edge is reported for a hole, the one with the smallest distance, and the earlier
  // in the ring on a tie. Its `face` stays null, which is how IsFace tells it from a face result.
  FROppositeResult best;
  for (const auto& edge : hole.edges) {
    if (edge.get() == &start || edge->IsDummy() || !AreExternalEdgesCodefined(run, start, *edge)) continue;
    const double distance = DistanceAlong(run, start, edge->GetVertex().get_point());
    if (best.edge && distance >= best.distance) continue;
    best.edge = edge.get();
    best.distance = distance;
  }
  if (!best.edge) return;
  best.hole = &hole;
  best.point = best.edge->GetVertex().get_point();
  const int apart = std::abs(std::max(hole.IndexOf(&start), 0) - hole.IndexOf(best.edge));
  // The ring wraps round: among five edges, 0 and 4 are 4 apart and still neighbours.
  best.adjacent = apart == 1 || apart == hole.Count() - 1;
  // Two edges that left the extension of the same parent count as a miss, so other candidates go
  // before such a pair.
  if (start.trailing) {
    best.misses = start.parent == best.edge->parent;
  } else {
    best.misses = !GetBoundaryType(run, *start.left, best.point) + !GetBoundaryType(run, *start.right, best.point);
  }
  results.push_back(best);
}

// Fewer misses decide first. An adjacent candidate then wins if it is no farther than the other
// within FR_RESNOR. If it is farther, the sums of distance and face distance decide: adjacent at 8
// + 0 goes before 5 + 4 but after 5 + 1. Two adjacent ones are compared by distance alone.
bool RanksBefore(const FROppositeResult& a, const FROppositeResult& b) {
  if (a.misses != b.misses) return a.misses < b.misses;
  const double distanceA = std::abs(a.distance), distanceB = std::abs(b.distance);
  if (a.adjacent != b.adjacent) {
    if (a.adjacent && distanceA < distanceB + FR_RESNOR) return true;
    if (b.adjacent && distanceB < distanceA + FR_RESNOR) return false;
  } else if (a.adjacent) {
    return distanceA < distanceB;
  }
  return std::abs(a.faceDistance) + distanceA < std::abs(b.faceDistance) + distanceB;
}

void Search(FRSmartRun& run, const FRExternalEdge& start, FRLoopHole& hole, std::vector<FROppositeResult>& results) {
  OppositeFaceSearch(run, start, hole).Run(results);
  FindOppositeEdges(run, start, hole, results);
}

}  // namespace

std::vector<FROppositeResult> FindOppositeEntity(FRSmartRun& run, FRLoopHole& hole) {
  std::vector<FROppositeResult> results;
  // The start edge must have been chosen before; ComputeExternalEdge leaves it null for a hole
  // that no edge runs into.
  const FRExternalEdge& start = *hole.startEdge;
  if (!start.left || !start.right) return results;
  // Zero means not yet measured. The diagonal of the body's box, 13 for a box of 3 by 4 by 12, is
  // kept in the run for later calls; Rate drops face points beyond it.
  if (run.searchRadius == 0) run.searchRadius = (run.body.get_box().high() - run.body.get_box().low()).len();
  Search(run, start, hole, results);
  if (run.joinsHoles || run.controls.LoopIndependentFlag == 0)
    for (const auto& other : run.loopHoles)
      if (other.get() != &hole && !other->inProcess && !other->done) Search(run, start, *other, results);
  // A stable sort keeps the order of the search among equals: the hole's own results before those
  // of other holes, and within a hole faces before the edge.
  std::stable_sort(results.begin(), results.end(), RanksBefore);
  return results;
}
