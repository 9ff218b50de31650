#pragma once

#include <memory>
#include <string>

#include "fr/export.h"
#include "fr/foundation/list.h"
#include "fr/foundation/watch.h"

/// A named value in an attribute set. GetKind tells which of the classes below it is.
class FR_API FRValue {
 public:
  explicit FRValue(const char* name) : m_name(name ? name : "") {}
  virtual ~FRValue();
  virtual int GetKind() const { return 0; }
  virtual std::unique_ptr<FRValue> Copy() const { return std::make_unique<FRValue>(*this); }
  const char* GetName() const { return m_name.c_str(); }

 private:
  std::string m_name;
};

template <class Content, int kind>
class FRValueOf : public FRValue {
 public:
  static constexpr int kKind = kind;

  FRValueOf(const char* name, const Content& content) : FRValue(name), value(content) {}
  int GetKind() const override { return kKind; }
  std::unique_ptr<FRValue> Copy() const override { return std::make_unique<FRValueOf>(*this); }

  Content value;
};

using FRIntValue = FRValueOf<int, 1>;
using FRInt64Value = FRValueOf<long long, 2>;
using FRDoubleValue = FRValueOf<double, 3>;
using FRStringValue = FRValueOf<std::string, 4>;

/// Values by name, in the order in which they came. A name keeps its kind: a value of another
/// kind is refused (0), and asking for another kind finds nothing (0, output untouched).
class FR_API FRAttribSet : private AFRList<FRValue*> {
  using Values = AFRList<FRValue*>;

 public:
  FRAttribSet() = default;
  /// A copy has values of its own.
  FRAttribSet(const FRAttribSet& other);
  FRAttribSet& operator=(const FRAttribSet& other);
  ~FRAttribSet();

  int AddValue(const char* name, int value);
  int AddValue(const char* name, long long value);
  int AddValue(const char* name, double value);
  int AddValue(const char* name, const char* value);

  int GetValue(const char* name, int& value) const;
  int GetValue(const char* name, long long& value) const;
  int GetValue(const char* name, double& value) const;
  /// The text stays valid until the value is replaced or removed.
  int GetValue(const char* name, const char*& value) const;

  int RemoveValue(const char* name);

  using Values::begin;
  using Values::Count;
  using Values::end;
  using Values::operator[];

 private:
  FRValue* FindValue(const char* name) const;
  template <class Kind, class Content>
  int Store(const char* name, const Content& content);
  template <class Kind, class Content>
  int Read(const char* name, Content& content) const;
};

/// An object that carries named values. They mark this one object: a copy starts without any.
class FR_API FRObject {
 public:
  FRObject();
  FRObject(const FRObject&);
  FRObject& operator=(const FRObject&);
  ~FRObject();

  /// The values, made at the first call.
  FRAttribSet* GetAttrib();

 private:
  std::unique_ptr<FRAttribSet> m_attribs;
};

/// The base of features, chains and clusters. What refers to one learns when it has been deleted.
class FR_API FRFeature : public FRObject {
 public:
  const FRLifeline& Lifeline() const { return m_lifeline; }

 private:
  FRLifeline m_lifeline;
};
