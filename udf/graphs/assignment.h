#pragma once

#include <functional>

/// Whether each of `count` things can have a place of its own among those that fit it.
bool CanAssignAll(int count, int places, const std::function<bool(int thing, int place)>& fits);
