/*
 * Makes sheet bodies out of surfaces: a plane is built first and turned into a whole sheet, which
 * can then be cut down to a box.
 */
#include "topology/sheets.h"

#include "fr/topology.h"

MOD_BODY WholeSheet(MOD_SURFACE surface) {
  FRParBox range;
  MOD_BODY sheet;
  if (surface.getUVRange(range)) mil_modeler->CreateSheetFromSurface(surface, range, sheet);
  // Deleted with or without a range, so the caller must not use it afterwards.
  surface.delete_surf();
  return sheet;
}

MOD_BODY SheetInPlane(const FRPosition& point, const FRUnitVector& normal) {
  MOD_SURFACE plane;
  return mil_modeler->CreatePlaneSurface(point, normal, plane) ? WholeSheet(plane) : MOD_BODY();
}

MOD_BODY SheetInPlane(const FRPosition& point, const FRUnitVector& normal, const FRBox& box) {
  MOD_BODY whole = SheetInPlane(point, normal), inside;
  FRSheetUtil::GetBoxSheetIntersection(box, whole, inside);
  whole.delete_body();
  return inside;
}
