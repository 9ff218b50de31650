#include "fr/modeler/entity_list.h"

#include <algorithm>

namespace {

constexpr std::size_t kLinearSearch = 16;  // longer lists are searched through an index

}  // namespace

MODENT_LIST::MODENT_LIST() = default;
MODENT_LIST::MODENT_LIST(const MODENT_LIST& other) : entities_(other.entities_) {}
MODENT_LIST::MODENT_LIST(MODENT_LIST&& other) noexcept = default;
MODENT_LIST::~MODENT_LIST() = default;
MODENT_LIST& MODENT_LIST::operator=(MODENT_LIST other) noexcept {
  entities_.swap(other.entities_);
  index_.swap(other.index_);
  return *this;
}

void MODENT_LIST::push(const MOD_ENT& entity) {
  if (index_) index_->emplace(entity.data(), num_ents());
  entities_.push_back(entity);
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
  if (entities_.size() <= kLinearSearch) {
    const auto it = std::find(entities_.begin(), entities_.end(), entity);
    if (it != entities_.end()) at = static_cast<int>(it - entities_.begin());
  } else {
    if (!index_) {
      index_ = std::make_unique<FirstIndex>(entities_.size());
      for (int i = 0; i < num_ents(); ++i) index_->emplace(entities_[static_cast<std::size_t>(i)].data(), i);
    }
    const auto it = index_->find(entity.data());
    if (it != index_->end()) at = it->second;
  }
  if (index) *index = at;
  return at >= 0;
}

int MODENT_LIST::remove(const MOD_ENT& entity) {
  int at = -1;
  if (!find(entity, &at)) return 0;
  const bool last = at == num_ents() - 1;
  entities_.erase(entities_.begin() + at);
  if (index_ && last)
    index_->erase(entity.data());
  else
    index_.reset();
  return 1;
}

void MODENT_LIST::insert(const MOD_ENT& entity, int index) {
  const int at = std::clamp(index, 0, num_ents());
  entities_.insert(entities_.begin() + at, entity);
  index_.reset();
}

void MODENT_LIST::clear() {
  entities_.clear();
  index_.reset();
}
