#pragma once

#include "fr/cfl.h"

/// Fillets and chamfers around a face, marked for as long as this lives.
class LocalBlends {
 public:
  explicit LocalBlends(const AFREntList<FRFACE>& faces);
  ~LocalBlends();
  LocalBlends(const LocalBlends&) = delete;
  LocalBlends& operator=(const LocalBlends&) = delete;

 private:
  AFRList<CflFeature*> blends_;
};

/// The faces with all others that a few steps lead to.
AFREntList<FRFACE> Surroundings(AFREntList<FRFACE> faces);
