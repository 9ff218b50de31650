/*
 * Builds a rectangular sheet for a feature whose walls lie at exactly two places across it, and
 * notes which wall each long edge stands for. The directions come from the first wall: one runs
 * along it square to the axis, the other across the slot. Walls that don't give two places leave
 * the outline empty.
 */
#include "parameterisers/slot_outline.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "parameterisers/extrude_faces.h"

namespace {

using Faces = AFREntList<FRFACE>;

// Taking off the point's own coordinate makes the reach relative to it: 10 to 50, seen from a
// point at 20, becomes -10 to 30.
FRInterval ReachFrom(const FRPosition& point, const Faces& faces, const FRUnitVector& along) {
  const CoedgeReach reach = ReachOf(faces, along);
  const double from = (point - FRPosition()) % along;
  return {reach.low - from, reach.high - from};
}

/// Where a flat wall meets the plane of the bottom, from the bottom's point across the slot; it may lean. Nothing for
/// any other wall.
std::optional<double> PlaceOf(const MOD_FACE& wall, const FRUnitVector& across, const TXPExtrudeFeature& feature) {
  const FRUnitVector normal = wall.planar_normal(), along = normalise(FRVector(across) * FRVector(feature.Axis));
  if (!wall.is_planar() || std::abs(normal % along) > FR_RESANG || !IsUpright(wall, feature.Axis)) return std::nullopt;
  // The division turns a distance square to the wall into one within the plane of the bottom: 8
  // along the normal with a factor of 0.8 puts a leaning wall at 10.
  return ((wall.get_point_on_face() - feature.BottomPosition) % normal) / (normal % across);
}

/// The places of all walls; none unless there are two.
std::vector<double> TwoPlaces(const Faces& walls, const FRUnitVector& across, const TXPExtrudeFeature& feature) {
  std::vector<double> places;
  for (const MOD_FACE wall : walls) {
    const std::optional<double> own = PlaceOf(wall, across, feature);
    if (!own) return {};
    // Pieces of a divided wall share one place, so 0, 0 and 12 count as two, while 0, 5 and 12 are
    // three and give no outline.
    if (std::none_of(places.begin(), places.end(), [&](double p) { return std::abs(p - *own) < FR_KERN_RESABS; }))
      places.push_back(*own);
  }
  return places.size() == 2 ? places : std::vector<double>();
}

/// A rectangle in the plane of the bottom.
Outline OutlineBetween(const Faces& walls, const TXPExtrudeFeature& feature) {
  const FRUnitVector along = normalise(FRVector(MOD_FACE(walls[0]).planar_normal()) * FRVector(feature.Axis));
  const FRUnitVector across = normalise(FRVector(feature.Axis) * FRVector(along));
  const std::vector<double> places = TwoPlaces(walls, across, feature);
  if (places.empty()) return {};

  const FRInterval length = ReachFrom(feature.BottomPosition, feature.FeatureFaces, along);
  const FRPosition start = feature.BottomPosition + along * length.low(), end = start + along * length.length();
  FRPosition corners[] = {start + across * places[0], start + across * places[1], end + across * places[1],
                          end + across * places[0]};
  Outline outline;
  outline.sheet = mil_modeler->CreateSheetBody(4, corners, feature.Axis, nullptr, nullptr, nullptr);
  MODENT_LIST sides;
  outline.sheet.all_edges(sides);
  // The middles of the short sides lie halfway between the places, so the open ends get no wall.
  // PlaceOf can be dereferenced because TwoPlaces has already found a place for each wall.
  for (const MOD_EDGE side : sides)
    for (const MOD_FACE wall : walls)
      if (std::abs((side.mid_pos() - feature.BottomPosition) % across - *PlaceOf(wall, across, feature)) <
          FR_KERN_RESABS)
        outline.wallOfEdge[side] = wall;
  return outline;
}

}  // namespace

Outline OutlineBetweenTwoWalls(const TXPExtrudeFeature& feature) {
  const auto isStraight = [&](const MOD_FACE& wall) {
    return wall.is_planar() && std::abs(wall.planar_normal() % feature.Axis) < FR_RESANG;
  };
  const Faces& walls = feature.ShellFaces;
  return std::all_of(walls.begin(), walls.end(), isStraight) ? OutlineBetweenLeaningWalls(feature) : Outline();
}

// The first wall must be planar because it sets the directions; PlaceOf tests the others.
Outline OutlineBetweenLeaningWalls(const TXPExtrudeFeature& feature) {
  const Faces& walls = feature.ShellFaces;
  return walls.Count() < 2 || !MOD_FACE(walls[0]).is_planar() ? Outline() : OutlineBetween(walls, feature);
}
