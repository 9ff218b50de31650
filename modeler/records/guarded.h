#pragma once

#include <Standard_Failure.hxx>
#include <exception>

#include "modeler/records/quiet_kernel.h"

/// The answer of `work`, or `refused` when Open CASCADE gives up inside: nothing throws
/// out of the layer, and the host hears nothing of it.
template <class Work, class Answer = decltype(std::declval<Work>()())>
Answer Guarded(const Work& work, Answer refused = Answer()) {
  const QuietKernel quiet;
  try {
    return work();
  } catch (const Standard_Failure&) {
    return refused;
  } catch (const std::exception&) {
    return refused;
  }
}
