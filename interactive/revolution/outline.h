#pragma once

#include "interactive/revolution/surfaces.h"

struct OutlineOptions {
  const AFREntList<FRFACE>* keep = nullptr;  // never trimmed from the ends
  const AFREntList<FRFACE>* caps = nullptr;  // flat faces that close the volume
  bool is_groove = false;
};

/// Half of the section through the axis, at the start of the turn.
struct RevolvedOutline {
  MOD_BODY sheet;  // the caller's; null when the faces don't form an outline
  double angle = 0;
};
RevolvedOutline FindOutline(AFREntList<FRFACE>& faces, const RevolveAxis& axis, const OutlineOptions& options);
