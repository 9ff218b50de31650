#include <algorithm>

#include "modeler/bodies/make_sheet.h"
#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/edits/journal.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/faces_near.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"

namespace {

template <class Fill>
MOD_BODY MakeSheet(const Fill& fill) {
  MOD_BODY sheet(NewBody());
  const bool filled = Guarded([&] {
    fill(sheet.data());
    return true;
  });
  if (filled) return sheet;
  sheet.delete_body();
  return {};
}

bool HasChanged(const MDLCoEdge* coedge) {
  Journal& journal = *coedge->body->journal;
  const MDLEdge* edge = coedge->edge;
  for (const MDLEntity* record :
       std::initializer_list<const MDLEntity*>{coedge, edge, edge->curve.get(), edge->start, edge->end})
    if (record && journal.HasChanged(record)) return true;
  return false;
}

}  // namespace

// The outline, and the loops that edges which changed may meet, that lay within what went, or over which the outline
// has drawn back from there to its new corners.
std::vector<const MDLLoop*> LoopsNearChanges(const MDLFace* face, const FRBox& gone) {
  std::vector<FRBox> places;
  FRBox swept = gone;
  for (const MDLLoop* loop : face->body->journal->LoopsChangedSinceMark(face))
    for (const MDLCoEdge* coedge : Ring(loop->start)) {
      FRBox box;
      if (HasChanged(coedge) && MOD_EDGE(coedge->edge).GetBox(box)) places.push_back(box);
      const MDLVertex* const corner = StartOf(coedge);
      if (corner && coedge->body->journal->HasChanged(corner)) swept |= FRBox(corner->point, corner->point);
    }
  places.push_back(swept);
  const std::vector<MDLLoop*>& external = ExternalLoops(face);
  std::vector<const MDLLoop*> near;
  for (const FRBox& place : places)
    for (const MDLLoop* loop : LoopsNear(face, place))
      if (loop->side == MDLLoop::Side::inner) near.push_back(loop);
  std::sort(near.begin(), near.end(), [](const MDLLoop* a, const MDLLoop* b) { return a->place < b->place; });
  near.erase(std::unique(near.begin(), near.end()), near.end());
  near.insert(near.begin(), external.begin(), external.end());
  return near;
}

MOD_BODY MOD_FACE::make_sheet(const FRBox*) const {
  const MDLFace* face = Live(*this);
  return face ? MakeSheet([&](MDLBody* sheet) { CopyFace(face, sheet); }) : MOD_BODY();
}

ChangedPart::ChangedPart(const MOD_FACE& handle, const FRBox& gone) {
  MDLFace* const face = Live(handle);
  if (!face) return;
  const std::vector<const MDLLoop*> loops = LoopsNearChanges(face, gone);
  if (static_cast<int>(loops.size()) == face->loopCount) {
    m_face = face;
    return;
  }
  m_sheet = MakeSheet([&](MDLBody* sheet) { CopyFace(face, loops, sheet); });
  if (!m_sheet.isNULL()) m_face = m_sheet.face().data();
}

ChangedPart::~ChangedPart() {
  m_sheet.delete_body();
}
