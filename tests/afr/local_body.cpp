/*
 * Tests recognition limited to a part of a body. AFR_CLUE_REGION spreads from seed faces to those
 * that may belong to the same feature, and AFR_LBODY is a view whose clue faces grow from such
 * seeds. The view must number faces as a view of the whole body does, find seeds given on the
 * original when it works on a copy, and accept a feature by its clue faces once. Faces are picked
 * by points and regions compared as sets, so their order doesn't matter.
 */
#include "fr/afr/local_body.h"

#include <gtest/gtest.h>

#include <set>

#include "afr/local/clue_region.h"
#include "afr/part_links.h"
#include "tests/afr/support.h"

namespace {

const Part kBlock = Block(100, 60, 20);

MODENT_LIST FacesAt(const MOD_BODY& body, std::initializer_list<FRPosition> points) {
  MODENT_LIST faces;
  for (const FRPosition& point : points) faces.push(FaceAt(body, point));
  return faces;
}

// Sets of entity pointers make two lists comparable in whatever order they come. The size check
// catches a face listed twice, which the set alone would hide.
std::set<const MDLEntity*> AsSet(const MODENT_LIST& faces) {
  std::set<const MDLEntity*> set;
  for (int i = 0; i < faces.num_ents(); ++i) set.insert(faces[i].data());
  EXPECT_EQ(static_cast<int>(set.size()), faces.num_ents()) << "a face came twice";
  return set;
}

}  // namespace

TEST(ClueRegion, HoldsWhatMayBelongToOneFeature) {
  const MOD_BODY pocket = kBlock - Block(40, 20, 10);
  const MOD_BODY hole = kBlock - Drill(10, 10);
  const MOD_BODY step = kBlock - Block(100, 20, 10).At(0, 20);
  const MODENT_LIST lining = FacesAt(pocket, {{20, 0, -5}, {-20, 0, -5}, {0, 10, -5}, {0, -10, -5}, {0, 0, -10}});
  const struct {
    const char* what;
    // A reference, so the bodies above have to live as long as the table.
    const MOD_BODY& body;
    FRPosition seed;
    int mode;
    // Left empty where no region may come out; then even the seed must not be in it. The pocket's
    // lining is the same 5 faces from the floor and from the top, and the top isn't among them.
    MODENT_LIST region;
  } cases[] = {
      {"a pocket from its floor", pocket, {0, 0, -10}, 2, lining},
      {"a pocket from its floor, one layer", pocket, {0, 0, -10}, 1, lining},
      {"a pocket from the face around it", pocket, {40, 20, 0}, 2, lining},
      {"nothing from a plain face", pocket, {0, 0, -20}, 2, {}},
      {"a hole from its wall", hole, {5, 0, -5}, 2, FacesAt(hole, {{5, 0, -5}, {0, 0, -10}})},
      {"a step from the face that it turns into",
       step,
       {50, 0, -15},
       1,
       FacesAt(step, {{50, 0, -15}, {0, 10, -5}, {0, 20, -10}})},
      {"nothing in an unknown mode", pocket, {0, 0, -10}, 3, {}},
  };
  for (const auto& c : cases) {
    MODENT_LIST region;
    AFR_CLUE_REGION(FacesAt(c.body, {c.seed}), region, c.mode);
    EXPECT_EQ(AsSet(region), AsSet(c.region)) << c.what;
  }
}

TEST(ClueRegion, GoesThroughAnOpeningOnlyToASeedIfAsked) {
  const MOD_BODY body = kBlock - Block(40, 20, 10);
  const MODENT_LIST top = FacesAt(body, {{40, 20, 0}}), topAndWall = FacesAt(body, {{40, 20, 0}, {20, 0, -5}});
  // A global switch, put back before the checks so that other tests don't run with it.
  afr_controls::m_bLocalFeatureFaceCheck = 1;
  MODENT_LIST fromTop, fromBoth;
  AFR_CLUE_REGION(top, fromTop, 1);
  AFR_CLUE_REGION(topAndWall, fromBoth, 1);
  afr_controls::m_bLocalFeatureFaceCheck = 0;
  // From the top alone the region stays at the seed, while a wall given as a second seed opens the
  // way into the pocket: 4 walls, the floor and the top make 6.
  EXPECT_EQ(fromTop.num_ents(), 1);
  EXPECT_EQ(fromBoth.num_ents(), 6);
}

TEST(LocalView, GivesFacesTheNumbersOfTheWholeBody) {
  const Part part = kBlock - Block(40, 20, 10).At(-20, 0) - Drill(6, 20).At(30, 10) - Block(100, 10, 5).At(0, 25) +
                    Block(10, 10, 10).At(30, -15, 10);
  const MOD_BODY body = part;
  AFR_BODY whole(body);
  ASSERT_EQ(whole.init(), 1);
  MODENT_LIST faces;
  body.all_faces(faces);
  // Each face takes its turn as the only seed, so that every kind of face also comes to lie at the
  // rim of a local view.
  for (int i = 0; i < faces.num_ents(); ++i) {
    MODENT_LIST seed;
    seed.push(faces[i]);
    AFR_LBODY view(body, seed, 1);
    ASSERT_EQ(view.init(), 1);
    MODENT_LIST nextToSeed;
    // The clue faces are the seed and those next to it across an edge.
    EXPECT_EQ(view.no_of_clue_faces(), 1 + MOD_FACE(faces[i]).get_adjacent_faces(nextToSeed));
    for (int k = 0; k < view.no_of_clue_faces(); ++k) {
      const AFR_FACE* face = view.get_afr_clueface_from_index(k);
      // Has to hold for the outer clue faces too, whose own neighbours may not be clue faces: the
      // numbers may not depend on where the local view ends.
      EXPECT_EQ(NumbersOf(face), NumbersOf(whole.get_afr_face(face->get_part_face())));
    }
  }
}

TEST(LocalView, FindsTheSeedsOnTheCopyThatRecognitionWorksOn) {
  const MOD_BODY part = kBlock - Block(40, 20, 10);
  lnk_define_partlink_attrib_type(part);
  MOD_BODY copy = lnk_copy_body_with_partlinks(part);
  // The seed is a face of the part, though the view is of the copy. The links between the two lead
  // to the floor of the copy, and with its 4 walls that makes 5 clue faces.
  AFR_LBODY view(copy, FacesAt(part, {{0, 0, -10}}), 0);
  ASSERT_EQ(view.init(), 1);
  EXPECT_EQ(view.no_of_clue_faces(), 5);
  EXPECT_TRUE(view.is_face_in_cluelist(view.get_afr_face(FaceAt(copy, {0, 0, -10}))));
  // The part has 11 faces, 6 outside and 5 in the pocket. With a link on each of them and on its
  // copy, 22 are deleted.
  EXPECT_EQ(lnk_delete_all_partlinks(), 2 * part.num_faces());
  lnk_remove_partlink_attrib_type();
  copy.delete_body();
}

TEST(LocalView, AcceptsFeaturesOnClueFacesOnce) {
  const MOD_BODY body = kBlock - Block(40, 20, 10) - Drill(6, 20).At(40, 20);
  // The hole has a radius of 3 around (40, 20), so its wall touches neither seed and stays outside
  // the clue faces.
  const FRPosition floor{0, 0, -10}, wall{20, 0, -5}, hole{43, 20, -10};
  const auto featureOn = [&](ATOMIC_FORM_FEATURE& feature, std::initializer_list<FRPosition> points) {
    for (const FRPosition& point : points) feature.add_to_crf_list(FaceAt(body, point), AFR_FACE_SIMPLE);
  };
  ATOMIC_FORM_FEATURE pocket, halfOutside, outside, empty;
  featureOn(pocket, {floor, wall});
  featureOn(halfOutside, {wall, hole});
  featureOn(outside, {hole});

  const struct {
    const char* what;
    ATOMIC_FORM_FEATURE* feature;
    int valid_if_all_are_clues, valid_if_some_are;
  } cases[] = {
      {"on clue faces", &pocket, 1, 1}, {"partly", &halfOutside, 0, 1}, {"elsewhere", &outside, 0, 0},
      {"on no face", &empty, 1, 0},     {"none", nullptr, 0, 0},
  };
  // Algorithm 0 wants all faces of a feature to be clue faces, algorithm 1 at least one. The
  // feature without faces tells them apart: it passes the first, as no face fails, but not the
  // second.
  for (int algo : {0, 1}) {
    AFR_LBODY view(body, FacesAt(body, {floor, wall}), 1);
    view.SetAlgo(algo);
    view.SetLevel(1);
    ASSERT_EQ(view.init(), 1);
    for (const auto& c : cases) {
      int flags = 0;
      const int valid = algo ? c.valid_if_some_are : c.valid_if_all_are_clues;
      EXPECT_EQ(view.IsValidFeature(c.feature, flags), valid) << c.what << ", algorithm " << algo;
      // The condition reads as (valid or no feature) ? 0 : 0xf00. A refused feature leaves its
      // flags, whereas a null one is refused without any.
      EXPECT_EQ(flags, valid || !c.feature ? 0 : 0xf00) << c.what << ", algorithm " << algo;
    }
  }

  // A fresh view with the algorithm left at its default, for the second half: what happens once a
  // feature is accepted.
  AFR_LBODY view(body, FacesAt(body, {floor, wall}), 1);
  ASSERT_EQ(view.init(), 1);
  AFR_Lin_List accepted;
  EXPECT_EQ(view.IsUniqueFeature(&pocket), 0) << "without a list to compare with";
  view.SetFeatureList(&accepted);
  EXPECT_EQ(view.IsUniqueFeature(&pocket), 1);
  accepted.push(&pocket);
  // The accepted feature is in the list before the view is told. From then on its faces are used
  // up: a feature that shares the wall is no longer unique, one on the hole alone still is, and
  // the floor has left the clue list.
  view.ConfirmationUpdate(&pocket);
  EXPECT_EQ(view.IsUniqueFeature(&halfOutside), 0);
  EXPECT_EQ(view.IsUniqueFeature(&outside), 1);
  EXPECT_FALSE(view.is_face_in_cluelist(view.get_afr_face(FaceAt(body, floor))));
}
