/*
 * Times how fillets and chamfers are found, chained, queried and removed, on a plate with many
 * openings and on a row of rounded blocks, both built with Open CASCADE. Most benchmarks hand a
 * shape and a piece of work to Measure, which recognises the blends once outside the timing and
 * then repeats the work on the same body and feature list. Work that replaces the features must
 * leave live ones for the next pass and the final clean-up. Removal changes the body, so it has
 * its own loop.
 */
#include "fr/cfl.h"

#include <benchmark/benchmark.h>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRep_Builder.hxx>
#include <GC_MakeArcOfCircle.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <cmath>

#include "fr/occt.h"

// Fillets and chamfers of large bodies: recognised, chained and clustered. The time for one
// face should not grow with their number, nor that for one picked blend with the body.

namespace {

// An opening reaches 7 mm from its centre along both axes, which leaves 6 mm to its neighbour.
constexpr double kTile = 20;  // mm, the distance between openings

/// An outline with two rounded and two bevelled corners.
TopoDS_Wire Opening(double x, double y) {
  const auto at = [&](double u, double v) { return gp_Pnt(x + u, y + v, 0); };
  BRepBuilderAPI_MakeWire wire;
  const auto line = [&](const gp_Pnt& from, const gp_Pnt& to) { wire.Add(BRepBuilderAPI_MakeEdge(from, to)); };
  // (u, v) is the sharp corner; the two unit steps lead from it back along the incoming side and
  // on along the outgoing one.
  const auto corner = [&](double u, double v, double fromU, double fromV, double toU, double toV) {
    // How far the middle of an arc of radius 2 is from the corner along each axis, about 0.586. At
    // (7, -7) that gives (6.414, -6.414), which is 2 from the centre (5, -5).
    const double middle = 2 * (1 - std::sqrt(0.5));
    const double du = fromU + toU, dv = fromV + toV;
    wire.Add(
        BRepBuilderAPI_MakeEdge(GC_MakeArcOfCircle(at(u + 2 * fromU, v + 2 * fromV),
                                                   at(u + middle * du, v + middle * dv), at(u + 2 * toU, v + 2 * toV))
                                    .Value()));
  };
  // Counterclockwise, each edge starting where the last one ended. A plain side follows each arc
  // and each bevel, so no two blends touch.
  line(at(-5, -7), at(5, -7));
  corner(7, -7, -1, 0, 0, 1);
  line(at(7, -5), at(7, 5));
  line(at(7, 5), at(5, 7));
  line(at(5, 7), at(-5, 7));
  corner(-7, 7, 1, 0, 0, -1);
  line(at(-7, 5), at(-7, -5));
  line(at(-7, -5), at(-5, -7));
  return wire.Wire();
}

/// Eight faces for each opening, four of them blends.
TopoDS_Shape PerforatedPlate(int openings) {
  // Rounded up so that the rows fit the square as well: 80 openings take 9 columns and 180 mm,
  // with one tile left empty.
  const int columns = static_cast<int>(std::ceil(std::sqrt(openings)));
  const double size = columns * kTile;
  BRepBuilderAPI_MakeFace face(gp_Pln(), 0, size, 0, size);
  for (int i = 0; i < openings; ++i) {
    // The integer division has to give the whole row before 0.5 moves on to the middle of the
    // tile.
    const double x = (i % columns + 0.5) * kTile, y = (i / columns + 0.5) * kTile;
    // A hole must run against the outer border, and Opening goes the same way round as that.
    face.Add(TopoDS::Wire(Opening(x, y).Reversed()));
  }
  return BRepPrimAPI_MakePrism(face, gp_Vec(0, 0, 10)).Shape();
}

/// Blocks rounded all over: 26 faces each, 20 of them blends that meet in corners.
TopoDS_Shape RoundedBlocks(int blocks) {
  const TopoDS_Shape block = BRepPrimAPI_MakeBox(10, 12, 14).Shape();
  BRepFilletAPI_MakeFillet rounded(block);
  for (TopExp_Explorer it(block, TopAbs_EDGE); it.More(); it.Next()) rounded.Add(1, TopoDS::Edge(it.Current()));
  TopoDS_Compound all;
  BRep_Builder().MakeCompound(all);
  for (int i = 0; i < blocks; ++i) {
    gp_Trsf place;
    place.SetTranslation(gp_Vec(i * kTile, 0, 0));
    // Shape() computes the fillets at its first call, and Moved shares their geometry, so further
    // blocks cost little.
    BRep_Builder().Add(all, rounded.Shape().Moved(place));
  }
  return all;
}

template <class Work>
void Measure(benchmark::State& state, const TopoDS_Shape& shape, const Work& work) {
  MOD_BODY body = BodyFromShape(shape);
  AFRList<CflFeature*> features;
  CflRecognizeFilletsAndChamfers(body, features);  // the modeler's own caches fill up
  state.counters["faces"] = body.num_faces();
  state.counters["blends"] = features.Count();
  for (auto _ : state) work(state, body, features);
  // An inverted rate, the time divided by passes and faces: 6.5 ms for a pass over 25 blocks, or
  // 650 faces, shows as 10 microseconds.
  state.counters["each"] =
      benchmark::Counter(body.num_faces(), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
  // Features refer to faces of the body, so they go before it.
  CflDeleteFeatures(features);
  body.delete_body();
}

void Recognise(benchmark::State&, const MOD_BODY& body, AFRList<CflFeature*>& features) {
  CflDeleteFeatures(features);
  CflRecognizeFilletsAndChamfers(body, features);
}

void Chain(benchmark::State& state, const MOD_BODY& body, AFRList<CflFeature*>& features) {
  // Recognition stays out of the time, while the deletions at the end are in it.
  state.PauseTiming();
  Recognise(state, body, features);  // fresh features, without relations
  state.ResumeTiming();
  AFRList<CflChain*> chains;
  AFRList<CflCluster*> clusters;
  CflChainChamfils(features, chains);
  CflMergeChainsForRecreation(chains);
  CflClusterChains(chains, clusters);
  CflDeleteClusters(clusters);
  CflDeleteChains(chains);
}

void RecognisePlate(benchmark::State& state) {
  Measure(state, PerforatedPlate(static_cast<int>(state.range(0))), Recognise);
}
void RecogniseBlocks(benchmark::State& state) {
  Measure(state, RoundedBlocks(static_cast<int>(state.range(0))), Recognise);
}
void ChainPlate(benchmark::State& state) {
  Measure(state, PerforatedPlate(static_cast<int>(state.range(0))), Chain);
}
void ChainBlocks(benchmark::State& state) {
  Measure(state, RoundedBlocks(static_cast<int>(state.range(0))), Chain);
}

/// Takes all off, from a new body each time.
void RemoveFromPlate(benchmark::State& state) {
  const TopoDS_Shape plate = PerforatedPlate(static_cast<int>(state.range(0)));
  int blends = 0;
  for (auto _ : state) {
    state.PauseTiming();
    MOD_BODY body = BodyFromShape(plate);
    AFRList<CflFeature*> features;
    AFRList<CflChain*> chains;
    CflRecognizeFilletsAndChamfers(body, features);
    CflChainChamfils(features, chains);
    blends = features.Count();
    state.ResumeTiming();
    CflSuppressChamfils(body, chains);
    state.PauseTiming();
    // For 80 openings, 646 faces less 320 blends leave 326.
    if (body.num_faces() != blends + 6) state.SkipWithError("not all gone");  // each opening has four plain sides
    CflDeleteChains(chains);
    CflDeleteFeatures(features);
    body.delete_body();
    // The library expects a running timer when the loop comes round or ends.
    state.ResumeTiming();
  }
  state.counters["each"] =
      benchmark::Counter(blends, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

/// Picks every face, and spreads from each.
void RecogniseAllPicked(benchmark::State& state) {
  Measure(state, RoundedBlocks(static_cast<int>(state.range(0))),
          [](benchmark::State&, const MOD_BODY& body, AFRList<CflFeature*>& features) {
            MODENT_LIST all;
            body.all_faces(all);
            AFREntList<FRFACE> picked;
            for (int i = 0; i < all.num_ents(); ++i) picked.Append(FRFACE(all[i]));
            // The faces were listed from the body, so the old features can go; Measure deletes the
            // last new ones.
            CflDeleteFeatures(features);
            CflRecognizeFilletsAndChamfersLocal(picked, features);
          });
}

/// One blend of the plate, picked and taken by itself.
void RecogniseOnePicked(benchmark::State& state) {
  Measure(state, PerforatedPlate(static_cast<int>(state.range(0))),
          [](benchmark::State&, const MOD_BODY&, AFRList<CflFeature*>& features) {
            AFREntList<FRFACE> picked;
            // `features` is left as it is, so its first entry serves each pass. `each` still
            // divides by all faces of the plate, so the plain time is the one to compare here.
            picked.Append(features[0]->GetFeatureData()->GetFace());
            AFRList<CflFeature*> found;
            CflRecognizeFilletsAndChamfersLocal(picked, found);
            CflDeleteFeatures(found);
          });
}

/// What a host asks of each chain before it removes one.
void AskAllChains(benchmark::State& state) {
  AFRList<CflChain*> chains;
  Measure(state, PerforatedPlate(static_cast<int>(state.range(0))),
          [&](benchmark::State&, const MOD_BODY&, AFRList<CflFeature*>& features) {
            // The first pass makes the chains and bears that cost; later ones ask the same chains
            // again.
            if (chains.Count() == 0) CflChainChamfils(features, chains);
            int removable = 0;
            for (const CflChain* chain : chains) removable += chain->IsSuppressable() && !chain->IsIntruding();
            // Keeps the compiler from dropping the queries, as their sum isn't used.
            benchmark::DoNotOptimize(removable);
          });
  CflDeleteChains(chains);
}

}  // namespace

// Sizes grow about eightfold, from 646 to 40006 faces for plates and from 650 to 41600 for blocks,
// so `each` stays level where the cost is linear.
BENCHMARK(RecognisePlate)->Arg(80)->Arg(625)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(ChainPlate)->Arg(80)->Arg(625)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(RemoveFromPlate)->Arg(80)->Arg(625)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(RecogniseBlocks)->Arg(25)->Arg(200)->Arg(1600)->Unit(benchmark::kMillisecond);
BENCHMARK(ChainBlocks)->Arg(25)->Arg(200)->Arg(1600)->Unit(benchmark::kMillisecond);
BENCHMARK(RecogniseAllPicked)->Arg(25)->Arg(200)->Arg(1600)->Unit(benchmark::kMillisecond);
BENCHMARK(RecogniseOnePicked)->Arg(80)->Arg(625)->Arg(5000)->Unit(benchmark::kMicrosecond);
BENCHMARK(AskAllChains)->Arg(80)->Arg(625)->Arg(5000)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
