#include "modeler/walk.h"

// What bounds a face, in the order of the walk along its loops.

namespace {

enum class Group { all, external, inner };

/// A face's loops, or those of one group, external ones first.
struct LoopRange {
  LoopRange(const MDLFace* face, Group group) {
    if (!face) return;
    const FaceFacts& facts = OrderedLoops(face);
    MDLLoop* const* loops = facts.loops.data();
    first = loops + (group == Group::inner ? facts.externalLoops : 0);
    last = loops + (group == Group::external ? facts.externalLoops : facts.loops.size());
  }
  MDLLoop* const* begin() const { return first; }
  MDLLoop* const* end() const { return last; }
  int Count() const { return static_cast<int>(last - first); }

  MDLLoop* const* first = nullptr;
  MDLLoop* const* last = nullptr;
};

template <class Met>
int GatherAlong(const LoopRange& loops, MODENT_LIST& out, const Met& met) {
  Gather gather(out);
  for (const MDLLoop* loop : loops)
    for (MDLCoEdge* coedge : Around(loop)) met(coedge, gather);
  return gather.Count();
}

int GatherLoops(const LoopRange& loops, MODENT_LIST& out) {
  Gather gather(out);
  for (MDLLoop* loop : loops) gather(loop);
  return gather.Count();
}

int GatherCoedges(const LoopRange& loops, MODENT_LIST& out) {
  return GatherAlong(loops, out, [](MDLCoEdge* coedge, Gather& gather) { gather(coedge); });
}

int GatherEdges(const LoopRange& loops, MODENT_LIST& out) {
  return GatherAlong(loops, out, [](MDLCoEdge* coedge, Gather& gather) { gather(coedge->edge); });
}

}  // namespace

MOD_BODY MOD_FACE::body() const {
  const MDLFace* face = Live(*this);
  return MOD_BODY(face ? face->body : nullptr);
}

MOD_LOOP MOD_FACE::loop() const {
  const LoopRange loops(Live(*this), Group::all);
  return MOD_LOOP(loops.Count() ? *loops.first : nullptr);
}

MOD_LOOP MOD_FACE::external_loop() const {
  const LoopRange loops(Live(*this), Group::external);
  return MOD_LOOP(loops.Count() ? *loops.first : nullptr);
}

int MOD_FACE::all_loops(MODENT_LIST& all) const {
  return GatherLoops({Live(*this), Group::all}, all);
}

int MOD_FACE::all_loops(MODENT_LIST& external, MODENT_LIST& inner) const {
  return GatherLoops({Live(*this), Group::external}, external) + GatherLoops({Live(*this), Group::inner}, inner);
}

int MOD_FACE::num_loops() const {
  return LoopRange(Live(*this), Group::all).Count();
}

int MOD_FACE::num_external_loops() const {
  return LoopRange(Live(*this), Group::external).Count();
}

int MOD_FACE::num_internal_loops() const {
  return LoopRange(Live(*this), Group::inner).Count();
}

int MOD_FACE::all_coedges(MODENT_LIST* external, MODENT_LIST* inner) const {
  int count = 0;
  if (external) count += GatherCoedges({Live(*this), Group::external}, *external);
  if (inner) count += GatherCoedges({Live(*this), Group::inner}, *inner);
  return count;
}

int MOD_FACE::GetAllCoedges(MODENT_LIST& all) const {
  return GatherCoedges({Live(*this), Group::all}, all);
}

int MOD_FACE::all_edges(MODENT_LIST& edges) const {
  return GatherEdges({Live(*this), Group::all}, edges);
}

int MOD_FACE::GetAllExternalEdges(MODENT_LIST& edges) const {
  return GatherEdges({Live(*this), Group::external}, edges);
}

int MOD_FACE::num_edges() const {
  FirstMeeting isFirst;
  for (const MDLLoop* loop : LoopRange(Live(*this), Group::all))
    for (const MDLCoEdge* coedge : Around(loop)) isFirst(coedge->edge);
  return isFirst.Count();
}

int MOD_FACE::all_vertices(MODENT_LIST& vertices) const {
  const bool shown = controls.bodySense;
  return GatherAlong({Live(*this), Group::all}, vertices, [&](MDLCoEdge* coedge, Gather& gather) {
    const MDLEdge* edge = coedge->edge;
    const bool fromStart = coedge->along == shown;
    gather(fromStart ? edge->start : edge->end);
    gather(fromStart ? edge->end : edge->start);
  });
}
