#pragma once

#include <utility>

#include "fr/modeler.h"

/// The name under which the modeler layer keeps a module's attributes, defined when the first of them is made.
class AnyAttributeType {
 public:
  explicit constexpr AnyAttributeType(const char* name) : m_name(name) {}
  ~AnyAttributeType() { Remove(); }
  AnyAttributeType(const AnyAttributeType&) = delete;
  AnyAttributeType& operator=(const AnyAttributeType&) = delete;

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

  int IsOn(const MOD_ENT& entity) const { return MOD_ATTRIB::find_attrib(entity, m_type) != nullptr; }
  /// Takes the entity's attributes off it without deleting them.
  void Detach(const MOD_ENT& entity) const { MOD_ATTRIB::cleanup_attrib(entity, m_type); }
  void DeleteAttributesOn(const MOD_ENT& entity) const {
    while (const MOD_ATTRIB* const attribute = MOD_ATTRIB::find_attrib(entity, m_type)) delete attribute;
  }
  /// Deletes all there are, on any body; how many.
  int DeleteAttributes() { return m_type ? m_type->delete_attribs() : 0; }

 protected:
  const char* m_name;
  MOD_ATTRIB_DEF* m_type = nullptr;
};

template <class Attribute>
class AttributeType : public AnyAttributeType {
 public:
  using AnyAttributeType::AnyAttributeType;

  /// Null for a null entity.
  template <class Made = Attribute, class... Values>
  Made* Attach(const MOD_ENT& entity, Values&&... values) {
    return entity.data() ? new Made(entity, Defined(entity), std::forward<Values>(values)...) : nullptr;
  }
  /// Null when the entity carries none.
  Attribute* Find(const MOD_ENT& entity) const {
    return static_cast<Attribute*>(MOD_ATTRIB::find_attrib(entity, m_type));
  }
};
