#include "fr/modeler/attributes.h"

#include "modeler/records/records.h"

// ---- slots on an entity

MOD_ATTRIB* AttributeSlots::Newest(const MOD_ATTRIB_DEF* type) const {
  for (int i = count_; i-- > 0;)
    if (At(i).type == type) return At(i).attrib;
  return nullptr;
}

void AttributeSlots::Attach(MOD_ATTRIB* attrib, const MOD_ATTRIB_DEF* type) {
  if (count_ < 2) {
    inline_[count_++] = {type, attrib};
    return;
  }
  if (!more_) more_ = std::make_unique<std::vector<Slot>>();
  more_->push_back({type, attrib});
  ++count_;
}

void AttributeSlots::Detach(const MOD_ATTRIB* attrib) {
  for (int i = 0; i < count_; ++i) {
    if (At(i).attrib != attrib) continue;
    for (int j = i + 1; j < count_; ++j) At(j - 1) = At(j);
    if (count_ > 2) more_->pop_back();
    --count_;
    return;
  }
}

void AttributeSlots::DetachAll(const MOD_ATTRIB_DEF* type) {
  while (MOD_ATTRIB* attrib = Newest(type)) {
    Detach(attrib);
    attrib->entity_ = nullptr;
  }
}

void AttributeSlots::DeleteAll() {
  while (count_ > 0) delete At(count_ - 1).attrib;
}

void AttributeSlots::CloneTo(MDLEntity* copy, bool split) const {
  for (int i = 0; i < count_; ++i) {
    MOD_ATTRIB* clone = At(i).attrib->clone(split);
    if (!clone) continue;
    clone->entity_ = copy;
    copy->attributes.Attach(clone, clone->type_);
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
  for (; first_; ++deleted) delete first_;
  return deleted;
}

// ---- attributes

MOD_ATTRIB::MOD_ATTRIB(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type)
    : type_(const_cast<MOD_ATTRIB_DEF*>(&type)), entity_(entity.data()), next_(type_->first_) {
  if (next_) next_->previous_ = this;
  type_->first_ = this;
  if (entity_) entity_->attributes.Attach(this, type_);
}

MOD_ATTRIB::MOD_ATTRIB(const MOD_ATTRIB& other) : MOD_ATTRIB(MOD_ENT(), *other.type_) {}

MOD_ATTRIB::~MOD_ATTRIB() {
  if (entity_) entity_->attributes.Detach(this);
  (previous_ ? previous_->next_ : type_->first_) = next_;
  if (next_) next_->previous_ = previous_;
}

MOD_ATTRIB* MOD_ATTRIB::find_attrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF* type) {
  return entity.data() && type ? entity.data()->attributes.Newest(type) : nullptr;
}

void MOD_ATTRIB::cleanup_attrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF* type) {
  if (entity.data() && type) entity.data()->attributes.DetachAll(type);
}

MOD_ATTRIB* MOD_ATTRIB::clone(bool) const {
  return nullptr;
}
