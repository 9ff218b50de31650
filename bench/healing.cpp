/*
 * Times local changes to a perforated plate: healing over a hole or a notch, and drilling another
 * hole. Each benchmark builds one plate, and Repeat makes the change between setting a rollback
 * mark and returning to it. The times therefore include marking and rolling back, not just the
 * change.
 */
#include <benchmark/benchmark.h>

#include "bench/perforated_plate.h"

// Changes to a plate with more and more holes. Only what lies near them should cost time.

namespace {

/// Runs a change again and again from the same state.
template <class Change>
void Repeat(benchmark::State& state, const MOD_BODY& plate, const Change& change) {
  for (auto _ : state) {
    MilRollback undo;
    undo.SetMark(plate);
    if (!change()) state.SkipWithError("refused");
    undo.Rollback(plate);
    undo.DeleteMark(plate);
  }
}

MOD_BODY Plate(const benchmark::State& state) {
  return BodyFromShape(PerforatedPlate(static_cast<int>(state.range(0))));
}

// The cylinder always ends at z = 6, 1 above the plate's top. Depth 2 starts it at z = 3; depth 5
// starts it at z = 0, so it goes right through.
MOD_BODY Drill(double x, double y, double depth) {
  return mil_modeler->create_body_from_cyl({x, y, 5 - depth}, FRZAxis, 1, depth + 1);
}

void RemoveOneHole(benchmark::State& state) {
  MOD_BODY plate = Plate(state);
  MODENT_LIST faces, wall;
  plate.all_faces(faces);
  for (int i = 0; i < faces.num_ents() && wall.num_ents() == 0; ++i)
    if (!MOD_FACE(faces[i]).is_planar()) wall.add(faces[i]);
  Repeat(state, plate, [&] { return plate.delete_faces_heal(wall); });
  plate.delete_body();
}

void RemoveANotch(benchmark::State& state) {
  MOD_BODY plate = Plate(state);
  MODENT_LIST before, after, notch;
  plate.all_faces(before);
  if (!plate.subtract(Drill(-5, -5, 2))) state.SkipWithError("no notch");
  plate.all_faces(after);
  // The notch's faces are those that the body gained through the cut. They are listed once and
  // used in each iteration, so a rollback has to bring the same faces back.
  for (int i = 0; i < after.num_ents(); ++i)
    if (!before.find(after[i])) notch.add(after[i]);
  Repeat(state, plate, [&] { return plate.delete_faces_heal(notch); });
  plate.delete_body();
}

void DrillOneMore(benchmark::State& state) {
  MOD_BODY plate = Plate(state);
  Repeat(state, plate, [&] { return plate.subtract(Drill(5, 5, 5)); });
  plate.delete_body();
}

}  // namespace

BENCHMARK(RemoveOneHole)->Unit(benchmark::kMicrosecond)->Arg(10)->Arg(1000)->Arg(10000);
BENCHMARK(RemoveANotch)->Unit(benchmark::kMicrosecond)->Arg(10)->Arg(1000)->Arg(10000);
BENCHMARK(DrillOneMore)->Unit(benchmark::kMicrosecond)->Arg(10)->Arg(1000)->Arg(10000);

BENCHMARK_MAIN();
