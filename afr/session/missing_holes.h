#pragma once

#include "fr/modeler.h"

/// Extraction takes a hole off by its flat ends, so countersunk and pointed ones escape it. This adds their sections as
/// features like the others, and takes them off the working body: those of the whole part, or of holes that have a face
/// among `picked`. Nothing happens while the host doesn't ask for round holes. compound/ finds them, as it knows the
/// hole module.
void AddMissingHoles(const MOD_BODY& part, const MODENT_LIST* picked, AFR_Lin_List& features, MOD_BODY& rest);
