#pragma once

#include <memory>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

// What shows of a body when it is looked at along a set-up direction. Everything is projected on
// a reference sheet, a plane beyond the body: its faces are the regions in which one thing shows,
// its edges the lines between them.

struct McPocketFaceSheet;
struct McPocketVisibleEdgeGroup;

/// Regions that show one thing. Without a face behind them: no model faces, and depth 0.
struct McPocketVisibleFaceGroup {
  AFREntList<FRFACE> Faces;       // of the reference sheet
  AFREntList<FRFACE> ModelFaces;  // of the body, seen there
  double Depth = 0.0;
  int IsNormalPlane = 1;                          // shows a plane across the direction
  AFRList<McPocketVisibleEdgeGroup*> EdgeGroups;  // on its border
  AFRList<McPocketFaceSheet*> FaceSheets;
};

/// An edge between two groups, with what stands on it.
struct McPocketVisibleEdgeGroup {
  AFREntList<FREDGE> Edges;       // of the reference sheet
  AFREntList<FREDGE> ModelEdges;  // of the body, seen there
  AFREntList<FRFACE> WallFaces;   // of the body, along the direction
  McPocketVisibleFaceGroup* UpperGroup = nullptr;
  McPocketVisibleFaceGroup* LowerGroup = nullptr;
};

/// Owns its sheet, its groups and the face sheets that they list.
struct McPocketVisibilityModel {
  McPocketVisibilityModel();
  McPocketVisibilityModel(const McPocketVisibilityModel&) = delete;
  McPocketVisibilityModel& operator=(const McPocketVisibilityModel&) = delete;
  ~McPocketVisibilityModel();

  FRBODY ReferenceSheet;
  AFRList<McPocketVisibleFaceGroup*> FaceGroups;
  AFRList<McPocketVisibleEdgeGroup*> EdgeGroups;
  std::vector<std::unique_ptr<McPocketFaceSheet>> FaceSheets;
};
