#pragma once

#include "modeler/faces/face_moments.h"

/// What the loops of a face enclose together. A plate or a tube is measured anew with each of its holes that goes: only
/// what that hole enclosed changes.
struct LoopSum {
  const void* surface = nullptr;  // the geometry that it was measured on
  bool along = true;              // as the face ran then
  FRPosition origin;
  double base = 0;  // height on a tube up to which its loops enclose it

  FaceMoments moments;                // of the loops that have a share
  std::vector<Ref<MDLLoop>> missing;  // came or changed since; some may have gone again
};

struct LoopShare {
  std::shared_ptr<LoopSum> sum;
  FaceMoments moments;
};

/// Before what is known of the loop is dropped.
void TakeOutOfSum(MDLLoop* loop);
