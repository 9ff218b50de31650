/*
 * Sorts sheets and face groups by depth, gathers the faces of groups and makes a sheet from a
 * filled region. The sheet copies the region's lists, so the region may go afterwards, and the
 * caller's list receives the sheet as a plain pointer.
 */
#include "pockets/setup/view.h"

// How the levels of a view along a set-up direction are ordered, and how a candidate becomes one.

namespace {

bool IsZero(double depth) {
  return std::fabs(depth) < FR_RESABS;
}

/// No depth first, then the deepest.
int CompareDepths(double a, double b) {
  // A negative answer puts b first: 5 against 12 gives -1, so 12 leads; 5 against 0 gives -1 too;
  // 0 against 12 gives 1 and stays ahead.
  if (IsZero(b) && b < a + FR_RESABS) return -1;
  if (b <= a + FR_RESABS) return 1;
  return IsZero(a) ? 1 : -1;
}

void Append(const AFREntList<FRFACE>& more, AFREntList<FRFACE>& faces) {
  faces.AddList(more);
}

}  // namespace

int CompareSheetsByDepth(McPocketSheetFeature* const& a, McPocketSheetFeature* const& b) {
  if (!a || !b) return 1;
  // At equal depth the lower number goes first, which is the sheet made earlier.
  if (IsZero(a->Depth - b->Depth)) return a->Id > b->Id ? -1 : 1;
  return CompareDepths(a->Depth, b->Depth);
}

int CompareSheetRecordsByDepth(McPocketVisibleFaceGroup* const& a, McPocketVisibleFaceGroup* const& b) {
  return a && b ? CompareDepths(a->Depth, b->Depth) : 1;
}

void MergeFaceLists(const McPocketFaceGroups& groups, AFREntList<FRFACE>& faces) {
  faces.Clear();
  for (const McPocketVisibleFaceGroup* group : groups)
    if (group) Append(group->Faces, faces);
}

void MergeSheetFaceLists(const McPocketFaceGroups& groups, AFREntList<FRFACE>& faces) {
  faces.Clear();
  for (const McPocketVisibleFaceGroup* group : groups)
    if (group) Append(group->ModelFaces, faces);
}

int HasShallowerNeighbour(const McPocketVisibleFaceGroup* group) {
  if (!group || group->Depth == 0.0) return 0;
  for (const McPocketVisibleEdgeGroup* edges : group->EdgeGroups) {
    const McPocketVisibleFaceGroup* upper = edges ? edges->UpperGroup : nullptr;
    // Openings don't count: a group at 12 beside one at 5 gives 1, beside one at 0 alone it gives
    // 0.
    if (upper && upper->Depth != 0.0 && upper->Depth < group->Depth - FR_RESABS) return 1;
  }
  return 0;
}

int CreateSheetFeature(McPocketSheetRegion* region, AFRList<McPocketSheetFeature*>& sheets) {
  if (!region) return 0;
  auto sheet = std::make_unique<McPocketSheetFeature>();
  sheet->Kind = region->Kind;
  sheet->Direction = region->Direction;
  sheet->Depth = region->Group ? region->Group->Depth : 0.0;
  sheet->HasFloorFillets = region->HasFloorFillets;
  sheet->CliffFlag = region->CliffFlag;
  sheet->WallEdgeGroups = region->WallEdgeGroups;
  sheet->OtherEdgeGroups = region->OtherEdgeGroups;
  sheet->SharedEndFaces = region->SharedEndFaces;
  sheet->FloorGroups = region->FloorGroups;
  sheet->SupportGroups = region->SupportGroups;
  sheet->FloorFilletGroups = region->FloorFilletGroups;
  sheet->SupportFilletGroups = region->SupportFilletGroups;
  if (region->Kind == kRaised) {
    // What stands inside a level is the floor here, and the level around it the support.
    std::swap(sheet->FloorGroups, sheet->SupportGroups);
    std::swap(sheet->FloorFilletGroups, sheet->SupportFilletGroups);
    // Without a first group there is no depth to take; the unfinished sheet is freed on return and
    // the list stays as it was.
    if (!sheet->FloorGroups[0]) return 0;
    // Replaces the depth of the level around: a boss at 5 in a floor at 12 gets 5.
    sheet->Depth = sheet->FloorGroups[0]->Depth;
  }
  sheet->Id = sheets.Count() + 1;
  sheets.Append(sheet.release());
  return 1;
}
