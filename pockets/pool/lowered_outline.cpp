/*
 * Builds a sheet from the border's edges, shifts it to the bottom's height and pairs its sides
 * with the source edges.
 */
#include "pockets/pool/lowered_outline.h"

MOD_BODY LowerOutline(const AFREntList<FRCOEDGE>& border, const MOD_FACE& region, const FRPosition& bottom,
                      const FRMap<FREDGE, FRFACE>& wallOfEdge, FRMap<FREDGE, FRFACE>& wallOfSide) {
  MODENT_LIST edges, sides;
  for (const MOD_COEDGE coedge : border) edges.push(coedge.edge());
  const FRUnitVector up = region.planar_normal();
  MOD_BODY outline = mil_modeler->CreateProfileSheetBody(edges, nullptr, 0, up);
  if (outline.isNULL()) return {};
  // Only the height along the normal counts: region at 10, bottom at 4 gives a shift of -6.
  outline.transform(GetTranslateTransf(up * ((bottom - region.get_point_on_face()) % up)));
  outline.all_edges(sides);
  McPocketUtil().MatchProfileEdges(edges, sides, wallOfEdge, wallOfSide, up);
  // Matching removes each paired side, so any left over means failure.
  if (sides.num_ents() == 0) return outline;
  outline.delete_body();
  return {};
}
