#pragma once

#include "fr/afr.h"

/// Tells every two features that share a face about each other. The first ones may know that already.
void build_feature_interactions(const AFR_Lin_List& features, int known = 0);
