/*
 * Times the basic operations of AFRList, FRMap and hash_table on 1,000 to a million entries. All
 * but the sort fill the container with pointers into a vector of items, so the vector must outlive
 * the container and must not grow meanwhile. What stands before the loop over state is preparation
 * and isn't timed. CountEntries then turns the total time into figures for one entry, which can be
 * compared across sizes.
 */
#include "fr/foundation.h"

#include <benchmark/benchmark.h>

#include <random>
#include <vector>

// Lists, maps and the hash table with up to a million entries. The time for one entry should
// hardly grow with their number, but for the caches.

namespace {

struct Item {
  char size_of_a_small_record[64];
};

std::vector<Item> Items(const benchmark::State& state) {
  return std::vector<Item>(static_cast<std::size_t>(state.range(0)));
}

AFRList<Item*> ListOf(std::vector<Item>& items) {
  AFRList<Item*> list;
  for (Item& item : items) list.Append(&item);
  return list;
}

// Both counters are scaled by the number of iterations. With 1,000 entries and 10 iterations in 1
// ms, "entries" shows 10 million a second and "each", its inverse, 100 ns.
void CountEntries(benchmark::State& state) {
  state.counters["entries"] =
      benchmark::Counter(static_cast<double>(state.range(0)), benchmark::Counter::kIsIterationInvariantRate);
  state.counters["each"] = benchmark::Counter(
      static_cast<double>(state.range(0)), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void ListAppend(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  for (auto _ : state) benchmark::DoNotOptimize(ListOf(items).Count());
  CountEntries(state);
}

void ListContains(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  const AFRList<Item*> list = ListOf(items);
  for (auto _ : state) {
    for (Item& item : items) benchmark::DoNotOptimize(list.Contains(&item));
  }
  CountEntries(state);
}

void ListWalkForwards(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  const AFRList<Item*> list = ListOf(items);
  for (auto _ : state) {
    for (int i = 0; i < list.Count(); ++i) benchmark::DoNotOptimize(list[i]);
  }
  CountEntries(state);
}

void ListWalkBackwards(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  const AFRList<Item*> list = ListOf(items);
  for (auto _ : state) {
    for (int i = list.Count() - 1; i >= 0; --i) benchmark::DoNotOptimize(list[i]);
  }
  CountEntries(state);
}

/// The loop by which regions grow: it appends to the list that it walks.
void ListGrowWhileWalking(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  for (auto _ : state) {
    AFRList<Item*> region;
    region.Append(&items[0]);
    // Count() is read again at each step, as the list grows under the loop. Entry 0 leads to 1 and
    // 2, entry 1 to 3 and 4, and so on, so every index is reached; at / 2 leads back to entries
    // already listed, which AddUnique must turn down.
    for (int i = 0; i < region.Count(); ++i) {
      const std::size_t at = static_cast<std::size_t>(region[i] - items.data());
      for (const std::size_t next : {2 * at + 1, 2 * at + 2, at / 2}) {
        if (next < items.size()) region.AddUnique(&items[next]);
      }
    }
    if (region.Count() != static_cast<int>(items.size())) state.SkipWithError("not all reached");
  }
  CountEntries(state);
}

void ListRemoveAll(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  const AFRList<Item*> list = ListOf(items);
  for (auto _ : state) {
    state.PauseTiming();
    // RemoveList uses up its list, so each iteration needs a new copy. Copying is not timed, but
    // the destruction of both lists at the end of the body is.
    AFRList<Item*> rest = list;
    AFRList<Item*> gone = list;
    gone.Reverse();
    state.ResumeTiming();
    rest.RemoveList(gone);
  }
  CountEntries(state);
}

void ListSort(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  std::shuffle(items.begin(), items.end(), std::mt19937(1));
  AFRList<int> list;
  std::mt19937 random(1);
  // The fixed seed gives the same numbers in every run. They lie in 0 to 999, so b - a can't
  // overflow, and large lists hold many duplicates.
  for (int i = 0; i < state.range(0); ++i) list.Append(static_cast<int>(random() % 1000));
  for (auto _ : state) {
    AFRList<int> sorted = list;
    sorted.Sort([](int a, int b) { return b - a; });
  }
  CountEntries(state);
}

void MapFill(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  for (auto _ : state) {
    FRMap<Item*, int> map;
    for (Item& item : items) map[&item] = 1;
  }
  CountEntries(state);
}

void MapFind(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  FRMap<Item*, int> map;
  for (Item& item : items) map[&item] = 1;
  for (auto _ : state) {
    for (Item& item : items) benchmark::DoNotOptimize(map.Find(&item));
  }
  CountEntries(state);
}

void HashTableFill(benchmark::State& state) {
  std::vector<Item> items = Items(state);
  for (auto _ : state) {
    hash_table table;
    for (Item& item : items) table.add(&item, &item);
  }
  CountEntries(state);
}

}  // namespace

// Gives four sizes: 1,000, 10,000, 100,000 and 1,000,000. The macro starts with an arrow because
// it continues the expression that BENCHMARK opens.
#define SIZES ->RangeMultiplier(10)->Range(1000, 1000000)->Unit(benchmark::kMillisecond)
BENCHMARK(ListAppend) SIZES;
BENCHMARK(ListContains) SIZES;
BENCHMARK(ListWalkForwards) SIZES;
BENCHMARK(ListWalkBackwards) SIZES;
BENCHMARK(ListGrowWhileWalking) SIZES;
BENCHMARK(ListRemoveAll) SIZES;
BENCHMARK(ListSort) SIZES;
BENCHMARK(MapFill) SIZES;
BENCHMARK(MapFind) SIZES;
BENCHMARK(HashTableFill) SIZES;

BENCHMARK_MAIN();
