#pragma once

#include "fr/afr.h"

// The run of recognition over a body that its view describes. Each feature found goes to the end of
// `features`, which owns it from then on, and its volume comes off the body; the faces around are
// then looked at again, for what lay under it. afr_glob_ptr has to be set. 1 when nothing stopped it.

/// The searches for features that others cut take much for one: plain features may have to come off before.
enum class Searches { forPlainFeatures, all };

int run_extractor_chain(AFR_BODY& body, AFR_Lin_List& features, Searches searches = Searches::all);

/// The same on the faces that concern a local view. Where that only confirms, the features keep their
/// place on the body and get no solid.
int run_local_extractor_chain(AFR_LBODY& body, AFR_Lin_List& features);
