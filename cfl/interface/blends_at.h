#pragma once

#include "fr/cfl.h"

/// The fillets and chamfers at some faces, for as long as this lives. None is too wide: the part may be measured in any
/// unit.
class BlendsAt {
 public:
  explicit BlendsAt(AFREntList<FRFACE> faces);
  ~BlendsAt() { CflDeleteFeatures(m_blends); }
  BlendsAt(const BlendsAt&) = delete;
  BlendsAt& operator=(const BlendsAt&) = delete;

  auto begin() const { return m_blends.begin(); }
  auto end() const { return m_blends.end(); }

 private:
  AFRList<CflFeature*> m_blends;
};
