/*
 * Times how extruded and revolved cuts are picked and measured on plates with 4 or 3,025 holes.
 * Each benchmark cuts its feature between the first four holes, centred on (5, 5), and finds the
 * starting face by a point known to lie on it. From there BuildChain gathers the feature's faces,
 * and ParameterizeFeature measures them.
 */
#include <benchmark/benchmark.h>

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCone.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>

#include "bench/perforated_plate.h"
#include "fr/parameterisers.h"

// A feature between the holes of a plate. The time should stay the same, whatever the number of holes.

namespace {

// Returns the first face that holds the point, or a default MOD_FACE if none does. On an edge the
// order of the faces would decide.
MOD_FACE FaceAt(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces)
    if (face.isOnFace(point)) return face;
  return {};
}

MOD_BODY PlateWithPocket(int holes) {
  // The box runs from z = 2 to 9, past the plate's top at z = 5, which leaves a pocket 3 deep. Its
  // corner (3, 3) is about 4.2 from the hole's centre at the origin and so clears the radius of 3.
  const TopoDS_Shape pocket = BRepPrimAPI_MakeBox(gp_Pnt(3, 3, 2), gp_Pnt(7, 7, 9));
  return BodyFromShape(BRepAlgoAPI_Cut(PerforatedPlate(holes), pocket));
}

/// From the picked floor to the pocket's faces, past the blends that are found around it.
void PickPocket(benchmark::State& state) {
  MOD_BODY body = PlateWithPocket(static_cast<int>(state.range(0)));
  const MOD_FACE floor = FaceAt(body, {5, 5, 2});
  TXPExtrudeParameterizer parameterizer;
  parameterizer.SetCFLRecognitionFlag(1);
  for (auto _ : state) {
    AFREntList<FRFACE> faces, others;
    if (!parameterizer.BuildChain(floor, TXP_BLIND, TXP_CUT, faces, others)) state.SkipWithError("no pocket is found");
  }
  body.delete_body();
}

void MeasurePocket(benchmark::State& state) {
  MOD_BODY body = PlateWithPocket(static_cast<int>(state.range(0)));
  const MOD_FACE floor = FaceAt(body, {5, 5, 2});
  const TXPExtrudeParameterizer parameterizer;
  for (auto _ : state) {
    TXPExtrudeFeature feature;
    feature.FeatType = TXP_BLIND;
    feature.ExtrudeType = TXP_CUT;
    // The chain is built anew in every iteration and timed together with the measurement.
    parameterizer.BuildChain(floor, TXP_BLIND, TXP_CUT, feature.FeatureFaces, feature.OtherFaces);
    if (!parameterizer.ParameterizeFeature(&feature)) state.SkipWithError("the pocket isn't measured");
  }
  body.delete_body();
}

/// A blind hole with a marked chamfer.
void MeasureRevolution(benchmark::State& state) {
  // The hole has radius 1 from z = 2 up. The cone widens it from 1 at z = 4.5 to 1.5 at z = 5, so
  // the chamfer's middle is 1.25 from the axis at z = 4.75: the point picked below.
  const gp_Ax2 foot(gp_Pnt(5, 5, 2), gp::DZ()), rim(gp_Pnt(5, 5, 4.5), gp::DZ());
  const TopoDS_Shape plate = PerforatedPlate(static_cast<int>(state.range(0)));
  const TopoDS_Shape drilled = BRepAlgoAPI_Cut(plate, BRepPrimAPI_MakeCylinder(foot, 1, 9));
  MOD_BODY body = BodyFromShape(BRepAlgoAPI_Cut(drilled, BRepPrimAPI_MakeCone(rim, 1, 1.5, 0.5)));
  AFREntList<FRFACE> chamfer;
  chamfer.Append(FaceAt(body, {5, 6.25, 4.75}));
  AFRList<CflFeature*> blends;
  CflRecognizeFilletsAndChamfersLocal(chamfer, blends);
  // The marks stay on the faces while the chain is built and measured, and come off before the
  // blends and the body are deleted.
  CflAddFeatureFaceAttribs(blends);
  const TXPRevolveParameterizer parameterizer;
  MODENT_LIST faces, others;
  parameterizer.BuildChain(FaceAt(body, {5, 6, 3}), TXP_REVOLVE_CUT, faces, others);
  for (auto _ : state) {
    TXPRevolveFeature feature;
    feature.m_RevolveType = TXP_REVOLVE_CUT;
    for (const MOD_FACE face : faces) feature.m_FeatureFaces.Append(face);
    if (!parameterizer.ParameterizeFeature(&feature)) state.SkipWithError("the hole isn't measured");
  }
  CflRemoveFeatureFaceAttribs(blends);
  CflDeleteFeatures(blends);
  body.delete_body();
}

}  // namespace

BENCHMARK(PickPocket)->Unit(benchmark::kMicrosecond)->Arg(4)->Arg(3025);
BENCHMARK(MeasurePocket)->Unit(benchmark::kMicrosecond)->Arg(4)->Arg(3025);
BENCHMARK(MeasureRevolution)->Unit(benchmark::kMicrosecond)->Arg(4)->Arg(3025);

BENCHMARK_MAIN();
