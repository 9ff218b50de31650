#include "fr/pockets.h"

#include <benchmark/benchmark.h>
#include <BRepBuilderAPI_MakePolygon.hxx>

#include "bench/perforated_plate.h"
#include "bench/recognize_pockets.h"
#include "pockets/recognizers/corner_through_recognizer.h"
#include "pockets/recognizers/through_recognizer.h"

// Pockets through large parts. All of them open in the same two faces, and the time for one should
// not grow with their number.

namespace {

/// A plate with rectangular windows.
TopoDS_Shape Grating(int windows) {
  const int columns = static_cast<int>(std::ceil(std::sqrt(windows)));
  BRepBuilderAPI_MakeFace face(gp_Pln(), -5, 10. * columns, -5, 10. * columns);
  for (int i = 0; i < windows; ++i) {
    const double x = 10 * (i % columns), y = 10 * (i / columns);
    face.Add(BRepBuilderAPI_MakePolygon(gp_Pnt(x, y, 0), gp_Pnt(x, y + 5, 0), gp_Pnt(x + 6, y + 5, 0),
                                        gp_Pnt(x + 6, y, 0), true)
                 .Wire());
  }
  return BRepPrimAPI_MakePrism(face.Face(), gp_Vec(0, 0, 5));
}

/// A plate with notches along one side.
TopoDS_Shape Comb(int notches) {
  BRepBuilderAPI_MakePolygon outline;
  outline.Add(gp_Pnt(0, -10, 0));
  outline.Add(gp_Pnt(10. * notches + 4, -10, 0));
  outline.Add(gp_Pnt(10. * notches + 4, 5, 0));
  for (int i = notches; i > 0; --i) {
    for (const auto& [x, y] : {std::pair(0, 5), {0, 0}, {-6, 0}, {-6, 5}}) outline.Add(gp_Pnt(10. * i + x, y, 0));
  }
  outline.Add(gp_Pnt(0, 5, 0));
  outline.Close();
  return BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire()).Face(), gp_Vec(0, 0, 5));
}

}  // namespace

BENCHMARK_TEMPLATE(RecognizePockets, McPocketThroughRecognizer, Grating)
    ->RangeMultiplier(10)
    ->Range(100, 10000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_TEMPLATE(RecognizePockets, McPocketThroughRecognizer, PerforatedPlate)
    ->RangeMultiplier(10)
    ->Range(100, 10000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_TEMPLATE(RecognizePockets, McPocketCornerThroughRecognizer, Comb)
    ->RangeMultiplier(10)
    ->Range(100, 10000)
    ->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
