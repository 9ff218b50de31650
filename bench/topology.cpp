#include "fr/topology.h"

#include <benchmark/benchmark.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <TopoDS.hxx>

#include "fr/occt.h"

// What a recogniser asks of a whole body, on plates with up to 10,000 faces. The time for one
// face should not grow with their number.

namespace {

TopoDS_Wire Square(double x, double y, double size) {
  return BRepBuilderAPI_MakePolygon({x, y, 0}, {x + size, y, 0}, {x + size, y + size, 0}, {x, y + size, 0}, true)
      .Wire();
}

/// A plate with square holes in rows.
MOD_BODY Plate(int faces) {
  const int holes = faces / 4, rows = static_cast<int>(std::sqrt(holes));
  BRepBuilderAPI_MakeFace outline(Square(-1, -1, 2 * holes / rows + 5));
  for (int i = 0; i < holes; ++i) outline.Add(TopoDS::Wire(Square(2 * (i / rows), 2 * (i % rows), 1).Reversed()));
  return BodyFromShape(BRepPrimAPI_MakePrism(outline.Face(), gp_Vec(0, 0, 1)).Shape());
}

/// Runs a question over all faces of a body, as a fresh run of recognition would ask it.
template <class Ask>
void Measure(benchmark::State& state, Ask ask) {
  MOD_BODY body = Plate(static_cast<int>(state.range(0)));
  MODENT_LIST faces;
  body.all_faces(faces);
  for (auto _ : state) ask(body, faces);
  state.counters["each"] =
      benchmark::Counter(faces.num_ents(), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
  body.delete_body();
}

AFREntList<FRFACE> Walls(const MODENT_LIST& faces) {
  AFREntList<FRFACE> walls;
  for (int i = 0; i < faces.num_ents(); ++i) {
    if (MOD_FACE(faces[i]).num_loops() == 1) walls.Append(faces[i]);
  }
  return walls;
}

/// Every hole becomes a region of its own.
void Regions(benchmark::State& state) {
  Measure(state, [](const MOD_BODY&, const MODENT_LIST& faces) {
    AFRList<FRRegion*> regions;
    CreateRegions(Walls(faces), regions);
    for (const FRRegion* region : regions) benchmark::DoNotOptimize(region->GetNeighbourFaces().Count());
    DeleteRegions(regions);
  });
}

/// One region with a loop for each hole.
void Boundaries(benchmark::State& state) {
  Measure(state, [](const MOD_BODY&, const MODENT_LIST& faces) {
    AFREntList<FRFACE> pierced;
    for (int i = 0; i < faces.num_ents(); ++i) {
      if (MOD_FACE(faces[i]).num_loops() > 1) pierced.Append(faces[i]);
    }
    benchmark::DoNotOptimize(FRRegion(pierced).GetOuterLoops().Count());
  });
}

/// Memory for a run, and each face's concave and convex coedges asked five times.
void FaceCaches(benchmark::State& state) {
  Measure(state, [](const MOD_BODY& body, const MODENT_LIST& faces) {
    FRUtilAttrib::init(body);
    for (int round = 0; round < 5; ++round) {
      for (int i = 0; i < faces.num_ents(); ++i) {
        MODENT_LIST concave, convex;
        FRFaceUtil::GetConcaveCoedges(faces[i], &concave, &concave);
        FRFaceUtil::GetConvexCoedges(faces[i], &convex, &convex);
        benchmark::DoNotOptimize(concave.num_ents() + convex.num_ents());
      }
    }
    FRUtilAttrib::cleanup(body);
  });
}

void OppositeCoedges(benchmark::State& state) {
  Measure(state, [](const MOD_BODY&, const MODENT_LIST& faces) {
    for (const MOD_FACE face : Walls(faces)) {
      MODENT_LIST across;
      FRCoedgeUtil::GetOppositeFacingCoedges(face.loop().start(), &across, 0);
      benchmark::DoNotOptimize(across.num_ents());
    }
  });
}

}  // namespace

#define SIZES ->Arg(100)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond)
BENCHMARK(Regions) SIZES;
BENCHMARK(Boundaries) SIZES;
BENCHMARK(FaceCaches) SIZES;
BENCHMARK(OppositeCoedges) SIZES;

BENCHMARK_MAIN();
