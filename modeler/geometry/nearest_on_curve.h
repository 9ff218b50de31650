#pragma once

#include <algorithm>
#include <cmath>
#include <gp_Pnt.hxx>
#include <gp_Vec.hxx>
#include <vector>

#include "modeler/geometry/zero_between.h"
#include "modeler/records/records.h"

/// Points along a curve, close enough for one bracket to hold one nearest point: the
/// tangent turns little between neighbours. They cover the curve's natural extent.
struct CurveSamples {
  struct Sample {
    double t;
    gp_Pnt point;
    gp_Vec tangent;
  };
  std::vector<Sample> samples;
  double period = 0;
  mutable std::vector<double> lengths;  // up to each sample, once a length has been asked for

  /// Calls `visit(t, sample)` for those strictly between the parameters, turn after turn
  /// on a periodic curve.
  template <class Visit>
  void Between(double low, double high, const Visit& visit) const {
    double shift = period ? period * std::floor((low - samples.front().t) / period) : 0;
    do {
      const auto first = std::upper_bound(samples.begin(), samples.end(), low - shift,
                                          [](double t, const Sample& sample) { return t < sample.t; });
      for (auto sample = first; sample != samples.end() && sample->t + shift < high; ++sample) {
        visit(sample->t + shift, *sample);
      }
      shift += period;
    } while (period && samples.front().t + shift < high);
  }
};

/// The curve's samples, kept in its state once made.
const CurveSamples& SamplesOf(const CurveState& curve);

/// A point and derivative of a curve as a search sees them: for swept surfaces that is
/// the curve flattened along the sweep.
struct CurvePoint {
  gp_XYZ point, tangent;
};

/// The parameter in [low, high] whose point, seen through `view`, is nearest to `p`: the
/// first of equals. Each pair of samples between which the curve stops coming closer is
/// narrowed down to the foot; the ends of the range compete.
template <class View>
double NearestOn(const Handle(Geom_Curve) & geom, const CurveSamples& known, double low, double high, const gp_XYZ& p,
                 const View& view) {
  const auto at = [&](double t) {
    gp_Pnt point;
    gp_Vec tangent;
    geom->D1(t, point, tangent);
    return view(point, tangent);
  };
  // How fast the curve leaves `p`: negative while it comes closer.
  const auto leaving = [&](const CurvePoint& c) { return (c.point - p).Dot(c.tangent); };

  double best = low, bestDistance = (at(low).point - p).SquareModulus();
  const auto consider = [&](double t, const CurvePoint& c) {
    const double distance = (c.point - p).SquareModulus();
    // Equal but for rounding: the first stays.
    if (std::sqrt(distance) < std::sqrt(bestDistance) - 1e-10) best = t, bestDistance = distance;
  };
  const auto leavingAt = [&](double t) {
    const CurvePoint c = at(t);
    const double f = leaving(c);
    return std::fabs(f) <= 1e-11 * c.tangent.Modulus() ? 0 : f;  // the foot is this close
  };

  double a = low, fa = leaving(at(low));
  const auto step = [&](double b, const CurvePoint& c) {
    const double fb = leaving(c);
    if (fa < 0 && fb >= 0) {
      const double foot = ZeroBetween(a, fa, b, fb, leavingAt);
      consider(foot, at(foot));
    }
    a = b, fa = fb;
  };
  known.Between(low, high,
                [&](double t, const CurveSamples::Sample& sample) { step(t, view(sample.point, sample.tangent)); });
  const CurvePoint end = at(high);
  step(high, end);
  consider(high, end);
  return best;
}

/// The same on the curve itself, in closed form for lines and circles.
double NearestBetween(const CurveState& curve, double low, double high, const FRPosition& p);
