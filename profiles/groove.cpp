/*
 * Decides whether a pocket feature can be swept, and looks for an edge to sweep along.
 * GetGrooveParameters collects the walls and the edges between them, and these choose the way.
 * Without such edges every wall has to pass IsSweptWall by itself; with two or more that pass
 * AreOffset, the first one serves; in all other cases the walls have to count as an extrusion,
 * which may also yield a draft angle and an axis.
 */
#include <cmath>

#include "fr/profiles/sweep_parameterizer.h"
#include "fr/topology.h"
#include "profiles/pocket_faces.h"
#include "topology/coedges.h"

// A groove's walls meet along curves that are offsets of one another, or its only wall has
// parameter lines that are. Walls that pass neither test may still be drafted along one axis.

namespace {

/// The feature's walls. A rounded edge counts as one when it joins two of them.
PocketFaces Walls(const FRUtilPocketFeature& feature) {
  PocketFaces walls = CreatedWalls(feature);
  for (const MOD_FACE fillet : feature.GetShellFilletFaces()) {
    int touched = 0;
    // A fillet between one wall and the floor touches a single wall and stays out. The list grows
    // during the loop, so a later fillet also counts those added before it.
    for (const MOD_FACE face : FacesAround(fillet)) touched += walls.Contains(face);
    if (touched == 2) walls.AddUnique(fillet);
  }
  return walls;
}

/// Round walls often come in pieces.
bool AreOneWall(const MOD_FACE& a, const MOD_FACE& b) {
  return a == b || a.geometry_is_same(b);
}

// Which face an edge names first carries no meaning here, so both pairings are tried.
bool SeparateSameWalls(const MOD_EDGE& a, const MOD_EDGE& b) {
  MOD_FACE a1, a2, b1, b2;
  a.adjacent_faces(a1, a2);
  b.adjacent_faces(b1, b2);
  return (AreOneWall(a1, b1) && AreOneWall(a2, b2)) || (AreOneWall(a1, b2) && AreOneWall(a2, b1));
}

/// The edges between walls; of three and more walls one for each pair.
AFREntList<FREDGE> EdgesBetween(const PocketFaces& walls, const PocketFaces& fillets) {
  AFREntList<FREDGE> edges;
  for (const MOD_FACE wall : walls) {
    for (const MOD_COEDGE& coedge : CoedgesOf(wall)) {
      const MOD_FACE across = coedge.owner_face_partner();
      if ((!fillets.Contains(across) && !walls.Contains(across)) || AreOneWall(wall, across)) continue;
      const auto repeats = [&](const FREDGE& other) { return SeparateSameWalls(coedge.edge(), other); };
      // Two walls may meet along two edges, and both are kept because the offset test needs a
      // pair. An edge between two walls is met from either side, so it is added only once.
      if (walls.Count() < 3 || std::none_of(edges.begin(), edges.end(), repeats)) edges.AddUnique(coedge.edge());
    }
  }
  return edges;
}

bool AreBothStraight(const MOD_EDGE& a, const MOD_EDGE& b, FRUnitVector& directionA, FRUnitVector& directionB) {
  FRPosition point;
  return a.getAnalyticLineParams(point, directionA) && b.getAnalyticLineParams(point, directionB);
}

}  // namespace

// Compares each edge with the next one only. Fewer than two edges pass without a test, which is
// why GetGrooveParameters checks the count first.
int FRSweepParameterizer::AreOffset(const AFREntList<FREDGE>& edges) const {
  for (int i = 0; i + 1 < edges.Count(); ++i) {
    const MOD_EDGE a(edges[i]), b(edges[i + 1]);
    FRUnitVector directionA, directionB;
    double offset = 0;
    // The directions count only when both edges are straight; other pairs go directly to the
    // offset test.
    if (AreBothStraight(a, b, directionA, directionB) && !parallel(directionA, directionB, FR_RESABS)) return 0;
    if (!FRCurveUtil::AreCurvesOffset(a, b, offset, m_controls.GetGrooveTolerance())) return 0;
  }
  return 1;
}

namespace {

/// A straight side of a cylinder.
MOD_EDGE EdgeAlongAxis(const MODENT_LIST& edges, const FRUnitVector& axis) {
  for (const MOD_EDGE edge : edges)
    if (parallel(edge.end_pos() - edge.start_pos(), axis)) return edge;
  return {};
}

MOD_EDGE EdgeAlongCurve(const MODENT_LIST& edges, const MOD_CURVE& curve, double tolerance) {
  for (const MOD_EDGE edge : edges) {
    const MOD_CURVE own = edge.geometry();
    double offset = 0;
    if (own.type() == curve.type() && FRCurveUtil::AreCurvesOffset(curve, own, offset, tolerance)) return edge;
  }
  return {};
}

}  // namespace

int FRSweepParameterizer::AreParallel(const MODENT_LIST& curves, const MODENT_LIST& across) const {
  const double tolerance = m_controls.GetGrooveTolerance();
  // Either comparison is enough, with the lines across or without them.
  return CompareIfCurvesParallel(curves, tolerance, across) || CompareIfCurvesParallel(curves, tolerance);
}

// Returns 1 for a wall that can be swept, even when no edge is found to sweep along; in that case
// the edge passed in keeps its value.
int FRSweepParameterizer::IsSweptWall(const MOD_FACE& wall, MOD_EDGE& sweepEdge) const {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  wall.GetSimplifiedSurfaceType(kind, simplified);
  if (kind == MILSurfaceType::sphere || kind == MILSurfaceType::unknown) return 0;
  MODENT_LIST sides;
  // A wall with two outer loops, such as a full cylinder with a rim at each end, leaves the list
  // of sides empty, so no edge is found for it.
  if (wall.num_external_loops() != 2) wall.GetAllExternalEdges(sides);
  MOD_EDGE found;
  if (kind == MILSurfaceType::cone) {
    FRPosition root;
    FRUnitVector axis;
    double radius = 0, halfAngle = 0;
    // Cylinders come as cones with a half angle of zero; a real taper is refused.
    if (!wall.GetSimplifiedConeParams(root, radius, halfAngle, axis) || std::abs(halfAngle) >= FR_RESABS) return 0;
    found = EdgeAlongAxis(sides, axis);
  } else {
    MODENT_LIST coedges, lines[2];
    // A closed surface without edges, such as a whole torus, counts as swept.
    if (wall.GetAllCoedges(coedges) == 0) return 1;
    int family = -1;
    kind == MILSurfaceType::extrusion ? FindSweepDirection(wall, MOD_COEDGE(coedges[0]).edge(), family)
                                      : FindSweepDirection(wall, family);
    if (family != 0 && family != 1) return 0;
    constexpr int kLines = 5;
    FRFaceUtil::generateUVCurvesfromFace(wall, kLines, kLines, lines[0], lines[1]);
    // The loop may begin at a rim as well as at an end, so the lines along it count too.
    if (!AreParallel(lines[family], lines[1 - family])) family = 1 - family;
    // The other family of lines has had its turn by now, so the wall is refused only when neither
    // runs parallel.
    if (!AreParallel(lines[family], lines[1 - family])) return 0;
    found = EdgeAlongCurve(sides, MOD_CURVE(lines[family][0]), m_controls.GetGrooveTolerance());
  }
  if (!found.isNULL()) sweepEdge = found;
  return 1;
}

// The edge is reset at the start and may still be null on success. The draft angle and axis may be
// null pointers; the axis is written only for a uniform draft, while the angle is otherwise 0.
int FRSweepParameterizer::GetGrooveParameters(const FRUtilPocketFeature* feature, MOD_EDGE& sweepEdge,
                                              double* draftAngle, FRUnitVector* axis) {
  if (!feature) return 0;
  if (draftAngle) *draftAngle = 0;
  sweepEdge = MOD_EDGE();
  const PocketFaces walls = Walls(*feature);
  if (walls.Count() == 0) return 0;
  const AFREntList<FREDGE> edges = EdgesBetween(walls, feature->GetShellFilletFaces());
  if (edges.Count() == 0) {
    // A local edge keeps the caller's null when a later wall fails. With several walls, the last
    // one that has an edge decides.
    MOD_EDGE found;
    for (const FRFACE& wall : walls)
      if (!IsSweptWall(wall, found)) return 0;
    sweepEdge = found;
    return 1;
  }
  // A single edge has nothing to be compared with, so it needs the extrusion test as well.
  if (edges.Count() < 2 || !AreOffset(edges)) {
    const FRPocketParameterizer parameterizer;
    FRUnitVector sweep;
    FRPocketTaperInfo taper;
    if (parameterizer.CheckIsExtrude(walls, feature, &sweep) == FRPocketExtrusionType::None) return 0;
    parameterizer.GetPocketTaperInfo(feature, sweep, &taper);
    if (taper.IsUniformDraft() && draftAngle) *draftAngle = taper.GetUniformDraftAngle();
    if (taper.IsUniformDraft() && axis) *axis = sweep;
  }
  sweepEdge = edges[0];
  return 1;
}
