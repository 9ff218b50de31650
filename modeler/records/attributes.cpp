#include "fr/modeler/attributes.h"

#include "modeler/records/records.h"

// ---- slots on an entity

MOD_ATTRIB* AttributeSlots::Newest(const MOD_ATTRIB_DEF* type) const {
  for (int i = m_count; i-- > 0;)
    if (At(i).type == type) return At(i).attrib;
  return nullptr;
}

void AttributeSlots::Attach(MOD_ATTRIB* attrib, const MOD_ATTRIB_DEF* type) {
  if (m_count < 2) {
    m_inline[m_count++] = {type, attrib};
    return;
  }
  if (!m_more) m_more = std::make_unique<std::vector<Slot>>();
  m_more->push_back({type, attrib});
  ++m_count;
}

void AttributeSlots::Detach(const MOD_ATTRIB* attrib) {
  for (int i = 0; i < m_count; ++i) {
    if (At(i).attrib != attrib) continue;
    for (int j = i + 1; j < m_count; ++j) At(j - 1) = At(j);
    if (m_count > 2) m_more->pop_back();
    --m_count;
    return;
  }
}

void AttributeSlots::DetachAll(const MOD_ATTRIB_DEF* type) {
  while (MOD_ATTRIB* attrib = Newest(type)) {
    Detach(attrib);
    attrib->m_entity = MOD_ENT();
  }
}

void AttributeSlots::DeleteAll() {
  while (m_count > 0) delete At(m_count - 1).attrib;
}

void AttributeSlots::CloneTo(MDLEntity* other, bool split) const {
  for (int i = 0; i < m_count; ++i) {
    MOD_ATTRIB* clone = At(i).attrib->clone(split);
    if (!clone) continue;
    clone->m_entity = MOD_ENT(other);
    other->attributes.Attach(clone, clone->m_type);
  }
}

// ---- types

namespace {

/// Null is "undefined", which differs from an empty prefix.
std::unique_ptr<std::string>& Prefix() {
  static std::unique_ptr<std::string> prefix;
  return prefix;
}

}  // namespace

const char* MOD_ATTRIB_DEF::get_attrib_prefix() {
  return Prefix() ? Prefix()->c_str() : nullptr;
}

void MOD_ATTRIB_DEF::define_attrib_prefix(const char* prefix) {
  Prefix() = prefix ? std::make_unique<std::string>(prefix) : nullptr;
}

void MOD_ATTRIB_DEF::remove_attrib_prefix() {
  Prefix().reset();
}

MOD_ATTRIB_DEF* MOD_ATTRIB_DEF::define_attrib_type(const char* name, const MOD_ENT&) {
  return new MOD_ATTRIB_DEF((Prefix() ? *Prefix() : std::string()) + (name ? name : ""));
}

void MOD_ATTRIB_DEF::remove_attrib_type(MOD_ATTRIB_DEF*& type) {
  delete type;
  type = nullptr;
}

MOD_ATTRIB_DEF::~MOD_ATTRIB_DEF() {
  delete_attribs();
}

int MOD_ATTRIB_DEF::delete_attribs() {
  int deleted = 0;
  for (; m_first; ++deleted) delete m_first;
  return deleted;
}

// ---- attributes

namespace {

/// A body lists a dead record for its attributes only. Without any, the record can end on whatever thread its last
/// handle does, and reaches nothing that others use.
void TakeOffListIfBare(MDLEntity* record) {
  if (!record->departed || !record->attributes.empty()) return;
  record->body->departed.erase(record);
  record->departed = false;
}

}  // namespace

MOD_ATTRIB::MOD_ATTRIB(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type)
    : m_type(const_cast<MOD_ATTRIB_DEF*>(&type)), m_entity(entity), m_next(m_type->m_first) {
  if (m_next) m_next->m_previous = this;
  m_type->m_first = this;
  if (m_entity.data()) m_entity.data()->attributes.Attach(this, m_type);
}

MOD_ATTRIB::MOD_ATTRIB(const MOD_ATTRIB& other) : MOD_ATTRIB(MOD_ENT(), *other.m_type) {}

MOD_ATTRIB::~MOD_ATTRIB() {
  if (MDLEntity* const record = m_entity.data()) {
    record->attributes.Detach(this);
    TakeOffListIfBare(record);
  }
  (m_previous ? m_previous->m_next : m_type->m_first) = m_next;
  if (m_next) m_next->m_previous = m_previous;
}

MOD_ATTRIB* MOD_ATTRIB::find_attrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF* type) {
  return entity.data() && type ? entity.data()->attributes.Newest(type) : nullptr;
}

void MOD_ATTRIB::cleanup_attrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF* type) {
  if (!entity.data() || !type) return;
  entity.data()->attributes.DetachAll(type);
  TakeOffListIfBare(entity.data());
}

MOD_ATTRIB* MOD_ATTRIB::clone(bool) const {
  return nullptr;
}
