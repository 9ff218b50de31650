#pragma once

#include "fr/cfl/chains.h"

// Marks with which any code that holds a face or an edge finds the fillet or chamfer behind
// it. Whoever attaches marks takes them off before those go: a mark that is left over names
// nothing any more, but keeps its place. Nothing here needs a session.

/// On a feature's face, and on the sharp edges that the feature stands for.
class FR_API CflFeatureFaceAttrib : public MOD_ATTRIB {
 public:
  CflFeatureFaceAttrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type, CflFeature* feature)
      : MOD_ATTRIB(entity, type), m_feature(feature) {}
  /// Goes along to copies of the body, not to pieces that are cut off.
  MOD_ATTRIB* clone(bool split) const override;

  /// Null for a mark that names no feature.
  CflFeature* GetFeature() const { return m_feature.Get(); }
  CflChain* GetChain() const { return m_chain.Get(); }
  void SetChain(CflChain* chain) { m_chain = chain; }

 private:
  FRWatched<CflFeature> m_feature;
  FRWatched<CflChain> m_chain;
};

/// The leaf chain of a feature's face.
class FR_API CflChainAttrib : public MOD_ATTRIB {
 public:
  CflChainAttrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type, CflLeafChain* chain)
      : MOD_ATTRIB(entity, type), m_chain(chain) {}
  ~CflChainAttrib() override;

  CflLeafChain* GetChain() const { return m_chain.Get(); }
  void SetChain(CflLeafChain* chain) { m_chain = chain; }

 private:
  FRWatched<CflLeafChain> m_chain;
};

/// Which coedge of an edge is a spring, and whether it is a cross edge. For hosts only: the
/// module neither attaches nor reads one.
class FR_API CflCreatedEdgeAttrib : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  ~CflCreatedEdgeAttrib() override;

  void SetSpringCoedge(const MOD_COEDGE& coedge) { m_spring = SideOf(coedge); }
  int IsSpringCoedge(const MOD_COEDGE& coedge) const { return m_spring == SideOf(coedge); }
  void SetCrossCoedge(const MOD_COEDGE&) { m_cross = 1; }
  int IsCrossCoedge(const MOD_COEDGE&) const { return m_cross; }

 private:
  static int SideOf(const MOD_COEDGE& coedge) { return coedge == coedge.edge().coedge() ? 1 : 2; }

  int m_spring = 0;  // 1 the edge's own coedge, 2 its partner
  int m_cross = 0;
};

// ---- faces. Each feature is marked on its first face, where a mark that is there stays.
FR_API void CflAddFeatureFaceAttribs(const AFRList<CflFeature*>& features);
/// The other faces of the list get marks that name no feature.
FR_API void CflAddFeatureFaceAttribs2(AFREntList<FRFACE> faces, const AFRList<CflFeature*>& features);
/// Clears all faces of the features, whoever marked them.
FR_API void CflRemoveFeatureFaceAttribs(const AFRList<CflFeature*>& features);
FR_API void CflRemoveFeatureFaceAttribs2(const AFREntList<FRFACE>& faces);
/// One more mark, also where there is one. Null when the feature has no face.
FR_API CflFeatureFaceAttrib* CflAttachFeatureFaceAttrib(CflFeature* feature);
/// Takes the marks off the face without deleting them.
FR_API void CflDetachFeatureFaceAttrib(const MOD_FACE& face);
FR_API CflFeatureFaceAttrib* QueryCflFeatureFaceAttrib(const MOD_FACE& face);
/// The feature that the face is marked with, null where there is none.
FR_API CflFeature* QueryCflFeatureFaceAttrib(const FRFACE& face);
/// 1 when the face carries a mark, which may name no feature.
FR_API int QueryCflFeatureFaceAttrib2(const FRFACE& face, CflFeature*& feature);
/// Adds the faces of the features, each once.
FR_API void GetCflFeatureFaces(const AFRList<CflFeature*>& features, AFREntList<FRFACE>& faces);

// ---- the edges of a feature's edge tree, up to the first that is gone. A mark that is there stays.
FR_API void CflAttachFeatureEdgeAttribs(CflFeature* feature);
FR_API void CflAddFeatureEdgeAttribs(const AFRList<CflFeature*>& features);
FR_API void CflRemoveFeatureEdgeAttribs(const AFRList<CflFeature*>& features);
FR_API CflFeatureFaceAttrib* QueryCflFeatureEdgeAttrib(const MOD_EDGE& edge);

// ---- leaf chains, on the first face of each of their features
FR_API void CflAddChainAttribs(CflLeafChain* chain);
FR_API void CflRemoveChainAttribs(const CflLeafChain* chain);
FR_API CflChainAttrib* QueryCflChainAttrib(const MOD_FACE& face);
