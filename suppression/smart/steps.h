#pragma once

#include "suppression/smart/run.h"

// The steps of a smart suppression, in the order in which a run takes them. Each answers 1
// on success. They edit the body in place; the run takes everything back when one fails.

/// Replaces faces by covers over their border loops. Appends them to `covers`.
int MergeInnerFaces(const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& covers, int perGroup);
/// Replaces the faces by new ones that continue the surfaces around them.
int DeleteFaces(FRSmartRun& run, const AFREntList<FRFACE>& faces);
int SetGeometryBeforeMerging(const FRSmartRun& run);
/// Edges whose new curve doesn't fit keep their old one.
void SetExternalEdgeGeometry(const FRSmartRun& run);
/// Lets the faces around the holes take in the new ones.
int MergeCreatedFaces(FRSmartRun& run);
int SetGeometryAfterMerging(const FRSmartRun& run);

/// Null when the rim can't be followed.
std::unique_ptr<FRLoopHole> CreateLoopHole(FRSmartRun& run, const MOD_FACE& cover);
/// Opens each vertex where several edges leave the hole into an edge.
int SplitDegeneracies(FRLoopHole& hole);
/// Shrinks what was opened, and what was made without length, to points again.
int MakeDegeneracies(FRSmartRun& run, FRLoopHole& hole);
/// Closes a hole: 1 when it and all the smaller ones it was cut into are closed.
int DeleteLoopHole(FRSmartRun& run, FRLoopHole& hole);
/// Whether a hole without external edges lies inside one face, whose surface then closes it.
bool ClosesByItself(const FRLoopHole& hole);
int DeleteInnerLoopHole(const FRLoopHole& hole);

// ---- checks of the outcome

int PerformLocalCheckCreatedFaces(const FRSmartRun& run);
/// Whether no created face cuts through another face of the body.
int PerformVolumeCheck(const FRSmartRun& run);
int CheckFaces(const AFREntList<FRFACE>& faces);

// ---- the feature's solid

void MakeSheetBodies(const AFREntList<FRFACE>& faces, MODENT_LIST& sheets);
void DeleteSheetBodies(MODENT_LIST& sheets);
/// Joins the sheets of the removed and of the created faces. On success they are gone.
int CreateFeatureSolid(const FRVolumeFeature& feature, MODENT_LIST& featureSheets, MODENT_LIST& createdSheets,
                       MOD_BODY& solid);
