/*
 * Gathers the faces that make up one hole wall and settles which coedges end it. The collectors
 * walk from a face to its neighbours on the same surface and side; the other functions take rims
 * or boundaries and write ends, wrap angle and boundary into the record. Where an axis is needed
 * it is read from the first shell face, so ShellFaces and FeatureType must be filled in before.
 * For a partial wall, SelectHoleBoundary stores the boundary whose fins FindPartialEnds then sorts
 * into two ends.
 */
#include "holes/recognizer/wall_faces.h"

#include "holes/recognizer/mixed_torus.h"
#include "holes/recognizer/wall_geometry.h"
#include "holes/recognizer/wrap_angle.h"

namespace {

/// The wall of a hole and that of a round lip beside it lie on one surface, but look to either side of it.
bool AreOneWall(const MOD_FACE& a, const MOD_FACE& b) {
  if (!a.geometry_is_same(b) && !a.geometry_is_same2(b)) return false;
  // One point of b serves for both normals, because the surfaces are known to coincide by now.
  const FRPosition point = b.get_point_on_face();
  return a.normal(point) % b.normal(point) > 0;
}

bool HasOneOuterLoop(const MOD_FACE& face) {
  return face.num_external_loops() == 1;
}

}  // namespace

AFREntList<FRCOEDGE> CoedgesOf(const FRBoundary& boundary) {
  AFREntList<FRCOEDGE> coedges;
  boundary.GetBoundaryCoedges(coedges);
  return coedges;
}

// Works through a list that grows while it is read. The start face isn't added by itself: it joins
// once a neighbour finds it again, so a lone face leaves the wall as it was.
void CollectSplitHoleFaces(const MOD_FACE& face, AFREntList<FRFACE>& wall) {
  AFREntList<FRFACE> others;
  AFREntList<FRFACE> open;
  open.Append(face);
  for (int i = 0; i < open.Count(); ++i) {
    const MOD_FACE piece(open[i]);
    if (!HasOneOuterLoop(piece)) continue;
    AFREntList<FRFACE> single, adjacent;
    single.Append(piece);
    FRRegion(single).GetAdjacentFacesAndCoedges(adjacent);
    for (const FRFACE& next : adjacent) {
      if (wall.Contains(next) || others.Contains(next) || !HasOneOuterLoop(next)) continue;
      if (!AreOneWall(piece, next)) {
        others.Append(next);
        continue;
      }
      wall.Append(next);
      open.Append(next);
    }
  }
}

void CollectSameSurfaceFaces(const MOD_FACE& face, AFREntList<FRFACE>& wall) {
  wall.AddUnique(face);
  // Each pass asks for the neighbours of the whole wall so far, and the loop ends when a pass adds
  // nothing.
  for (int before = 0; before != wall.Count();) {
    before = wall.Count();
    AFREntList<FRFACE> adjacent;
    FRRegion(wall).GetAdjacentFacesAndCoedges(adjacent);
    for (const FRFACE& next : adjacent)
      if (AreOneWall(face, next)) wall.AddUnique(next);
  }
}

namespace {

/// The loop that a boundary follows, when it follows one all the way.
MOD_LOOP LoopOf(const FRBoundary& boundary) {
  const AFREntList<FRCOEDGE> coedges = CoedgesOf(boundary);
  const MOD_LOOP loop = MOD_COEDGE(coedges[0]).loop();
  for (const FRCOEDGE& coedge : coedges)
    if (MOD_COEDGE(coedge).loop() != loop) return {};
  return loop.external() ? loop : MOD_LOOP();
}

}  // namespace

void FindWallEndLoops(const AFREntList<FRFACE>& wall, MOD_LOOP& first, MOD_LOOP& second) {
  if (wall.Count() == 1) {
    MODENT_LIST outer, inner;
    MOD_FACE(wall[0]).all_loops(outer, inner);
    first = MOD_LOOP(outer[0]);
    second = MOD_LOOP(outer[1]);
    return;
  }
  // A rim counts only if it stays on one face. Of two full rings stacked along the axis, each
  // outer rim follows one loop and both are found; of two half shells, each rim changes faces
  // midway, LoopOf gives nothing and the results stay untouched.
  std::vector<MOD_LOOP> ends;
  const FRRegion region(wall);
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    const MOD_LOOP loop = boundary ? LoopOf(*boundary) : MOD_LOOP();
    if (loop.data()) ends.push_back(loop);
  }
  if (ends.size() != 2) return;
  first = ends[0];
  second = ends[1];
}

namespace {

/// The indices of the two places that lie farthest apart, by more than rounding; {0, 0} when none do.
std::pair<std::size_t, std::size_t> FarthestApart(const std::vector<FRPosition>& places, double tolerance) {
  std::pair<std::size_t, std::size_t> ends{0, 0};
  double apart = 0;
  for (std::size_t i = 0; i < places.size(); ++i)
    for (std::size_t j = i + 1; j < places.size(); ++j) {
      const double distance = places[i].distance(places[j]);
      // Places at 0, 5 and 12 give 5 for the first pair, then 12 for {0, 2}; the last pair's 7
      // doesn't count. On a tie the earlier pair stays.
      if (distance <= apart + tolerance) continue;
      apart = distance;
      ends = {i, j};
    }
  return ends;
}

}  // namespace

void EndAtRims(const std::vector<const FRBoundary*>& rims, FRHoleRecogInfo& info) {
  if (rims.empty() || rims.size() > 2) return;
  // A single rim is front and back at once: it becomes the second end and leaves EndCoedges1
  // alone. Only then is the angle measured.
  if (rims.size() == 2) info.EndCoedges1 = CoedgesOf(*rims.front());
  info.EndCoedges2 = CoedgesOf(*rims.back());
  info.WrapAngle = rims.size() == 2 ? kFullTurn : ComputeWrapAngle(*rims.front(), info);
}

void SelectFarthestEndBoundaries(const std::vector<const FRBoundary*>& rims, FRHoleRecogInfo& info) {
  HoleSurfaceParams surface;
  GetFaceSurfaceParams(info.ShellFaces[0], info.FeatureType, surface);
  std::vector<FRPosition> places;  // of each rim on the axis
  for (const FRBoundary* rim : rims) {
    // A tilted or wavy rim has feet at several heights; the one farthest from the surface's base
    // point, on either side, stands for it. Feet at -4 and 3 give -4.
    FRPosition place = surface.position;
    double farthest = 0;
    for (const FRCOEDGE& coedge : CoedgesOf(*rim)) {
      const FRPosition foot = MOD_COEDGE(coedge).mid_pos().project(surface.position, surface.axis);
      if (foot.distance(surface.position) <= farthest + FR_RESABS) continue;
      farthest = foot.distance(surface.position);
      place = foot;
    }
    places.push_back(place);
  }
  const auto [first, second] = FarthestApart(places, FR_RESABS);
  // With all rims at one height the ends stay as they were, though the wrap angle is still set.
  if (first != second) {
    info.EndCoedges1 = CoedgesOf(*rims[first]);
    info.EndCoedges2 = CoedgesOf(*rims[second]);
  }
  info.WrapAngle = 2 * FR_PI;
}

void SelectHoleBoundary(const AFRList<FRBoundary*>& boundaries, FRHoleRecogInfo& info) {
  HoleSurfaceParams surface;
  GetFaceSurfaceParams(info.ShellFaces[0], info.FeatureType, surface);
  const FRBoundary* chosen = nullptr;
  double longest = -1;
  for (const FRBoundary* boundary : boundaries) {
    if (!boundary) continue;
    const ExtremePoints extremes = GetExtremeCoedgePoints(CoedgesOf(*boundary), surface.axis);
    const double extent = extremes.farthest.distance(extremes.nearest);
    if (chosen && extent <= longest + FR_KERN_RESABS) continue;
    longest = extent;
    chosen = boundary;
  }
  // The record gets a boundary of its own, built from the coedges, rather than a pointer into the
  // caller's list.
  if (chosen) info.HoleBoundary = std::make_unique<FRBoundary>(CoedgesOf(*chosen));
}

namespace {

/// Where a coedge lies along the axis: the mean of its ends and its middle.
FRPosition PlaceOnAxis(const MOD_COEDGE& coedge, const HoleSurfaceParams& surface) {
  const auto foot = [&](const FRPosition& p) { return p.project(surface.position, surface.axis); };
  const FRPosition a = foot(coedge.start_pos()), b = foot(coedge.end_pos()), c = foot(coedge.mid_pos());
  // On a half shell from 0 to 10 the rims lie at 0 and 10, but a straight edge along it at 0 + (10
  // + 5) / 3 = 5, so such sides fall between the ends.
  return a + ((b - a) + (c - a)) / 3;
}

/// The coedges at the two places on the axis that are farthest apart.
void FindEndsAlongAxis(const AFRList<FRFin*>& fins, FRHoleRecogInfo& info) {
  HoleSurfaceParams surface;
  GetFaceSurfaceParams(info.ShellFaces[0], info.FeatureType, surface);
  std::vector<MOD_COEDGE> rim;
  std::vector<FRPosition> places;
  for (const FRFin* fin : fins) {
    if (!fin || !fin->GetCoedge().data()) continue;
    rim.push_back(fin->GetCoedge());
    places.push_back(PlaceOnAxis(rim.back(), surface));
  }
  const auto [first, second] = FarthestApart(places, FR_KERN_RESABS);
  if (first == second) return;
  const FRPosition end1 = places[first], end2 = places[second];
  // Several coedges may make up one end, so those level with either place are taken. The ones
  // between belong to neither.
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (POSEQ(places[i], end1, FR_KERN_RESABS))
      info.EndCoedges1.AddUnique(rim[i]);
    else if (POSEQ(places[i], end2, FR_KERN_RESABS))
      info.EndCoedges2.AddUnique(rim[i]);
  }
  // ComputeWrapAngle raises this flag, so it has to run earlier for a closed end to be dropped.
  // With ends at 0 and 8 and the point at 10, the distances 10 and 2 clear the second.
  if (!info.AxisPointFound) return;
  // Where the wall closes in a point, it has no end.
  const bool closesAtEnd2 = info.AxisPoint.distance(end1) > info.AxisPoint.distance(end2) + FR_KERN_RESABS;
  (closesAtEnd2 ? info.EndCoedges2 : info.EndCoedges1).Clear();
}

}  // namespace

// HoleBoundary must be set by now. False means too few fins, with the ends untouched; true only
// says that the search ran, as the ends may still be empty.
bool FindPartialEnds(bool mixedTypes, FRHoleRecogInfo& info) {
  AFRList<FRFin*> fins;
  info.HoleBoundary->GetFins(fins);
  if (fins.Count() <= 1) return false;
  info.EndCoedges1.Clear();
  info.EndCoedges2.Clear();
  if (mixedTypes && IsMixedTorusRim(info)) FindToroidalEndCoedges(info, info.EndCoedges1, info.EndCoedges2);
  if (info.EndCoedges1.Count() != 0 && info.EndCoedges2.Count() != 0) return true;

  // If the torus search found just one end, that is dropped too, so that results of the two
  // methods don't mix.
  info.EndCoedges1.Clear();
  info.EndCoedges2.Clear();
  FindEndsAlongAxis(fins, info);
  return true;
}
