#include "modeler/geometry/surface_fit.h"

#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <algorithm>
#include <cmath>
#include <math_Gauss.hxx>
#include <math_Jacobi.hxx>
#include <optional>

#include "fr/values.h"

// Each kind is guessed from points and normals in closed form, then improved by least
// squares on the points alone, since normals of an approximated spline are worse than its
// points. Only the distances of all samples decide.

namespace {

using Samples = std::vector<SurfaceSample>;
enum class Shape { plane, sphere, cylinder, cone, torus };

struct Candidate {
  Shape shape;
  gp_Ax3 frame;  // right-handed; the axis is its main direction
  double a = 0;  // radius; at the frame's origin for a cone, the major one for a torus
  double b = 0;  // half-angle or minor radius

  double Distance(const gp_Pnt& p) const {
    const gp_Vec out(frame.Location(), p);
    const double z = out.Dot(frame.Direction());
    if (shape == Shape::plane) return z;
    if (shape == Shape::sphere) return out.Magnitude() - a;
    const double radius = out.Crossed(frame.Direction()).Magnitude();
    if (shape == Shape::cylinder) return radius - a;
    if (shape == Shape::cone) return (radius - a) * std::cos(b) - z * std::sin(b);
    return std::hypot(radius - a, z) - b;
  }
};

double WorstDistance(const Candidate& surface, const Samples& samples) {
  double worst = 0;
  for (const SurfaceSample& s : samples) worst = std::max(worst, std::fabs(surface.Distance(s.point)));
  return worst;
}

// ---- improvement

constexpr int kFreedoms = 7;  // three shifts, two tilts, a, b

Candidate Moved(Candidate surface, const double step[kFreedoms]) {
  const gp_Ax3 frame = surface.frame;
  surface.frame.Rotate(gp_Ax1(frame.Location(), frame.XDirection()), step[3]);
  surface.frame.Rotate(gp_Ax1(frame.Location(), frame.YDirection()), step[4]);
  surface.frame.Translate(gp_Vec(frame.XDirection()) * step[0] + gp_Vec(frame.YDirection()) * step[1] +
                          gp_Vec(frame.Direction()) * step[2]);
  surface.a += step[5];
  surface.b += step[6];
  return surface;
}

/// One step of least squares. Freedoms that do not move the surface stay as they are.
bool Improve(Candidate& surface, const Samples& samples, double size) {
  math_Matrix normal(1, kFreedoms, 1, kFreedoms, 0.);
  math_Vector right(1, kFreedoms, 0.), solution(1, kFreedoms);
  const bool angular[kFreedoms] = {false, false, false, true, true, false, surface.shape == Shape::cone};
  double unit[kFreedoms];
  Candidate shifted[kFreedoms];
  constexpr double kSmall = 1e-6;
  for (int k = 0; k < kFreedoms; ++k) {
    unit[k] = angular[k] ? 1 : size;
    double step[kFreedoms] = {};
    step[k] = kSmall * unit[k];
    shifted[k] = Moved(surface, step);
  }
  for (const SurfaceSample& sample : samples) {
    const double distance = surface.Distance(sample.point);
    double slope[kFreedoms];
    for (int k = 0; k < kFreedoms; ++k) slope[k] = (shifted[k].Distance(sample.point) - distance) / (kSmall * size);
    for (int k = 0; k < kFreedoms; ++k) {
      for (int l = 0; l < kFreedoms; ++l) normal(k + 1, l + 1) += slope[k] * slope[l];
      right(k + 1) -= slope[k] * distance / size;
    }
  }
  for (int k = 1; k <= kFreedoms; ++k) normal(k, k) += 1e-12 * samples.size();
  const math_Gauss solver(normal);
  if (!solver.IsDone()) return false;
  solver.Solve(right, solution);
  double step[kFreedoms];
  for (int k = 0; k < kFreedoms; ++k) step[k] = solution(k + 1) * unit[k];
  surface = Moved(surface, step);
  return true;
}

// ---- first guesses

gp_Vec Mean(const std::vector<gp_Vec>& vectors) {
  gp_Vec sum;
  for (const gp_Vec& v : vectors) sum += v;
  return sum / vectors.size();
}

/// The direction in which the vectors extend least.
gp_Dir LeastExtent(const std::vector<gp_Vec>& vectors) {
  math_Matrix spread(1, 3, 1, 3, 0.);
  for (const gp_Vec& v : vectors)
    for (int i = 1; i <= 3; ++i)
      for (int j = 1; j <= 3; ++j) spread(i, j) += v.Coord(i) * v.Coord(j);
  const math_Jacobi axes(spread);
  int least = 1;
  for (int i = 2; i <= 3; ++i)
    if (axes.Value(i) < axes.Value(least)) least = i;
  math_Vector axis(1, 3);
  axes.Vector(least, axis);
  return gp_Dir(axis(1), axis(2), axis(3));
}

/// Points at one distance from a centre along their normals: p = centre + radius * n.
struct Offset {
  gp_Vec centre;
  double radius;
};
std::optional<Offset> FitOffset(const std::vector<gp_Vec>& points, const std::vector<gp_Vec>& normals) {
  const gp_Vec middle = Mean(points), direction = Mean(normals);
  double shared = 0, spread = 0;
  for (size_t i = 0; i < points.size(); ++i) {
    shared += (points[i] - middle).Dot(normals[i] - direction);
    spread += (normals[i] - direction).SquareMagnitude();
  }
  if (spread < 1e-12 * points.size()) return {};
  return Offset{middle - direction * (shared / spread), shared / spread};
}

struct Split {
  std::vector<gp_Vec> points, normals;
};
Split Whole(const Samples& samples) {
  Split all;
  for (const SurfaceSample& s : samples) {
    all.points.push_back(gp_Vec(s.point.XYZ()));
    all.normals.push_back(s.normal);
  }
  return all;
}

std::optional<Candidate> GuessPlane(const Samples& samples) {
  const Split all = Whole(samples);
  const gp_Vec up = Mean(all.normals);
  if (up.Magnitude() < 0.5) return {};
  return Candidate{Shape::plane, gp_Ax3(gp_Pnt(Mean(all.points).XYZ()), gp_Dir(up))};
}

std::optional<Candidate> GuessSphere(const Samples& samples) {
  const Split all = Whole(samples);
  const auto ball = FitOffset(all.points, all.normals);
  if (!ball) return {};
  return Candidate{Shape::sphere, gp_Ax3(gp_Pnt(ball->centre.XYZ()), gp::DZ()), std::fabs(ball->radius)};
}

/// All normals are perpendicular to the axis; seen along it the wall is a circle.
std::optional<Candidate> GuessCylinder(const Samples& samples) {
  Split all = Whole(samples);
  const gp_Dir axis = LeastExtent(all.normals);
  const gp_Vec middle = Mean(all.points);
  const auto flat = [&](const gp_Vec& v) { return v - gp_Vec(axis) * v.Dot(axis); };
  for (gp_Vec& p : all.points) p = flat(p - middle);
  for (gp_Vec& n : all.normals) n = flat(n);
  const auto circle = FitOffset(all.points, all.normals);
  if (!circle) return {};
  return Candidate{Shape::cylinder, gp_Ax3(gp_Pnt((middle + circle->centre).XYZ()), axis), std::fabs(circle->radius)};
}

/// All tangent planes pass through the apex, and the normals lean by one angle.
std::optional<Candidate> GuessCone(const Samples& samples) {
  const Split all = Whole(samples);
  const gp_Vec middle = Mean(all.points), lean = Mean(all.normals);
  math_Matrix planes(1, 3, 1, 3, 0.);
  math_Vector right(1, 3, 0.), apex(1, 3);
  std::vector<gp_Vec> turning;
  for (size_t k = 0; k < all.points.size(); ++k) {
    const gp_Vec& n = all.normals[k];
    for (int i = 1; i <= 3; ++i) {
      for (int j = 1; j <= 3; ++j) planes(i, j) += n.Coord(i) * n.Coord(j);
      right(i) += n.Coord(i) * n.Dot(all.points[k] - middle);
    }
    turning.push_back(n - lean);
  }
  const math_Gauss solver(planes);
  if (!solver.IsDone()) return {};
  solver.Solve(right, apex);
  const gp_Vec tip = middle + gp_Vec(apex(1), apex(2), apex(3));
  gp_Vec axis(LeastExtent(turning));
  if (axis.Dot(middle - tip) < 0) axis.Reverse();  // towards the wider end
  const double halfAngle = std::asin(std::min(std::fabs(lean.Dot(axis)), 1.));
  const double height = axis.Dot(middle - tip);
  return Candidate{Shape::cone, gp_Ax3(gp_Pnt((tip + axis * height).XYZ()), gp_Dir(axis)), height * std::tan(halfAngle),
                   halfAngle};
}

/// The only rotation that moves every point within the surface turns about the axis; in
/// its half-plane the wall is a circle.
std::optional<Candidate> GuessTorus(const Samples& samples, double size) {
  const Split all = Whole(samples);
  const gp_Vec middle = Mean(all.points);
  math_Matrix motion(1, 6, 1, 6, 0.);
  for (size_t k = 0; k < all.points.size(); ++k) {
    const gp_Vec &n = all.normals[k], turning = ((all.points[k] - middle) / size).Crossed(n);
    const double row[] = {turning.X(), turning.Y(), turning.Z(), n.X(), n.Y(), n.Z()};
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 6; ++j) motion(i + 1, j + 1) += row[i] * row[j];
  }
  const math_Jacobi motions(motion);
  int least = 1;
  for (int i = 2; i <= 6; ++i)
    if (motions.Value(i) < motions.Value(least)) least = i;
  math_Vector m(1, 6);
  motions.Vector(least, m);
  const gp_Vec spin(m(1), m(2), m(3)), drift(m(4), m(5), m(6));
  if (spin.Magnitude() < 1e-6) return {};
  const gp_Dir axis(spin);
  const gp_Vec root = middle + spin.Crossed(drift) * (size / spin.SquareMagnitude());

  Split section;
  for (size_t k = 0; k < all.points.size(); ++k) {
    const gp_Vec out = all.points[k] - root, away = out - gp_Vec(axis) * out.Dot(axis);
    if (away.Magnitude() < 1e-9 * size) return {};
    section.points.push_back({away.Magnitude(), out.Dot(axis), 0});
    section.normals.push_back({all.normals[k].Dot(away.Normalized()), all.normals[k].Dot(axis), 0});
  }
  const auto tube = FitOffset(section.points, section.normals);
  if (!tube) return {};
  return Candidate{Shape::torus, gp_Ax3(gp_Pnt((root + gp_Vec(axis) * tube->centre.Y()).XYZ()), axis), tube->centre.X(),
                   std::fabs(tube->radius)};
}

// ---- the result

/// What Open CASCADE and the callers take: no turned-over cones, no tori through themselves,
/// no walls so flat that their axis is out of reach.
bool IsSound(const Candidate& surface, double size) {
  const double farthest = 1e4 * size;
  switch (surface.shape) {
    case Shape::plane:
      return true;
    case Shape::cone:
      return surface.a > 0 && surface.a < farthest && surface.b > FR_RESANG && surface.b < FR_PI_by_2 - FR_RESANG;
    case Shape::torus:
      return surface.b > FR_KERN_RESABS && surface.a > surface.b && surface.a < farthest;
    default:
      return surface.a > FR_KERN_RESABS && surface.a < farthest;
  }
}

/// Turns the frame so that the seam lies opposite to the samples, with a sphere's poles
/// off them too, and mirrors it where the normals point inwards.
gp_Ax3 Placed(const Candidate& surface, const Samples& samples) {
  gp_Ax3 frame = surface.frame;
  const Split all = Whole(samples);
  const gp_Vec away = gp_Vec(frame.Location().XYZ()) - Mean(all.points);
  if (surface.shape == Shape::plane) return frame;
  if (surface.shape == Shape::sphere && away.Magnitude() > FR_KERN_RESABS) {
    frame = gp_Ax3(gp_Ax2(frame.Location(), gp_Dir(away)));
    frame = gp_Ax3(frame.Location(), frame.XDirection(), gp_Dir(away));
  } else if (away.Crossed(frame.Direction()).Magnitude() > FR_KERN_RESABS) {
    frame = gp_Ax3(frame.Location(), frame.Direction(), gp_Dir(away));
  }
  // Outwards is where the distance grows. An apex or pole among the samples tells nothing.
  int outwards = 0;
  for (const SurfaceSample& s : samples) {
    outwards += surface.Distance(s.point.Translated(s.normal * (surface.a * 1e-3))) > 0 ? 1 : -1;
  }
  if (outwards < 0) frame.YReverse();
  return frame;
}

Handle(Geom_ElementarySurface) Made(const Candidate& surface, const gp_Ax3& frame) {
  switch (surface.shape) {
    case Shape::plane:
      return new Geom_Plane(frame);
    case Shape::sphere:
      return new Geom_SphericalSurface(frame, surface.a);
    case Shape::cylinder:
      return new Geom_CylindricalSurface(frame, surface.a);
    case Shape::cone:
      return new Geom_ConicalSurface(frame, surface.b, surface.a);
    default:
      return new Geom_ToroidalSurface(frame, surface.a, surface.b);
  }
}

}  // namespace

Handle(Geom_ElementarySurface) FitElementarySurface(const Samples& samples, double tolerance) {
  double size = 0;
  for (const SurfaceSample& s : samples) size = std::max(size, s.point.Distance(samples.front().point));
  if (size < 10 * tolerance) return nullptr;
  const std::optional<Candidate> guesses[] = {GuessPlane(samples), GuessSphere(samples), GuessCylinder(samples),
                                              GuessCone(samples), GuessTorus(samples, size)};
  constexpr double kFarBetter = 1e-3;
  std::optional<Candidate> best;
  double wanted = tolerance;
  for (std::optional<Candidate> surface : guesses) {
    if (!surface || !IsSound(*surface, size)) continue;
    double worst = WorstDistance(*surface, samples), before = 2 * worst;
    // Far off it is another shape; once near, a step gains digits until rounding stops it.
    while (worst < 0.01 * size && worst <= before / 2 && worst > 1e-14 * size) {
      before = worst;
      if (!Improve(*surface, samples, size)) break;
      worst = WorstDistance(*surface, samples);
    }
    if (worst >= wanted || !IsSound(*surface, size)) continue;
    best = surface;
    wanted = worst > FR_KERN_RESABS ? FR_KERN_RESABS : worst * kFarBetter;
    if (worst < kExactFit) break;
  }
  return best ? Made(*best, Placed(*best, samples)) : nullptr;
}
