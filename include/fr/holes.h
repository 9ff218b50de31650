#pragma once

// Holes and bosses: recognised on a body or around picked faces, chained along their axes,
// measured and suppressed. Features, chains and layers that come back in lists belong to the
// caller, who hands them to the delete functions: chains and layers before their features.
// The functions that process data ask the host "ABORT_STATUS" first; an answer of 0 ends
// them with FRHOLE_ERROR_termination.

#include "fr/holes/chain.h"
#include "fr/holes/controls.h"
#include "fr/holes/feature.h"

// ---- session
FR_API FROutcome FRHoleInitializeSession();
FR_API FROutcome FRHoleTerminateSession();

// ---- recognition. The output list is emptied first; its old features are not deleted.
FR_API FROutcome FRHoleRecognizeFeatures(FRBODY body, AFRList<FRHoleFeature*>& features,
                                         const FRHoleRecognizerControls& controls);
/// For a body whose normals may point either way; a conical face of a hole tells which.
FR_API FROutcome FRHoleRecognizeFeaturesOnSurfaceModels(const FRBODY& body, const FRFACE& reference,
                                                        AFRList<FRHoleFeature*>& features,
                                                        const FRHoleRecognizerControls& controls);
FR_API FROutcome FRHoleRecognizeLocalFeatures(AFREntList<FRFACE> faces, AFRList<FRHoleFeature*>& features,
                                              const FRHoleRecognizerControls& controls,
                                              const FRHoleInteractiveControls& spread);

// ---- chains, layers, profiles, rounding
FR_API FROutcome FRHoleChainFeatures(AFRList<FRHoleFeature*>& features, AFRList<FRHoleChain*>& chains,
                                     const FRHoleChainerControls& controls);
FR_API FROutcome FRHoleChainFeatures(AFRList<FRHoleFeature*>& features, AFRList<FRHoleLayer*>& layers,
                                     const FRHoleChainerControls& controls);

/// Gives every chain the solid of the volume that it takes from the part.
FR_API FROutcome FRHoleChainGenerateProfiles(AFRList<FRHoleChain*>& chains);
/// Rounds every length, point and direction to a number of decimal places.
FR_API FROutcome FRHoleRoundParameterValuesByDigits(AFRList<FRHoleChain*>& chains, int digits);
/// Snaps values that lie near a whole number onto it.
FR_API FROutcome FRHoleRoundParameterValuesByTolerance(AFRList<FRHoleChain*>& chains, double tolerance);

// ---- suppression, in place. The flags of the chains tell which were removed; removed chains
// also leave their list, layers stay in theirs.
FR_API FROutcome FRHoleSuppressFeatures(FRBODY body, AFRList<FRHoleChain*>& chains,
                                        const FRHoleSuppressorControls& controls);
FR_API FROutcome FRHoleSuppressFeatures(FRBODY body, AFRList<FRHoleLayer*>& layers,
                                        const FRHoleSuppressorControls& controls);

// ---- coaxial and machining information: not worked out by the module, which answers with
// its exception code
FR_API FROutcome FRHoleCollectCoaxialChains(AFRList<FRHoleLayer*>& layers, AFRList<FRCoaxialChainInfo*>& chains,
                                            const FRHoleCoaxialChainControls& controls);
FR_API FROutcome FRHoleGetNCHoleInfo(FRHoleFeature* feature, const FRCoaxialChainInfo& chain, FRHoleNCMcInfo& info,
                                     const FRHoleNCInfoControls& controls);
FR_API FROutcome FRHoleDeleteCoaxChainInfo(AFRList<FRCoaxialChainInfo*>& chains);

// ---- deletion
FR_API FROutcome FRHoleDeleteFeatures(AFRList<FRHoleFeature*>& features);
FR_API FROutcome FRHoleDeleteChains(AFRList<FRHoleChain*>& chains);
/// Not the chains of the layers: gather these first, and hand them over as well.
FR_API FROutcome FRHoleDeleteLayers(AFRList<FRHoleLayer*>& layers);

// ---- marks on faces that keep the kind of wall a face was found to be
class FR_API FRHoleAttribute : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  ~FRHoleAttribute() override;
};
class FR_API FRHoleFaceAttribute : public FRHoleAttribute {
 public:
  FRHoleFaceAttribute(const MOD_ENT& entity, const MOD_ATTRIB_DEF& definition, FRHoleFeatureType type)
      : FRHoleAttribute(entity, definition), m_type(type) {}
  ~FRHoleFaceAttribute() override;
  FRHoleFeatureType GetType() const { return m_type; }

 private:
  FRHoleFeatureType m_type;
};
FR_API FRHoleAttribute* QueryFRHoleAttribOnEntity(const MOD_ENT& entity);
FR_API FRHoleFaceAttribute* AttachFRHoleFaceAttrib(const FRFACE& face, FRHoleFeatureType type);
FR_API void RemoveFRHoleAttribOnEntity(const MOD_ENT& entity);
FR_API void RemoveFRHoleAttribsOnBody(const MOD_BODY& body);
