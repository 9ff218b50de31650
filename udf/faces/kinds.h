#pragma once

#include <cstdio>

#include "udf/faces/kind_ids.h"

// What a template asks of the faces and contacts that stand for its own. A kind computes a value
// from an element, or from two. A template's graph keeps one object for each kind and element,
// with the value found there; matching asks it whether an element of the part fits.

struct UdfNodeRecord;
struct UdfArcRecord;

/// Kinds that a template relaxes together.
enum class UdfKindGroup { angle = 1, axes = 2, geometry = 3, topology = 4, convexity = 5 };

/// How values are compared at the levels of a kind's object.
enum class UdfRule {
  code,       // 1: equal; others: anything goes
  count,      // 1: equal; 0 and 2: at least as many; 3: at most as many
  angle,      // 0: within the object's tolerance; 1: equal; 2: larger; 3: smaller; 4: in its range
  direction,  // 0: parallel within the object's tolerance; others: parallel
  flag,       // always equal
  number,     // 0: within the object's tolerance; others: equal
};

template <class Record>
struct UdfAttribDefinition {
  UdfKindId id;
  const char* name;  // null: never written
  UdfKindGroup group;
  UdfRule rule;
  bool isListed;  // in graphs
  double (*value)(const Record&);
  bool (*applies)(const Record&);  // null: to all elements
};

template <class Record>
struct UdfRelationDefinition {
  UdfKindId id;
  const char* name;
  UdfKindGroup group;
  UdfRule rule;
  bool isListed;
  bool (*evaluate)(const Record& a, const Record& b, double& value);  // false: makes no sense for these two
};

template <class Definition>
class UdfKind {
 public:
  explicit UdfKind(const Definition& definition) : m_definition(&definition) {}

  int GetKindId() const { return m_definition->id; }
  int IsInGroup(UdfKindGroup group) const { return m_definition->group == group; }
  /// A negative level: fits everything.
  void SetLevel(int level) { Level = level; }
  /// Compares by it from then on.
  void SetTolerance(double tolerance) {
    Tol = tolerance;
    Level = 0;
  }

  double Value = 0.0;
  int Level = 1;
  double Tol = 0.0;

 protected:
  const Definition* m_definition;
};

template <class Record>
class UdfAttribKind : public UdfKind<UdfAttribDefinition<Record>> {
 public:
  explicit UdfAttribKind(const UdfAttribDefinition<Record>& definition);

  /// Makes this the object of an element; 0 when the kind doesn't apply to it.
  int Compute(const Record& element);
  /// At the object's own level unless one is given.
  int Match(const Record& element, int level = -1) const;
  void Save(FILE* stream) const;

  const Record* Element = nullptr;
  double high = 0.0, low = 0.0;

 private:
  int MatchValue(const Record& element, int level) const;
};

template <class Record>
class UdfRelationKind : public UdfKind<UdfRelationDefinition<Record>> {
 public:
  using UdfKind<UdfRelationDefinition<Record>>::UdfKind;

  /// Makes this the object of a pair; 0 when the relation doesn't hold.
  int Compute(const Record& a, const Record& b);
  int Match(const Record& a, const Record& b, int level = -1) const;
  void Save(FILE* stream) const;

  const Record* Parent1 = nullptr;
  const Record* Parent2 = nullptr;

 private:
  int MatchValue(const Record& a, const Record& b, int level) const;
};

extern template class UdfAttribKind<UdfNodeRecord>;
extern template class UdfAttribKind<UdfArcRecord>;
extern template class UdfRelationKind<UdfNodeRecord>;
extern template class UdfRelationKind<UdfArcRecord>;
