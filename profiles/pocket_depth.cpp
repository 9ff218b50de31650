/*
 * Measures the depth of a pocket-like feature along an axis. GetPocketDepth sets the depth to 0
 * and tries the measures in turn until one succeeds. They share `depth` as both input and output:
 * a measure replaces it only with a greater value, so it must be set before one of them is called
 * directly. The two points that bound the depth are optional and come back ordered along the axis.
 */
#include <cmath>

#include "fr/profiles/pocket_parameterizer.h"
#include "fr/topology.h"
#include "profiles/pocket_faces.h"
#include "topology/coedges.h"

// Four ways to measure how deep a feature reaches, from the surest to the last resort: flat
// ends square to the axis, flat ends that look against it, the edges around the ends, and
// on a sheet the border of the walls.

namespace {

double DistanceBetween(const MOD_FACE& a, const MOD_FACE& b) {
  // The start value matters: for faces that are not parallel planes it stays 0, and such a pair
  // cannot beat a depth of 0 or more.
  double distance = 0;
  FRParamUtils().FindDistParallelSurfs(a.geometry(), b.geometry(), distance);
  return distance;
}

bool TouchesOneOf(const MOD_FACE& face, const PocketFaces& others) {
  int convex = 0;
  return std::any_of(others.begin(), others.end(),
                     [&](const FRFACE& other) { return MOD_FACE(other).IsAdjacent(face, convex) != 0; });
}

bool IsSquareTo(const MOD_FACE& face, const FRUnitVector& axis) {
  // Both senses count, since `parallel` gives -1 for opposite directions, which is true as well.
  return face.is_planar() && parallel(face.planar_normal(), axis);
}

/// Hands out the two points that bound a depth, if the caller wants them.
void GiveInOrder(const FRPosition& a, const FRPosition& b, const FRUnitVector& axis, FRPosition* lower,
                 FRPosition* higher) {
  if (!lower || !higher) return;
  // The sign of the projection decides. Along (0, 0, 1), with `a` at height 5 and `b` at height 2,
  // it is -3, so `b` is the lower point.
  const bool inOrder = (b - a) % FRVector(axis) >= 0;
  *lower = inOrder ? a : b;
  *higher = inOrder ? b : a;
}

}  // namespace

int FRPocketParameterizer::GetDistanceBetweenPlanarEndFaces(const Faces& ends, const Faces& walls,
                                                            const FRUnitVector& axis, double& depth, FRPosition* lower,
                                                            FRPosition* higher) const {
  for (const MOD_FACE end : ends)
    if (!IsSquareTo(end, axis)) {
      // One end that is not square to the axis rules out this measure altogether, even if other
      // pairs would fit.
      depth = 0;
      return 0;
    }
  FRPosition a, b;
  int isFound = 0;
  // Starting with true also keeps the tie branch shut until a pair has been found; otherwise two
  // coplanar ends at distance 0 would match the initial depth of 0.
  bool touches = true;  // among equally distant pairs, one whose second face touches a wall is better
  for (int i = 0; i < ends.Count(); ++i)
    for (int j = i + 1; j < ends.Count(); ++j) {
      const MOD_FACE first(ends[i]), second(ends[j]);
      const double distance = DistanceBetween(first, second);
      // The strict comparison keeps the first of equally distant pairs, unless the tie branch
      // below prefers a later one.
      if (distance > depth) {
        isFound = 1;
        depth = distance;
        touches = TouchesOneOf(second, walls);
        a = first.get_point_on_face();
        b = second.get_point_on_face();
      } else if (!touches && std::abs(distance - depth) < FR_RESABS && TouchesOneOf(second, walls)) {
        // The depth itself stays as it is. If a pair at 12 has a second face that touches no wall,
        // a later pair at 12 whose second face does touch one supplies the point instead.
        touches = true;
        b = second.get_point_on_face();
      }
    }
  GiveInOrder(a, b, axis, lower, higher);
  return isFound;
}

namespace {

/// The wall's concave edge that leads, over a step, to a face at the other end than `from`.
MOD_COEDGE EdgeTowards(const MOD_FACE& wall, const MOD_FACE& end, const MOD_COEDGE& from, const MODENT_LIST& concave) {
  // An edge shared directly with the end needs no step and is the simplest answer.
  const MOD_COEDGE shared = wall.find_common_coedge(end);
  if (!shared.isNULL()) return shared;
  for (const MOD_COEDGE coedge : concave) {
    if (coedge == from) continue;
    MODENT_LIST facing;
    FRCoedgeUtil::GetOppositeFacingCoedges(coedge.partner(), &facing, 0);
    if (facing.num_ents() == 0) return {};
    // Goes from the concave edge to the face beyond it, picks the farthest edge facing it there
    // and looks at the face across. If that is the wanted end, the concave edge leads to it over
    // one step.
    if (FRCoedgeUtil::GetFarthestCoedgeIn3D(coedge.partner(), facing).owner_face_partner() == end) return coedge;
  }
  return {};
}

}  // namespace

// Looks for a wall that shows material between the two ends. Only walls that share an edge with
// `bottom` and lead to `top`, directly or over a step, can tell; others are passed over.
int FRPocketParameterizer::CheckForProtrusion(const Faces& walls, const MOD_FACE& top, const MOD_FACE& bottom,
                                              const FRUnitVector& axis) const {
  for (const MOD_FACE wall : walls) {
    const MOD_COEDGE atBottom = wall.find_common_coedge(bottom);
    if (atBottom.isNULL()) continue;
    MODENT_LIST concave;
    FRFaceUtil::GetConcaveCoedges(wall, &concave, &concave);
    const MOD_COEDGE atTop = EdgeTowards(wall, top, atBottom, concave);
    if (atTop.isNULL()) continue;
    const auto height = [&](const MOD_COEDGE& coedge) {
      // Heights count against the axis from the top edge, so the bottom edge normally has a
      // positive one. Along (0, 0, 1), with the top edge at 10 and the bottom edge at 0, the
      // bottom has height 10.
      return (coedge.mid_pos() - atTop.start_pos()) % -FRVector(axis);
    };
    // The bottom edge lies on the wrong side of the top edge, so the ends do not enclose the
    // feature between them.
    if (height(atBottom) < -FR_RESABS) return 1;
    MODENT_LIST facing;
    FRCoedgeUtil::GetOppositeFacingCoedges(atTop, &facing, 1);
    for (const MOD_COEDGE between : facing) {
      if (between == atBottom || between == atTop || !concave.find(between)) continue;
      // A concave edge strictly between both ends marks the protrusion. With a bottom height of
      // 10, an edge of height 4 counts, while one within tolerance of 0 or 10 belongs to an end.
      if (height(between) > FR_RESABS && height(between) < height(atBottom) - FR_RESABS) return 1;
    }
  }
  return 0;
}

int FRPocketParameterizer::GetDistanceBetweenPlanarAndParallelEndFaces(const Faces& first, const Faces& second,
                                                                       const Faces& walls, const FRUnitVector& axis,
                                                                       double& depth, FRPosition* lower,
                                                                       FRPosition* higher) const {
  const auto looksAgainst = [&](const MOD_FACE& face) {
    // -1 stands for opposite directions, so a face whose normal runs along the axis does not
    // qualify.
    return face.is_planar() && parallel(face.planar_normal(), axis) == -1;
  };
  MOD_FACE a, b;
  for (const MOD_FACE one : first)
    for (const MOD_FACE other : second) {
      if (!looksAgainst(one) || !looksAgainst(other)) continue;
      const double distance = DistanceBetween(one, other);
      // A pair has to win by more than the tolerance, so the first of nearly equal pairs stays.
      if (distance <= depth + FR_RESABS) continue;
      depth = distance;
      a = one;
      b = other;
    }
  if (a.isNULL()) return 0;
  if (CheckForProtrusion(walls, a, b, axis)) {
    // The rejected distance must not remain, or the next measure would have to exceed it to
    // succeed.
    depth = 0;
    return 0;
  }
  GiveInOrder(a.get_point_on_face(), b.get_point_on_face(), axis, lower, higher);
  return 1;
}

int FRPocketParameterizer::GetDistanceBetweenCoedges(const AFREntList<FRCOEDGE>& coedges, const FRUnitVector& axis,
                                                     double& depth, FRPosition* lower, FRPosition* higher) const {
  if (coedges.Count() == 0) return 0;
  FRPosition low, high;
  double least = 0, most = 0;
  bool isFirst = true;
  for (const MOD_COEDGE coedge : coedges) {
    FRPosition farthest, nearest;
    // The extremes along the axis are needed, not the end points: an arc can reach farther than
    // both of its ends.
    coedge.get_maxmin_points(axis, farthest, nearest);
    for (const FRPosition& point : {farthest, nearest}) {
      // Heights are taken from a fixed position, whose choice cancels out in the difference below.
      const double height = (point - FRPosition()) % FRVector(axis);
      // The first point sets both bounds. Edges spanning heights 3 to 8 and 1 to 5 end with 1 and
      // 8, a depth of 7.
      if (isFirst || height < least) low = point, least = height;
      if (isFirst || height > most) high = point, most = height;
      isFirst = false;
    }
  }
  // A flat set of edges has no extent along the axis and gives no depth, so the caller can go on
  // to the next measure.
  if (most - least <= depth + FR_RESABS) return 0;
  depth = most - least;
  GiveInOrder(low, high, axis, lower, higher);
  return 1;
}

namespace {

/// All edges of the feature's own ends, and those of shared ones along the feature.
AFREntList<FRCOEDGE> CoedgesAroundEnds(const FRUtilPocketFeature& feature) {
  AFREntList<FRCOEDGE> around;
  const auto addAll = [&](const PocketFaces& ends, const auto& counts) {
    for (const MOD_FACE end : ends) {
      for (const MOD_COEDGE& coedge : CoedgesOf(end))
        if (counts(coedge.owner_face_partner())) around.AddUnique(coedge);
    }
  };
  addAll(CreatedEnds(feature), [](const FRFACE&) { return true; });
  // A shared end may extend past the feature, so only its edges towards created walls or end
  // fillets count; its outer edges could stretch the depth.
  addAll(SharedEnds(feature), [&](const FRFACE& across) {
    return feature.GetCreatedShellFaces().Contains(across) || feature.GetEndFilletFaces().Contains(across);
  });
  return around;
}

}  // namespace

AFREntList<FRCOEDGE> FRPocketParameterizer::CollectCoedgesForSurfacePocket(const Faces& faces) const {
  AFREntList<FRCOEDGE> border;
  double volume = 0;
  if (faces.Count() == 0) return border;
  // Only a body with zero volume, that is a sheet, qualifies, and its faces must form one region.
  // Otherwise the list stays empty, which GetDistanceBetweenCoedges answers with 0.
  if (!MOD_FACE(faces[0]).body().volume(volume) || volume != 0 || GetNumRegions(faces) != 1) return border;
  const FRRegion region(faces);
  // Inner loops are left out, so the borders of holes in the walls do not take part.
  for (const FRBoundary* loop : region.GetOuterLoops()) loop->GetBoundaryCoedges(border);
  return border;
}

int FRPocketParameterizer::GetPocketDepth(const FRUtilPocketFeature* feature, const FRUnitVector& axis, double& depth,
                                          FRPosition* first, FRPosition* second) const {
  // Done before the checks, so that the points are set even on an early return. `depth` is not
  // touched in that case.
  if (first && second) *first = *second = FRPosition();
  if (!feature || axis == FRNullUnitVector) return 0;
  depth = 0;
  const Faces createdEnds = CreatedEnds(*feature), sharedEnds = SharedEnds(*feature);
  const Faces& walls = feature->GetCreatedShellFaces();
  // The order matters: || stops at the first success, so a later measure runs only after the
  // earlier ones returned 0. They leave `depth` at 0 when they fail, so the next one starts level.
  return GetDistanceBetweenPlanarEndFaces(Union(createdEnds, sharedEnds), walls, axis, depth, first, second) ||
         GetDistanceBetweenPlanarAndParallelEndFaces(createdEnds, sharedEnds, walls, axis, depth, first, second) ||
         GetDistanceBetweenCoedges(CoedgesAroundEnds(*feature), axis, depth, first, second) ||
         GetDistanceBetweenCoedges(
             CollectCoedgesForSurfacePocket(Union(AllWalls(*feature), feature->GetEndFilletFaces())), axis, depth,
             first, second);
}
