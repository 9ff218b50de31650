#pragma once

#include "modeler/records/records.h"

/// Whether a live record agrees with its neighbours: rings closed, partners mutual, no link
/// to anything that has left the body. Dead records always do.
bool IsConsistent(const MDLEntity* record);

/// The same for every record of the body.
bool IsConsistent(const MDLBody* body);
