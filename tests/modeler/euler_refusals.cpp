#include <gtest/gtest.h>

#include <functional>

#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

namespace {

using Euler = MilEulerOperators;

TEST(Euler, RefusalsChangeNothing) {
  MOD_BODY body = Plate(10) - Drill(6, 10);
  const MOD_FACE top = FaceAt(body, {30, 0, 0}), front = FaceAt(body, {0, -30, -5}), wall = FaceAt(body, {3, 0, -5});
  const MOD_EDGE topFront = EdgeAt(body, {0, -30, 0}), bottomFront = EdgeAt(body, {0, -30, -10});
  const MOD_EDGE rim = EdgeAt(body, {3, 0, 0}), upright = EdgeAt(body, {50, -30, -5});
  const MOD_COEDGE onTop = top.find_common_coedge(front);
  const MOD_VERTEX corner = onTop.GetEndVertex(), below = bottomFront.start_vertex(), onRim = rim.start_vertex();
  const MOD_LOOP outline = onTop.loop(), hole = top.find_common_coedge(wall).loop();

  MODENT_LIST faces, none, created;
  faces.push(top);
  MODENT_LIST notOnBorder;
  notOnBorder.push(upright);
  MODENT_LIST partOfBorder;
  partOfBorder.push(topFront);
  MODENT_LIST everything;
  body.all_faces(everything);

  MOD_EDGE edge;
  MOD_VERTEX vertex;
  MOD_LOOP loop;
  const struct {
    const char* what;
    std::function<int()> call;
  } cases[] = {
      {"null coedge", [&] { return Euler::CreateVertexSplitEdge(MOD_COEDGE(), vertex, edge); }},
      {"coedge of another loop", [&] { return Euler::CreateEdgeAndVertex(hole, onTop, edge, vertex); }},
      {"vertex off the loop", [&] { return Euler::CreateEdgeSplitFaces(outline, corner, below, edge); }},
      {"one vertex twice", [&] { return Euler::CreateEdgeSplitFaces(outline, corner, corner, edge); }},
      {"one loop twice", [&] { return Euler::CreateEdgeMergeLoops(outline, outline, corner, corner, edge); }},
      {"vertices exchanged", [&] { return Euler::CreateEdgeMergeLoops(outline, hole, onRim, corner, edge); }},
      {"corner elsewhere", [&] { return Euler::OpenVertexIntoEdge(corner, onTop, onTop.next(), edge, vertex); }},
      {"last loop", [&] { return Euler::TransferLoop(front.loop(), top); }},
      {"loop at home", [&] { return Euler::TransferLoop(hole, top); }},
      {"face not at the edge", [&] { return Euler::DeleteEdgeMergeFaces(topFront, wall); }},
      {"two faces", [&] { return Euler::DeleteEdgeSplitLoop(topFront, loop); }},
      {"rim with length", [&] { return Euler::DeleteEdgeMergeVertices(rim, onRim); }},
      {"vertex of another edge", [&] { return Euler::DeleteEdgeMergeVertices(topFront, onRim); }},
      {"three edges", [&] { return Euler::DeleteVertexMergeEdges(corner, topFront); }},
      {"face of four edges", [&] { return Euler::DeleteFaceUnslit(front, topFront); }},
      {"no border", [&] { return Euler::CoverBoundaryLoops(everything, none, 1, 1, &partOfBorder, created); }},
      {"edge off the border", [&] { return Euler::CoverBoundaryLoops(faces, none, 1, 1, &notOnBorder, created); }},
      {"border left out", [&] { return Euler::CoverBoundaryLoops(faces, none, 1, 1, &partOfBorder, created); }},
      {"line on a rim", [&] { return MilSetGeometry::SetEdgeGeometry(rim, topFront.geometry(), 1); }},
      {"curve elsewhere", [&] { return MilSetGeometry::SetEdgeGeometry(topFront, bottomFront.geometry(), 1); }},
  };
  MilRollback undo;
  undo.SetMark(body);
  const std::string before = Snapshot(body);
  for (const auto& c : cases) {
    edge = topFront;
    vertex = corner;
    EXPECT_EQ(c.call(), 0) << c.what;
    EXPECT_TRUE(Snapshot(body) == before) << c.what;
  }
  EXPECT_EQ(created.num_ents(), 0);
}

}  // namespace
