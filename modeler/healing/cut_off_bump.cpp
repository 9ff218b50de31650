#include "modeler/healing/cut_off_bump.h"

#include <algorithm>

#include "modeler/bodies/lumps.h"
#include "modeler/booleans/splice.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
#include "modeler/healing/bump_ground.h"
#include "modeler/healing/bump_piece.h"
#include "modeler/healing/closing_check.h"
#include "modeler/records/guarded.h"

// A post may be flush with the end of the arm on which it stands, so that one wall goes round both, and it may have a
// hole that goes on below. No edge runs on where these were. But what it stands on parts the post from the rest.

namespace {

double AreaOf(const FaceSet& faces) {
  double area = 0;
  for (const MDLFace* face : faces) area += MomentsOf(face).area;
  return area;
}

/// The top of the bump and holes in it go as well, but hardly anything that stands on something else.
bool StandAlone(const FaceGroup& others, const GapSurroundings& gap) {
  constexpr double kHardlyAny = 0.1;  // of the walls
  const FaceSet set(others.begin(), others.end());
  FaceSet standing;
  for (const MDLFace* other : others)
    ForEachSide(other, [&](MDLCoEdge* side) {
      const MDLFace* const beyond = side->partner[0] ? side->partner[0]->loop->face : nullptr;
      if (beyond && !set.count(beyond) && !gap.gone.count(beyond) &&
          MOD_COEDGE(side).edge_mid_convexity() == mil_ed_convexity::concave)
        standing.insert(other);
    });
  return AreaOf(standing) < kHardlyAny * AreaOf(gap.gone) && AreaOf(set) < AreaOf(gap.gone);
}

/// In which walls stand on something.
double LengthOfCorners(const std::vector<MOD_FACE>& walls) {
  double length = 0;
  for (const MOD_FACE& wall : walls)
    if (Live(wall))
      ForEachSide(wall.data(), [&](MDLCoEdge* side) {
        if (IsInnerCorner(side)) length += MOD_COEDGE(side).length();
      });
  return length;
}

/// Half of a hole that ran along the ground would be left as a groove, with an edge on both sides.
int SidesOfGrooves(const std::vector<MOD_FACE>& rounds) {
  int sides = 0;
  for (const MOD_FACE& round : rounds)
    if (Live(round))
      ForEachSide(round.data(), [&](MDLCoEdge* side) {
        const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
        sides += side->edge->curve && side->edge->curve->type == mil_curve_type::line &&
                 (bend == mil_ed_convexity::convex || bend == mil_ed_convexity::concave);
      });
  return sides;
}

std::vector<MOD_FACE> HollowRoundsIn(const FaceGroup& faces) {
  std::vector<MOD_FACE> rounds;
  for (MDLFace* face : faces)
    if (IsHollowRound(face)) rounds.emplace_back(face);
  return rounds;
}

/// Each takes its time with every surface.
bool AreManyFreeForms(const FaceGroup& faces) {
  constexpr int kMost = 12;
  const auto isFreeForm = [](MDLFace* face) { return MOD_FACE(face).analytic_type() == mil_surf_type::general; };
  return std::count_if(faces.begin(), faces.end(), isFreeForm) > kMost;
}

/// Faces around the bump, and what of them must not change.
class Remains {
 public:
  Remains(const FaceGroup& walls, const FaceGroup& around)
      : m_body(walls.front()->body),
        m_walls(walls.begin(), walls.end()),
        m_around(around.begin(), around.end()),
        m_rounds(HollowRoundsIn(around)),
        m_faces(m_body->faces.count),
        m_shells(CountShells(m_body)),
        m_grooves(SidesOfGrooves(m_rounds)),
        m_corners(LengthOfCorners(m_walls)) {}

  bool AreSound() const {
    constexpr double kHardlyAny = 0.25;  // beside rounds there may be splinters left
    return LengthOfCorners(m_walls) < kHardlyAny * m_corners && SidesOfGrooves(m_rounds) <= m_grooves &&
           !HasNewFaces() && CountShells(m_body) <= m_shells &&
           std::all_of(m_around.begin(), m_around.end(),
                       [](const MOD_FACE& face) { return !Live(face) || IsStillSound(face.data()); });
  }

 private:
  /// One would be the end of a stump, or half of a hole that was laid open.
  bool HasNewFaces() const {
    const auto isLive = [](const MOD_FACE& face) { return Live(face) != nullptr; };
    const auto left = std::count_if(m_around.begin(), m_around.end(), isLive);
    return m_body->faces.count > m_faces - static_cast<int>(m_around.size()) + left;
  }

  const MDLBody* const m_body;
  const std::vector<MOD_FACE> m_walls, m_around, m_rounds;
  const int m_faces, m_shells, m_grooves;
  const double m_corners;
};

bool CutOff(const GapSurroundings& gap, const FaceSet& ground, const Remains& remains) {
  MDLBody* const body = gap.faces.front()->body;
  EditScope scope(body);
  BumpPiece bump(gap, ground);
  MOD_BODY piece = bump.Make();
  if (piece.isNULL()) return false;
  MODENT_LIST around = bump.Touched(), changed;
  if (StandAlone(bump.Others(), gap) && Splice(MOD_BODY(body), around, piece, false, changed))
    return remains.AreSound() && scope.Keep();
  piece.delete_body();
  return false;
}

}  // namespace

bool CutOffBump(const FaceGroup& walls) {
  if (DirectionOfGap(walls, BorderTells::ifNearlyAllAgree) > 0) return false;  // bevels may end in an inner corner
  const std::vector<FaceSet> grounds = GroundsUnder(walls);
  if (grounds.empty()) return false;
  GapSurroundings gap(walls);
  if (AreManyFreeForms(gap.faces)) return false;
  gap.OrderFaces();
  const Remains remains(walls, gap.faces);
  return std::any_of(grounds.begin(), grounds.end(),
                     [&](const FaceSet& ground) { return Guarded([&] { return CutOff(gap, ground, remains); }); });
}
