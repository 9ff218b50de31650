#pragma once

#include <cstddef>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

#include "fr/modeler/handles.h"

/// An ordered list of entities that owns nothing. Membership is constant-time, as
/// region growing and "what is new in this body" ask it for every face.
class FR_API MODENT_LIST {
 public:
  MODENT_LIST();
  MODENT_LIST(const MODENT_LIST& other);
  MODENT_LIST(MODENT_LIST&& other) noexcept;
  MODENT_LIST& operator=(MODENT_LIST other) noexcept;
  ~MODENT_LIST();

  /// Append; repeats and null handles are kept.
  void push(const MOD_ENT& entity);
  void push(const MODENT_LIST& others);
  /// Append what is not there yet; null handles are ignored.
  void add(const MOD_ENT& entity);
  void add(const MODENT_LIST& others);
  void Add(const MOD_ENT& entity) { add(entity); }
  void Add(const MODENT_LIST& others) { add(others); }

  /// 1 with the first index, or 0 with index -1.
  int find(const MOD_ENT& entity, int* index = nullptr) const;
  int Find(const MOD_ENT& entity, int* index = nullptr) const { return find(entity, index); }
  /// Removes the first match, order kept; 1 when there was one.
  int remove(const MOD_ENT& entity);
  void insert(const MOD_ENT& entity, int index);
  void clear();

  std::vector<MOD_ENT>::const_iterator begin() const { return m_entities.begin(); }
  std::vector<MOD_ENT>::const_iterator end() const { return m_entities.end(); }
  int num_ents() const { return static_cast<int>(m_entities.size()); }
  /// Null when out of range.
  MOD_ENT operator[](int index) const {
    return index >= 0 && index < num_ents() ? m_entities[static_cast<std::size_t>(index)] : MOD_ENT();
  }

 private:
  using FirstIndex = std::unordered_map<const MDLEntity*, int>;

  std::vector<MOD_ENT> m_entities;
  mutable std::unique_ptr<FirstIndex> m_index;  // built when a long list is searched
};
using MILEntList = MODENT_LIST;
using MDLEntList = MODENT_LIST;

/// Entity to value, in insertion order.
template <class K, class V>
class MILMap {
 public:
  V& operator[](const K& key) {
    for (auto& entry : m_entries)
      if (entry.first == key) return entry.second;
    m_entries.emplace_back(key, V());
    return m_entries.back().second;
  }
  const V* Find(const K& key) const {
    for (const auto& entry : m_entries)
      if (entry.first == key) return &entry.second;
    return nullptr;
  }
  int Count() const { return static_cast<int>(m_entries.size()); }

 private:
  std::vector<std::pair<K, V>> m_entries;
};
