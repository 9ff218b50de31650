#pragma once

#include <cstdio>
#include <memory>

#include "fr/export.h"

class AFR_Lin_List;

/// The switches of automatic recognition, by the codes under which a host sets them.
enum AFR_CONTROL_TYPE : int {
#define FR_CONTROL(code, number, name, initial) AFR_CONTROL_##code = number,
#include "fr/foundation/controls.def"
#undef FR_CONTROL
  AFR_CONTROL_VOL_TOLERANCE_FACTOR = 410,
  AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE = 413,
};

/// Their values, from loading to unloading the library.
class FR_API afr_controls {
 public:
  static double m_bVolToleranceFactor;
  static int m_bAllowAdvanceRecognitionPhase;
  static double getVolToleranceFactor() { return m_bVolToleranceFactor; }
  static int getAdvanceRecognitionPhase() { return m_bAllowAdvanceRecognitionPhase; }

#define FR_CONTROL(code, number, name, initial) \
  static int m_b##name;                         \
  static int get##name() {                      \
    return m_b##name;                           \
  }
#include "fr/foundation/controls.def"
#undef FR_CONTROL

  /// Reads a switch, and sets it when `set` is 1. 0 for a code that is not one of an int.
  static int afr_ctrl_get_set_state(AFR_CONTROL_TYPE code, int& value, int set, int newValue);
  static double afr_ctrl_get_value(AFR_CONTROL_TYPE code);
  static void afr_ctrl_set_value(AFR_CONTROL_TYPE code, double value);
};

/// 0 for an unknown code, which changes nothing.
FR_API int afr_set_control_state(AFR_CONTROL_TYPE code, int value);
FR_API int afr_get_control_state(AFR_CONTROL_TYPE code, int& value);

/// For AFR_CONTROL_VOL_TOLERANCE_FACTOR. Setting any other code puts that factor back to its default,
/// reading any other gives 0; both answer 1 in every case.
FR_API int afr_set_control_value(AFR_CONTROL_TYPE code, double value);
FR_API int afr_get_control_value(AFR_CONTROL_TYPE code, double& value);

/// The state of one recognition run. The driver of the run keeps one on its stack; all others
/// reach it through afr_glob_ptr.
class FR_API afr_globals {
 public:
  afr_globals();
  ~afr_globals();
  afr_globals(const afr_globals&) = delete;
  afr_globals& operator=(const afr_globals&) = delete;

  /// The next feature id: 1, 2, 3...
  int afr_get_fea_id() { return ++last_feature_id; }

  int pass = 0;
  int last_feature_id = 0;
  std::unique_ptr<AFR_Lin_List> queue;
  std::unique_ptr<AFR_Lin_List> stack;
};

/// Null between runs.
extern FR_API afr_globals* afr_glob_ptr;

/// Where automatic recognition writes what it does; null to keep quiet.
extern FR_API FILE* glob_afr_debug_file;
