#include "modeler/edits/edit.h"

#include <algorithm>

#include "modeler/edits/drop_facts.h"
#include "modeler/edits/journal.h"
#include "modeler/faces/box_finder.h"
#include "modeler/records/facts.h"

namespace {

template <class Record>
void Save(Record* record) {
  if (record->body) record->body->Change();
  if (record->body && record->body->journal->IsRecording()) record->body->journal->Save(record);
}

template <class Record>
void Append(Order<Record>& order, Record* record) {
  record->order = {order.last, nullptr};
  (order.last ? order.last->order.after : order.first) = record;
  order.last = record;
  ++order.count;
}

template <class Record>
void AppendToBody(Order<Record>& order, Record* record) {
  Save(record->body);
  if (order.last) Save(order.last);
  Append(order, record);
}

template <class Record>
void TakeOut(Order<Record>& order, Record* record) {
  Save(record->body);
  const auto [before, after] = record->order;
  if (before) Save(before);
  if (after) Save(after);
  (before ? before->order.after : order.first) = after;
  (after ? after->order.before : order.last) = before;
  record->order = {};
  --order.count;
}

template <class Record>
Record* Born(Record* record) {
  Save(record);  // as dead, which is what an undo returns it to
  SetLive(record, true);
  return record;
}

template <class Geometry>
void KillGeometry(const Ref<Geometry>& geometry) {
  if (!geometry || !geometry->live) return;
  Save(geometry.get());
  SetLive(geometry.get(), false);
}

template <class T>
void Erase(std::vector<T*>& list, const T* item) {
  list.erase(std::remove(list.begin(), list.end(), item), list.end());
}

}  // namespace

void SetLive(MDLEntity* record, bool live) {
  if (record->live == live) return;
  record->live = live;
  const bool departed = !live && record->kind != Kind::body && !record->attributes.empty();
  if (departed) record->body->departed.insert(record);
  if (record->departed && live) record->body->departed.erase(record);
  record->departed = departed;
  if (record->kind == Kind::face && record->body->finder) {
    MDLFace* const face = static_cast<MDLFace*>(record);
    live ? record->body->finder->Add(face) : record->body->finder->Remove(face);
  }
  if (live)
    ++record->holds;
  else if (--record->holds == 0)
    delete record;
}

void Touch(MDLBody* body) {
  Save(body);
}
void Touch(MDLFace* face) {
  Save(face);
  DropOwnFacts(face);
}
void Touch(MDLLoop* loop) {
  Save(loop);
  DropFacts(loop);
}
void Touch(MDLCoEdge* coedge) {
  Save(coedge);
  DropFacts(coedge);
}
void Touch(MDLEdge* edge) {
  Save(edge);
  DropFacts(edge);
}
void Touch(MDLVertex* vertex) {
  Save(vertex);
  DropFacts(vertex);
}
void Touch(MDLSurface* surface) {
  if (!surface->live) return;
  Save(surface);
  DropFacts(surface->face);
}
void Touch(MDLCurve* curve) {
  if (!curve->live) return;
  Save(curve);
  DropFacts(curve->edge);
}

MDLBody::MDLBody() : MDLEntity(Kind::body, this), journal(std::make_unique<Journal>()) {}
MDLBody::~MDLBody() = default;

MDLBody* NewBody() {
  auto* body = new MDLBody;
  body->live = true;
  ++body->holds;
  return body;
}

MDLFace* NewFace(MDLBody* body) {
  MDLFace* face = Born(new MDLFace(body));
  AppendToBody(body->faces, face);
  return face;
}

MDLEdge* NewEdge(MDLBody* body) {
  MDLEdge* edge = Born(new MDLEdge(body));
  AppendToBody(body->edges, edge);
  return edge;
}

MDLVertex* NewVertex(MDLBody* body) {
  MDLVertex* vertex = Born(new MDLVertex(body));
  AppendToBody(body->vertices, vertex);
  return vertex;
}

MDLVertex* NewVertex(MDLBody* body, const FRPosition& point) {
  MDLVertex* vertex = NewVertex(body);
  vertex->point = point;
  vertex->placed = true;
  return vertex;
}

namespace {

void AppendLoop(MDLFace* face, MDLLoop* loop) {
  Save(face);
  if (face->lastLoop) Save(face->lastLoop);
  (face->lastLoop ? face->lastLoop->next : face->loops) = loop;
  loop->face = face;
  loop->previous = face->lastLoop;
  loop->next = nullptr;
  loop->place = face->lastLoop ? face->lastLoop->place + 1 : 0;
  face->lastLoop = loop;
  ++face->loopCount;
  DropFactsOfNew(loop);
}

void TakeOutLoop(MDLLoop* loop) {
  MDLFace* face = loop->face;
  Save(face);
  if (loop->previous) Save(loop->previous);
  if (loop->next) Save(loop->next);
  --face->loopCount;
  DropFactsOfGone(loop, face);
  (loop->previous ? loop->previous->next : face->loops) = loop->next;
  (loop->next ? loop->next->previous : face->lastLoop) = loop->previous;
  loop->next = loop->previous = nullptr;
}

/// Parameter curves hold on the surface that they were made for.
bool OnOneSurface(const MDLFace* a, const MDLFace* b) {
  return a->surface && b->surface && a->surface->geom == b->surface->geom;
}

}  // namespace

MDLLoop* NewLoop(MDLFace* face) {
  MDLLoop* loop = Born(new MDLLoop(face->body));
  AppendLoop(face, loop);
  return loop;
}

void MoveLoop(MDLLoop* loop, MDLFace* face) {
  const bool keepParameters = OnOneSurface(loop->face, face);
  Touch(loop);
  TakeOutLoop(loop);
  AppendLoop(face, loop);
  for (MDLCoEdge* coedge : Ring(loop->start)) {
    Touch(coedge);
    if (!keepParameters) coedge->pcurve.Nullify();
  }
}

void MoveCoEdge(MDLCoEdge* coedge, MDLLoop* loop) {
  Touch(coedge);
  Touch(loop);
  if (!OnOneSurface(coedge->loop->face, loop->face)) coedge->pcurve.Nullify();
  coedge->loop = loop;
}

namespace {

/// Adds or takes off coedges of an edge.
template <class Change>
void ChangeSides(MDLEdge* edge, const Change& change) {
  Touch(edge);
  const bool wasOpen = IsOpen(edge);
  change(edge->coedges);
  if (IsOpen(edge) == wasOpen) return;
  Save(edge->body);
  edge->body->openEdges += wasOpen ? -1 : 1;
}

}  // namespace

void AttachCoEdge(MDLCoEdge* coedge, MDLEdge* edge, MDLLoop* loop, bool along) {
  ChangeSides(edge, [&](auto& sides) { sides.push_back(coedge); });
  coedge->edge = edge;
  coedge->loop = loop;
  coedge->along = along;
  Touch(loop);
  if (!loop->start) loop->start = coedge;
}

MDLCoEdge* NewCoEdge(MDLEdge* edge, MDLLoop* loop, bool along) {
  MDLCoEdge* coedge = Born(new MDLCoEdge(edge->body));
  AttachCoEdge(coedge, edge, loop, along);
  return coedge;
}

void AttachSurface(MDLFace* face, SurfaceState surface, bool along) {
  Touch(face);
  const bool sameGeometry = face->surface && face->surface->geom == surface.geom;
  KillGeometry(face->surface);
  face->surface = {};
  face->along = along;
  if (!surface.geom.IsNull()) {
    face->surface = Born(new MDLSurface(face));
    static_cast<SurfaceState&>(*face->surface) = std::move(surface);
  }
  DropFacts(face);
  if (sameGeometry) return;
  for (MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (MDLCoEdge* coedge : Ring(loop->start)) {
      if (coedge->pcurve.IsNull()) continue;
      Touch(coedge);
      coedge->pcurve.Nullify();
    }
}

void DropParameterCurves(MDLEdge* edge) {
  for (MDLCoEdge* coedge : edge->coedges) {
    if (coedge->pcurve.IsNull()) continue;
    Touch(coedge);
    coedge->pcurve.Nullify();
  }
}

void AttachCurve(MDLEdge* edge, CurveState curve, bool along) {
  Touch(edge);
  KillGeometry(edge->curve);
  edge->curve = {};
  edge->joined.clear();
  edge->along = along;
  if (!curve.geom.IsNull()) {
    edge->curve = Born(new MDLCurve(edge));
    static_cast<CurveState&>(*edge->curve) = std::move(curve);
  }
  DropParameterCurves(edge);
}

void SetEnds(MDLEdge* edge, MDLVertex* start, MDLVertex* end) {
  Touch(edge);
  for (MDLVertex* vertex : {edge->start, edge->end})
    if (vertex && vertex->live) {
      Touch(vertex);
      Erase(vertex->edges, edge);
    }
  edge->start = start;
  edge->end = end;
  for (MDLVertex* vertex : {start, end}) {
    if (!vertex || (vertex == start && vertex == end && !vertex->edges.empty() && vertex->edges.back() == edge))
      continue;
    Touch(vertex);
    vertex->edges.push_back(edge);
  }
}

void GiveVertex(MDLEdge* edge) {
  FRPosition point;
  const bool placed = edge->curve && MOD_CURVE(edge->curve.get()).eval_position(edge->t0, point);
  MDLVertex* vertex = placed ? NewVertex(edge->body, point) : NewVertex(edge->body);
  SetEnds(edge, vertex, vertex);
}

void MoveEdges(const MDLVertex* from, MDLVertex* to) {
  const std::vector<MDLEdge*> edges = from->edges;
  for (MDLEdge* edge : edges) SetEnds(edge, edge->start == from ? to : edge->start, edge->end == from ? to : edge->end);
}

void LinkNext(MDLCoEdge* coedge, MDLCoEdge* next) {
  Touch(coedge);
  Touch(next);
  coedge->next = next;
  next->previous = coedge;
}

void TakeOutOfRing(MDLCoEdge* coedge) {
  MDLLoop* loop = coedge->loop;
  MDLCoEdge* next = coedge->next == coedge ? nullptr : coedge->next;
  if (loop->start == coedge) {
    Touch(loop);
    loop->start = next;
  }
  if (next) LinkNext(coedge->previous, next);
}

void MoveCoEdge(MDLCoEdge* coedge, MDLEdge* edge, bool along) {
  Touch(coedge);
  ChangeSides(coedge->edge, [&](auto& sides) { Erase(sides, coedge); });
  ChangeSides(edge, [&](auto& sides) { sides.push_back(coedge); });
  coedge->edge = edge;
  coedge->along = along;
  coedge->pcurve.Nullify();
}

void Kill(MDLCoEdge* coedge) {
  if (!coedge->live) return;
  Touch(coedge);
  for (MDLCoEdge* partner : coedge->partner)
    if (partner && partner->live) {
      Touch(partner);
      for (MDLCoEdge*& back : partner->partner)
        if (back == coedge) back = nullptr;
    }
  if (coedge->edge->live) ChangeSides(coedge->edge, [&](auto& sides) { Erase(sides, coedge); });
  SetLive(coedge, false);
}

void Kill(MDLLoop* loop) {
  if (!loop->live) return;
  Touch(loop);
  std::vector<MDLCoEdge*> ring;
  for (MDLCoEdge* coedge : Ring(loop->start)) ring.push_back(coedge);
  TakeOutLoop(loop);
  for (MDLCoEdge* coedge : ring) Kill(coedge);
  SetLive(loop, false);
}

void Kill(MDLFace* face) {
  if (!face->live) return;
  while (face->loops) Kill(face->loops);
  Touch(face);
  KillGeometry(face->surface);
  TakeOut(face->body->faces, face);
  SetLive(face, false);
}

void Kill(MDLEdge* edge) {
  if (!edge->live) return;
  SetEnds(edge, nullptr, nullptr);
  KillGeometry(edge->curve);
  TakeOut(edge->body->edges, edge);
  if (IsOpen(edge)) --edge->body->openEdges;
  SetLive(edge, false);
}

void Kill(MDLVertex* vertex) {
  if (!vertex->live) return;
  Touch(vertex);
  TakeOut(vertex->body->vertices, vertex);
  SetLive(vertex, false);
}

// Nothing of a deleted body comes back, so its marks go first and the links between its
// records stay as they are: no query follows them from a dead record.
void KillBody(MDLBody* body) {
  if (!body->live) return;
  const Ref<MDLBody> keep(body);
  body->journal = std::make_unique<Journal>();
  body->finder.reset();
  std::vector<Ref<MDLEntity>> all(body->departed.begin(), body->departed.end());
  for (MDLEntity* record : std::exchange(body->departed, {})) record->departed = false;
  for (MDLFace* face : InOrder(body->faces)) {
    all.emplace_back(face);
    if (face->surface) all.emplace_back(face->surface.get());
    for (MDLLoop* loop = face->loops; loop; loop = loop->next) {
      all.emplace_back(loop);
      loop->facts.share.reset();  // and its sum may hold other loops
      for (MDLCoEdge* coedge : Ring(loop->start)) all.emplace_back(coedge);
    }
  }
  for (MDLEdge* edge : InOrder(body->edges)) {
    all.emplace_back(edge);
    if (edge->curve) all.emplace_back(edge->curve.get());
  }
  for (MDLVertex* vertex : InOrder(body->vertices)) all.emplace_back(vertex);

  for (const auto& record : all) record->attributes.DeleteAll();
  body->attributes.DeleteAll();
  for (const auto& record : all) SetLive(record.get(), false);
  static_cast<BodyState&>(*body) = {};
  SetLive(body, false);
}

namespace {

template <class State, class Record>
void ReviveCleared(Record* record) {
  Save(record);
  static_cast<State&>(*record) = {};
  SetLive(record, true);
}

}  // namespace

void Revive(MDLEntity* record) {
  if (record->live) return;
  MDLBody* body = record->body;
  if (auto* face = record->kind == Kind::face ? static_cast<MDLFace*>(record) : nullptr) {
    ReviveCleared<FaceState>(face);
    DropOwnFacts(face);
    AppendToBody(body->faces, face);
  } else if (auto* edge = record->kind == Kind::edge ? static_cast<MDLEdge*>(record) : nullptr) {
    ReviveCleared<EdgeState>(edge);
    edge->facts.reset();
    AppendToBody(body->edges, edge);
  } else if (auto* vertex = record->kind == Kind::vertex ? static_cast<MDLVertex*>(record) : nullptr) {
    ReviveCleared<VertexState>(vertex);
    AppendToBody(body->vertices, vertex);
  } else if (auto* coedge = record->kind == Kind::coedge ? static_cast<MDLCoEdge*>(record) : nullptr) {
    ReviveCleared<CoEdgeState>(coedge);
    coedge->facts.reset();
  }
}

EditScope::EditScope(MDLBody* body) : m_body(body), m_mark(body->journal->SetMark()) {}

EditScope::~EditScope() {
  if (!m_kept) m_body->journal->Rollback(m_mark);
  m_body->journal->DeleteMark(m_mark);
}

void RemoveFaces(const std::vector<MDLFace*>& faces) {
  std::vector<Ref<MDLEdge>> edges;  // without an undo mark nothing else may hold them
  for (MDLFace* face : faces) {
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) edges.emplace_back(coedge->edge);
    Kill(face);
  }
  for (const Ref<MDLEdge>& edge : edges) {
    if (!edge->live || !edge->coedges.empty()) continue;
    const Ref<MDLVertex> ends[] = {Ref<MDLVertex>(edge->start), Ref<MDLVertex>(edge->end)};
    Kill(edge.get());
    for (const Ref<MDLVertex>& vertex : ends)
      if (vertex && vertex->live && vertex->edges.empty()) Kill(vertex.get());
  }
}
