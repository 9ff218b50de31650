#include "modeler/booleans/narrow_face.h"
#include "pockets/model/attributes.h"
#include "pockets/model/clustering.h"
#include "pockets/profile/profile_builder.h"

// Two ways to share out the sheet of a cluster among its pockets, once their outlines are drawn on it.
// Mostly each pocket gets one face, the largest that is left to it. When pockets are recognised by
// their edges, all faces are given away.

namespace {

using Faces = AFREntList<FRFACE>;

constexpr double kSameArea = 1 + 1e-6;

double AreaOfOutline(const FRMcPocketFeature& pocket) {
  return std::fabs(MOD_BODY(pocket.GetProfileSheetBody()).face().area(0.01));
}

bool HasOutline(const FRMcPocketFeature& pocket) {
  const MOD_FACE outline = MOD_BODY(pocket.GetProfileSheetBody()).face();
  return !outline.isNULL() && !IsNarrow(outline);
}

using Covered = MILMap<FRBODY, MODENT_LIST>;

Faces FacesUnder(const FRMcPocketFeature& pocket, const Covered& covered) {
  Faces faces;
  if (const MODENT_LIST* const list = covered.Find(pocket.GetProfileSheetBody()))
    for (const MOD_FACE face : *list) faces.AddUnique(face);
  return faces;
}

FRUtilSheetFeature* GiveSheetFeature(FRMcPocketFeature& pocket, const Faces& faces) {
  auto* const feature = new FRUtilSheetFeature;
  feature->SetFeatureFaces(faces);
  pocket.SetSheetFeature(feature);
  return feature;
}

// ---- one face each

/// Whether the part's surface goes straight on where the pocket's own wall ends.
bool GoesOn(const MOD_FACE& wall, const Faces& walls) {
  MODENT_LIST coedges;
  FRFaceUtil::GetAllCoedges(wall, &coedges, nullptr);
  return std::any_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
    return FREdgeUtil::GetMidConvexity(coedge.edge()) == mil_ed_convexity::smooth &&
           !walls.Contains(coedge.owner_face_partner());
  });
}

/// A closed pocket that opens in one face is bounded by its own walls, whatever lies around it.
bool MayReachNeighbours(const FRMcPocketFeature& pocket) {
  if (pocket.GetType() == FRMcFeatureType::Island) return false;
  if (pocket.GetSharedShellFaces().Count() > 0) return true;
  Faces open;
  pocket.GetVirtualFaces(open);
  if (!pocket.GetExtrusionFlag()) return false;
  const Faces& walls = pocket.GetCreatedShellFaces();
  return pocket.GetSharedEndFaces2().Count() != 1 || open.Count() > 0 ||
         std::any_of(walls.begin(), walls.end(), [&](const FRFACE& wall) { return GoesOn(wall, walls); });
}

/// For each face of the sheet, the area of the smallest outline above it.
FRMap<FRFACE, double> SmallestOutlines(const FRMcPocketCluster::Features& pockets, const Covered& covered) {
  FRMap<FRFACE, double> smallest;
  for (const FRMcPocketFeature* pocket : pockets) {
    const double area = AreaOfOutline(*pocket);
    for (const FRFACE& face : FacesUnder(*pocket, covered)) {
      double& known = smallest[face];
      if (known == 0 || area < known) known = area;
    }
  }
  return smallest;
}

double SizeOf(const MOD_FACE& face) {
  const FRBox box = face.get_box();
  return box.low().distance(box.high());
}

/// A face under several outlines is left to the smallest, since pockets stand in one another; of equal
/// ones each may have it. Null for a pocket that nothing is left to.
FRFACE LargestOwnFace(const FRMcPocketFeature& pocket, const Covered& covered, FRMap<FRFACE, double>& smallest) {
  const double area = AreaOfOutline(pocket);
  FRFACE largest;
  for (const FRFACE& face : FacesUnder(pocket, covered)) {
    if (area < smallest[face] * kSameArea && (largest.isNULL() || SizeOf(face) > SizeOf(largest))) largest = face;
  }
  return largest;
}

// ---- all faces

/// Pockets that stand in another pocket of their axis, and those that rest on nothing.
bool TouchesNeighbours(const FRMcPocketFeature& pocket) {
  const FRMcPocketFeature::Faces& supports = pocket.GetSharedEndFaces2();
  return supports.Count() == 0 || std::any_of(supports.begin(), supports.end(), [&](const FRFACE& support) {
           const FRMcPocketFeature* const below = OwningPocket(support);
           return below && AxisOf(*below) == AxisOf(pocket);
         });
}

bool IsPassage(const FRMcPocketFeature& pocket) {
  return pocket.GetType() == FRMcFeatureType::Through || pocket.GetType() == FRMcFeatureType::Ring;
}

}  // namespace

/// 0 when the outlines can't be drawn.
int McPocketProfileBuilder::ImprintSweptProfiles(const Pockets& pockets, const FRVector& sweep, MOD_BODY& sheet,
                                                 SheetFeatures& made) const {
  Pockets drawn;
  MODENT_LIST outlines;
  for (FRMcPocketFeature* pocket : pockets) {
    if (!pocket || !MayReachNeighbours(*pocket) || !HasOutline(*pocket)) continue;
    drawn.Append(pocket);
    outlines.push(pocket->GetProfileSheetBody());
  }
  Covered covered;
  if (drawn.Count() > 0 && !mil_modeler->ProjectProfilesAndImprint(outlines, sweep, sheet, covered)) return 0;

  FRMap<FRFACE, double> smallest = SmallestOutlines(drawn, covered);
  for (FRMcPocketFeature* pocket : drawn) {
    const FRFACE face = LargestOwnFace(*pocket, covered, smallest);
    Faces faces;
    if (!face.isNULL()) made.Append(GiveSheetFeature(*pocket, faces.Append(face)));
  }
  return 1;
}

/// Pockets take faces from bare floors, and from larger pockets, in which they stand. Of equal ones blind
/// pockets take them from passages, later ones from earlier ones, and earlier passages from later ones.
void McPocketProfileBuilder::ProjectProfiles(const FRMcPocketCluster::Features& pockets, const FRVector& sweep,
                                             MOD_BODY& sheet, SheetFeatures& made) const {
  std::vector<FRMcPocketFeature*> passages, blind;
  MODENT_LIST outlines;
  for (FRMcPocketFeature* pocket : pockets) {
    if (!pocket || pocket->GetType() == FRMcFeatureType::Island || !TouchesNeighbours(*pocket) || !HasOutline(*pocket))
      continue;
    (IsPassage(*pocket) ? passages : blind).push_back(pocket);
    outlines.push(pocket->GetProfileSheetBody());
  }
  Covered covered;
  mil_modeler->ProjectProfilesAndImprint(outlines, sweep, sheet, covered);

  std::vector<FRMcPocketFeature*> claimants(passages.rbegin(), passages.rend());
  claimants.insert(claimants.end(), blind.begin(), blind.end());
  std::stable_sort(claimants.begin(), claimants.end(), [](const auto* a, const auto* b) {
    if (IsBareFloor(*a) != IsBareFloor(*b)) return IsBareFloor(*a);
    return AreaOfOutline(*a) > AreaOfOutline(*b) * kSameArea;
  });
  FRMap<FRFACE, FRUtilSheetFeature*> owners;
  for (FRMcPocketFeature* pocket : claimants) {
    FRUtilSheetFeature* const feature = GiveSheetFeature(*pocket, {});
    made.Append(feature);
    Faces border;
    FRRegion(FacesUnder(*pocket, covered)).GetBoundaryFaces(border);
    for (const FRFACE& face : border) owners[face] = feature;
  }
  for (const auto& [face, owner] : owners) owner->AddFeatureFace(face);
}
