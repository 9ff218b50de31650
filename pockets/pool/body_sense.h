#pragma once

#include "fr/modeler.h"

/// Shows bodies as if their faces looked outwards, 1, or inwards, 0, for as long as this lives.
class McPocketBodySense {
 public:
  explicit McPocketBodySense(int sense) {
    mil_get_control_state(MIL_CONTROL_TYPE::bodySense, m_former);
    mil_set_control_state(MIL_CONTROL_TYPE::bodySense, sense);
  }
  ~McPocketBodySense() { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, m_former); }
  McPocketBodySense(const McPocketBodySense&) = delete;
  McPocketBodySense& operator=(const McPocketBodySense&) = delete;

 private:
  int m_former = 1;
};
