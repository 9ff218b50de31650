#include "modeler/intersections/elementary_intersection.h"

#include <ElCLib.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Hyperbola.hxx>
#include <Geom_Line.hxx>
#include <Geom_Parabola.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <IntAna_QuadQuadGeo.hxx>
#include <gp_Circ.hxx>
#include <gp_Cone.hxx>
#include <gp_Cylinder.hxx>
#include <gp_Elips.hxx>
#include <gp_Hypr.hxx>
#include <gp_Lin.hxx>
#include <gp_Parab.hxx>
#include <gp_Pln.hxx>
#include <gp_Sphere.hxx>
#include <gp_Torus.hxx>
#include <variant>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

// In the order in which the solver takes its arguments.
using Quadric = std::variant<gp_Pln, gp_Cylinder, gp_Sphere, gp_Cone, gp_Torus>;
template <class T, std::size_t i = 0>
constexpr std::size_t kPlace = std::is_same_v<T, std::variant_alternative_t<i, Quadric>> ? i : kPlace<T, i + 1>;
template <class T>
constexpr std::size_t kPlace<T, std::variant_size_v<Quadric>> = std::variant_size_v<Quadric>;

std::optional<Quadric> AsQuadric(const Handle(Geom_Surface) & geom) {
  if (const auto plane = Handle(Geom_Plane)::DownCast(geom)) return plane->Pln();
  if (const auto cylinder = Handle(Geom_CylindricalSurface)::DownCast(geom)) return cylinder->Cylinder();
  if (const auto sphere = Handle(Geom_SphericalSurface)::DownCast(geom)) return sphere->Sphere();
  if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(geom)) return cone->Cone();
  if (const auto torus = Handle(Geom_ToroidalSurface)::DownCast(geom)) return torus->Torus();
  return {};
}

/// The part of `v` across a direction.
gp_Vec Across(const gp_Vec& v, const gp_Dir& direction) {
  return v - gp_Vec(direction) * v.Dot(direction);
}

/// Puts the second frame straight to the first: the solver takes axes for parallel, crossing
/// or equal only to 1e-12, while what is meant so in a model is off by more.
void Align(const gp_Ax3& first, gp_Ax3& second) {
  const gp_Vec along(first.Direction()), other(second.Direction());
  const gp_Vec between(first.Location(), second.Location());
  const gp_Vec turn = other.Crossed(along.Dot(other) < 0 ? -along : along);
  gp_Vec gap = between;
  if (turn.Magnitude() < FR_RESNOR) {
    if (turn.Magnitude() > gp::Resolution()) second.Rotate(gp_Ax1(second.Location(), turn), turn.Magnitude());
    gap = Across(between, first.Direction());
  } else {
    const gp_Vec link = turn.Normalized();
    gap = link * between.Dot(link);
  }
  if (gap.Magnitude() < FR_KERN_RESABS) second.Translate(-gap);
}

template <class Surface>
constexpr bool kIsBall = std::is_same_v<Surface, gp_Sphere>;

template <class A, class B>
B Aligned(const A& a, B b) {
  gp_Ax3 frame = b.Position();
  const gp_Vec between(a.Position().Location(), frame.Location());
  if constexpr (kIsBall<A> || kIsBall<B>) {
    gp_Vec aside = between;
    if constexpr (!kIsBall<A>) aside = Across(between, a.Position().Direction());
    if constexpr (!kIsBall<B>) aside = Across(between, frame.Direction());
    if (aside.Magnitude() < FR_KERN_RESABS) frame.Translate(-aside);
  } else {
    Align(a.Position(), frame);
  }
  b.SetPosition(frame);
  if constexpr (std::is_same_v<A, gp_Cylinder> && std::is_same_v<B, gp_Cylinder>) {
    if (std::fabs(a.Radius() - b.Radius()) < FR_KERN_RESABS) b.SetRadius(a.Radius());
  }
  return b;
}

void Solve(const gp_Pln& a, const gp_Pln& b, IntAna_QuadQuadGeo& result) {
  result.Perform(a, b, FR_KERN_RESNOR, FR_KERN_RESABS);
}
void Solve(const gp_Pln& a, const gp_Cylinder& b, IntAna_QuadQuadGeo& result) {
  result.Perform(a, b, FR_KERN_RESNOR, FR_KERN_RESABS);
}
void Solve(const gp_Pln& a, const gp_Cone& b, IntAna_QuadQuadGeo& result) {
  result.Perform(a, b, FR_KERN_RESNOR, FR_KERN_RESABS);
}
void Solve(const gp_Pln& a, const gp_Sphere& b, IntAna_QuadQuadGeo& result) {
  result.Perform(a, b);
}
template <class A, class B>
void Solve(const A& a, const B& b, IntAna_QuadQuadGeo& result) {
  result.Perform(a, Aligned(a, b), FR_KERN_RESABS);
}

IntAna_QuadQuadGeo Meet(const Quadric& a, const Quadric& b) {
  if (a.index() > b.index()) return Meet(b, a);
  IntAna_QuadQuadGeo result;
  std::visit(
      [&](const auto& first, const auto& second) {
        using First = std::decay_t<decltype(first)>;
        using Second = std::decay_t<decltype(second)>;
        if constexpr (kPlace<First> <= kPlace<Second>) Solve(first, second, result);
      },
      a, b);
  return result;
}

bool HasNoAnswer(const IntAna_QuadQuadGeo& meeting) {
  return !meeting.IsDone() || meeting.TypeInter() == IntAna_NoGeometricSolution;
}

/// Where nothing is rounded. The solver takes axes for different that miss each other by 1e-14.
gp_Trsf ToOrigin(const Quadric& surface) {
  const gp_Ax3 frame = std::visit([](const auto& any) { return any.Position(); }, surface);
  gp_Trsf toOrigin;
  toOrigin.SetTransformation(gp_Ax3(frame.Location(), frame.Direction()));
  return toOrigin;
}

Quadric Moved(Quadric surface, const gp_Trsf& motion) {
  std::visit([&](auto& any) { any.Transform(motion); }, surface);
  return surface;
}

Handle(Geom_Curve) Solution(const IntAna_QuadQuadGeo& meeting, int i) {
  switch (meeting.TypeInter()) {
    case IntAna_Line:
      return new Geom_Line(meeting.Line(i));
    case IntAna_Circle:
    case IntAna_PointAndCircle:
      return meeting.Circle(i).Radius() > FR_KERN_RESABS ? new Geom_Circle(meeting.Circle(i)) : nullptr;
    case IntAna_Ellipse:
      return new Geom_Ellipse(meeting.Ellipse(i));
    case IntAna_Parabola:
      return new Geom_Parabola(meeting.Parabola(i));
    case IntAna_Hyperbola:
      return new Geom_Hyperbola(meeting.Hyperbola(i));
    default:
      return nullptr;
  }
}

/// Runs to both sides of the point nearest to the surface's root, but never beyond an apex.
void LimitLine(CurveState& line, const Handle(Geom_Surface) surfaces[2]) {
  gp_Lin lin = Handle(Geom_Line)::DownCast(line.geom)->Lin();
  const gp_Pnt root = Handle(Geom_ElementarySurface)::DownCast(surfaces[0])->Location();
  lin.SetLocation(ElCLib::Value(ElCLib::Parameter(lin, root), lin));
  line = NaturalCurve(new Geom_Line(lin));
  for (int i : {0, 1}) {
    const auto cone = Handle(Geom_ConicalSurface)::DownCast(surfaces[i]);
    if (cone.IsNull()) continue;
    const gp_Vec widening = gp_Vec(cone->Axis().Direction()) * cone->SemiAngle();
    const double apex = ElCLib::Parameter(lin, cone->Apex());
    (gp_Vec(lin.Direction()).Dot(widening) > 0 ? line.low : line.high) = apex;
  }
}

/// Both halves of a cone answer: only the one that widens from the apex counts.
bool LiesOnCones(const CurveState& curve, const Handle(Geom_Surface) surfaces[2]) {
  for (int i : {0, 1}) {
    const auto cone = Handle(Geom_ConicalSurface)::DownCast(surfaces[i]);
    if (cone.IsNull()) continue;
    const gp_Vec widening = gp_Vec(cone->Axis().Direction()) * cone->SemiAngle();
    const gp_Pnt inner = curve.geom->Value((curve.low + curve.high) / 2);
    if (gp_Vec(cone->Apex(), inner).Dot(widening) < 0) return false;
  }
  return true;
}

}  // namespace

std::optional<std::vector<CurveState>> ElementaryIntersection(const Handle(Geom_Surface) & a,
                                                              const Handle(Geom_Surface) & b) {
  const std::optional<Quadric> first = AsQuadric(a), second = AsQuadric(b);
  if (!first || !second) return {};
  IntAna_QuadQuadGeo meeting = Meet(*first, *second);
  gp_Trsf back;
  if (HasNoAnswer(meeting)) {
    const gp_Trsf toOrigin = ToOrigin(first->index() <= second->index() ? *first : *second);
    meeting = Meet(Moved(*first, toOrigin), Moved(*second, toOrigin));
    back = toOrigin.Inverted();
  }
  if (HasNoAnswer(meeting)) return {};

  std::vector<CurveState> curves;
  if (meeting.TypeInter() == IntAna_Empty || meeting.TypeInter() == IntAna_Same) return curves;
  const Handle(Geom_Surface) surfaces[] = {a, b};
  for (int i = 1; i <= meeting.NbSolutions(); ++i) {
    const Handle(Geom_Curve) geom = Solution(meeting, i);
    if (geom.IsNull()) continue;
    geom->Transform(back);
    CurveState curve = NaturalCurve(geom);
    if (curve.type == mil_curve_type::line) LimitLine(curve, surfaces);
    if (curve.low < curve.high && LiesOnCones(curve, surfaces)) curves.push_back(curve);
  }
  return curves;
}
