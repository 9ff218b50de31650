#pragma once

#include "fr/afr/atomic_feature.h"

// Files often cut a round wall in two, and other features cut through it: pieces of one surface count as one face.

/// The only wall of a feature, whatever else closes it; null when it has several.
const FEA_FACE* SingleWall(const ATOMIC_FORM_FEATURE& feature);
/// The same when it has nothing else of its own and comes to an end itself, as a drill point does.
const FEA_FACE* SingleTip(const ATOMIC_FORM_FEATURE& feature);
