/*
 * Builds and copies features. Each feature owns its geometry, topology and edge tree, so every way
 * of copying duplicates these through TakeParts. The copy constructor and the assignment also
 * carry over the links to chain, children and parents, whereas Copy leaves them out.
 */
#include "fr/cfl/feature.h"

#include "fr/cfl/chains.h"

// Takes ownership of the three pointers. A missing tree is replaced by an empty one.
CflFeature::CflFeature(CflFeatureType type, CflTopolType topolType, CflFeatureData* topology, CflGeom* geometry,
                       CflTreeData* tree)
    : m_type(type),
      m_topolType(topolType),
      m_geometry(geometry),
      m_topology(topology),
      m_tree(tree ? tree : new CflTreeData) {}

CflFeature::CflFeature(const CflFeature& other)
    : FRFeature(other),
      m_type(other.m_type),
      m_topolType(other.m_topolType),
      m_chain(other.m_chain),
      m_children(other.m_children),
      m_parents(other.m_parents),
      m_cross(other.m_cross),
      m_mitter(other.m_mitter),
      m_suppressed(other.m_suppressed),
      m_oriented(other.m_oriented) {
  TakeParts(other);
}

CflFeature& CflFeature::operator=(const CflFeature& other) {
  if (this == &other) return *this;
  m_type = other.m_type;
  m_topolType = other.m_topolType;
  m_chain = other.m_chain;
  m_children = other.m_children;
  m_parents = other.m_parents;
  m_cross = other.m_cross;
  m_mitter = other.m_mitter;
  m_suppressed = other.m_suppressed;
  m_oriented = other.m_oriented;
  TakeParts(other);
  return *this;
}

void CflFeature::SetChain(CflLeafChain* chain) {
  m_chain = chain;
}

// Geometry and topology may be null and then stay null here; a tree is made in any case.
void CflFeature::TakeParts(const CflFeature& other) {
  m_geometry.reset(other.m_geometry ? other.m_geometry->Copy() : nullptr);
  m_topology.reset(other.m_topology ? new CflFeatureData(other.m_topology.get()) : nullptr);
  m_tree = std::make_unique<CflTreeData>(other.m_tree.get());
}

// The caller owns the result. Of the state beside the parts, only suppression and orientation are
// taken over.
CflFeature* CflFeature::Copy() const {
  auto* copy = new CflFeature(m_type, m_topolType, nullptr, nullptr, nullptr);
  copy->TakeParts(*this);
  copy->m_suppressed = IsSuppressed();
  copy->m_oriented = m_oriented;
  return copy;
}
