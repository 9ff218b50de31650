#include <algorithm>

#include "../print.h"
#include "round_bosses.h"
#include "round_features.h"

namespace {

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
    const bool standsOnFirst = AnyOf(first, isFoot);
    if (standsOnFirst != AnyOf(last, isFoot)) return standsOnFirst;
  }
  const std::vector<double> diameters = Diameters(row);
  return !IsBlind(row) && diameters.front() == diameters.back() && number.ComesFirst(last, first);
}

/// Of a slot in the top of a boss: its walls lead up to that.
bool IsFloorBelow(const AFREntList<FRFACE>& boss, const MOD_FACE& floor) {
  const auto isTop = [&](const MOD_COEDGE& rim) {
    const MOD_FACE top = rim.owner_face_partner();
    return top != floor && !IsHollowCorner(rim) && boss.Contains(top) && LooksTo(floor.planar_normal(), top);
  };
  return floor.is_planar() && AnyOf(OuterEdges(floor), [&](const MOD_COEDGE& foot) {
           return IsHollowCorner(foot) && !boss.Contains(foot.owner_face_partner()) &&
                  AnyOf(OuterEdges(foot.owner_face_partner()), isTop);
         });
}

/// With their sides.
Faces GroovesAround(const Chains& boss) {
  Faces grooves;
  for (const FRHoleChain* chain : boss)
    for (const FRHoleFeature* wall : chain->GetFeatures()) {
      if (!IsGroove(*wall)) continue;
      for (const MOD_FACE bottom : wall->GetShellFaces()) {
        grooves.AddUnique(bottom);
        for (const MOD_COEDGE& edge : OuterEdges(bottom))
          if (IsHollowCorner(edge)) grooves.AddUnique(edge.owner_face_partner());
      }
    }
  return grooves;
}

/// As people name it: slots and flats that are cut into a boss keep their floors, and grooves all of their faces.
AFREntList<FRFACE> NamedFacesOf(const Chains& row) {
  const AFREntList<FRFACE> faces = FacesOf(row);
  if (row.front()->GetVolumeType() == FRHoleVolumeType::Depression) return faces;
  AFREntList<FRFACE> own;
  for (const FRFACE& face : Without(faces, GroovesAround(row)))
    if (!IsFloorBelow(faces, face)) own.Append(face);
  return own;
}

void PrintRow(const Chains& row, const Part& part) {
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
  if (IsReversed(row, start, end, part.number)) {
    std::swap(start, end);
    std::reverse(diameters.begin(), diameters.end());
    axis = -axis;
  }
  const AFREntList<FRFACE> faces = NamedFacesOf(row);
  part.Print(isBoss ? "boss" : "hole", isBoss ? part.FacesToTakeOff(faces) : part.FacesOfHole(faces),
             Word("diameters", diameters) + Word("depth", start.distance(end)) + Word("through", !IsBlind(row)) +
                 Word("axis", -axis) + Word("at", start - FRPosition()));
}

/// Gives the faces that it named.
AFREntList<FRFACE> PrintRows(const std::vector<Chains>& rows, const Part& part) {
  AFREntList<FRFACE> printed;
  for (const Chains& row : rows) {
    const AFREntList<FRFACE> faces = FacesOf(row);
    const auto isInRing = [](const MOD_FACE& face) { return face.is_planar() || IsSideOfFlatRing(face); };
    if (AllOf(faces, isInRing)) continue;
    PrintRow(row, part);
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

AFREntList<FRFACE> ThoseEndingAmong(const AFREntList<FRFACE>& others, const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> chosen;
  for (const FRFACE& face : faces)
    if (EndsAmong(face, others)) chosen.Append(face);
  return chosen;
}

/// Straight pieces between bends are one hole, which has no depth along an axis. Gives the other rows.
std::vector<Chains> PrintBentBores(const std::vector<Chains>& rows, const Part& part) {
  std::vector<Chains> straight;
  AFREntList<FRFACE> printed;
  for (const Chains& row : rows) {
    const AFREntList<FRFACE> own = FacesOf(row), all = BehindBends(row);
    if (printed.Contains(own[0])) continue;
    Chains pieces;
    for (const Chains& other : all.Count() > own.Count() ? rows : std::vector<Chains>())
      if (all.Contains(FacesOf(other)[0])) pieces.push_back(other.back());
    if (pieces.size() < 2) {
      straight.push_back(row);
      continue;
    }
    const bool isBlind =
        AnyOf(pieces, [](const FRHoleChain* piece) { return piece->GetChainType() != FRChainType::Through; });
    part.Print("hole", all, Word("diameters", WidthOf(row)) + Word("through", !isBlind));
    printed.AddUniqueList(all);
  }
  return straight;
}

}  // namespace

FROutcome PrintHoles(Part& part) {
  const RoundFeatures found(part.body, FRHoleVolumeType::Depression);
  PrintRows(PrintBentBores(Joined(found.Get()), part), part);
  return found.Outcome();
}

AFREntList<FRFACE> FacesOfHoles(const FRBODY& body) {
  const RoundFeatures found(body, FRHoleVolumeType::Depression);
  AFREntList<FRFACE> faces;
  for (const FRHoleChain* hole : found.Get()) faces.AddUniqueList(FacesOf({hole}));
  return faces;
}

void PrintOtherHoles(const Part& part, const AFREntList<FRFACE>& known) {
  const RoundFeatures found(part.body, FRHoleVolumeType::Depression);
  std::vector<Chains> others;
  for (const Chains& row : Joined(found.Get())) {
    const AFREntList<FRFACE> faces = FacesOf(row);
    if (Without(faces, known).Count() == faces.Count()) others.push_back(row);
  }
  PrintRows(others, part);
}

AFREntList<FRFACE> BoresAroundOthers(const FRBODY& body) {
  AFREntList<FRFACE> bores;
  for (const MOD_FACE& wall : FacesOn(body))
    if (SideOfAxis(wall) < 0 && AnyOf(EdgesOf(wall), IsHollowCorner)) bores.Append(wall);
  return bores;
}

void PrintBaredBores(Part& part, const AFREntList<FRFACE>& bores) {
  const AFREntList<FRFACE> bare = Those(bores, [&](const MOD_FACE& wall) {
    return wall.is_live() && !part.known.Contains(wall) && NoneOf(EdgesOf(wall), IsHollowCorner);
  });
  if (bare.Count() == 0) return;
  const RoundFeatures found(part.body, FRHoleVolumeType::Depression);
  for (const Chains& row : Joined(found.Get())) {
    const AFREntList<FRFACE> bore = FacesOf(row);
    if (IsBlind(row) || Without(bore, bare).Count() > 0) continue;
    part.known.AddUniqueList(PrintRows({row}, part));
    part.Fill(bore);
  }
}

void PrintBosses(Part& part) {
  const RoundFeatures found(part.body, FRHoleVolumeType::Protrusion);
  const RoundBosses bosses(Joined(found.Get()), part.blends);
  AFREntList<FRFACE> known = PrintRows(bosses.standing, part);
  AFRList<FRHoleChain*> steps;
  ChainWalls(bosses.steps, steps);
  known.AddUniqueList(PrintRows(Joined(Chains(steps.begin(), steps.end())), part));
  FRHoleDeleteChains(steps);
  for (const Chains& row : bosses.behindBends)
    if (!known.Contains(FacesOf(row)[0])) known.AddUniqueList(PrintRows({row}, part));
  part.known.AddUniqueList(known);
}

/// Another hole ends in it.
bool IsCrossed(const AFREntList<FRFACE>& hole) {
  return AnyOf(FacesBeyond(EdgesOf(hole), IsSharpEdge),
               [&](const MOD_FACE& wall) { return SideOfAxis(wall) < 0 && !hole.Contains(wall); });
}

void RemoveHoles(Part& part) {
  const RoundFeatures found(part.body, FRHoleVolumeType::Depression);
  MOD_BODY& rest = part.body;
  const eFRDeleteFaceOption order = rest.GetSuppressionOrderType();
  rest.SetSuppressionOrderType(eFRDeleteFaceOption::smartOnly);  // a bore with a slit or a groove for a key stays
  std::vector<AFREntList<FRFACE>> crossed;
  for (const Chains& row : Joined(found.Get())) {
    const AFREntList<FRFACE> own = FacesOf(row), all = ArePieces(row) ? own : WithLedges(row);
    const AFREntList<FRFACE> ledges = ThoseEndingAmong(all, Without(all, own));
    part.known.AddUniqueList(ThoseEndingAmong(all, own));
    // If the hole stays, what stands in it is looked at later, with the hollows in that.
    if (part.Fill(all))
      part.known.AddUniqueList(ledges);
    else if (row.size() > 1 && !ArePieces(row))
      for (const FRHoleChain* piece : row) part.Fill(WithLedges({piece}));
    else if (IsCrossed(all))
      crossed.push_back(all);
  }
  for (const AFREntList<FRFACE>& hole : crossed) part.Fill(hole);  // without those that ended in it
  rest.SetSuppressionOrderType(order);
}

void RemoveRoundBosses(Part& part) {
  const RoundFeatures found(part.body, FRHoleVolumeType::Protrusion);
  const std::vector<Chains> rows = Joined(found.Get());
  const Faces printed = part.known;
  for (const Chains& row : rows) part.known.AddUniqueList(FacesOf(row));
  for (const Chains& row : RoundBosses(rows, part.blends).standing) {
    const AFREntList<FRFACE> boss = FacesOf(row);
    const auto isPrinted = [&](const MOD_FACE& wall) { return !wall.is_planar() && printed.Contains(wall); };
    if (NoneOf(boss, isPrinted)) PrintRows({row}, part);  // ribs had parted it
    const std::vector<Feature> flats = FlatsIn(boss, part.number);
    part.TakeOff(boss);
    if (!MOD_FACE(boss[0]).is_live()) part.Print(flats);  // else they are seen later
  }
}
