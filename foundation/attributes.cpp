#include "fr/foundation/attributes.h"

#include <cstring>

namespace {

/// The value as one of its kind, null when it is of another or missing.
template <class Kind>
Kind* As(FRValue* value) {
  return value && value->GetKind() == Kind::kKind ? static_cast<Kind*>(value) : nullptr;
}

}  // namespace

FRValue::~FRValue() = default;

FRAttribSet::FRAttribSet(const FRAttribSet& other) : Values() {
  for (const FRValue* value : other) {
    auto copy = value->Copy();
    Append(copy.get());
    copy.release();
  }
}

FRAttribSet& FRAttribSet::operator=(const FRAttribSet& other) {
  FRAttribSet copy(other);
  std::swap<Values>(*this, copy);
  return *this;
}

FRAttribSet::~FRAttribSet() {
  for (FRValue* value : *this) delete value;
}

FRValue* FRAttribSet::FindValue(const char* name) const {
  if (!name) return nullptr;
  for (FRValue* value : *this) {
    if (std::strcmp(value->GetName(), name) == 0) return value;
  }
  return nullptr;
}

template <class Kind, class Content>
int FRAttribSet::Store(const char* name, const Content& content) {
  if (!name) return 0;
  FRValue* const present = FindValue(name);
  if (!present) {
    auto value = std::make_unique<Kind>(name, content);
    Append(value.get());
    value.release();
    return 1;
  }
  Kind* const value = As<Kind>(present);
  if (!value) return 0;
  value->value = content;
  return 1;
}

int FRAttribSet::AddValue(const char* name, int value) {
  return Store<FRIntValue>(name, value);
}

int FRAttribSet::AddValue(const char* name, long long value) {
  return Store<FRInt64Value>(name, value);
}

int FRAttribSet::AddValue(const char* name, double value) {
  return Store<FRDoubleValue>(name, value);
}

int FRAttribSet::AddValue(const char* name, const char* value) {
  return value ? Store<FRStringValue>(name, value) : 0;
}

template <class Kind, class Content>
int FRAttribSet::Read(const char* name, Content& content) const {
  const Kind* const value = As<Kind>(FindValue(name));
  if (!value) return 0;
  content = value->value;
  return 1;
}

int FRAttribSet::GetValue(const char* name, int& value) const {
  return Read<FRIntValue>(name, value);
}

int FRAttribSet::GetValue(const char* name, long long& value) const {
  return Read<FRInt64Value>(name, value);
}

int FRAttribSet::GetValue(const char* name, double& value) const {
  return Read<FRDoubleValue>(name, value);
}

int FRAttribSet::GetValue(const char* name, const char*& value) const {
  const FRStringValue* const text = As<FRStringValue>(FindValue(name));
  if (!text) return 0;
  value = text->value.c_str();
  return 1;
}

int FRAttribSet::RemoveValue(const char* name) {
  const std::unique_ptr<FRValue> value(FindValue(name));
  return value && Remove(value.get());
}

FRObject::FRObject() = default;
FRObject::FRObject(const FRObject&) {}
FRObject::~FRObject() = default;

FRObject& FRObject::operator=(const FRObject& other) {
  if (this != &other) m_attribs.reset();
  return *this;
}

FRAttribSet* FRObject::GetAttrib() {
  if (!m_attribs) m_attribs = std::make_unique<FRAttribSet>();
  return m_attribs.get();
}
