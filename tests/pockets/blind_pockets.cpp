/*
 * Finds pockets and islands that rest on a floor, without being given a tool direction, and
 * compares them with short texts. Found runs the recognizer on a body, takes ownership of what
 * comes back and describes each feature by depth and walls. Host registers a listener that records
 * messages and can refuse one kind, to test how recognition is skipped or stopped. Later tests
 * call single steps on records filled by hand, and the last one looks for rings of walls without a
 * floor. A PocketSession is opened first in each test, so it outlives the features found there.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <sstream>
#include <vector>

#include "fr/pockets.h"
#include "pockets/model/attributes.h"
#include "pockets/recognizers/blind_recognizer.h"
#include "pockets/recognizers/blind_steps.h"
#include "tests/pockets/parts.h"

namespace {

using Options = FRMcPocketRecognitionOptions;

/// The pockets and islands of a part that rest on something; all others are dropped later.
class Found {
 public:
  explicit Found(const MOD_BODY& body, const Options& options = {}) {
    AFRList<FRMcPocketFeature*> features;
    McPocketBlindRecognizer(options).RecognizeBody(body, features);
    for (FRMcPocketFeature* feature : features) {
      // The recognizer hands over raw pointers. Each is owned at once, so a feature that is not
      // kept is deleted at the end of its turn.
      std::unique_ptr<FRMcPocketFeature> owner(feature);
      if (feature->GetSharedEndFaces2().Count() > 0) m_features.push_back(std::move(owner));
    }
  }
  const FRMcPocketFeature& operator[](std::size_t i) const { return *m_features.at(i); }

  /// How far along its axis each one ends, and how many walls it has, virtual ones apart.
  std::string Text() const {
    std::vector<std::string> lines;
    for (const auto& feature : m_features) lines.push_back(Describe(*feature));
    // Sorted, so that the order of recognition does not matter. Islands come before pockets, and a
    // part without either gives an empty text.
    std::sort(lines.begin(), lines.end());
    std::string text;
    for (const std::string& line : lines) text += (text.empty() ? "" : ", ") + line;
    return text;
  }

 private:
  // Depth is the bottom point projected on the axis, measured from the origin and not from the
  // mouth. A pocket cut 6 deep into the side at x = 50 ends at x = 44, and along the axis (-1, 0,
  // 0) that reads -44. Virtual walls follow after a plus sign, as in "2+2".
  static std::string Describe(const FRMcPocketFeature& feature) {
    double axis[3], bottom[3];
    feature.GetAxis(axis);
    feature.GetBottomAxialPoint(bottom);
    FRMcPocketFeature::Faces beyond;
    feature.GetVirtualFaces(beyond);
    std::ostringstream line;
    // Rounded to hundredths. Adding 0. turns a negative zero into a plain one, which would
    // otherwise be printed as "-0".
    line << (feature.GetType() == FRMcFeatureType::Island ? "island" : "pocket") << " to "
         << std::round(100 * (FRVector(axis) % FRVector(bottom))) / 100 + 0. << " walls "
         << feature.GetCreatedShellFaces().Count();
    if (beyond.Count() > 0) line << "+" << beyond.Count();
    return line.str();
  }

  std::vector<std::unique_ptr<FRMcPocketFeature>> m_features;
};

const Part kPocket = Plate(20) - Block(40, 30, 8);

}  // namespace

TEST(BlindPockets, AreFoundAsAPersonSeesThem) {
  const PocketSession session;
  // The second cut covers the corner at x = 20, y = 15 and goes to the same depth, so there is one
  // floor with 8 walls around it.
  const Part twoCuts = kPocket - Block(20, 10, 8).At(20, 15);
  // A cross with its top at z = -8 is put into a pocket 12 deep and leaves four corners of 10 by
  // 10 at full depth. Its arms reach 1 into the walls and 1 below the floor, so that they join the
  // plate. Each corner has two real walls and two virtual ones.
  const Part deepCorners =
      Plate(20) - Block(40, 30, 12) + Block(20, 32, 5).At(0, 0, -8) + Block(42, 10, 5).At(0, 0, -8);
  // The slanted blocks trim the cutter, not the plate: the slot is 24 wide at the floor and 18 at
  // the mouth, so both walls lean over it.
  const Part dovetail = Plate(20) - (Block(24, 80, 6) - Block(40, 90, 40).Facing(-2, 0, -1).At(12, 0, -6) -
                                     Block(40, 90, 40).Facing(2, 0, -1).At(-12, 0, -6));
  // Raised by 3, the cutter has its bevels start right at the surface. They go from x = 7.5 at z =
  // 0 to x = 2.5 at z = -5, so each side measures about 7.07 across and the floor only 5.
  const Part groove = Plate(20) - Chamfer(Block(15, 100, 8), 5, {{7.5, 0, -8}, {-7.5, 0, -8}}).At(0, 0, 3);
  // In each text the number after "to" is the depth along the axis. A channel 5 deep across a
  // pocket 8 deep is seen as two pockets, one on either side. The round hole gives no text at all,
  // while half a round one that is open at the plate's edge counts as a pocket with a single wall.
  const struct {
    const char* what;
    Part part;
    const char* pockets;
  } cases[] = {
      {"nothing", Plate(20), ""},
      {"closed", kPocket, "pocket to 8 walls 4"},
      {"slot", Plate(20) - Block(100, 10, 5), "pocket to 5 walls 2"},
      {"slot with one end", Plate(20) - Block(50, 10, 5).At(25, 0), "pocket to 5 walls 3"},
      {"step", Plate(20) - Block(20, 60, 5).At(40, 0), "pocket to 5 walls 1"},
      {"corner step", Plate(20) - Block(20, 20, 5).At(40, 20), "pocket to 5 walls 2"},
      {"bevel that ends halfway down a corner",
       Plate(20) - (Block(20, 20, 8).At(50, 30) - Block(200, 200, 100).Facing(1, 1, 0).At(47, 27)),
       "pocket to 8 walls 1"},
      {"T-slot", Plate(20) - Block(14, 100, 4).At(0, 0, -8) - Block(6, 100, 10), "pocket to 12 walls 6"},
      {"dovetail", dovetail, "pocket to 6 walls 2"},
      {"dovetail with rounded feet", Fillet(dovetail, 1, {{12, 0, -6}, {-12, 0, -6}}), "pocket to 6 walls 2"},
      {"with an island", kPocket + Block(10, 10, 5).At(0, 0, -3), "island to 3 walls 4, pocket to 8 walls 4"},
      {"with a pointed island", kPocket + Cone(0, 10, 5).At(2, 3, -3), "island to 3 walls 1, pocket to 8 walls 4"},
      {"in a pocket", kPocket - Block(10, 10, 13), "pocket to 13 walls 4, pocket to 8 walls 4"},
      {"across another", kPocket - Block(10, 100, 5), "pocket to 5 walls 2, pocket to 5 walls 2, pocket to 8 walls 4"},
      {"cut twice to one depth", twoCuts, "pocket to 8 walls 8"},
      {"island across both cuts", twoCuts + Block(10, 10, 7).At(14, 9, -3), "island to 3 walls 4, pocket to 8 walls 8"},
      {"rounded floor", Fillet(kPocket, 2, {{20, 0, -8}, {-20, 0, -8}, {0, 15, -8}, {0, -15, -8}}),
       "pocket to 8 walls 4"},
      {"rounded corners", Fillet(kPocket, 3, {{20, 15, -4}, {-20, 15, -4}, {20, -15, -4}, {-20, -15, -4}}),
       "pocket to 8 walls 8"},
      {"bevelled feet", Chamfer(Plate(20) - Block(20, 60, 5), 1.5, {{10, 0, -5}, {-10, 0, -5}}), "pocket to 5 walls 2"},
      {"sides wider than the floor", groove, "pocket to 5 walls 2"},
      {"walls on wide bevels",
       Chamfer(Plate(20) - Block(24, 24, 12), 7.2, {{12, 0, -12}, {-12, 0, -12}, {0, 12, -12}, {0, -12, -12}}),
       "pocket to 12 walls 8"},
      {"bevelled rim", Chamfer(kPocket, 1, {{20, 0, 0}, {-20, 0, 0}, {0, 15, 0}, {0, -15, 0}}), "pocket to 8 walls 4"},
      {"round", Plate(20) - Drill(20, 8), ""},
      {"with deeper corners", deepCorners,
       "pocket to 12 walls 2+2, pocket to 12 walls 2+2, pocket to 12 walls 2+2, pocket to 12 walls 2+2, "
       "pocket to 8 walls 0+4"},
      {"with an island and deeper corners", deepCorners + Block(6, 6, 7).At(0, 0, -4),
       "island to 4 walls 4, pocket to 12 walls 2+2, pocket to 12 walls 2+2, pocket to 12 walls 2+2, "
       "pocket to 12 walls 2+2, pocket to 8 walls 0+4"},
      {"half a round", Plate(20) - Drill(20, 8).At(50, 0), "pocket to 8 walls 1"},
      {"cut in two passes", Plate(20) - Block(40, 30, 4) - Block(40, 30, 8), "pocket to 8 walls 8"},
      {"below a bridge", kPocket + Block(6, 40, 3), "pocket to 8 walls 4"},
      {"above a rounded groove", kPocket - Fillet(Block(30, 100, 12), 2, {{15, 0, 0}, {-15, 0, 0}}).At(20, 0, -8),
       "pocket to -8 walls 2, pocket to 8 walls 3"},
      {"sideways", Plate(20) - Block(10, 8, 6).Facing(1, 0, 0).At(50, 0, -10), "pocket to -44 walls 4"},
  };
  for (const auto& c : cases) EXPECT_EQ(Found(c.part.Body()).Text(), c.pockets) << c.what;
}

TEST(BlindPockets, PreferredDirectionsDecideHowASlotIsSeen) {
  const PocketSession session;
  // The slot is open at x = 50 and ends at x = 0. From above its floor is 5 deep; from its open
  // end the far wall is the bottom, at 0 along the axis, and the former floor counts as a wall.
  const Part slot = Plate(20) - Block(50, 10, 5).At(25, 0),
             twoSides = kPocket - Block(10, 8, 6).Facing(1, 0, 0).At(50, 0, -10);
  const double down[] = {0, 0, -1}, lengthwise[] = {-1, 0, 0};
  // A preferred direction alone still lets pockets from other directions through; the second
  // option shuts those out. With that option set and no direction given, nothing is left.
  const struct {
    const char* what;
    Part part;
    const double* preferred;
    int onlyPreferred;
    const char* pockets;
  } cases[] = {
      {"from above", slot, down, 0, "pocket to 5 walls 3"},
      {"from its end", slot, lengthwise, 0, "pocket to 0 walls 3"},
      {"others as well", twoSides, down, 0, "pocket to -44 walls 4, pocket to 8 walls 4"},
      {"no others", twoSides, down, 1, "pocket to 8 walls 4"},
      {"none at all", twoSides, nullptr, 1, ""},
  };
  for (const auto& c : cases) {
    Options options;
    options.SetPrefferedDirections(1, c.preferred);
    options.SetIgnoreOtherClueDirectionsFlag(c.onlyPreferred);
    EXPECT_EQ(Found(c.part.Body(), options).Text(), c.pockets) << c.what;
  }
}

namespace {

/// A host that counts notifications, and refuses one kind of them.
struct Host {
  // Unless told otherwise it refuses FR_FAILED. The record of an earlier host is cleared before
  // the listener is registered.
  explicit Host(FRMsg refused = FRMsg::FR_FAILED) {
    s_refused = FRMessageCode(refused);
    s_heard.clear();
    afr_register_notifications(Listen, nullptr);
  }
  // Unregisters whatever listener is set, so only one host may exist at a time.
  ~Host() { afr_register_notifications(nullptr, nullptr); }
  static long Heard(FRMsg message) { return std::count(s_heard.begin(), s_heard.end(), FRMessageCode(message)); }

 private:
  // Registered as a plain function, it has no object to work on, hence the static state. It
  // returns 0 for the refused message and 1 for the others.
  static int Listen(int code, ...) {
    s_heard.push_back(code);
    return code != s_refused;
  }
  static inline int s_refused = 0;
  static inline std::vector<int> s_heard;
};

}  // namespace

TEST(BlindPockets, TheHostMaySkipFacesAndStop) {
  const PocketSession session;
  const MOD_BODY body = Plate(20) - Block(20, 20, 5).At(-20, 0) - Block(20, 20, 5).At(20, 0);
  {
    // The braces end this host before the next one registers; otherwise its destructor would take
    // the next one's listener away.
    const Host host;
    EXPECT_EQ(Found(body).Text(), "pocket to 5 walls 4, pocket to 5 walls 4");
    EXPECT_EQ(Host::Heard(FRMsg::FRMCPOCKET_POST_FEATURE_RECOG), 2);
  }
  {
    // Refusing the message sent after a feature stops the search: the first pocket is kept, the
    // second is not looked for.
    const Host host(FRMsg::FRMCPOCKET_POST_FEATURE_RECOG);
    EXPECT_EQ(Found(body).Text(), "pocket to 5 walls 4");
  }
  const Host host(FRMsg::FRMCPOCKET_FACE_PROCESSED);
  EXPECT_EQ(Found(body).Text(), "");
  // Refusing a face skips only that face, so the message is heard again for others.
  EXPECT_GE(Host::Heard(FRMsg::FRMCPOCKET_FACE_PROCESSED), 2);
}

TEST(BlindPockets, AreRefilledFromTheirFloor) {
  const PocketSession session;
  const MOD_BODY body = kPocket;
  AFRList<FRMcPocketFeature*> features;
  // The extra parentheses keep this from being read as the declaration of a function.
  McPocketBlindRecognizer recognizer((Options()));
  ASSERT_TRUE(recognizer.RecognizeFace(FaceAt(body, {0, 0, -8}), features, false, McPocketFloorLoops::OuterAndIslands));
  // The caller owns what the recognizer returns.
  const std::unique_ptr<FRMcPocketFeature> pocket(features[0]);
  EXPECT_FALSE(pocket->GetExtrusionFlag());
  const int number = pocket->GetFeatureID();

  // The walls are emptied so that the refill has to find them again from the floor.
  pocket->SetCreatedShellFaces({});
  EXPECT_TRUE(recognizer.RecognizeFromEndFace(pocket.get()));
  EXPECT_EQ(pocket->GetCreatedShellFaces().Count(), 4);
  // A refill gives the same object the next number, and the walls must then name it as their
  // owner.
  EXPECT_EQ(pocket->GetFeatureID(), number + 1);
  EXPECT_EQ(OwningPocket(FaceAt(body, {20, 0, -4})), pocket.get());

  // Without a floor there is nothing to start from; this and a null pocket are refused.
  pocket->SetCreatedEndFaces({});
  EXPECT_FALSE(recognizer.RecognizeFromEndFace(pocket.get()));
  EXPECT_FALSE(recognizer.RecognizeFromEndFace(nullptr));
}

TEST(BlindPockets, AtNonManifoldEdgesAreFoundOnRequest) {
  const PocketSession session;
  // The block covers x from 10 to 20 above the opening, so it touches the plate only along the rim
  // at x = 20, where four faces then meet.
  const MOD_BODY body = kPocket + Block(10, 10, 5).At(15, 0, 5);  // stands on the rim with one edge
  Options options;
  EXPECT_EQ(Found(body, options).Text(), "");
  options.SetNonManifoldFeatureRecognitionFlag(1);
  EXPECT_EQ(Found(body, options).Text(), "pocket to 8 walls 4");
}

TEST(BlindPockets, ABlendInsideAWallIsNoWall) {
  const PocketSession session;
  const MOD_BODY body = Fillet(kPocket, 3, {{20, 15, -4}});
  const FRPosition right(20, 0, -4), back(0, 15, -4), left(-20, 0, -4), corner(19.1, 14.1, -4);
  McPocketFeatureData record;
  // The blend stands between two entries of the same wall, so it lies inside that wall. It is
  // taken out and the two entries become one, which leaves right and left, while the blend moves
  // to the fillets.
  for (const FRPosition& at : {right, corner, right, left}) record.OrderedShellFaces.Append(FaceAt(body, at));
  record.CreatedShellFaces = FacesAt(body, {right, corner, left});
  RemoveFilletWalls(McPocketUtil(Options()), record);
  EXPECT_EQ(record.OrderedShellFaces.Count(), 2);
  EXPECT_EQ(record.CreatedShellFaces.Count(), 2);
  EXPECT_EQ(record.Fillets.Count(), 1);

  // Here the same blend stands between two different walls, and the order is left as it is.
  record.OrderedShellFaces = FacesAt(body, {right, corner, back});  // a rounded corner is a wall
  RemoveFilletWalls(McPocketUtil(Options()), record);
  EXPECT_EQ(record.OrderedShellFaces.Count(), 3);
}

/// Walls that all reach beyond the pocket may still close around its floor, or belong to a pocket beside it.
TEST(BlindPockets, WithoutWallsOfTheirOwnNeedAClosedRing) {
  const PocketSession session;
  const double down[] = {0, 0, -1}, across[] = {1, 0, 0};
  const Part step = Plate(20) - Block(20, 60, 5).At(40, 0);
  const struct {
    const char* what;
    Part part;
    FRPosition floor, wall;
    const double* neighbour;  // the axis of the pocket that has the wall
    // The first is the option that is set for the case, the second the expected answer.
    int closedRings, rejected;
  } cases[] = {
      {"not asked for", kPocket, {0, 0, -8}, {20, 0, -4}, nullptr, 0, 1},
      {"closed", kPocket, {0, 0, -8}, {20, 0, -4}, nullptr, 1, 0},
      {"open", step, {40, 0, -5}, {30, 0, -2}, nullptr, 1, 1},
      {"open beside a pocket", step, {40, 0, -5}, {30, 0, -2}, down, 1, 0},
      {"open beside one across", step, {40, 0, -5}, {30, 0, -2}, across, 1, 1},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    McPocketFeatureData record;
    record.Type = FRMcFeatureType::Floor;
    record.CreatedEndFaces = FacesAt(body, {c.floor});
    // The wall is entered as virtual only, so the record has no wall of its own and the rule for
    // closed rings applies.
    record.VirtualShellFaces = FacesAt(body, {c.wall});
    Options options;
    options.SetClosedLoopSpuriousFlag(c.closedRings);
    FRMcPocketFeature neighbour;
    // Marks the wall as belonging to another pocket. An open step is then accepted if that
    // pocket's axis points down, but not if it points across.
    if (c.neighbour) {
      neighbour.SetAxis(c.neighbour);
      neighbour.SetCreatedShellFaces(record.VirtualShellFaces);
      TagFeatureFaces(&neighbour);
    }
    const Host host;
    EXPECT_EQ(IsCandidateRejected(McPocketUtil(options), record), c.rejected) << c.what;
    // A rejection must be reported to the host exactly once, an acceptance not at all.
    EXPECT_EQ(Host::Heard(FRMsg::FR_FAILED), c.rejected) << c.what;
  }
}

TEST(EdgeRings, FindPocketsWithoutAFloor) {
  const PocketSession session;
  // The cutter starts 1 above the plate and ends 9 below it, so it passes cleanly through both
  // faces and leaves four walls.
  const Part opening = Plate(20) - Block(10, 10, 30).At(0, 0, 1);
  const struct {
    const char* what;
    Part part;
    int rings, multiple;
  } cases[] = {
      {"through a plate", opening, 1, 0},
      {"two half cylinders", Plate(20) - Drill(10, 30), 0, 0},
      {"an island", Plate(20) + Block(10, 10, 5).At(0, 0, 5), 0, 0},
      {"between two pockets", opening - Block(30, 30, 5) - Block(30, 30, 5).At(0, 0, -15), 2, 1},
  };
  for (const auto& c : cases) {
    Options options;
    options.SetEdgeRecognitionFlag(1);
    AFRList<FRMcPocketFeature*> features;
    const MOD_BODY body = c.part;
    McPocketBlindRecognizer(options).RecognizeBody(body, features);
    int rings = 0, multiple = 0;
    for (FRMcPocketFeature* feature : features) {
      // The recognizer may return other kinds as well; only rings are counted, yet each feature is
      // deleted here.
      if (feature->GetType() == FRMcFeatureType::Ring) {
        ++rings;
        // The flag is summed up as a number. Between two pockets two rings are expected, and just
        // one of them has it set.
        multiple += feature->GetMultThruFlag();
        EXPECT_EQ(feature->GetOrderedShellFaces().Count(), 4) << c.what;
      }
      delete feature;
    }
    EXPECT_EQ(rings, c.rings) << c.what;
    EXPECT_EQ(multiple, c.multiple) << c.what;
  }
}
