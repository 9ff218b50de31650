#pragma once

#include "fr/modeler.h"

/// An attribute type of the module, defined when the first attribute of it is made.
template <class Attribute>
class AttributeType {
 public:
  explicit constexpr AttributeType(const char* name) : m_name(name) {}
  ~AttributeType() { Remove(); }
  AttributeType(const AttributeType&) = delete;
  AttributeType& operator=(const AttributeType&) = delete;

  void Define(const MOD_ENT& anchor) {
    if (!m_type) m_type = MOD_ATTRIB_DEF::define_attrib_type(m_name, anchor);
  }
  int IsDefined() const { return m_type != nullptr; }
  /// For attributes that are made without Attach.
  const MOD_ATTRIB_DEF& Defined(const MOD_ENT& anchor) {
    Define(anchor);
    return *m_type;
  }
  /// Deletes all attributes of the type.
  void Remove() { MOD_ATTRIB_DEF::remove_attrib_type(m_type); }

  /// Null for a null entity.
  Attribute* Attach(const MOD_ENT& entity) {
    if (!entity.data()) return nullptr;
    Define(entity);
    return new Attribute(entity, *m_type);
  }
  /// Null when the entity carries none.
  Attribute* Find(const MOD_ENT& entity) const {
    return static_cast<Attribute*>(MOD_ATTRIB::find_attrib(entity, m_type));
  }
  /// Takes the entity's attributes off it without deleting them.
  void Detach(const MOD_ENT& entity) const { MOD_ATTRIB::cleanup_attrib(entity, m_type); }
  /// Deletes all there are, on any body; how many.
  int DeleteAttributes() { return m_type ? m_type->delete_attribs() : 0; }

 private:
  const char* m_name;
  MOD_ATTRIB_DEF* m_type = nullptr;
};
