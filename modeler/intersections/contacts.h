#pragma once

#include <functional>
#include <vector>

#include "fr/values.h"

/// How far a point of a curve is from other geometry (negative on one side of a surface,
/// if sides can be told), a value with the sign of that distance's change along the curve,
/// and the length that a unit of the parameter covers.
struct Approach {
  double distance, trend, speed;
};

/// Parameters at which a curve meets other geometry, in order. `stops` lie so close that the
/// distance turns at most once between two of them. A contact is a stretch that stays within
/// FR_KERN_RESABS: so touching counts, ends count, a flat crossing counts once, and a
/// stretch along which both run together counts as none.
std::vector<double> Contacts(const std::vector<double>& stops, const std::function<Approach(double)>& approach);
