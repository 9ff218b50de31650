#pragma once

// Machining pockets: recognised on a body, around picked faces or along a set-up direction, put
// into clusters with their outlines, and removed. Clusters and features that come back in lists
// belong to the caller, who hands them to the delete functions before the session ends.
//
// An exception becomes MCPOCKET_ERROR_exception, without a notification.

#include "fr/pockets/cluster.h"
#include "fr/pockets/feature.h"
#include "fr/pockets/options.h"
#include "fr/pockets/sheet_feature.h"
#include "fr/pockets/through_clue.h"

// ---- session
FR_API FROutcome McPocketInitializeSession();
/// Also removes what is left on the body, which may be null.
FR_API FROutcome McPocketTerminateSession(FRBODY body);

// ---- recognition. The output list is emptied first; its old clusters are not deleted.
FR_API FROutcome FRMcPocketRecognizeFeatures(FRBODY body, AFRList<FRMcPocketCluster*>& clusters,
                                             const FRMcPocketRecognitionOptions& options);
FR_API FROutcome FRMcPocketRecognizeLocalFeatures(FRBODY body, AFREntList<FRFACE>& faces,
                                                  AFRList<FRMcPocketCluster*>& clusters,
                                                  const FRMcPocketRecognitionOptions& options);
/// Blind pockets without outlines. Finds none unless fillets and through pockets are switched off.
FR_API FROutcome FRMcPocketRecognizeExtrudes(const FRBODY& body, AFRList<FRMcPocketCluster*>& clusters,
                                             const FRMcPocketRecognitionOptions& options);

// ---- what a tool reaches along the set-up direction of the options, as one cluster
FR_API FROutcome FRMcPocketRecognizeFeaturesAlongSetup(FRBODY body, AFRList<FRMcPocketCluster*>& clusters,
                                                       const FRMcPocketRecognitionOptions& options);
FR_API FROutcome FRMcPocketRecognizeLocalFeaturesAlongSetup(FRBODY body, AFREntList<FRFACE>& faces,
                                                            AFRList<FRMcPocketCluster*>& clusters,
                                                            const FRMcPocketRecognitionOptions& options);

// ---- from one face. These add to their output lists.
FR_API FROutcome FRMcPocketRecognizePocketsFromFace(const FRFACE& floor, FRMcPocketRecognitionOptions& options,
                                                    AFRList<FRMcPocketFeature*>& features);
FR_API FROutcome FRMcPocketRecognizePocketsFromFace(const FRFACE& floor, AFRList<FRMcPocketFeature*>& features);
/// The faces on top of the walls around a flat face. The code tells whether the search went all
/// the way round (1) or not (0).
FR_API FROutcome FRMcPocketFindVisibileTopFaces(const FRFACE& face, const FRMcPocketRecognitionOptions& options,
                                                AFREntList<FRFACE>& faces);
/// The flat faces that belong to no pocket yet.
FR_API FROutcome FRMcPocketColletPlanarFaces(AFREntList<FRFACE> faces, AFREntList<FRFACE>& planar);

// ---- through pockets, step by step. The clues are the caller's to delete.
/// The openings in a face. The code is 0 when it has no inner loop, else 1.
FR_API FROutcome FRMcPocketFindTopCoEdgesOfPocket(const FRFACE& face, const FRMcPocketRecognitionOptions& options,
                                                  AFRList<McThroughPocketClue*>& clues);
/// The pocket that opens along the coedges of a face; the feature stays null when there is none.
FR_API FROutcome FRMcPocketRecognizeThroughPockets(const FRFACE& face, const AFREntList<FRCOEDGE>& coedges,
                                                   FRMcPocketRecognitionOptions& options, FRMcPocketFeature*& feature);
FR_API FROutcome FRMcPocketDeleteListOfCoedges(AFRList<AFREntList<FRCOEDGE>*>& lists);

// ---- suppression: removes the pockets that were seen from their floor, one by one. Neighbours are
// measured again; those that could be neither removed nor found again leave their clusters.
FR_API FROutcome FRMcPocketSuppressAndParameterizeExtrudes(const FRBODY& body, AFRList<FRMcPocketCluster*>& clusters);

// ---- deletion
FR_API FROutcome FRMcPocketDeleteClusters(AFRList<FRMcPocketCluster*>& clusters);
/// Nulls the pointer. The feature stays in the list of its cluster.
FR_API FROutcome FRMcPocketDeleteFeature(FRMcPocketFeature*& feature);
