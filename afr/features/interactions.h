#pragma once

#include "fr/afr.h"

/// Tells every two features that share a face about each other.
void build_feature_interactions(const AFR_Lin_List& features);
