#pragma once

#include <memory>
#include <string>
#include <vector>

#include "fr/values.h"

/// A value of one of three kinds.
struct FRCompHoleParamValue {
  int kind = 0;  // 0 and 1: integer, 2: real, 3: text
  union {
    int integer;
    double real = 0.0;
    char* text;
  };
};

/// A named measure of a compound hole. Texts are copied.
class FR_API feature_params {
 public:
  feature_params(const char* name, double value);
  feature_params(const char* name, const FRCompHoleParamValue& value);
  feature_params(const feature_params& other);
  feature_params& operator=(const feature_params& other);

  const char* get_param_name() const { return m_name.c_str(); }
  const FRCompHoleParamValue& get_param_value() const { return m_value; }
  /// 0 unless it is a real one.
  double value() const { return m_value.kind == 2 ? m_value.real : 0.0; }
  /// The one that was set before.
  feature_params* next() const { return m_next; }
  /// "#HD#6.000000"; to be released with delete[].
  char* dump_param() const;

 private:
  friend class COMPOUND_FEATURE;
  std::string Text() const;
  void SetValue(const FRCompHoleParamValue& value);

  std::string m_name, m_text;
  FRCompHoleParamValue m_value;
  feature_params* m_next = nullptr;
};

/// A compound hole: the holes that make it up, in the direction in which they were read,
/// with its measures. The holes stay their source's.
class FR_API COMPOUND_FEATURE {
 public:
  COMPOUND_FEATURE(const char* name, const AFR_Lin_List& members, const FRUnitVector& direction);
  COMPOUND_FEATURE(const COMPOUND_FEATURE& other);
  COMPOUND_FEATURE& operator=(const COMPOUND_FEATURE& other);

  /// Setting a name again adds a second measure; 1.
  int set_param(const char* name, double value);
  int set_param(const char* name, const FRCompHoleParamValue& value);
  /// The one that was set last.
  feature_params* get_param_list_ptr() const { return m_params.empty() ? nullptr : m_params.back().get(); }
  int get_param_count() const { return static_cast<int>(m_params.size()); }

  void* getAtomicFeaturePtr(int i) const { return i < m_count ? m_members[i] : nullptr; }
  /// How many of the members belong to it.
  int get_compfeat_num() const { return m_count; }
  void setAtomicFeatCount(int count) { m_count = count; }
  const char* get_compfeat_name() const { return m_name.c_str(); }
  FRUnitVector get_feat_dir() const { return m_direction; }
  int getChainID() const { return m_chainId; }
  int setChainID(int id) { return m_chainId = id, 1; }
  int getFeatureID() const { return m_featureId; }
  int setFeatureID(int id) { return m_featureId = id, 1; }

  /// "4#Name#HOLE#Basic Feature Ids# 7  7  #HT#..." with the chain's id for each member and the
  /// newest measure first; to be released with delete[].
  char* dump_param() const;

 private:
  int Add(feature_params param);

  std::string m_name;
  std::vector<std::unique_ptr<feature_params>> m_params;
  AFR_Lin_List m_members;
  int m_count;
  FRUnitVector m_direction;
  int m_chainId = -1;
  int m_featureId = -1;
};

/// Groups compound holes that `same` finds alike. The groups are new lists of the caller's.
FR_API int generate_compound_hole_patterns(const AFR_Lin_List& features, AFR_Lin_List& groups,
                                           int (*same)(COMPOUND_FEATURE*, COMPOUND_FEATURE*));
