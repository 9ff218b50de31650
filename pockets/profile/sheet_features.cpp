#include "pockets/model/attributes.h"
#include "pockets/profile/profile_builder.h"

// Two ways to draw the pockets of a cluster on its sheet. One by one, each pocket gets the largest
// face that its outline leaves it. All together, each face goes to one of the pockets above it.

namespace {

using Faces = AFREntList<FRFACE>;

constexpr double kLeastArea = 100 * FR_RESABS;

bool HasOutline(const FRMcPocketFeature& pocket) {
  const MOD_BODY outline = pocket.GetProfileSheetBody();
  return !outline.isNULL() && std::fabs(outline.face().area(0.01)) >= kLeastArea;
}

FRUtilSheetFeature* GiveSheetFeature(FRMcPocketFeature& pocket, const Faces& faces) {
  auto* const feature = new FRUtilSheetFeature;
  feature->SetFeatureFaces(faces);
  pocket.SetSheetFeature(feature);
  return feature;
}

// ---- one by one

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

double Diagonal(const FRBox& box) {
  return box.low().distance(box.high());
}

/// The largest face that the outline's shadow covers, null when it can't be drawn.
MOD_FACE ImprintOutline(const FRMcPocketFeature& pocket, const FRVector& sweep, MOD_BODY& sheet) {
  MODENT_LIST outline;
  outline.push(pocket.GetProfileSheetBody());
  MILMap<FRBODY, MODENT_LIST> covered;
  mil_modeler->ProjectProfilesAndImprint(outline, sweep, sheet, covered);
  const MODENT_LIST* const faces = covered.Find(pocket.GetProfileSheetBody());
  MOD_FACE largest;
  if (!faces) return largest;
  for (const MOD_FACE face : *faces)
    if (largest.isNULL() || Diagonal(face.get_box()) > Diagonal(largest.get_box())) largest = face;
  return largest;
}

/// Later outlines may divide a pocket's face, and what is left of it may be another one. Boxes
/// count as alike when their diagonals differ by less than a twentieth.
class Imprint {
 public:
  Imprint(FRUtilSheetFeature* feature, const MOD_FACE& face) : m_feature(feature), m_box(face.get_box()) {}

  /// 0 when the face is gone.
  int FindAgain(const MODENT_LIST& sheetFaces) const {
    const FRBox now = MOD_FACE(m_feature->GetFeatureFaces()[0]).get_box();
    if (now == m_box || IsAlike(m_box & now)) return 1;
    for (const MOD_FACE face : sheetFaces) {
      const FRBox box = face.get_box();
      if (!IsAlike(m_box & box) || !IsAlike(box)) continue;
      Faces faces;
      m_feature->SetFeatureFaces(faces.Append(face));
      return 1;
    }
    return 0;
  }

 private:
  bool IsAlike(const FRBox& box) const { return std::fabs(Diagonal(box) - Diagonal(m_box)) < Diagonal(m_box) / 20; }

  FRUtilSheetFeature* m_feature;
  FRBox m_box;
};

// ---- all together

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

int McPocketProfileBuilder::ImprintSweptProfiles(const FRMcPocketCluster::Features& pockets, const FRVector& sweep,
                                                 MOD_BODY& sheet, SheetFeatures& made) const {
  std::vector<Imprint> imprints;
  for (FRMcPocketFeature* pocket : pockets) {
    if (!pocket || !MayReachNeighbours(*pocket) || !HasOutline(*pocket)) continue;
    const MOD_FACE face = ImprintOutline(*pocket, sweep, sheet);
    if (face.isNULL()) continue;
    Faces faces;
    made.Append(GiveSheetFeature(*pocket, faces.Append(face)));
    imprints.emplace_back(pocket->GetSheetFeature(), face);
  }
  MODENT_LIST faces;
  sheet.all_faces(faces);
  return std::all_of(imprints.begin(), imprints.end(), [&](const Imprint& i) { return i.FindAgain(faces); });
}

/// Blind pockets take faces from passages, later ones from earlier ones, and earlier passages from
/// later ones.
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
  MILMap<FRBODY, MODENT_LIST> covered;
  mil_modeler->ProjectProfilesAndImprint(outlines, sweep, sheet, covered);

  std::vector<FRMcPocketFeature*> claimants(passages.rbegin(), passages.rend());
  claimants.insert(claimants.end(), blind.begin(), blind.end());
  FRMap<FRFACE, FRUtilSheetFeature*> owners;
  for (FRMcPocketFeature* pocket : claimants) {
    FRUtilSheetFeature* const feature = GiveSheetFeature(*pocket, {});
    made.Append(feature);
    const MODENT_LIST* const faces = covered.Find(pocket->GetProfileSheetBody());
    if (!faces) continue;
    Faces shadow, border;
    for (const MOD_FACE face : *faces) shadow.AddUnique(face);
    FRRegion(shadow).GetBoundaryFaces(border);
    for (const FRFACE& face : border) owners[face] = feature;
  }
  for (const auto& [face, owner] : owners) owner->AddFeatureFace(face);
}
