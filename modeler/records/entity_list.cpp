#include "fr/modeler/entity_list.h"

#include <algorithm>

namespace {

constexpr std::size_t kLinearSearch = 16;  // longer lists are searched through an index

}  // namespace

MODENT_LIST::MODENT_LIST() = default;
MODENT_LIST::MODENT_LIST(const MODENT_LIST& other) : m_entities(other.m_entities) {}
MODENT_LIST::MODENT_LIST(MODENT_LIST&& other) noexcept = default;
MODENT_LIST::~MODENT_LIST() = default;
MODENT_LIST& MODENT_LIST::operator=(MODENT_LIST other) noexcept {
  m_entities.swap(other.m_entities);
  m_index.swap(other.m_index);
  return *this;
}

void MODENT_LIST::push(const MOD_ENT& entity) {
  if (m_index) m_index->emplace(entity.data(), num_ents());
  m_entities.push_back(entity);
}

void MODENT_LIST::push(const MODENT_LIST& others) {
  const int count = others.num_ents();  // `others` may be this list
  for (int i = 0; i < count; ++i) push(others[i]);
}

void MODENT_LIST::add(const MOD_ENT& entity) {
  if (entity.data() && !find(entity)) push(entity);
}

void MODENT_LIST::add(const MODENT_LIST& others) {
  const int count = others.num_ents();
  for (int i = 0; i < count; ++i) add(others[i]);
}

int MODENT_LIST::find(const MOD_ENT& entity, int* index) const {
  int at = -1;
  if (m_entities.size() <= kLinearSearch) {
    const auto it = std::find(m_entities.begin(), m_entities.end(), entity);
    if (it != m_entities.end()) at = static_cast<int>(it - m_entities.begin());
  } else {
    if (!m_index) {
      m_index = std::make_unique<FirstIndex>(m_entities.size());
      for (int i = 0; i < num_ents(); ++i) m_index->emplace(m_entities[static_cast<std::size_t>(i)].data(), i);
    }
    const auto it = m_index->find(entity.data());
    if (it != m_index->end()) at = it->second;
  }
  if (index) *index = at;
  return at >= 0;
}

int MODENT_LIST::remove(const MOD_ENT& entity) {
  int at = -1;
  if (!find(entity, &at)) return 0;
  const bool last = at == num_ents() - 1;
  m_entities.erase(m_entities.begin() + at);
  if (m_index && last)
    m_index->erase(entity.data());
  else
    m_index.reset();
  return 1;
}

void MODENT_LIST::insert(const MOD_ENT& entity, int index) {
  const int at = std::clamp(index, 0, num_ents());
  m_entities.insert(m_entities.begin() + at, entity);
  m_index.reset();
}

void MODENT_LIST::clear() {
  m_entities.clear();
  m_index.reset();
}
