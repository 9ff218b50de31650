#include "modeler/edits/journal.h"

#include <algorithm>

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
/// Loops that come or go speak for themselves: a face may have thousands.
void DropFactsAround(MDLFace* face, const FaceState& undone) {
  if (face->surface.get() != undone.surface.get() || face->along != undone.along) DropFacts(face);
}

}  // namespace

template <class Record, class State>
struct Journal::SavedState : Saved {
  explicit SavedState(Record* r) : Saved(r), target(r), state(StateOf(r)) {}
  void WriteBack() override { std::swap(StateOf(target), state); }
  void DropFacts() override {
    if (target->live || target->kind == Kind::loop) DropFactsAround(target, state);
  }
  Record* target;
  State state;
};

template <class Record>
void Journal::Save(Record* record) {
  if (marks_.empty() || record->savedAt >= marks_.back().serial) return;
  using State = std::decay_t<decltype(StateOf(record))>;
  marks_.back().saved.push_back(std::make_unique<SavedState<Record, State>>(record));
  record->savedAt = marks_.back().serial;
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
  marks_.push_back({++lastSerial_, {}});
  return lastSerial_;
}

bool Journal::Has(int serial) const {
  return std::any_of(marks_.begin(), marks_.end(), [&](const Mark& mark) { return mark.serial == serial; });
}

bool Journal::Rollback(int serial) {
  if (!Has(serial)) return false;
  while (marks_.back().serial != serial) {
    TakeBack(marks_.back().serial);
    marks_.pop_back();
  }
  TakeBack(serial);
  return true;
}

// Newest first, so that a record ends with its oldest state.
Journal::Changes Journal::TakeBack(int serial) {
  if (marks_.empty() || marks_.back().serial != serial) return {};
  Changes undone = std::move(marks_.back().saved);
  marks_.back().saved.clear();
  for (auto it = undone.rbegin(); it != undone.rend(); ++it) (*it)->Exchange();
  for (const auto& entry : undone) entry->DropFacts();
  return undone;
}

bool Journal::Redo(int serial, Changes& undone) {
  if (marks_.empty() || marks_.back().serial != serial || !marks_.back().saved.empty()) return false;
  for (const auto& entry : undone) entry->Exchange();
  for (const auto& entry : undone) entry->DropFacts();
  marks_.back().saved = std::move(undone);
  undone.clear();
  return true;
}

bool Journal::DeleteMark(int serial) {
  if (!Has(serial)) return false;
  while (true) {
    Mark ended = std::move(marks_.back());
    marks_.pop_back();
    if (!marks_.empty()) {
      Mark& outer = marks_.back();
      for (auto& saved : ended.saved)
        if (saved->savedAt < outer.serial) outer.saved.push_back(std::move(saved));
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
