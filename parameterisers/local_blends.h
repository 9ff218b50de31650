#pragma once

#include "fr/cfl.h"

/// Fillets and chamfers around a face, marked for as long as this lives. Where the host marked some itself,
/// its marks count.
class LocalBlends {
 public:
  explicit LocalBlends(const AFREntList<FRFACE>& faces);
  ~LocalBlends();
  LocalBlends(const LocalBlends&) = delete;
  LocalBlends& operator=(const LocalBlends&) = delete;

 private:
  AFRList<CflFeature*> m_blends;
};

/// The faces with all others that a few steps lead to.
AFREntList<FRFACE> Surroundings(AFREntList<FRFACE> faces);
/// Whether a fillet or chamfer is marked on one of them.
bool AnyIsMarked(const AFREntList<FRFACE>& faces);
