#include "modeler/faces/near_torus.h"

#include <Geom_ToroidalSurface.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/surface_evaluation.h"
#include "modeler/geometry/surface_fit.h"
#include "modeler/records/occt_values.h"

// Kernels write the blend between a bore and its countersink as a spline, which they fit to the torus that it
// is. It is too far off to take the torus's place in the model, but near enough to say what the face means.

namespace {

constexpr double kFitOfBlends = 1e-4;
constexpr int kParts = 5;

TorusNearFace FitTorus(const MDLFace* face) {
  double bounds[4] = {};
  if (!MOD_FACE(const_cast<MDLFace*>(face)).GetUVBounds(bounds)) return {};
  std::vector<SurfaceSample> samples;
  for (int i = 0; i <= kParts; ++i)
    for (int j = 0; j <= kParts; ++j) {
      const SurfaceJet jet = FirstOrder(*face->surface, bounds[0] + (bounds[1] - bounds[0]) * i / kParts,
                                        bounds[2] + (bounds[3] - bounds[2]) * j / kParts);
      samples.push_back({jet.point, jet.normal});
    }
  const auto torus = Handle(Geom_ToroidalSurface)::DownCast(FitElementarySurface(samples, kFitOfBlends));
  if (torus.IsNull()) return {};
  TorusNearFace found;
  found.surface = FreeSurface(NaturalSurface(torus));
  found.form.kind = MILSurfaceType::torus;
  found.surface.get_torus_params(found.form.point, found.form.a, found.form.b, found.form.dir);
  return found;
}

}  // namespace

const TorusNearFace* NearTorusOf(const MDLFace* face) {
  if (FormOf(face).kind != MILSurfaceType::general) return nullptr;
  std::optional<TorusNearFace>& known = OutlineOf(face).nearTorus;
  if (!known) known = FitTorus(face);
  return known->surface.isNULL() ? nullptr : &*known;
}
