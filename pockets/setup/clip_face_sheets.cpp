#include <algorithm>
#include <limits>
#include <unordered_set>

#include "pockets/setup/hidden_sheets.h"
#include "pockets/setup/line_of_sight.h"
#include "pockets/setup/sheet_builder.h"

// Hides what lies behind something else. The borders of all faces are drawn on the reference
// plane at once; in each region between them one face shows, which a look through any of its
// points tells. Faces that show nowhere are then left out of the drawing, as their borders would
// cut the regions of others into pieces.

McPocketFaceSheet* SeenAt(const FRPosition& point, const McPocketReferencePlane& plane,
                          const McPocketFaceSheets& sheets) {
  McPocketLineOfSight sight(point, plane);
  McPocketFaceSheet* seen = nullptr;
  double nearest = std::numeric_limits<double>::infinity();
  for (const auto& sheet : sheets) {
    if (sheet->Depth > nearest || !(sheet->SheetBox >> point)) continue;
    const double depth = sight.DepthOf(sheet->Face, nearest);
    if (depth >= nearest - FR_RESABS) continue;
    nearest = depth;
    seen = sheet.get();
  }
  return seen;
}

McPocketFaceSheets McPocketSheetBuilder::ClipFaceSheets(McPocketFaceSheets sheets, MOD_BODY& reference) const {
  DropHiddenSheets(m_plane, sheets);
  MOD_BODY blank = reference.copy();
  ImprintBorders(sheets, reference);
  std::unordered_set<const McPocketFaceSheet*> seen;
  for (const MOD_FACE region : RegionsOf(reference)) seen.insert(SeenAt(region.getPointOnFace(), m_plane, sheets));
  const auto hidden = std::remove_if(sheets.begin(), sheets.end(), [&](const auto& s) { return !seen.count(s.get()); });
  if (hidden == sheets.end()) {
    blank.delete_body();
    return sheets;
  }
  sheets.erase(hidden, sheets.end());
  reference.delete_body();
  reference = blank;
  ImprintBorders(sheets, reference);
  return sheets;
}
