/*
 * Makes a bounded sheet in a plane from a box that is first thickened along the normal, and
 * deletes it with the object.
 */
#include "profiles/cutting_sheet.h"

#include <cmath>

#include "topology/sheets.h"

CuttingSheet::CuttingSheet(const FRPosition& point, const FRUnitVector& normal, const FRBox& box) {
  constexpr double kThickness = 0.05, kMargin = 0.001;
  FRBox room = box;
  // A normal along z changes only z, by 0.05.
  room.offset_along_x(std::abs(normal.x()) * kThickness);
  room.offset_along_y(std::abs(normal.y()) * kThickness);
  room.offset_along_z(std::abs(normal.z()) * kThickness);
  m_body = SheetInPlane(point, normal, room.expand(kMargin));
}

CuttingSheet::~CuttingSheet() {
  m_body.delete_body();
}
