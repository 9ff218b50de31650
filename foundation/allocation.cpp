#include "fr/foundation/allocation.h"

#include <cstdlib>

void* afrAllocMem(std::size_t size) {
  return std::malloc(size);
}

void afrFreeMem(void* memory) {
  std::free(memory);
}

void* (*afrAlloc)(std::size_t) = afrAllocMem;
void (*afrFree)(void*) = afrFreeMem;
