/*
 * Builds trays, bosses and combs with a chosen number of features and times pocket recognition and
 * filling on them. Tray and Bosses join faces of several prisms into one shell, which closes
 * because neighbouring prisms share their wires; Comb is a single prism. Known keeps a body with
 * its session and clusters for the benchmarks that run the whole recognition, while
 * RecognizePockets runs one recognizer alone.
 */
#include "fr/pockets.h"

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

#include "bench/recognize_pockets.h"
#include "fr/occt.h"
#include "pockets/recognizers/blind_recognizer.h"

// Pockets of large parts. The time for one pocket should not grow with their number, though all
// of them open in one face.

namespace {

constexpr double kTile = 10, kDepth = 4, kHeight = 10;

TopoDS_Wire Rectangle(double x0, double y0, double x1, double y1) {
  return BRepBuilderAPI_MakePolygon(gp_Pnt(x0, y0, 0), gp_Pnt(x1, y0, 0), gp_Pnt(x1, y1, 0), gp_Pnt(x0, y1, 0), true)
      .Wire();
}

/// A tray: a plate with rectangular pockets, five faces each, which open downwards. Walls come from
/// a perforated plate; on its upper side every opening gets a floor, and the rim a block.
TopoDS_Shape Tray(int pockets) {
  const int columns = static_cast<int>(std::ceil(std::sqrt(pockets)));
  BRepBuilderAPI_MakeFace rim(Rectangle(0, 0, columns * kTile, columns * kTile));
  for (int i = 0; i < pockets; ++i) {
    // With 10 pockets there are 4 columns. Pocket 5 falls into column 1 and row 1 and covers 12 to
    // 18 in x and 12 to 17 in y, well inside its tile.
    const double x = (i % columns) * kTile + 2, y = (i / columns) * kTile + 2;
    // A hole's wire must run against the outline, hence the reversal.
    rim.Add(TopoDS::Wire(Rectangle(x, y, x + 6, y + 5).Reversed()));
  }
  BRepPrimAPI_MakePrism walls(rim, gp_Vec(0, 0, kDepth));
  const TopoDS_Face upper = TopoDS::Face(walls.LastShape());
  const TopoDS_Wire outline = BRepTools::OuterWire(upper);
  const gp_Pln level(gp_Pnt(0, 0, kDepth), gp_Dir(0, 0, 1));
  BRepPrimAPI_MakePrism block(BRepBuilderAPI_MakeFace(level, outline).Face(), gp_Vec(0, 0, kHeight - kDepth));

  TopoDS_Shell shell;
  BRep_Builder builder;
  builder.MakeShell(shell);
  // Leaves out one face. The walls' upper face and the block's lower face meet inside the part,
  // where a shell that bounds one solid can have no face.
  const auto addFaces = [&](const TopoDS_Shape& solid, const TopoDS_Shape& except) {
    for (TopExp_Explorer it(solid, TopAbs_FACE); it.More(); it.Next())
      if (!it.Current().IsSame(except)) builder.Add(shell, it.Current());
  };
  addFaces(walls.Shape(), upper);
  addFaces(block.Shape(), block.FirstShape());
  // The inner wires of the upper face are the pockets' openings. Floors made on them share their
  // edges with the walls, which closes the shell. They are reversed because the material lies
  // above them.
  for (TopExp_Explorer it(upper, TopAbs_WIRE); it.More(); it.Next()) {
    if (it.Current().IsSame(outline)) continue;
    builder.Add(shell, BRepBuilderAPI_MakeFace(level, TopoDS::Wire(it.Current())).Face().Reversed());
  }
  return BRepBuilderAPI_MakeSolid(shell).Shape();
}

/// A plate with bosses, five faces each.
TopoDS_Shape Bosses(int bosses) {
  const int columns = static_cast<int>(std::ceil(std::sqrt(bosses)));
  const TopoDS_Wire outline = Rectangle(0, 0, columns * kTile, columns * kTile);
  BRepBuilderAPI_MakeFace top(gp_Pln(), outline);
  TopoDS_Shell shell;
  BRep_Builder builder;
  builder.MakeShell(shell);
  // Adds a prism without the face at its foot. For the plate, top takes the place of that face,
  // with a hole for each boss; a boss is open to the plate's inside there.
  const auto addPrism = [&](const TopoDS_Wire& foot, double height) {
    BRepPrimAPI_MakePrism prism(BRepBuilderAPI_MakeFace(gp_Pln(), foot).Face(), gp_Vec(0, 0, height));
    for (TopExp_Explorer it(prism.Shape(), TopAbs_FACE); it.More(); it.Next())
      if (!it.Current().IsSame(prism.FirstShape())) builder.Add(shell, it.Current());
  };
  addPrism(outline, -kHeight);
  for (int i = 0; i < bosses; ++i) {
    const double x = (i % columns) * kTile + 2, y = (i / columns) * kTile + 2;
    const TopoDS_Wire foot = Rectangle(x, y, x + 6, y + 5);
    top.Add(TopoDS::Wire(foot.Reversed()));
    addPrism(foot, kDepth);
  }
  builder.Add(shell, top.Face());
  return BRepBuilderAPI_MakeSolid(shell).Shape();
}

/// A comb: slots across a bar, three faces each, that all end in the same two faces.
TopoDS_Shape Comb(int slots) {
  BRepBuilderAPI_MakePolygon outline;
  for (int i = 0; i < slots; ++i) {
    const double x = i * kTile;
    // One tooth and one slot: the top runs from x to x + 4, then the floor from x + 4 to x + 10 at
    // depth 4. The next tooth's first point completes the slot's far wall, and the points after
    // the loop add the last tooth.
    for (const auto& [u, z] : {std::pair(0., 0.), {4., 0.}, {4., -kDepth}, {kTile, -kDepth}}) {
      outline.Add(gp_Pnt(x + u, 0, z));
    }
  }
  for (const auto& [x, z] : {std::pair(slots * kTile, 0.), {slots * kTile + 4, 0.}, {slots * kTile + 4, -kHeight}})
    outline.Add(gp_Pnt(x, 0, z));
  outline.Add(gp_Pnt(0, 0, -kHeight));
  outline.Close();
  return BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire()).Face(), gp_Vec(0, 20, 0)).Shape();
}

/// A part with its pockets, as a host has them.
template <TopoDS_Shape (*Make)(int)>
struct Known {
  // The session is opened before recognition starts. The destructor goes the opposite way:
  // clusters, session, then the body, which McPocketTerminateSession still takes.
  explicit Known(const benchmark::State& state) : body(BodyFromShape(Make(static_cast<int>(state.range(0))))) {
    McPocketInitializeSession();
    Recognize();
  }
  ~Known() {
    FRMcPocketDeleteClusters(clusters);
    McPocketTerminateSession(body);
    body.delete_body();
  }
  void Recognize() {
    // Frees the last run's clusters; in the constructor's call the list is still empty.
    FRMcPocketDeleteClusters(clusters);
    FRMcPocketRecognizeFeatures(body, clusters, FRMcPocketRecognitionOptions());
  }

  MOD_BODY body;
  AFRList<FRMcPocketCluster*> clusters;
};

template <TopoDS_Shape (*Make)(int)>
void RecognizeAndOutline(benchmark::State& state) {
  Known<Make> part(state);
  for (auto _ : state) part.Recognize();
  state.counters["pockets"] = part.clusters[0]->GetFeatures().Count();
  state.SetComplexityN(state.range(0));
}

/// Each call fills one pocket and measures the others again, as they open in the same face.
void FillOne(benchmark::State& state) {
  Known<Tray> tray(state);
  const int before = tray.body.num_faces();
  // The body isn't restored between calls, so each goes on from what the last one left. At five
  // faces a pocket, five calls should take 25 faces away.
  for (auto _ : state) FRMcPocketSuppressAndParameterizeExtrudes(tray.body, tray.clusters);
  state.counters["faces"] = before - tray.body.num_faces();
  state.SetComplexityN(state.range(0));
}

}  // namespace

BENCHMARK_TEMPLATE(RecognizeAndOutline, Tray)->Arg(10)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK_TEMPLATE(RecognizeAndOutline, Comb)->Arg(10)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);
// The iterations are fixed at five, as every call uses up a pocket and the smallest tray has only
// 10.
BENCHMARK(FillOne)->Arg(10)->Arg(100)->Arg(1000)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK_TEMPLATE(RecognizePockets, McPocketBlindRecognizer, Tray)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(10000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_TEMPLATE(RecognizePockets, McPocketBlindRecognizer, Bosses)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(10000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_TEMPLATE(RecognizePockets, McPocketBlindRecognizer, Comb)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(10000)
    ->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
