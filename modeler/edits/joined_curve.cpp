#include "modeler/edits/joined_curve.h"

#include <GeomConvert_CompCurveToBSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <algorithm>

#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"

namespace {

constexpr double kSmooth = 8.7e-3;  // radians between tangents that continue each other

/// The stretch as a curve of its own that runs its way.
Handle(Geom_BoundedCurve) Piece(const CurveStretch& stretch) {
  const auto [low, high] = std::minmax(stretch.from, stretch.to);
  const Handle(Geom_BoundedCurve) piece = new Geom_TrimmedCurve(stretch.curve.geom, low, high);
  if (stretch.from > stretch.to) piece->Reverse();
  return piece;
}

bool Continue(const Geom_Curve& a, const Geom_Curve& b) {
  return a.DN(a.LastParameter(), 1).Angle(b.DN(b.FirstParameter(), 1)) < kSmooth;
}

}  // namespace

bool JoinStretches(MDLEdge* edge) {
  std::vector<CurveStretch> stretches = edge->joined;
  const auto isPoint = [](const CurveStretch& stretch) { return stretch.from == stretch.to; };
  stretches.erase(std::remove_if(stretches.begin(), stretches.end(), isPoint), stretches.end());
  if (stretches.empty()) return false;
  if (stretches.size() == 1) {  // the others had no length, or no curve yet
    AttachCurve(edge, stretches[0].curve, stretches[0].from < stretches[0].to);
    edge->t0 = stretches[0].from;
    edge->t1 = stretches[0].to;
    return true;
  }
  std::vector<Handle(Geom_BoundedCurve)> pieces;
  std::transform(stretches.begin(), stretches.end(), std::back_inserter(pieces), Piece);
  GeomConvert_CompCurveToBSplineCurve spline(pieces[0]);
  for (std::size_t i = 1; i < pieces.size(); ++i) {
    if (!Continue(*pieces[i - 1], *pieces[i])) return false;
    if (!spline.Add(pieces[i], MDLGeometryUtils::m_resolution, true)) return false;
  }
  const Handle(Geom_Curve) curve = PeriodicIfClosed(spline.BSplineCurve());
  SetGeometry(edge, curve, curve->FirstParameter(), curve->LastParameter());
  return true;
}
