/*
 * Measures rectangles, obrounds, circles and the corners of single loops. The tests on a
 * FaceOutline check the number of sides or lines first, because Line() divides by the number of
 * lines, and write their measures only once the shape is certain. MinimumCornerRadius walks the
 * coedges itself, so other curves don't stop it.
 */
#include <algorithm>
#include <cmath>

#include "afr/shapes/outline.h"
#include "topology/coedges.h"

namespace {

bool ArePerpendicular(const FaceOutline::Side& a, const FaceOutline::Side& b) {
  return std::abs(a.Start() % b.Start()) < FR_RESABS;
}

bool HasRightAngles(const FaceOutline& outline) {
  // The last line is paired with the first. Without lines the answer is true, so callers test the
  // number before.
  for (int i = 0; i < outline.NumLines(); ++i)
    if (!ArePerpendicular(outline.Line(i), outline.Line(i + 1))) return false;
  return true;
}

/// As long as it was before its ends were rounded.
double FullLength(const FaceOutline& outline, int line) {
  // A quarter arc of radius r takes r off both lines it joins: 8 between two corners of radius 1
  // was 10.
  return outline.Line(line).Length() + outline.RadiusBefore(line) + outline.RadiusAfter(line);
}

/// An arc that rounds a corner which stands out of the face.
bool IsCornerArc(const MOD_COEDGE& arc, const FRUnitVector& normal) {
  const auto turnsLeft = [&](const FRUnitVector& from, const FRUnitVector& to) {
    return (from * to) % normal > FR_RESABS;
  };
  const auto turnsRight = [&](const FRUnitVector& from, const FRUnitVector& to) { return turnsLeft(to, from); };
  // A half circle has opposite directions at its ends and a cross product of 0, so it passes as
  // not turning right; asking for a left turn would lose it.
  return !turnsRight(arc.start_dir(), arc.end_dir()) && !turnsLeft(arc.previous().end_dir(), arc.start_dir()) &&
         !turnsLeft(arc.end_dir(), arc.next().start_dir());
}

}  // namespace

int IsRectangularFillet(MOD_FACE face, double& length, double& width, double& corner, double& r1, double& r2,
                        double& r3, double& r4) {
  const FaceOutline outline(face);
  if (outline.NumLines() != 4 || !HasRightAngles(outline) || !outline.AreArcsCorners()) return 0;
  // The radii are told from the first round corner on.
  int first = 0;
  if (!outline.Sides()[0].isArc)
    while (first < 3 && outline.RadiusAfter(first) == 0.0) ++first;
  else
    first = -1;
  double* const radii[] = {&r1, &r2, &r3, &r4};
  for (int i = 0; i < 4; ++i) *radii[i] = outline.RadiusAfter(first + i);
  corner = std::min({r1, r2, r3, r4});
  const double a = FullLength(outline, 0), b = FullLength(outline, 1);
  length = std::max(a, b);
  width = std::min(a, b);
  return 1;
}

int IsRectangular(MOD_FACE face, double& length, double& width) {
  const FaceOutline outline(face);
  if (outline.Sides().size() != 4 || outline.NumLines() != 4 || !HasRightAngles(outline)) return 0;
  const double a = outline.Line(0).Length(), b = outline.Line(1).Length();
  length = std::max(a, b);
  width = std::min(a, b);
  return 1;
}

int IsObround(MOD_FACE face, double& length, double& width, double& corner) {
  const FaceOutline outline(face);
  // As no arc may touch another, the order can only be line, arc, line, arc.
  if (outline.Sides().size() != 4 || outline.NumLines() != 2 || !outline.AreArcsCorners()) return 0;
  const double straight = outline.Line(0).Length();
  if (std::abs(straight - outline.Line(1).Length()) > FR_RESABS) return 0;
  for (const FaceOutline::Side& side : outline.Sides())
    if (side.isArc && side.Start() % side.End() > -1 + FR_RESABS) return 0;
  corner = outline.RadiusAfter(0);
  length = straight + 2 * corner;
  width = 2 * corner;
  return 1;
}

int IsCircular(MOD_FACE face, double& x, double& y, double& z, double& radius) {
  const FaceOutline outline(face);
  if (outline.Sides().empty() || outline.NumLines() > 0) return 0;
  const FaceOutline::Side& first = outline.Sides().front();
  // A circle may be cut into several arcs, so they are compared with the first.
  for (const FaceOutline::Side& arc : outline.Sides())
    if (std::abs(arc.radius - first.radius) >= FR_RESABS || arc.centre.distance(first.centre) >= FR_RESABS) return 0;
  x = first.centre.x();
  y = first.centre.y();
  z = first.centre.z();
  radius = first.radius;
  return 1;
}

int MinimumCornerRadius(MOD_FACE face, double& radius) {
  if (face.num_loops() != 1) return 0;
  radius = 0.0;
  const FRUnitVector normal = face.planar_normal();
  for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
    FRPosition centre;
    if (coedge.type(&centre) != mil_curve_type::circle || !IsCornerArc(coedge, normal)) continue;
    const double own = centre.distance(coedge.start_pos());
    // 0 means that no corner was found yet, so it must not enter the minimum.
    radius = radius == 0.0 ? own : std::min(radius, own);
  }
  return 1;
}
