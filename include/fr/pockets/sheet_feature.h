#pragma once

#include <memory>

#include "fr/foundation.h"
#include "fr/modeler.h"
#include "fr/suppression.h"

struct McPocketVisibleEdgeGroup;
struct McPocketVisibleFaceGroup;

/// One level that shows when a body is looked at along a set-up direction: the floor at one
/// depth, and what borders it. Groups belong to the view of the same run, linked sheets to the
/// list that holds them all.
class FR_API McPocketSheetFeature {
 public:
  using FaceGroups = AFRList<McPocketVisibleFaceGroup*>;
  using EdgeGroups = AFRList<McPocketVisibleEdgeGroup*>;
  using Sheets = AFRList<McPocketSheetFeature*>;

  McPocketSheetFeature() = default;
  McPocketSheetFeature(const McPocketSheetFeature& other) { *this = other; }
  /// Keeps its own fillet groups.
  McPocketSheetFeature& operator=(const McPocketSheetFeature& other);
  virtual ~McPocketSheetFeature();

  void AddChildFeature(McPocketSheetFeature* sheet);
  void RemoveChildFeature(McPocketSheetFeature* sheet);
  void AddParentFeature(McPocketSheetFeature* sheet);
  void RemoveParentFeature(McPocketSheetFeature* sheet);

  int Id = -1;
  double Depth = -1.0;  // from the plane beyond the body; smaller is shallower
  FRUnitVector Direction;
  EdgeGroups WallEdgeGroups, OtherEdgeGroups;
  FaceGroups FloorGroups;
  AFREntList<FRFACE> SharedEndFaces;
  FaceGroups SupportGroups, FloorFilletGroups, SupportFilletGroups;
  Sheets ParentFeatures, ChildFeatures;
  std::unique_ptr<FRUtilSheetFeature> LevelRecord;
  int Kind = 0;  // 1 a level, 2 at no depth, 4 inside an inner boundary of a level
  int HasFloorFillets = 0;
  int CliffFlag = 0;
};
