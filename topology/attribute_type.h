#pragma once

#include "fr/modeler.h"

/// An attribute type of the module, defined when the first attribute of it is made.
template <class Attribute>
class AttributeType {
 public:
  explicit constexpr AttributeType(const char* name) : name_(name) {}
  ~AttributeType() { Remove(); }
  AttributeType(const AttributeType&) = delete;
  AttributeType& operator=(const AttributeType&) = delete;

  void Define(const MOD_ENT& anchor) {
    if (!type_) type_ = MOD_ATTRIB_DEF::define_attrib_type(name_, anchor);
  }
  int IsDefined() const { return type_ != nullptr; }
  /// For attributes that are made without Attach.
  const MOD_ATTRIB_DEF& Defined(const MOD_ENT& anchor) {
    Define(anchor);
    return *type_;
  }
  /// Deletes all attributes of the type.
  void Remove() { MOD_ATTRIB_DEF::remove_attrib_type(type_); }

  /// Null for a null entity.
  Attribute* Attach(const MOD_ENT& entity) {
    if (!entity.data()) return nullptr;
    Define(entity);
    return new Attribute(entity, *type_);
  }
  /// Null when the entity carries none.
  Attribute* Find(const MOD_ENT& entity) const {
    return static_cast<Attribute*>(MOD_ATTRIB::find_attrib(entity, type_));
  }
  /// Takes the entity's attributes off it without deleting them.
  void Detach(const MOD_ENT& entity) const { MOD_ATTRIB::cleanup_attrib(entity, type_); }
  /// Deletes all there are, on any body; how many.
  int DeleteAttributes() { return type_ ? type_->delete_attribs() : 0; }

 private:
  const char* name_;
  MOD_ATTRIB_DEF* type_ = nullptr;
};
