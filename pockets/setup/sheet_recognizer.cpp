/*
 * Turns the faces that show along a set-up direction into sheets. A view is built from a plane
 * beyond the body, fillets among the visible faces are marked, and the candidates then become
 * sheets one by one. The marks have to come first, since the steps that collect what borders a
 * region find fillets by them; they stay on the body until the recognizer goes. Groups used up by
 * raised sheets are remembered across candidates, so the order of these matters.
 */
#include "pockets/setup/sheet_recognizer.h"

#include <algorithm>
#include <tuple>

#include "pockets/pool/fillet_marking.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/setup/sheet_builder.h"
#include "pockets/setup/view.h"

namespace {

FRUnitVector SetupOf(const FRMcPocketRecognitionOptions& options) {
  double setup[3];
  options.GetSetup(setup);
  return FRUnitVector(setup);
}

using Regions = std::vector<std::unique_ptr<McPocketSheetRegion>>;

/// A candidate for each group across the direction: those at no depth first, then those below
/// another level, so that what rises inside them is known before its own turn comes; the deepest first.
Regions CreateRegions(const McPocketFaceGroups& groups, const FRUnitVector& setup) {
  Regions regions;
  for (McPocketVisibleFaceGroup* group : groups) {
    if (!group->IsNormalPlane) continue;
    auto region = std::make_unique<McPocketSheetRegion>();
    region->Group = group;
    region->Direction = setup;
    region->Kind = group->Depth != 0.0 ? kLevel : kOpening;
    region->ShallowerNeighbour = HasShallowerNeighbour(group);
    regions.push_back(std::move(region));
  }
  // False sorts before true, and the negated depth puts the deepest first: an opening at 0 and
  // levels at 5, 8 and 12, the last two with a shallower neighbour, come out as 0, 12, 8, 5.
  const auto rank = [](const auto& region) {
    return std::make_tuple(region->Kind != kOpening, !region->ShallowerNeighbour, -region->Group->Depth);
  };
  std::stable_sort(regions.begin(), regions.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
  return regions;
}

}  // namespace

McPocketSheetRegion::~McPocketSheetRegion() {
  for (FRBoundary* boundary : InnerBoundaries) delete boundary;
}

McPocketSheetRecognizer::~McPocketSheetRecognizer() {
  RemoveFilletFaceTags(m_body);
}

int McPocketSheetRecognizer::Recognize(const FRBODY& body, const AFREntList<FRFACE>& faces,
                                       AFRList<McPocketSheetFeature*>& sheets,
                                       std::unique_ptr<McPocketVisibilityModel>& view) {
  sheets.Clear();
  m_body = body;
  view = CreateVisibilityModel(faces);
  if (!view || !view->FaceGroups.Count()) return 0;
  TagFillets(view->FaceGroups);
  RecognizeSheets(*view, sheets);
  return 1;
}

/// Looks from a plane well beyond the body.
std::unique_ptr<McPocketVisibilityModel> McPocketSheetRecognizer::CreateVisibilityModel(
    const AFREntList<FRFACE>& faces) const {
  constexpr double kClearance = 1.1;  // of the body's extent
  const FRBox box = m_body.get_box();
  const FRUnitVector back = -SetupOf(m_options);
  // Starts at the box corner farthest against the set-up direction; with an extent of 40 along it,
  // the plane stands 44 beyond that corner.
  const FRPosition beyond =
      GetFarthestPointOnBoxAlongDirection(box, back) + back * (kClearance * (box % back).length());
  return McPocketSheetBuilder({beyond, back}).ComputeVisibility(m_body, faces);
}

void McPocketSheetRecognizer::TagFillets(const FaceGroups& groups) const {
  AFREntList<FRFACE> faces;
  MergeSheetFaceLists(groups, faces);
  MarkFilletsOnFaces(faces, m_options);
}

void McPocketSheetRecognizer::RecognizeSheets(const McPocketVisibilityModel& view, Sheets& sheets) {
  for (const auto& region : CreateRegions(view.FaceGroups, SetupOf(m_options))) {
    if (region->Kind == kLevel) {
      ProcessLevelRegion(*region, sheets);
      continue;
    }
    region->FloorGroups.Append(region->Group);
    CollectWallEdgeGroups(*region);
    CollectSupportGroups(*region);
    CollectSharedEndFaces(*region);
    CreateSheetFeature(region.get(), sheets);
  }
}

void McPocketSheetRecognizer::ProcessLevelRegion(McPocketSheetRegion& region, Sheets& sheets) {
  // The top of a boss at 5 in a floor at 12 may stand as a raised sheet since the floor had its
  // turn, and must not become a level as well.
  if (!region.ShallowerNeighbour && m_processed.Contains(region.Group)) return;
  region.FloorGroups.Append(region.Group);
  AFRList<FRBoundary*> enclosing;
  BuildRegionBoundaries(region.FloorGroups, region.InnerBoundaries, enclosing);
  if (!enclosing.Count()) return;
  // Copied before the list is freed, as these boundaries end with this method; the inner ones stay
  // with the region, whose destructor deletes them.
  region.Boundary = *enclosing[0];
  for (FRBoundary* boundary : enclosing) delete boundary;

  CollectFloorFilletGroups(region);
  ComputeOuterBoundary(region);
  CollectWallEdgeGroups(region);
  CollectSupportGroups(region);
  ProcessInnerBoundaries(region, sheets);
  CreateSheetFeature(&region, sheets);
}

/// What rises inside a level becomes a sheet of its own, ahead of the level's.
void McPocketSheetRecognizer::ProcessInnerBoundaries(const McPocketSheetRegion& region, Sheets& sheets) {
  if (!region.ShallowerNeighbour) return;
  for (const FRBoundary* boundary : region.InnerBoundaries) {
    // While this is built, the level counts as the floor and what stands inside it as the support.
    // CreateSheetFeature swaps the two at the end, which is why the support groups are the ones
    // noted as processed.
    McPocketSheetRegion raised;
    raised.Group = region.Group;
    raised.Direction = region.Direction;
    raised.Kind = kRaised;
    raised.Boundary = *boundary;
    raised.FloorGroups.Append(region.Group);
    if (!IsRaisedBoundary(raised)) continue;
    CollectFloorFilletGroups(raised);
    ComputeOuterBoundary(raised);
    CollectWallEdgeGroups(raised);
    CollectSupportGroups(raised);
    m_processed.AddUniqueList(raised.SupportGroups);
    CreateSheetFeature(&raised, sheets);
  }
}
