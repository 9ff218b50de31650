#pragma once

#include <optional>
#include <vector>

#include "modeler/records/records.h"

/// The lines and conics in which two elementary surfaces meet, whole and in their natural
/// extent. No answer when they meet in other curves, or one of them is not elementary.
std::optional<std::vector<CurveState>> ElementaryIntersection(const Handle(Geom_Surface) & a,
                                                              const Handle(Geom_Surface) & b);
