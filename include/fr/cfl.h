#pragma once

// Fillets and chamfers: recognised on a body or around picked faces, chained, clustered
// and suppressed. Lists belong to the caller; what the module hands out in them goes back
// to CflDeleteFeatures, CflDeleteChains and CflDeleteClusters.

#include "fr/cfl/chains.h"
#include "fr/cfl/clipper.h"
#include "fr/cfl/controls.h"
#include "fr/cfl/feature.h"
#include "fr/cfl/geometry.h"
#include "fr/cfl/marks.h"

// ---- session: defines and removes the module's attribute types. Sessions nest; the last
// one to end removes the types.
FR_API FROutcome CflInitializeSession();
FR_API FROutcome CflTerminateSession();

// ---- recognition. The output list is emptied first; its old features are not deleted.
FR_API FROutcome CflRecognizeFillets(const FRBODY& body, AFRList<CflFeature*>& features,
                                     const CflFilletControls* controls = nullptr);
FR_API FROutcome CflRecognizeChamfers(const FRBODY& body, AFRList<CflFeature*>& features,
                                      const CflChamferControls* controls = nullptr);
FR_API FROutcome CflRecognizeFilletsAndChamfers(const FRBODY& body, AFRList<CflFeature*>& features,
                                                const CflFilletControls* filletControls = nullptr,
                                                const CflChamferControls* chamferControls = nullptr);
FR_API FROutcome CflRecognizeFilletsLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                          const CflFilletControls* controls = nullptr,
                                          const CflInteractiveControls* spread = nullptr);
FR_API FROutcome CflRecognizeChamfersLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                           const CflChamferControls* controls = nullptr,
                                           const CflInteractiveControls* spread = nullptr);
FR_API FROutcome CflRecognizeFilletsAndChamfersLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                                     const CflFilletControls* filletControls = nullptr,
                                                     const CflChamferControls* chamferControls = nullptr,
                                                     const CflInteractiveControls* spread = nullptr);
FR_API void CflDeleteFeatures(AFRList<CflFeature*>& features);

// ---- chains and clusters
FR_API FROutcome CflChainChamfils(AFRList<CflFeature*>& features, AFRList<CflChain*>& chains,
                                  const CflChainControls* controls = nullptr);
FR_API FROutcome CflAddOtherFacesToChains(AFREntList<FRFACE>& faces, AFRList<CflChain*>& chains);
FR_API FROutcome CflClusterChains(AFRList<CflChain*>& chains, AFRList<CflCluster*>& clusters,
                                  const CflClusterControls* controls = nullptr);
FR_API FROutcome CflMergeChainsForRecreation(AFRList<CflChain*>& chains,
                                             const CflMergeChainControls* controls = nullptr);
/// Removes the blends from the body. The route, or routes, are the body's own setting. Chains that were
/// removed come first in the list afterwards; IsSuppressed tells which.
FR_API FROutcome CflSuppressChamfils(const FRBODY& body, AFRList<CflChain*>& chains,
                                     const CflSuppressionControls* controls = nullptr);
FR_API FROutcome CflSuppressClusters(const FRBODY& body, AFRList<CflCluster*>& clusters,
                                     const CflSuppressionControls* controls = nullptr);
/// Only by extending the faces around the chains; a cluster goes as a whole or stays. IsSuppressed
/// of each tells what came of it.
FR_API FROutcome CflSmartSuppressChains(const FRBODY& body, AFRList<CflChain*>& chains,
                                        const CflSmartSuppressionControls& controls = {});
FR_API FROutcome CflSmartSuppressClusters(const FRBODY& body, AFRList<CflCluster*>& clusters,
                                          const CflSmartSuppressionControls& controls = {});
FR_API void CflDeleteChains(AFRList<CflChain*>& chains);
FR_API void CflDeleteClusters(AFRList<CflCluster*>& clusters);

// ---- the host's own marks on faces and edges, which the module never reads
class FR_API CflAttribute : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  ~CflAttribute() override;
};
class FR_API CflFaceAttribute : public CflAttribute {
 public:
  using CflAttribute::CflAttribute;
  ~CflFaceAttribute() override;
};
class FR_API CflEdgeAttribute : public CflAttribute {
 public:
  using CflAttribute::CflAttribute;
  ~CflEdgeAttribute() override;
};
FR_API CflAttribute* QueryCflAttribOnEntity(const MOD_ENT& entity);
FR_API CflFaceAttribute* AttachCflFaceAttrib(const FRFACE& face);
FR_API CflEdgeAttribute* AttachCflEdgeAttrib(const FREDGE& edge);
FR_API void RemoveCflAttribOnEntity(const MOD_ENT& entity);
FR_API void RemoveCflAttribsOnBody(const MOD_BODY& body);
