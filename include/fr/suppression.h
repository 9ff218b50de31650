#pragma once

// Removes features from bodies and closes what they leave. FRSuppressor is the way in; the
// others are for callers that steer a run themselves.

#include "fr/suppression/sheet_suppressor.h"
#include "fr/suppression/smart_suppressor.h"
#include "fr/suppression/suppression_context.h"
#include "fr/suppression/suppressor.h"
