/*
 * Derives the axis of a pocket-like feature from its faces. GetPocketAxis first asks
 * CheckIsExtrude for a sweep direction common to the curved walls; failing that, it uses the flat
 * ends and finally the edges between walls. The axis parameter is input as well as output: the
 * CheckIsExtrude that takes a pointer fills in a null axis but compares the walls with any other.
 * Where a flat created end exists, the resulting axis is turned against its normal.
 */
#include <algorithm>
#include <cmath>

#include "fr/profiles/pocket_parameterizer.h"
#include "profiles/pocket_faces.h"
#include "topology/coedges.h"

FRPocketParameterizer::~FRPocketParameterizer() = default;

FRUnitVector FirstPlanarNormal(const PocketFaces& faces) {
  for (const MOD_FACE face : faces)
    if (face.is_planar()) return face.planar_normal();
  return {};
}

namespace {

/// The direction along which a curved wall is swept; null when there is none.
FRUnitVector SweepDirection(const MOD_FACE& face, bool toriCount) {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  FRPosition point;
  FRUnitVector direction;
  double a = 0, b = 0;
  if (!face.GetSimplifiedSurfParams2(kind, simplified, point, direction, a, b)) return {};
  // A torus has an axis but is not swept in a straight line, so it counts only if the caller asks
  // for it.
  const bool isSwept =
      kind == MILSurfaceType::cone || kind == MILSurfaceType::extrusion || (toriCount && kind == MILSurfaceType::torus);
  return isSwept ? direction : FRUnitVector();
}

double Deviation(const MOD_COEDGE& coedge, const FRUnitVector& direction) {
  // The absolute value makes the sense of the edge irrelevant, so the result runs from 0, along
  // the direction, to half of pi, square to it. Rounding can push the product just above 1, where
  // acos gives no number; the minimum prevents that.
  return std::acos(std::min(1.0, std::abs(coedge.mid_tangent() % direction)));
}

/// Beside its neighbours a swept wall runs along the sweep, at the feature's ends across it.
bool RunsAlongSweep(const MOD_FACE& wall, const FRUnitVector& direction, const PocketFaces& walls,
                    const PocketFaces& ends) {
  double besideWalls = 0, atEnds = 0;
  for (const MOD_COEDGE& coedge : CoedgesOf(wall)) {
    const MOD_FACE across = coedge.owner_face_partner();
    // A neighbour that is in both lists counts as a wall, since this test comes first.
    if (walls.Contains(across)) {
      besideWalls = std::max(besideWalls, Deviation(coedge, direction));
    } else if (ends.Contains(across)) {
      atEnds = std::max(atEnds, Deviation(coedge, direction));
    }
  }
  // On a half-round wall the straight side edges deviate by 0 and the end arcs by about 1.57, so
  // it passes. A wall with no neighbour in either list compares 0 with 0 and passes too.
  return atEnds + FR_RESABS >= besideWalls;
}

}  // namespace

FRPocketExtrusionType FRPocketParameterizer::CheckIsExtrude(const Faces& faces, const FRUtilPocketFeature* feature,
                                                            FRUnitVector axis) const {
  // This form tests against a given axis and does not change it. Flat and shared walls set no
  // condition, so a list made up of them, or an empty one, stays Planar.
  if (!feature) return FRPocketExtrusionType::None;
  FRPocketExtrusionType type = FRPocketExtrusionType::Planar;
  for (const MOD_FACE face : faces) {
    if (feature->GetSharedShellFaces().Contains(face) || face.is_planar()) continue;
    if (!parallel(SweepDirection(face, false), axis)) return FRPocketExtrusionType::None;
    type = FRPocketExtrusionType::Swept;
  }
  return type;
}

FRPocketExtrusionType FRPocketParameterizer::CheckIsExtrude(const Faces& faces, const FRUtilPocketFeature* feature,
                                                            FRUnitVector* axis) const {
  if (!feature || !axis) return FRPocketExtrusionType::None;
  // These wider sets serve only to classify neighbours; the faces tested below are still the ones
  // passed in.
  const Faces walls = Union(Union(feature->GetShellFilletFaces(), faces), feature->GetSharedShellFaces());
  const Faces ends =
      Union(Union(feature->GetEndFilletFaces(), feature->GetCreatedEndFaces()), feature->GetSharedEndFaces());
  FRPocketExtrusionType type = FRPocketExtrusionType::Planar;
  for (const MOD_FACE face : faces) {
    if (feature->GetSharedShellFaces().Contains(face) || face.is_planar()) continue;
    const FRUnitVector direction = SweepDirection(face, true);
    if (direction == FRNullUnitVector) return FRPocketExtrusionType::None;
    if (!RunsAlongSweep(face, direction, walls, ends)) {
      *axis = FRNullUnitVector;
      return FRPocketExtrusionType::None;
    }
    // The first curved wall sets the axis if the caller left it null. The following ones, and the
    // first as well if an axis was given, must be parallel to it.
    if (*axis == FRNullUnitVector) *axis = direction;
    if (!parallel(*axis, direction)) return FRPocketExtrusionType::Crossing;
    type = FRPocketExtrusionType::Swept;
  }
  // Flat walls have no sweep direction, so the sum of their normals is tried instead.
  if (type == FRPocketExtrusionType::Planar && *axis == FRNullUnitVector)
    ComputeNormalSumForPlanarShellFaces(feature, axis);
  return type;
}

int FRPocketParameterizer::ComputeNormalSumForPlanarShellFaces(const FRUtilPocketFeature* feature,
                                                               FRUnitVector* axis) const {
  if (!feature || !axis) return 0;
  FRVector sum;
  for (const MOD_FACE wall : feature->GetCreatedShellFaces()) {
    // One curved wall spoils the sum; the axis then stays as it was.
    if (!wall.is_planar()) return 0;
    // Opposite walls cancel out, so what remains points to the side that is not balanced: (1, 0,
    // 0), (-1, 0, 0) and (0, 1, 0) leave (0, 1, 0).
    sum += wall.planar_normal();
  }
  *axis = normalise(sum);
  return 1;
}

// ---- axis

int FRPocketParameterizer::AreAllPlanarFacesParallel(const Faces& faces) const {
  int planar = 0;
  const FRUnitVector first = FirstPlanarNormal(faces);
  for (const MOD_FACE face : faces) {
    if (!face.is_planar()) continue;
    // Opposite normals count as parallel too, and curved faces are ignored.
    if (!parallel(face.planar_normal(), first)) return 0;
    ++planar;
  }
  // A single flat face proves nothing, so at least two are needed.
  return planar > 1;
}

int FRPocketParameterizer::CheckShellFaceEndFaceAngle(const Faces& walls, const Faces& ends) const {
  for (const MOD_FACE end : ends) {
    if (!end.is_planar()) continue;
    // Reset for each end, because walls are compared with one end at a time.
    bool inwards = false, outwards = false;
    for (const MOD_FACE wall : walls) {
      if (!wall.is_planar()) continue;
      const double cosine = std::clamp(end.planar_normal() % wall.planar_normal(), -1.0, 1.0);
      // The lean is the angle by which a wall departs from square to the end. A cosine of 0.1
      // gives about 0.1 and -0.1 about -0.1; both at the same end mean that the walls tilt in
      // different senses, and the result is 0. Walls that all tilt one way pass.
      const double lean = FR_PI_by_2 - std::acos(cosine);
      inwards |= lean > FR_RESABS;
      outwards |= lean < -FR_RESABS;
    }
    if (inwards && outwards) return 0;
  }
  return 1;
}

int FRPocketParameterizer::ComputeCoedgeSum(const FRUtilPocketFeature* feature, FRUnitVector* axis) const {
  if (!feature || !axis) return 0;
  const Faces walls = Union(feature->GetCreatedShellFaces(), feature->GetShellFilletFaces());
  // The reference only fixes the sense in which edges are added up; a created end goes before a
  // shared one.
  FRUnitVector reference = FirstPlanarNormal(CreatedEnds(*feature));
  if (reference == FRNullUnitVector) reference = FirstPlanarNormal(SharedEnds(*feature));
  FRVector sum;
  for (const MOD_FACE wall : walls) {
    for (const MOD_COEDGE& coedge : CoedgesOf(wall)) {
      // Only edges between two walls run along the feature; those at its ends would distort the
      // sum.
      if (!walls.Contains(coedge.owner_face_partner())) continue;
      const FRVector chord = coedge.end_pos() - coedge.start_pos();
      if (reference == FRNullUnitVector) reference = normalise(chord);
      // Two neighbouring walls both contribute their common edge, in opposite senses, and the
      // chords would cancel. Turned against the reference (0, 0, 1), the chords (0, 0, 5) and (0,
      // 0, -5) add up to (0, 0, -10).
      sum += chord % FRVector(reference) > FR_RESABS ? -chord : chord;
    }
  }
  *axis = normalise(sum);
  return 1;
}

int FRPocketParameterizer::GetPocketAxis(const FRUtilPocketFeature* feature, FRUnitVector* axis) const {
  if (!feature || !axis) return 0;
  *axis = FRNullUnitVector;
  const Faces createdEnds = CreatedEnds(*feature), ends = Union(createdEnds, SharedEnds(*feature));
  const Faces createdWalls = CreatedWalls(*feature);
  const Faces walls = Union(createdWalls, Without(feature->GetSharedShellFaces(), feature->GetShellFilletFaces()));
  // Without ends or without walls there is no axis; the output has already been set to null.
  if (ends.Count() == 0 || walls.Count() == 0) return 0;

  const FRUnitVector floor = FirstPlanarNormal(createdEnds);
  const FRPocketExtrusionType type = CheckIsExtrude(walls, feature, axis);
  // Curved walls swept in different directions rule out a common axis, and the ends are not
  // consulted.
  if (type == FRPocketExtrusionType::Crossing) return 0;
  if (type == FRPocketExtrusionType::Swept) {
    // The sweep direction has no definite sense, so the floor's normal decides: the axis must run
    // against it, as it does in the cases below.
    if (floor % *axis > FR_RESABS) *axis = -*axis;
    return 1;
  }
  // The floor gives the axis if the walls do not tilt in different senses against an end, or if
  // there are several flat ends, all parallel. Whatever CheckIsExtrude left in the axis is
  // replaced here.
  const bool floorCounts = CheckShellFaceEndFaceAngle(createdWalls, ends) || AreAllPlanarFacesParallel(ends);
  *axis = floorCounts ? -floor : FRUnitVector();
  if (*axis == FRNullUnitVector) ComputeCoedgeSum(feature, axis);
  // Last resort: with no result from the edges, the floor's normal is used even though it failed
  // the test above.
  if (*axis == FRNullUnitVector) *axis = -floor;
  return *axis != FRNullUnitVector;
}
