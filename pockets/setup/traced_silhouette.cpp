#include <array>
#include <map>

#include "modeler/construction/curve_through.h"
#include "pockets/setup/silhouette.h"

// Where the silhouette follows no parameter line it is traced in a net of parameters: it passes wherever the surface
// turns away between two knots.

namespace {

constexpr int kCells = 32;
constexpr double kMargin = 0.0005;  // of the face, around the net

struct Parameters {
  double u, v;
};

Parameters Between(const Parameters& a, const Parameters& b, double part) {
  return {a.u + part * (b.u - a.u), a.v + part * (b.v - a.v)};
}

class Net {
 public:
  Net(const MOD_FACE& face, const double uv[4], const FRUnitVector& direction)
      : m_surface(face.geometry()), m_direction(direction), m_uv{uv[0], uv[1], uv[2], uv[3]} {
    for (int j = 0; j <= kCells; ++j)
      for (int i = 0; i <= kCells; ++i) m_looksUp.push_back(LooksUp(Knot(i, j)));
  }

  /// The lines, those that close with their start at the end as well.
  std::vector<std::vector<FRPosition>> Lines() const {
    std::map<int, std::vector<int>> links = Links();
    std::vector<std::vector<FRPosition>> lines;
    for (const std::size_t ends : {1, 2}) {  // open lines first
      while (true) {
        const auto start =
            std::find_if(links.begin(), links.end(), [&](const auto& link) { return link.second.size() == ends; });
        if (start == links.end()) break;
        lines.push_back(Follow(start->first, links));
      }
    }
    return lines;
  }

 private:
  /// A little inside the border, along which round faces that run into upright ones turn away for nothing.
  Parameters Knot(int i, int j) const {
    const auto at = [](int k) { return kMargin + (1 - 2 * kMargin) * k / kCells; };
    return {m_uv[0] + at(i) * (m_uv[1] - m_uv[0]), m_uv[2] + at(j) * (m_uv[3] - m_uv[2])};
  }

  FRPosition PointAt(const Parameters& at, FRUnitVector& normal) const {
    FRPosition point;
    m_surface.EvalAtUVParam(at.u, at.v, point, normal);
    return point;
  }

  bool LooksUp(const Parameters& at) const {
    FRUnitVector normal;
    PointAt(at, normal);
    return normal % m_direction > 0;
  }

  bool IsUp(int i, int j) const { return m_looksUp[static_cast<std::size_t>(j * (kCells + 1) + i)]; }

  /// The stretch from a knot to the next one along u or, `up`, along v.
  static int Stretch(int i, int j, int up) { return 2 * (j * (kCells + 1) + i) + up; }

  /// Which crossed stretches follow each other: the line enters and leaves a cell.
  std::map<int, std::vector<int>> Links() const {
    std::map<int, std::vector<int>> links;
    for (int j = 0; j < kCells; ++j) {
      for (int i = 0; i < kCells; ++i) {
        const std::array<bool, 4> corners{IsUp(i, j), IsUp(i + 1, j), IsUp(i + 1, j + 1), IsUp(i, j + 1)};
        const std::array<int, 4> sides{Stretch(i, j, 0), Stretch(i + 1, j, 1), Stretch(i, j + 1, 0), Stretch(i, j, 1)};
        std::vector<int> crossed;
        for (std::size_t k = 0; k < 4; ++k)
          if (corners[k] != corners[(k + 1) % 4]) crossed.push_back(sides[k]);
        for (std::size_t k = 0; k + 1 < crossed.size(); k += 2) {
          links[crossed[k]].push_back(crossed[k + 1]);
          links[crossed[k + 1]].push_back(crossed[k]);
        }
      }
    }
    return links;
  }

  /// Uses the links up.
  std::vector<FRPosition> Follow(int start, std::map<int, std::vector<int>>& links) const {
    std::vector<Parameters> line{Crossing(start)};
    for (int at = start; !links[at].empty();) {
      const int next = links[at].back();
      links[at].pop_back();
      std::vector<int>& back = links[next];
      back.erase(std::find(back.begin(), back.end(), at));
      line.push_back(Crossing(next));
      at = next;
    }
    MoveToBorder(line.front(), line[1]);
    MoveToBorder(line.back(), line[line.size() - 2]);
    return PointsOf(line);
  }

  std::vector<FRPosition> PointsOf(const std::vector<Parameters>& line) const {
    constexpr double kClosest = 1e-3;
    std::vector<FRPosition> points;
    for (const Parameters& at : line) {
      FRUnitVector normal;
      const FRPosition point = PointAt(at, normal);
      if (points.empty() || points.back().distance(point) > kClosest) points.push_back(point);
    }
    return points;
  }

  Parameters Crossing(int stretch) const {
    constexpr int kHalvings = 40;
    const int knot = stretch / 2, i = knot % (kCells + 1), j = knot / (kCells + 1);
    Parameters low = Knot(i, j), high = stretch % 2 ? Knot(i, j + 1) : Knot(i + 1, j);
    for (int k = 0; k < kHalvings; ++k) {
      const Parameters middle = Between(low, high, 0.5);
      (LooksUp(middle) == IsUp(i, j) ? low : high) = middle;
    }
    return low;
  }

  /// The net ends a little before the border; a line that leaves it goes straight on up to there.
  void MoveToBorder(Parameters& end, const Parameters& before) const {
    const auto missing = [](double at, double from, double low, double high) {
      for (const double border : {low, high}) {
        const double part = (border - at) / (at - from);
        if (std::fabs(border - at) < 2 * kMargin * (high - low) && part > 0 && part < 0.5) return part;
      }
      return 0.;
    };
    const double u = missing(end.u, before.u, m_uv[0], m_uv[1]), v = missing(end.v, before.v, m_uv[2], m_uv[3]);
    end = Between(before, end, 1 + std::max(u, v));
  }

  const MOD_SURFACE m_surface;
  const FRUnitVector m_direction;
  const std::array<double, 4> m_uv;
  std::vector<bool> m_looksUp;
};

/// The parts of the curve, which runs along the face's surface, that lie on the face.
void AddPartsOnFace(const MOD_CURVE& curve, int steps, const MOD_FACE& face, std::vector<MOD_BODY>& wires) {
  const MOD_SURFACE surface = face.geometry();
  FRInterval range;
  curve.getInterval(range);
  const auto isOn = [&](double at) {
    FRPosition point;
    curve.eval_position(at, point);
    return face.isOnFace(surface.GetClosestPoint(point)) != 0;
  };
  const auto border = [&](double on, double off) {
    constexpr int kHalvings = 30;
    for (int i = 0; i < kHalvings; ++i) (isOn((on + off) / 2) ? on : off) = (on + off) / 2;
    return on;
  };
  double last = range.low(), start = last;
  bool wasOn = isOn(last);
  for (int i = 1; i <= steps; ++i) {
    const double at = range.low() + i * range.length() / steps;
    const bool on = isOn(at);
    if (on && !wasOn) start = border(at, last);
    if (wasOn && (!on || i == steps)) {
      wires.emplace_back();
      curve.createWireBody(FRInterval(start, on ? at : border(last, at)), wires.back());
    }
    wasOn = on;
    last = at;
  }
}

}  // namespace

void TraceSilhouette(const MOD_FACE& face, const double uv[4], const FRUnitVector& direction,
                     std::vector<MOD_BODY>& wires) {
  for (const std::vector<FRPosition>& line : Net(face, uv, direction).Lines()) {
    MOD_CURVE curve = CurveThrough(line);
    if (curve.isNULL()) continue;
    AddPartsOnFace(curve, 4 * static_cast<int>(line.size()), face, wires);
    curve.delete_curve();
  }
}
