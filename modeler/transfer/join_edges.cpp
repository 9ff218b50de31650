#include <GeomConvert_CompCurveToBSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Conic.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/transfer/transfer.h"

// Seams end in vertices that mean nothing once the seam is gone: the rim of a hole that
// lay there comes in two pieces. They become one edge, as recognisers count and pair edges.

namespace {

constexpr double kSmooth = 8.7e-3;  // radians between tangents that continue each other

/// An edge's way away from one of its ends.
struct Arm {
  MDLEdge* edge;
  bool fromStart;

  double Near() const { return fromStart ? edge->t0 : edge->t1; }
  double Far() const { return fromStart ? edge->t1 : edge->t0; }
  MDLVertex* FarVertex() const { return fromStart ? edge->end : edge->start; }
  double Length() const { return MOD_CURVE(edge->curve.get()).length(edge->t0, edge->t1); }
  FRPosition At(double part) const {
    FRPosition point;
    MOD_CURVE(edge->curve.get()).eval_position(Near() + part * (Far() - Near()), point);
    return point;
  }
  FRUnitVector Direction() const {
    FRUnitVector tangent;
    MOD_CURVE(edge->curve.get()).GetTangent(Near(), tangent);
    return Near() < Far() ? tangent : -tangent;
  }
};

bool Continue(const Arm& a, const Arm& b) {
  return a.Direction() % b.Direction() < -std::cos(kSmooth);
}

/// Both rings pass the vertex from one edge to the other, so that no face ends there.
bool ShareTheirFaces(const Arm& a, const Arm& b) {
  if (a.edge->coedges.size() != b.edge->coedges.size()) return false;
  for (const MDLCoEdge* coedge : a.edge->coedges) {
    const MDLCoEdge* other = coedge->along == a.fromStart ? coedge->previous : coedge->next;
    if (other->edge != b.edge) return false;
  }
  return true;
}

/// The parameters of a free form jump across its pole, which no edge can follow.
bool MeetInPole(const MDLVertex* vertex, const MDLEdge* edge) {
  return std::any_of(edge->coedges.begin(), edge->coedges.end(), [&](const MDLCoEdge* coedge) {
    const MDLSurface* surface = coedge->loop->face->surface.get();
    double u, v;
    if (!surface || surface->geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface)) ||
        !NearestParameters(*surface, vertex->point, u, v))
      return false;
    gp_Pnt point;
    gp_Vec du, dv;
    surface->geom->D1(u, v, point, du, dv);
    return std::min(du.Magnitude(), dv.Magnitude()) < FR_KERN_RESABS * std::max(du.Magnitude(), dv.Magnitude());
  });
}

bool IsConicOrLine(const MDLEdge* edge) {
  return edge->curve->type == mil_curve_type::line || edge->curve->geom->IsKind(STANDARD_TYPE(Geom_Conic));
}

/// Files give each piece its own copy of the curve.
bool HaveOneSpline(const Arm& a, const Arm& b) {
  const Handle(Geom_Curve)& one = a.edge->curve->geom, &other = b.edge->curve->geom;
  if (std::fabs(a.Near() - b.Near()) >= FR_KERN_RESABS) return false;
  if (one == other) return true;
  const auto first = Handle(Geom_BSplineCurve)::DownCast(one), second = Handle(Geom_BSplineCurve)::DownCast(other);
  if (!first || !second || first->Degree() != second->Degree() || first->NbPoles() != second->NbPoles()) return false;
  for (int i = 1; i <= first->NbPoles(); ++i)
    if (first->Pole(i).Distance(second->Pole(i)) >= FR_KERN_RESABS) return false;
  return first->KnotSequence().Length() == second->KnotSequence().Length() &&
         std::equal(first->KnotSequence().begin(), first->KnotSequence().end(), second->KnotSequence().begin());
}

/// Where the curve of `a` ends when it also covers `b`; false when `b` leaves that curve.
bool ExtendOver(const Arm& a, const Arm& b, double& end) {
  if (HaveOneSpline(a, b)) {
    end = b.Far();
    return true;
  }
  if (!IsConicOrLine(a.edge) || a.edge->curve->geom->DynamicType() != b.edge->curve->geom->DynamicType()) return false;
  const MOD_CURVE curve(a.edge->curve.get());
  for (const double part : {0.2, 0.4, 0.6, 0.8, 1.0})
    if (!curve.TestPointOnCurve(b.At(part), 1)) return false;
  // Its own parameter there: nearly straight arcs are pieces of circles of quite different sizes.
  const double period = Period(a.edge->curve->geom);
  if (!curve.GetParam(b.At(1), end)) return false;
  end = IntoPeriod(end, a.Near() < a.Far() ? a.Near() - period : a.Near(), period);
  return true;
}

Handle(Geom_BoundedCurve) Piece(const MDLEdge* edge) {
  return new Geom_TrimmedCurve(edge->curve->geom, std::min(edge->t0, edge->t1), std::max(edge->t0, edge->t1));
}

/// One spline over both, in the direction of the first.
Handle(Geom_Curve) Concatenate(const Arm& a, const Arm& b, double gap) {
  GeomConvert_CompCurveToBSplineCurve spline(Piece(a.edge));
  const bool after = a.Near() > a.Far();
  return spline.Add(Piece(b.edge), gap, after) ? spline.BSplineCurve() : Handle(Geom_BSplineCurve)();
}

/// Gives the first edge the stretch of both.
bool Cover(const Arm& a, const Arm& b, double gap) {
  Handle(Geom_Curve) curve = a.edge->curve->geom;
  double near, far = a.Far();
  if (!ExtendOver(a, b, near)) {
    curve = Concatenate(a, b, gap);
    if (curve.IsNull()) return false;
    const bool rising = a.Near() < a.Far();
    near = rising ? curve->FirstParameter() : curve->LastParameter();
    far = rising ? curve->LastParameter() : curve->FirstParameter();
  }
  SetGeometry(a.edge, curve, a.fromStart ? near : far, a.fromStart ? far : near);
  return true;
}

}  // namespace

bool DividesOneCurve(const MDLVertex* vertex) {
  if (vertex->edges.size() != 2) return false;
  const Arm a{vertex->edges[0], vertex->edges[0]->start == vertex};
  const Arm b{vertex->edges[1], vertex->edges[1]->start == vertex};
  double end;
  return a.edge->coedges.size() == 2 && IsDefined(a.edge->curve.get()) && IsDefined(b.edge->curve.get()) &&
         Guarded([&] { return ExtendOver(a, b, end); });
}

bool JoinEdgesAt(MDLVertex* vertex, const MDLEdge* survivor) {
  if (vertex->edges.size() != 2) return false;
  Arm kept{vertex->edges[0], vertex->edges[0]->start == vertex};
  Arm gone{vertex->edges[1], vertex->edges[1]->start == vertex};
  for (const Arm& arm : {kept, gone})
    if (arm.edge->start == arm.edge->end || !arm.edge->curve) return false;
  if (!ShareTheirFaces(kept, gone) || !Continue(kept, gone) || MeetInPole(vertex, kept.edge)) return false;
  if (survivor ? gone.edge == survivor : kept.Length() < gone.Length()) std::swap(kept, gone);
  const double gap = std::max({vertex->tolerance, kept.edge->tolerance, gone.edge->tolerance, FR_KERN_RESABS});
  if (!Guarded([&] { return Cover(kept, gone, gap); })) return false;

  MDLVertex* far = gone.FarVertex();
  const std::vector<MDLCoEdge*> coedges = gone.edge->coedges;
  for (MDLCoEdge* coedge : coedges) {
    TakeOutOfRing(coedge);
    Kill(coedge);
  }
  Kill(gone.edge);
  SetEnds(kept.edge, kept.fromStart ? far : kept.edge->start, kept.fromStart ? kept.edge->end : far);
  Kill(vertex);
  return true;
}
