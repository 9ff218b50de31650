#pragma once

// Automatic recognition: its session, the features that it finds, how it sees a body, and the host's
// records of fillets and chamfers.

#include "fr/afr/atomic_feature.h"
#include "fr/afr/body.h"
#include "fr/afr/boundary.h"
#include "fr/afr/chamfil.h"
#include "fr/afr/face.h"
#include "fr/afr/feature_set.h"
#include "fr/afr/feature_shape.h"
#include "fr/afr/local_body.h"
#include "fr/afr/session.h"
#include "fr/afr/shape.h"
#include "fr/afr/stamps.h"
