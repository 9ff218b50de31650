#include "modeler/healing/hollows/fill_between.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

#include "modeler/booleans/splice.h"
#include "modeler/faces/face_moments.h"
#include "modeler/faces/faces_near.h"
#include "modeler/healing/cells/gap_surroundings.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/hollows/cut_bore.h"
#include "modeler/healing/hollows/mouths_in.h"
#include "modeler/healing/hollows/space_between.h"

// The sides of a slot may end anywhere: one higher than the other, at bevels, or in the middle of a face. No surface
// around it says then where the filling ends, but the sides do.

namespace {

/// Across the largest walls that face each other.
std::optional<FRUnitVector> WayAcross(const FaceGroup& walls) {
  constexpr double kFaces = -0.9, kSame = 0.95;  // cosines
  std::vector<std::pair<double, FRUnitVector>> ways;
  for (MDLFace* wall : walls) {
    const FRPosition p = MOD_FACE(wall).get_point_on_face();
    const FRUnitVector out = MOD_FACE(wall).normal(p);
    const Sight sight = StraightAhead(wall, p, walls);
    if (!sight.face || MOD_FACE(sight.face).normal(p + sight.distance * out) % out > kFaces) continue;
    const auto known =
        std::find_if(ways.begin(), ways.end(), [&](const auto& way) { return std::fabs(way.second % out) > kSame; });
    (known == ways.end() ? ways.emplace_back(0, out) : *known).first += MomentsOf(wall).area;
  }
  if (ways.empty()) return {};
  const auto isLess = [](const auto& a, const auto& b) { return a.first < b.first; };
  return std::max_element(ways.begin(), ways.end(), isLess)->second;
}

/// Right through the part, and through the slot as well.
bool IsOpenBore(const MDLLoop* mouth, const FaceGroup& walls, const FaceGroup& near) {
  if (!MOD_FACE(mouth->face).is_planar()) return false;
  const FRPosition middle = MiddleOf(mouth);
  const FRUnitVector out = MOD_FACE(mouth->face).planar_normal();
  return !FirstSeen(middle, out, walls).face && !FirstSeen(middle, -out, near).face;
}

/// Leaves the bores open that cross the slot.
bool Fill(const FaceGroup& walls, const FRUnitVector& way) {
  const GapSurroundings gap(walls);
  const double reach = (gap.region.high() - gap.region.low()).len();
  std::vector<MDLLoop*> bores = MouthsIn(walls);
  const auto isOther = [&](const MDLLoop* mouth) { return !IsOpenBore(mouth, walls, gap.faces); };
  bores.erase(std::remove_if(bores.begin(), bores.end(), isOther), bores.end());
  if (bores.size() > kMostBores) return false;
  MOD_BODY filling = SpaceBetween(walls, way);
  if (filling.isNULL()) return false;
  for (const MDLLoop* bore : bores)
    if (!CutBore(filling, bore, reach)) return false;
  MODENT_LIST touched;
  if (SpliceIfFits(MOD_BODY(walls.front()->body), filling, true, touched) == Fit::exact) return true;
  filling.delete_body();
  return false;
}

/// With faces that nobody named though all around them are walls.
FaceGroup WithEnclosed(const FaceGroup& walls) {
  const FaceSet set(walls.begin(), walls.end());
  FaceSet seen = set;
  FaceGroup all = walls;
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      MDLFace* const next = FaceAcross(side);
      if (!next || !seen.insert(next).second) return;
      bool isEnclosed = true;
      ForEachSide(next, [&](const MDLCoEdge* own) {
        isEnclosed = isEnclosed && own->partner[0] && set.count(own->partner[0]->loop->face);
      });
      if (isEnclosed) all.push_back(next);
    });
  return all;
}

/// What the walls have become, against what they were.
class Filled {
 public:
  explicit Filled(const FaceGroup& walls) : m_gap(walls), m_body(walls.front()->body), m_walls(walls) {
    for (const MDLFace* wall : walls) m_areas.push_back(MomentsOf(wall).area);
    const FaceSet own(walls.begin(), walls.end());
    for (MDLFace* face : m_gap.faces)
      if (!own.count(face)) m_others.emplace_back(MOD_FACE(face).get_point_on_face(), MomentsOf(face).area);
  }

  /// Only a higher side may stand out of the filling, and what ends where that does. A wall that looks at it, or more
  /// than a few that it cuts aslant, show that something of the slot is still open.
  bool IsPlain(const FRUnitVector& way) const {
    constexpr double kMostLeft = 0.2, kMostCut = 0.05, kMostLost = 0.1, kSplinters = 0.005;  // of the walls
    constexpr int kFew = 2;
    const FaceGroup filling = NewFaces();
    double left = 0, open = 0, cut = 0;
    int cutWalls = 0;
    for (std::size_t i = 0; i < m_walls.size(); ++i) {
      if (!m_walls[i]->live) continue;
      const double area = MomentsOf(m_walls[i]).area;
      const bool isCut = area < (1 - kSplinters) * m_areas[i] && !Faces(m_walls[i], way);
      left += area;
      if (LooksAt(m_walls[i], filling)) open += area;
      if (isCut) cut += area, ++cutWalls;
    }
    const double all = std::accumulate(m_areas.begin(), m_areas.end(), 0.0);
    if (LostArea() > kMostLost * all || HasPits(filling)) return false;
    return left < kMostLeft * all && open < kSplinters * all && cut < kMostCut * all && cutWalls <= kFew;
  }

 private:
  static bool Faces(MDLFace* wall, const FRUnitVector& way) {
    constexpr double kNearly = 0.9;  // cosine
    return std::fabs(MOD_FACE(wall).normal(MOD_FACE(wall).get_point_on_face()) % way) > kNearly;
  }

  static bool LooksAt(MDLFace* wall, const FaceGroup& others) {
    const std::vector<FRPosition> spots = SpotsOn(wall);
    return std::any_of(spots.begin(), spots.end(),
                       [&](const FRPosition& spot) { return StraightAhead(wall, spot, others).face != nullptr; });
  }

  MODENT_LIST Near() const {
    MODENT_LIST near;
    FacesNear(m_body, BoxBefore(m_gap.toFrame, m_gap.region), near);
    return near;
  }

  /// Of faces around the slot, which nobody asked to go. One that has joined another is still there.
  double LostArea() const {
    const MODENT_LIST near = Near();
    double lost = 0;
    for (const auto& [point, area] : m_others) {
      bool isThere = false;
      for (const MOD_FACE face : near) isThere = isThere || face.isOnFace(point);
      if (!isThere) lost += area;
    }
    return lost;
  }

  /// The filling ends close before something else, as beside teeth of which not all flanks were named.
  bool HasPits(const FaceGroup& filling) const {
    constexpr double kNarrow = 0.1;  // of the region
    const double size = (m_gap.region.high() - m_gap.region.low()).len();
    const FaceGroup near = LiveFaces(m_body.data(), Near());
    return std::any_of(filling.begin(), filling.end(), [&](MDLFace* face) {
      return StraightAhead(face, MOD_FACE(face).get_point_on_face(), near).distance < kNarrow * size;
    });
  }

  FaceGroup NewFaces() const {
    const FaceSet old(m_gap.faces.begin(), m_gap.faces.end());
    const MODENT_LIST near = Near();
    FaceGroup faces;
    for (const MOD_FACE face : near)
      if (!old.count(face.data())) faces.push_back(face.data());
    return faces;
  }

  const GapSurroundings m_gap;
  const MOD_BODY m_body;
  const FaceGroup m_walls;
  std::vector<double> m_areas;
  std::vector<std::pair<FRPosition, double>> m_others;  // a point on each face around, and its area
};

}  // namespace

bool FillBetween(const FaceGroup& named) {
  const FaceGroup walls = WithEnclosed(named);
  const std::optional<FRUnitVector> way = WayAcross(walls);
  if (!way) return false;
  const Filled filled(walls);
  return Fill(walls, *way) && filled.IsPlain(*way);
}
