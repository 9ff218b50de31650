#include "modeler/boundary/face_region.h"
#include "modeler/faces/face_moments.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/strip_area.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"

// The area of a face by Green's theorem: strips of its surface, from where the face begins
// to each point of its edges, add up to it on the way round.

namespace {

/// Calls `visit(uv, way)` for the points of a Gauss sum along the stretch, `way` being what
/// u and v do there.
template <class Visit>
void Along(const Stretch& stretch, const MDLSurface& surface, const Visit& visit) {
  ForGaussPoints([&](double part, double weight) {
    const double range = stretch.t[1] - stretch.t[0];
    double uv[2], way[2];
    if (stretch.straight) {
      for (int d : {0, 1}) {
        way[d] = weight * (stretch.at[1][d] - stretch.at[0][d]);
        uv[d] = stretch.at[0][d] + part * (stretch.at[1][d] - stretch.at[0][d]);
      }
    } else {
      ParametersOn(stretch, surface, stretch.t[0] + part * range, uv);
      RatesOn(stretch, surface, stretch.t[0] + part * range, uv, way);
      for (int d : {0, 1}) way[d] *= weight * range;
    }
    visit(uv, way);
  });
}

class Area {
 public:
  Area(const MDLFace* face, const FaceRegion& region)
      : m_surface(*face->surface),
        m_region(region),
        m_sign(face->along ? 1 : -1),
        // Strips must end: they go round in no closed direction unless the face does so in both.
        m_across(region.IsWhole(1) && !region.IsWhole(0) ? 0 : 1),
        m_strip(m_surface.geom, m_across, region.Extent(m_across)) {}

  double Find() const {
    double area = 0;
    for (const Stretch& stretch : m_region.Boundary()) area += Share(stretch);
    area *= m_across == 1 ? -m_sign : m_sign;
    return std::fabs(m_region.CoversEnd(m_across) ? area + UpToEnd() : area);
  }

 private:
  /// What the strip at its start contributes is exact and taken out of the sum, where its
  /// rounding would outweigh the rest.
  double Share(const Stretch& stretch) const {
    const int d = 1 - m_across;
    if (stretch.at[0][d] == stretch.at[1][d]) return 0;
    const double shift = ShiftOf(stretch);
    const auto stripTo = [&](const double uv[2]) {
      double at[] = {uv[0], uv[1]};
      at[m_across] += shift;
      return m_strip.To(at);
    };
    const double start = stripTo(stretch.at[0]);
    double rest = 0;
    Along(stretch, m_surface, [&](const double uv[2], const double way[2]) { rest += (stripTo(uv) - start) * way[d]; });
    return start * (stretch.at[1][d] - stretch.at[0][d]) + rest;
  }

  /// Loops are unwrapped each by itself: whole periods into the face's extent.
  double ShiftOf(const Stretch& stretch) const {
    const double period = m_across == 0 ? PeriodU(m_surface.geom) : PeriodV(m_surface.geom);
    if (!period || m_region.IsWhole(m_across)) return 0;
    const double middle = (stretch.at[0][m_across] + stretch.at[1][m_across]) / 2;
    return IntoPeriod(middle, m_region.Extent(m_across).low() - FR_RESNOR, period) - middle;
  }

  /// All strips from the beginning to the end of the surface, for a face that covers its end.
  double UpToEnd() const {
    const int d = 1 - m_across;
    const FRInterval& range = m_region.Extent(d);
    const std::vector<double> stops = PiecesOf(m_surface.geom, d, range.low(), range.high());
    double area = 0;
    for (std::size_t i = 1; i < stops.size(); ++i)
      ForGaussPoints([&](double part, double weight) {
        double uv[2];
        uv[d] = stops[i - 1] + part * (stops[i] - stops[i - 1]);
        uv[m_across] = m_region.Extent(m_across).high();
        area += weight * (stops[i] - stops[i - 1]) * m_strip.To(uv);
      });
    return area;
  }

  const MDLSurface& m_surface;
  const FaceRegion& m_region;
  const int m_sign, m_across;
  const StripArea m_strip;
};

}  // namespace

double MOD_FACE::area(double) const {
  const MDLFace* face = Live(*this);
  if (!face || !face->surface) return 0;
  if (!FactsOf(face).area) {
    const double found = Guarded([&] {
      const FaceRegion& region = RegionOf(face);
      // Loops of such a face may go round as well, so that strips have no end in either direction.
      const bool isRing = region.IsWhole(0) && region.IsWhole(1) && face->loops;
      return isRing ? MomentsOf(face).area : Area(face, region).Find();
    });
    FactsOf(face).area = found;
  }
  return *FactsOf(face).area;
}
