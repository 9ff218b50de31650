/*
 * Checks compound holes found on chains of hole features. FoundHoles recognises and chains the
 * holes of a body, a list of templates says which sequences count, and the search turns matching
 * chains into named holes with measures. Templates come from the default list, from symbols given
 * by the host or from faces picked on an example. Other tests cover what the host gets back: who
 * frees it, how it is indexed and what a bad index answers.
 */
#include <gtest/gtest.h>

#include "holes/chaining/chain_order.h"
#include "tests/compound/found_compholes.h"
#include "tests/holes/found_holes.h"

namespace {

using Holes = std::vector<std::string>;

Part Sink(double top, double bottom, double depth, double z = 0) {
  return Cone(top, bottom, depth).At(0, 0, z);
}

}  // namespace

TEST(CompoundHoles, AreMeasuredOnParts) {
  // The drill of 40 runs out below the plate, yet the depths come from the part: under a sink of
  // 3, HT is 30 - 3 = 27.
  const Part plate = Plate(30), through = plate - Drill(6, 40), pointed = plate - Drill(6, 20).Pointed(118);
  // A cylinder 6 deep that narrows from 10 to 6 over the next 2. The hole below it keeps 30 - 8 =
  // 22 when through and 20 - 8 = 12 when drilled to 20; a sink of 2 on top shortens DT from 6 to
  // 4.
  const Part drilled = Drill(10, 6) + Sink(10, 6, 2, -6);
  // The text follows the order in which measures were set, so that order is tested too. A lone
  // cylinder, even chamfered at both ends, is no compound hole, and a ledge before the inner cone
  // changes no measure.
  const struct {
    const char* what;
    Part part;
    Holes holes;
  } cases[] = {
      {"plain", through, {}},
      {"drill point", pointed, {"HOLE HD 6 HT 20 AT 1.803 AA 1.03"}},
      {"countersunk", through - Sink(12, 6, 3), {"HOLE CT 3 CD 12 HD 6 HT 27"}},
      {"countersunk from below",
       through - Sink(12, 6, 3).Facing(0, 0, -1).At(0, 0, -30),
       {"HOLE CT 3 CD 12 HD 6 HT 27"}},
      {"countersunk, drill point", pointed - Sink(12, 6, 3), {"HOLE CT 3 CD 12 HD 6 HT 17 AT 1.803 AA 1.03"}},
      {"chamfered at both ends", Chamfer(through, 1, {{0, 3, 0}, {0, 3, -30}}), {}},
      {"counterbored", through - Drill(10, 4), {"HOLECTRBORE BD 10 BT 4 HD 6 HT 26"}},
      {"counterbored, drill point", pointed - Drill(10, 4), {"HOLECTRBORE BD 10 BT 4 HD 6 HT 16 AT 1.803 AA 1.03"}},
      {"counterdrilled", through - drilled, {"HOLECTRBORE HD 6 HT 22 DD 10 DT 6"}},
      {"counterdrilled, drill point", pointed - drilled, {"HOLECTRBORE DD 10 DT 6 HD 6 HT 12 AT 1.803 AA 1.03"}},
      {"counterbored and countersunk",
       through - Drill(10, 6) - Sink(14, 10, 2),
       {"HOLECTRBORE CT 2 BD 10 BT 4 HD 6 HT 24"}},
      {"the same, drill point",
       pointed - Drill(10, 6) - Sink(14, 10, 2),
       {"HOLECTRBORE CT 2 BD 10 BT 4 HD 6 HT 14 AT 1.803 AA 1.03"}},
      {"counterdrilled and countersunk", through - drilled - Sink(14, 10, 2), {"HOLE CT 2 DD 10 DT 4 HD 6 HT 22"}},
      {"the same, drill point",
       pointed - drilled - Sink(14, 10, 2),
       {"HOLE CT 2 DD 10 DT 4 HD 6 HT 12 AT 1.803 AA 1.03"}},
      {"with a ledge before the cone",
       pointed - Drill(10, 6) - Sink(8, 6, 2, -6) - Sink(14, 10, 2),
       {"HOLE CT 2 DD 10 DT 4 HD 6 HT 12 AT 1.803 AA 1.03"}},
      {"wider than the limit", Plate(30, 300, 300) - Drill(102, 40) - Sink(110, 102, 3), {}},
  };
  Templates templates;
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    FoundHoles holes(body);
    const FoundCompHoles found(&holes.chains, FR_HOLES_OF_CHAINS, templates);
    EXPECT_EQ(found.DescribeAll(), c.holes) << c.what;
  }
}

TEST(CompoundHoles, AreReadFromEitherEnd) {
  const MOD_BODY body = Plate(10) - Drill(6, 20) - Sink(12, 6, 3);
  FoundHoles holes(body);
  ASSERT_EQ(holes.chains.Count(), 1);
  // Turns the chain end for end and brings the axes into line with it. With the direction left
  // open, the hole is still reported as going down from its sink; with (0, 0, -1) given, the
  // turned chain fits no template.
  ReverseChain(holes.chains[0]);
  AlignFeatureAxes(holes.chains[0]->GetFeatures());
  Templates templates;
  const FoundCompHoles found(&holes.chains, FR_HOLES_OF_CHAINS, templates);
  EXPECT_EQ(found.DescribeAll(), Holes{"HOLE CT 3 CD 12 HD 6 HT 7"});
  EXPECT_EQ(found.Direction(0), FRVector(0, 0, -1));
  const FoundCompHoles oneWay(&holes.chains, FR_HOLES_OF_CHAINS, templates, {0, 0, -1});
  EXPECT_EQ(oneWay.count, 0) << "a given direction leaves no choice";
}

TEST(CompoundHoles, AreNotBosses) {
  // Two cylinders stacked on the plate, from 0 to 5 and from 5 to 10. They form one chain of the
  // very symbols in the template below, so it takes more than the symbols to turn them away.
  const MOD_BODY body = Plate(30) + Cylinder(10, 5).At(0, 0, 5) + Cylinder(6, 5).At(0, 0, 10);
  FRHoleRecognizerControls withBosses;
  withBosses.SetRecognizeBossFlag(1);
  FoundHoles bosses(body, withBosses);
  ASSERT_EQ(bosses.chains.Count(), 1);
  Templates templates(Templates::None);
  const char* steps[] = {"CYL", "CYL"};
  afr_make_user_comphole_templates(templates, "STEPS", steps, 2, nullptr, nullptr, 0);
  EXPECT_EQ(FoundCompHoles(&bosses.chains, FR_HOLES_OF_CHAINS, templates).count, 0);
}

TEST(CompoundHoles, AnswerTheHost) {
  const MOD_BODY body = Plate(10) - Drill(6, 20) - Sink(12, 6, 3) - Drill(6, 20).At(30, 0);
  FoundHoles holes(body);
  Templates templates;
  const double any[3] = {};
  void* found = nullptr;
  ASSERT_EQ(afr_extract_compholes(holes.chains, nullptr, found, templates), 1);

  char* text = afr_get_comphole_params(found, 0);
  const std::string id = std::to_string(holes.features[0]->GetChain()->GetChainId());
  // The leading 6 counts the name, the ids and the four measures. The measures stand at the end,
  // newest first, so they are compared from there.
  EXPECT_EQ(std::string(text).substr(0, 31), "6#Name#HOLE#Basic Feature Ids# ");
  const std::string measures = "#HT#7.000000#HD#6.000000#CD#12.000000#CT#3.000000";
  EXPECT_EQ(std::string(text).substr(std::string(text).size() - measures.size()), measures);
  EXPECT_EQ(afr_del_param_string(text), 1);

  // The dots show what gets written: with room for 2, just HO and no terminator. A caller
  // therefore has to clear the buffer and keep one character back, as Describe does.
  char name[5] = "....";
  EXPECT_EQ(afr_get_comphole_name(found, 0, name, 2), 1);
  EXPECT_STREQ(name, "HO..") << "cut off without an end";
  double value = -1;
  // Measures are numbered from 1 to 4 here; 0 and 5 are refused and leave value untouched.
  EXPECT_EQ(afr_get_comphole_parameter(found, 0, 5, name, 4, value), 0);
  EXPECT_EQ(afr_get_comphole_parameter(found, 0, 0, name, 4, value), 0);
  EXPECT_EQ(value, -1);
  EXPECT_EQ(afr_get_comphole_memcount(found, 0), 2);
  // Members count from 0, so 1 is the second of two; on chains it answers -1, while 2 is past the
  // end and answers 0.
  EXPECT_EQ(afr_get_comphole_memberID(found, 0, 1, FR_HOLES_OF_CHAINS), -1);
  EXPECT_EQ(afr_get_comphole_memberID(found, 0, 2, FR_HOLES_OF_CHAINS), 0);
  for (const int i : {-1, 1}) {
    EXPECT_EQ(afr_get_comphole_memcount(found, i), 0);
    EXPECT_EQ(afr_get_comphole_params(found, i), nullptr);
  }
  afr_delete_compholes(found);

  Templates none(Templates::None);
  found = nullptr;
  // Without templates the list is not even created. With one that fits nothing, the count is 0 as
  // well, but there is a list and it has to be deleted.
  EXPECT_EQ(afr_extract_compholes(holes.chains, any, found, none), 0);
  EXPECT_EQ(found, nullptr) << "nothing was looked for";
  const int number = 9;
  const char* pointed = "POINTED SINK";
  afr_make_default_comphole_templates2(none, 1, &number, &pointed);
  EXPECT_EQ(afr_extract_compholes(holes.chains, any, found, none), 0);
  EXPECT_NE(found, nullptr) << "nothing was found";
  afr_delete_compholes(found);
}

TEST(CompoundHoles, FitTemplatesOfTheHost) {
  // From the top: a cone, a cylinder of 10 and one of 6. The two symbols of the template cover
  // just the first two, so it fits only as part of the chain.
  const MOD_BODY body = Plate(30) - Drill(6, 40) - Drill(10, 14) - Sink(14, 10, 4);
  FoundHoles holes(body);
  const char* symbols[] = {"COND", "CYL"};
  const auto refuse = [](void*) { return 0; };
  // The return type is written out because a body that only throws would be deduced as void and
  // not fit the callback. The search has to take the exception as a refusal.
  const auto fail = [](void*) -> int { throw 1; };
  // Walks the members until none is returned and stores their number as measure N, which shows
  // that the callback sees the matched part of the chain, 2 members, and not the whole hole.
  const auto countMembers = [](void* comphole) {
    void* member = nullptr;
    int count = 0;
    while (afr_get_comphole_feature(comphole, count, member) && member) ++count;
    return afr_set_comphole_params(comphole, "N", count);
  };
  const struct {
    const char* what;
    int as_sub_chain;
    FRCompHoleUserCallback check;
    Holes holes;
  } cases[] = {
      {"only the whole hole", 0, nullptr, {}},
      {"its start", 1, nullptr, {"MINE N 2"}},
      {"refused", 1, refuse, {}},
      {"a host that throws", 1, fail, {}},
  };
  for (const auto& c : cases) {
    Templates templates(Templates::None);
    ASSERT_EQ(afr_make_user_comphole_templates(templates, "MINE", symbols, 2, c.check, countMembers, c.as_sub_chain),
              1);
    const FoundCompHoles found(&holes.chains, FR_HOLES_OF_CHAINS, templates);
    EXPECT_EQ(found.DescribeAll(), c.holes) << c.what;
  }
}

TEST(CompoundHoles, FitTemplatesFromPickedFaces) {
  const MOD_BODY example = Plate(30) - Drill(6, 20) - Sink(12, 6, 3) - Drill(5, 10).At(30, 0);
  const FRPosition sink(4.5, 0, -1.5), wall(3, 0, -10), floor(0, 0, -20), top(20, 20, 0), other(32.5, 0, -5),
      otherFloor(30, 0, -10);
  const struct {
    const char* what;
    std::initializer_list<FRPosition> picked;
    int made;
  } cases[] = {
      {"the hole", {sink, wall, floor}, 1},
      {"without its floor", {sink, wall}, 0},
      {"with the face around it", {sink, wall, floor, top}, 0},
      {"two holes", {sink, wall, floor, other, otherFloor}, 0},
      {"nothing", {}, 0},
  };
  // One list serves every case. The picks that are refused must add nothing to it, as the search
  // below uses it with the single template made.
  Templates templates(Templates::None);
  for (const auto& c : cases)
    EXPECT_EQ(afr_make_user_comphole_templates2(templates, "LIKE THIS", FacesAt(example, c.picked), 0), c.made)
        << c.what;

  // Three holes: one sunk and blind from the side at x 30, one blind without a sink, one sunk but
  // through. The first alone is like the example, although its diameter is 9 and not 6.
  const MOD_BODY part = Block(60, 60, 60) - (Drill(9, 30) + Sink(20, 9, 5)).Facing(1, 0, 0).At(30, 0, -30) -
                        Drill(9, 30).At(20, 20) - Drill(6, 80).At(-20, -20) - Sink(12, 6, 3).At(-20, -20);
  FoundHoles holes(part);
  const FoundCompHoles found(&holes.chains, FR_HOLES_OF_CHAINS, templates);
  ASSERT_EQ(found.DescribeAll(), Holes{"LIKE THIS"}) << "of any size, but blind and countersunk";
  EXPECT_EQ(found.Direction(0), FRVector(-1, 0, 0));
  // Three faces were picked for the template, but the floor is no member of its own.
  EXPECT_EQ(afr_get_comphole_memcount(found.list, 0), 2);
}
