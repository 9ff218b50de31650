#pragma once

#include <string>
#include <vector>

#include "fr/compound/feature.h"
#include "fr/compound/hole_info.h"

/// A word that holes are compared with, as ids of symbols: "CYL", "COND" for a cone that
/// narrows along the reading direction, "CONI" for one that widens, "CONAPX" for one with a
/// tip, and "+" and "-" for convex and concave ends.
class FR_API reg_expression {
 public:
  reg_expression(const char* const* names, int count);
  /// 0 when out of range.
  int get_symbol(int i) const { return i >= 0 && i < get_num_symbols() ? m_ids[i] : 0; }
  int get_num_symbols() const { return static_cast<int>(m_ids.size()); }

 private:
  std::vector<int> m_ids;
};

class COMPFEAT_TEMPLATE;

/// 1 accepts the members as a compound hole.
using FRCompHoleCheck = int (*)(TXHoleInfoInterface*, AFR_Lin_List& members, FRUnitVector& direction,
                                COMPFEAT_TEMPLATE*);
/// Sets the measures of a new compound hole.
using FRCompHoleMeasure = int (*)(TXHoleInfoInterface*, COMPOUND_FEATURE&, COMPFEAT_TEMPLATE*);
/// A host's own: gets the AFR_Lin_List of members to check, or the COMPOUND_FEATURE to measure.
using FRCompHoleUserCallback = int (*)(void*);

/// A kind of compound hole.
class FR_API COMPFEAT_TEMPLATE {
 public:
  COMPFEAT_TEMPLATE(const char* name, const char* const* symbols, int count, FRCompHoleCheck check,
                    FRCompHoleMeasure measure, int allowAsSubChain)
      : m_name(name ? name : ""),
        m_expression(symbols, count),
        m_allowAsSubChain(allowAsSubChain),
        m_check(check),
        m_measure(measure) {}

  const char* get_template_name() const { return m_name.c_str(); }
  const reg_expression& get_reg_expression() const { return m_expression; }
  /// Whether holes may go on behind those that fit.
  int GetAllowTemplateAsSubChainFlag() const { return m_allowAsSubChain; }
  void SetAllowTemplateAsSubChainFlag(int allow) { m_allowAsSubChain = allow; }
  FRCompHoleCheck GetCheck() const { return m_check; }
  FRCompHoleMeasure GetMeasure() const { return m_measure; }
  void SetCallbacks(FRCompHoleUserCallback check, FRCompHoleUserCallback measure) {
    m_userCheck = check;
    m_userMeasure = measure;
  }
  FRCompHoleUserCallback CallCCBK() const { return m_userCheck; }
  FRCompHoleUserCallback CallACBK() const { return m_userMeasure; }

 private:
  std::string m_name;
  reg_expression m_expression;
  int m_allowAsSubChain;
  FRCompHoleCheck m_check;
  FRCompHoleMeasure m_measure;
  FRCompHoleUserCallback m_userCheck = nullptr;
  FRCompHoleUserCallback m_userMeasure = nullptr;
};
