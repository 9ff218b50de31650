#pragma once

#include "fr/afr/feature_shape.h"

/// The shape class that the ends agree on, the plain one otherwise. Takes all three over.
AFS* make_afs_for_shapes(ATOMIC_FORM_FEATURE* feature, SHAPE* first, SHAPE* second);
