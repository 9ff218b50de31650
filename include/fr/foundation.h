#pragma once

// What every module stands on and every host meets: outcomes, messages and notifications,
// lists and maps, named values, the switches of automatic recognition.

#include "fr/foundation/allocation.h"
#include "fr/foundation/attributes.h"
#include "fr/foundation/controls.h"
#include "fr/foundation/hash_table.h"
#include "fr/foundation/list.h"
#include "fr/foundation/map.h"
#include "fr/foundation/messages.h"
#include "fr/foundation/notifications.h"
#include "fr/foundation/outcome.h"
#include "fr/foundation/output_log.h"
#include "fr/foundation/sorting.h"
#include "fr/foundation/strings.h"
#include "fr/foundation/time.h"
#include "fr/foundation/watch.h"
