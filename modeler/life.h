#pragma once

#include "modeler/records.h"

// Shared by editing and undo, called by nothing else.

/// Switches a record between alive, which holds it, and dead. A dead record that still
/// carries attributes stays with its body, since modules take them off later.
void SetLive(MDLEntity* record, bool live);

/// Drops every cache that depends on the record, if it is live.
void DropFactsAround(MDLEntity* record);
