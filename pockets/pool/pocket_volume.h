#pragma once

#include <functional>

#include "fr/pockets/feature.h"

/// All faces that go when a blind pocket is filled: its own, the blends that lean on them, and what
/// stands in it without reaching out of it.
FRMcPocketFeature::Faces FacesOfPocketVolume(const FRMcPocketFeature& pocket);

/// The holes that lead on from these faces to another side of the part, but for those that come upon
/// a face that belongs to something else.
FRMcPocketFeature::Faces PassagesFrom(const FRMcPocketFeature::Faces& volume,
                                      const std::function<bool(const FRFACE&)>& isForeign);
