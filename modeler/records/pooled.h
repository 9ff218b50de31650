#pragma once

#include <cstddef>

/// For what comes and goes by the hundred with each removal. From a pool it is at hand again, where a heap that has
/// seen much use would gather it from far apart: on a part with thousands of features, that took most of the time.
struct Pooled {
  static void* operator new(std::size_t size);
  static void operator delete(void* memory, std::size_t size);
};
