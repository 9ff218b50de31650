#include "modeler/faces/face_moments.h"

#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <cmath>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/boundary/flat_face.h"
#include "modeler/boundary/loop_trace.h"
#include "modeler/faces/flat_moments.h"
#include "modeler/faces/loop_sum.h"
#include "modeler/geometry/gauss.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// An integral over a face is one along its boundary: of what lies between the boundary
// and a fixed line of the parameter plane. Nothing has to be cut open for that. Where a
// face is closed, the result is right up to whole surfaces, and the area tells how many.

namespace {

/// Running sums of all moments, to which parts of a surface are added.
struct Sums {
  double area = 0;
  gp_XYZ first{0, 0, 0}, normal{0, 0, 0}, product[3] = {{0, 0, 0}, {0, 0, 0}, {0, 0, 0}}, solid{0, 0, 0};

  /// A patch around q with the outward normal n, as long as the patch is large.
  void Add(const gp_XYZ& q, const gp_XYZ& n, double weight) {
    const double size = n.Modulus() * weight;
    area += size;
    first += q * size;
    normal += n * weight;
    for (int i = 0; i < 3; ++i) product[i] += n * (q.Coord(i + 1) * weight);
    solid += q * (q.Dot(n) * weight);
  }
  void Add(const Sums& other, double weight) {
    area += other.area * weight;
    first += other.first * weight;
    normal += other.normal * weight;
    for (int i = 0; i < 3; ++i) product[i] += other.product[i] * weight;
    solid += other.solid * weight;
  }
};

FaceMoments Finished(const Sums& sums, const gp_Pnt& origin) {
  const auto vector = [](const gp_XYZ& v) { return FRVector(v.X(), v.Y(), v.Z()); };
  FaceMoments moments{FromOcct(origin), sums.area, vector(sums.first), vector(sums.normal), {}, vector(sums.solid)};
  for (int i = 0; i < 3; ++i) moments.product[i] = vector(sums.product[i]);
  return moments;
}

class CurvedFace {
 public:
  explicit CurvedFace(const FlatFace& face)
      : m_face(face),
        m_surface(face.surface),
        m_sign(face.face->along ? 1 : -1),
        m_ruled(face.surface->IsKind(STANDARD_TYPE(Geom_CylindricalSurface)) ||
                face.surface->IsKind(STANDARD_TYPE(Geom_ConicalSurface)) ||
                face.surface->IsKind(STANDARD_TYPE(Geom_SurfaceOfLinearExtrusion))) {
    const FRParBox window = NaturalSurface(face.surface).window;
    m_range[0] = window.u_range(), m_range[1] = window.v_range();
    for (int d : {0, 1}) m_breaks[d] = BreaksOf(d);
  }

  FaceMoments Integrate() {
    int turns[2] = {0, 0};
    bool winds[2] = {false, false};
    for (const FlatLoop& loop : m_face.loops)
      for (int d : {0, 1}) turns[d] += loop.turns[d], winds[d] = winds[d] || loop.turns[d] != 0;
    m_across = winds[1] && !winds[0] ? 0 : 1;
    const int around = 1 - m_across;
    // A face that reaches a pole is measured from there.
    const bool fromHigh = (turns[around] > 0) == (m_across == 1);
    const gp_XY start = m_face.loops.empty() ? gp_XY(0, 0) : m_face.loops.front().sides.front().Start();
    m_base = turns[around] == 0 ? start.Coord(m_across + 1)
             : fromHigh         ? m_range[m_across].high()
                                : m_range[m_across].low();
    m_origin = m_face.surface->Value(start.X(), start.Y());

    for (const FlatLoop& loop : m_face.loops) AddLoop(loop);
    const bool onlyHoles = !winds[0] && !winds[1] && (m_face.IsClosed(0) || m_face.IsClosed(1));
    const bool otherWayRound = (winds[0] || winds[1]) && m_sums.area < 0;
    if ((onlyHoles || otherWayRound) && HasNoBorder(m_face.surface)) AddWhole();
    return Finished(m_sums, m_origin);
  }

  /// Of a part of a tube's loops: what lies between them and a line round it.
  FaceMoments IntegrateFrom(double height, const FRPosition& origin) {
    m_base = height;
    m_origin = ToPnt(origin);
    for (const FlatLoop& loop : m_face.loops) AddLoop(loop);
    return Finished(m_sums, m_origin);
  }

 private:
  /// Where the surface is not smooth, and often enough between for the nodes.
  std::vector<double> BreaksOf(int d) const {
    const FRInterval& range = m_range[d];
    if (m_ruled && d == 1) return {range.low(), range.high()};
    std::vector<double> smooth{range.low(), range.high()};
    if (!m_face.surface->IsKind(STANDARD_TYPE(Geom_ElementarySurface))) {
      const int count = d == 0 ? m_surface.NbUIntervals(GeomAbs_CN) : m_surface.NbVIntervals(GeomAbs_CN);
      TColStd_Array1OfReal stops(1, count + 1);
      d == 0 ? m_surface.UIntervals(stops, GeomAbs_CN) : m_surface.VIntervals(stops, GeomAbs_CN);
      smooth.assign(stops.begin(), stops.end());
    }
    const bool bends = m_face.surface->IsKind(STANDARD_TYPE(Geom_ElementarySurface));
    const double longest = m_face.period[d] ? m_face.period[d] / 4 : range.length() / (bends ? 2 : 1);
    std::vector<double> breaks{smooth.front()};
    for (std::size_t i = 1; i < smooth.size(); ++i) {
      const double from = smooth[i - 1], way = smooth[i] - from;
      const int parts = std::max(1, static_cast<int>(std::ceil(way / longest - FR_RESANG)));
      for (int k = 1; k <= parts; ++k) breaks.push_back(from + way * k / parts);
    }
    return breaks;
  }

  /// Visits the smooth stretches between two values of a parameter, in either direction.
  template <class Visit>
  void VisitStretches(int d, double from, double to, const Visit& visit) const {
    const double low = std::min(from, to), high = std::max(from, to), period = m_face.period[d];
    double last = low;
    const auto visitUpTo = [&](double next) {
      from < to ? visit(last, next) : visit(next, last);
      last = next;
    };
    double turn = period ? period * std::floor((low - m_breaks[d].front()) / period) : 0;
    do {
      for (const double x : m_breaks[d])
        if (x + turn > last && x + turn < high) visitUpTo(x + turn);
      turn += period;
    } while (period && m_breaks[d].front() + turn < high);
    visitUpTo(high);
  }

  /// The strip from the base line to a boundary point.
  Sums Strip(double from, double to, double around) const {
    Sums strip;
    const auto add = [&](double across, double weight) {
      gp_Pnt point;
      gp_Vec du, dv;
      m_across == 1 ? m_face.surface->D1(around, across, point, du, dv)
                    : m_face.surface->D1(across, around, point, du, dv);
      strip.Add(point.XYZ() - m_origin.XYZ(), du.Crossed(dv).XYZ() * m_sign, weight);
    };
    if (from == to) return strip;
    VisitStretches(m_across, from, to, [&](double a, double b) {
      m_ruled&& m_across == 1 ? VisitNodes<2>(a, b, add) : VisitNodes<8>(a, b, add);
    });
    return strip;
  }

  void AddStrip(const gp_XY& uv, double width) {
    m_sums.Add(Strip(m_base, uv.Coord(m_across + 1), uv.Coord(2 - m_across)), m_across == 1 ? -width : width);
  }

  /// Sides come in any period: each starts where the last one ended. In a closed direction
  /// loops start within one turn from the base line, so that a band is at most once too many.
  void AddLoop(const FlatLoop& loop) {
    gp_XY at = loop.sides.front().Start();
    double& across = at.ChangeCoord(m_across + 1);
    across = IntoPeriod(across, m_base, m_face.period[m_across]);
    for (std::size_t i = 0; i < loop.sides.size(); ++i) {
      const FlatSide& side = loop.sides[i];
      const gp_XY shift = at - side.Start(), end = side.End() + shift;
      side.IsStraight() ? AddStraight(at, end) : AddCurved(side, shift);
      AddGap(side);
      at = end + StepBetween(m_face, side, loop.sides[(i + 1) % loop.sides.size()]);
      AddStraight(end, at);
    }
  }

  void AddStraight(const gp_XY& from, const gp_XY& to) {
    const int d = 1 - m_across;
    const double start = from.Coord(d + 1), way = to.Coord(d + 1) - start;
    if (std::fabs(way) < 1e-12 * m_range[d].length()) return;
    VisitStretches(d, start, start + way, [&](double a, double b) {
      VisitNodes<8>(a, b, [&](double x, double weight) { AddStrip(from + (to - from) * ((x - start) / way), weight); });
    });
  }

  void AddCurved(const FlatSide& side, const gp_XY& shift) {
    const Geom2dAdaptor_Curve curve(side.curve);
    const auto add = [&](double t, double weight) {
      gp_Pnt2d uv;
      gp_Vec2d pace;
      curve.D1(t, uv, pace);
      AddStrip(uv.XY() + shift, weight * pace.XY().Coord(2 - m_across));
    };
    // Of many stretches each is short, but not where they are of a high degree, as along a chamfer on a shaft.
    const auto spline = Handle(Geom2d_BSplineCurve)::DownCast(side.curve);
    const bool areShort = side.stops.size() > 32 && !spline.IsNull() && spline->Degree() <= 8;
    for (std::size_t i = 4; i < side.stops.size(); i += 4)
      areShort ? VisitNodes<4>(side.stops[i - 4], side.stops[i], add)
               : VisitNodes<8>(side.stops[i - 4], side.stops[i], add);
  }

  /// An edge may lie beside its faces, by as much as the file's tolerance. Flat faces are measured along the edge, and
  /// this one adds what lies between it and the edge: else the body isn't closed, and its volume hangs on where one
  /// looks from.
  void AddGap(const FlatSide& side) {
    const GeomAdaptor_Curve edge(side.coedge->edge->curve->geom);
    const Geom2dAdaptor_Curve flat(side.curve);
    const auto add = [&](double t, double weight) {
      const gp_Pnt2d uv = flat.Value(t);
      gp_Pnt onEdge;
      gp_Vec tangent;
      edge.D1(t, onEdge, tangent);
      const gp_XYZ onFace = m_surface.Value(uv.X(), uv.Y()).XYZ(), way = onEdge.XYZ() - onFace;
      const gp_XYZ q = onFace + way / 2 - m_origin.XYZ(), n = way.Crossed(tangent.XYZ()) * (m_sign * weight);
      m_sums.normal += n;
      for (int i = 0; i < 3; ++i) m_sums.product[i] += n * q.Coord(i + 1);
    };
    const std::size_t step = side.IsStraight() ? 1 : 4;
    for (std::size_t i = step; i < side.stops.size(); i += step)
      side.IsStraight() ? VisitNodes<8>(side.stops[i - step], side.stops[i], add)
                        : VisitNodes<4>(side.stops[i - step], side.stops[i], add);
  }

  /// Only holes, or a band of a torus measured the other way round.
  void AddWhole() {
    const int d = 1 - m_across;
    VisitStretches(d, m_range[d].low(), m_range[d].high(), [&](double a, double b) {
      VisitNodes<8>(a, b, [&](double around, double weight) {
        m_sums.Add(Strip(m_range[m_across].low(), m_range[m_across].high(), around), weight);
      });
    });
  }

  const FlatFace& m_face;
  const GeomAdaptor_Surface m_surface;  // evaluates splines faster than the surface itself
  const double m_sign;
  const bool m_ruled;  // straight in v
  FRInterval m_range[2];
  std::vector<double> m_breaks[2];
  int m_across = 1;  // the parameter along the strips
  double m_base = 0;
  gp_Pnt m_origin;
  Sums m_sums;
};

bool IsPlane(const MDLFace* face) {
  return face->surface->geom->IsKind(STANDARD_TYPE(Geom_Plane));
}

bool IsTube(const MDLFace* face) {
  return face->surface->geom->IsKind(STANDARD_TYPE(Geom_CylindricalSurface));
}

FaceMoments MomentsOf(const MDLLoop* loop, const LoopSum& sum) {
  return IsPlane(loop->face) ? MomentsOnPlane(loop, sum.origin)
                             : CurvedFace(Flatten(loop)).IntegrateFrom(sum.base, sum.origin);
}

LoopSum StartSum(const MDLFace* face) {
  LoopSum sum;
  sum.surface = face->surface->geom.get();
  sum.along = face->along;
  if (!face->loops || !HasCurves(face->loops)) return sum;
  const MDLCoEdge* const side = face->loops->start;
  const double start = StartParameter(side);
  double uv[2] = {0, 0};
  if (IsTube(face)) ParametersAt(side, start, uv);
  sum.base = uv[1];
  sum.moments.origin = sum.origin = PointAt(side->edge, start);
  return sum;
}

/// The face keeps it as long as it stays on its surface.
const std::shared_ptr<LoopSum>& RunningSumOf(const MDLFace* face) {
  std::shared_ptr<LoopSum>& sum = face->loopSum;
  if (sum && sum->surface == face->surface->geom.get() && sum->along == face->along) return sum;
  sum = std::make_shared<LoopSum>(StartSum(face));
  for (MDLLoop* loop = face->loops; loop; loop = loop->next) sum->missing.emplace_back(loop);
  return sum;
}

/// Nothing while one of them is unfinished.
std::optional<FaceMoments> SumOfManyLoops(const MDLFace* face) {
  const std::shared_ptr<LoopSum>& sum = RunningSumOf(face);
  for (const Ref<MDLLoop>& loop : sum->missing) {
    if (!loop->live || loop->face != face || (loop->facts.share && loop->facts.share->sum == sum)) continue;
    if (!HasCurves(loop.get())) return {};
    loop->facts.share = std::make_shared<const LoopShare>(LoopShare{sum, MomentsOf(loop.get(), *sum)});
    sum->moments.Add(loop->facts.share->moments);
  }
  sum->missing.clear();
  return sum->moments;
}

std::optional<FaceMoments> SumOfLoops(const MDLFace* face) {
  if (HasManyLoops(face)) return SumOfManyLoops(face);
  face->loopSum.reset();
  LoopSum sum = StartSum(face);
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next) {
    if (!HasCurves(loop)) return {};
    sum.moments.Add(MomentsOf(loop, sum));
  }
  return sum.moments;
}

std::optional<FaceMoments> Integrate(const MDLFace* face) {
  if (IsPlane(face) || (IsTube(face) && HasManyLoops(face))) return SumOfLoops(face);
  if (!HasGeometry(face)) return {};
  return CurvedFace(Flatten(face, {})).Integrate();
}

/// Nothing may count on the volume of a face that can't be measured. It is no number, so that no comparison with it
/// holds.
std::optional<FaceMoments> Measure(const MDLFace* face) {
  FaceMoments unmeasured;
  unmeasured.normal = unmeasured.product[0] = FRVector(std::nan(""), 0, 0);
  const std::optional<FaceMoments> moments = Guarded([&] { return Integrate(face); }, std::optional(unmeasured));
  if (!moments || std::isfinite(moments->area + moments->Volume(moments->origin))) return moments;
  face->loopSum.reset();  // nothing would bring it back to a number
  return unmeasured;
}

}  // namespace

void FaceMoments::Add(const FaceMoments& other, int times) {
  area += times * other.area;
  first += times * other.first;
  normal += times * other.normal;
  for (int i = 0; i < 3; ++i) product[i] += times * other.product[i];
  solid += times * other.solid;
}

double FaceMoments::Volume(const FRPosition& apex) const {
  return (product[0].x() + product[1].y() + product[2].z() + (origin - apex) % normal) / 3;
}

// The centre of a thin cone lies three quarters of the way out.
FRVector FaceMoments::VolumeMoment(const FRPosition& apex) const {
  const FRVector d = origin - apex;
  const FRVector turned(product[0] % d, product[1] % d, product[2] % d);
  return (solid + turned + d * (3 * Volume(apex))) / 4;
}

const FaceMoments& MomentsOf(const MDLFace* face) {
  static const FaceMoments unknown;  // not kept: moments tell that a face has its geometry
  if (!face->surface) return unknown;
  auto& moments = FactsOf(face).moments;
  if (moments) return *moments;
  const std::optional<FaceMoments> measured = Measure(face);
  if (!measured) return unknown;
  moments = std::make_shared<const FaceMoments>(*measured);
  return *moments;
}

double MOD_FACE::area(double) const {
  const MDLFace* face = Live(*this);
  return face ? std::fabs(MomentsOf(face).area) : 0;
}
