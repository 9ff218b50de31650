#pragma once

#include "modeler/records/records.h"

// Shared by editing and undo, called by nothing else.

/// Switches a record between alive, which holds it, and dead. A dead record that still
/// carries attributes stays with its body, since modules take them off later.
void SetLive(MDLEntity* record, bool live);

/// The caches that depend on the record, its own included; for faces and edges see edit.h.
void DropOwnFacts(MDLFace* face);  // not those of its boundary
void DropFacts(MDLLoop* loop);
void DropFactsOfNew(MDLLoop* loop);  // on its face
void DropFactsOfGone(MDLLoop* loop, MDLFace* face);
void DropFacts(MDLCoEdge* coedge);
void DropFacts(MDLVertex* vertex);
