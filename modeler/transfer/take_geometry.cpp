#include <Adaptor3d_CurveOnSurface.hxx>
#include <BRepTools.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomLib.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/surface_evaluation.h"
#include "modeler/geometry/within_reach.h"
#include "modeler/records/occt_values.h"
#include "modeler/transfer/transfer.h"

namespace {

/// Some files give an edge only in the parameters of its faces.
Handle(Geom_Curve) CurveFromSurface(const TopoDS_Edge& edge, double& low, double& high) {
  Handle(Geom2d_Curve) flat;
  Handle(Geom_Surface) surface;
  TopLoc_Location location;
  BRep_Tool::CurveOnSurface(edge, flat, surface, location, low, high);
  if (flat.IsNull() || surface.IsNull() || !IsWithinReach(surface)) return nullptr;
  if (!location.IsIdentity()) surface = Handle(Geom_Surface)::DownCast(surface->Transformed(location.Transformation()));
  Adaptor3d_CurveOnSurface onSurface(new Geom2dAdaptor_Curve(flat, low, high), new GeomAdaptor_Surface(surface));
  Handle(Geom_Curve) curve;
  double deviation, average;
  GeomLib::BuildCurve3d(BRep_Tool::Tolerance(edge), onSurface, low, high, curve, deviation, average);
  return curve;
}

/// Between two planes not even that is needed.
Handle(Geom_Curve) LineBetweenEnds(const MDLEdge* edge, double& low, double& high) {
  if (!edge->start || edge->start->point == edge->end->point) return nullptr;
  low = 0, high = edge->start->point.distance(edge->end->point);
  return new Geom_Line(ToPnt(edge->start->point), ToDir(normalise(edge->end->point - edge->start->point)));
}

/// `play`: how far beyond its ends a value may lie, as a part of the range.
bool Holds(const FRInterval& range, double value, double play) {
  const double margin = play * range.length();
  return value > range.low() - margin && value < range.high() + margin;
}

/// Whether the exact form differs with the part that the face covers: a cone has two halves.
bool DependsOnPart(const Handle(Geom_Surface) & surface) {
  return !surface->IsKind(STANDARD_TYPE(Geom_ElementarySurface)) || surface->IsKind(STANDARD_TYPE(Geom_ConicalSurface));
}

/// How far apart the borders of a closed surface may lie: its seams hold them together.
double SeamTolerance(const TopoDS_Face& face) {
  double most = 0;
  for (TopExp_Explorer edges(face, TopAbs_EDGE); edges.More(); edges.Next()) {
    const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
    if (BRep_Tool::IsClosed(edge, face)) most = std::max(most, BRep_Tool::Tolerance(edge));
  }
  return most;
}

/// On a loose edge the file's curve may pass the surface far from the edge's own foot, where the normal is another.
bool IsAstray(const MDLSurface& surface, const gp_Pnt& onEdge, double gap) {
  constexpr double kLoose = 1e-4;
  double u, v;
  return gap > kLoose && NearestParameters(surface, FromOcct(onEdge), u, v) &&
         surface.geom->Value(u, v).Distance(onEdge) < gap / 2;
}

}  // namespace

void TakeGeometry(MDLFace* face, const TopoDS_Face& shape) {
  const TopoDS_Face forward = TopoDS::Face(shape.Oriented(TopAbs_FORWARD));
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(forward);
  if (surface.IsNull() || !IsWithinReach(surface) || LacksNormals(surface)) return;
  double bounds[4] = {}, seam = FR_KERN_RESABS;
  if (DependsOnPart(surface)) {
    BRepTools::UVBounds(forward, bounds[0], bounds[1], bounds[2], bounds[3]);
    seam = std::max(seam, SeamTolerance(forward));
  }
  bool changed;
  AttachSurface(face, ExactSurface(surface, bounds, changed, seam), shape.Orientation() != TopAbs_REVERSED);
}

void TakeGeometry(MDLEdge* edge, const TopoDS_Edge& shape) {
  double start, end;
  Handle(Geom_Curve) curve = BRep_Tool::Curve(shape, start, end);
  if (curve.IsNull() || !IsWithinReach(curve)) curve = CurveFromSurface(shape, start, end);
  if (curve.IsNull()) curve = LineBetweenEnds(edge, start, end);
  if (curve.IsNull()) return;
  SetGeometry(edge, curve, start, end);
  edge->tolerance = BRep_Tool::Tolerance(shape);
}

// What is kept of a file's parameter curves is what still agrees with the exact curve on
// the exact surface, whatever became of their parameters. A meridian of a sphere comes
// round to the same points beyond the pole: that doesn't count.
void TakeParameterCurve(MDLCoEdge* coedge, const TopoDS_Edge& edge, const TopoDS_Face& face) {
  const MDLFace* owner = coedge->loop->face;
  const MDLEdge& own = *coedge->edge;
  if (!owner->surface || !own.curve || owner->surface->geom->IsKind(STANDARD_TYPE(Geom_Plane))) return;
  double low, high;
  const bool along = coedge->along == owner->along;  // as the edge stands in the FORWARD face
  const Handle(Geom2d_Curve) flat =
      BRep_Tool::CurveOnSurface(TopoDS::Edge(edge.Oriented(along ? TopAbs_FORWARD : TopAbs_REVERSED)),
                                TopoDS::Face(face.Oriented(TopAbs_FORWARD)), low, high);
  if (flat.IsNull()) return;
  const FRInterval domain(flat->FirstParameter(), flat->LastParameter());
  if (!Holds(domain, own.t0, FR_RESNOR) || !Holds(domain, own.t1, FR_RESNOR))
    return;  // the edge's range was moved by a period
  const FRParBox& window = owner->surface->window;
  const bool openU = !PeriodU(owner->surface->geom), openV = !PeriodV(owner->surface->geom);
  for (const double part : {0.0, 0.3, 0.7}) {
    const double t = own.t0 + part * (own.t1 - own.t0);
    const gp_Pnt2d uv = flat->Value(t);
    if ((openU && !Holds(window.u_range(), uv.X(), FR_RESANG)) ||
        (openV && !Holds(window.v_range(), uv.Y(), FR_RESANG)))
      return;
    const gp_Pnt onEdge = own.curve->geom->Value(t);
    const double gap = owner->surface->geom->Value(uv.X(), uv.Y()).Distance(onEdge);
    if (gap > own.tolerance + FR_KERN_RESABS || IsAstray(*owner->surface, onEdge, gap)) return;
  }
  Touch(coedge);
  coedge->pcurve = flat;
}
