#pragma once

#include "fr/ribs.h"

/// Takes ribs off a body. A rib that stands on or against another one may only go once that one
/// has gone, so the list is tried again as long as any rib goes.
class RibSuppressor {
 public:
  RibSuppressor(const MOD_BODY& body, const AFRList<FRRibFeature*>& ribs, const FRRibSuppressionControls& controls)
      : ribs_(ribs), body_(body), controls_(controls) {}

  void SuppressRibList();

 private:
  /// `is_as_found`: no other rib has gone since its faces were found.
  bool SuppressRib(FRRibFeature* rib, bool is_as_found);
  bool Remove(FRRibFeature& rib, const FRRibFeature& now);
  bool MayGo(const FRRibFeature& rib) const;

  const AFRList<FRRibFeature*> ribs_;
  const MOD_BODY body_;
  const FRRibSuppressionControls controls_;
};
