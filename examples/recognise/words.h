#pragma once

#include <string>
#include <vector>

#include "fr/modeler.h"

// The words of a printed line.

/// " name=value"
std::string Word(const std::string& name, double value);
std::string Word(const std::string& name, const std::vector<double>& values);
/// Coordinates with 0 in place of values that only rounding keeps from it.
std::string Word(const std::string& name, const FRVector& v);
/// How far a feature reaches, and the way to where it opens or ends: " depth=... axis=...". Empty
/// without a way, as for what has a mouth and walls that run as they like.
std::string DepthAlong(const FRVector& out, double depth);
