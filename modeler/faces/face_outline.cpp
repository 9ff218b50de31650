#include "modeler/boundary/coedge_samples.h"
#include "modeler/boundary/face_region.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Questions about the outline of a face as a whole.

/// A pointed cone has a rim, but neither loop nor vertex at its apex; a piece of one may
/// have its corner there.
int MOD_FACE::IsConeAtApex(FRPosition& apex, MOD_LOOP& loop1, MOD_LOOP& loop2) const {
  const MDLFace* face = Live(*this);
  if (!face || !face->surface) return 0;
  const FaceForm& cone = FormOf(face);
  if (cone.kind != MILSurfaceType::cone || cone.b == 0) return 0;
  const FRPosition tip = cone.point - cone.dir * (cone.a / std::tan(cone.b));
  const bool reached = Guarded([&] {
    const FRInterval& reach = RegionOf(face).Extent(1);
    const auto isTip = [&](double v) { return FromOcct(face->surface->geom->Value(0, v)) == tip; };
    return isTip(reach.low()) || isTip(reach.high());
  });
  if (!reached) return 0;
  apex = tip;
  loop1 = MOD_LOOP();
  loop2 = loop();
  return 1;
}

namespace {

/// Tangents in the coedge's direction that turn little from one to the next.
std::vector<FRUnitVector> TangentsAlong(const MDLCoEdge* coedge) {
  const double start = StartParameter(coedge), end = EndParameter(coedge);
  std::vector<double> stops{start};
  const Ref<MDLCurve>& curve = coedge->edge->curve;
  if (curve && curve->type != mil_curve_type::line) {
    SamplesOf(*curve).Between(std::min(start, end), std::max(start, end),
                              [&](double t, const CurveSamples::Sample&) { stops.push_back(t); });
    if (start > end) std::reverse(stops.begin() + 1, stops.end());
  }
  stops.push_back(end);
  std::vector<FRUnitVector> tangents;
  for (double t : stops) tangents.push_back(TangentAt(coedge, t));
  return tangents;
}

/// Whether a loop turns left all the way, and once round, seen with `up` towards the viewer.
bool IsConvexLoop(const MDLLoop* loop, const FRUnitVector& up) {
  FRUnitVector before = TangentsAlong(loop->start->previous).back();
  double turned = 0;
  for (const MDLCoEdge* coedge : Ring(loop->start))
    for (const FRUnitVector& tangent : TangentsAlong(coedge)) {
      const double angle = std::atan2((before * tangent) % up, before % tangent);
      if (angle < -FR_RESANG) return false;
      turned += angle;
      before = tangent;
    }
  return turned < 3 * FR_PI;
}

}  // namespace

int MOD_FACE::IsConvex() const {
  const MDLFace* face = Live(*this);
  if (!face || !face->surface || FormOf(face).kind != MILSurfaceType::plane) return 0;
  const MDLLoop* outline = face->loops;
  return face->loopCount == 1 && outline->start && Guarded([&] { return IsConvexLoop(outline, FormOf(face).dir); });
}
