#include <algorithm>
#include <cmath>
#include <iostream>

#include "fr/holes.h"
#include "fr/suppression.h"
#include "fr/topology.h"
#include "print.h"

namespace {

/// A cylinder in a hole that is wider than both its neighbours is a groove, printed as one. The bore goes on behind it.
std::vector<double> WithoutGrooves(const std::vector<double>& diameters) {
  std::vector<double> left;
  for (std::size_t i = 0; i < diameters.size(); ++i) {
    const bool isInside = i > 0 && i + 1 < diameters.size();
    if (isInside && diameters[i] > diameters[i - 1] && diameters[i] > diameters[i + 1]) continue;
    if (left.empty() || std::abs(left.back() - diameters[i]) > 1e-6) left.push_back(diameters[i]);
  }
  return left;
}

void AddRim(double diameter, std::vector<double>& rims) {
  if (diameter > 1e-6 && (rims.empty() || std::abs(rims.back() - diameter) > 1e-6)) rims.push_back(diameter);
}

/// Of this form, or a spline surface that has it.
bool Is(const FRHoleFeature& feature, FRHoleFeatureType form, FRHoleFeatureType simplified) {
  return feature.GetFeatureType() == form || feature.GetFeatureType() == simplified;
}

/// The diameters of the cylinders along the chain; of a hole without any, the rims of its cones, or of its round necks.
std::vector<double> Diameters(const FRHoleChain& chain) {
  std::vector<double> cylinders, cones, necks;
  for (const FRHoleFeature* feature : chain.GetFeatures()) {
    const double r1 = feature->GetParam()->GetRadiusAtExtent1(), r2 = feature->GetParam()->GetRadiusAtExtent2();
    if (std::abs(r1 - r2) < 1e-6) cylinders.push_back(2 * r1);
    const bool isNeck = Is(*feature, FRHoleFeatureType::Torus, FRHoleFeatureType::TorusSimplified);
    for (const double radius : {r2, r1}) AddRim(2 * radius, isNeck ? necks : cones);
  }
  if (cylinders.empty()) return cones.empty() ? necks : cones;
  return chain.GetVolumeType() == FRHoleVolumeType::Depression ? WithoutGrooves(cylinders) : cylinders;
}

using Chains = std::vector<const FRHoleChain*>;

FRVector Axis(const FRHoleChain& chain) {
  double axis[3];
  chain.GetFeatureChainAxis(axis);
  return FRVector(axis);
}
FRPosition Lower(const FRHoleChain& chain) {
  double lower[3];
  chain.GetChainLowerMaxExtent(lower);
  return FRPosition(lower);
}

FRPosition Upper(const FRHoleChain& chain) {
  double upper[3];
  chain.GetChainUpperMaxExtent(upper);
  return FRPosition(upper);
}

bool AreInLine(const FRHoleChain& a, const FRHoleChain& b) {
  return a.GetChainType() == FRChainType::Through && b.GetChainType() == FRChainType::Through &&
         IdenticalAxis(Lower(a), Axis(a), Lower(b), Axis(b), FR_KERN_RESABS) &&
         std::abs(Diameters(a)[0] - Diameters(b)[0]) < 1e-6;
}

/// The steps that carry the first layers over a printed seat hold it apart from the bore behind it.
bool IsSeatOf(const FRHoleChain& seat, const FRHoleChain& bore) {
  if (seat.GetChainType() == FRChainType::Through || bore.GetChainType() != FRChainType::Through) return false;
  if (!IdenticalAxis(Lower(seat), Axis(seat), Lower(bore), Axis(bore), FR_KERN_RESABS)) return false;
  const double gap = std::min(Upper(seat).distance(Lower(bore)), Upper(seat).distance(Upper(bore)));
  return gap < Diameters(bore)[0] / 2 && Diameters(bore)[0] < Diameters(seat)[0];
}

/// Three or more equal holes in line are one that goes through several walls: only through
/// the outer walls does a drill reach the inner ones. Two may come from either side.
Chains RowOf(const FRHoleChain* first, const Chains& chains) {
  Chains row;
  for (const FRHoleChain* chain : chains) {
    if (IsSeatOf(*first, *chain)) return {first, chain};
    if (IsSeatOf(*chain, *first)) return {chain, first};
    if (chain == first || AreInLine(*first, *chain)) row.push_back(chain);
  }
  return row.size() < 3 ? Chains{first} : row;
}

std::vector<Chains> Joined(Chains chains) {
  std::vector<Chains> joined;
  while (!chains.empty()) {
    joined.push_back(RowOf(chains.front(), chains));
    const Chains& row = joined.back();
    const auto isTaken = [&](const FRHoleChain* chain) {
      return std::find(row.begin(), row.end(), chain) != row.end();
    };
    chains.erase(std::remove_if(chains.begin(), chains.end(), isTaken), chains.end());
  }
  return joined;
}

/// Whether the face stays within the widest cylinder of the row.
bool LiesInside(const MOD_FACE& face, const Chains& row) {
  double width = 0;
  for (const FRHoleChain* chain : row)
    for (const double diameter : Diameters(*chain)) width = std::max(width, diameter);
  const FRUnitVector axis = normalise(Axis(*row[0]));
  MODENT_LIST border;
  face.all_coedges(&border, nullptr);
  return std::all_of(border.begin(), border.end(), [&](const MOD_COEDGE& coedge) {
    return ((coedge.start_pos() - Lower(*row[0])) * axis).len() < width / 2 + FR_KERN_RESABS;
  });
}

/// With what lies between a seat and its bore, but without the plate on which a boss stands.
AFREntList<FRFACE> FacesOf(const Chains& row) {
  AFREntList<FRFACE> all, faces;
  for (const FRHoleChain* chain : row) chain->GetFeatureFaces(all, 0);
  for (const FRFACE& face : all)
    if (row[0]->GetVolumeType() == FRHoleVolumeType::Depression || LiesInside(face, row)) faces.Append(face);
  for (int i = 0; row.size() == 2 && i < faces.Count(); ++i) {
    MODENT_LIST around;
    MOD_FACE(faces[i]).get_adjacent_faces(around);
    for (const MOD_FACE face : around)
      if (LiesInside(face, row)) faces.AddUnique(face);
  }
  return faces;
}

/// The tip that a drill leaves doesn't count for the depth.
bool IsTip(const FRHoleChain& chain, const FRHoleParam& size) {
  return chain.GetFeatures().Count() > 1 && std::min(size.GetRadiusAtExtent1(), size.GetRadiusAtExtent2()) < 1e-6;
}

AFREntList<FRCOEDGE> RimAt(const FRPosition& end, const Chains& row) {
  AFREntList<FRCOEDGE> rim;
  for (const FRHoleChain* chain : row)
    for (const FRHoleFeature* feature : chain->GetFeatures()) {
      const FRHoleParam& size = *feature->GetParam();
      if (POSEQ(size.FeatureUpperMaxExtent(), end, FR_KERN_RESABS)) rim.AddUniqueList(feature->GetEndCoedges1());
      if (POSEQ(size.FeatureLowerMaxExtent(), end, FR_KERN_RESABS)) rim.AddUniqueList(feature->GetEndCoedges2());
    }
  return rim;
}

void PrintChains(const Chains& row, const Numbering& number) {
  const FRHoleChain& first = *row.front();
  FRVector axis = Axis(first);
  FRPosition start = Lower(first), end = start;
  std::vector<double> diameters;
  for (const FRHoleChain* chain : row) {
    for (const double diameter : Diameters(*chain))
      if (chain == row.front() || std::abs(diameter - diameters.back()) > 1e-6) diameters.push_back(diameter);
    for (const FRHoleFeature* feature : chain->GetFeatures()) {
      const FRHoleParam& size = *feature->GetParam();
      if (IsTip(*chain, size)) continue;
      for (const FRPosition& point : {size.FeatureLowerMaxExtent(), size.FeatureUpperMaxExtent()}) {
        if ((point - start) % axis < 0) start = point;
        if ((point - end) % axis > 0) end = point;
      }
    }
  }
  const bool isThrough = row.back()->GetChainType() == FRChainType::Through;
  const bool isSameAtBothEnds = isThrough && diameters.front() == diameters.back();
  if (isSameAtBothEnds && number.ComesFirst(RimAt(end, row), RimAt(start, row))) {
    std::swap(start, end);
    std::reverse(diameters.begin(), diameters.end());
    axis = -axis;
  }
  std::cout << (first.GetVolumeType() == FRHoleVolumeType::Protrusion ? "boss" : "hole")
            << " faces=" << number(FacesOf(row)) << " diameters=";
  const char* comma = "";
  for (double diameter : diameters) {
    std::cout << comma << diameter;
    comma = ",";
  }
  std::cout << " depth=" << start.distance(end) << " through=" << isThrough << " axis=" << Text(-axis)
            << " at=" << Text(start - FRPosition()) << std::endl;
}

/// What one call finds, while it lives.
struct Recognition {
  Recognition(const FRBODY& body, const FRHoleRecognizerControls& controls) {
    outcome = FRHoleRecognizeFeatures(body, walls, controls);
    if (outcome.ok()) outcome = FRHoleChainFeatures(walls, chains, FRHoleChainerControls());
    if (outcome.ok()) outcome = ChainLeftWalls();
  }
  ~Recognition() {
    FRHoleDeleteChains(chains);
    FRHoleDeleteFeatures(walls);
  }
  Recognition(const Recognition&) = delete;
  Recognition& operator=(const Recognition&) = delete;

  FROutcome outcome;
  AFRList<FRHoleFeature*> walls;
  AFRList<FRHoleChain*> chains;

 private:
  /// No hole goes less than half round. One whose end does, as where it is rounded, is a hole without that end.
  FROutcome ChainLeftWalls() {
    AFRList<FRHoleFeature*> left;
    AFRList<FRHoleChain*> more;
    for (FRHoleFeature* wall : walls)
      if (!wall->GetChain() && wall->GetParam()->GetWrapAngle() > FR_PI + FR_RESABS) left.Append(wall);
    for (FRHoleFeature* wall : left) wall->SetCrossFeatures({});  // known from the first time
    const FROutcome chained = FRHoleChainFeatures(left, more, FRHoleChainerControls());
    chains.AddUniqueList(more);
    return chained;
  }
};

FRHoleRecognizerControls ControlsFor(FRHoleVolumeType type, bool withCutWalls) {
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(type == FRHoleVolumeType::Protrusion);
  controls.SetHolesWithProtrusionsFlag(1);  // a seat may have a stepped floor
  controls.SetRecognizeSphericalHolesFlag(1);
  controls.SetRecognizePartialHolesWithInteractionsFlag(withCutWalls);
  return controls;
}

/// The hole with a seat around it that goes most of the way round, in one piece or several, or with a bore behind it
/// that is no more than slit.
bool IsWithSeat(const FRHoleChain& longer, const FRHoleChain& hole) {
  if (longer.GetFeatures().Count() <= hole.GetFeatures().Count()) return false;
  AFREntList<FRFACE> ofHole;
  hole.GetFeatureFaces(ofHole, 0);
  int common = 0;
  double seat = 0, turn = 0, most = 0;
  for (const FRHoleFeature* wall : longer.GetFeatures()) {
    AFREntList<FRFACE> faces;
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
  const std::vector<double> bores = Diameters(hole);
  const bool isSeat = seat > *std::max_element(bores.begin(), bores.end()) + FR_RESABS;
  return common == hole.GetFeatures().Count() && (isSeat ? turn > FR_PI + FR_RESABS : most > 2 * FR_PI - kSlit);
}

/// A corner between rounds goes over into all that is around it.
bool IsRoundedOff(const MOD_FACE& wall) {
  MODENT_LIST border;
  wall.all_coedges(&border, nullptr);
  return std::all_of(border.begin(), border.end(),
                     [](const MOD_COEDGE& coedge) { return FREdgeUtil::IsSmooth(coedge.edge()); });
}

/// A ring around a bore leans more than it rises, and the wall of a seat looks at its axis where it is sunk.
bool StandsOut(const FRHoleChain& boss) {
  const AFRList<FRHoleFeature*>& walls = boss.GetFeatures();
  const auto rises = [](const FRHoleFeature* wall) {
    const FRHoleParam& size = *wall->GetParam();
    if (Is(*wall, FRHoleFeatureType::Sphere, FRHoleFeatureType::SphereSimplified)) return true;
    const double height = size.FeatureLowerMaxExtent().distance(size.FeatureUpperMaxExtent());
    return height > std::abs(size.GetRadiusAtExtent1() - size.GetRadiusAtExtent2());
  };
  const auto isSunk = [](const FRHoleFeature* wall) {
    const AFREntList<FRFACE>& faces = wall->GetShellFaces();
    return std::any_of(faces.begin(), faces.end(),
                       [](const MOD_FACE& face) { return IsRoundedOff(face) || SideOfAxis(face) < 0; });
  };
  return std::any_of(walls.begin(), walls.end(), rises) && std::none_of(walls.begin(), walls.end(), isSunk);
}

/// A bevel or a round on the edge of something else, as around a socket, is no hole of its own.
bool IsRimOnly(const FRHoleChain& hole) {
  constexpr double kFlat = 0.1;
  const AFRList<FRHoleFeature*>& walls = hole.GetFeatures();
  const bool isStraight = std::any_of(walls.begin(), walls.end(), [](const FRHoleFeature* wall) {
    return std::abs(wall->GetParam()->GetRadiusAtExtent1() - wall->GetParam()->GetRadiusAtExtent2()) < 1e-6;
  });
  const std::vector<double> rims = Diameters(hole);
  return !isStraight && Lower(hole).distance(Upper(hole)) < kFlat * *std::max_element(rims.begin(), rims.end());
}

/// Holes, or round bosses. Walls that other features cut open are rather parts of these, but for the seats of screws.
class RoundFeatures {
 public:
  RoundFeatures(const FRBODY& body, FRHoleVolumeType type)
      : m_found(body, ControlsFor(type, false)), m_withCutWalls(body, ControlsFor(type, true)) {
    AFREntList<FRFACE> withSeats;
    for (const FRHoleChain* chain : m_found.chains) {
      if (chain->GetVolumeType() != type || (type == FRHoleVolumeType::Protrusion && !StandsOut(*chain))) continue;
      m_chains.push_back(WithSeat(chain));
      if (m_chains.back() != chain) m_chains.back()->GetFeatureFaces(withSeats, 0);
    }
    const auto isPart = [&](const FRHoleChain* chain) {
      AFREntList<FRFACE> faces;
      chain->GetFeatureFaces(faces, 0);
      const bool isSeat = m_found.chains.Contains(const_cast<FRHoleChain*>(chain)) && withSeats.Contains(faces[0]);
      return isSeat || (type == FRHoleVolumeType::Depression && IsRimOnly(*chain));
    };
    m_chains.erase(std::remove_if(m_chains.begin(), m_chains.end(), isPart), m_chains.end());
  }
  const Chains& Get() const { return m_chains; }
  const FROutcome& Outcome() const { return m_found.outcome; }

 private:
  const FRHoleChain* WithSeat(const FRHoleChain* hole) const {
    for (const FRHoleChain* longer : m_withCutWalls.chains)
      if (longer->GetVolumeType() == hole->GetVolumeType() && IsWithSeat(*longer, *hole)) return longer;
    return hole;
  }

  Recognition m_found, m_withCutWalls;
  Chains m_chains;
};

FROutcome Print(const FRBODY& body, const Numbering& number, FRHoleVolumeType type) {
  const RoundFeatures found(body, type);
  for (const Chains& row : Joined(found.Get())) {
    const AFREntList<FRFACE> faces = FacesOf(row);
    const auto isInRing = [](const MOD_FACE& face) { return face.is_planar() || IsSideOfFlatRing(face); };
    if (!std::all_of(faces.begin(), faces.end(), isInRing)) PrintChains(row, number);
  }
  return found.Outcome();
}

MODENT_LIST FacesAround(const MOD_FACE& face) {
  MODENT_LIST around;
  face.get_adjacent_faces(around);
  return around;
}

/// All that a face leads to without crossing the walls of a hole; empty if it leads out of it.
AFREntList<FRFACE> LedgesFrom(const MOD_FACE& seed, const AFREntList<FRFACE>& walls, const FRBox& hole) {
  AFREntList<FRFACE> ledges;
  ledges.Append(seed);
  for (int i = 0; i < ledges.Count(); ++i) {
    if (!(hole >> MOD_FACE(ledges[i]).get_box())) return {};
    for (const MOD_FACE next : FacesAround(ledges[i]))
      if (!walls.Contains(next)) ledges.AddUnique(next);
  }
  return ledges;
}

/// With the ledges from which a printer bridges a seat: they lie in the hole too.
AFREntList<FRFACE> WithLedges(const AFREntList<FRFACE>& walls) {
  constexpr double kRoughness = 0.01;  // millimetres
  FRBox hole;
  for (const MOD_FACE wall : walls) hole |= wall.get_box();
  hole.expand(kRoughness);
  AFREntList<FRFACE> all = walls;
  for (const FRFACE& wall : walls)
    for (const MOD_FACE next : FacesAround(wall))
      if (!all.Contains(next)) all.AddUniqueList(LedgesFrom(next, walls, hole));
  return all;
}

/// Most of its border is. A hole may also stand in the floor of a pocket, which is not the hole's.
bool EndsAmong(const MOD_FACE& face, const AFREntList<FRFACE>& others) {
  MODENT_LIST coedges;
  face.all_coedges(&coedges, nullptr);
  double among = 0, elsewhere = 0;
  for (const MOD_COEDGE coedge : coedges)
    (others.Contains(coedge.owner_face_partner()) ? among : elsewhere) += coedge.edge().length();
  return !face.is_planar() || among > elsewhere;
}

void Remove(const FRBODY& body, FRHoleVolumeType type, AFREntList<FRFACE>& faces) {
  const RoundFeatures found(body, type);
  for (const Chains& row : Joined(found.Get())) {
    const bool isBoss = type == FRHoleVolumeType::Protrusion;
    const AFREntList<FRFACE> all = isBoss ? FacesOf(row) : WithLedges(FacesOf(row));
    for (const FRFACE& face : all)
      if (isBoss || EndsAmong(face, all)) faces.AddUnique(face);
    FRVolumeFeature feature(all, {}, isBoss ? FRVolumeType::protrusion : FRVolumeType::depression);
    FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls());
  }
}

}  // namespace

FROutcome PrintHoles(const FRBODY& body, const Numbering& number) {
  return Print(body, number, FRHoleVolumeType::Depression);
}
FROutcome PrintBosses(const FRBODY& body, const Numbering& number) {
  return Print(body, number, FRHoleVolumeType::Protrusion);
}
AFREntList<FRFACE> RemoveRoundFeatures(const FRBODY& body) {
  AFREntList<FRFACE> faces;
  Remove(body, FRHoleVolumeType::Depression, faces);
  Remove(body, FRHoleVolumeType::Protrusion, faces);
  return faces;
}
