#pragma once

#include <optional>

#include "interactive/extrusion/extrusion.h"

// What picked faces and edges must fulfil, and what they tell about the extrusion. `side` is the
// volume type as the outline shows it: a feature lies above its outline for FEA_DEPRESSION, below
// it for FEA_PROTRUSION. It differs from the caller's type where a pocket is picked at its rim, or
// a boss at its foot.

/// Puts the edges into one chain; false when they don't form one.
bool OrderProfileEdges(const AFREntList<FREDGE>& picked, MODENT_LIST& ordered);
/// The face that carries them all; null without one.
MOD_FACE FindProfileFace(const MODENT_LIST& edges);
std::vector<MOD_COEDGE> GetCoedgesOnFace(const MODENT_LIST& edges, const MOD_FACE& face);

/// The walls. `may_switch` lets them decide on which side the feature lies.
std::vector<MOD_FACE> GetSideFaces(const std::vector<MOD_COEDGE>& coedges, VOLUME_TYPE& side, bool maySwitch);
/// The coedges of the profile's face along these faces.
std::vector<MOD_COEDGE> SharedCoedges(const MOD_FACE& face, const std::vector<MOD_FACE>& sides);
/// None when the walls lean differently.
std::optional<double> ComputeDraftAngle(const std::vector<MOD_COEDGE>& coedges, VOLUME_TYPE type);
/// Whether a closed outline bends the way that the type asks for, or an open one is closed on the
/// side where the feature lies.
bool CheckProfileChord(const ExtrusionProfile& profile, VOLUME_TYPE type, VOLUME_TYPE side);

/// Two flat neighbours of a face that don't touch each other.
bool FindOppositeEndFaces(const MOD_FACE& face, const MODENT_LIST& excluded, MOD_FACE& first, MOD_FACE& second);
