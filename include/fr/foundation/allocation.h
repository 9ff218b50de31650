#pragma once

#include <cstddef>
#include <memory>
#include <new>

#include "fr/export.h"

/// The process heap; null when no memory is left.
FR_API void* afrAllocMem(std::size_t size);
FR_API void afrFreeMem(void* memory);

/// Where the nodes of lists and maps come from and go back to. A host may put functions of
/// its own here, both together and before its first other call.
extern FR_API void* (*afrAlloc)(std::size_t size);
extern FR_API void (*afrFree)(void* memory);

/// Makes an object in memory from the host's hook; throws std::bad_alloc when there is none.
template <class T, class... Arguments>
T* FRNew(Arguments&&... arguments) {
  std::unique_ptr<void, void (*)(void*)> memory(afrAlloc(sizeof(T)), afrFree);
  if (!memory) throw std::bad_alloc();
  T* object = new (memory.get()) T{std::forward<Arguments>(arguments)...};
  memory.release();
  return object;
}

template <class T>
void FRDelete(T* object) {
  object->~T();
  afrFree(object);
}
