#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/controls.h"
#include "modeler/records/guarded.h"

// Geometry that callers put on faces, edges and vertices. Each gets a record of its own
// around the shared object, so whatever becomes of the caller's handle does no harm.

namespace {

/// Callers pass on what `sense()` showed them, which is the opposite while bodies are shown
/// reversed.
bool StoredSense(int sense) {
  return (sense != 0) == (controls.bodySense != 0);
}

int SetSurface(MDLFace* face, const SurfaceState& surface, int sense) {
  return Guarded([&] {
    EditScope edit(face->body);
    AttachSurface(face, surface, StoredSense(sense));
    ChooseWindow(face);
    return edit.Keep();
  });
}

}  // namespace

int MilSetGeometry::SetFaceGeometry(const MOD_FACE& f, const MOD_SURFACE& s, int sense) {
  MDLFace* face = Live(f);
  return face ? SetSurface(face, s.data() ? *s.data() : SurfaceState(), sense) : 0;
}

int MilSetGeometry::SetFaceGeometry(const MOD_FACE& f, const MOD_FACE& source, int sense) {
  MDLFace* face = Live(f);
  const MDLFace* from = Live(source);
  return face && from && from->surface ? SetSurface(face, *from->surface, sense) : 0;
}

int MilSetGeometry::SetEdgeGeometry(const MOD_EDGE& e, const MOD_CURVE& c, int sense) {
  MDLEdge* edge = Live(e);
  const MDLCurve* curve = c.data();
  if (!edge || !curve || curve->geom.IsNull()) return 0;
  return Guarded([&] {
    const auto range = RangeOn(*curve, sense, edge, IsPoint(edge));
    if (!range || !range->fits) return 0;
    EditScope edit(edge->body);
    AttachCurve(edge, *curve, sense);
    SetRange(edge, *range);
    edge->tolerance = 0;
    return edit.Keep();
  });
}

int MilSetGeometry::SetVertexGeometry(const MOD_VERTEX& v, const FRPosition& p) {
  MDLVertex* vertex = Live(v);
  if (!vertex) return 0;
  return Guarded([&] {
    EditScope edit(vertex->body);
    Touch(vertex);
    vertex->point = p;
    vertex->placed = true;
    for (MDLEdge* edge : vertex->edges) {
      if (!edge->curve) continue;
      if (const auto range = RangeOn(*edge->curve, edge->along, edge, IsPoint(edge))) SetRange(edge, *range);
    }
    return edit.Keep();
  });
}
