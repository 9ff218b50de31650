#include "modeler/records/pooled.h"

#include <memory_resource>
#include <mutex>
#include <new>
#include <utility>
#include <vector>

#ifdef __SANITIZE_ADDRESS__  // which finds what is read after its end only without a pool

void* Pooled::operator new(std::size_t size) {
  return ::operator new(size);
}
void Pooled::operator delete(void* memory, std::size_t) {
  ::operator delete(memory);
}

#else

namespace {

/// Memory that came back, chained to the next of its size.
struct Spare {
  Spare* next;
};

/// Finds a block in a few steps, where the standard pools search: that took about a tenth of a removal's time.
struct Pool {
  std::mutex mutex;  // the host's handles may end while another of its threads is in a call
  std::pmr::monotonic_buffer_resource memory;
  std::vector<Spare*> spares;  // by size in bytes
  std::size_t inUse = 0;

  Spare*& SpareOf(std::size_t size) {
    if (size >= spares.size()) spares.resize(size + 1);
    return spares[size];
  }
};

/// Never ends, as hosts may delete their last bodies after everything else.
Pool& ThePool() {
  static auto* const pool = new Pool;
  return *pool;
}

}  // namespace

void* Pooled::operator new(std::size_t size) {
  Pool& pool = ThePool();
  const std::lock_guard<std::mutex> lock(pool.mutex);
  Spare*& spare = pool.SpareOf(size);
  void* const memory = spare ? std::exchange(spare, spare->next) : pool.memory.allocate(size);
  ++pool.inUse;
  return memory;
}

/// The last one gives all memory back.
void Pooled::operator delete(void* memory, std::size_t size) {
  Pool& pool = ThePool();
  const std::lock_guard<std::mutex> lock(pool.mutex);
  Spare*& spare = pool.SpareOf(size);
  spare = new (memory) Spare{spare};
  if (--pool.inUse > 0) return;
  pool.spares.clear();
  pool.memory.release();
}

#endif
