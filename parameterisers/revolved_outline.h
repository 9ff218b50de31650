#pragma once

#include "fr/cfl.h"

/// The line about which a feature is revolved.
struct RevolveAxis {
  FRPosition point;
  FRUnitVector direction;
};

/// The outline of a revolved feature, which ends where fillets and chamfers around it begin, prolonged to the sharp
/// edges that these replaced. A new sheet.
MOD_BODY ProlongToSharpEdges(const MOD_BODY& outline, const RevolveAxis& axis, const AFRList<CflFeature*>& blends);
