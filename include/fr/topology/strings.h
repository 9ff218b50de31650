#pragma once

#include "fr/foundation/strings.h"
#include "fr/foundation/time.h"
