#include "modeler/records/controls.h"

#include "fr/modeler/operations.h"

Controls controls;
int chamferSupressionThruSM = 0;
double MDLGeometryUtils::m_resolution = FR_RESABS;

namespace {

int* ValueOf(MIL_CONTROL_TYPE code) {
  switch (code) {
    case MIL_CONTROL_TYPE::healingChecks:
      return &controls.healingChecks;
    case MIL_CONTROL_TYPE::looseSameness:
      return &controls.looseSameness;
    case MIL_CONTROL_TYPE::unused:
      return &controls.unused;
    case MIL_CONTROL_TYPE::bodySense:
      return &controls.bodySense;
  }
  return nullptr;
}

}  // namespace

int mil_set_control_state(MIL_CONTROL_TYPE code, int value) {
  int* control = ValueOf(code);
  if (!control) return 0;
  *control = value;
  return 1;
}

int mil_get_control_state(MIL_CONTROL_TYPE code, int& value) {
  const int* control = ValueOf(code);
  if (!control) return 0;
  value = *control;
  return 1;
}

int MILControls::setPartnerAcrossAirFlag(int on) {
  return std::exchange(controls.partnerSide, on ? 1 : 0);
}
