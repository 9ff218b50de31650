#pragma once

#include <vector>

#include "interactive/extrusion/grown_faces.h"

/// One request. The feature is the caller's only when the whole work succeeds.
struct ExtrusionWork {
  VOLUME_TYPE type;
  int extendArcs;
  IfrExtrusionFeature feature;

  /// Drops what an earlier attempt made, with its bodies.
  void StartAfresh() {
    MOD_BODY(feature.GetSolid()).delete_body();
    MOD_BODY(feature.GetSheetBody()).delete_body();
    feature = {};
  }
};

/// The outline, as the coedges of the flat face on which it lies.
struct ExtrusionProfile {
  MOD_FACE face;
  std::vector<MOD_COEDGE> coedges;
};

// The ways in: from an outline, also up to a given face, from the two ends, or from one face.
FROutcome ExtrudeFeatureFromEdges(ExtrusionWork& work, const AFREntList<FREDGE>& picked);
FROutcome ExtrudeFeatureFromEdgesUptoFace(ExtrusionWork& work, const AFREntList<FREDGE>& picked, const MOD_FACE& limit);
FROutcome ExtrudeFeatureFromEndFaces(ExtrusionWork& work, const MOD_FACE& start, const MOD_FACE& end);
FROutcome ExtrudeFeatureFromFace(ExtrusionWork& work, const MOD_FACE& picked);

/// From its faces and those that can't stay without them; false when there is no need of any.
bool ExtrudeWithCompanions(ExtrusionWork& work, const GrownFeature& grown);
/// From all faces of the feature; false when they can't be removed as one.
bool ExtrudeFeatureFromGrownFaces(ExtrusionWork& work, const GrownFeature& grown);
/// From the outline of a cut's flat floor, where its faces can't be removed; false without one.
bool ExtrudeCutFromFloor(ExtrusionWork& work, const GrownFeature& grown);
/// From the faces of a boss that has a side in common with the part; false for anything else.
bool ExtrudeFlushBoss(ExtrusionWork& work, const MOD_FACE& picked);

/// Null when the edges bound nothing.
MOD_BODY CreateExtrusionProfileSheet(const ExtrusionWork& work, const MODENT_LIST& edges, const MOD_FACE& face);

/// The last step of every way: makes the solid and tells which part each face around it plays.
/// Takes the sheet over.
FROutcome SweepProfileSheet(ExtrusionWork& work, const ExtrusionProfile& profile, const FRVector& sweep, double draft,
                            const MOD_BODY& sheet);
