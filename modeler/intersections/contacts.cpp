#include "modeler/intersections/contacts.h"

#include <cmath>
#include <optional>

#include "modeler/geometry/zero_between.h"

namespace {

/// Touching a circle of radius 1000 stays within tolerance for 0.05 to each side.
constexpr double kLeastOverlap = 0.1;

struct Stop {
  double t;
  Approach at;
};

/// Even straight towards the other geometry and back the curve is too short to reach it between the two.
bool KeepsAway(const Stop& a, const Stop& b) {
  constexpr double kSafety = 2;  // the speeds between may be greater than those at the ends
  const double length = std::fabs(b.t - a.t) * std::max(a.at.speed, b.at.speed);
  return a.at.distance * b.at.distance > 0 && std::fabs(a.at.distance + b.at.distance) > kSafety * length;
}

/// Where the distance turns between two points. When it is clear before that the curve keeps away there, a point near
/// by will do if it lies on the other side, or none.
std::optional<Stop> TurnBetween(const Stop& from, const Stop& to, const std::function<Approach(double)>& approach) {
  constexpr int kHalvings = 4;
  Stop low = from, high = to;
  for (int i = 0; !KeepsAway(low, high); ++i) {
    if (i == kHalvings) {
      const double turn = ZeroBetween(low.t, low.at.trend, high.t, high.at.trend, [&](double s) {
        const double trend = approach(s).trend;
        return std::fabs(trend) < 1e-14 ? 0 : trend;
      });
      return Stop{turn, approach(turn)};
    }
    const double t = (low.t + high.t) / 2;
    const Stop middle{t, approach(t)};
    ((middle.at.trend < 0) == (low.at.trend < 0) ? low : high) = middle;
  }
  const bool isBeyond = (low.at.distance < 0) != (from.at.distance < 0);
  return isBeyond ? std::optional<Stop>(low) : std::nullopt;
}

/// All points at which the distance passes zero, or turns where it may touch it, with the given ones between.
std::vector<Stop> Landmarks(const std::vector<double>& stops, const std::function<Approach(double)>& approach) {
  std::vector<Stop> marks;
  const auto reach = [&](const Stop& next) {
    const Stop last = marks.back();
    if ((last.at.distance < 0) != (next.at.distance < 0)) {
      const double t = ZeroBetween(last.t, last.at.distance, next.t, next.at.distance, [&](double s) {
        const double distance = approach(s).distance;
        return std::fabs(distance) < 1e-12 ? 0 : distance;
      });
      marks.push_back({t, approach(t)});
    }
    marks.push_back(next);
  };
  for (double t : stops) {
    const Stop next{t, approach(t)};
    if (marks.empty()) {
      marks.push_back(next);
      continue;
    }
    const Stop last = marks.back();
    if ((last.at.trend < 0) != (next.at.trend < 0))
      if (const std::optional<Stop> turn = TurnBetween(last, next, approach)) reach(*turn);
    reach(next);
  }
  return marks;
}

}  // namespace

std::vector<double> Contacts(const std::vector<double>& stops, const std::function<Approach(double)>& approach) {
  const std::vector<Stop> marks = Landmarks(stops, approach);
  const auto touches = [](const Approach& at) { return std::fabs(at.distance) < FR_KERN_RESABS; };
  const auto runsAlong = [&](double t) {
    const double speed = std::max(approach(t).speed, FR_RESABS), step = kLeastOverlap / speed;
    for (double beside : {std::max(t - step, stops.front()), std::min(t + step, stops.back())}) {
      if (std::fabs(beside - t) * speed > 10 * FR_KERN_RESABS && touches(approach(beside))) return true;
    }
    return false;
  };
  std::vector<double> contacts;
  for (size_t i = 0; i < marks.size(); ++i) {
    if (!touches(marks[i].at)) continue;
    const double first = marks[i].t;
    while (i + 1 < marks.size() && touches(marks[i + 1].at)) ++i;
    const double middle = (first + marks[i].t) / 2;
    if (!runsAlong(middle)) contacts.push_back(middle);
  }
  return contacts;
}
