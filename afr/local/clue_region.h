#pragma once

#include "fr/modeler.h"

/// Adds the faces that may belong to one feature with a seed face to a region: those that line a
/// pocket with it, stand on a boss or look into the same corner. The object lives for one growth,
/// which its constructor does.
///
/// In mode 1 each seed joins with one layer of neighbours. In mode 2 the region grows on from
/// every face that joins, and holds a seed only if it grows back to it. Others add nothing.
class AFR_CLUE_REGION {
 public:
  AFR_CLUE_REGION(const MODENT_LIST& seeds, MODENT_LIST& region, int mode);

 private:
  void grow_one_layer(const MOD_FACE& seed);
  void grow_recursive(const MOD_FACE& seed);
  void add_across_inner_loop(const MOD_LOOP& loop, MODENT_LIST& layer) const;

  const MODENT_LIST& m_seeds;
  MODENT_LIST& m_region;
};
