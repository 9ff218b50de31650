#include "profiles/cutting_sheet.h"

#include <cmath>

#include "fr/topology.h"

CuttingSheet::CuttingSheet(const FRPosition& point, const FRUnitVector& normal, const FRBox& box) {
  constexpr double kThickness = 0.05, kMargin = 0.001;
  MOD_SURFACE plane;
  FRParBox range;
  MOD_BODY whole;
  if (!mil_modeler->CreatePlaneSurface(point, normal, plane)) return;
  plane.getUVRange(range);
  if (!mil_modeler->CreateSheetFromSurface(plane, range, whole)) return;
  FRBox room = box;
  room.offset_along_x(std::abs(normal.x()) * kThickness);
  room.offset_along_y(std::abs(normal.y()) * kThickness);
  room.offset_along_z(std::abs(normal.z()) * kThickness);
  FRSheetUtil::GetBoxSheetIntersection(room.expand(kMargin), whole, m_body);
  whole.delete_body();
}

CuttingSheet::~CuttingSheet() {
  m_body.delete_body();
}
