#include "pockets/setup/sheet_tree.h"

#include "pockets/setup/view.h"

namespace {

using FaceGroups = AFRList<McPocketVisibleFaceGroup*>;

bool Meet(const FaceGroups& a, const FaceGroups& b) {
  for (McPocketVisibleFaceGroup* group : a)
    if (b.Contains(group)) return true;
  return false;
}

/// Whether the sheet opens onto the other's floor, and not the other way as well.
bool IsParent(const McPocketSheetFeature& sheet, const McPocketSheetFeature& other) {
  return other.Kind != kOpening && Meet(sheet.SupportGroups, other.FloorGroups) &&
         !Meet(other.SupportGroups, sheet.FloorGroups);
}

void Link(McPocketSheetFeature* parent, McPocketSheetFeature* child) {
  child->AddParentFeature(parent);
  parent->AddChildFeature(child);
}

}  // namespace

int McPocketSheetTree::Build(AFRList<McPocketSheetFeature*>& sheets) {
  if (sheets.Count() < 2) return 1;
  for (McPocketSheetFeature* sheet : sheets)
    for (McPocketVisibleFaceGroup* group : sheet->FloorGroups) m_sheetOfFloor[group] = sheet;
  LinkParents(sheets);
  sheets.Sort(CompareSheetsByDepth);
  LinkRemaining(sheets);
  sheets = OrderChildrenFirst(sheets);
  return 1;
}

/// The sheets on whose floors this one opens.
McPocketSheetTree::Sheets McPocketSheetTree::CollectCandidates(const McPocketSheetFeature& sheet) const {
  Sheets candidates;
  for (McPocketVisibleFaceGroup* group : sheet.SupportGroups)
    if (McPocketSheetFeature* const* const owner = m_sheetOfFloor.Find(group)) candidates.AddUnique(*owner);
  return candidates;
}

void McPocketSheetTree::LinkParents(const Sheets& sheets) const {
  for (McPocketSheetFeature* sheet : sheets)
    for (McPocketSheetFeature* candidate : CollectCandidates(*sheet))
      if (IsParent(*sheet, *candidate)) Link(candidate, sheet);
}

/// Sheets that open onto each other: the deeper one, which comes first now, becomes the child.
void McPocketSheetTree::LinkRemaining(const Sheets& sheets) const {
  for (McPocketSheetFeature* sheet : sheets)
    for (McPocketSheetFeature* candidate : CollectCandidates(*sheet))
      if (!sheet->ChildFeatures.Contains(candidate)) Link(candidate, sheet);
}

/// Takes sheets whose children are all placed, sweep by sweep. Those on a circle of links, and what
/// lies above them, come last.
McPocketSheetTree::Sheets McPocketSheetTree::OrderChildrenFirst(const Sheets& sheets) {
  FRMap<McPocketSheetFeature*, int> childrenLeft;
  for (McPocketSheetFeature* sheet : sheets) childrenLeft[sheet] = sheet->ChildFeatures.Count();
  Sheets ordered, open = sheets;
  while (open.Count()) {
    Sheets next;
    for (McPocketSheetFeature* sheet : open) {
      if (childrenLeft[sheet]) {
        next.Append(sheet);
        continue;
      }
      ordered.Append(sheet);
      for (McPocketSheetFeature* parent : sheet->ParentFeatures) --childrenLeft[parent];
    }
    if (next.Count() == open.Count()) return ordered.AddList(next);
    open = next;
  }
  return ordered;
}
