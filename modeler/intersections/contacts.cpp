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

/// All points at which the distance passes zero or turns, with the given ones between.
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
    if ((last.at.trend < 0) != (next.at.trend < 0)) {
      const double turn = ZeroBetween(last.t, last.at.trend, t, next.at.trend, [&](double s) {
        const double trend = approach(s).trend;
        return std::fabs(trend) < 1e-14 ? 0 : trend;
      });
      reach({turn, approach(turn)});
    }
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
