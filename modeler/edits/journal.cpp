#include "modeler/edits/journal.h"

#include <algorithm>
#include <tuple>

#include "modeler/edits/drop_facts.h"
#include "modeler/edits/edit.h"
#include "modeler/records/facts.h"

namespace {

BodyState& StateOf(MDLBody* r) {
  return *r;
}
FaceState& StateOf(MDLFace* r) {
  return *r;
}
LoopState& StateOf(MDLLoop* r) {
  return *r;
}
CoEdgeState& StateOf(MDLCoEdge* r) {
  return *r;
}
EdgeState& StateOf(MDLEdge* r) {
  return *r;
}
VertexState& StateOf(MDLVertex* r) {
  return *r;
}
SurfaceState& StateOf(MDLSurface* r) {
  return *r;
}
CurveState& StateOf(MDLCurve* r) {
  return *r;
}

/// What an undo makes stale, once the links between the records are whole again.
template <class Record, class State>
void DropFactsAround(Record* record, const State&) {
  DropFacts(record);
}
void DropFactsAround(MDLBody*, const BodyState&) {}
void DropFactsAround(MDLLoop* loop, const LoopState& undone) {
  if (undone.face) DropFactsOfGone(loop, undone.face);
  if (loop->live) DropFactsOfNew(loop);
}
void DropFactsAround(MDLSurface* surface, const SurfaceState&) {
  DropFacts(surface->face);
}
void DropFactsAround(MDLCurve* curve, const CurveState&) {
  DropFacts(curve->edge);
}

/// Whether a record only got other neighbours in its body's order, or in its face's chain: what it was known for holds.
template <class Record, class State>
bool IsOnlyRelinked(const Record*, const State&) {
  return false;
}
bool IsOnlyRelinked(const MDLFace* face, const FaceState& undone) {
  const auto outline = [](const FaceState& f) { return std::tie(f.loops, f.lastLoop, f.loopCount, f.along); };
  return face->surface.get() == undone.surface.get() && outline(*face) == outline(undone);
}
bool IsOnlyRelinked(const MDLLoop* loop, const LoopState& undone) {
  return loop->face == undone.face && loop->start == undone.start;
}
bool IsOnlyRelinked(const MDLEdge* edge, const EdgeState& undone) {
  const auto shape = [](const EdgeState& e) { return std::tie(e.along, e.start, e.end, e.t0, e.t1, e.tolerance); };
  return edge->curve.get() == undone.curve.get() && shape(*edge) == shape(undone) && edge->coedges == undone.coedges &&
         edge->joined.empty() && undone.joined.empty();
}
bool IsOnlyRelinked(const MDLVertex* vertex, const VertexState& undone) {
  return vertex->point.distance(undone.point) == 0 && vertex->placed == undone.placed &&
         vertex->tolerance == undone.tolerance && vertex->edges == undone.edges;
}

/// Loops that come or go speak for themselves: a face may have thousands.
void DropFactsAround(MDLFace* face, const FaceState& undone) {
  if (face->surface.get() != undone.surface.get() || face->along != undone.along) DropFacts(face);
}

}  // namespace

template <class Record, class State>
struct Journal::SavedState : Saved {
  explicit SavedState(Record* r) : Saved(r), target(r), state(StateOf(r)) {}
  void WriteBack() override { std::swap(StateOf(target), state); }
  bool IsOnlyRelinked() const override { return live == target->live && ::IsOnlyRelinked(target, state); }
  void DropFacts() override {
    if (IsOnlyRelinked()) return;
    if (target->live || target->kind == Kind::loop) DropFactsAround(target, state);
  }
  Record* target;
  State state;
};

template <class Record>
void Journal::Save(Record* record) {
  if (m_marks.empty() || record->savedAt >= m_marks.back().serial) return;
  using State = std::decay_t<decltype(StateOf(record))>;
  m_marks.back().saved.push_back(std::make_unique<SavedState<Record, State>>(record));
  record->savedAt = m_marks.back().serial;
}
template void Journal::Save(MDLBody*);
template void Journal::Save(MDLFace*);
template void Journal::Save(MDLLoop*);
template void Journal::Save(MDLCoEdge*);
template void Journal::Save(MDLEdge*);
template void Journal::Save(MDLVertex*);
template void Journal::Save(MDLSurface*);
template void Journal::Save(MDLCurve*);

int Journal::SetMark() {
  m_marks.push_back({++m_lastSerial, {}, {}});
  return m_lastSerial;
}

bool Journal::Has(int serial) const {
  return std::any_of(m_marks.begin(), m_marks.end(), [&](const Mark& mark) { return mark.serial == serial; });
}

bool Journal::Rollback(int serial) {
  if (!Has(serial)) return false;
  while (m_marks.back().serial != serial) {
    TakeBack(m_marks.back().serial);
    m_marks.pop_back();
  }
  TakeBack(serial);
  return true;
}

// Newest first, so that a record ends with its oldest state.
Journal::Changes Journal::TakeBack(int serial) {
  if (m_marks.empty() || m_marks.back().serial != serial) return {};
  Changes undone = std::move(m_marks.back().saved);
  m_marks.back().saved.clear();
  FactsBefore facts = std::move(m_marks.back().facts);
  for (auto it = undone.rbegin(); it != undone.rend(); ++it) (*it)->Exchange();
  for (const auto& entry : undone) entry->DropFacts();
  m_marks.back().facts.clear();
  GiveBack(std::move(facts));
  return undone;
}

void Journal::SetFactsAside(MDLFace* face) {
  if (m_marks.empty()) return;
  const auto [aside, isFirst] = m_marks.back().facts.try_emplace(face);
  if (!isFirst) return;
  aside->second = {Ref<MDLFace>(face), std::move(face->facts)};
  if (!aside->second.facts) return;
  for (std::optional<bool>& known : aside->second.facts->concaveEdge) known.reset();  // the faces across count as well
}

void Journal::GiveBack(FactsBefore facts) {
  for (auto& [face, aside] : facts)
    if (face->live && aside.facts) face->facts = std::move(aside.facts);
}

bool Journal::Redo(int serial, Changes& undone) {
  if (m_marks.empty() || m_marks.back().serial != serial || !m_marks.back().saved.empty()) return false;
  for (const auto& entry : undone) entry->Exchange();
  for (const auto& entry : undone) entry->DropFacts();
  m_marks.back().saved = std::move(undone);
  undone.clear();
  return true;
}

ChangedFaces Journal::FacesChangedSinceMark() const {
  ChangedFaces faces;
  std::unordered_set<const MDLFace*> seen;
  const auto add = [&](MDLFace* face, std::vector<MDLFace*>& list) {
    if (face->live && seen.insert(face).second) list.push_back(face);
  };
  std::vector<MDLFace*> others;
  for (const auto& saved : m_marks.back().saved) {
    MDLEntity* const record = saved->record.get();
    if (!record->live || saved->IsOnlyRelinked()) continue;
    if (record->kind == Kind::face) others.push_back(static_cast<MDLFace*>(record));
    if (record->kind == Kind::surface) add(static_cast<MDLSurface*>(record)->face, faces.reshaped);
    if (record->kind == Kind::loop) add(static_cast<MDLLoop*>(record)->face, faces.reshaped);
    if (record->kind == Kind::coedge) add(static_cast<MDLCoEdge*>(record)->loop->face, faces.reshaped);
    if (record->kind == Kind::edge)
      for (const MDLCoEdge* side : static_cast<MDLEdge*>(record)->coedges) add(side->loop->face, faces.reshaped);
  }
  for (MDLFace* face : others) add(face, faces.cleared);
  return faces;
}

bool Journal::DeleteMark(int serial) {
  if (!Has(serial)) return false;
  while (true) {
    Mark ended = std::move(m_marks.back());
    m_marks.pop_back();
    if (!m_marks.empty()) {
      Mark& outer = m_marks.back();
      for (auto& saved : ended.saved)
        if (saved->savedAt < outer.serial) outer.saved.push_back(std::move(saved));
      outer.facts.merge(ended.facts);  // those that it has are older
    }
    if (ended.serial == serial) return true;
  }
}

void Journal::Saved::Exchange() {
  WriteBack();
  if (record->body) record->body->Change();
  const bool wasLive = record->live;
  SetLive(record.get(), live);
  live = wasLive;
  std::swap(record->savedAt, savedAt);
}
