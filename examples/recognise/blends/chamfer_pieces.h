#pragma once

#include <map>
#include <utility>
#include <vector>

#include "../print.h"
#include "fr/cfl.h"

// What slots leave of chamfers.

/// The faces of a body by their surfaces, but for those that are known.
class Pieces {
 public:
  Pieces(const MOD_BODY& body, const Blends& known);
  /// Those that lie on a face of another body.
  AFREntList<FRFACE> On(const MOD_FACE& whole) const;
  /// Those that have the same surface.
  AFREntList<FRFACE> Beside(const MOD_FACE& face) const;

 private:
  std::multimap<double, MOD_FACE> m_bySurface;
};

/// Pieces without a side that is wider than they are, each with a chamfer that tells it.
std::vector<std::pair<FRFACE, const CflFeature*>> OtherPieces(const MOD_BODY& body,
                                                              const AFRList<CflFeature*>& features,
                                                              const Blends& known);
