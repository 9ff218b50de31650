#include <gtest/gtest.h>

#include <BRepCheck_Analyzer.hxx>
#include <functional>

#include "fr/occt.h"
#include "modeler/edits/consistency.h"
#include "tests/modeler/euler_steps.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

// The chains of operators by which features are taken off, clipped and put back, on the
// topology alone. After every call the rings, partners and links have to agree.

namespace {

using Euler = MilEulerOperators;

#define DO(call)                                     \
  do {                                               \
    ASSERT_EQ(call, 1) << #call;                     \
    ASSERT_TRUE(IsConsistent(body.data())) << #call; \
  } while (false)

std::vector<MOD_EDGE> Edges(const MOD_VERTEX& vertex) {
  MODENT_LIST list;
  vertex.all_edges(list);
  std::vector<MOD_EDGE> edges;
  for (int i = 0; i < list.num_ents(); ++i) edges.push_back(list[i]);
  return edges;
}

MOD_COEDGE SideOn(const MOD_EDGE& edge, const MOD_FACE& face) {
  return edge.coedge().owner_face() == face ? edge.coedge() : edge.coedge().partner();
}

/// Joins the two edges that are left at a vertex.
int Join(const MOD_VERTEX& vertex) {
  const std::vector<MOD_EDGE> edges = Edges(vertex);
  return edges.size() == 2 && Euler::DeleteVertexMergeEdges(vertex, edges[1]);
}

void CloseFillet(const MOD_BODY& body) {
  const MOD_FACE fillet = FaceAt(body, {9.5, 0, -0.5});
  for (const double y : {-10.0, 10.0}) {
    const MOD_EDGE arc = EdgeAt(body, {9.5, y, -0.5});
    DO(Euler::DeleteEdgeMergeVertices(arc, arc.end_vertex()));
  }
  DO(Euler::DeleteFaceUnslit(fillet, EdgeAt(body, {10, 0, -3})));
}

void CloseBlendedCorner(const MOD_BODY& body) {
  const MOD_FACE corner = FaceAt(body, {9.5, 9.5, -0.5});
  const MOD_FACE fillets[] = {FaceAt(body, {9.5, 0, -0.5}), FaceAt(body, {0, 9.5, -0.5}),
                              FaceAt(body, {9.5, 9.5, -10})};
  const std::vector<MOD_COEDGE> sides = CoEdges(corner);
  ASSERT_EQ(sides.size(), 3u);
  for (int i : {0, 1}) DO(Euler::DeleteEdgeMergeVertices(sides[i].edge(), sides[i].edge().end_vertex()));
  EXPECT_EQ(Euler::DeleteEdgeMergeVertices(sides[2].edge(), sides[2].edge().end_vertex()), 0) << "closed, with length";
  DO(Euler::DeleteEdgeMergeFaces(sides[2].edge(), corner));
  for (const MOD_FACE& fillet : fillets) {
    const std::vector<MOD_COEDGE> border = CoEdges(fillet);
    ASSERT_EQ(border.size(), 3u);
    for (const MOD_COEDGE& side : border)
      if (side.type() == mil_curve_type::circle)
        DO(Euler::DeleteEdgeMergeVertices(side.edge(), side.edge().end_vertex()));
    DO(Euler::DeleteFaceUnslit(fillet, CoEdges(fillet)[0].edge()));
  }
}

void CloseRingFillet(const MOD_BODY& body) {
  const MOD_FACE fillet = FaceAt(body, {5.3, 0, 0.3});
  const MOD_EDGE rims[] = {CoEdges(fillet)[0].edge(), CoEdges(fillet)[1].edge()};
  for (const MOD_EDGE& rim : rims) DO(Euler::DeleteVertexMergeEdges(rim.start_vertex(), rim));
  DO(Euler::DeleteFaceUnslit(fillet, rims[1]));
  EXPECT_FALSE(rims[0].is_live());
  EXPECT_EQ(rims[1].coedge().next(), rims[1].coedge());
}

void CloseCutCorner(const MOD_BODY& body) {
  const MOD_FACE cut = FaceAt(body, {8, 8, -2});
  const MOD_COEDGE first = CoEdges(cut)[0];
  const MOD_VERTEX corners[] = {first.GetEndVertex(), first.next().GetEndVertex(), first.GetStartVertex()};
  const MOD_EDGE rims[] = {first.edge(), first.next().edge(), first.previous().edge()};
  const MOD_LOOP loop = first.loop();
  MOD_EDGE trail, right, left, cross;
  MOD_VERTEX tip, rightTip, leftTip;
  DO(Euler::CreateEdgeAndVertex(loop, first, trail, tip));
  DO(MilSetGeometry::SetVertexGeometry(tip, {9, 9, -1}));
  const MOD_COEDGE out = trail.coedge();
  EXPECT_EQ(out.GetEndVertex(), tip);
  DO(Euler::CreateEdgeAndVertex(loop, out, right, rightTip));
  DO(Euler::CreateEdgeAndVertex(loop, out, left, leftTip));
  EXPECT_EQ(out.next(), left.coedge()) << "the second spur comes first";
  DO(Euler::CreateEdgeSplitFaces(left.coedge().loop(), leftTip, corners[2], cross));
  DO(Euler::CreateEdgeSplitFaces(right.coedge().loop(), rightTip, corners[1], cross));
  EXPECT_EQ(cross.start_vertex(), rightTip);
  EXPECT_EQ(cross.coedge().GetStartVertex(), rightTip);
  DO(Euler::DeleteEdgeMergeVertices(right, rightTip));
  DO(Euler::DeleteEdgeMergeVertices(left, leftTip));
  for (const MOD_EDGE& rim : rims) {
    const MOD_FACE piece =
        rim.coedge().loop().num_coedges() == 3 ? rim.coedge().owner_face() : rim.coedge().owner_face_partner();
    DO(Euler::DeleteEdgeMergeFaces(rim, piece));
  }
  for (const MOD_VERTEX& corner : corners) DO(Join(corner));
}

void ClipFillet(const MOD_BODY& body) {
  const MOD_FACE fillet = FaceAt(body, {9.5, 0, -0.5});
  const MOD_EDGE springs[] = {EdgeAt(body, {10, 0, -3}), EdgeAt(body, {7, 0, 0})};
  MOD_VERTEX stops[2][2];
  for (int i : {0, 1}) {
    const MOD_COEDGE side = SideOn(springs[i], fillet);
    const MOD_VERTEX start = springs[i].start_vertex();
    MOD_EDGE pieces[2];
    for (int j : {0, 1}) DO(Euler::CreateVertexSplitEdge(side, stops[i][j], pieces[j]));
    EXPECT_EQ(pieces[0].start_vertex(), start);
    EXPECT_EQ(pieces[1].start_vertex(), stops[i][0]);
    EXPECT_EQ(side.edge().start_vertex(), stops[i][1]);
  }
  const bool sameWay = SideOn(springs[0], fillet).sense() != SideOn(springs[1], fillet).sense();
  if (!sameWay) std::swap(stops[1][0], stops[1][1]);

  MOD_EDGE cuts[2];
  MOD_FACE middle = fillet;
  for (int j : {0, 1}) {
    const MOD_LOOP loop = cuts[0].is_live() ? SideOn(Edges(stops[0][1])[0], middle).loop() : fillet.external_loop();
    DO(Euler::CreateEdgeSplitFaces(loop, stops[0][j], stops[1][j], cuts[j]));
    MOD_FACE sides[2];
    cuts[j].adjacent_faces(sides[0], sides[1]);
    for (const MOD_FACE& side : sides) {
      MODENT_LIST vertices;
      side.all_vertices(vertices);
      if (vertices.find(stops[0][1]) && vertices.find(stops[0][0])) middle = side;
    }
  }
  ASSERT_EQ(middle.num_edges(), 4);

  std::vector<MOD_COEDGE> onSlits;
  for (const MOD_EDGE& cut : cuts) {
    MOD_FACE slit;
    MOD_EDGE doubled;
    DO(Euler::CreateFaceSlitEdge(SideOn(cut, middle), slit, doubled));
    EXPECT_EQ(slit.num_edges(), 2);
    EXPECT_EQ(SideOn(cut, slit).next().edge(), doubled);
    onSlits.push_back(SideOn(doubled, slit));
  }
  for (const MOD_COEDGE& c : onSlits) {
    const MOD_VERTEX start = c.GetStartVertex(), end = c.GetEndVertex();
    const std::pair<MOD_COEDGE, MOD_COEDGE> corners[] = {{c, c.partner().previous().partner().previous()},
                                                         {c.previous(), c.partner().next().partner()}};
    for (int i : {0, 1}) {
      MOD_EDGE corner;
      MOD_VERTEX opened;
      DO(Euler::OpenVertexIntoEdge(i == 0 ? end : start, corners[i].first, corners[i].second, corner, opened));
      EXPECT_EQ(opened.get_point(), (i == 0 ? end : start).get_point());
      const MOD_FACE support = SideOn(corner, c.owner_face()).owner_face_partner();
      EXPECT_TRUE(support.is_planar()) << "between a slit face and a support";
    }
  }
}

void HealClip(const MOD_BODY& body) {
  const MOD_EDGE sharp = EdgeAt(body, {10, 0, 0});
  const MOD_FACE supports[] = {sharp.coedge().owner_face(), sharp.coedge().owner_face_partner()};
  const MOD_EDGE cuts[] = {EdgeAt(body, {9, -3, -1}), EdgeAt(body, {9, 3, -1})};
  const MOD_FACE blend = FaceAt(body, {9, 8, -1});
  const MOD_SURFACE surface = blend.geometry();
  const int sense = blend.sense();
  const double corners[][3] = {{10, 0, -3}, {7, 0, 0}};
  for (const auto& at : corners) {
    const MOD_VERTEX a = VertexAt(body, {at[0], -3, at[2]}), b = VertexAt(body, {at[0], 3, at[2]});
    const MOD_FACE support = supports[supports[0].planar_normal() == FRXAxis ? (at[0] == 7) : (at[0] == 10)];
    MOD_EDGE border;
    DO(Euler::CreateEdgeSplitFaces(support.external_loop(), a, b, border));
  }
  for (const MOD_FACE& support : supports) EXPECT_GT(support.num_edges(), 4) << "the strip is the new face";

  std::vector<MOD_EDGE> ends[2];
  for (int i : {0, 1})
    for (const MOD_EDGE& edge : Edges(i == 0 ? sharp.start_vertex() : sharp.end_vertex()))
      if (edge != sharp) ends[i].push_back(edge);
  const MOD_VERTEX tips[] = {sharp.start_vertex(), sharp.end_vertex()};
  DO(Euler::DeleteEdgeMergeFaces(sharp, sharp.coedge().owner_face_partner()));
  for (int i : {0, 1}) DO(Euler::DeleteEdgeMergeVertices(ends[i][1], tips[i]));
  for (int i : {0, 1}) DO(Euler::DeleteEdgeMergeFaces(ends[i][0], ends[i][0].coedge().owner_face_partner()));
  const MOD_VERTEX joints[] = {cuts[0].start_vertex(), cuts[0].end_vertex(), cuts[1].start_vertex(),
                               cuts[1].end_vertex()};
  const MOD_FACE whole = cuts[1].coedge().owner_face();
  for (const MOD_EDGE& cut : cuts) DO(Euler::DeleteEdgeMergeFaces(cut, cut.coedge().owner_face_partner()));
  DO(MilSetGeometry::SetFaceGeometry(whole, surface, sense));
  for (const MOD_VERTEX& joint : joints) DO(Join(joint));
  for (const MOD_FACE& support : supports) EXPECT_TRUE(support.is_live());
}

void MergeTwoEdgeRing(const MOD_BODY& body) {
  const MOD_FACE wall = FaceAt(body, {3, 0, -2});
  const MOD_EDGE rim = EdgeAt(body, {3, 0, 0});
  MOD_VERTEX vertex;
  MOD_EDGE second;
  DO(Euler::CreateVertexSplitEdge(rim.coedge(), vertex, second));
  DO(Euler::DeleteRingEdgeMergeFaces(rim, wall));
  EXPECT_FALSE(second.is_live());
  EXPECT_FALSE(wall.is_live());
}

void CloseThroughHole(const MOD_BODY& body) {
  MODENT_LIST discs;
  DO(Cover({FaceAt(body, {3, 0, -5})}, 1, discs));
  ASSERT_EQ(discs.num_ents(), 2);
  for (int i : {0, 1}) DO(Euler::DeleteRingEdgeMergeFaces(CoEdges(discs[i])[0].edge(), discs[i]));
}

void CloseGroove(const MOD_BODY& body) {
  MODENT_LIST bands;
  DO(Cover({FaceAt(body, {4.5, 0, -8}), FaceAt(body, {4, 0, -10}), FaceAt(body, {4.5, 0, -12})}, 1, bands));
  ASSERT_EQ(bands.num_ents(), 1) << "the shaft goes on through both rims";
  const std::vector<MOD_COEDGE> rims = CoEdges(bands[0]);
  ASSERT_EQ(rims.size(), 2u);
  const MOD_FACE beyond = rims[1].owner_face_partner();
  DO(Euler::DeleteRingEdgeMergeFaces(rims[0].edge(), bands[0]));
  DO(Euler::DeleteRingEdgeMergeFaces(rims[1].edge(), beyond));
}

void CloseFlat(const MOD_BODY& body) {
  MODENT_LIST covers;
  DO(Cover({FaceAt(body, {3, 0, -10})}, 1, covers));
  const MOD_FACE cover(covers[0]);
  MOD_EDGE chords[2], arcs[2], straight[2];
  int chordCount = 0, straightCount = 0;
  for (const MOD_COEDGE& side : CoEdges(cover)) {
    const bool isChord = side.owner_face_partner().is_planar();
    (isChord ? chords[chordCount++] : straight[straightCount++]) = side.edge();
  }
  ASSERT_EQ(chordCount, 2);
  for (int i : {0, 1})
    DO(Euler::CreateEdgeSplitFaces(SideOn(chords[i], cover).loop(), chords[i].start_vertex(), chords[i].end_vertex(),
                                   arcs[i]));
  for (int i : {0, 1}) {
    const MOD_COEDGE side = chords[i].coedge();
    DO(Euler::DeleteEdgeMergeFaces(chords[i], side.loop().num_coedges() == 2 && side.next().edge() == arcs[i]
                                                  ? side.owner_face()
                                                  : side.owner_face_partner()));
  }
  DO(Euler::DeleteEdgeMergeFaces(straight[0], straight[0].coedge().owner_face()));
  MOD_LOOP rim;
  DO(Euler::DeleteEdgeSplitLoop(straight[1], rim));
  EXPECT_EQ(rim.num_coedges(), 2);
  for (const MOD_EDGE& arc : arcs) {
    const MOD_VERTEX start = arc.start_vertex();
    DO(Join(start));
  }
}

void ClosePitAtEdge(const MOD_BODY& body) {
  const MOD_VERTEX onEdge = VertexAt(body, {10, 0, 0});
  const MOD_FACE side = FaceAt(body, {10, 0, -10});
  MODENT_LIST walls;
  VertexAt(body, {7, -3, -3}).all_faces(walls);
  MODENT_LIST covers;
  DO(Cover({walls[0], walls[1], walls[2]}, 1, covers));
  ASSERT_EQ(covers.num_ents(), 1);
  const MOD_FACE cover(covers[0]);
  ASSERT_EQ(cover.num_edges(), 3);

  MOD_COEDGE outside = side.external_loop().start(), inside = cover.external_loop().start();
  while (outside.GetEndVertex() != onEdge) outside = outside.next();
  while (inside.GetEndVertex() != onEdge) inside = inside.next();
  MOD_EDGE opened, zero;
  MOD_VERTEX second;
  DO(Euler::OpenVertexIntoEdge(onEdge, outside, inside, opened, second));
  DO(Euler::CreateEdgeSplitFaces(inside.loop(), onEdge, second, zero));
  DO(Euler::DeleteEdgeMergeFaces(opened, SideOn(opened, side).owner_face_partner()));
  DO(Euler::DeleteEdgeMergeVertices(zero, zero.end_vertex()));
  const std::vector<MOD_COEDGE> rims = CoEdges(cover);
  for (const MOD_COEDGE& rim : rims) {
    const MOD_EDGE edge = rim.edge();
    MOD_LOOP none;
    DO(cover.is_live() ? Euler::DeleteEdgeMergeFaces(edge, cover) : Euler::DeleteEdgeSplitLoop(edge, none));
    EXPECT_FALSE(none.is_live());
  }
  DO(Join(onEdge));
}

void CloseOpenTorus(const MOD_BODY& body) {
  MODENT_LIST bands;
  DO(Cover({FaceAt(body, {0, 10, 0}), FaceAt(body, {0, -10, 0})}, 0, bands));
  ASSERT_EQ(bands.num_ents(), 1) << "one face, although they are far apart";
  const std::vector<MOD_COEDGE> rims = CoEdges(bands[0]);
  DO(Euler::DeleteRingEdgeMergeFaces(rims[0].edge(), bands[0]));
  MOD_LOOP none;
  DO(Euler::DeleteEdgeSplitLoop(rims[1].edge(), none));
}

std::array<int, 3> Counts(const MOD_BODY& body) {
  MODENT_LIST vertices, edges;
  return {body.all_vertices(vertices), body.all_edges(edges), body.num_faces()};
}

TEST(Euler, Sequences) {
  using Counted = std::array<int, 3>;  // vertices, edges, faces
  const Part block = Block(20, 20, 20), filleted = Fillet(block, 3, {{10, 0, 0}});
  const Part endsOfSliver = (block - filleted) - Block(20, 6, 10).At(10, 0, 1);
  const Part boss = Plate(10) + Cylinder(10, 13).At(0, 0, 8);
  // A corner of a cube that points down, its rim passing the edge at (10, 0, 0).
  const double h = 10 / std::sqrt(3);
  const Part pit = Block(20, 20, 20).Facing(1, 1, 1).At(7 + h, -3 + h, -3 + 4 * h);
  const struct {
    const char* what;
    Part part;
    Counted before;
    void (*steps)(const MOD_BODY&);
    Counted after;
    double volume;  // 0: no solid yet
  } cases[] = {
      {"filleted edge", filleted, {10, 15, 7}, CloseFillet, {8, 12, 6}, 8000},
      {"blended corner",
       Fillet(block, 3, {{10, 0, 0}, {0, 10, 0}, {10, 10, -10}}),
       {13, 21, 10},
       CloseBlendedCorner,
       {8, 12, 6},
       8000},
      {"fillet round a boss",
       Fillet(boss, 1, {{5, 0, 0}}),
       {11, 15, 9},
       CloseRingFillet,
       {9, 14, 8},
       60000 + 200 * FR_PI},
      {"corner cut off",
       block - Block(40, 40, 40).Facing(-1, -1, -1).At(8, 8, -2),
       {10, 15, 7},
       CloseCutCorner,
       {8, 12, 6},
       8000},
      {"fillet clipped", filleted, {10, 15, 7}, ClipFillet, {18, 27, 11}, 0},
      {"clipped fillet made whole", block - endsOfSliver, {16, 24, 10}, HealClip, {10, 15, 7}, 7820 + 45 * FR_PI},
      {"ring of two edges", block - Drill(6, 5), {10, 14, 8}, MergeTwoEdgeRing, {9, 13, 7}, 0},
      {"through hole", Plate(10) - Drill(6, 10), {10, 14, 7}, CloseThroughHole, {8, 12, 6}, 60000},
      {"groove round a shaft",
       Cylinder(10, 20) - (Cylinder(20, 4) - Cylinder(8, 4)).At(0, 0, -8),
       {6, 6, 7},
       CloseGroove,
       {2, 2, 3},
       500 * FR_PI},
      {"flat along a shaft",
       Cylinder(10, 20) - Block(10, 20, 20).At(8, 0, 0),
       {4, 6, 4},
       CloseFlat,
       {2, 2, 3},
       500 * FR_PI},
      {"torus cut open",
       Torus(10, 3) - Block(30, 30, 30).Facing(-1, 0, 0),
       {2, 2, 3},
       CloseOpenTorus,
       {0, 0, 1},
       180 * FR_PI * FR_PI},
      {"pit that touches an edge", block - pit, {12, 19, 9}, ClosePitAtEdge, {8, 12, 6}, 8000},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    EXPECT_EQ(Counts(body), c.before);
    const std::string before = Snapshot(body);
    MilRollback undo;
    undo.SetMark(body);
    c.steps(body);
    EXPECT_EQ(Counts(body), c.after);
    EXPECT_EQ(body.Stamp(nullptr), 1);
    if (c.volume > 0) {
      TakeUpEdits(body);
      EXPECT_NEAR(VolumeOf(body), c.volume, 1e-6 * c.volume);
      EXPECT_TRUE(BRepCheck_Analyzer(ShapeFromBody(body)).IsValid());
    }
    Snapshot(body);  // fills the caches that the undo has to drop
    EXPECT_EQ(undo.Rollback(body), 1);
    EXPECT_TRUE(Snapshot(body) == before) << "the undo brings everything back";
  }
}

}  // namespace
