/*
 * Checks feature recognition on small solids built with Open CASCADE, by comparing what is found
 * with results worked out by hand. A test builds a part from primitives and Booleans, switches the
 * needed searches on in global state, hands the body to a session wrapper, and compares short text
 * descriptions, face counts and volumes. Many tests then put the features back onto the remaining
 * body and expect the volume they started from. The switches and the registered host callback are
 * shared by the whole process, so a test puts them back after use. Bodies that come out of a
 * rebuild are deleted by the test itself.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <TopExp_Explorer.hxx>
#include <cstdarg>
#include <memory>

#include "afr/part_links.h"
#include "fr/occt.h"
#include "tests/afr/support.h"

namespace {

/// A recognised part, with its session.
class Recognised {
 public:
  // Runs the whole recognition at construction, so switches and host callbacks that should affect
  // it must be set before. The session has to be opened before the search; the count that comes
  // back bounds the indices used below.
  explicit Recognised(const MOD_BODY& body) : m_body(body) {
    afr_initialize(body, "TEST_");
    m_count = afr_recog_atomic_features(body, m_rest, m_set);
  }
  // The feature set goes first, while the session it was made in is still open. A temporary
  // therefore ends its session at the end of the full expression, which some tests rely on.
  ~Recognised() {
    afr_delete_atomic_features(m_set);
    afr_terminate(m_body);
  }

  int Count() const { return m_count; }
  const void* Set() const { return m_set; }
  // The set is handed out by reference and dies with this object, so nothing taken from it may be
  // used after that.
  FEAT_SET& Features() const { return *static_cast<FEAT_SET*>(m_set); }
  MOD_BODY Rest() const { return MOD_BODY(m_rest); }
  // Turns a position from 0 to Count() - 1 into the identifier that the query functions expect.
  // The two are different things: the C-style queries take Id(i), whereas get_afs() takes i
  // itself.
  int Id(int i) const { return afr_get_atomic_featureID(m_set, i); }

  /// "hole blind -3600 5/1": type, ends, volume, own and shared faces.
  std::string Describe(int i) const {
    // Both tables are indexed directly with the enumerators that the query returns, so their order
    // has to follow that of the enumerations.
    constexpr const char* kTypes[] = {
        "base", "hole", "slot", "corner slot", "virtual hole", "virtual slot", "virtual corner slot", "generic hole"};
    constexpr const char* kEnds[] = {" blind ", " double ", " through ", " any "};
    FEA_TYPE type;
    FEA_SUB_TYPE ends;
    VOLUME_TYPE kind;
    if (!afr_get_atomic_feattype(m_set, Id(i), type, ends, kind)) return "unknown";
    double volume = 0;
    MOD_BODY(afr_get_atomic_featsolid(m_set, Id(i))).volume(volume);
    // Removed material gets a minus sign and added material none. The volume is rounded to a whole
    // number, which keeps the text stable: a 30 x 20 x 6 pocket reads -3600, with four walls and a
    // floor as its 5 own faces and the top as the 1 shared face.
    return std::string(kTypes[type]) + kEnds[ends] + std::to_string(std::lround(kind ? volume : -volume)) + " " +
           std::to_string(afr_get_nof_created_faces(m_set, Id(i))) + "/" +
           std::to_string(afr_get_nof_shared_faces(m_set, Id(i)));
  }
  std::vector<std::string> DescribeAll() const {
    std::vector<std::string> all;
    for (int i = 0; i < m_count; ++i) all.push_back(Describe(i));
    return all;
  }
  /// All that some feature has for its own.
  AFREntList<FRFACE> NamedFaces() const {
    // A face may be named by several features, or appear in both lists of one, so it is added only
    // once. Shared faces count only where they are walls towards an open side; null entries are
    // skipped.
    AFREntList<FRFACE> named;
    for (int i = 0; i < m_count; ++i) {
      const ATOMIC_FORM_FEATURE& feature = *Features().get_afs(i)->get_feature();
      for (const FEA_FACE* list : {feature.created_face(), feature.shared_face()})
        for (const FEA_FACE* face = list; face; face = face->next)
          if ((list == feature.created_face() || face->type == AFR_FACE_WALL_TO_OPEN_SIDE) && !face->face.isNULL())
            named.AddUnique(face->face);
    }
    return named;
  }

 private:
  MOD_BODY m_body;
  FRBODY m_rest;
  void* m_set = nullptr;
  // Has no initialiser because the constructor body assigns it from the recognition call.
  int m_count;
};

/// Lets features be found that others cut into.
struct AllSearches {
  // As a local object this switches the searches off again even when a failed ASSERT leaves the
  // test early. The destructor sets 0 and doesn't restore earlier values, so scopes of this type
  // shouldn't be nested.
  AllSearches() { Set(1); }
  ~AllSearches() { Set(0); }
  // Static, so that a loop can switch the searches for a single recognition without an object.
  static void Set(int state) {
    for (const AFR_CONTROL_TYPE control :
         {AFR_CONTROL_NEW_VIRTUAL_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GEN_THRU_FEATURE_TYPE_PREFERENCE,
          AFR_CONTROL_VIRTUAL_THRU_HOLE_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GENERIC_BLIND_HOLE_FEATURE_TYPE_PREFERENCE,
          AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE})
      afr_set_control_state(control, state);
  }
};

std::string ShapeOf(const Recognised& part, int i) {
  // The returned text is an array that the caller owns, hence the array form of unique_ptr. A null
  // result becomes "none", which keeps comparisons from reading a null pointer.
  const std::unique_ptr<char[]> text(afr_get_feature_shape(part.Set(), part.Id(i)));
  return text ? text.get() : "none";
}

/// Along y, with this outline in x and z.
Part Prism(std::initializer_list<std::pair<double, double>> outline, double length) {
  BRepBuilderAPI_MakePolygon wire;
  for (const auto& [x, z] : outline) wire.Add(gp_Pnt(x, 0, z));
  wire.Close();
  return Part(BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(wire.Wire()), gp_Vec(0, length, 0)).Shape());
}

// What is counted depends on the callback: dead faces, all calls, or candidates seen. A test that
// needs a fresh count sets it to 0 before registering its callback.
int g_answered;
// The one message code that HostThatRefuses answers with 0.
int g_vetoed;

/// Counts the faces that it is asked about after they went with a feature.
int HostThatLooksAtFaces(int code, ...) {
  va_list data;
  va_start(data, code);
  // The variable argument is read only for this code, since other messages may carry something
  // else, and reading a wrong type with va_arg is undefined. The negated result adds 1 for a face
  // that is no longer live and 0 otherwise.
  if (code == FRMessageCode(FRMsg::PRE_FEATURE_EXTRACT)) g_answered += !va_arg(data, const MOD_FACE*)->is_live();
  va_end(data);
  return 1;
}

// Answers 0 to the chosen message and 1 to the rest, and counts each call so that a test can tell
// that the host was asked at all.
int HostThatRefuses(int code, ...) {
  ++g_answered;
  return code != g_vetoed;
}

/// Once, at the first candidate.
int HostThatThrows(int code, ...) {
  // The counter is touched only for the extraction message, because && stops before it otherwise.
  // It has to be 0 at registration, or nothing is thrown.
  if (code == FRMessageCode(FRMsg::PRE_FEATURE_EXTRACT) && g_answered++ == 0) throw code;
  return 1;
}

}  // namespace

// Volumes count only what is cut or added within the plate, 100 x 60 with its top at z = 0. The
// slot that ends is 40 long but sticks out by 10, so 30 x 10 x 6 = 1800. The pocket in a step
// loses the 8 that the step already took: 15 x 15 x 7 = 1575. Inner features come before the ones
// they sit in, as they are taken off first.
TEST(Recognition, TakesFeaturesOffABlock) {
  using Features = std::vector<std::string>;
  const Part plate = Plate(20);
  const struct {
    const char* what;
    Part part;
    Features features;
  } cases[] = {
      {"a plain block", plate, {}},
      {"a pocket", plate - Block(30, 20, 6), {"hole blind -3600 5/1"}},
      {"a pocket through", plate - Block(30, 20, 20), {"hole through -12000 4/2"}},
      {"a boss", plate + Block(30, 20, 6).At(0, 0, 6), {"hole blind 3600 5/1"}},
      {"a slot that ends", plate - Block(40, 10, 6).At(40, 0), {"slot blind -1800 4/2"}},
      {"a slot across", plate - Block(10, 60, 6), {"slot through -3600 3/4"}},
      {"a step", plate - Block(10, 60, 6).At(45, 0), {"corner slot through -3600 2/4"}},
      {"a corner", plate - Block(20, 20, 6).At(40, 20), {"corner slot blind -2400 3/3"}},
      {"a pocket in a pocket",
       plate - Block(40, 30, 6) - Block(20, 10, 12),
       {"hole blind -1200 5/1", "hole blind -7200 5/1"}},
      {"a pocket in a step",
       plate - Block(40, 60, 8).At(30, 0) - Block(15, 15, 15).At(30, 0),
       {"hole blind -1575 5/1", "corner slot through -19200 2/4"}},
      {"a boss in a pocket",
       plate - Block(40, 30, 6) + Block(20, 10, 4).At(0, 0, -2),
       {"hole blind 800 5/1", "hole blind -7200 5/1"}},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    // Taken before the recognition, to show that the search works on something other than the
    // caller's body.
    const int numFaces = body.num_faces();
    const Recognised part(body);
    EXPECT_EQ(part.DescribeAll(), c.features) << c.what;
    EXPECT_EQ(body.num_faces(), numFaces) << c.what << ": the part itself stays";
    // A plain block has nothing to take off, so there is nothing to rebuild.
    if (part.Count() == 0) continue;
    // With the features gone, the bare block with its 6 faces must be left in each of these cases.
    EXPECT_EQ(part.Rest().num_faces(), 6) << c.what;
    double before = 0, after = 0;
    MOD_BODY rebuilt = part.Features().rebuild_orig_part_solid();
    ASSERT_TRUE(body.volume(before) && rebuilt.volume(after));
    EXPECT_NEAR(before, after, 1e-6 * before) << c.what;
    rebuilt.delete_body();
  }
}

/// The volumes leave room for what nobody asked for, so that the part can be put together again.
TEST(Recognition, PassesOverRoundHolesAndPins) {
  // The expected volumes leave out the round part. For the drilled boss that is 30 x 20 x 6 = 3600
  // less a hole of radius 4 over height 6, about 302, which gives 3298. For the one drilled from
  // below, the hole takes only the lower 8 of the boss: 9600 - 402 = 9198.
  const Part plate = Plate(20), pocket = plate - Block(40, 30, 6);
  const struct {
    const char* what;
    Part part;
    std::vector<std::string> features;
  } cases[] = {
      {"a pocket with a drilled floor", pocket - Drill(8, 20), {"hole blind -7200 5/1"}},
      {"a pocket round a pin", pocket + Cylinder(10, 4).At(0, 0, -2), {"hole blind -6886 5/1"}},
      {"a drilled boss", plate + Block(30, 20, 6).At(0, 0, 6) - Drill(8, 30).At(0, 0, 6), {"hole blind 3298 5/1"}},
      {"a boss drilled from below",
       plate + Block(30, 20, 16).At(0, 0, 16) - Cylinder(8, 28).At(0, 0, 8),
       {"hole blind 9198 5/1"}},
      {"a slot with a drilled floor", plate - Block(10, 60, 6) - Drill(4, 20), {"slot through -3525 3/4"}},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    const Recognised part(body);
    EXPECT_EQ(part.DescribeAll(), c.features) << c.what;
    if (part.Count() == 0) continue;
    MOD_BODY rebuilt = part.Features().rebuild_orig_part_solid();
    // There is no check for 6 remaining faces here, since the round holes and pins are passed
    // over. The volume after rebuilding shows that the room left for them was right.
    EXPECT_NEAR(VolumeOf(rebuilt), VolumeOf(body), 1e-6 * VolumeOf(body)) << c.what;
    rebuilt.delete_body();
  }
}

/// Where the part lies decides whether its seams meet those of the features.
TEST(Recognition, PutsFeaturesBackHoweverThePartLies) {
  const Part part =
      InHalves(Plate(30) - Block(100, 30, 10).At(0, 15) - Drill(8, 30).At(-20, 20) - Drill(13, 30).At(30, -20));
  for (const auto& [x, y] : {std::pair(-3, -2), {-1, 3}, {2, 2}, {3, 2}}) {
    // The step is the single feature expected; the two drilled holes stay in the body, one through
    // the floor of the step and one beside it.
    const MOD_BODY body = part.Facing(x, y, 2);
    const Recognised found(body);
    ASSERT_EQ(found.Count(), 1);
    MOD_BODY rebuilt = found.Features().rebuild_orig_part_solid();
    EXPECT_NEAR(VolumeOf(rebuilt), VolumeOf(body), 1e-6 * VolumeOf(body)) << x << ' ' << y;
    rebuilt.delete_body();
    // Deletes the feature's solid on purpose, after the good rebuild. A rebuild without it must
    // give a null body and not a part that silently lacks the feature.
    found.Features().get_afs(0)->get_feature()->get_solid().delete_body();
    EXPECT_TRUE(found.Features().rebuild_orig_part_solid().isNULL()) << "the feature would be missing";
  }
}

/// Not every system joins the flat faces that its Booleans leave.
TEST(Recognition, TakesTheFacesOfCutsSideBySideForOne) {
  const MOD_BODY body = Plate(20) - Block(10, 20, 6).At(-5, 0) - Block(10, 20, 6).At(5, 0);
  // Two cuts of 10 x 20 that touch at x = 0 leave two floors, two end walls and four half side
  // walls: 8 faces on top of the plate's 6. This makes sure that the faces really are split before
  // the search has to join them.
  ASSERT_EQ(body.num_faces(), 14);
  EXPECT_EQ(Recognised(body).DescribeAll(), std::vector<std::string>{"hole blind -2400 8/1"});
  // Picking the floor of either half must lead to the same single feature, so the joining has to
  // carry over to faces that the caller picked on the original body.
  for (const double x : {-5, 5}) {
    AFREntList<FRFACE> picked = FacesAt(body, {{x, 0, -6}});
    FRBODY rest;
    void* set = nullptr;
    EXPECT_EQ(afr_recog_local_atomic_features(body, picked, rest, set, 1, 2), 1) << x;
    afr_delete_atomic_features(set);
  }
  // With the joining switched off, the split faces are taken as they stand and nothing is found.
  // The switch is on by default for the other tests, so it goes back to 1.
  afr_controls::m_bAllowRemoveRedundantTopology = 0;
  EXPECT_EQ(Recognised(body).Count(), 0) << "as they are";
  afr_controls::m_bAllowRemoveRedundantTopology = 1;
}

// Each part is tried as built and with its round faces split by InHalves, and both must give the
// same count. The two numbers per case are the features found without and with the searches for
// round ones.
TEST(Recognition, AnswersForRoundFacesInHalvesAsForWholeOnes) {
  const Part plate = Plate(20), disc = Cylinder(60, 10);
  const struct {
    const char* what;
    Part part;
    int features, withRoundOnes;
  } cases[] = {
      {"a boss", plate + Cylinder(10, 8).At(0, 0, 8), 0, 1},
      {"a counterbore", plate - Drill(10, 20) - Drill(18, 6), 0, 2},
      {"a ring groove", plate - (Cylinder(30, 6) - Cylinder(18, 6)), 0, 2},
      {"a pocket round a pin", plate - Block(40, 30, 6) + Cylinder(10, 4).At(0, 0, -2), 1, 2},
      {"a slot across a disc", disc - Block(10, 80, 4), 0, 0},
      {"a ball inside", plate - Sphere(10).At(0, 0, -10), 0, 0},
  };
  for (const int roundOnes : {0, 1}) {
    afr_controls::m_bFeatureTypePreference = roundOnes;
    afr_controls::m_bHoleFeatureTypePreference = roundOnes;
    afr_controls::m_bHoleRoundFeatureType = roundOnes;
    afr_controls::m_bHolePocketFeatureType = roundOnes;
    for (const auto& c : cases)
      for (const Part& part : {c.part, InHalves(c.part)})
        EXPECT_EQ(Recognised(MOD_BODY(part)).Count(), roundOnes ? c.withRoundOnes : c.features) << c.what;
  }
  // Relies on the last pass of the loop above having left the round searches switched on; they are
  // put back only after this block. Either half of the wall, at y = -5 or y = 5, must lead to the
  // one hole.
  const MOD_BODY drilled = InHalves(plate - Drill(10, 20));
  for (const double y : {-5, 5}) {
    AFREntList<FRFACE> picked = FacesAt(drilled, {{0, y, -10}});
    FRBODY rest;
    void* set = nullptr;
    EXPECT_EQ(afr_recog_local_atomic_features(drilled, picked, rest, set, 1, 2), 1) << y;
    afr_delete_atomic_features(set);
  }
  afr_controls::m_bFeatureTypePreference = 0;
  afr_controls::m_bHoleFeatureTypePreference = 0;
  afr_controls::m_bHoleRoundFeatureType = 0;
  afr_controls::m_bHolePocketFeatureType = 0;
}

/// A hole in the floor stays open to the top when the room above it is filled: closed, a blind one would be a void. The
/// wall of a straight one runs on, that of a sunk one would be a funnel.
TEST(Recognition, KeepsRoomOverSunkHoles) {
  // The sink has its wide end, radius 4, at z = -6, the level of the pocket's floor. This radius
  // is the mouth expected below.
  const Part sink = Cone(8, 4, 2).At(0, 0, -6), hole = Drill(4, 20) + sink;
  const struct {
    Part part;
    std::string feature;
    double volume;
    // Where a blend widens the hole, the mouth includes it: a drill of radius 2 with a fillet of 1
    // gives 3, and one of radius 4 with a chamfer of 0.5 gives 4.5.
    double mouth;  // its radius
    bool seesThroughBlends = false;
  } cases[] = {
      {Plate(20) - Block(40, 30, 6) - hole, "hole blind -7200 5/1", 7200, 4},
      {Plate(20) - Block(40, 30, 6) - Drill(4, 15) - sink, "hole blind -7200 5/1", 7200, 4},
      {Plate(20) - Block(10, 60, 6) - hole, "slot through -3600 3/4", 3600, 4},
      {Fillet(Plate(20) - Block(10, 60, 6) - Drill(4, 20), 1, {{2, 0, -6}}), "slot through -3600 3/4", 3600, 3},
      {Chamfer(Plate(20) - Block(40, 30, 6) - Drill(8, 20), 0.5,
               {{0, 15, 0}, {0, 4, -6}, {4, 0, -20}, {50, 0, 0}, {0, 30, 0}}),
       "hole blind -7200 5/1", 7200, 4.5, true},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    afr_controls::m_bFilletedFeature = c.seesThroughBlends;
    const Recognised part(body);
    afr_controls::m_bFilletedFeature = 0;
    EXPECT_EQ(part.DescribeAll(), std::vector<std::string>{c.feature});
    // The room is a straight cylinder from the mouth up through the filled depth, which is 6 in
    // all cases. With a mouth of 4 it is about 302, so the body gains 7200 - 302 = 6898.
    const double room = FR_PI * c.mouth * c.mouth * 6;
    EXPECT_NEAR(VolumeOf(part.Rest()), VolumeOf(body) + c.volume - room, 1);
  }
}

/// The hole reaches below the floor on which its boss stands.
TEST(Recognition, KeepsHolesOpenWhoseBossIsFilledOver) {
  // The boss stands from z = -10 to -6 and the hole runs from the top down to z = -15. Once pocket
  // and boss are both gone, the expected rest is the plate with just that hole, open over its full
  // 15.
  const Part boss = Cylinder(8, 4).At(0, 0, -6), hole = Drill(3, 15);
  const Recognised part(MOD_BODY((Plate(20) - Block(40, 30, 10) + boss) - hole));
  EXPECT_NEAR(VolumeOf(part.Rest()), VolumeOf(MOD_BODY(Plate(20) - hole)), 1);
}

/// What stands on a boss, or opens into a pocket, mustn't stay in the air when that is taken off first.
TEST(Recognition, LeavesOneSolidWithoutVoids) {
  // The ring hollows the hub from below up to z = 6 and leaves a post of diameter 8 that hangs
  // from the hub's roof. Taking off the hub alone would leave the post without support.
  const Part ring = Cylinder(18, 9).At(0, 0, 6) - Cylinder(8, 8).At(0, 0, 6);
  // The blind hole spans z = -2 to -5 and opens into the trap just below it. Filling the trap
  // first would close the hole in on all sides.
  const Part trap = Block(6, 30, 3).At(0, 15, -5), blindAbove = Drill(3, 3).At(0, 10, -2);
  const struct {
    const char* what;
    Part part;
  } cases[] = {
      {"a hub, hollow from below, with a post in it", (Plate(3) + Block(24, 24, 9).At(0, 0, 9)) - ring},
      {"a nut trap with a blind hole above", Plate(12) - trap - blindAbove},
  };
  const AllSearches all;
  for (const auto& c : cases) {
    const Recognised part{MOD_BODY(c.part)};
    ASSERT_GT(part.Count(), 0) << c.what;
    int shells = 0;
    // A solid has one outer shell, and each void inside or loose piece beside it adds another. One
    // shell therefore rules out both.
    for (TopExp_Explorer shell(ShapeFromBody(part.Rest()), TopAbs_SHELL); shell.More(); shell.Next()) ++shells;
    EXPECT_EQ(shells, 1) << c.what;
  }
}

/// Walls that go on smoothly from the round edges of the floor.
TEST(Recognition, ClimbsRoundedWalls) {
  const Part pocket = Plate(20) - Block(30, 20, 6);
  // The upright corners are rounded first, so that the floor's edge becomes one smooth loop;
  // rounding it at a single point then goes all the way round. The second part in the loop below
  // rounds the mouth as well.
  const Part rounded = Fillet(pocket, 2, {{15, 10, -3}, {-15, 10, -3}, {15, -10, -3}, {-15, -10, -3}});
  const Part allRound = Fillet(rounded, 2, {{15, 0, -6}});
  for (const Part& part : {allRound, Fillet(allRound, 1, {{15, 0, 0}})}) {
    const Recognised found{MOD_BODY(part)};
    ASSERT_EQ(found.Count(), 1);
    // Depth is still measured from the top to the floor, not to where the blends begin or end, and
    // the axis points down into the pocket.
    EXPECT_NEAR(found.Features().get_afs(0)->get_depth(), 6, 1e-6);
    EXPECT_NEAR(found.Features().get_afs(0)->get_axis().z(), -1, 1e-9);
  }
}

// Four corners of radius 2 take (4 - pi) x 4 x 6, about 21, from the 3600, which gives 3579. The
// own faces are four walls, four rounded corners and the floor.
TEST(Recognition, SeesThroughFillets) {
  const MOD_BODY body =
      Fillet(Plate(20) - Block(30, 20, 6), 2, {{15, 10, -3}, {-15, 10, -3}, {15, -10, -3}, {-15, -10, -3}});
  afr_controls::m_bFilletedFeature = 1;
  {
    // The inner scope ends the session before the check for marks below, which would otherwise
    // look at the body while the recognition still holds it.
    const Recognised part(body);
    EXPECT_EQ(part.DescribeAll(), std::vector<std::string>{"hole blind -3579 9/1"});
    EXPECT_EQ(part.Features().get_afs(0)->GetFilletFeatures().Count(), 4);
  }
  afr_controls::m_bFilletedFeature = 0;
  // The points lie on the rounded corners: the arc's centre is at (13, 8), and 2 / sqrt(2), about
  // 1.41, further out along both axes gives 14.4 and 9.4.
  for (const FRPosition& corner : {FRPosition(14.4, 9.4, -3), FRPosition(-14.4, -9.4, -3)})
    EXPECT_FALSE(QueryCflFeatureFaceAttrib(static_cast<const FRFACE&>(FaceAt(body, corner)))) << "no marks stay";
}

// Blends at the mouth or at the ends of a slot don't count towards its volume, but those in its
// inner corners do. A round foot of radius 1 along 60 takes about 13, hence 3587; bevels in both
// lower corners of the dovetail take about 8, hence 7192.
TEST(Recognition, FindsWhatMeetsTheBlendsOfEdges) {
  const Part plate = Plate(20), slot = plate - Block(10, 60, 6);
  const Part open = plate - Fillet(Block(60, 30, 7.5), 6, {{-30, 15, -3}, {-30, -15, -3}}).At(40, 0);
  const Part tee = slot - Block(22, 60, 5).At(0, 0, -6);
  const Part dovetail = plate - Prism({{-5, 0}, {5, 0}, {10, -8}, {-10, -8}}, 60).At(0, -30);
  const struct {
    const char* what;
    Part part;
    std::string feature;
  } cases[] = {
      {"a dovetail with a bevel at its mouth", Chamfer(dovetail, 0.4, {{5, 0, 0}, {0, -30, -8}, {30, -30, 0}}),
       "slot through -7200 3/4"},
      {"one with free-form patches in its bevelled corners", Chamfer(dovetail, 0.4), "slot through -7192 3/4"},
      {"a T-slot with some round edges",
       Fillet(tee, 0.9,
              {{-5, 0, -6}, {-5, 0, 0}, {8, -30, -6}, {-11, -30, -8}, {0, -30, -11}, {-5, -30, -3}, {-30, -30, 0}}),
       "slot through -10200 8/4"},
      {"an open pocket that loses a corner", Chamfer(open, 0.5, {{30, 15, 0}, {10, 0, 0}, {50, 0, -7.5}}),
       "slot blind -8886 6/2"},
      {"a slot that ends a chamfer", Chamfer(slot, 1, {{25, 30, 0}, {50, 0, 0}}), "slot through -3600 3/4"},
      {"a slot that cuts rounds", Fillet(slot, 1.5, {{-40, 30, 0}, {-50, 0, 0}}), "slot through -3600 3/4"},
      {"a slot with a chamfer below", Chamfer(slot, 1, {{0, 30, -6}}), "slot through -3600 3/4"},
      {"one with a round foot as well", Fillet(Chamfer(slot, 1, {{0, 30, -6}}), 1, {{5, 0, -6}}),
       "slot through -3587 4/4"},
      {"a slot that cuts a round corner", Fillet(plate, 5, {{50, 30, -10}}) - Block(10, 60, 6).At(40, 0),
       "slot through -3600 3/4"},
  };
  // The wider searches may find more candidates, but the answer has to stay the same single
  // feature.
  for (const int alsoCutFeatures : {0, 1}) {
    for (const auto& c : cases) {
      const MOD_BODY body = c.part;
      afr_controls::m_bFilletedFeature = 1;
      AllSearches::Set(alsoCutFeatures);
      const Recognised part(body);
      // All switches are off again before the ASSERT, which may leave the test.
      AllSearches::Set(0);
      afr_controls::m_bFilletedFeature = 0;
      ASSERT_EQ(part.DescribeAll(), std::vector<std::string>{c.feature}) << c.what;
      MOD_BODY rebuilt = part.Features().rebuild_orig_part_solid();
      EXPECT_NEAR(VolumeOf(rebuilt), VolumeOf(body), 1e-6 * VolumeOf(body)) << c.what;
      rebuilt.delete_body();
    }
  }
}

/// A rim that stayed would run around nothing.
TEST(Recognition, TakesBrokenRimsOffWithTheirFeatures) {
  // The edges to blend are picked by points on them. The keyway's sides are at y = 3 and -3, where
  // the shaft of radius 10 has x = sqrt(91), about 9.5; its ends meet the shaft at x = 10.
  const Part shaft = Cylinder(20, 100), keyway = shaft - Block(8, 6, 30).At(10.5, 0, -30);
  const Part hole = Drill(4, 8).Facing(1, 0, 0).At(10, 0, -45), thick = Cylinder(30, 100);
  // Cylinders of diameter 6 at both ends lengthen the keyway by 3 each way, so its ends lie at z =
  // -27 and -63, where the chamfer points of that case are.
  const Part roundEnds =
      keyway - Cylinder(6, 8).Facing(1, 0, 0).At(14.5, 0, -30) - Cylinder(6, 8).Facing(1, 0, 0).At(14.5, 0, -60);
  const struct {
    const char* what;
    // The stock is what should remain. It keeps what doesn't belong to the feature: the hole that
    // goes on below the keyway's floor, or the rounds at the ends of the thick shaft.
    Part part, stock;
  } cases[] = {
      {"a keyway", Chamfer(keyway, 0.5, {{9.5, 3, -45}, {9.5, -3, -45}, {10, 0, -30}, {10, 0, -60}}), shaft},
      {"one broken only in part", Fillet(keyway, 0.5, {{9.5, 3, -45}}), shaft},
      {"one with round ends", Chamfer(roundEnds, 0.5, {{9.5, 3, -45}, {9.5, -3, -45}, {10, 0, -27}, {10, 0, -63}}),
       shaft},
      {"one with a hole", Chamfer(keyway - hole, 0.5, {{9.5, 3, -45}, {9.5, -3, -45}, {10, 0, -30}, {10, 0, -60}}),
       shaft - hole},
      {"a flat with round edges", Fillet(thick - Block(8, 40, 30).At(15, 0, -30), 0.5), Fillet(thick, 0.5)},
      {"a pocket round a pin",
       Chamfer(Plate(20) - Block(40, 30, 8) + Cylinder(10, 8), 0.5,
               {{20, 0, 0}, {-20, 0, 0}, {0, 15, 0}, {0, -15, 0}, {5, 0, 0}}),
       Plate(20)},
  };
  afr_controls::m_bFilletedFeature = 1;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part, stock = c.stock;
    const Recognised part(body);
    ASSERT_EQ(part.Count(), 1);
    // Equal volume alone could hide a thin leftover of the rim; an equal face count shows that
    // none of its faces remain.
    EXPECT_EQ(part.Rest().num_faces(), stock.num_faces());
    EXPECT_NEAR(VolumeOf(part.Rest()), VolumeOf(stock), 1e-6 * VolumeOf(stock));
    MOD_BODY rebuilt = part.Features().rebuild_orig_part_solid();
    EXPECT_NEAR(VolumeOf(rebuilt), VolumeOf(body), 1e-6 * VolumeOf(body));
    rebuilt.delete_body();
  }
  afr_controls::m_bFilletedFeature = 0;
}

/// The corner is cut as a chamfer would, but ends on a floor.
TEST(Recognition, SeesWallsOfCutCornersInPlaceOfChamfers) {
  // Within the plate the wedge is a triangle of 10 x 10 in x and z and runs 10 along y: 50 x 10 =
  // 500. Its own faces are the slope and the flat end at y = 20.
  const MOD_BODY body = Plate(20) - Prism({{40, 0}, {60, 0}, {60, -20}}, 20).At(0, 20);
  afr_controls::m_bFilletedFeature = 1;
  EXPECT_EQ(Recognised(body).DescribeAll(), std::vector<std::string>{"corner slot blind -500 2/3"});
  afr_controls::m_bFilletedFeature = 0;
}

TEST(Recognition, LeavesTheFilletsThatTheHostMarked) {
  const MOD_BODY body = Fillet(Plate(20) - Block(30, 20, 6), 2, {{15, 10, -3}, {-15, 10, -3}});
  // Marks the fillets before the recognition and must outlive it. The temporary below has closed
  // its session by the time the mark is looked up, so the lookup shows that the search doesn't
  // clear marks it didn't set.
  const SeenThroughFillets marked(body);
  EXPECT_EQ(Recognised(body).Count(), 1);
  const CflFeature* fillet = QueryCflFeatureFaceAttrib(FRFACE(FaceAt(body, {14.4, 9.4, -3})));
  ASSERT_NE(fillet, nullptr);
  EXPECT_EQ(fillet->GetType(), CflFeatureType::Fillet);
}

/// What is left of a cut floor carries a volume of its own; the feature that cut it is whole after that.
TEST(Recognition, FindsFloorsThatOthersCut) {
  // The expected volumes add up to what was cut without counting an overlap twice. In the first
  // case the corner pocket is 3200 but shares 5 x 10 x 8 = 400 with the passage, so 2800. In the
  // last, 6000 + 800 + 7200 = 14000: two pockets of 7200 less their overlap of 10 x 10 x 4.
  const Part plate = Plate(20);
  const struct {
    const char* what;
    Part part;
    std::vector<std::string> features;
  } cases[] = {
      {"at a corner, by a pocket through",
       plate - Block(30, 20, 20) - Block(20, 20, 8).At(20, 10),
       {"virtual hole through -12000 2/4", "hole blind -2800 7/1"}},
      {"at a corner, by a deeper pocket",
       plate - Block(40, 20, 12) - Block(20, 20, 5).At(20, 10),
       {"virtual corner slot blind -1500 5/3", "hole blind -9600 5/1"}},
      {"by a pocket from below",
       plate - Block(30, 20, 12) - Block(30, 20, 12).At(20, 10, -8),
       {"virtual corner slot blind -6000 5/3", "virtual hole through -800 2/4", "hole blind -7200 5/1"}},
  };
  afr_controls::m_bNewVirtualFeatureTypePreference = 1;
  afr_controls::m_bVirtualThruHoleFeatureTypePreference = 1;
  for (const auto& c : cases) EXPECT_EQ(Recognised(MOD_BODY(c.part)).DescribeAll(), c.features) << c.what;
  afr_controls::m_bNewVirtualFeatureTypePreference = 0;
  afr_controls::m_bVirtualThruHoleFeatureTypePreference = 0;
}

TEST(Recognition, NamesAllFacesOfPassagesThatCross) {
  // The outer block has 6 faces, so the features together must name the remaining ones, each
  // counted once. A shortfall means that a wall piece between crossings was missed.
  const Part block = Plate(40), down = Block(30, 20, 40);
  const auto across = [](double width, double height) { return Block(100, width, height).At(0, 0, -10); };
  const struct {
    const char* what;
    Part part;
  } cases[] = {
      {"a narrow one through a wide one", block - down - across(10, 10)},
      {"a wide one through a narrow one", block - down - across(30, 10)},
      {"three", block - down - across(10, 10) - Block(10, 60, 8).At(0, 0, -12)},
      {"one that ends inside", block - down - Block(50, 10, 10).At(25, 0, -10)},
      {"two of one height", block - across(10, 10) - Block(20, 60, 10).At(0, 0, -10)},
  };
  afr_controls::m_bVirtualThruHoleFeatureTypePreference = 1;
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    EXPECT_EQ(Recognised(body).NamedFaces().Count(), body.num_faces() - 6) << c.what;
  }
  afr_controls::m_bVirtualThruHoleFeatureTypePreference = 0;
}

TEST(Recognition, FindsRoundHolesForThoseWhoAsk) {
  const Part plate = Plate(20) - Drill(10, 20);
  // The same plate gives nothing until the three switches are on; then the hole reads 1571, which
  // is pi x 25 x 20, with one wall of its own and the top and underside shared.
  EXPECT_EQ(Recognised(MOD_BODY(plate)).Count(), 0);
  afr_controls::m_bFeatureTypePreference = 1;
  afr_controls::m_bHoleFeatureTypePreference = 1;
  afr_controls::m_bHoleRoundFeatureType = 1;
  EXPECT_EQ(Recognised(MOD_BODY(plate)).DescribeAll(), std::vector<std::string>{"hole through -1571 1/2"});
  // A cone that ends in a point has no floor to measure to, so depth and axis have to come from
  // its wall alone.
  const Recognised pointed(MOD_BODY(Plate(20) - Cone(8, 0, 4)));
  ASSERT_EQ(pointed.Count(), 1);
  EXPECT_NEAR(pointed.Features().get_afs(0)->get_depth(), 4, 1e-6);
  EXPECT_NEAR(pointed.Features().get_afs(0)->get_axis().z(), -1, 1e-9);
  afr_controls::m_bFeatureTypePreference = 0;
  afr_controls::m_bHoleFeatureTypePreference = 0;
  afr_controls::m_bHoleRoundFeatureType = 0;
}

TEST(Recognition, FindsHolesInTheFloorsOfHoles) {
  // Four bores on one axis, each narrower and 5 deeper than the one before, in a plate of 30, so
  // the last is blind too. Each step must count as a feature, and the plain plate with 6 faces is
  // left.
  const Part bored = Plate(30) - Drill(30, 5) - Drill(24, 10) - Drill(16, 15) - Drill(8, 20);
  afr_controls::m_bGenericBlindHoleFeatureTypePreference = 1;
  const Recognised part{MOD_BODY(bored)};
  afr_controls::m_bGenericBlindHoleFeatureTypePreference = 0;
  EXPECT_EQ(part.Count(), 4);
  EXPECT_EQ(part.Features().get_part_body().num_faces(), 6);
}

/// The first of three passages to be filled leaves bars in the others.
TEST(Recognition, GivesEveryFeatureAFaceOfThePart) {
  const MOD_BODY body = Block(100, 100, 100) - Block(20, 100, 30).At(-5, 0, -40) - Block(100, 35, 20).At(0, -7.5, -50) -
                        Block(10, 15, 100).At(-15, -2.5);
  const AllSearches on;
  const Recognised part(body);
  ASSERT_GT(part.Count(), 0);
  for (int i = 0; i < part.Count(); ++i) {
    int onPart = 0;
    // Faces of a feature are numbered from 1, unlike the features themselves. A null face means
    // that this one has no counterpart on the part, as may happen when it borders material filled
    // in earlier.
    for (int j = 1; j <= afr_get_nof_created_faces(part.Set(), part.Id(i)); ++j)
      onPart += !afr_get_created_face_on_part(part.Set(), part.Id(i), j).isNULL();
    EXPECT_GT(onPart, 0) << part.Describe(i);
  }
  MOD_BODY rebuilt = part.Features().rebuild_orig_part_solid();
  EXPECT_NEAR(VolumeOf(rebuilt), VolumeOf(body), 1e-6);
  rebuilt.delete_body();
}

/// The hollow between two leads is as thick as they are: their tops are flush with it, and none of its walls.
TEST(Recognition, NamesNoFaceThatTurnsItsBackToAHollow) {
  const Part lead = Block(5, 4, 2);
  // The leads stick out from the side at x = 25, with a gap from y = -11 to 8 between them, and
  // are 2 thick.
  const MOD_BODY body = Plate(20, 50, 30) + lead.At(27.5, 10, -10) + lead.At(27.5, -13, -10);
  const AllSearches on;
  const Recognised part(body);
  ASSERT_GT(part.Count(), 0);
  for (int i = 0; i < part.Count(); ++i) {
    const ATOMIC_FORM_FEATURE& feature = *part.Features().get_afs(i)->get_feature();
    // The check is about hollows only, so added material is skipped.
    if (feature.get_volume_type() == FEA_PROTRUSION) continue;
    for (const FEA_FACE* face = feature.created_face(); face; face = face->next)
      EXPECT_LT(face->face.planar_normal() % face->second_face.planar_normal(), 0) << part.Describe(i);
  }
}

/// The outline turns in and out, as the mouth of a hole may.
TEST(Recognition, TakesHolesButNotTheOutlineOfALink) {
  const AllSearches all;
  // A bar with a disc at each end. The bare outline must give nothing, even with the wider
  // searches on; each drilled hole then gives pi x 49 x 10, about 1539.
  const Part link = Block(40, 16, 10) + Cylinder(30, 10).At(-30, 0) + Cylinder(30, 10).At(30, 0);
  EXPECT_EQ(Recognised(MOD_BODY(link)).Count(), 0);
  const Recognised drilled(MOD_BODY(link - Drill(14, 10).At(-30, 0) - Drill(14, 10).At(30, 0)));
  ASSERT_EQ(drilled.DescribeAll(), std::vector<std::string>(2, "generic hole through -1539 1/2"));
  for (int i = 0; i < 2; ++i) {
    double depth = 0;
    EXPECT_TRUE(afr_get_feature_depth(drilled.Set(), drilled.Id(i), depth));
    EXPECT_NEAR(depth, 10, 1e-6);
  }
}

/// The slot cuts the bracket's web off its other arm: a walk around both may take one for the other.
TEST(Recognition, KeepsSlotAndCornerApart) {
  const Part bracket = Plate(30, 100, 50) - Block(100, 50, 30).At(-12.5, 12.5);
  afr_controls::m_bGenThruFeatureTypePreference = 1;
  // Only asks for more than one feature: how the cut-up bracket is divided may vary, but slot and
  // corner must not become one.
  EXPECT_GT(Recognised(MOD_BODY(bracket - Block(40, 60, 6).At(30, 0, -10))).Count(), 1);
  afr_controls::m_bGenThruFeatureTypePreference = 0;
}

/// The notch under the hook opens between sides that never meet.
TEST(Recognition, FindsStepsBesideANotchWithoutAVolume) {
  const Part hook = Prism({{20, 0},
                           {17, -3},
                           {11.5, -3},
                           {11.5, -4},
                           {12, -4},
                           {13, -5},
                           {13, -6},
                           {0, -6},
                           {0, 20},
                           {30, 20},
                           {30, 10},
                           {40, 10},
                           {40, 0}},
                          8);
  const std::vector<std::string> found = Recognised(MOD_BODY(hook)).DescribeAll();
  // The step at the upper right is 10 x 10 x 8 = 800. Counting this one text leaves open what else
  // is found around the notch.
  EXPECT_EQ(std::count(found.begin(), found.end(), "corner slot through -800 2/4"), 1);
}

// Walks through the query functions on a pocket with a boss on its floor, with valid arguments and
// with ones out of range, which must be answered with 0, null or "unclassified".
TEST(Recognition, AnswersQuestions) {
  const MOD_BODY body = Plate(20) - Block(40, 30, 6) + Block(20, 10, 4).At(0, 0, -2);
  const Recognised part(body);
  ASSERT_EQ(part.Count(), 2);
  const int boss = part.Id(0), pocket = part.Id(1);
  EXPECT_EQ(ShapeOf(part, 1), "3#Length#40.000000#Width#30.000000#Corner#0.000000");
  double depth = 0, axis[3], value = 0;
  EXPECT_EQ(afr_get_feature_depth(part.Set(), pocket, depth), 1);
  EXPECT_NEAR(depth, 6, 1e-9);
  EXPECT_EQ(afr_get_feature_axis(part.Set(), pocket, axis), 1);
  EXPECT_NEAR(axis[2], -1, 1e-9) << "from the opening to the floor";

  char name[12];
  EXPECT_EQ(afr_get_shape_name(part.Set(), pocket, 1, name, 4), 1);
  // With room for 4 characters the name fills the buffer and leaves no terminator, so the length
  // is given explicitly here.
  EXPECT_EQ(std::string(name, 4), "RECT");
  // Parameters are numbered from 1: number 2 is the width, and 0 is refused. The same goes for
  // shapes, where number 3 doesn't exist.
  EXPECT_EQ(afr_get_shape_parameter(part.Set(), pocket, 1, 2, name, 12, value), 1);
  EXPECT_STREQ(name, "WIDTH");
  EXPECT_NEAR(value, 30, 1e-9);
  EXPECT_EQ(afr_get_shape_parameter(part.Set(), pocket, 1, 0, name, 12, value), 0);
  EXPECT_EQ(afr_get_shape_name(part.Set(), pocket, 3, name, 12), 0);

  const MOD_FACE floor(afr_get_created_face_on_part(part.Set(), pocket, 1));
  // The point is at x = 18, between the boss, which ends at 10, and the pocket's wall at 20. The
  // middle of the floor is covered by the boss.
  EXPECT_EQ(floor, FaceAt(body, {18, 0, -6}));
  EXPECT_EQ(afr_get_created_facetype(part.Set(), pocket, 1), AFR_FACE_CLUE);
  // The pocket has 5 faces of its own, so 6 is one past the end.
  EXPECT_EQ(afr_get_created_facetype(part.Set(), pocket, 6), AFR_FACE_UNCLASSIFIED);
  EXPECT_TRUE(MOD_FACE(afr_get_created_face_on_part(part.Set(), 99, 1)).isNULL());

  int other = 0, islands = 0;
  INTER_TYPE type = INTER_NONE;
  ASSERT_EQ(afr_get_interacting_featinfo(part.Set(), boss, 1, other, type), 1);
  EXPECT_EQ(other, pocket);
  EXPECT_EQ(type, INTER_END_ON_BASE) << "the boss stands on the pocket's floor";
  EXPECT_EQ(afr_get_islands(part.Set(), pocket, islands), 1);
  EXPECT_EQ(islands, 1);
  EXPECT_EQ(afr_get_nof_created_faces(nullptr, pocket), 0);
}

TEST(Recognition, TreeFollowsParents) {
  const Recognised part(MOD_BODY(Plate(20) - Block(40, 30, 6) + Block(20, 10, 4).At(0, 0, -2)));
  FEAT_SET& set = part.Features();
  ASSERT_EQ(set.num_feat(), 2);
  AFS *boss = set.get_afs(0), *pocket = set.get_afs(1);
  const FNode* root = set.get_feature_tree()->root();
  ASSERT_TRUE(root && root->first_child && root->first_child->first_child);
  // The root carries no feature. The pocket hangs below it and the boss below the pocket, although
  // the boss comes first in the list.
  EXPECT_EQ(root->afs, nullptr);
  EXPECT_EQ(root->first_child->afs, pocket);
  EXPECT_EQ(root->first_child->first_child->afs, boss);
  EXPECT_TRUE(set.is_pocket(pocket));
  EXPECT_EQ(set.get_parent_afs(0), pocket);
  // The solid has to be fetched while the feature still exists. Suppressing the pocket leaves it
  // to the caller, who deletes it, and takes the boss along, so the set ends up empty.
  MOD_BODY solid = pocket->get_feature()->get_solid();  // the host's from now on
  EXPECT_EQ(set.suppress_feature(pocket), 1) << "with what stands in it";
  solid.delete_body();
  EXPECT_EQ(set.num_feat(), 0);
  EXPECT_EQ(root->first_child, nullptr);
}

TEST(Recognition, HostMayRefuse) {
  const MOD_BODY body = Chamfer(Plate(20) - Block(20, 20, 6).At(-25, 0) - Block(20, 10, 6).At(25, 0), 1, {{0, 30, 0}});
  const struct {
    FRMsg notice;
    int features;
  } cases[] = {
      {FRMsg::PRE_FEATURE_EXTRACT, 0},
      {FRMsg::PRESUPPRESS_ATOMIC_FORM_FEATURE, 0},
      {FRMsg::POST_ONE_FEATURE_EXTRACT, 1},
  };
  for (const auto& c : cases) {
    g_vetoed = FRMessageCode(c.notice);
    for (const int seesThroughFillets : {0, 1}) {
      afr_controls::m_bFilletedFeature = seesThroughFillets;
      afr_register_notifications(HostThatRefuses, nullptr);
      const Recognised part(body);
      // Unregistered right after the search, so that neither later queries nor other tests reach
      // this host.
      afr_register_notifications(nullptr, nullptr);
      EXPECT_EQ(part.Count(), c.features) << FRGetMessage(g_vetoed).name;
    }
    afr_controls::m_bFilletedFeature = 0;
  }
  EXPECT_GT(g_answered, 0);

  // HostThatThrows throws only while the counter is 0, and the loop above has raised it.
  g_answered = 0;
  afr_register_notifications(HostThatThrows, nullptr);
  const Recognised part(body);
  afr_register_notifications(nullptr, nullptr);
  EXPECT_EQ(part.Count(), 2) << "what is thrown at one face costs no features of others";
}

TEST(Recognition, MeasuresOnlyIrregularEndsByTheSolid) {
  const Recognised part(Plate(20) - Block(20, 10, 6));
  auto* const end = new SHAPE{"RECTANGLE", {}, {{"LENGTH", 1}, {"WIDTH", 1}, {"CORNER", 0}}};
  IRREGULAR_SHP_AFS pocket(part.Features().get_afs(0)->get_feature(), end, nullptr);
  // Without this the feature would have two owners. The length asked for next must be 20, from the
  // 20 x 10 pocket, and not the 1 written in the given rectangle, and the rectangle's parameter
  // names must stay.
  pocket.set_feature(nullptr);  // which the set keeps
  EXPECT_EQ(pocket.get_bound_length(), 20);
  EXPECT_EQ(end->parameters[0].name, "LENGTH");
}

// Two pockets are needed, because the second is searched after the first has gone. A count of 0
// means that the host was never asked about a face that went with it.
TEST(Recognition, ForgetsFacesThatWent) {
  g_answered = 0;
  afr_register_notifications(HostThatLooksAtFaces, nullptr);
  const Recognised part(MOD_BODY(Plate(20) - Block(20, 20, 6).At(-25, 0) - Block(20, 10, 6).At(25, 0)));
  afr_register_notifications(nullptr, nullptr);
  EXPECT_EQ(part.Count(), 2);
  EXPECT_EQ(g_answered, 0);
}

TEST(Recognition, LooksAroundPickedFaces) {
  const MOD_BODY body = Plate(20) - Block(20, 20, 6).At(-25, 0) - Block(20, 10, 6).At(25, 0);
  // Opens the session by hand, since the wrapper would search the whole part. It stays open across
  // both cases and the search from seed faces, and is closed at the end.
  afr_initialize(body, "TEST_");
  const struct {
    const char* what;
    FRPosition face;
    int features;
  } cases[] = {{"a wall of one pocket", {15, 0, -3}, 1}, {"the underside", {0, 0, -20}, 0}};
  for (const auto& c : cases) {
    AFREntList<FRFACE> picked;
    picked.Append(FaceAt(body, c.face));
    FRBODY rest;
    void* set = nullptr;
    EXPECT_EQ(afr_recog_local_atomic_features(body, picked, rest, set, 1, 2), c.features) << c.what;
    // When nothing is found the set stays null, and the delete call that follows is still made.
    EXPECT_EQ(set != nullptr, c.features > 0) << c.what;
    afr_delete_atomic_features(set);
  }
  MODENT_LIST seeds;
  // The four walls and the floor of the pocket that spans x = 15 to 35 and y = -5 to 5, so one
  // probable feature with exactly these 5 faces is expected.
  for (const FRPosition& point : {FRPosition(15, 0, -3), FRPosition(35, 0, -3), FRPosition(25, 5, -3),
                                  FRPosition(25, -5, -3), FRPosition(25, 0, -6)})
    seeds.push(FaceAt(body, point));
  AFR_Lin_List probable;
  EXPECT_EQ(LAFRFindProbableFeatures(body, seeds, probable, 0), 1);
  AFREntList<FRFACE> faces;
  EXPECT_EQ(LAFRGetProbFeatureEntityList(0, probable, faces), 5);
  LAFRDeleteProbFeatures(probable);
  // This search only reports and takes nothing off: the plate's 6 faces and 5 for each pocket are
  // still there.
  EXPECT_EQ(body.num_faces(), 16);
  afr_terminate(body);
}
