#include "round_rows.h"

#include <algorithm>
#include <cmath>

#include "../print.h"
#include "fr/topology.h"
#include "turned_faces.h"

namespace {

constexpr double kSame = 1e-6;

FRVector AxisOf(const FRHoleChain& chain) {
  double axis[3];
  chain.GetFeatureChainAxis(axis);
  return FRVector(axis);
}

FRVector Middle(const FRHoleChain& chain) {
  return ((MouthOf(chain) - FRPosition()) + (EndOf(chain) - FRPosition())) * 0.5;
}

bool IsBlind(const FRHoleChain& chain) {
  return chain.GetChainType() != FRChainType::Through;
}

void AddOther(double diameter, std::vector<double>& diameters) {
  if (diameter > kSame && (diameters.empty() || std::abs(diameters.back() - diameter) > kSame))
    diameters.push_back(diameter);
}

/// Without the grooves of a boss, also where they lie in the corner that it stands in.
std::vector<double> Diameters(const FRHoleChain& chain) {
  std::vector<double> cylinders, cones, necks, grooves;
  const bool isBoss = chain.GetVolumeType() == FRHoleVolumeType::Protrusion && chain.GetFeatures().Count() > 1;
  for (const FRHoleFeature* wall : chain.GetFeatures()) {
    const double r1 = wall->GetParam()->GetRadiusAtExtent1(), r2 = wall->GetParam()->GetRadiusAtExtent2();
    if (std::abs(r1 - r2) < kSame) (isBoss && IsGroove(*wall) ? grooves : cylinders).push_back(2 * r1);
    const FRHoleFeatureType form = wall->GetFeatureType();
    const bool isNeck = form == FRHoleFeatureType::Torus || form == FRHoleFeatureType::TorusSimplified;
    for (const double radius : {r2, r1}) AddOther(2 * radius, isNeck ? necks : cones);
  }
  if (cylinders.empty()) cylinders = grooves;
  if (!cylinders.empty()) return cylinders;
  return cones.empty() ? necks : cones;
}

/// A cylinder in a hole that is wider than both its neighbours, or one on a boss that is narrower, is a groove, printed
/// as one. The bore or the boss goes on behind it.
std::vector<double> WithoutGrooves(const std::vector<double>& diameters, FRHoleVolumeType type) {
  const auto isDeeper = [&](double diameter, double than) {
    return type == FRHoleVolumeType::Depression ? diameter > than : diameter < than;
  };
  std::vector<double> left;
  for (std::size_t i = 0; i < diameters.size(); ++i) {
    const bool isInside = i > 0 && i + 1 < diameters.size();
    if (isInside && isDeeper(diameters[i], diameters[i - 1]) && isDeeper(diameters[i], diameters[i + 1])) continue;
    AddOther(diameters[i], left);
  }
  return left;
}

/// As closely as a drill would meet the hole again.
bool AreOnOneAxis(const FRHoleChain& a, const FRHoleChain& b) {
  constexpr double kPlay = 0.02;  // radii
  return IdenticalAxis(MouthOf(a), AxisOf(a), MouthOf(b), AxisOf(b),
                       kPlay * a.GetFeatures()[0]->GetParam()->GetRadius());
}

bool AreInLine(const FRHoleChain& a, const FRHoleChain& b) {
  return !IsBlind(a) && !IsBlind(b) && AreOnOneAxis(a, b) && std::abs(Diameters(a)[0] - Diameters(b)[0]) < kSame;
}

/// The walls of other holes in which it ends.
Faces BoresAround(const FRHoleChain& hole) {
  Faces own, bores;
  hole.GetFeatureFaces(own, 0);
  for (const FRHoleFeature* wall : hole.GetFeatures())
    for (const AFREntList<FRCOEDGE>& end : {wall->GetEndCoedges1(), wall->GetEndCoedges2()})
      for (const MOD_COEDGE coedge : end) {
        const MOD_FACE beyond = coedge.owner_face_partner();
        if (SideOfAxis(beyond) < 0 && !own.Contains(beyond)) bores.AddUnique(beyond);
      }
  return bores;
}

double LengthOf(const FRHoleChain& chain) {
  return MouthOf(chain).distance(EndOf(chain));
}

/// A hole that a wider one crosses goes on behind it. But in the two walls of a pipe there are two, as there are of
/// bosses that face each other in a bore.
bool AreCrossed(const FRHoleChain& a, const FRHoleChain& b) {
  if (!AreOnOneAxis(a, b) || std::abs(Diameters(a)[0] - Diameters(b)[0]) > kSame) return false;
  const double drilled = LengthOf(a) + LengthOf(b);
  const double widest = a.GetVolumeType() == FRHoleVolumeType::Depression ? drilled : FR_KERN_RESABS;
  if ((Middle(a) - Middle(b)).len() - drilled / 2 > widest) return false;
  const Faces bores = BoresAround(b);
  for (const MOD_FACE bore : BoresAround(a))
    if (AnyOf(bores, [&](const MOD_FACE& other) { return bore.geometry_is_same(other); })) return true;
  return false;
}

/// As a recess lies around a hub with a bore in it: most of the shorter one is beside the other.
bool LiesAround(const FRHoleChain& a, const FRHoleChain& b) {
  const double apart = std::abs((Middle(a) - Middle(b)) % AxisOf(a)), shorter = std::min(LengthOf(a), LengthOf(b));
  const double shared = (LengthOf(a) + LengthOf(b)) / 2 - apart;
  return std::abs(Diameters(a)[0] - Diameters(b)[0]) > kSame && shared > shorter / 2;
}

/// Those in a floor that aren't around the axis of the wall, from a radius on.
bool HasOtherHoles(const MOD_FACE& floor, const FRHoleFeature& wall, double least) {
  const FRHoleParam& size = *wall.GetParam();
  const FRVector axis = size.FeatureUpperMaxExtent() - size.FeatureLowerMaxExtent();
  return AnyOf(EdgesOf(floor), [&](const MOD_COEDGE& rim) {
    if (IsHollowCorner(rim) || SideOfAxis(rim.owner_face_partner()) >= 0) return false;
    const Cone hole = *ConeOf(rim.owner_face_partner());  // it may come through aslant
    const FRPosition centre = hole.root + hole.axis * ((rim.mid_pos() - hole.root) % hole.axis);
    const double radius = rim.mid_pos().distance(centre);
    return radius > least && rim.edge().length() > FR_PI * radius - kSame &&
           ((centre - size.FeatureLowerMaxExtent()) * normalise(axis)).len() > radius;
  });
}

bool ShareFloorWithOthers(const FRHoleChain& a, const FRHoleChain& b) {
  const AFRList<FRHoleFeature*>&ofA = a.GetFeatures(), &ofB = b.GetFeatures();
  return AnyOf(ofA, [&](const FRHoleFeature* wall) {
    return AnyOf(ofB, [&](const FRHoleFeature* other) { return ShareFloorWithOthers(*wall, *other); });
  });
}

/// What lies between them leads from one to the other without leaving the bore: a thread, or walls that a lobe beside
/// them cuts open. Flat walls along it are the seat of a nut, and round ones that look out belong to a hub.
bool HangTogether(const FRHoleChain& a, const FRHoleChain& b) {
  const Axis axis{MouthOf(a), normalise(AxisOf(a))};
  const double radius = std::max(WidthOf({&a}), WidthOf({&b})) / 2;
  Faces reached, goal;
  a.GetFeatureFaces(reached, 0);
  b.GetFeatureFaces(goal, 0);
  const auto isInside = [&](const MOD_FACE& face) {
    if (face.is_planar() && std::abs(face.planar_normal() % axis.direction) < FR_RESANG) return false;
    if (SideOfAxis(face) > 0) return false;
    return AllOf(PointsAround(face), [&](const FRPosition& point) { return axis.Radius(point) < radius + kSame; });
  };
  for (int i = 0; i < reached.Count(); ++i)
    for (const MOD_COEDGE& edge : EdgesOf(reached[i])) {
      const MOD_FACE next = edge.owner_face_partner();
      if (goal.Contains(next)) return true;
      if (!reached.Contains(next) && isInside(next)) reached.Append(next);
    }
  return false;
}

/// Beyond the closed end of a blind hole.
bool IsBehindFloor(const FRHoleChain& hole, const FRPosition& point) {
  return (point - EndOf(hole)) % normalise(EndOf(hole) - MouthOf(hole)) > kSame;
}

/// Where only a slit lies between, or the steps that carry a printer's first layers over a seat. What is wider, as a
/// slot for a nut, has a hole on either side.
bool GoesOnIn(const FRHoleChain& hole, const FRHoleChain& next) {
  if (hole.GetVolumeType() != FRHoleVolumeType::Depression || !AreOnOneAxis(hole, next)) return false;
  if (LiesAround(hole, next) || ShareFloorWithOthers(hole, next)) return false;
  if (HangTogether(hole, next)) return true;
  double radius = Diameters(hole)[0] / 2;
  for (const FRHoleChain* chain : {&hole, &next})
    for (const double diameter : Diameters(*chain)) radius = std::min(radius, diameter / 2);
  const bool areBlind = IsBlind(hole) && IsBlind(next);
  const auto leadsTo = [&](const FRPosition& end, const FRPosition& other) {
    const bool isWall = areBlind && (IsBehindFloor(hole, other) || IsBehindFloor(next, end));
    return !isWall && end.distance(other) < radius;
  };
  return leadsTo(MouthOf(hole), MouthOf(next)) || leadsTo(MouthOf(hole), EndOf(next)) ||
         leadsTo(EndOf(hole), MouthOf(next)) || leadsTo(EndOf(hole), EndOf(next));
}

/// A blind hole in the far wall of a slot for a nut, no wider than the near one: only through that does a drill reach
/// it.
bool IsDrilledThrough(const FRHoleChain& hole, const FRHoleChain& blind) {
  constexpr double kWidestSlot = 1.25;  // diameters
  if (hole.GetVolumeType() != FRHoleVolumeType::Depression || IsBlind(hole) || !IsBlind(blind)) return false;
  if (!AreOnOneAxis(hole, blind)) return false;
  const std::vector<double> near = Diameters(hole);
  const double diameter = Diameters(blind)[0];
  const double gap = std::min(MouthOf(hole).distance(MouthOf(blind)), EndOf(hole).distance(MouthOf(blind)));
  return diameter < *std::min_element(near.begin(), near.end()) + kSame && gap < kWidestSlot * diameter &&
         (Middle(hole) - Middle(blind)) % AxisOf(blind) < 0;
}

/// Three or more equal holes in line are one that goes through several walls: only through the outer walls does a drill
/// reach the inner ones. Two may come from either side.
Chains RowOf(const FRHoleChain* first, const Chains& chains) {
  Chains row;
  for (const FRHoleChain* chain : chains)
    if (chain == first || AreInLine(*first, *chain)) row.push_back(chain);
  if (row.size() < 3) row = {first};
  for (std::size_t i = 0; i < row.size(); ++i)
    for (const FRHoleChain* chain : chains)
      if (std::find(row.begin(), row.end(), chain) == row.end() &&
          (GoesOnIn(*row[i], *chain) || AreCrossed(*row[i], *chain) || IsDrilledThrough(*row[i], *chain) ||
           IsDrilledThrough(*chain, *row[i])))
        row.push_back(chain);
  return row;
}

/// The wider of two open ends counts as the mouth.
void SortFromMouth(Chains& row) {
  if (row.size() < 2) return;
  const FRVector axis = AxisOf(*row.front());
  std::sort(row.begin(), row.end(),
            [&](const FRHoleChain* a, const FRHoleChain* b) { return (Middle(*b) - Middle(*a)) % axis > 0; });
  const bool isBlindAtFront = IsBlind(*row.front()) && AxisOf(*row.front()) % axis < 0;
  const std::vector<double> diameters = Diameters(row);
  if (isBlindAtFront || (!IsBlind(row) && diameters.front() < diameters.back())) std::reverse(row.begin(), row.end());
}

}  // namespace

bool IsNeck(const FRHoleFeature& wall) {
  const auto isShoulder = [](const MOD_COEDGE& edge) {
    return IsHollowCorner(edge) && edge.owner_face_partner().is_planar();
  };
  const AFREntList<FRCOEDGE>&first = wall.GetEndCoedges1(), &last = wall.GetEndCoedges2();
  const FRHoleParam& size = *wall.GetParam();
  return std::min(size.GetRadiusAtExtent1(), size.GetRadiusAtExtent2()) > FR_KERN_RESABS && AllOf(first, isShoulder) &&
         AllOf(last, isShoulder);
}

bool IsGroove(const FRHoleFeature& wall) {
  const FRHoleParam& size = *wall.GetParam();
  return IsNeck(wall) && size.FeatureLowerMaxExtent().distance(size.FeatureUpperMaxExtent()) < size.GetRadius();
}

Faces FlatsAt(const FRHoleFeature& wall, bool isFloor) {
  Faces flats;
  for (const AFREntList<FRCOEDGE>& end : {wall.GetEndCoedges1(), wall.GetEndCoedges2()})
    for (const MOD_COEDGE rim : end) {
      const bool standsOnIt = IsHollowCorner(rim) || FREdgeUtil::IsSmooth(rim.edge());
      if (rim.owner_face_partner().is_planar() && standsOnIt == isFloor) flats.AddUnique(rim.owner_face_partner());
    }
  return flats;
}

bool ShareFloorWithOthers(const FRHoleFeature& a, const FRHoleFeature& b) {
  const bool isFirst = a.GetParam()->GetRadius() < b.GetParam()->GetRadius();
  const FRHoleFeature &hole = isFirst ? a : b, &recess = isFirst ? b : a;
  if (recess.IsPartial()) return false;  // alone it would be no hole
  constexpr double kWidestSeat = 2;      // times the hole: around it small screws may go through a seat
  const double radius = hole.GetParam()->GetRadius();
  const double least = recess.GetParam()->GetRadius() > kWidestSeat * radius ? 0 : radius / 2;
  const Faces around = FlatsAt(hole, false);
  return AnyOf(FlatsAt(recess, true),
               [&](const MOD_FACE& floor) { return around.Contains(floor) && HasOtherHoles(floor, hole, least); });
}

FRPosition MouthOf(const FRHoleChain& chain) {
  double lower[3];
  chain.GetChainLowerMaxExtent(lower);
  return FRPosition(lower);
}

FRPosition EndOf(const FRHoleChain& chain) {
  double upper[3];
  chain.GetChainUpperMaxExtent(upper);
  return FRPosition(upper);
}

std::vector<Chains> Joined(Chains chains) {
  std::vector<Chains> joined;
  while (!chains.empty()) {
    Chains row = RowOf(chains.front(), chains);
    const auto isTaken = [&](const FRHoleChain* chain) {
      return std::find(row.begin(), row.end(), chain) != row.end();
    };
    chains.erase(std::remove_if(chains.begin(), chains.end(), isTaken), chains.end());
    SortFromMouth(row);
    joined.push_back(row);
  }
  return joined;
}

FRVector AxisOf(const Chains& row) {
  const FRVector axis = AxisOf(*row.front());
  return (Middle(*row.back()) - Middle(*row.front())) % axis < 0 ? -axis : axis;
}

bool IsBlind(const Chains& row) {
  return IsBlind(*row.back()) && AxisOf(*row.back()) % AxisOf(row) > 0;
}

std::vector<double> Diameters(const Chains& row) {
  std::vector<double> all;
  for (const FRHoleChain* chain : row) {
    std::vector<double> own = Diameters(*chain);
    if (AxisOf(*chain) % AxisOf(row) < 0) std::reverse(own.begin(), own.end());
    all.insert(all.end(), own.begin(), own.end());
  }
  return WithoutGrooves(all, row.front()->GetVolumeType());
}

double WidthOf(const Chains& row) {
  const std::vector<double> diameters = Diameters(row);
  return *std::max_element(diameters.begin(), diameters.end());
}
