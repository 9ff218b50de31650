#pragma once

#include "fr/modeler.h"

// With the control for filleted features on, recognition sees through fillets and chamfers. They are
// recognised first, and marked on their faces until the run is over. With it off nothing happens here.

void MarkFillets(const MOD_BODY& body);
void MarkFilletsAround(const MODENT_LIST& faces);
/// Deletes the features that these functions marked the body's faces with. The host's own marks stay.
void DeleteFilletFeatures(const MOD_BODY& body);
/// Takes the marks off a copy.
void DetachFilletMarks(const MOD_BODY& body);
