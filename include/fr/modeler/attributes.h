#pragma once

#include <string>

#include "fr/modeler/handles.h"

class MOD_ATTRIB;

/// An attribute type. Modules keep the pointer in a static and define the type again
/// whenever that static is null.
class FR_API MOD_ATTRIB_DEF {
 public:
  /// A new type named prefix + name; the anchor is not kept.
  static MOD_ATTRIB_DEF* define_attrib_type(const char* name, const MOD_ENT& anchor);
  /// Deletes the type and nulls the pointer.
  static void remove_attrib_type(MOD_ATTRIB_DEF*& type);
  /// Deletes every attribute of the type, attached or not, on any body.
  ~MOD_ATTRIB_DEF();
  MOD_ATTRIB_DEF(const MOD_ATTRIB_DEF&) = delete;
  MOD_ATTRIB_DEF& operator=(const MOD_ATTRIB_DEF&) = delete;

  /// The same without the type; returns how many.
  int delete_attribs();
  const std::string& name() const { return m_name; }

  /// Null when undefined.
  static const char* get_attrib_prefix();
  static void define_attrib_prefix(const char* prefix);
  static void remove_attrib_prefix();

 private:
  friend class MOD_ATTRIB;
  explicit MOD_ATTRIB_DEF(std::string name) : m_name(std::move(name)) {}

  std::string m_name;
  MOD_ATTRIB* m_first = nullptr;  // every attribute of the type, newest first
};

/// An object on an entity, whose record it keeps. Modules derive from it.
class FR_API MOD_ATTRIB {
 public:
  /// Attaches; several of one type may hang on one entity.
  MOD_ATTRIB(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type);
  /// The copy is unattached, of the same type.
  MOD_ATTRIB(const MOD_ATTRIB& other);
  /// Leaves the attachment alone.
  MOD_ATTRIB& operator=(const MOD_ATTRIB&) { return *this; }
  /// Takes itself off its entity and its type's list.
  virtual ~MOD_ATTRIB();

  /// The newest of the type, or null.
  static MOD_ATTRIB* find_attrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF* type);
  /// Detaches all of the type without deleting them.
  static void cleanup_attrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF* type);

  /// Asked when the entity's body is copied (`split` false) and when a piece is cut off
  /// the entity (true). A class whose attribute travels returns a copy of itself, which
  /// the layer hangs on the new entity.
  virtual MOD_ATTRIB* clone(bool split) const;

 private:
  friend class MOD_ATTRIB_DEF;
  friend class AttributeSlots;

  MOD_ATTRIB_DEF* m_type;
  MOD_ENT m_entity;  // null when unattached
  MOD_ATTRIB* m_next = nullptr;
  MOD_ATTRIB* m_previous = nullptr;
};
