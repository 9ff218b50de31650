#pragma once

#include "fr/pockets/cluster.h"
#include "fr/topology.h"
#include "pockets/model/axis.h"
#include "pockets/profile/sheet_model.h"

/// The outlines of a cluster's pockets, and the sheet on which they are drawn together. A pocket has
/// a feature on the sheet at the level of its floor; the sheet around them all is the base feature.
/// The host sees it while the sheet is done.
struct McPocketSheetMaps {
  McPocketSheetMaps() = default;
  McPocketSheetMaps(const McPocketSheetMaps&) = delete;
  McPocketSheetMaps& operator=(const McPocketSheetMaps&) = delete;

  // From the outlines of the single pockets to the part: vertices to edges between walls, edges to walls.
  FRMap<FRVERTEX, FREDGE> ProfileVertexEdgeMap;
  FRMap<FREDGE, FRFACE> ProfileEdgeFaceMap;
  // The same from the common sheet.
  FRMap<FRVERTEX, FREDGE> SheetVertexEdgeMap;
  FRMap<FREDGE, FRFACE> SheetEdgeFaceMap;
  FRMap<FRUtilSheetFeature*, FRMcPocketFeature*> SheetFeatureMap;
  FRMap<FRFACE, FRUtilSheetFeature*> FaceSheetFeatureMap;
  AFRList<FRUtilSheetFeature*> SheetFeatures;          // still standing
  AFRList<FRUtilSheetFeature*> ExtendedSheetFeatures;  // whose region has changed
  FROwnedBody SheetBody;
  std::unique_ptr<FRUtilSheetFeature> BaseSheetFeature;

  /// Null for the base feature.
  FRMcPocketFeature* PocketOf(FRUtilSheetFeature* feature) const {
    FRMcPocketFeature* const* const pocket = SheetFeatureMap.Find(feature);
    return pocket ? *pocket : nullptr;
  }
};

/// What is known of a cluster while its outlines are worked out.
struct McPocketClusterModel {
  FRMcPocketCluster* Cluster = nullptr;
  McPocketSheetMaps SheetMaps;
  std::unique_ptr<McPocketSheetModel> SheetModel;
};

/// Outlines may have corners outside the part: where blends took them off, or where walls end at slanted faces.
inline FRBox RoomForOutlines(FRBox part) {
  return part.expand((part.high() - part.low()).len());
}

inline FRPosition BottomOf(const FRMcPocketFeature& feature) {
  double point[3];
  feature.GetBottomAxialPoint(point);
  return FRPosition(point);
}
