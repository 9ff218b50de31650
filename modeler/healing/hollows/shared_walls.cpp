#include "modeler/healing/hollows/shared_walls.h"

#include <algorithm>

#include "modeler/healing/bumps/bump_ground.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/hollows/faces_beyond.h"

bool LookAtEachOther(const FaceGroup& walls) {
  return std::any_of(walls.begin(), walls.end(), [&](MDLFace* wall) {
    return IsHollowRound(wall) || StraightAhead(wall, MOD_FACE(wall).get_point_on_face(), walls).face;
  });
}

namespace {

/// A plane face that ends walls, and along how much of their border.
struct Bank {
  MDLFace* face;
  double length;
};

/// What the walls meet outside.
struct Surroundings {
  FaceSet roundCorners;  // walls that run on round an inner corner
  std::vector<Bank> banks;
  double border = 0;
};

void Note(MDLFace* wall, MDLCoEdge* side, Surroundings& around) {
  MDLFace* const beyond = side->partner[0]->loop->face;
  const double length = MOD_COEDGE(side).length();
  const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
  around.border += length;
  if (bend == mil_ed_convexity::concave) around.roundCorners.insert(wall);
  if (bend != mil_ed_convexity::convex || !MOD_FACE(beyond).is_planar()) return;
  const auto known =
      std::find_if(around.banks.begin(), around.banks.end(), [&](const Bank& bank) { return bank.face == beyond; });
  (known == around.banks.end() ? around.banks.emplace_back(Bank{beyond, 0}) : *known).length += length;
}

Surroundings SurroundingsOf(const FaceGroup& walls) {
  const FaceSet set(walls.begin(), walls.end());
  Surroundings around;
  for (MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      if (side->partner[0] && !set.count(side->partner[0]->loop->face)) Note(wall, side, around);
    });
  return around;
}

/// As the side of a rib does.
bool ReachesOver(const Surroundings& around, MDLFace* wall) {
  constexpr double kLongBank = 0.25, kLongest = 0.9;  // of the border, of the longest: others are notches in the rim
  constexpr double kHardly = 0.05;                    // of the wall
  double least = kLongBank * around.border;
  for (const Bank& bank : around.banks) least = std::max(least, kLongest * bank.length);
  return MOD_FACE(wall).is_planar() && std::any_of(around.banks.begin(), around.banks.end(), [&](const Bank& bank) {
           if (bank.length < least) return false;
           const double before = ShareBefore(bank.face, {wall});
           return before > kHardly && before < 1 - kHardly;
         });
}

}  // namespace

std::vector<FaceSet> SharedWalls(const FaceGroup& walls) {
  if (!LookAtEachOther(walls)) return {};
  const Surroundings around = SurroundingsOf(walls);
  std::vector<FaceSet> answers{around.roundCorners};
  FaceGroup higher;
  std::copy_if(walls.begin(), walls.end(), std::back_inserter(higher),
               [&](MDLFace* wall) { return ReachesOver(around, wall); });
  if (higher.empty() || LookAtEachOther(higher)) return answers;  // the hollow would stay between these
  answers.push_back(around.roundCorners);
  answers.back().insert(higher.begin(), higher.end());
  return answers;
}
