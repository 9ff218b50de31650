/*
 * Keeps a compound hole with its members, direction and named parameters, and writes the
 * parameters out as text. The hole owns each parameter it is given, and every new one links to the
 * former head of the list, so readers walk it through next(). Texts that are handed out are new
 * char arrays, which the receiver frees with delete[].
 */
#include "fr/compound/feature.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

namespace {

// Hosts read these strings in buffers of at least this size.
constexpr std::size_t kEntrySize = 80, kDumpSize = 200;

// The trailing () zeroes the array, which ends the text although only its characters are copied.
// With `least` 80, a text of 5 characters gets 80 bytes and one of 100 gets 101.
char* NewString(const std::string& text, std::size_t least) {
  char* copy = new char[std::max(text.size() + 1, least)]();
  std::memcpy(copy, text.data(), text.size());
  return copy;
}

// 1.5 becomes "1.500000". With sign, point, six decimals and the closing zero the longest text
// takes 318 characters.
std::string SixDecimals(double value) {
  char text[400];  // the longest double has 309 digits before its point
  std::snprintf(text, sizeof text, "%.6f", value);
  return text;
}

}  // namespace

feature_params::feature_params(const char* name, double value) : m_name(name ? name : "") {
  m_value.kind = 2;
  m_value.real = value;
}

feature_params::feature_params(const char* name, const FRCompHoleParamValue& value) : m_name(name ? name : "") {
  SetValue(value);
}

// Goes through SetValue so that a text value points into this object's own string, not into the
// other's.
feature_params::feature_params(const feature_params& other) : m_name(other.m_name), m_next(other.m_next) {
  SetValue(other.m_value);
}

feature_params& feature_params::operator=(const feature_params& other) {
  if (this == &other) return *this;
  m_name = other.m_name;
  m_next = other.m_next;
  SetValue(other.m_value);
  return *this;
}

// A text (kind 3) is copied and the pointer turned to the copy, so the caller's buffer may go away
// afterwards. Null counts as an empty text.
void feature_params::SetValue(const FRCompHoleParamValue& value) {
  m_value = value;
  if (value.kind != 3) return;
  m_text = value.text ? value.text : "";
  m_value.text = m_text.data();
}

// A real 2.5 named D gives "#D#2.500000". An unknown kind gives nothing at all, not even the name.
std::string feature_params::Text() const {
  const std::string start = "#" + m_name + "#";
  switch (m_value.kind) {
    case 0:
    case 1:
      return start + std::to_string(m_value.integer);
    case 2:
      return start + SixDecimals(m_value.real);
    case 3:
      return start + m_text;
    default:
      return {};
  }
}

char* feature_params::dump_param() const {
  return NewString(Text(), kEntrySize);
}

COMPOUND_FEATURE::COMPOUND_FEATURE(const char* name, const AFR_Lin_List& members, const FRUnitVector& direction)
    : m_name(name ? name : ""), m_members(members), m_count(members.num_entry()), m_direction(direction) {}

COMPOUND_FEATURE::COMPOUND_FEATURE(const COMPOUND_FEATURE& other)
    : COMPOUND_FEATURE(other.m_name.c_str(), other.m_members, other.m_direction) {
  *this = other;
}

COMPOUND_FEATURE& COMPOUND_FEATURE::operator=(const COMPOUND_FEATURE& other) {
  if (this == &other) return *this;
  m_name = other.m_name;
  m_members = other.m_members;
  m_count = other.m_count;
  m_direction = other.m_direction;
  m_chainId = other.m_chainId;
  m_featureId = other.m_featureId;
  // The parameters are added again one by one, oldest first, because their copied links would
  // still lead into the other hole's list.
  m_params.clear();
  for (const auto& param : other.m_params) Add(*param);
  return *this;
}

int COMPOUND_FEATURE::Add(feature_params param) {
  // The old head has to be read before the push makes this parameter part of the list.
  param.m_next = get_param_list_ptr();
  m_params.push_back(std::make_unique<feature_params>(param));
  return 1;
}

int COMPOUND_FEATURE::set_param(const char* name, double value) {
  return Add({name, value});
}

int COMPOUND_FEATURE::set_param(const char* name, const FRCompHoleParamValue& value) {
  return Add({name, value});
}

char* COMPOUND_FEATURE::dump_param() const {
  // The leading number counts the name and the ids as entries too: three parameters give 5.
  std::string text = std::to_string(m_params.size() + 2) + "#Name#" + m_name + "#Basic Feature Ids# ";
  for (int i = 0; i < m_count; ++i) text += std::to_string(m_chainId) + "  ";
  for (const feature_params* param = get_param_list_ptr(); param; param = param->next()) text += param->Text();
  return NewString(text, kDumpSize);
}

int generate_compound_hole_patterns(const AFR_Lin_List& features, AFR_Lin_List& groups,
                                    int (*same)(COMPOUND_FEATURE*, COMPOUND_FEATURE*)) {
  AFR_Lin_List left = features;
  while (left.num_entry() > 0) {
    auto* first = static_cast<COMPOUND_FEATURE*>(left.pop());
    auto group = std::make_unique<AFR_Lin_List>();
    group->push(first);
    AFR_Lin_List others;
    // The rest are compared with `first` alone, not with one another, so `same` has to be
    // transitive for the groups not to depend on the order.
    for (int i = 0; i < left.num_entry(); ++i) {
      (same(first, static_cast<COMPOUND_FEATURE*>(left[i])) ? *group : others).push(left[i]);
    }
    // From here on the new list belongs to whoever holds `groups`.
    groups.push(group.release());
    left = others;
  }
  // Groups that were in the list before the call are counted as well.
  return groups.num_entry();
}
