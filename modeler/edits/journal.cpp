#include "modeler/edits/journal.h"

#include <algorithm>
#include <tuple>

#include "modeler/edits/drop_facts.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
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
/// Its edges speak for themselves.
bool IsOnlyRelinked(const MDLVertex* vertex, const VertexState& undone) {
  return vertex->point.distance(undone.point) == 0 && vertex->placed == undone.placed &&
         vertex->tolerance == undone.tolerance;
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

namespace {

/// Calls `visit(loop)` for those that the record belongs to or runs along. A coedge that has gone may be missing in its
/// loop.
template <class Visit>
void ForEachLoopAt(MDLEntity* record, const Visit& visit) {
  const auto visitSides = [&](const MDLEdge* edge) {
    for (const MDLCoEdge* side : edge->coedges) visit(side->loop);
  };
  if (record->kind == Kind::coedge) visit(static_cast<MDLCoEdge*>(record)->loop);
  if (!record->live) return;
  if (record->kind == Kind::loop) visit(static_cast<MDLLoop*>(record));
  if (record->kind == Kind::edge) visitSides(static_cast<MDLEdge*>(record));
  if (record->kind == Kind::curve) visitSides(static_cast<MDLCurve*>(record)->edge);
  if (record->kind == Kind::vertex)
    for (const MDLEdge* edge : static_cast<MDLVertex*>(record)->edges) visitSides(edge);
}

std::vector<MDLLoop*> AllLoops(const MDLFace* face) {
  std::vector<MDLLoop*> loops;
  for (MDLLoop* loop = face->loops; loop; loop = loop->next) loops.push_back(loop);
  return loops;
}

}  // namespace

const Journal::Changed& Journal::ChangedSinceMark(const MDLBody* body) {
  const Mark& mark = m_marks.back();
  if (m_changed.serial == mark.serial && m_changed.version == body->version) return m_changed;
  m_changed = {mark.serial, body->version, {}, {}};
  std::unordered_set<const MDLLoop*> seen;
  const auto add = [&](MDLLoop* loop) {
    if (loop && loop->live && seen.insert(loop).second) m_changed.loops[loop->face].push_back(loop);
  };
  for (const auto& saved : mark.saved) {
    if (saved->IsOnlyRelinked()) continue;
    m_changed.records.insert(saved->record.get());
    ForEachLoopAt(saved->record.get(), add);
  }
  return m_changed;
}

bool Journal::HasChanged(const MDLEntity* record) {
  return IsRecording() && ChangedSinceMark(record->body).records.count(record) > 0;
}

std::vector<MDLLoop*> Journal::LoopsChangedSinceMark(const MDLFace* face) {
  if (!IsRecording() || m_marks.back().saved.empty()) return AllLoops(face);
  const auto& changed = ChangedSinceMark(face->body).loops;
  const auto own = changed.find(face);
  return own == changed.end() ? std::vector<MDLLoop*>() : own->second;
}

// Mostly they were measured before. Else the change is taken back for a moment.
std::vector<FaceBefore> Journal::FacesBeforeMark() {
  if (!IsRecording()) return {};
  std::unordered_set<const MDLEntity*> added;
  for (const auto& saved : m_marks.back().saved)
    if (!saved->live) added.insert(saved->record.get());
  std::vector<FaceBefore> faces;
  bool areKnown = true;
  for (const auto& [face, aside] : m_marks.back().facts) {
    const bool isNew = added.count(face) > 0;
    faces.push_back({aside.face, !isNew && aside.facts ? aside.facts->moments : nullptr});
    areKnown = areKnown && (isNew || faces.back().moments);
  }
  if (areKnown) return faces;
  const int serial = m_marks.back().serial;
  Changes undone = TakeBack(serial);
  for (FaceBefore& before : faces) {
    before.moments = nullptr;
    if (before.face->live) before.moments = std::make_shared<const FaceMoments>(MomentsOf(before.face.get()));
  }
  Redo(serial, undone);
  return faces;
}

bool Journal::DeleteMark(int serial) {
  if (!Has(serial)) return false;
  while (true) {
    Mark ended = std::move(m_marks.back());
    m_marks.pop_back();
    if (!m_marks.empty()) {
      Mark& outer = m_marks.back();
      if (outer.saved.empty()) outer.saved.swap(ended.saved);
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
