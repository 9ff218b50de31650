#include "modeler/faces/external_loops.h"
#include "modeler/records/walk.h"

MOD_FACE MOD_LOOP::face() const {
  const MDLLoop* loop = Live(*this);
  return MOD_FACE(loop ? loop->face : nullptr);
}

MOD_LOOP MOD_LOOP::next() const {
  const MDLLoop* loop = Live(*this);
  return MOD_LOOP(loop ? After(loop) : nullptr);
}

MOD_COEDGE MOD_LOOP::start() const {
  const MDLLoop* loop = Live(*this);
  return MOD_COEDGE(loop ? loop->start : nullptr);
}

int MOD_LOOP::external() const {
  const MDLLoop* loop = Live(*this);
  if (!loop) return 0;
  ExternalLoops(loop->face);
  return loop->side == MDLLoop::Side::external;
}

int MOD_LOOP::at_apex() const {
  return 0;
}

int MOD_LOOP::GetConeApexPos(FRPosition& apex) const {
  MOD_LOOP none, rim;
  return face().IsConeAtApex(apex, none, rim);
}

int MOD_LOOP::num_coedges() const {
  const MDLLoop* loop = Live(*this);
  int count = 0;
  if (loop)
    for (const MDLCoEdge* coedge : Ring(loop->start)) count += coedge != nullptr;
  return count;
}

int MOD_LOOP::num_edges() const {
  const MDLLoop* loop = Live(*this);
  if (!loop) return 0;
  FirstMeeting isFirst;
  for (const MDLCoEdge* coedge : Ring(loop->start)) isFirst(coedge->edge);
  return isFirst.Count();
}

int MOD_LOOP::all_coedges(MODENT_LIST& out) const {
  const MDLLoop* loop = Live(*this);
  if (!loop) return 0;
  Gather gather(out);
  for (MDLCoEdge* coedge : Around(loop)) gather(coedge);
  return gather.Count();
}

int MOD_LOOP::all_adjacent_faces(MODENT_LIST& out) const {
  const MDLLoop* loop = Live(*this);
  if (!loop) return 0;
  Gather gather(out);
  for (const MDLCoEdge* coedge : Around(loop))
    if (const MDLCoEdge* partner = Across(coedge)) gather(partner->loop->face);
  return gather.Count();
}
