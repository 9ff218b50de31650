#pragma once

#include <cstdio>
#include <string>
#include <vector>

#include "fr/compound.h"

/// "HOLE CT 3 CD 12": the name and the measures, in the order in which they were set.
inline std::string Describe(const void* compholes, int i) {
  char name[20] = {};
  if (!afr_get_comphole_name(compholes, i, name, 19)) return "none";
  std::string text = name;
  for (int k = afr_get_comphole_param_count(compholes, i); k > 0; --k) {
    char measure[8] = {}, number[40];
    double value = 0;
    afr_get_comphole_parameter(compholes, i, k, measure, 7, value);
    std::snprintf(number, sizeof number, " %s %.4g", measure, value);
    text += number;
  }
  return text;
}

/// A list of templates: the default ones, or none yet.
class Templates {
 public:
  enum Kind { Default, None };
  explicit Templates(Kind kind = Default) {
    kind == Default ? afr_make_default_comphole_templates(m_list)
                    : afr_make_default_comphole_templates(m_list, 0, nullptr, nullptr);
  }
  ~Templates() { afr_delete_comphole_templates(m_list); }
  Templates(const Templates&) = delete;
  Templates& operator=(const Templates&) = delete;
  operator void*&() { return m_list; }

 private:
  void* m_list = nullptr;
};

/// The compound holes of a source; they live as long as this.
class FoundCompHoles {
 public:
  FoundCompHoles(void* source, FR_HOLE_PREPROCESSOR kind, void* templates, const FRVector& direction = {}) {
    double along[3];
    direction.get(along);
    count = afr_extract_compholes(source, along, list, templates, kind);
  }
  ~FoundCompHoles() { afr_delete_compholes(list); }
  FoundCompHoles(const FoundCompHoles&) = delete;
  FoundCompHoles& operator=(const FoundCompHoles&) = delete;

  std::vector<std::string> DescribeAll() const {
    std::vector<std::string> all;
    for (int i = 0; i < count; ++i) all.push_back(Describe(list, i));
    return all;
  }
  FRVector Direction(int i) const {
    double along[3] = {};
    afr_get_comphole_dir(list, i, along);
    return FRVector(along);
  }

  int count;
  void* list = nullptr;
};
