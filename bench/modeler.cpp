#include <benchmark/benchmark.h>

#include "bench/perforated_plate.h"

// Whole-body operations on perforated plates of 10 to 3,000 holes, two of whose faces carry
// as many loops. The time for one face should stay the same.

namespace {

/// A body that ends with the measurement.
struct Plate {
  explicit Plate(const benchmark::State& state) : body(BodyFromShape(PerforatedPlate(state.range(0)))) {}
  ~Plate() { body.delete_body(); }
  MOD_BODY body;
};

void CountFaces(benchmark::State& state) {
  const double faces = static_cast<double>(state.range(0)) + 6;
  using benchmark::Counter;
  state.counters["face"] = Counter(faces, Counter::kIsIterationInvariantRate | Counter::kInvert);
}

void Import(benchmark::State& state) {
  const TopoDS_Shape plate = PerforatedPlate(static_cast<int>(state.range(0)));
  for (auto _ : state) BodyFromShape(plate).delete_body();
  CountFaces(state);
}

void Export(benchmark::State& state) {
  const Plate plate(state);
  for (auto _ : state) benchmark::DoNotOptimize(ShapeFromBody(plate.body));
  CountFaces(state);
}

void Copy(benchmark::State& state) {
  const Plate plate(state);
  for (auto _ : state) plate.body.copy().delete_body();
  CountFaces(state);
}

/// Everything that is kept for a face goes with the motion.
template <class Ask>
void AfterMotion(benchmark::State& state, const Ask& ask) {
  Plate plate(state);
  for (auto _ : state) {
    state.PauseTiming();
    plate.body.transform(GetTranslateTransf({1, 0, 0}));
    state.ResumeTiming();
    ask(plate.body);
  }
  CountFaces(state);
}

void Volume(benchmark::State& state) {
  AfterMotion(state, [](const MOD_BODY& body) {
    double volume;
    benchmark::DoNotOptimize(body.volume(volume));
  });
}

void Box(benchmark::State& state) {
  AfterMotion(state, [](const MOD_BODY& body) { benchmark::DoNotOptimize(body.get_box()); });
}

void Check(benchmark::State& state) {
  AfterMotion(state, [](const MOD_BODY& body) { benchmark::DoNotOptimize(body.check()); });
}

/// What recognisers ask most: how every face meets its neighbours, and where.
void AskAllSides(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) {
    for (MOD_LOOP loop = MOD_FACE(faces[i]).loop(); loop.data(); loop = loop.next()) {
      MOD_COEDGE side = loop.start();
      do {
        benchmark::DoNotOptimize(side.partner());
        benchmark::DoNotOptimize(side.edge_mid_convexity());
        benchmark::DoNotOptimize(side.mid_pos());
        side = side.next();
      } while (side != loop.start());
    }
  }
}

void FirstWalk(benchmark::State& state) {
  AfterMotion(state, AskAllSides);
}

void Walk(benchmark::State& state) {
  const Plate plate(state);
  for (auto _ : state) AskAllSides(plate.body);
  CountFaces(state);
}

}  // namespace

#define HOLES ->Arg(10)->Arg(100)->Arg(1000)->Arg(3000)->Unit(benchmark::kMillisecond)
BENCHMARK(Import) HOLES;
BENCHMARK(Export) HOLES;
BENCHMARK(Copy) HOLES;
BENCHMARK(Volume) HOLES;
BENCHMARK(Box) HOLES;
BENCHMARK(Check) HOLES;
BENCHMARK(FirstWalk) HOLES;
BENCHMARK(Walk) HOLES;

BENCHMARK_MAIN();
