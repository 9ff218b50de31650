#pragma once

#include "fr/topology/volume_feature.h"

/// Whether all faces are live ones of this body. Hosts also hand over those of a copy, or ones that
/// are gone: editing them would change a body that nobody asked about.
bool AreFacesOf(const MOD_BODY& body, const AFREntList<FRFACE>& faces);
bool IsFeatureOf(const MOD_BODY& body, const FRVolumeFeature* feature);
