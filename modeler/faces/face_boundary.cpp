#include "modeler/faces/external_loops.h"
#include "modeler/records/walk.h"

// What bounds a face, in the order of the walk along its loops.

namespace {

template <class Met>
int GatherAlong(const Loops& loops, MODENT_LIST& out, const Met& met) {
  Gather gather(out);
  for (const MDLLoop* loop : loops)
    for (MDLCoEdge* coedge : Around(loop)) met(coedge, gather);
  return gather.Count();
}

int GatherLoops(const Loops& loops, MODENT_LIST& out) {
  Gather gather(out);
  for (MDLLoop* loop : loops) gather(loop);
  return gather.Count();
}

int GatherCoedges(const Loops& loops, MODENT_LIST& out) {
  return GatherAlong(loops, out, [](MDLCoEdge* coedge, Gather& gather) { gather(coedge); });
}

int GatherEdges(const Loops& loops, MODENT_LIST& out) {
  return GatherAlong(loops, out, [](MDLCoEdge* coedge, Gather& gather) { gather(coedge->edge); });
}

}  // namespace

MOD_BODY MOD_FACE::body() const {
  const MDLFace* face = Live(*this);
  return MOD_BODY(face ? face->body : nullptr);
}

MOD_LOOP MOD_FACE::loop() const {
  return MOD_LOOP(*Loops(Live(*this)).begin());
}

MOD_LOOP MOD_FACE::external_loop() const {
  return MOD_LOOP(*Loops(Live(*this)).begin());
}

int MOD_FACE::all_loops(MODENT_LIST& all) const {
  return GatherLoops(Loops(Live(*this), Loops::all), all);
}

int MOD_FACE::all_loops(MODENT_LIST& external, MODENT_LIST& inner) const {
  return GatherLoops(Loops(Live(*this), Loops::external), external) +
         GatherLoops(Loops(Live(*this), Loops::inner), inner);
}

int MOD_FACE::num_loops() const {
  return Loops(Live(*this), Loops::all).Count();
}

int MOD_FACE::num_external_loops() const {
  return Loops(Live(*this), Loops::external).Count();
}

int MOD_FACE::num_internal_loops() const {
  return Loops(Live(*this), Loops::inner).Count();
}

int MOD_FACE::all_coedges(MODENT_LIST* external, MODENT_LIST* inner) const {
  int count = 0;
  if (external) count += GatherCoedges(Loops(Live(*this), Loops::external), *external);
  if (inner) count += GatherCoedges(Loops(Live(*this), Loops::inner), *inner);
  return count;
}

int MOD_FACE::GetAllCoedges(MODENT_LIST& all) const {
  return GatherCoedges(Loops(Live(*this), Loops::all), all);
}

int MOD_FACE::all_edges(MODENT_LIST& edges) const {
  return GatherEdges(Loops(Live(*this), Loops::all), edges);
}

int MOD_FACE::GetAllExternalEdges(MODENT_LIST& edges) const {
  return GatherEdges(Loops(Live(*this), Loops::external), edges);
}

int MOD_FACE::num_edges() const {
  FirstMeeting isFirst;
  for (const MDLLoop* loop : Loops(Live(*this), Loops::all))
    for (const MDLCoEdge* coedge : Around(loop)) isFirst(coedge->edge);
  return isFirst.Count();
}

int MOD_FACE::all_vertices(MODENT_LIST& vertices) const {
  const bool shown = controls.bodySense;
  return GatherAlong(Loops(Live(*this), Loops::all), vertices, [&](MDLCoEdge* coedge, Gather& gather) {
    const MDLEdge* edge = coedge->edge;
    const bool fromStart = coedge->along == shown;
    gather(fromStart ? edge->start : edge->end);
    gather(fromStart ? edge->end : edge->start);
  });
}
