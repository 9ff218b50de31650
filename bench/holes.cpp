/*
 * Times the recognition of holes, once over a whole plate and once from a single picked face. Both
 * benchmarks build the plate before timing starts and free their results within the timed loop.
 * Both also check the number of results, so that a recogniser that finds too little can't pass for
 * a fast one.
 */
#include <benchmark/benchmark.h>

#include "bench/perforated_plate.h"
#include "fr/holes.h"

// The time for one hole should stay the same, whatever the number of holes around it.

namespace {

struct Plate {
  explicit Plate(const benchmark::State& state)
      : body(BodyFromShape(PerforatedPlate(static_cast<int>(state.range(0))))) {}
  ~Plate() { body.delete_body(); }
  MOD_BODY body;
};

void CountHoles(benchmark::State& state, double holes) {
  using benchmark::Counter;
  state.counters["hole"] = Counter(holes, Counter::kIsIterationInvariantRate | Counter::kInvert);
}

void RecogniseAndChain(benchmark::State& state) {
  const Plate plate(state);
  for (auto _ : state) {
    AFRList<FRHoleFeature*> features;
    AFRList<FRHoleChain*> chains;
    FRHoleRecognizeFeatures(plate.body, features, FRHoleRecognizerControls());
    FRHoleChainFeatures(features, chains, FRHoleChainerControls());
    if (chains.Count() != state.range(0)) state.SkipWithError("holes are missing");
    // Chains are built from the features, so they go first.
    FRHoleDeleteChains(chains);
    FRHoleDeleteFeatures(features);
  }
  CountHoles(state, static_cast<double>(state.range(0)));
}

void RecogniseAroundOneFace(benchmark::State& state) {
  const Plate plate(state);
  MODENT_LIST faces;
  plate.body.all_faces(faces);
  AFREntList<FRFACE> picked;
  for (int i = 0; i < faces.num_ents() && picked.Count() == 0; ++i)
    if (!MOD_FACE(faces[i]).is_planar()) picked.Append(faces[i]);
  for (auto _ : state) {
    AFRList<FRHoleFeature*> features;
    FRHoleRecognizeLocalFeatures(picked, features, FRHoleRecognizerControls(), FRHoleInteractiveControls());
    if (features.Count() != 1) state.SkipWithError("the hole is missing");
    FRHoleDeleteFeatures(features);
  }
  // One hole is expected in each iteration, however large the plate, so the time isn't divided by
  // range(0).
  CountHoles(state, 1);
}

}  // namespace

BENCHMARK(RecogniseAndChain)->Unit(benchmark::kMillisecond)->Arg(10)->Arg(100)->Arg(1000)->Arg(3000);
BENCHMARK(RecogniseAroundOneFace)->Unit(benchmark::kMicrosecond)->Arg(10)->Arg(100)->Arg(1000)->Arg(3000);

BENCHMARK_MAIN();
