#include "round_features.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "../faces.h"
#include "fr/topology.h"
#include "turned_faces.h"

namespace {

bool ArePiecesOfOne(const FRHoleParam& a, const FRHoleParam& b) {
  const auto isSame = [](const FRPosition& p, const FRPosition& q) { return POSEQ(p, q, FR_KERN_RESABS); };
  const FRPosition start = a.FeatureLowerMaxExtent(), end = a.FeatureUpperMaxExtent();
  const FRPosition from = b.FeatureLowerMaxExtent(), to = b.FeatureUpperMaxExtent();
  return std::abs(a.GetRadius() - b.GetRadius()) < FR_KERN_RESABS &&
         ((isSame(start, from) && isSame(end, to)) || (isSame(start, to) && isSame(end, from)));
}

using WallsByPlace = std::multimap<double, const FRHoleFeature*>;

/// Along a direction in which the holes of a plate don't line up.
double PlaceOf(const FRHoleParam& wall) {
  const FRVector askew(0.61, 0.57, 0.55);
  return ((wall.FeatureLowerMaxExtent() - FRPosition()) + (wall.FeatureUpperMaxExtent() - FRPosition())) % askew;
}

double TurnOf(const FRHoleFeature& wall, const WallsByPlace& walls) {
  const double place = PlaceOf(*wall.GetParam()), play = 4 * FR_KERN_RESABS;
  const auto end = walls.upper_bound(place + play);
  double turn = 0;
  for (auto other = walls.lower_bound(place - play); other != end; ++other)
    if (ArePiecesOfOne(*wall.GetParam(), *other->second->GetParam())) turn += other->second->GetParam()->GetWrapAngle();
  return turn;
}

/// A rod or a cell falls out of a long wall that goes hardly more than half round: that is its bed.
double LeastTurnOf(const FRHoleParam& wall) {
  const double length = wall.FeatureLowerMaxExtent().distance(wall.FeatureUpperMaxExtent());
  return length > 2 * wall.GetRadius() ? 1.1 * FR_PI : FR_PI + FR_RESABS;
}

/// No hole goes less than half round, in one piece or several. Where its end does, as at a rounded edge or in a slot
/// that makes room for a screw's head, it is a hole without that end.
AFRList<FRHoleFeature*> ThoseAround(const AFRList<FRHoleFeature*>& walls) {
  WallsByPlace partial;
  for (const FRHoleFeature* wall : walls)
    if (wall->IsPartial()) partial.emplace(PlaceOf(*wall->GetParam()), wall);
  AFRList<FRHoleFeature*> round;
  for (FRHoleFeature* wall : walls)
    if (!wall->IsPartial() || TurnOf(*wall, partial) > LeastTurnOf(*wall->GetParam())) round.Append(wall);
  return round;
}

FRHoleRecognizerControls WholeWalls(FRHoleVolumeType type) {
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(type == FRHoleVolumeType::Protrusion);
  controls.SetHolesWithProtrusionsFlag(1);  // a seat may have a stepped floor
  controls.SetRecognizeSphericalHolesFlag(1);
  controls.SetRecognizePartialHolesWithInteractionsFlag(0);
  return controls;
}

FRHoleRecognizerControls AlsoCutWalls(FRHoleVolumeType type) {
  FRHoleRecognizerControls controls = WholeWalls(type);
  controls.SetRecognizePartialHolesWithInteractionsFlag(1);
  return controls;
}

Faces WallsOf(const FRHoleChain& chain) {
  Faces walls;
  chain.GetFeatureFaces(walls, 0);
  return walls;
}

/// The hole with a seat around it that goes most of the way round, in one piece or several, or with a bore behind it
/// that is no more than slit.
bool IsWithSeat(const FRHoleChain& longer, const FRHoleChain& hole) {
  if (longer.GetFeatures().Count() <= hole.GetFeatures().Count()) return false;
  const Faces ofHole = WallsOf(hole);
  int common = 0;
  double seat = 0, turn = 0, most = 0;
  for (const FRHoleFeature* wall : longer.GetFeatures()) {
    Faces faces;
    wall->GetFeatureFaces(faces, 0);
    const double diameter = 2 * wall->GetParam()->GetRadius();
    if (ofHole.Contains(faces[0])) {
      ++common;
    } else if (seat == 0 || std::abs(diameter - seat) < FR_RESABS) {
      seat = diameter;
      turn += wall->GetParam()->GetWrapAngle();
      most = std::max(most, wall->GetParam()->GetWrapAngle());
    } else {
      return false;
    }
  }
  constexpr double kSlit = 0.5;  // radians that are missing
  const std::vector<double> bores = Diameters(Chains{&hole});
  const bool isSeat = seat > *std::max_element(bores.begin(), bores.end()) + FR_RESABS;
  return common == hole.GetFeatures().Count() && (isSeat ? turn > FR_PI + FR_RESABS : most > 2 * FR_PI - kSlit);
}

bool IsBall(const FRHoleFeature& wall) {
  const FRHoleFeatureType form = wall.GetFeatureType();
  return form == FRHoleFeatureType::Sphere || form == FRHoleFeatureType::SphereSimplified;
}

/// A ring around a bore leans more than it rises, and the wall of a seat looks at its axis where it is sunk.
bool StandsOut(const FRHoleChain& boss) {
  const AFRList<FRHoleFeature*>& walls = boss.GetFeatures();
  const auto rises = [](const FRHoleFeature* wall) {
    const FRHoleParam& size = *wall->GetParam();
    if (IsBall(*wall)) return true;
    const double height = size.FeatureLowerMaxExtent().distance(size.FeatureUpperMaxExtent());
    return height > std::abs(size.GetRadiusAtExtent1() - size.GetRadiusAtExtent2());
  };
  const auto isSunk = [](const FRHoleFeature* wall) {
    return AnyOf(wall->GetShellFaces(), [](const MOD_FACE& face) { return SideOfAxis(face) < 0; });
  };
  return AnyOf(walls, rises) && NoneOf(walls, isSunk);
}

/// A bevel or a round on the edge of something else, as around a socket, is no hole of its own.
bool IsRimOnly(const FRHoleChain& hole) {
  constexpr double kFlat = 0.1;
  const AFRList<FRHoleFeature*>& walls = hole.GetFeatures();
  const bool isStraight = AnyOf(walls, [](const FRHoleFeature* wall) {
    return std::abs(wall->GetParam()->GetRadiusAtExtent1() - wall->GetParam()->GetRadiusAtExtent2()) < 1e-6;
  });
  const std::vector<double> rims = Diameters(Chains{&hole});
  return !isStraight && MouthOf(hole).distance(EndOf(hole)) < kFlat * *std::max_element(rims.begin(), rims.end());
}

/// Also a round at the foot of a wall, which has no axis of its own.
bool LooksAwayFrom(const Axis& axis, const MOD_FACE& wall) {
  const FRPosition point = wall.get_point_on_face(), foot = axis.root + axis.direction * axis.Along(point);
  return (point - foot) % wall.normal(point) > 0;
}

/// Of what goes up from a floor around this axis, perhaps with a round or a bevel at its foot. Ribs may part the floor.
double HeightOfHub(const MOD_FACE& floor, const Axis& axis) {
  Faces hub = FacesBeyond(EdgesOf(floor), [&](const MOD_COEDGE& foot) {
    return IsHollowCorner(foot) && LooksAwayFrom(axis, foot.owner_face_partner());
  });
  double height = 0;
  for (int i = 0; i < hub.Count(); ++i) {
    const MOD_FACE wall = hub[i];
    if (wall.is_planar() || !GoesAround(wall, axis)) continue;
    for (const MOD_COEDGE& edge : OuterEdges(wall)) {
      height = std::max(height, (edge.mid_pos() - floor.get_point_on_face()) % floor.planar_normal());
      const MOD_FACE beyond = edge.owner_face_partner();
      const bool goesUp = FREdgeUtil::IsSmooth(edge.edge()) || (IsHollowCorner(edge) && LooksAwayFrom(axis, beyond));
      if (goesUp && beyond != floor) hub.AddUnique(beyond);
    }
  }
  return height;
}

/// With a floor at both ends it opens along its side, as the bed of a cell does: a pocket. A whole bore may as well go
/// on behind a bend.
bool IsBedBetweenEnds(const FRHoleChain& hole) {
  if (hole.GetChainType() != FRChainType::Closed) return false;
  const bool isCut = AnyOf(hole.GetFeatures(), [](const FRHoleFeature* wall) { return wall->IsPartial(); });
  return isCut || BehindBends({&hole}).Count() == FacesOf({&hole}).Count();
}

/// Between a hub and a rim: a pocket, while a deep one is a hole for a pin that stands in it. A round may lie between
/// its wall and its floor.
bool IsRecessAroundHub(const FRHoleChain& hole) {
  const FRPosition mouth = MouthOf(hole), end = EndOf(hole);
  const double depth = mouth.distance(end);
  Faces floors = Those(WallsOf(hole), IsFlat);
  for (const FRHoleFeature* wall : hole.GetFeatures()) floors.AddUniqueList(FlatsAt(*wall, true));
  return depth < Diameters(Chains{&hole})[0] && AnyOf(floors, [&](const MOD_FACE& floor) {
           return HeightOfHub(floor, {mouth, normalise(end - mouth)}) > depth / 2;
         });
}

/// What stands beside the upper one on the shoulder makes this a ground of its own.
bool ShareShoulderWithOthers(const FRHoleFeature& a, const FRHoleFeature& b) {
  const FRPosition from = a.GetParam()->FeatureLowerMaxExtent(), to = a.GetParam()->FeatureUpperMaxExtent();
  const Axis axis{from, normalise(to - from)};
  const Faces ofA = FlatsAt(a, true).AddUniqueList(FlatsAt(a, false));
  const Faces ofB = FlatsAt(b, true).AddUniqueList(FlatsAt(b, false));
  return AnyOf(ofA, [&](const MOD_FACE& shoulder) {
    return ofB.Contains(shoulder) && AnyOf(EdgesOf(shoulder), [&](const MOD_COEDGE& edge) {
             return IsHollowCorner(edge) && !GoesAround(edge.owner_face_partner(), axis);
           });
  });
}

/// Up to the floor of a recess with several holes in it, or to a ground with several bosses on it, and from there on.
std::vector<AFRList<FRHoleFeature*>> PartedAtFloors(const FRHoleChain& chain) {
  std::vector<AFRList<FRHoleFeature*>> parts(1);
  const FRHoleFeature* last = nullptr;
  for (FRHoleFeature* wall : chain.GetFeatures()) {
    const bool isHole = chain.GetVolumeType() == FRHoleVolumeType::Depression;
    if (last && (isHole ? ShareFloorWithOthers : ShareShoulderWithOthers)(*last, *wall)) parts.emplace_back();
    parts.back().Append(wall);
    last = wall;
  }
  return parts;
}

}  // namespace

FROutcome ChainWalls(AFRList<FRHoleFeature*> round, AFRList<FRHoleChain*>& chains) {
  FRHoleChainerControls controls;
  controls.SetAngleOfWrap(0);  // told already
  AFRList<FRHoleChain*> found, parted;
  FROutcome outcome = FRHoleChainFeatures(round, found, controls);
  for (FRHoleChain* chain : found) {
    std::vector<AFRList<FRHoleFeature*>> parts = PartedAtFloors(*chain);
    (parts.size() > 1 ? parted : chains).Append(chain);
    for (AFRList<FRHoleFeature*>& part : parts) {
      if (parts.size() == 1 || !outcome.ok()) break;
      AFRList<FRHoleChain*> own;
      outcome = FRHoleChainFeatures(part, own, controls);
      for (FRHoleChain* piece : own) chains.Append(piece);
    }
  }
  FRHoleDeleteChains(parted);
  return outcome;
}

RoundWalls::RoundWalls(const FRBODY& body, const FRHoleRecognizerControls& controls) {
  outcome = FRHoleRecognizeFeatures(body, walls, controls);
  if (outcome.ok()) outcome = ChainWalls(ThoseAround(walls), chains);
}

RoundWalls::~RoundWalls() {
  FRHoleDeleteChains(chains);
  FRHoleDeleteFeatures(walls);
}

RoundFeatures::RoundFeatures(const FRBODY& body, FRHoleVolumeType type)
    : m_whole(body, WholeWalls(type)), m_alsoCut(body, AlsoCutWalls(type)) {
  for (const FRHoleChain* chain : m_alsoCut.chains)
    for (const FRFACE& wall : WallsOf(*chain)) m_alsoCutAt[MOD_ENT(wall).data()].push_back(chain);
  Faces withSeats;
  for (const FRHoleChain* chain : m_whole.chains) {
    if (chain->GetVolumeType() != type || (type == FRHoleVolumeType::Protrusion && !StandsOut(*chain))) continue;
    m_chains.push_back(WithSeat(chain));
    if (m_chains.back() != chain) m_chains.back()->GetFeatureFaces(withSeats, 0);
  }
  const auto isPart = [&](const FRHoleChain* chain) {
    const bool isSeat =
        m_whole.chains.Contains(const_cast<FRHoleChain*>(chain)) && withSeats.Contains(WallsOf(*chain)[0]);
    return isSeat || (type == FRHoleVolumeType::Depression &&
                      (IsRimOnly(*chain) || IsBedBetweenEnds(*chain) || IsRecessAroundHub(*chain)));
  };
  m_chains.erase(std::remove_if(m_chains.begin(), m_chains.end(), isPart), m_chains.end());
}

const FRHoleChain* RoundFeatures::WithSeat(const FRHoleChain* hole) const {
  const auto longerOnes = m_alsoCutAt.find(MOD_ENT(WallsOf(*hole)[0]).data());
  if (longerOnes == m_alsoCutAt.end()) return hole;
  for (const FRHoleChain* longer : longerOnes->second)
    if (longer->GetVolumeType() == hole->GetVolumeType() && IsWithSeat(*longer, *hole)) return longer;
  return hole;
}
