/*
 * Times the removal of one feature from a perforated plate, either on a new body or after five
 * other removals. Part finds the feature's faces once and keeps their places in the body's face
 * order; RemoveOne imports the shape again for each iteration, looks the faces up by those places
 * and lets Time measure the one removal. Recognised holes take their own path through chains and
 * FRHoleSuppressFeatures. Import, earlier removals and clean-up stay outside the measured time.
 */
#include <benchmark/benchmark.h>

#include <BRepAdaptor_Curve.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <chrono>

#include "bench/perforated_plate.h"
#include "fr/holes.h"
#include "fr/suppression.h"

// Removing one feature should not take longer on a plate with thousands of holes. Only the
// removal is timed: the first on a new body, or one after others.

namespace {

using Faces = AFREntList<FRFACE>;

TopoDS_Shape Pin(const gp_Pnt& foot) {
  return BRepPrimAPI_MakeCylinder(gp_Ax2(foot, gp::DZ()), 1, 5).Shape();
}

/// Its upright edges are rounded.
TopoDS_Shape Brick(const gp_Pnt& low, const gp_Pnt& high) {
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(low, high).Shape();
  BRepFilletAPI_MakeFillet rounded(box);
  // The explorer meets each of the box's 12 edges twice, once from either face. Only the four
  // along z are rounded, with radius 1; IsParallel also accepts the opposite direction.
  for (TopExp_Explorer it(box, TopAbs_EDGE); it.More(); it.Next()) {
    const BRepAdaptor_Curve edge(TopoDS::Edge(it.Current()));
    if (edge.Line().Direction().IsParallel(gp::DZ(), 0.1)) rounded.Add(1, edge.Edge());
  }
  return rounded.Shape();
}

/// A perforated plate with another feature.
struct Part {
  Part(const TopoDS_Shape& whole, const FRPosition& feature, FRVolumeType kind = FRVolumeType::depression)
      : shape(whole), type(kind) {
    FindFeature(feature);
  }

  /// Where the faces around the feature's middle stand in the body's order. Told on a body of
  /// its own, as the search works out much that a removal asks for.
  void FindFeature(const FRPosition& middle) {
    // Just more than a hole's radius of 3 and the plate's thickness of 5. Around the middle (0, 0,
    // 2.5) the box holds the first hole's wall whole, while the next hole, 10 away, and the large
    // faces reach outside it.
    const FRVector reach(3.1, 3.1, 5.1);
    const FRBox around(middle - reach, middle + reach);
    MOD_BODY body = BodyFromShape(shape);
    MODENT_LIST faces;
    body.all_faces(faces);
    for (int i = 0; i < faces.num_ents(); ++i) {
      const MOD_FACE face(faces[i]);
      if (around >> face.get_box())
        feature.push_back(i);
      else if (!face.is_planar() && others.size() < 5)
        others.push_back(i);
    }
    body.delete_body();
  }

  TopoDS_Shape shape;
  FRVolumeType type;
  // Indices, not faces, since the body they were found on is gone. others holds up to five curved
  // faces elsewhere, the walls of other holes, for the earlier removals.
  std::vector<int> feature, others;
};

int Remove(const MOD_BODY& body, const Faces& faces, FRVolumeType type) {
  FRVolumeFeature feature(faces, {}, type);
  return FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls());
}

/// After its import a small plate would still lie in the processor's cache, and a large one not.
void EmptyCache() {
  // Static, so that the memory is allocated only once.
  static std::vector<char> other(100'000'000);
  for (std::size_t i = 0; i < other.size(); i += 64) ++other[i];
}

template <class Work>
void Time(benchmark::State& state, const Work& work) {
  if (state.range(1) == 0) EmptyCache();
  const auto start = std::chrono::steady_clock::now();
  const int done = work();
  state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  if (!done) state.SkipWithError("refused");
}

void RemoveOne(benchmark::State& state, const Part& part) {
  for (auto _ : state) {
    // A removal changes the body, so every iteration starts from a new one. The indices in part
    // hold only if each import gives the faces the same order.
    MOD_BODY body = BodyFromShape(part.shape);
    MODENT_LIST all;
    body.all_faces(all);
    Faces feature;
    for (const int i : part.feature) feature.Append(all[i]);
    // range(1) must not exceed the size of others, which is at most five. The feature's faces are
    // already listed, so they must outlast these removals.
    for (int i = 0; i < state.range(1); ++i) {
      Faces wall;
      wall.Append(all[part.others[i]]);
      Remove(body, wall, FRVolumeType::depression);
    }
    Time(state, [&] { return Remove(body, feature, part.type); });
    body.delete_body();
  }
}

TopoDS_Shape Plate(const benchmark::State& state) {
  return PerforatedPlate(static_cast<int>(state.range(0)));
}

void RemoveAThroughHole(benchmark::State& state) {
  RemoveOne(state, Part(Plate(state), {0, 0, 2.5}));
}
void RemoveABlindHole(benchmark::State& state) {
  RemoveOne(state, Part(BRepAlgoAPI_Cut(Plate(state), Pin({5, 5, 3})), {5, 5, 4}));
}
void RemoveANotchAtTheRim(benchmark::State& state) {
  RemoveOne(state, Part(BRepAlgoAPI_Cut(Plate(state), Pin({-5, 0, 3})), {-5, 0, 4}));
}
void RemoveAPost(benchmark::State& state) {
  // The post reaches from z = 4 to 9. It starts 1 inside the plate so that the two overlap, and 7
  // is the middle of the part that stands out.
  RemoveOne(state, Part(BRepAlgoAPI_Fuse(Plate(state), Pin({5, 5, 4})), {5, 5, 7}, FRVolumeType::protrusion));
}
void RemoveAPocket(benchmark::State& state) {
  RemoveOne(state, Part(BRepAlgoAPI_Cut(Plate(state), Brick({3, 3, 2}, {7, 7, 6})), {5, 5, 4}));
}

void RemoveARecognisedHole(benchmark::State& state) {
  const TopoDS_Shape shape = PerforatedPlate(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    MOD_BODY body = BodyFromShape(shape);
    AFRList<FRHoleFeature*> features;
    AFRList<FRHoleChain*> chains;
    FRHoleRecognizeFeatures(body, features, FRHoleRecognizerControls());
    FRHoleChainFeatures(features, chains, FRHoleChainerControls());
    const auto remove = [&](int i) {
      AFRList<FRHoleChain*> one;
      one.Append(chains[i]);
      FRHoleSuppressFeatures(body, one, FRHoleSuppressorControls());
      // Success shows in the list: a chain that was removed is no longer in it.
      return one.Count() == 0;
    };
    const int earlier = static_cast<int>(state.range(1));
    for (int i = 0; i < earlier; ++i) remove(i);
    Time(state, [&] { return remove(earlier); });
    FRHoleDeleteChains(chains);
    FRHoleDeleteFeatures(features);
    body.delete_body();
  }
}

void Plates(benchmark::internal::Benchmark* bench) {
  // Four plate sizes, with no or five earlier removals, make eight runs. Even the smallest plate
  // has holes enough for five earlier removals and the timed one. The time is set by hand because
  // only what Time measures should count.
  bench->ArgNames({"holes", "earlier"})->ArgsProduct({{10, 100, 1000, 3000}, {0, 5}});
  bench->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(20);
}

}  // namespace

BENCHMARK(RemoveAThroughHole)->Apply(Plates);
BENCHMARK(RemoveABlindHole)->Apply(Plates);
BENCHMARK(RemoveANotchAtTheRim)->Apply(Plates);
BENCHMARK(RemoveAPost)->Apply(Plates);
BENCHMARK(RemoveAPocket)->Apply(Plates);
BENCHMARK(RemoveARecognisedHole)->Apply(Plates);

BENCHMARK_MAIN();
