/*
 * Checks the search for compound holes on a set of atomic features. The set is either put together
 * by hand from listed faces and solids, or filled by the recogniser while three global controls
 * are switched on. It then goes as an untyped pointer, with a list of templates, to the search,
 * whose holes are compared as text of name and measures. The controls have to be on before
 * recognition starts.
 */
#include <gtest/gtest.h>

#include "afr/features/interactions.h"
#include "afr/results/shape_classes.h"
#include "afr/shapes/extract_shape.h"
#include "tests/compound/found_compholes.h"
#include "tests/solids.h"

namespace {

struct Face {
  FRPosition at;
  AFR_FACE_TYPE type;
};
/// A face of the part on which a hole ends, and a point where the hole's solid closes there.
struct OpenEnd {
  FRPosition at, on_solid;
};

// A blind hole here lists one shared end and a through hole two, which has to agree with the
// subtype in ends.
struct Hole {
  Part solid;
  FEA_SUB_TYPE ends;
  std::vector<Face> own;
  std::vector<OpenEnd> shared;
};

/// Recognition makes no round holes itself, so a host puts them together from their faces.
class HoleSet {
 public:
  HoleSet(const Part& part, const std::vector<Hole>& holes) : m_part(part) {
    AFR_Lin_List features;
    for (const Hole& hole : holes) features.push(Make(hole, static_cast<int>(features.num_entry()) + 1));
    // Interactions tie features to one another, so they are built once the list is complete and
    // before the features are wrapped for the set.
    build_feature_interactions(features);
    for (int i = 0; i < features.num_entry(); ++i) {
      auto* feature = static_cast<ATOMIC_FORM_FEATURE*>(features[i]);
      m_set.add_feature(
          make_afs_for_shapes(feature, ShapeOf(feature->fir_end_feaface()), ShapeOf(feature->sec_end_feaface())));
    }
  }
  // Lets &set stand for the feature set inside, which is what the search expects behind its
  // untyped pointer.
  FEAT_SET* operator&() { return &m_set; }

 private:
  ATOMIC_FORM_FEATURE* Make(const Hole& hole, int id) const {
    auto* feature = new ATOMIC_FORM_FEATURE(id);
    feature->set_type(FEA_HOLE);
    feature->set_subtype(hole.ends);
    feature->set_volumetype(FEA_DEPRESSION);
    // The solid's faces are looked up in the very copy that the feature is given below; faces
    // taken from hole.solid would belong to another body.
    const MOD_BODY solid = MOD_BODY(hole.solid).copy();
    for (const Face& f : hole.own) feature->add_to_crf_list(FaceAt(m_part, f.at), FaceAt(solid, f.at), f.type);
    // At an open end the two bodies differ, hence two points: the bore's solid is closed by a disc
    // at z 0, where the part has the plate's top face around the opening.
    for (const OpenEnd& e : hole.shared)
      feature->add_to_shf_list(FaceAt(m_part, e.at), FaceAt(solid, e.on_solid), AFR_FACE_END);
    feature->set_solid(solid);
    return feature;
  }
  // An absent end, or one without a second face, gives null. Otherwise release() gives up
  // ownership of the shape to the caller.
  static SHAPE* ShapeOf(const FEA_FACE* end) {
    return end && !end->second_face.isNULL() ? extract_shape(end->second_face).release() : nullptr;
  }

  MOD_BODY m_part;
  FEAT_SET m_set;
};

constexpr AFR_FACE_TYPE kWall = AFR_FACE_SIMPLE, kFloor = AFR_FACE_CLUE;
const FRPosition kTop(40, 20, 0), kUnderside(40, 20, -30);

}  // namespace

TEST(CompoundHolesOfFeatureSets, AreReadFromTheirOpenEnd) {
  const Part plate = Plate(30);
  const Part bore = Cylinder(10, 4), step = Cylinder(8, 6).At(0, 0, -4), drill = Cylinder(6, 10).At(0, 0, -10);
  const Part sink = Cone(12, 6, 3), shank = Cylinder(6, 27).At(0, 0, -3);
  const Part hole = Cylinder(6, 20), tip = Cone(6, 0, 2).At(0, 0, -20);
  // The ledge at radius 4.5 lies between the walls at 4 and 5. The floor at 3.5 is inside the
  // step's 4 but outside the drill's 3, so it is on a face with and without the drill. The cone at
  // half its depth has radius (6 + 3) / 2 = 4.5.
  const FRPosition ledge(4.5, 0, -4), floor(3.5, 0, -10), cone(4.5, 0, -1.5), point(1.5, 0, -21), wall(3, 0, -15);
  const Hole bored{bore, FEA_BLIND, {{{5, 0, -2}, kWall}, {ledge, kFloor}}, {{kTop, {0, 0, 0}}}};
  const Hole stepped{step, FEA_BLIND, {{{4, 0, -7}, kWall}, {floor, kFloor}}, {{ledge, {0, 0, -4}}}};
  const Hole drilled{drill, FEA_BLIND, {{wall, kWall}, {{0, 0, -20}, kFloor}}, {{floor, {0, 0, -10}}}};
  const Hole sunk{sink, FEA_THROUGH, {{cone, kWall}}, {{kTop, {0, 0, 0}}, {wall, {0, 0, -3}}}};
  const Hole through{shank, FEA_THROUGH, {{wall, kWall}}, {{cone, {0, 0, -3}}, {kUnderside, {0, 0, -30}}}};
  const Hole drilledHole{hole, FEA_THROUGH, {{wall, kWall}}, {{kTop, {0, 0, 0}}, {point, {0, 0, -20}}}};
  const Hole pointed{tip, FEA_BLIND, {{point, kFloor}}, {{wall, {0, 0, -20}}}};

  const struct {
    const char* what;
    Part part;
    std::vector<Hole> holes;
    std::vector<std::string> found;
  } cases[] = {
      {"counterbored", plate - bore - step, {stepped, bored}, {"HOLECTRBORE BD 10 BT 4 HD 8 HT 6"}},
      {"countersunk", plate - sink - shank, {sunk, through}, {"HOLE CT 3 CD 12 HD 6 HT 27"}},
      {"drill point", plate - hole - tip, {pointed, drilledHole}, {"HOLE HD 6 HT 20 AT 2 AA 0.9828"}},
      {"three steps", plate - bore - step - drill, {stepped, drilled, bored}, {"STEPS"}},
  };
  Templates templates;
  const char* steps[] = {"CYL", "CYL", "CYL"};
  // Added to the default templates in the same list. With no callback to set measures, such a hole
  // is described by its name alone.
  afr_make_user_comphole_templates(templates, "STEPS", steps, 3, nullptr, nullptr, 0);
  for (const auto& c : cases) {
    // The order of the features in the set must not matter, so each case also runs reversed.
    for (const bool turned : {false, true}) {
      std::vector<Hole> holes = c.holes;
      if (turned) std::reverse(holes.begin(), holes.end());
      HoleSet set(c.part, holes);
      // The zero vector leaves the direction open; the other is the one found anyway, so both must
      // give the same hole.
      for (const FRVector& given : {FRVector(), FRVector(0, 0, -1)}) {
        const FoundCompHoles found(&set, FR_HOLES_OF_FEATURE_SET, templates, given);
        EXPECT_EQ(found.DescribeAll(), c.found) << c.what << (turned ? ", turned" : "") << given.z();
        if (found.count != 1) continue;
        EXPECT_EQ(found.Direction(0), FRVector(0, 0, -1)) << c.what;
        EXPECT_GT(afr_get_comphole_memberID(found.list, 0, 0, FR_HOLES_OF_FEATURE_SET), 0);
      }
    }
  }
}

namespace {

// Keeps the controls on for as long as it lives. They are global and end at 0 whatever they were
// before, so two of these must not overlap, and a copy would switch them off early.
class AskingForRoundHoles {
 public:
  AskingForRoundHoles() { SetControls(1); }
  ~AskingForRoundHoles() { SetControls(0); }
  AskingForRoundHoles(const AskingForRoundHoles&) = delete;
  AskingForRoundHoles& operator=(const AskingForRoundHoles&) = delete;

 private:
  static void SetControls(int state) {
    afr_controls::m_bFeatureTypePreference = state;
    afr_controls::m_bHoleFeatureTypePreference = state;
    afr_controls::m_bHoleRoundFeatureType = state;
  }
};

class RoundHoles {
 public:
  explicit RoundHoles(const MOD_BODY& body) { afr_recog_atomic_features(body, m_rest, m_set); }
  ~RoundHoles() { afr_delete_atomic_features(m_set); }
  RoundHoles(const RoundHoles&) = delete;
  RoundHoles& operator=(const RoundHoles&) = delete;
  void* Set() const { return m_set; }

 private:
  // Declared first, so that the controls are on before the constructor's body recognises anything
  // and go off after the set is deleted.
  const AskingForRoundHoles m_controls;
  FRBODY m_rest;
  void* m_set = nullptr;
};

}  // namespace

TEST(CompoundHolesOfFeatureSets, AreFoundBesideTheBase) {
  // The base is switched on for the recognition only; the search below runs with it off again.
  afr_controls::m_bRecogniseBaseFeature = 1;
  const RoundHoles holes(Plate(30) - Drill(6, 30) - Cone(12, 6, 3));
  afr_controls::m_bRecogniseBaseFeature = 0;
  EXPECT_EQ(FoundCompHoles(holes.Set(), FR_HOLES_OF_FEATURE_SET, Templates()).DescribeAll(),
            std::vector<std::string>{"HOLE CT 3 CD 12 HD 6 HT 27"});
}

// Depths are what the other cuts leave: under a sink of 3, a drill 20 deep has HT 17. A point of
// 118 degrees on diameter 6 is 3 / tan(59 degrees) = 1.803 high, and AA is its half angle, 1.03 in
// radians. A ball end adds no measure.
TEST(CompoundHolesOfFeatureSets, AreThoseOfTheHoleChains) {
  const Part plate = Plate(30), sink = Cone(12, 6, 3);
  const struct {
    const char* what;
    Part part;
    const char* found;
  } cases[] = {
      {"countersunk", plate - Drill(6, 30) - sink, "HOLE CT 3 CD 12 HD 6 HT 27"},
      {"drill point", plate - Drill(6, 20).Pointed(118), "HOLE HD 6 HT 20 AT 1.803 AA 1.03"},
      {"both", plate - Drill(6, 20).Pointed(118) - sink, "HOLE CT 3 CD 12 HD 6 HT 17 AT 1.803 AA 1.03"},
      {"countersunk with a ball end", plate - Drill(6, 20) - Sphere(6).At(0, 0, -20) - sink,
       "HOLE CT 3 CD 12 HD 6 HT 17"},
      {"counterbored with a drill point", plate - Drill(6, 20).Pointed(118) - Drill(12, 5),
       "HOLECTRBORE BD 12 BT 5 HD 6 HT 15 AT 1.803 AA 1.03"},
      {"countersunk counterbore", plate - Drill(6, 30) - Drill(12, 10) - Cone(16, 12, 2),
       "HOLECTRBORE CT 2 BD 12 BT 8 HD 6 HT 20"},
  };
  Templates templates;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const RoundHoles holes(c.part);
    // A bare plate has six faces, so the recogniser must have taken every face of the hole off the
    // part.
    EXPECT_EQ(static_cast<const FEAT_SET*>(holes.Set())->get_part_body().num_faces(), 6);
    for (int run = 0; run < 2; ++run)
      EXPECT_EQ(FoundCompHoles(holes.Set(), FR_HOLES_OF_FEATURE_SET, templates).DescribeAll(),
                std::vector<std::string>{c.found});
  }
}

TEST(CompoundHolesOfFeatureSets, KeepADrillPointWithoutItsTip) {
  // The full point would be 10 / tan(59 degrees), about 6 high, but the block cut from below
  // starts at z -16, which leaves 16 - 12 = 4 of it.
  const RoundHoles holes(Plate(30) - Drill(20, 12).Pointed(118) - Block(30, 24, 14).At(0, 0, -16));
  EXPECT_EQ(FoundCompHoles(holes.Set(), FR_HOLES_OF_FEATURE_SET, Templates()).DescribeAll(),
            std::vector<std::string>{"HOLE HD 20 HT 12 AT 4 AA 1.03"});
}

TEST(CompoundHolesOfFeatureSets, HaveNothingInTheirMiddle) {
  // A ring around a standing core of diameter 20. With its outer rim chamfered it has a cone and a
  // cylinder like a countersunk hole, but it must not count as one.
  const Part groove = Drill(26, 3) - Drill(20, 3);
  const RoundHoles holes(Chamfer(Plate(20) - groove, 0.8, {{13, 0, 0}}));
  EXPECT_TRUE(FoundCompHoles(holes.Set(), FR_HOLES_OF_FEATURE_SET, Templates()).DescribeAll().empty());
}

TEST(CompoundHolesOfFeatureSets, MayBeOpenAtTheSide) {
  // The plate ends at x 50: the bore reaches 48 and stays inside, while the counterbore reaches 51
  // and breaks through the side.
  const Part bore = Drill(6, 30).At(45, 0), counterbore = Drill(12, 10).At(45, 0);
  const RoundHoles holes(Plate(30) - bore - counterbore);
  EXPECT_EQ(FoundCompHoles(holes.Set(), FR_HOLES_OF_FEATURE_SET, Templates()).DescribeAll(),
            std::vector<std::string>{"HOLECTRBORE BD 12 BT 10 HD 6 HT 20"});
}

TEST(CompoundHolesOfFeatureSets, AreThoseAroundPickedFaces) {
  const Part sunk = Drill(6, 30) + Cone(12, 6, 3);
  const MOD_BODY body = Plate(30) - sunk - Part(sunk).At(30, 0);
  AFREntList<FRFACE> picked;
  // One wall of two equal holes is picked. Recognition adds its sink, which makes two features,
  // and leaves the hole at x 30 alone.
  picked.Append(FaceAt(body, {3, 0, -20}));
  const AskingForRoundHoles controls;
  FRBODY rest;
  void* set = nullptr;
  EXPECT_EQ(afr_recog_local_atomic_features(body, picked, rest, set, 0, 1), 2);
  EXPECT_EQ(FoundCompHoles(set, FR_HOLES_OF_FEATURE_SET, Templates()).DescribeAll(),
            std::vector<std::string>{"HOLE CT 3 CD 12 HD 6 HT 27"});
  afr_delete_atomic_features(set);
}
