#include <benchmark/benchmark.h>

#include "bench/perforated_plate.h"
#include "fr/suppression.h"

// Removing one hole should not take longer on a plate with thousands.

namespace {

void RemoveOneHole(benchmark::State& state) {
  MOD_BODY plate = BodyFromShape(PerforatedPlate(static_cast<int>(state.range(0))));
  plate.SetSuppressionOrderType(static_cast<eFRDeleteFaceOption>(state.range(1)));
  MODENT_LIST faces;
  plate.all_faces(faces);
  AFREntList<FRFACE> wall;
  for (int i = 0; i < faces.num_ents() && wall.Count() == 0; ++i)
    if (!MOD_FACE(faces[i]).is_planar()) wall.Append(faces[i]);
  for (auto _ : state) {
    MilRollback undo;
    undo.SetMark(plate);
    FRVolumeFeature hole(wall, {}, FRVolumeType::depression);
    if (!FRSuppressor().DeleteFaces(plate, &hole, FRDeleteFacesControls())) state.SkipWithError("refused");
    undo.Rollback(plate);
    undo.DeleteMark(plate);
  }
  plate.delete_body();
}

}  // namespace

// By the surfaces around the hole, and by the modeler.
BENCHMARK(RemoveOneHole)->Unit(benchmark::kMicrosecond)->ArgsProduct({{10, 100, 1000, 3000}, {1, 2}});

BENCHMARK_MAIN();
