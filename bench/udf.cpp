/*
 * Measures the time per hole that faceset recognition needs on perforated plates of 100 to 16000
 * holes. The template comes from a separate plate with one hole, and a pass whose feature count
 * differs from the number of holes reports an error.
 */
#include <benchmark/benchmark.h>

#include "bench/perforated_plate.h"
#include "fr/udf.h"

// The time for one hole should stay the same, whatever the number of holes around it.

namespace {

/// A template of the first hole's wall.
UdfFacesetTemplate* ShowHole(const MOD_BODY& plate) {
  MODENT_LIST faces;
  plate.all_faces(faces);
  UdfFacesetTemplate* tmpl = nullptr;
  for (const MOD_FACE face : faces) {
    if (face.is_planar()) continue;
    AFREntList<FRFACE> wall;
    wall.Append(face);
    UdfDefineFacesetTemplate({plate, wall, "hole", {}, {}}, tmpl);
    break;
  }
  return tmpl;
}

void FindCopies(benchmark::State& state) {
  UdfInitializeSession();
  MOD_BODY one = BodyFromShape(PerforatedPlate(1));
  MOD_BODY plate = BodyFromShape(PerforatedPlate(static_cast<int>(state.range(0))));
  AFRList<UdfFacesetTemplate*> templates;
  templates.Append(ShowHole(one));
  for (auto _ : state) {
    AFRList<UdfFacesetFeature*> features;
    UdfRecognizeFacesetFeatures(plate, templates, features);
    if (features.Count() != state.range(0)) state.SkipWithError("holes are missing");
    UdfDeleteFeatures(features);
  }
  using benchmark::Counter;
  // The inverted rate is the time divided by holes times iterations: 10 passes over 1000 holes in
  // 2 s give 2 / (10 * 1000) = 0.0002 s.
  state.counters["hole"] =
      Counter(static_cast<double>(state.range(0)), Counter::kIsIterationInvariantRate | Counter::kInvert);
  UdfDeleteTemplates(templates);
  one.delete_body();
  plate.delete_body();
  UdfTerminateSession();
}

}  // namespace

BENCHMARK(FindCopies)->Arg(100)->Arg(1000)->Arg(4000)->Arg(16000)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
