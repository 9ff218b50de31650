/*
 * Exercises AFR_BODY, a view that holds an AFR_FACE for each face of a body. A full init() reports
 * to a registered host and gives up when the host answers 0; init() with a list of views brings
 * the view up to date after the body has changed. The host talks to the tests through two globals,
 * so each case sets them before it registers. Results are compared as the strings that NumbersOf
 * makes of a face.
 */
#include <gtest/gtest.h>

#include "tests/afr/support.h"

namespace {

std::vector<int> g_told;
// Counted from 1, as the code is recorded before the comparison. 0 therefore never matches and
// lets init() run through.
std::size_t g_stop_at;  // the notification that the host answers with 0

int HostThatStops(int code, ...) {
  g_told.push_back(code);
  return g_told.size() != g_stop_at;
}

std::vector<std::string> NumbersOfAll(const AFR_BODY& view) {
  MODENT_LIST faces;
  view.get_part_body().all_faces(faces);
  std::vector<std::string> numbers;
  for (int i = 0; i < faces.num_ents(); ++i) numbers.push_back(NumbersOf(view.get_afr_face(faces[i])));
  return numbers;
}

// A face counts as linked once it has a loop, which shows how far an interrupted init() got.
int CountLinkedFaces(const AFR_BODY& view) {
  int linked = 0;
  for (int i = 0; i < view.no_of_faces(); ++i) linked += view.get_afr_face_from_index(i)->loop() != nullptr;
  return linked;
}

}  // namespace

// The cases follow from the order of the 20 notices on a block: 1 is PRE_INIT, 2 to 7 poll for the
// first round, 8 to 19 for the other two, and 20 is POST_INIT. Stopping at 3 refuses the second
// face, so one is linked; stopping at 10 falls in the second round, when all 6 are.
TEST(ViewOfABody, StopsWhereTheHostSaysSo) {
  const struct {
    const char* when;
    std::size_t stop_at;
    int linked_faces;
  } cases[] = {
      {"before it starts", 1, 0},
      {"at the second face", 3, 1},
      {"while faces are numbered", 10, 6},
      {"after the last face", 20, 6},
      {"never", 0, 6},
  };
  for (const auto& c : cases) {
    AFR_BODY view{MOD_BODY(Block(10, 10, 10))};
    g_told.clear();
    g_stop_at = c.stop_at;
    afr_register_notifications(HostThatStops, nullptr);
    // Refusing even the last notice makes init() fail, although the faces are linked by then.
    EXPECT_EQ(view.init(), c.stop_at == 0) << c.when;
    afr_register_notifications(nullptr, nullptr);
    EXPECT_EQ(CountLinkedFaces(view), c.linked_faces) << c.when;
    // Nothing more may be reported after the refusal, so the count equals the stop itself.
    EXPECT_EQ(g_told.size(), c.stop_at ? c.stop_at : 20) << c.when;
  }
  // A notice at either end, and between them a poll before each face in each of three rounds.
  EXPECT_EQ(FRGetMessage(g_told.front()).name, std::string("PRE_INIT"));
  // Three rounds over 6 faces give 18 polls with code 0. This reads what the last case left in
  // g_told, so the case that never stops must stay last in the table.
  EXPECT_EQ(std::count(g_told.begin(), g_told.end(), 0), 18);
  EXPECT_EQ(FRGetMessage(g_told.back()).name, std::string("POST_INIT"));
}

TEST(ViewOfABody, FollowsTheBodyWhenAHoleIsFilled) {
  RecognitionRun run;
  MOD_BODY body = Block(100, 60, 20) - Drill(10, 20);
  AFR_BODY view(body);
  ASSERT_EQ(view.init(), 1);
  // The wall of the hole and the two faces it joins are looked up now, because the wall is gone
  // from the body once the hole is filled.
  const MOD_FACE wall = FaceAt(body, {5, 0, -10});
  AFR_Lin_List ends;
  view.get_afr_face(wall)->get_adj_face_list(ends, 0, 0);
  ASSERT_EQ(ends.num_entry(), 2);

  ASSERT_EQ(body.unite(Cylinder(10, 20)), 1);
  // Removing a view must also take it out of the recognition queue, which would otherwise keep a
  // pointer to it.
  run.queue->push(view.get_afr_face(wall));
  view.remove_afrface(view.get_afr_face(wall));
  EXPECT_EQ(run.queue->num_entry(), 0);
  ASSERT_EQ(view.init(ends, 0), 1);
  for (int i = 0; i < 2; ++i) {
    auto* end = static_cast<AFR_FACE*>(ends[i]);
    end->compute_dfs3();
    // With the rim gone, top and bottom have the numbers of a plain rectangle: 4 edges, all
    // convex, where each had 5 edges before.
    EXPECT_EQ(NumbersOf(end), "4 0 0 0 0 / 1 0 0 4 / 0");
    EXPECT_FALSE(end->is_clue_sameas_before());
  }
  // The body had 7 faces with the hole; taking out the wall leaves the block's 6.
  EXPECT_EQ(view.no_of_faces(), 6);
}

TEST(ViewOfABody, AsksAgainHowANewNeighbourMeetsAFace) {
  const MOD_BODY body = Block(10, 10, 10);
  AFR_BODY view(body);
  ASSERT_EQ(view.init(), 1);
  AFR_FACE* top = view.get_afr_face(FaceAt(body, {0, 0, 0}));
  AFR_FACE* side = view.get_afr_face(FaceAt(body, {5, 0, -5}));
  // Plants a stale answer on the top's side of the common edge. Only the side face is then listed
  // as changed, so the top's coedge has to be classified again through its neighbour.
  top->coedge_towards(side)->set_edge_type(AFR_EDGE_NOT_CONVEX);  // so it was before the body changed
  AFR_Lin_List changed;
  changed.push(side);
  ASSERT_EQ(view.init(changed, 0), 1);
  EXPECT_EQ(top->coedge_towards(side)->get_edge_type(), AFR_EDGE_CONVEX);
}

TEST(ViewOfABody, TakesANewViewOfAFaceThatLostARim) {
  RecognitionRun run;
  const MOD_BODY body = Block(100, 60, 20) - Drill(10, 20);
  AFR_BODY view(body);
  ASSERT_EQ(view.init(), 1);
  const MOD_FACE wall = FaceAt(body, {5, 0, -10});
  AFR_Lin_List changed;
  changed.push(view.get_afr_face(wall));
  run.stack->push(changed[0]);

  MODENT_LIST rims;
  wall.all_loops(rims);
  const MOD_LOOP upper(rims[0]), lower(rims[1]);
  MOD_EDGE slit;
  // The slit joins the two rims into one loop. It is run along twice, so the loop has 1 + 1 + 2 =
  // 4 coedges, the number expected of get_dts1() below.
  ASSERT_EQ(MilEulerOperators::CreateEdgeMergeLoops(upper, lower, upper.start().GetStartVertex(),
                                                    lower.start().GetStartVertex(), slit),
            1);
  ASSERT_EQ(view.init(changed, 0), 1);
  const auto* face = static_cast<AFR_FACE*>(changed[0]);
  EXPECT_EQ(face->identity(), 1);
  EXPECT_EQ(face->get_dts1(), 4);
  // init() replaces the entry in the caller's list by the new view. Pointers taken before the call
  // must not be used after it, which is also why the stack has to be empty.
  EXPECT_EQ(face, view.get_afr_face(wall));
  EXPECT_EQ(view.no_of_faces(), body.num_faces());
  EXPECT_EQ(run.stack->num_entry(), 0);
}

/// Also a fillet face, and one that a fillet joins: the others must know the new views.
TEST(ViewOfABody, KeepsItsNumbersWhenFacesAreLookedAtAgain) {
  RecognitionRun run;
  const Part pocket = Block(100, 60, 20) - Block(40, 20, 10) - Drill(6, 20).At(40, 20);
  const MOD_BODY body = Fillet(pocket, 3, {{20, 10, -5}, {20, -10, -5}, {0, 10, -10}, {20, 0, -10}});
  const SeenThroughFillets control(body);
  AFR_BODY view(body);
  ASSERT_EQ(view.init(), 1);
  const std::vector<std::string> numbers = NumbersOfAll(view);
  // Both values of the flag have to give the same result, since the body itself doesn't change
  // here.
  for (int rebuild : {0, 1}) {
    MODENT_LIST faces;
    body.all_faces(faces);
    for (int i = 0; i < faces.num_ents(); ++i) {
      AFR_Lin_List changed;
      changed.push(view.get_afr_face(faces[i]));
      // The same view stands in the list twice. Both entries have to be replaced, or the second
      // would still point to the old view.
      changed.push(changed[0]);
      ASSERT_EQ(view.init(changed, rebuild), 1);
      EXPECT_EQ(changed[1], view.get_afr_face(faces[i]));
      view.get_afr_face(faces[i])->compute_dfs3();
    }
    EXPECT_EQ(NumbersOfAll(view), numbers);
    EXPECT_EQ(view.no_of_faces(), faces.num_ents());
  }
}

TEST(ViewOfABody, PrintsARowForEachFace) {
  AFR_BODY view{MOD_BODY(Block(10, 10, 10))};
  ASSERT_EQ(view.init(), 1);
  glob_afr_debug_file = std::tmpfile();
  view.print();
  std::rewind(glob_afr_debug_file);
  std::vector<std::string> lines;
  for (char line[256]; std::fgets(line, sizeof line, glob_afr_debug_file);) lines.push_back(line);
  std::fclose(glob_afr_debug_file);
  // Cleared after closing, so that later printing can't write to a closed file.
  glob_afr_debug_file = nullptr;
  ASSERT_EQ(lines.size(), 14u);
  EXPECT_EQ(lines[1], "DTS/DFS TABLE FOR AFR FACES IN AFR BODY\n");
  EXPECT_EQ(lines[7], "1    : plane : \t4    0    0    0    0      1    0    0       4        1    0\n");
}
