#include "fr/foundation/controls.h"

namespace {

constexpr double kDefaultVolToleranceFactor = 0.01;  // of the volume

}  // namespace

#define FR_CONTROL(code, number, name, initial) int afr_controls::m_b##name = initial;
#include "fr/foundation/controls.def"
#undef FR_CONTROL
double afr_controls::m_bVolToleranceFactor = kDefaultVolToleranceFactor;
int afr_controls::m_bAllowAdvanceRecognitionPhase = 0;

namespace {

struct Switch {
  AFR_CONTROL_TYPE code;
  int* value;
};

const Switch kSwitches[] = {
#define FR_CONTROL(code, number, name, initial) {AFR_CONTROL_##code, &afr_controls::m_b##name},
#include "fr/foundation/controls.def"
#undef FR_CONTROL
    {AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE, &afr_controls::m_bAllowAdvanceRecognitionPhase},
};

int* FindSwitch(AFR_CONTROL_TYPE code) {
  for (const Switch& known : kSwitches) {
    if (known.code == code) return known.value;
  }
  return nullptr;
}

}  // namespace

int afr_controls::afr_ctrl_get_set_state(AFR_CONTROL_TYPE code, int& value, int set, int newValue) {
  int* const known = FindSwitch(code);
  if (!known) return 0;
  value = *known;
  if (set == 1) *known = newValue;
  return 1;
}

double afr_controls::afr_ctrl_get_value(AFR_CONTROL_TYPE code) {
  return code == AFR_CONTROL_VOL_TOLERANCE_FACTOR ? m_bVolToleranceFactor : 0.0;
}

void afr_controls::afr_ctrl_set_value(AFR_CONTROL_TYPE code, double value) {
  m_bVolToleranceFactor = code == AFR_CONTROL_VOL_TOLERANCE_FACTOR ? value : kDefaultVolToleranceFactor;
}

int afr_set_control_state(AFR_CONTROL_TYPE code, int value) {
  int before = 0;
  return afr_controls::afr_ctrl_get_set_state(code, before, 1, value);
}

int afr_get_control_state(AFR_CONTROL_TYPE code, int& value) {
  return afr_controls::afr_ctrl_get_set_state(code, value, 0, 0);
}

int afr_set_control_value(AFR_CONTROL_TYPE code, double value) {
  afr_controls::afr_ctrl_set_value(code, value);
  return 1;
}

int afr_get_control_value(AFR_CONTROL_TYPE code, double& value) {
  value = afr_controls::afr_ctrl_get_value(code);
  return 1;
}
