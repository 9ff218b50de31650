#include <gtest/gtest.h>

#include <random>

#include "modeler/edits/consistency.h"
#include "modeler/faces/faces_near.h"
#include "tests/modeler/euler_steps.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

namespace {

using Euler = MilEulerOperators;

/// Calls operators on entities picked at random, mostly such that belong together.
class Scribbler {
 public:
  Scribbler(const MOD_BODY& body, unsigned seed) : m_body(body), m_random(seed) {}

  int Step() {
    const MOD_COEDGE c = AnyCoEdge();
    if (!c.data()) return 0;
    MOD_EDGE edge;
    MOD_VERTEX vertex;
    MOD_FACE face;
    MOD_LOOP loop;
    switch (Any(13)) {
      case 0:
        return Euler::CreateVertexSplitEdge(c, vertex, edge);
      case 1:
        return Euler::CreateEdgeAndVertex(c.loop(), c, edge, vertex);
      case 2:
        return Euler::CreateEdgeSplitFaces(c.loop(), c.GetEndVertex(), Around(c).GetEndVertex(), edge);
      case 3: {
        MODENT_LIST loops;
        c.owner_face().all_loops(loops);
        const MOD_COEDGE other = MOD_LOOP(loops[Any(loops.num_ents())]).start();
        return Euler::CreateEdgeMergeLoops(c.loop(), other.loop(), c.GetEndVertex(), other.GetEndVertex(), edge);
      }
      case 4:
        return Euler::CreateFaceSlitEdge(c, face, edge);
      case 5: {
        MOD_COEDGE other = c;
        for (int i = Any(3); i >= 0; --i) other = other.partner().previous();
        return Euler::OpenVertexIntoEdge(c.GetEndVertex(), c, other, edge, vertex);
      }
      case 6:
        return Euler::TransferLoop(c.loop(), c.owner_face_partner());
      case 7:
        return Euler::DeleteEdgeMergeFaces(c.edge(), c.owner_face());
      case 8:
        return Euler::DeleteEdgeSplitLoop(c.edge(), loop);
      case 9:
        return Euler::DeleteEdgeMergeVertices(c.edge(), c.GetEndVertex());
      case 10:
        return Euler::DeleteVertexMergeEdges(c.GetEndVertex(), c.edge());
      case 11:
        return Euler::DeleteFaceUnslit(c.owner_face(), c.edge());
      default: {
        MODENT_LIST covers;
        return Cover({c.owner_face(), c.owner_face_partner()}, Any(2), covers);
      }
    }
  }

 private:
  int Any(int count) { return static_cast<int>(m_random() % static_cast<unsigned>(count)); }

  MOD_COEDGE AnyCoEdge() {
    MODENT_LIST edges;
    if (m_body.all_edges(edges) == 0) return {};
    const MOD_COEDGE c = MOD_EDGE(edges[Any(edges.num_ents())]).coedge();
    return Any(2) && c.partner().data() ? c.partner() : c;
  }

  MOD_COEDGE Around(MOD_COEDGE c) {
    for (int i = Any(c.loop().num_coedges()); i > 0; --i) c = c.next();
    return c;
  }

  MOD_BODY m_body;
  std::mt19937 m_random;
};

/// The loops that bound the faces from outside.
std::vector<int> ExternalLoops(const MOD_BODY& body) {
  std::vector<int> answers;
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i)
    for (MOD_LOOP loop = MOD_FACE(faces[i]).loop(); loop.data(); loop = loop.next())
      answers.insert(answers.end(), {i, loop.num_coedges(), loop.external()});
  return answers;
}

/// What the body remembers through its edits is what a copy works out anew.
void ExpectFactsToHold(const MOD_BODY& body) {
  MOD_BODY copy = body.copy();
  EXPECT_EQ(ExternalLoops(body), ExternalLoops(copy));
  copy.delete_body();

  MODENT_LIST faces, near, edges;
  body.all_faces(faces);
  if (faces.num_ents() == 0) return;
  const FRBox place = MOD_FACE(faces[0]).get_box();
  FacesNear(body, place, near);
  for (int i = 0; i < faces.num_ents(); ++i) {
    const FRBox box = MOD_FACE(faces[i]).get_box();
    EXPECT_EQ(near.find(faces[i]) != 0, (box && place) != 0) << "face " << i;
    MOD_FACE(faces[i]).all_edges(edges);
    for (int k = 0; k < edges.num_ents(); ++k) {
      FRBox edge;
      EXPECT_TRUE(box.is_empty() || (MOD_EDGE(edges[k]).GetBox(edge) && box >> edge)) << "face " << i;
    }
    edges.clear();
  }
}

// Whatever is asked for in whatever order, records agree with each other and all can be undone.
TEST(Euler, RandomEditsKeepBodiesWhole) {
  const Part parts[] = {Plate(10) - Drill(6, 10) - Drill(4, 5).At(20, 0), Fillet(Block(20, 20, 20), 3),
                        Cylinder(10, 20), Torus(10, 3) - Block(30, 30, 30).Facing(-1, 0, 0)};
  int done = 0;
  for (unsigned seed = 0; seed < 400; ++seed) {
    MOD_BODY body = parts[seed % 4];
    const std::string before = Snapshot(body);
    MilRollback undo;
    undo.SetMark(body);
    Scribbler scribbler(body, seed);
    for (int i = 0; i < 60; ++i) {
      done += scribbler.Step();
      ASSERT_TRUE(IsConsistent(body.data())) << "seed " << seed << ", step " << i;
      ExpectFactsToHold(body);
      ASSERT_FALSE(HasFailure()) << "seed " << seed << ", step " << i;
    }
    EXPECT_EQ(body.Stamp(nullptr), 1);
    undo.Rollback(body);
    ASSERT_TRUE(Snapshot(body) == before) << "seed " << seed;
    ExpectFactsToHold(body);
  }
  EXPECT_GT(done, 4000);
}

}  // namespace
