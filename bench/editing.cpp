#include <benchmark/benchmark.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <gp_Circ.hxx>
#include <gp_Pln.hxx>

#include "fr/occt.h"

// Edits of one hole in a plate with up to thousands of them. The time should hardly grow
// with their number: only what is near an edit may cost. What callers do to finish an edit
// goes over the whole body, so there each entity has to be cheap.

namespace {

using Euler = MilEulerOperators;

struct Body {
  explicit Body(const benchmark::State& state) : body(Plate(static_cast<int>(state.range(0)))) {
    body.all_faces(faces);
    wall = faces[faces.num_ents() / 2];
    rim = wall.loop().start().partner();
  }
  ~Body() { body.delete_body(); }

  static MOD_BODY Plate(int holes) {
    BRepBuilderAPI_MakeFace face(gp_Pln(), -10, 10. * holes, -10, 10);
    for (int i = 0; i < holes; ++i) {
      const gp_Circ rim(gp_Ax2({10. * i, 0, 0}, -gp::DZ()), 3);
      face.Add(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(rim).Edge()).Wire());
    }
    return BodyFromShape(BRepPrimAPI_MakePrism(face.Face(), gp_Vec(0, 0, 5)));
  }

  MOD_BODY body;
  MODENT_LIST faces;
  MOD_FACE wall;   // of a hole in the middle
  MOD_COEDGE rim;  // of that hole, on the face that all holes share
};

void MakeAndTakeBackASpur(benchmark::State& state) {
  const Body plate(state);
  for (auto _ : state) {
    MOD_EDGE spur;
    MOD_VERTEX tip;
    const int made = Euler::CreateEdgeAndVertex(plate.rim.loop(), plate.rim, spur, tip);
    if (!made || !Euler::DeleteEdgeMergeVertices(spur, tip)) state.SkipWithError("refused");
  }
}

void FillAHoleAndRollBack(benchmark::State& state) {
  const Body plate(state);
  MilRollback undo;
  undo.SetMark(plate.body);
  for (auto _ : state) {
    const MOD_EDGE other = plate.wall.loop().next().start().edge();
    const int filled = Euler::DeleteRingEdgeMergeFaces(plate.rim.edge(), plate.wall);
    if (!filled || other.is_live() != 1 || !undo.Rollback(plate.body)) state.SkipWithError("refused");
  }
}

void FinishAnEditOfOneHole(benchmark::State& state) {
  const Body plate(state);
  MODENT_LIST edges;
  plate.body.all_edges(edges);
  const MOD_VERTEX vertex = plate.rim.GetEndVertex();
  for (auto _ : state) {
    MilSetGeometry::SetVertexGeometry(vertex, vertex.get_point());
    int done = 1;
    for (int i = 0; i < edges.num_ents(); ++i) {
      const MOD_EDGE edge(edges[i]);
      done &= MilSetGeometry::SetEdgeGeometry(edge, edge, edge.sense());
    }
    for (int i = 0; i < plate.faces.num_ents(); ++i)
      for (MOD_LOOP loop = MOD_FACE(plate.faces[i]).loop(); loop.data(); loop = loop.next()) done &= loop.Done();
    if (!done) state.SkipWithError("refused");
  }
  state.counters["edge"] =
      benchmark::Counter(edges.num_ents(), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

BENCHMARK(MakeAndTakeBackASpur)->Arg(10)->Arg(100)->Arg(1000)->Arg(3000);
BENCHMARK(FillAHoleAndRollBack)->Arg(10)->Arg(100)->Arg(1000)->Arg(3000);
BENCHMARK(FinishAnEditOfOneHole)->Arg(10)->Arg(100)->Arg(1000)->Arg(3000);

}  // namespace

BENCHMARK_MAIN();
