#pragma once

#include "pockets/setup/face_sheet.h"
#include "pockets/setup/visible_groups.h"

/// Finds out what shows of faces from a plane beyond their body, and what stands between the
/// regions in which different things show.
class McPocketSheetBuilder {
 public:
  explicit McPocketSheetBuilder(const McPocketReferencePlane& plane) : m_plane(plane) {}

  /// Other faces of the body hide nothing. Null when there is nothing to project on.
  std::unique_ptr<McPocketVisibilityModel> ComputeVisibility(const MOD_BODY& body,
                                                             const AFREntList<FRFACE>& faces) const;

 private:
  void ImprintBorders(const McPocketFaceSheets& sheets, MOD_BODY& reference) const;
  McPocketFaceSheets ClipFaceSheets(McPocketFaceSheets sheets, MOD_BODY& reference) const;
  void BuildFaceGroups(McPocketVisibilityModel& view) const;
  void MarkClosedGroups(const MOD_BODY& body, McPocketVisibilityModel& view) const;
  void BuildEdgeGroups(McPocketVisibilityModel& view) const;

  const McPocketReferencePlane m_plane;
};

/// The face of a reference sheet around all regions, which has its box.
MOD_FACE RegionAround(const MOD_BODY& reference);
/// All other faces.
MODENT_LIST RegionsOf(const MOD_BODY& reference);
/// Which of the faces shows at a point of the reference plane; null when one looks through.
McPocketFaceSheet* SeenAt(const FRPosition& point, const McPocketReferencePlane& plane,
                          const McPocketFaceSheets& sheets);
