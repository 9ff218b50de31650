#pragma once

#include "fr/interactive/records.h"

// Recognition of a feature from what the user picked. Features are handed back in the caller's record,
// which keeps its content when an extrusion fails.

FR_API FROutcome ExtrudeFromEndFaces(FRFACE first, FRFACE second, VOLUME_TYPE type, IfrExtrusionFeature& feature,
                                     const IfrExtrusionControls& controls = IfrExtrusionControls());
/// From an end, or from a side: then the sweep starts at the end that the feature closes all the same.
FR_API FROutcome ExtrudeFromFace(FRFACE picked, VOLUME_TYPE type, IfrExtrusionFeature& feature,
                                 const IfrExtrusionControls& controls = IfrExtrusionControls());
FR_API FROutcome ExtrudeFromEdges(AFREntList<FREDGE> picked, VOLUME_TYPE type, IfrExtrusionFeature& feature,
                                  const IfrExtrusionControls& controls = IfrExtrusionControls());
FR_API FROutcome ExtrudeFromEdgesUptoFace(AFREntList<FREDGE> picked, FRFACE limit, VOLUME_TYPE type,
                                          IfrExtrusionFeature& feature,
                                          const IfrExtrusionControls& controls = IfrExtrusionControls());
/// From the face's edges between the first two picked ones; success without a feature when there are fewer.
FR_API FROutcome ExtrudeFromChainedEdgesOfFace(AFREntList<FREDGE> picked, FRFACE face, VOLUME_TYPE type,
                                               IfrExtrusionFeature& feature);

/// From the picked faces alone.
FR_API FROutcome RevolveFromFaces(AFREntList<FRFACE> picked, VOLUME_TYPE type, IfrRevolveFeature& feature);
/// Grows the picked faces over their axis first. The chain is added to the caller's.
FR_API FROutcome RevolveFromFacesWithChaining(AFREntList<FRFACE> picked, VOLUME_TYPE type, IfrRevolveFeature& feature,
                                              IfrRevFaceChain& chain);
FR_API FROutcome IfrRecognizeGrooveFromFaces(const AFREntList<FRFACE>& picked, IfrRevolveFeature& feature);
/// From the bottom of the groove. Tells the volume, its axis' direction and angle, not the faces' parts; when it
/// fails, what there is of these.
FR_API FROutcome RecognizeGroove(FRFACE picked, VOLUME_TYPE unused, IfrRevolveFeature& feature);
/// Adds the faces revolved about the picked one's axis, and the flat ones between them, neighbours
/// together. An undecided type takes them all.
FR_API FROutcome IfrBuildRevChain(FRFACE picked, VOLUME_TYPE type, AFREntList<FRFACE>& faces);

// Removal from the body. A removal that took other material than the feature's is taken back.
FR_API FROutcome SuppressIfrExtrusionFeature(FRBODY body, IfrExtrusionFeature& feature, VOLUME_TYPE type);
FR_API FROutcome SuppressIfrRevolveFeature(FRBODY body, IfrRevolveFeature& feature, VOLUME_TYPE type);
/// `solid` becomes what was filled or taken away, which is the caller's. 0 when it failed, or when it is
/// checked and something else changed.
FR_API int SuppressIfrFeature(MOD_BODY& body, IfrFeature& feature, VOLUME_TYPE type, MOD_BODY& solid, int check);
