#pragma once

#include "foundation/guarded_call.h"

/// The answer of `work`. Whatever is thrown in it becomes a notification and the answer of a failure.
template <class Answer, class Work>
Answer AfrGuarded(Answer failure, const Work& work) {
  try {
    return work();
  } catch (...) {
    FRTellOfException();
    return failure;
  }
}
