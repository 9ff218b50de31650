#include <algorithm>

#include "modeler/edit.h"
#include "modeler/geometry.h"
#include "modeler/guarded.h"
#include "modeler/loop_trace.h"

namespace {

/// Where the window starts in a closed direction: half a period before the middle of the
/// face. A face that goes all the way round keeps the natural start.
double WindowStart(const std::vector<LoopTrace>& loops, bool along, int direction, double natural, double period) {
  const LoopTrace* outer = nullptr;
  for (const LoopTrace& loop : loops) {
    if (loop.turns[direction] != 0) return natural;
    if (!outer || loop.range[direction].length() > outer->range[direction].length()) outer = &loop;
  }
  const bool isHole = outer && (outer->area > 0) != along;  // in a sphere or torus without outline
  if (!outer || isHole || outer->range[direction].length() >= period) return natural;
  return IntoPeriod(outer->range[direction].mid_pt(), natural, period) - period / 2;
}

}  // namespace

void ChooseWindow(MDLFace* face) {
  if (!face->surface) return;
  MDLSurface* surface = face->surface.get();
  const double periods[] = {PeriodU(surface->geom), PeriodV(surface->geom)};
  if (!periods[0] && !periods[1]) return;
  std::vector<LoopTrace> loops;
  const bool traced = Guarded([&] {
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next) {
      if (loop->start) loops.push_back(Trace(loop));
    }
    return true;
  });
  if (!traced) return;

  const FRParBox whole = NaturalSurface(surface->geom).window;
  const FRInterval natural[] = {whole.u_range(), whole.v_range()};
  FRInterval window[] = {surface->window.u_range(), surface->window.v_range()};
  for (int d : {0, 1}) {
    if (!periods[d]) continue;
    const double start = WindowStart(loops, face->along, d, natural[d].low(), periods[d]);
    window[d] = {start, start + periods[d]};
  }
  if (window[0].low() == surface->window.u_range().low() && window[1].low() == surface->window.v_range().low()) return;
  Touch(surface);
  surface->window = {window[0], window[1]};
  DropFacts(face);
}
