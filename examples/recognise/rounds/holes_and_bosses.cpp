#include <algorithm>
#include <cmath>
#include <iostream>
#include <map>

#include "../print.h"
#include "fr/holes.h"
#include "fr/topology.h"
#include "round_bosses.h"
#include "round_rows.h"

namespace {

/// Of this form, or a spline surface that has it.
bool Is(const FRHoleFeature& feature, FRHoleFeatureType form, FRHoleFeatureType simplified) {
  return feature.GetFeatureType() == form || feature.GetFeatureType() == simplified;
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

/// From the mouth of a hole, and from the free end of a boss. Where both are alike, the part's own faces tell which one
/// counts.
bool IsReversed(const Chains& row, const FRPosition& start, const FRPosition& end, const Numbering& number) {
  const AFREntList<FRCOEDGE> first = RimAt(start, row), last = RimAt(end, row);
  if (row.front()->GetVolumeType() == FRHoleVolumeType::Protrusion) {
    const AFREntList<FRFACE> boss = FacesOf(row);
    const auto isFoot = [&](const MOD_COEDGE& coedge) {
      return IsHollowCorner(coedge) && !boss.Contains(coedge.owner_face_partner());
    };
    const bool standsOnFirst = std::any_of(first.begin(), first.end(), isFoot);
    if (standsOnFirst != std::any_of(last.begin(), last.end(), isFoot)) return standsOnFirst;
  }
  const std::vector<double> diameters = Diameters(row);
  return !IsBlind(row) && diameters.front() == diameters.back() && number.ComesFirst(last, first);
}

void PrintRow(const Chains& row, const Numbering& number) {
  const bool isBoss = row.front()->GetVolumeType() == FRHoleVolumeType::Protrusion;
  FRVector axis = AxisOf(row);
  FRPosition start = MouthOf(*row.front()), end = start;
  for (const FRHoleChain* chain : row)
    for (const FRHoleFeature* feature : chain->GetFeatures()) {
      const FRHoleParam& size = *feature->GetParam();
      if (!isBoss && IsTip(*chain, size)) continue;
      for (const FRPosition& point : {size.FeatureLowerMaxExtent(), size.FeatureUpperMaxExtent()}) {
        if ((point - start) % axis < 0) start = point;
        if ((point - end) % axis > 0) end = point;
      }
    }
  std::vector<double> diameters = Diameters(row);
  if (IsReversed(row, start, end, number)) {
    std::swap(start, end);
    std::reverse(diameters.begin(), diameters.end());
    axis = -axis;
  }
  std::cout << (isBoss ? "boss" : "hole") << " faces=" << number(FacesOf(row)) << " diameters=";
  const char* comma = "";
  for (double diameter : diameters) {
    std::cout << comma << diameter;
    comma = ",";
  }
  std::cout << " depth=" << start.distance(end) << " through=" << !IsBlind(row) << " axis=" << Text(-axis)
            << " at=" << Text(start - FRPosition()) << std::endl;
}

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

/// No hole goes less than half round, in one piece or several. Where its end does, as at a rounded edge or in a slot
/// that makes room for a screw's head, it is a hole without that end.
AFRList<FRHoleFeature*> RoundWalls(const AFRList<FRHoleFeature*>& walls) {
  WallsByPlace partial;
  for (const FRHoleFeature* wall : walls)
    if (wall->IsPartial()) partial.emplace(PlaceOf(*wall->GetParam()), wall);
  AFRList<FRHoleFeature*> round;
  for (FRHoleFeature* wall : walls)
    if (!wall->IsPartial() || TurnOf(*wall, partial) > FR_PI + FR_RESABS) round.Append(wall);
  return round;
}

FROutcome Chain(AFRList<FRHoleFeature*> round, AFRList<FRHoleChain*>& chains) {
  FRHoleChainerControls controls;
  controls.SetAngleOfWrap(0);  // told already
  return FRHoleChainFeatures(round, chains, controls);
}

/// What one call finds, while it lives.
struct Recognition {
  Recognition(const FRBODY& body, const FRHoleRecognizerControls& recognition) {
    outcome = FRHoleRecognizeFeatures(body, walls, recognition);
    if (outcome.ok()) outcome = Chain(RoundWalls(walls), chains);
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
  const std::vector<double> bores = Diameters(Chains{&hole});
  const bool isSeat = seat > *std::max_element(bores.begin(), bores.end()) + FR_RESABS;
  return common == hole.GetFeatures().Count() && (isSeat ? turn > FR_PI + FR_RESABS : most > 2 * FR_PI - kSlit);
}

/// A corner between rounds goes over into all that is around it; the round tip of a pin only into its wall.
bool IsRoundedOff(const MOD_FACE& wall, const AFREntList<FRFACE>& boss) {
  const std::vector<MOD_COEDGE> border = OuterEdges(wall);
  return std::all_of(border.begin(), border.end(),
                     [](const MOD_COEDGE& coedge) { return FREdgeUtil::IsSmooth(coedge.edge()); }) &&
         std::any_of(border.begin(), border.end(),
                     [&](const MOD_COEDGE& coedge) { return !boss.Contains(coedge.owner_face_partner()); });
}

/// A ring around a bore leans more than it rises, and the wall of a seat looks at its axis where it is sunk.
bool StandsOut(const FRHoleChain& boss) {
  const AFRList<FRHoleFeature*>& walls = boss.GetFeatures();
  AFREntList<FRFACE> all;
  boss.GetFeatureFaces(all, 0);
  const auto rises = [](const FRHoleFeature* wall) {
    const FRHoleParam& size = *wall->GetParam();
    if (Is(*wall, FRHoleFeatureType::Sphere, FRHoleFeatureType::SphereSimplified)) return true;
    const double height = size.FeatureLowerMaxExtent().distance(size.FeatureUpperMaxExtent());
    return height > std::abs(size.GetRadiusAtExtent1() - size.GetRadiusAtExtent2());
  };
  const auto isSunk = [&](const FRHoleFeature* wall) {
    const AFREntList<FRFACE>& faces = wall->GetShellFaces();
    return std::any_of(faces.begin(), faces.end(),
                       [&](const MOD_FACE& face) { return IsRoundedOff(face, all) || SideOfAxis(face) < 0; });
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
  const std::vector<double> rims = Diameters(Chains{&hole});
  return !isStraight && MouthOf(hole).distance(EndOf(hole)) < kFlat * *std::max_element(rims.begin(), rims.end());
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

/// Gives the faces that it named.
AFREntList<FRFACE> PrintRows(const std::vector<Chains>& rows, const Numbering& number) {
  AFREntList<FRFACE> printed;
  for (const Chains& row : rows) {
    const AFREntList<FRFACE> faces = FacesOf(row);
    const auto isInRing = [](const MOD_FACE& face) { return face.is_planar() || IsSideOfFlatRing(face); };
    if (std::all_of(faces.begin(), faces.end(), isInRing)) continue;
    PrintRow(row, number);
    printed.AddUniqueList(faces);
  }
  return printed;
}

/// Most of its border is. A hole may also stand in the floor of a pocket, which is not the hole's.
bool EndsAmong(const MOD_FACE& face, const AFREntList<FRFACE>& others) {
  double among = 0, elsewhere = 0;
  for (const MOD_COEDGE& coedge : OuterEdges(face))
    (others.Contains(coedge.owner_face_partner()) ? among : elsewhere) += coedge.edge().length();
  return !face.is_planar() || among > elsewhere;
}

}  // namespace

FROutcome PrintHoles(const FRBODY& body, const Numbering& number) {
  const RoundFeatures found(body, FRHoleVolumeType::Depression);
  PrintRows(Joined(found.Get()), number);
  return found.Outcome();
}
AFREntList<FRFACE> FacesOfHoles(const FRBODY& body) {
  const RoundFeatures found(body, FRHoleVolumeType::Depression);
  AFREntList<FRFACE> faces;
  for (const FRHoleChain* hole : found.Get()) faces.AddUniqueList(FacesOf({hole}));
  return faces;
}
void PrintOtherHoles(const FRBODY& body, const Numbering& number, const AFREntList<FRFACE>& known) {
  const RoundFeatures found(body, FRHoleVolumeType::Depression);
  std::vector<Chains> others;
  for (const Chains& row : Joined(found.Get())) {
    const AFREntList<FRFACE> faces = FacesOf(row);
    if (Without(faces, known).Count() == faces.Count()) others.push_back(row);
  }
  PrintRows(others, number);
}
AFREntList<FRFACE> PrintBosses(const FRBODY& body, const Numbering& number) {
  const RoundFeatures found(body, FRHoleVolumeType::Protrusion);
  const RoundBosses bosses(Joined(found.Get()));
  AFREntList<FRFACE> known = PrintRows(bosses.standing, number);
  AFRList<FRHoleChain*> steps;
  Chain(bosses.steps, steps);
  known.AddUniqueList(PrintRows(Joined(Chains(steps.begin(), steps.end())), number));
  FRHoleDeleteChains(steps);
  for (const Chains& row : bosses.behindBends)
    if (!known.Contains(FacesOf(row)[0])) known.AddUniqueList(PrintRows({row}, number));
  return known;
}
AFREntList<FRFACE> RemoveHoles(const FRBODY& body) {
  const RoundFeatures found(body, FRHoleVolumeType::Depression);
  AFREntList<FRFACE> faces;
  MOD_BODY rest(body);
  const eFRDeleteFaceOption order = rest.GetSuppressionOrderType();
  rest.SetSuppressionOrderType(eFRDeleteFaceOption::smartOnly);  // a bore with a slit or a groove for a key stays
  for (const Chains& row : Joined(found.Get())) {
    const AFREntList<FRFACE> all = ArePieces(row) ? FacesOf(row) : WithLedges(row);
    for (const FRFACE& face : all)
      if (EndsAmong(face, all)) faces.AddUnique(face);
    Remove(body, all, FRVolumeType::depression);
  }
  rest.SetSuppressionOrderType(order);
  return faces;
}
AFREntList<FRFACE> RemoveRoundBosses(const FRBODY& body, const Numbering& number, const AFREntList<FRFACE>& printed) {
  const RoundFeatures found(body, FRHoleVolumeType::Protrusion);
  const std::vector<Chains> rows = Joined(found.Get());
  AFREntList<FRFACE> faces;
  for (const Chains& row : rows) faces.AddUniqueList(FacesOf(row));
  for (const Chains& row : RoundBosses(rows).standing) {
    const AFREntList<FRFACE> boss = FacesOf(row);
    if (Without(boss, printed).Count() == boss.Count()) PrintRows({row}, number);
    const std::string flats = FlatsIn(boss, number);
    Remove(body, boss, FRVolumeType::protrusion);
    if (!MOD_FACE(boss[0]).is_live()) std::cout << flats << std::flush;  // else they are seen later
  }
  return faces;
}
