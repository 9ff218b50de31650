#pragma once

#include "fr/cfl/chains.h"

// Marks with which any code that holds a face finds the fillet or chamfer behind it. They
// point to features and chains that their callers keep alive: whoever attaches marks takes
// them off before those go.

/// On a feature's face.
class CflFeatureFaceAttrib : public MOD_ATTRIB {
 public:
  CflFeatureFaceAttrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type, CflFeature* feature)
      : MOD_ATTRIB(entity, type), m_feature(feature) {}
  MOD_ATTRIB* clone(bool split) const override { return split ? nullptr : new CflFeatureFaceAttrib(*this); }

  /// Null for a mark that names no feature.
  CflFeature* GetFeature() const { return m_feature; }
  CflChain* GetChain() const { return m_chain; }
  void SetChain(CflChain* chain) { m_chain = chain; }

 private:
  CflFeature* m_feature;
  CflChain* m_chain = nullptr;
};

/// Which coedge of an edge is a spring, and whether it is a cross edge. For the host.
class CflCreatedEdgeAttrib : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  void SetSpringCoedge(const MOD_COEDGE& coedge) { m_spring = coedge == coedge.edge().coedge() ? 1 : 2; }
  int IsSpringCoedge(const MOD_COEDGE& coedge) const {
    return m_spring != 0 && (coedge == coedge.edge().coedge() ? 1 : 2) == m_spring;
  }
  void SetCrossCoedge(const MOD_COEDGE&) { m_cross = 1; }
  int IsCrossCoedge(const MOD_COEDGE&) const { return m_cross != 0; }

 private:
  int m_spring = 0;  // 1 the edge's own coedge, 2 its partner
  int m_cross = 0;
};

CflFeatureFaceAttrib* QueryCflFeatureFaceAttrib(const MOD_FACE& face);

// Marks on the first face of each feature; an existing one stays.
CflFeatureFaceAttrib* CflAttachFeatureFaceAttrib(CflFeature* feature);
void CflAddFeatureFaceAttribs(const AFRList<CflFeature*>& features);
/// The other faces of the list get marks that name no feature.
void CflAddFeatureFaceAttribs2(AFREntList<FRFACE> faces, const AFRList<CflFeature*>& features);
void CflRemoveFeatureFaceAttribs(const AFRList<CflFeature*>& features);
void CflRemoveFeatureFaceAttribs2(const AFREntList<FRFACE>& faces);
void CflDetachFeatureFaceAttrib(const MOD_FACE& face);
void GetCflFeatureFaces(const AFRList<CflFeature*>& features, AFREntList<FRFACE>& faces);
