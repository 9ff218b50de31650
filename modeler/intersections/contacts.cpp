#include "modeler/intersections/contacts.h"

#include <cmath>

#include "modeler/geometry/zero_between.h"

namespace {

/// Touching a circle of radius 1000 stays within tolerance for 0.05 to each side.
constexpr double kLeastOverlap = 0.1;

struct Stop {
  double t;
  Approach at;
};

double LengthBetween(const Stop& a, const Stop& b) {
  return std::fabs(b.t - a.t) * std::max(a.at.speed, b.at.speed);
}

bool Touches(const Stop& stop) {
  return std::fabs(stop.at.distance) < FR_KERN_RESABS;
}

/// Even straight towards the other geometry and back the curve is too short to reach it between the two. Far from it
/// the sides say nothing: at its pole a surface has none.
bool KeepsAway(const Stop& a, const Stop& b) {
  constexpr double kSafety = 2;  // the speeds between may be greater than those at the ends
  return std::fabs(a.at.distance) + std::fabs(b.at.distance) > kSafety * LengthBetween(a, b);
}

/// There nothing but noise changes its sign.
bool RunsAlong(const Stop& a, const Stop& middle, const Stop& b) {
  return Touches(a) && Touches(middle) && Touches(b) && LengthBetween(a, b) > 2 * kLeastOverlap;
}

constexpr double kExactDistance = 1e-11, kExactTrend = 1e-9;  // splines have no more digits

/// Narrows down where the value passes zero, for as long as that may be a contact. Returns the last point looked at.
Stop ZeroOf(double Approach::*value, double exact, Stop& low, Stop& high,
            const std::function<Approach(double)>& approach) {
  Stop last = low.at.*value == 0 ? low : high;
  ZeroBetween(low.t, low.at.*value, high.t, high.at.*value, [&](double t) {
    last = {t, approach(t)};
    const double found = last.at.*value;
    const bool runsAlong = RunsAlong(low, last, high);
    ((found < 0) == (low.at.*value < 0) ? low : high) = last;
    const bool isExact = std::fabs(found) < exact * std::max(1.0, last.at.speed);
    return isExact || runsAlong || KeepsAway(low, high) ? 0 : found;
  });
  return last;
}

/// Narrows down where the distance turns between two points. False when the curve runs along there. Beyond a border the
/// other geometry has only one side: the distance jumps there, and either point may be the first on the other side.
bool NarrowTurn(Stop& low, Stop& high, const std::function<Approach(double)>& approach) {
  constexpr int kHalvings = 4;
  for (int i = 0; !KeepsAway(low, high); ++i) {
    if (i == kHalvings) {
      ZeroOf(&Approach::trend, kExactTrend, low, high, approach);
      return true;
    }
    const double t = (low.t + high.t) / 2;
    const Stop middle{t, approach(t)};
    if (RunsAlong(low, middle, high)) return false;
    ((middle.at.trend < 0) == (low.at.trend < 0) ? low : high) = middle;
  }
  return true;
}

/// All points at which the distance passes zero, or turns where it may touch it, with the given ones between.
std::vector<Stop> Landmarks(const std::vector<double>& stops, const std::function<Approach(double)>& approach) {
  std::vector<Stop> marks;
  const auto reach = [&](const Stop& next) {
    Stop low = marks.back(), high = next;
    if ((low.at.distance < 0) != (high.at.distance < 0) && !KeepsAway(low, high))
      marks.push_back(ZeroOf(&Approach::distance, kExactDistance, low, high, approach));
    marks.push_back(next);
  };
  for (double t : stops) {
    const Stop next{t, approach(t)};
    if (marks.empty()) {
      marks.push_back(next);
      continue;
    }
    Stop low = marks.back(), high = next;
    if ((low.at.trend < 0) != (high.at.trend < 0) && NarrowTurn(low, high, approach)) reach(low), reach(high);
    reach(next);
  }
  return marks;
}

}  // namespace

std::vector<double> Contacts(const std::vector<double>& stops, const std::function<Approach(double)>& approach) {
  const std::vector<Stop> marks = Landmarks(stops, approach);
  const auto runsAlong = [&](double t) {
    const double speed = std::max(approach(t).speed, FR_RESABS), step = kLeastOverlap / speed;
    for (double beside : {std::max(t - step, stops.front()), std::min(t + step, stops.back())}) {
      if (std::fabs(beside - t) * speed > 10 * FR_KERN_RESABS && Touches({beside, approach(beside)})) return true;
    }
    return false;
  };
  std::vector<double> contacts;
  for (size_t i = 0; i < marks.size(); ++i) {
    if (!Touches(marks[i])) continue;
    const double first = marks[i].t;
    while (i + 1 < marks.size() && Touches(marks[i + 1])) ++i;
    const double middle = (first + marks[i].t) / 2;
    if (!runsAlong(middle)) contacts.push_back(middle);
  }
  return contacts;
}
