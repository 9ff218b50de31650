#pragma once

#include <functional>
#include <vector>

#include "fr/modeler.h"

/// Whether a body may fall apart when faces go that held it together.
enum class Pieces { asBefore, any };

/// Runs a removal of the faces and keeps what it makes if that is a sound body, else the body is as it was. Every
/// removal passes here, whichever way it went and whoever asked, as a caller builds on what he gets.
bool RemoveSoundly(const std::vector<MDLFace*>& faces, const std::function<bool()>& remove,
                   Pieces pieces = Pieces::asBefore);

/// The same for any other change that stays within a room, as when a solid is joined to the body.
bool ChangeSoundly(const MOD_BODY& body, const FRBox& room, const std::function<bool()>& change);
