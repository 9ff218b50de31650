#include "fr/topology.h"
#include "pockets/setup/sheet_builder.h"
#include "pockets/setup/silhouette.h"

// The reference sheet: a piece of the plane beyond the body, divided by the lines that one sees.

namespace {

/// Whether the face looks at the plane somewhere along its border there.
bool TurnsTowards(const MOD_COEDGE& coedge, const FRUnitVector& direction) {
  constexpr int kSteps = 8;
  double from = 0, to = 0;
  coedge.start_end_params_pos(from, to);
  for (int i = 0; i <= kSteps; ++i)
    if (coedge.param_norm(from + i * (to - from) / kSteps) % direction > FR_RESABS) return true;
  return false;
}

/// The border of the face without its far side, which lies behind the face itself.
MODENT_LIST VisibleBorder(const McPocketFaceSheet& sheet, const FRUnitVector& direction) {
  MODENT_LIST coedges, edges;
  MOD_FACE(sheet.Face).GetAllCoEdges(coedges);
  for (const MOD_COEDGE coedge : coedges)
    if (!sheet.TurnsAway() || TurnsTowards(coedge, direction)) edges.add(coedge.edge());
  return edges;
}

using Outline = std::vector<MODENT_LIST>::const_iterator;

/// All at once, or else halves of them, down to as much as the modeler can take.
void Draw(Outline from, Outline to, MOD_BODY& reference) {
  MODENT_LIST all;
  for (Outline outline = from; outline != to; ++outline) all.add(*outline);
  if (mil_modeler->ImprintEdgesNormalToBody(all, reference) || to - from < 2) return;
  const Outline middle = from + (to - from) / 2;
  Draw(from, middle, reference);
  Draw(middle, to, reference);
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

/// Draws the borders of the faces, and the lines along which they turn away.
void McPocketSheetBuilder::ImprintBorders(const McPocketFaceSheets& sheets, MOD_BODY& reference) const {
  std::vector<MODENT_LIST> outlines;
  std::vector<MOD_BODY> lines;
  for (const auto& sheet : sheets) {
    outlines.push_back(VisibleBorder(*sheet, m_plane.Direction));
    if (!sheet->TurnsAway()) continue;
    const std::size_t before = lines.size();
    DrawSilhouette(sheet->Face, m_plane.Direction, lines);
    for (std::size_t i = before; i < lines.size(); ++i) {
      MODENT_LIST edges;
      lines[i].all_edges(edges);
      outlines.back().add(edges);
    }
  }
  Draw(outlines.begin(), outlines.end(), reference);
  for (MOD_BODY& line : lines) line.delete_body();
}
