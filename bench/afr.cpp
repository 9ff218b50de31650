#include "fr/afr.h"

#include <benchmark/benchmark.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeSolid.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <cmath>
#include <gp_Pln.hxx>

#include "fr/occt.h"

// Square pockets in a plate, recognised and taken off one by one: the time for one should not depend on their number.
//
// The recognition view of bodies with up to ten thousand faces. The time for one face should
// hardly grow with their number, but for the caches, though two faces border on all others;
// and looking at three faces again should not depend on it at all.

namespace {

TopoDS_Wire Rectangle(double x, double y, double size) {
  return BRepBuilderAPI_MakePolygon({x, y, 0}, {x, y + size, 0}, {x + size, y + size, 0}, {x + size, y, 0}, true);
}

MOD_BODY Raise(const TopoDS_Face& face) {
  return BodyFromShape(BRepPrimAPI_MakePrism(face, gp_Vec(0, 0, 10)));
}

/// A plate with rows of square holes, four faces each.
MOD_BODY Grid(int faces) {
  const int side = static_cast<int>(std::sqrt(faces / 4.0));
  BRepBuilderAPI_MakeFace plate(gp_Pln(), 0, 2 * side + 1, 0, 2 * side + 1);
  for (int i = 0; i < side * side; ++i) plate.Add(Rectangle(2 * (i % side) + 1, 2 * (i / side) + 1, 1));
  return Raise(plate);
}

/// A rack with a face for each flank, tip and gap of its teeth.
MOD_BODY Rack(int faces) {
  BRepBuilderAPI_MakePolygon outline;
  const int teeth = faces / 4;
  for (int i = 0; i < teeth; ++i) {
    for (const auto& [x, y] : {std::pair{0.0, 1.0}, {0.0, 2.0}, {1.0, 2.0}, {1.0, 1.0}})
      outline.Add(gp_Pnt(2 * i + x, y, 0));
  }
  outline.Add(gp_Pnt(2 * teeth - 1, 0, 0));
  outline.Add(gp_Pnt(0, 0, 0));
  outline.Close();
  return Raise(BRepBuilderAPI_MakeFace(outline.Wire()));
}

/// A plate with rows of square pockets: a pierced one on a whole one, joined without a Boolean, which takes long.
MOD_BODY Pockets(int count) {
  const int side = static_cast<int>(std::sqrt(count));
  const double size = 2 * side + 1;
  BRepBuilderAPI_MakeFace pierced(gp_Pln(), 0, size, 0, size);
  const TopoDS_Face whole = BRepBuilderAPI_MakeFace(gp_Pln(), BRepTools::OuterWire(pierced));
  const BRep_Builder builder;
  TopoDS_Shell shell;
  builder.MakeShell(shell);
  for (int i = 0; i < count; ++i) {
    const TopoDS_Wire outline = Rectangle(2 * (i % side) + 1, 2 * (i / side) + 1, 1);
    pierced.Add(outline);
    builder.Add(shell, BRepBuilderAPI_MakeFace(gp_Pln(), TopoDS::Wire(outline.Reversed())));
  }
  for (const auto& [face, height] : {std::pair{pierced.Face(), 10}, {whole, -10}}) {
    BRepPrimAPI_MakePrism raised(face, gp_Vec(0, 0, height));
    for (TopExp_Explorer it(raised.Shape(), TopAbs_FACE); it.More(); it.Next())
      if (!it.Current().IsSame(raised.FirstShape())) builder.Add(shell, it.Current());
  }
  return BodyFromShape(BRepBuilderAPI_MakeSolid(shell));
}

void Extract(benchmark::State& state) {
  const int count = static_cast<int>(state.range(0));
  const MOD_BODY body = Pockets(count);
  afr_initialize(body, "BENCH_");
  for (auto _ : state) {
    FRBODY rest;
    void* set = nullptr;
    if (afr_recog_atomic_features(body, rest, set) != count) state.SkipWithError("pockets missed");
    afr_delete_atomic_features(set);
  }
  afr_terminate(body);
  state.counters["each"] =
      benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

template <MOD_BODY (*Make)(int)>
void Initialise(benchmark::State& state) {
  const MOD_BODY body = Make(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    AFR_BODY view(body);
    if (!view.init()) state.SkipWithError("init failed");
  }
  state.counters["each"] =
      benchmark::Counter(body.num_faces(), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

template <MOD_BODY (*Make)(int)>
void LookAgain(benchmark::State& state) {
  const MOD_BODY body = Make(static_cast<int>(state.range(0)));
  AFR_BODY view(body);
  view.init();
  const int middle = view.no_of_faces() / 2;
  AFR_Lin_List changed;
  for (int i = middle; i < middle + 3; ++i) changed.push(view.get_afr_face_from_index(i));
  for (auto _ : state) {
    if (!view.init(changed, 0)) state.SkipWithError("init failed");
  }
}

}  // namespace

BENCHMARK(Extract)->Arg(100)->Arg(900)->Arg(3600)->Unit(benchmark::kMillisecond);
BENCHMARK_TEMPLATE(Initialise, Grid)->RangeMultiplier(10)->Range(100, 10000)->Unit(benchmark::kMicrosecond);
BENCHMARK_TEMPLATE(Initialise, Rack)->RangeMultiplier(10)->Range(100, 10000)->Unit(benchmark::kMicrosecond);
BENCHMARK_TEMPLATE(LookAgain, Grid)->RangeMultiplier(10)->Range(100, 10000)->Unit(benchmark::kMicrosecond);
BENCHMARK_TEMPLATE(LookAgain, Rack)->RangeMultiplier(10)->Range(100, 10000)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
