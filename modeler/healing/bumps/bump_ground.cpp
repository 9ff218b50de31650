#include "modeler/healing/bumps/bump_ground.h"

#include <algorithm>
#include <numeric>

#include "modeler/faces/face_moments.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/healing/hollows/faces_beyond.h"

namespace {

/// A face that the walls meet in inner corners, and how long these are.
struct Foot {
  MDLFace* face;
  double length;
};

/// The wall is that of a hole in the bump, which has a floor there. Rounds at the foot lean on others.
bool IsFloorOfBore(MDLCoEdge* side) {
  bool leans = false;
  ForEachSide(side->loop->face, [&](MDLCoEdge* edge) { leans |= !IsSharp(edge); });
  return !leans && IsHollowRound(side->loop->face) && IsInnerCorner(side);
}

std::vector<Foot> FeetOf(const FaceGroup& walls) {
  constexpr double kLeastBefore = 0.1;  // of the walls' reach
  const FaceSet set(walls.begin(), walls.end());
  std::vector<Foot> feet;
  for (MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      MDLFace* const beyond = FaceAcross(side);
      if (!beyond || set.count(beyond) || !IsInnerCorner(side) || IsFloorOfBore(side)) return;
      const auto known = std::find_if(feet.begin(), feet.end(), [&](const Foot& foot) { return foot.face == beyond; });
      (known == feet.end() ? feet.emplace_back(Foot{beyond, 0}) : *known).length += MOD_COEDGE(side).length();
    });
  const auto isBeside = [&](const Foot& foot) { return ShareBefore(foot.face, walls) <= kLeastBefore; };
  feet.erase(std::remove_if(feet.begin(), feet.end(), isBeside), feet.end());
  return feet;
}

/// Smoothly beside what the walls mostly stand on, as a rounded edge of the ground and a hub's flat side.
bool IsSide(const Foot& foot, const std::vector<Foot>& feet) {
  bool isSide = false;
  ForEachSide(foot.face, [&](MDLCoEdge* side) {
    if (!side->partner[0] || IsSharp(side)) return;
    isSide |= std::any_of(feet.begin(), feet.end(), [&](const Foot& other) {
      return other.face == side->partner[0]->loop->face && other.length > foot.length;
    });
  });
  return isSide;
}

/// As the round at the foot of something else. Below the bump it would have to run on.
bool RunsIntoOneOf(const FaceSet& feet, const MDLFace* face) {
  bool isSmooth = false;
  ForEachSide(face, [&](MDLCoEdge* side) { isSmooth |= feet.count(FaceAcross(side)) && !IsSharp(side); });
  return isSmooth;
}

}  // namespace

// All that they meet, the same without sides, and what they mostly stand on.
std::vector<BumpGround> GroundsUnder(const FaceGroup& walls) {
  const std::vector<Foot> feet = FeetOf(walls);
  if (feet.empty()) return {};
  FaceSet all, main;
  for (const Foot& foot : feet) {
    all.insert(foot.face);
    if (!IsSide(foot, feet)) main.insert(foot.face);
  }
  std::vector<BumpGround> grounds{{all, {}}};
  if (main.size() < all.size()) grounds.push_back({main, {}});
  const auto isShorter = [](const Foot& a, const Foot& b) { return a.length < b.length; };
  if (main.size() > 1) grounds.push_back({{std::max_element(feet.begin(), feet.end(), isShorter)->face}, {}});
  return grounds;
}

std::optional<BumpGround> GroundBesideArms(const FaceGroup& walls) {
  constexpr double kNearlyAll = 0.95, kHalf = 0.5;  // of the bump is before what it stands on, or beside an arm
  constexpr double kLong = 0.25;                    // of all corners: no rib is so wide
  BumpGround ground;
  const std::vector<Foot> feet = FeetOf(walls);
  const double corners = std::accumulate(feet.begin(), feet.end(), 0.0,
                                         [](double length, const Foot& foot) { return length + foot.length; });
  for (const Foot& foot : feet) {
    const double share = ShareBefore(foot.face, walls);
    if (share > kNearlyAll) ground.feet.insert(foot.face);
    if (share > kHalf && share <= kNearlyAll && foot.length > kLong * corners) return {};
  }
  const FaceSet set(walls.begin(), walls.end());
  bool isOnBlend = false;
  for (MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      const MDLFace* const arm = FaceAcross(side);
      if (!arm || set.count(arm) || ground.feet.count(arm) || IsFloorOfBore(side)) return;
      if (MOD_COEDGE(side).edge_mid_convexity() != mil_ed_convexity::concave) return;
      ground.ends.insert(wall);
      isOnBlend |= RunsIntoOneOf(ground.feet, arm);
    });
  if (ground.ends.empty() || isOnBlend) return {};
  return ground;
}
