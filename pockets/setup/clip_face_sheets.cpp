#include <algorithm>
#include <unordered_set>

#include "fr/topology.h"
#include "pockets/setup/hidden_sheets.h"
#include "pockets/setup/line_of_sight.h"
#include "pockets/setup/sheet_builder.h"
#include "pockets/setup/silhouette.h"

// Hides what lies behind something else. The borders of all faces are drawn on the reference
// plane at once; in each region between them one face shows, which a look through any of its
// points tells. Faces that show nowhere are then left out of the drawing, since their borders would cut
// the regions of others into pieces.

namespace {

/// Draws as much as the modeler can take: a line that it stumbles over stays out alone.
void Draw(const MODENT_LIST& lines, MOD_BODY& reference) {
  if (mil_modeler->ImprintEdgesNormalToBody(lines, reference) || lines.num_ents() < 2) return;
  MODENT_LIST halves[2];
  for (int i = 0; i < lines.num_ents(); ++i) halves[2 * i / lines.num_ents()].push(lines[i]);
  for (const MODENT_LIST& half : halves) Draw(half, reference);
}

}  // namespace

MOD_FACE RegionAround(const MOD_BODY& reference) {
  MODENT_LIST faces;
  reference.all_faces(faces);
  const FRBox whole = reference.get_box();
  for (const MOD_FACE face : faces)
    if (face.get_box() == whole) return face;
  return MOD_FACE();
}

MODENT_LIST RegionsOf(const MOD_BODY& reference) {
  MODENT_LIST regions;
  reference.all_faces(regions);
  return regions.remove(RegionAround(reference)) ? regions : MODENT_LIST();
}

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

MOD_BODY McPocketSheetBuilder::MakePlaneSheet(FRBox box) const {
  MOD_SURFACE plane;
  MOD_BODY whole, cut;
  FRParBox range;
  if (mil_modeler->CreatePlaneSurface(m_plane.Position, m_plane.Direction, plane) && plane.getUVRange(range) &&
      mil_modeler->CreateSheetFromSurface(plane, range, whole))
    FRSheetUtil::GetBoxSheetIntersection(box, whole, cut);
  whole.delete_body();
  plane.delete_surf();
  return cut;
}

/// Draws the borders of the faces, and the lines along which they turn away.
void McPocketSheetBuilder::ImprintBorders(const McPocketFaceSheets& sheets, MOD_BODY& reference) const {
  std::vector<MOD_BODY> lines;
  MODENT_LIST edges;
  const auto add = [&](const auto& entity) {
    MODENT_LIST more;
    entity.all_edges(more);
    edges.add(more);
  };
  for (const auto& sheet : sheets) {
    add(MOD_FACE(sheet->Face));
    if (sheet->Kind != McPocketFaceSheetKind::Box || DrawSilhouette(sheet->Face, m_plane.Direction, lines)) continue;
    FRBox frame = sheet->SheetBox;
    lines.push_back(MakePlaneSheet(frame.expand(2 * FR_RESABS)));
  }
  for (const MOD_BODY& line : lines) add(line);
  Draw(edges, reference);
  for (MOD_BODY& line : lines) line.delete_body();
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
