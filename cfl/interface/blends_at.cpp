/*
 * Collects the blends through the local recognition call, with chamfer width unlimited.
 */
#include "cfl/interface/blends_at.h"

#include <cmath>

BlendsAt::BlendsAt(AFREntList<FRFACE> faces) {
  CflChamferControls anyWidth;
  anyWidth.SetMaxWidth(HUGE_VAL);
  CflRecognizeFilletsAndChamfersLocal(faces, m_blends, nullptr, &anyWidth);
}
