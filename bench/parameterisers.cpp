#include <benchmark/benchmark.h>

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepPrimAPI_MakeBox.hxx>

#include "bench/perforated_plate.h"
#include "fr/parameterisers.h"

// A pocket between the holes of a plate. The time should stay the same, whatever the number of holes.

namespace {

MOD_FACE FloorOfPocket(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces)
    if (face.isOnFace(FRPosition(5, 5, 2))) return face;
  return {};
}

void MeasurePocket(benchmark::State& state) {
  const TopoDS_Shape pocket = BRepPrimAPI_MakeBox(gp_Pnt(3, 3, 2), gp_Pnt(7, 7, 9));
  const TopoDS_Shape plate = PerforatedPlate(static_cast<int>(state.range(0)));
  MOD_BODY body = BodyFromShape(BRepAlgoAPI_Cut(plate, pocket));
  const MOD_FACE floor = FloorOfPocket(body);
  const TXPExtrudeParameterizer parameterizer;
  for (auto _ : state) {
    TXPExtrudeFeature feature;
    feature.FeatType = TXP_BLIND;
    feature.ExtrudeType = TXP_CUT;
    parameterizer.BuildChain(floor, TXP_BLIND, TXP_CUT, feature.FeatureFaces, feature.OtherFaces);
    if (!parameterizer.ParameterizeFeature(&feature)) state.SkipWithError("the pocket isn't measured");
  }
  body.delete_body();
}

}  // namespace

BENCHMARK(MeasurePocket)->Unit(benchmark::kMicrosecond)->Arg(10)->Arg(100)->Arg(1000);

BENCHMARK_MAIN();
