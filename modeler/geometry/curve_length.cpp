#include <GeomAdaptor_Curve.hxx>
#include <algorithm>

#include "modeler/geometry/gauss.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"

// Lengths are asked for again and again along the same curve, as edges run on over a gap: so those up to each of its
// samples are kept, and only the rest up to the next one is integrated.

namespace {

/// Between samples the curve turns so little that a few points are exact.
double Integrated(const GeomAdaptor_Curve& curve, double from, double to) {
  double length = 0;
  gp_Pnt point;
  gp_Vec speed;
  VisitNodes<4>(from, to, [&](double t, double weight) {
    curve.D1(t, point, speed);
    length += weight * speed.Magnitude();
  });
  return length;
}

const std::vector<double>& LengthsUpToSamples(const GeomAdaptor_Curve& curve, const CurveSamples& known) {
  std::vector<double>& lengths = known.lengths;
  if (!lengths.empty()) return lengths;
  lengths.push_back(0);
  for (std::size_t i = 1; i < known.samples.size(); ++i)
    lengths.push_back(lengths.back() + Integrated(curve, known.samples[i - 1].t, known.samples[i].t));
  return lengths;
}

}  // namespace

double LengthOf(const CurveState& curve, double low, double high) {
  const CurveSamples& known = SamplesOf(curve);
  const GeomAdaptor_Curve adaptor(curve.geom);
  const std::vector<double>& lengths = LengthsUpToSamples(adaptor, known);
  const auto upTo = [&](double t) {
    const double turns = known.period ? std::floor((t - known.samples.front().t) / known.period) : 0;
    const double within = t - turns * known.period;
    const auto next = std::upper_bound(known.samples.begin() + 1, known.samples.end() - 1, within,
                                       [](double s, const CurveSamples::Sample& sample) { return s < sample.t; });
    const auto last = next - 1;
    return turns * lengths.back() + lengths[last - known.samples.begin()] + Integrated(adaptor, last->t, within);
  };
  return upTo(high) - upTo(low);
}
