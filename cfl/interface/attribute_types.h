#pragma once

#include "fr/modeler.h"

/// An attribute type of the module, defined on first use or by the session.
class CflAttribTypeHandle {
 public:
  explicit constexpr CflAttribTypeHandle(const char* name) : m_name(name) {}
  void Define(const MOD_ENT& entity) {
    if (!m_type) m_type = MOD_ATTRIB_DEF::define_attrib_type(m_name, entity);
  }
  void Remove() {
    if (m_type) MOD_ATTRIB_DEF::remove_attrib_type(m_type);
  }
  /// Takes all attributes of the type away, whatever they are on.
  void DeleteAttributes() {
    if (m_type) m_type->delete_attribs();
  }
  /// Null while undefined.
  const MOD_ATTRIB_DEF* Get() const { return m_type; }
  const MOD_ATTRIB_DEF& For(const MOD_ENT& entity) {
    Define(entity);
    return *m_type;
  }

 private:
  const char* m_name;
  MOD_ATTRIB_DEF* m_type = nullptr;
};

extern CflAttribTypeHandle g_cflEdgeAttribType;         // cache of an edge during recognition
extern CflAttribTypeHandle g_cflFaceAttribType;         // cache of a face during recognition
extern CflAttribTypeHandle g_cflAttributeType;          // the host's own marks
extern CflAttribTypeHandle g_cflFeatureFaceAttribType;  // the feature that a face belongs to
extern CflAttribTypeHandle g_cflCreatedEdgeAttribType;  // spring and cross marks of coedges
extern CflAttribTypeHandle g_cflChainAttribType;        // the leaf chain of a face
extern CflAttribTypeHandle g_cflSmartEdgeAttribType;    // suppression's records of an edge

void DefineCflAttribTypes();
void RemoveCflAttribTypes();

/// Deletes all attributes of the type that are on the entity.
void CflDeleteAttribs(const MOD_ENT& entity, const CflAttribTypeHandle& type);
