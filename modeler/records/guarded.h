#pragma once

#include <Standard_Failure.hxx>
#include <exception>

/// The answer of `work`, or `refused` when Open CASCADE gives up inside: nothing throws
/// out of the layer.
template <class Work, class Answer = decltype(std::declval<Work>()())>
Answer Guarded(const Work& work, Answer refused = Answer()) {
  try {
    return work();
  } catch (const Standard_Failure&) {
    return refused;
  } catch (const std::exception&) {
    return refused;
  }
}
