#include "round_bosses.h"

#include <algorithm>

#include "../print.h"
#include "../rooms.h"

namespace {

Faces WallsOf(const Chains& row) {
  Faces walls;
  for (const FRHoleChain* chain : row)
    for (const FRHoleFeature* wall : chain->GetFeatures()) walls.AddUniqueList(wall->GetShellFaces());
  return walls;
}

/// Small things on the wall of a tube, such as a lug, are no ground for it. Gussets may part one.
bool StandsOn(const MOD_COEDGE& foot, const Blends& blends) {
  constexpr double kLeast = 0.1;  // of the wall
  const MOD_FACE wall = foot.owner_face(), ground = blends.Beyond(foot).owner_face();
  if (ground.is_planar() && !HasBehind(ground, wall)) return true;
  Faces grounds;
  for (const MOD_COEDGE& edge : EdgesOf(wall)) {
    const MOD_FACE beyond = blends.Beyond(edge).owner_face();
    if (beyond == ground || (ground.is_planar() && beyond.is_planar() && AreInOnePlane(beyond, ground)))
      grounds.AddUnique(beyond);
  }
  return AreaOf(grounds) > kLeast * wall.area(1e-3);
}

double RadiusOf(const FRHoleFeature& wall) {
  return std::max(wall.GetParam()->GetRadiusAtExtent1(), wall.GetParam()->GetRadiusAtExtent2());
}

FRPosition MiddleOf(const FRHoleFeature& wall) {
  const FRHoleParam& size = *wall.GetParam();
  return size.FeatureLowerMaxExtent() + (size.FeatureUpperMaxExtent() - size.FeatureLowerMaxExtent()) / 2;
}

/// Whether the end nearer to that place lies in a corner.
bool StandsTowards(const FRPosition& place, const FRHoleFeature& wall) {
  const FRHoleParam& size = *wall.GetParam();
  const bool isUpper = place.distance(size.FeatureUpperMaxExtent()) < place.distance(size.FeatureLowerMaxExtent());
  const AFREntList<FRCOEDGE>& rim = isUpper ? wall.GetEndCoedges1() : wall.GetEndCoedges2();
  return AnyOf(rim, IsHollowCorner);
}

/// The walls from a free end up to the last that stands on something wider.
template <typename Iterator>
void AddFrom(Iterator free, Iterator widest, AFRList<FRHoleFeature*>& steps) {
  const FRPosition base = MiddleOf(**widest);
  while (widest != free && !StandsTowards(base, **std::prev(widest))) --widest;
  for (; free != widest; ++free) steps.Append(*free);
}

void AddSteps(const Chains& row, AFRList<FRHoleFeature*>& steps) {
  std::vector<FRHoleFeature*> walls;
  for (const FRHoleChain* chain : row)
    walls.insert(walls.end(), chain->GetFeatures().begin(), chain->GetFeatures().end());
  const FRVector axis = AxisOf(row);
  std::sort(walls.begin(), walls.end(),
            [&](const FRHoleFeature* a, const FRHoleFeature* b) { return (MiddleOf(*b) - MiddleOf(*a)) % axis > 0; });
  double width = 0;
  for (const FRHoleFeature* wall : walls) width = std::max(width, RadiusOf(*wall));
  const auto isWidest = [=](const FRHoleFeature* wall) { return RadiusOf(*wall) > width - FR_KERN_RESABS; };
  AddFrom(walls.begin(), std::find_if(walls.begin(), walls.end(), isWidest), steps);
  AddFrom(walls.rbegin(), std::find_if(walls.rbegin(), walls.rend(), isWidest), steps);
}

}  // namespace

bool HaveFoot(const Faces& walls, const Faces& boss, double diameter, const Blends& blends) {
  double foot = 0;
  for (const MOD_FACE wall : walls) {
    if (wall.is_planar()) continue;
    MODENT_LIST border;
    wall.GetAllCoedges(border);  // an arm may end within it
    for (const MOD_COEDGE coedge : border)
      if (IsHollowCorner(coedge) && !boss.Contains(coedge.owner_face_partner()) && StandsOn(coedge, blends))
        foot += coedge.edge().length();
  }
  return foot > diameter * FR_PI / 4;
}

RoundBosses::RoundBosses(const std::vector<Chains>& rows, const Blends& blends) {
  for (const Chains& row : rows) {
    const Faces boss = FacesOf(row);
    if (HaveFoot(WallsOf(row), boss, WidthOf(row), blends))
      standing.push_back(row);
    else if (HaveFoot(boss, boss, WidthOf(row), blends))
      behindBends.push_back(row);
    else
      AddSteps(row, steps);
  }
}
