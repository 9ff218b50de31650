#include "modeler/records/pooled.h"

#include <memory_resource>
#include <mutex>
#include <new>

#ifdef __SANITIZE_ADDRESS__  // which finds what is read after its end only without a pool

void* Pooled::operator new(std::size_t size) {
  return ::operator new(size);
}
void Pooled::operator delete(void* memory, std::size_t) {
  ::operator delete(memory);
}

#else

namespace {

struct Pool {
  std::mutex mutex;  // the host's handles may end while another of its threads is in a call
  std::pmr::unsynchronized_pool_resource memory;
  std::size_t inUse = 0;
};

/// Never ends, as hosts may delete their last bodies after everything else.
Pool& ThePool() {
  static auto* const pool = new Pool;
  return *pool;
}

}  // namespace

void* Pooled::operator new(std::size_t size) {
  const std::lock_guard<std::mutex> lock(ThePool().mutex);
  void* const memory = ThePool().memory.allocate(size);
  ++ThePool().inUse;
  return memory;
}

/// The last one gives all memory back.
void Pooled::operator delete(void* memory, std::size_t size) {
  const std::lock_guard<std::mutex> lock(ThePool().mutex);
  ThePool().memory.deallocate(memory, size);
  if (--ThePool().inUse == 0) ThePool().memory.release();
}

#endif
