#pragma once

#include "fr/modeler.h"

/// The part of a plane that a section of a body may fill: what lies in the body's box, and a
/// little more, so that a plane on its rim counts.
class CuttingSheet {
 public:
  CuttingSheet(const FRPosition& point, const FRUnitVector& normal, const FRBox& box);
  ~CuttingSheet();
  CuttingSheet(const CuttingSheet&) = delete;
  CuttingSheet& operator=(const CuttingSheet&) = delete;
  const MOD_BODY& Body() const { return m_body; }

 private:
  MOD_BODY m_body;
};
