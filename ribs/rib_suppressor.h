#pragma once

#include "fr/ribs.h"

/// Takes ribs off a body. A rib that stands on or against another one may only go once that one
/// has gone, so the list is tried again as long as any rib goes.
class RibSuppressor {
 public:
  RibSuppressor(const MOD_BODY& body, const AFRList<FRRibFeature*>& ribs, const FRRibSuppressionControls& controls)
      : m_ribs(ribs), m_body(body), m_controls(controls) {}

  void SuppressRibList();

 private:
  /// `is_as_found`: no other rib has gone since its faces were found.
  bool SuppressRib(FRRibFeature* rib, bool isAsFound);
  bool Remove(FRRibFeature& rib, const FRRibFeature& now);
  /// Makes their solid as well.
  bool RemoveFaces(const AFREntList<FRFACE>& faces, const AFREntList<FRFACE>& foot, MOD_BODY& solid);
  bool MayGo(const FRRibFeature& rib) const;

  const AFRList<FRRibFeature*> m_ribs;
  const MOD_BODY m_body;
  const FRRibSuppressionControls m_controls;
};
