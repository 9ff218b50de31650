/*
 * Tells after a cut whether a bump really went, by comparing the body with what was measured
 * before. The constructor must run on the uncut body: it notes the feet's surfaces, the corners in
 * which walls stand on them, the open sides of hollow rounds, and how many faces and shells there
 * are. AreGone measures the same things again on the changed body. Faces are held as MOD_FACE
 * handles and asked for with Live first, since the cut may have removed them.
 */
#include "modeler/healing/bump_traces.h"

#include <algorithm>
#include <numeric>

#include "modeler/bodies/lumps.h"
#include "modeler/healing/bump_ground.h"
#include "modeler/healing/closing_check.h"

BumpTraces::BumpTraces(const FaceGroup& walls, const FaceGroup& around, const FaceSet& feet)
    : m_body(walls.front()->body),
      m_walls(walls.begin(), walls.end()),
      m_around(around.begin(), around.end()),
      m_faces(m_body->faces.count),
      m_shells(CountShells(m_body)) {
  for (MDLFace* face : around) {
    if (feet.count(face)) m_feet.emplace_back(face, MOD_FACE(face).geometry());
    if (IsHollowRound(face)) m_bores.push_back({MOD_FACE(face), OpenSidesOf(face)});
  }
  // Needs m_feet filled, since each corner is matched against the feet.
  m_corners = CornersOfWalls();
}

bool BumpTraces::AreGone(const FaceSet& ground) const {
  const auto isSound = [](const MOD_FACE& face) { return !Live(face) || IsStillSound(face.data()); };
  return !IsStumpLeft(ground) && !IsBoreLaidOpen() && !HasNewFaces() && CountShells(m_body) <= m_shells &&
         std::all_of(m_around.begin(), m_around.end(), isSound);
}

double BumpTraces::LengthOf(const std::vector<Corner>& corners) {
  return std::accumulate(corners.begin(), corners.end(), 0.0,
                         [](double length, const Corner& corner) { return length + corner.length; });
}

std::vector<BumpTraces::Corner> BumpTraces::CornersOfWalls() const {
  std::vector<Corner> corners;
  const auto add = [&](MDLCoEdge* side) {
    const FRPosition p = MOD_COEDGE(side).mid_pos();
    // Only the middle of the edge is tested, against the foot's surface and not the face across
    // the edge. So a corner still counts when another face lies on that surface after the cut.
    const auto foot = std::find_if(m_feet.begin(), m_feet.end(), [&](const auto& other) {
      return other.second.GetClosestPoint(p).distance(p) < FR_SPLINE_POS_TOL;
    });
    if (foot != m_feet.end()) corners.push_back({p, MOD_COEDGE(side).length(), foot->first});
  };
  for (const MOD_FACE& wall : m_walls)
    if (Live(wall))
      ForEachSide(wall.data(), [&](MDLCoEdge* side) {
        if (IsInnerCorner(side)) add(side);
      });
  return corners;
}

/// A wall may go on beyond the bump and stand on the ground there too, as it did before.
bool BumpTraces::IsStumpLeft(const FaceSet& ground) const {
  constexpr double kHardlyAny = 0.25;  // beside rounds there may be splinters
  std::vector<Corner> left = CornersOfWalls();
  const double before = LengthOf(m_corners);
  // With corners of 40 before, 30 or more left means that the walls still stand. Below that, old
  // corners on the ground are taken out, and 10 or more of the rest still make a stump. With no
  // corners before, 0 >= 0 holds and a stump is reported.
  if (LengthOf(left) >= (1 - kHardlyAny) * before) return true;
  const auto isBeyond = [&](const Corner& corner) {
    return ground.count(corner.foot) && std::any_of(m_corners.begin(), m_corners.end(), [&](const Corner& other) {
             return other.middle.distance(corner.middle) < FR_SPLINE_POS_TOL;
           });
  };
  left.erase(std::remove_if(left.begin(), left.end(), isBeyond), left.end());
  return LengthOf(left) >= kHardlyAny * before;
}

/// One would be the end of a stump, or half of a hole that was laid open.
bool BumpTraces::HasNewFaces() const {
  const auto isLive = [](const MOD_FACE& face) { return Live(face) != nullptr; };
  const auto left = std::count_if(m_around.begin(), m_around.end(), isLive);
  // Faces that went lower the limit: of 50 faces with 12 around, 9 of them still live, the body
  // may have 50 - 12 + 9 = 47.
  return m_body->faces.count > m_faces - static_cast<int>(m_around.size()) + left;
}

int BumpTraces::OpenSidesOf(MDLFace* round) {
  int sides = 0;
  ForEachSide(round, [&](MDLCoEdge* side) {
    const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
    sides += side->edge->curve && side->edge->curve->type == mil_curve_type::line &&
             (bend == mil_ed_convexity::convex || bend == mil_ed_convexity::concave);
  });
  return sides;
}

/// Half of a hole that ran along the ground would be left as a groove.
bool BumpTraces::IsBoreLaidOpen() const {
  return std::any_of(m_bores.begin(), m_bores.end(),
                     [](const Bore& bore) { return Live(bore.face) && OpenSidesOf(Live(bore.face)) > bore.openSides; });
}
