/*
 * Copies sheets and changes the links between them. A link stands in two lists, the parent's
 * children and the child's parents, and each add or remove touches the list of its own sheet
 * alone, so both ends have to be called.
 */
#include "fr/pockets/sheet_feature.h"

McPocketSheetFeature::~McPocketSheetFeature() = default;

McPocketSheetFeature& McPocketSheetFeature::operator=(const McPocketSheetFeature& other) {
  if (this == &other) return *this;
  Id = other.Id;
  Depth = other.Depth;
  Direction = other.Direction;
  WallEdgeGroups = other.WallEdgeGroups;
  OtherEdgeGroups = other.OtherEdgeGroups;
  FloorGroups = other.FloorGroups;
  SharedEndFaces = other.SharedEndFaces;
  SupportGroups = other.SupportGroups;
  ParentFeatures = other.ParentFeatures;
  ChildFeatures = other.ChildFeatures;
  Kind = other.Kind;
  HasFloorFillets = other.HasFloorFillets;
  CliffFlag = other.CliffFlag;
  // The copy gets a record of its own, so neither sheet depends on the other's; without one, the
  // target's old record goes.
  LevelRecord = other.LevelRecord ? std::make_unique<FRUtilSheetFeature>(*other.LevelRecord) : nullptr;
  return *this;
}

void McPocketSheetFeature::AddChildFeature(McPocketSheetFeature* sheet) {
  ChildFeatures.AddUnique(sheet);
}

void McPocketSheetFeature::RemoveChildFeature(McPocketSheetFeature* sheet) {
  ChildFeatures.Remove(sheet);
}

void McPocketSheetFeature::AddParentFeature(McPocketSheetFeature* sheet) {
  ParentFeatures.AddUnique(sheet);
}

void McPocketSheetFeature::RemoveParentFeature(McPocketSheetFeature* sheet) {
  ParentFeatures.Remove(sheet);
}
