#include <algorithm>

#include "modeler/edits/drop_facts.h"
#include "modeler/edits/edit.h"
#include "modeler/edits/journal.h"
#include "modeler/faces/box_finder.h"
#include "modeler/faces/loop_sum.h"
#include "modeler/records/facts.h"

// Which facts an edit makes stale: those of the entity and of what meets it. An edit of a loop
// inside a face leaves alone what the face knows of its outline.

void DropOwnFacts(MDLFace* face) {
  face->body->journal->SetFactsAside(face);
  face->facts.reset();
  face->outline.reset();
  if (face->body->finder) face->body->finder->SetAside(face);
}

namespace {

/// What a coedge and its face know of how they meet the face across.
void DropMeeting(MDLCoEdge* coedge) {
  coedge->facts.reset();
  const MDLFace* face = coedge->loop ? coedge->loop->face : nullptr;
  if (!face || !face->facts) return;
  for (std::optional<bool>& known : face->facts->concaveEdge) known.reset();
}

/// What the face knows of its outline if that outlives a change inside. Surfaces that bulge
/// may reach further, or less far, with each hole.
OutlineFacts* KeepOutline(MDLFace* face) {
  face->body->journal->SetFactsAside(face);
  face->facts.reset();
  OutlineFacts* const outline = face->outline.get();
  const bool isKnown = outline && !outline->external.empty() && outline->form;
  if (isKnown && (outline->form->kind == MILSurfaceType::plane || outline->form->kind == MILSurfaceType::cone))
    return outline;
  DropOwnFacts(face);
  return nullptr;
}

}  // namespace

void DropFacts(MDLFace* face) {
  DropOwnFacts(face);
  for (MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (MDLCoEdge* coedge : Ring(loop->start)) DropFacts(coedge);
}

void DropFacts(MDLLoop* loop) {
  ++loop->edits;
  if (!loop->live || !loop->face) return;
  if (loop->face->loopFinder) loop->face->loopFinder->SetAside(loop);
  if (loop->side == MDLLoop::Side::external) return DropOwnFacts(loop->face);
  if (loop->side == MDLLoop::Side::inner)
    DropFactsOfNew(loop);
  else
    KeepOutline(loop->face);
}

void DropFactsOfNew(MDLLoop* loop) {
  ++loop->edits;
  loop->side = MDLLoop::Side::unknown;
  if (const auto& finder = loop->face->loopFinder) finder->Remove(loop), finder->Add(loop);
  if (const auto& sum = loop->face->loopSum) sum->missing.emplace_back(loop);
  OutlineFacts* const outline = KeepOutline(loop->face);
  if (!outline) return;
  outline->unplaced.push_back(loop);
  if (loop->body->finder) loop->body->finder->SetAside(loop->face);
}

void DropFactsOfGone(MDLLoop* loop, MDLFace* face) {
  ++loop->edits;
  if (face->loopFinder) face->loopFinder->Remove(loop);
  TakeOutOfSum(loop);
  if (loop->side == MDLLoop::Side::external) return DropOwnFacts(face);
  OutlineFacts* const outline = KeepOutline(face);
  if (!outline) return;
  outline->unplaced.erase(std::remove(outline->unplaced.begin(), outline->unplaced.end(), loop),
                          outline->unplaced.end());
}

void DropFacts(MDLCoEdge* coedge) {
  coedge->facts.reset();
  for (MDLCoEdge* partner : coedge->partner)
    if (partner) DropMeeting(partner);
  if (!coedge->loop) return;
  TakeOutOfSum(coedge->loop);
  coedge->loop->facts = {};
  coedge->edge->fitsWithin.reset();
  DropFacts(coedge->loop);
}

void DropFacts(MDLEdge* edge) {
  edge->facts.reset();
  edge->fitsWithin.reset();
  for (MDLCoEdge* coedge : edge->coedges) DropFacts(coedge);
}

void DropFacts(MDLVertex* vertex) {
  for (MDLEdge* edge : vertex->edges) DropFacts(edge);
}
