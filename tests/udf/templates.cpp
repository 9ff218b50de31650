/*
 * Defines templates from faces of a shown part and checks what they find on other parts, and how
 * they are relaxed, sorted, saved, restored and stopped. In the fixture, Show makes a template and
 * keeps it in m_templates, and CountOn searches a body with the templates kept there and leaves
 * the features in m_features. A session must be open for this, so SetUp opens one and TearDown
 * ends it after features and templates are deleted. Later tests cover recognizers written by a
 * host, the session itself and the map of numbers.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "fr/udf.h"
#include "tests/scratch_file.h"
#include "tests/solids.h"

namespace {

class Templates : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(UdfInitializeSession().ok()); }
  void TearDown() override {
    UdfDeleteFeatures(m_features);
    UdfDeleteTemplates(m_templates);
    UdfTerminateSession();
  }

  /// A template of the faces at these points.
  UdfFacesetTemplate* Show(const MOD_BODY& body, const std::vector<FRPosition>& points,
                           const UdfFacesetTemplateOptions& options = {}) {
    AFREntList<FRFACE> faces;
    for (const FRPosition& point : points) faces.Append(FaceAt(body, point));
    UdfFacesetTemplate* shown = nullptr;
    EXPECT_TRUE(UdfDefineFacesetTemplate({body, faces, "shown", options, {}}, shown).ok());
    m_templates.Append(shown);
    return shown;
  }
  int CountOn(const MOD_BODY& body) {
    // Features of the search before are deleted first, so the count is for this body alone.
    // Pointers taken from m_features are therefore dead after the next call.
    UdfDeleteFeatures(m_features);
    UdfRecognizeFacesetFeatures(body, m_templates, m_features);
    return m_features.Count();
  }

  /// The templates as the generic functions take them.
  AFRList<UdfTemplateBase*> Generic() const {
    // Only the pointers are copied; the templates still belong to m_templates.
    AFRList<UdfTemplateBase*> all;
    for (UdfFacesetTemplate* const tmpl : m_templates) all.Append(tmpl);
    return all;
  }

  AFRList<UdfFacesetTemplate*> m_templates;
  AFRList<UdfFacesetFeature*> m_features;
};

Part Pocket(double dx, double dy, double depth) {
  return Block(dx, dy, depth);
}
Part LShape(double size, double depth) {
  // Both arms are a third of the size wide. For 18, one covers y from 3 to 9 and the other x from
  // -9 to -3, which gives a floor and six walls.
  return Block(size, size / 3, depth).At(0, size / 3) + Block(size / 3, size, depth).At(-size / 3, 0);
}

}  // namespace

TEST_F(Templates, FindAllCopiesAndNoLookalikes) {
  const struct {
    const char* what;
    Part shown;
    std::initializer_list<FRPosition> faces;
    Part part;
    // Sizes may differ from the shown part, but not the way the faces are joined: Drill(8, 30)
    // goes through a plate 20 thick and so is no copy of a blind hole.
    int copies;
  } cases[] = {
      {"blind hole: sizes, a through hole, a drill point",
       Plate(10) - Drill(6, 5),
       {{3, 0, -2}, {0, 0, -5}},
       Plate(20) - Drill(4, 5).At(20, 0) - Drill(8, 30).At(-20, 0) - Drill(5, 10).At(0, 20) -
           Drill(5, 10).At(0, -20).Pointed(118),
       2},
      {"through hole",
       Plate(10) - Drill(6, 50),
       {{3, 0, -5}},
       Plate(20) - Drill(4, 5).At(20, 0) - Drill(8, 30).At(-20, 0) - Drill(5, 30).At(0, 20),
       2},
      {"pocket: other sizes and sides, a slot, a hole",
       Plate(10) - Pocket(20, 10, 5),
       {{0, 0, -5}, {10, 0, -2}, {-10, 0, -2}, {0, 5, -2}, {0, -5, -2}},
       Plate(40) - Pocket(10, 10, 5).At(20, 0) - Pocket(10, 30, 15).At(-20, 0) -
           Pocket(12, 10, 5).Facing(1, 0, 0).At(50, 0, -20) - Pocket(5, 100, 5) - Drill(5, 5).At(-40, 0),
       3},
      {"L-shaped pocket, turned every way",
       Plate(10) - LShape(18, 5),
       {{0, 6, -5}, {0, 9, -2}, {-9, 0, -2}, {9, 6, -2}, {0, 3, -2}, {-3, 0, -2}, {-6, -9, -2}},
       Plate(60) - LShape(18, 5).At(20, 0) - LShape(24, 7).Facing(1, 0, 0).At(50, 0, -30) -
           LShape(24, 7).Facing(0, 1, 0).At(0, 30, -30) - LShape(24, 7).Facing(0, 0, -1).At(0, 0, -60) -
           Pocket(18, 18, 5).At(-20, 0),
       4},
      {"slot",
       Plate(10) - Pocket(10, 100, 5),
       {{0, 0, -5}, {5, 0, -2}, {-5, 0, -2}},
       Plate(30) - Pocket(5, 100, 5) - Pocket(5, 100, 8).At(20, 0) - Pocket(5, 10, 8).At(-20, 0),
       2},
      {"round boss: a square one, a hole",
       Plate(10) + Cylinder(6, 5).At(0, 0, 5),
       {{3, 0, 2}, {0, 0, 5}},
       Plate(20) + Cylinder(8, 5).At(20, 0, 5) + Block(8, 8, 5).At(-20, 0, 5) - Drill(5, 10),
       1},
  };
  for (const auto& c : cases) {
    // The part is turned into a body once, so that the template and the first count use the same
    // one.
    const MOD_BODY shown = c.shown;
    Show(shown, c.faces);
    EXPECT_EQ(CountOn(shown), 1) << c.what << ", on its own part";
    EXPECT_EQ(CountOn(c.part), c.copies) << c.what;
    // Without this the next case would also be searched for the templates of this one.
    UdfDeleteFeatures(m_features);
    UdfDeleteTemplates(m_templates);
  }
}

TEST_F(Templates, AreMadeFromFacesOfTheShownPart) {
  const MOD_BODY part = Plate(20) - Pocket(20, 10, 5);
  const MOD_BODY other = Plate(20) - Pocket(20, 10, 5);
  // A null face is refused, and so is a face of another body of equal shape: it is the body that
  // counts, not the form.
  for (const FRFACE& face : {FRFACE(), FRFACE(FaceAt(other, {0, 0, -5}))}) {
    AFREntList<FRFACE> faces;
    faces.Append(face);
    UdfFacesetTemplate* shown = nullptr;
    EXPECT_EQ(UdfDefineFacesetTemplate({part, faces, "shown", {}, {}}, shown).GetErrorCode(), 1803);
    EXPECT_EQ(shown, nullptr);
  }
}

TEST_F(Templates, FindHolesWhoseRimIsInPieces) {
  const auto hole = [](bool inPieces) {
    const MOD_BODY body = Plate(10) - Drill(6, 50);
    if (!inPieces) return body;
    const MOD_EDGE rim = EdgeAt(body, {3, 0, 0});
    MOD_VERTEX vertex;
    MOD_EDGE piece;
    // The split adds a vertex and an edge, and the calls after it give them their geometry. The
    // vertex goes to (-3, 0, 0), opposite the point where the rim was picked, and both pieces lie
    // on the old circle.
    EXPECT_TRUE(MilEulerOperators::CreateVertexSplitEdge(rim.coedge(), vertex, piece));
    EXPECT_TRUE(MilSetGeometry::SetVertexGeometry(vertex, {-3, 0, 0}));
    EXPECT_TRUE(MilSetGeometry::SetEdgeGeometry(piece, rim.geometry(), rim.sense()));
    EXPECT_TRUE(MilSetGeometry::SetEdgeGeometry(rim, rim, rim.sense()));
    return body;
  };
  // Both forms are shown and both are searched, so a whole rim must find one in pieces and the
  // other way round.
  for (const bool shown : {false, true}) {
    Show(hole(shown), {{3, 0, -5}});
    for (const bool part : {false, true}) EXPECT_EQ(CountOn(hole(part)), 1) << shown << part;
    UdfDeleteFeatures(m_features);
    UdfDeleteTemplates(m_templates);
  }
}

/// Where four edges meet, it mustn't matter at which of them the corner is read: copies of a part list them otherwise.
TEST_F(Templates, FindACountersinkAmongCrossingSlots) {
  const Part cross = Block(200, 3, 8) + Block(3, 200, 8);
  // Drill and slots are both 8 deep and the cone begins at that depth with the drill's diameter,
  // so the walls and floors of the slots run into the cone's upper rim.
  const MOD_BODY body = Plate(20) - Drill(8, 8) - Cone(8, 4, 5).At(0, 0, -8) - cross;
  Show(body, {{3.5, 0, -9}});
  EXPECT_EQ(CountOn(body), 1);
}

/// At the ends of a bevelled corner four convex edges meet, and how they are listed differs from boss to boss.
TEST_F(Templates, FindEveryBevelledBoss) {
  const Part boss =
      Chamfer(Block(10, 6, 6).At(0, 0, 5), 1,
              {{0, 3, 5}, {0, -3, 5}, {5, 0, 5}, {-5, 0, 5}, {5, 3, 2}, {5, -3, 2}, {-5, 3, 2}, {-5, -3, 2}});
  // The template has 17 faces: the top, four sides, four bevels round the top, four upright bevels
  // and four small corner faces.
  std::vector<FRPosition> faces{{0, 0, 5}};
  for (const int x : {-1, 1}) {
    faces.insert(faces.end(), {{5.0 * x, 0, 2}, {0, 3.0 * x, 2}, {4.5 * x, 0, 4.5}, {0, 2.5 * x, 4.5}});
    for (const int y : {-1, 1}) faces.insert(faces.end(), {{4.5 * x, 2.5 * y, 2}, {4.34 * x, 2.34 * y, 4.34}});
  }
  Show(Plate(10) + boss, faces);
  Part part = Plate(10);
  for (const double x : {-30, -10, 10, 30}) part = part + boss.At(x, 0);
  EXPECT_EQ(CountOn(part), 4);
}

TEST_F(Templates, MayBeRelaxed) {
  UdfFacesetTemplateOptions anyBase, moreEdges, anySurface;
  anyBase.SetRelaxBase(1);
  moreEdges.SetRelaxTopol(1);
  anySurface.SetRelaxGeom(1);
  const Part boss = Plate(10) + Block(10, 10, 5).At(0, 0, 5);
  const std::initializer_list<FRPosition> top = {{0, 0, 5}},
                                          sides = {{0, 0, 5}, {5, 0, 2}, {-5, 0, 2}, {0, 5, 2}, {0, -5, 2}};
  const struct {
    const char* what;
    std::initializer_list<FRPosition> faces;
    UdfFacesetTemplateOptions options;
    Part part;
    // With a free base, the top alone fits each of the bar's 6 faces. The bore along x adds an
    // inner loop to two sides of the boss, so the strict template finds nothing and the one with
    // relaxed topology finds it again.
    int copies;
  } cases[] = {
      {"the end of a bar is like a boss", top, anyBase, Block(10, 10, 50), 6},
      {"a notch in a side", sides, {}, boss - Drill(2, 50).Facing(1, 0, 0).At(10, 0, 2.5), 0},
      {"a notch in a side, relaxed", sides, moreEdges, boss - Drill(2, 50).Facing(1, 0, 0).At(10, 0, 2.5), 1},
      {"a hole in the top, where the search starts", sides, moreEdges, boss - Drill(2, 2).At(0, 0, 5), 1},
  };
  for (const auto& c : cases) {
    Show(boss, c.faces, c.options);
    EXPECT_EQ(CountOn(c.part), c.copies) << c.what;
    UdfDeleteFeatures(m_features);
    UdfDeleteTemplates(m_templates);
  }
}

TEST_F(Templates, FindTheSameHoweverThePartLies) {
  // Where four smooth edges meet, rounding alone tells parallel normals from others.
  const Part rounded = Plate(20, 100, 60) - Fillet(Block(40, 30, 20).At(0, 0, 10), 0.5);
  // The middle of a rounding of radius 0.5 lies 0.5 * (1 - 0.7071), about 0.146, from each of the
  // two planes it joins. The points below are therefore on the roundings between floor and walls,
  // at x = 19.854 and y = 14.854.
  const double inset = 0.5 * (1 - std::sqrt(0.5));
  for (const FRPosition& shown : {FRPosition(20 - inset, 0, -10 + inset), FRPosition(0, 15 - inset, -10 + inset)}) {
    Show(rounded, {shown});
    EXPECT_EQ(CountOn(rounded), 4);
    EXPECT_EQ(CountOn(rounded.Facing(1, 2, 3)), 4);
    UdfDeleteFeatures(m_features);
    UdfDeleteTemplates(m_templates);
  }
}

TEST_F(Templates, TellCounterpartsByTheHostsNumbers) {
  const MOD_BODY shown = Plate(10) - Drill(6, 5);
  AFREntList<FRFACE> faces;
  faces.Append(FaceAt(shown, {3, 0, -2})).Append(FaceAt(shown, {0, 0, -5}));
  UdfEntityMap numbers;
  // Number 7 stands for the floor of the hole and 8 for its rim. A feature found later gives its
  // own floor and rim under the same numbers.
  numbers.MakePair(7, faces[1]);
  numbers.MakePair(8, EdgeAt(shown, {3, 0, 0}));
  UdfFacesetTemplate* tmpl = nullptr;
  ASSERT_TRUE(UdfDefineFacesetTemplate({shown, faces, "hole", {}, numbers}, tmpl).ok());
  m_templates.Append(tmpl);

  const MOD_BODY part = Plate(20) - Drill(10, 8).At(20, 5);
  ASSERT_EQ(CountOn(part), 1);
  const UdfEntityMap& found = *m_features[0]->GetMap();
  EXPECT_EQ(MOD_FACE(found.GetEntity(7)), FaceAt(part, {20, 5, -8}));
  EXPECT_EQ(MOD_EDGE(found.GetEntity(8)), EdgeAt(part, {25, 5, 0}));
  EXPECT_STREQ(m_features[0]->GetFeatureName(), "hole");
  AFREntList<FRFACE> base;
  m_features[0]->GetBaseFaces(base);
  EXPECT_EQ(base.Count(), 1);
  EXPECT_EQ(QueryUdfAttibOnEntity(faces[0]), nullptr) << "the host's body stays clean";

  // The new number is given to a face held by the template's data, not to one of the host's. The
  // search after it deletes the old feature, so the reference above must not be used any more and
  // the map is fetched again.
  tmpl->data()->GetMap()->MakePair(9, tmpl->data()->GetFeatureFaces()[0]);
  ASSERT_EQ(CountOn(part), 1);
  EXPECT_FALSE(m_features[0]->GetMap()->GetEntity(9).isNULL()) << "a number given after the first search";
}

TEST_F(Templates, AreSortedSoThatLargeFeaturesComeFirst) {
  const MOD_BODY shown = Plate(10) - Pocket(20, 10, 5);
  Show(shown, {{0, 0, -5}, {10, 0, -2}});
  Show(shown, {{0, 0, -5}, {10, 0, -2}, {-10, 0, -2}, {0, 5, -2}, {0, -5, -2}});
  Show(shown, {{0, 0, -5}, {10, 0, -2}, {-10, 0, -2}});
  UdfSortTemplates(m_templates);
  std::vector<int> sizes;
  for (const UdfFacesetTemplate* const tmpl : m_templates) sizes.push_back(tmpl->GetNumFeatureFaces());
  EXPECT_EQ(sizes, (std::vector<int>{5, 3, 2}));
  EXPECT_EQ(CountOn(shown), 1) << "the small ones find no free faces";

  UdfFacesetTemplate* none = nullptr;
  AFREntList<FRFACE> apart;
  // Opposite walls of the pocket share no edge, and faces that don't hang together make no
  // template.
  apart.Append(FaceAt(shown, {10, 0, -2})).Append(FaceAt(shown, {-10, 0, -2}));
  EXPECT_EQ(UdfDefineFacesetTemplate({shown, apart, "apart", {}, {}}, none).GetErrorCode(), 1803);
  EXPECT_EQ(none, nullptr);
}

TEST_F(Templates, FindFeaturesOfPickedFaces) {
  Show(Plate(10) - Drill(6, 5), {{3, 0, -2}, {0, 0, -5}});
  const MOD_BODY body = Plate(10) - Drill(6, 5).At(20, 0) - Drill(6, 5).At(-20, 0);
  UdfPart* part = nullptr;
  ASSERT_TRUE(UdfCreatePart(body, part).ok());
  AFREntList<FRFACE> picked;
  picked.Append(FaceAt(body, {20, 0, -5}));
  // The same part is searched twice. Deleting the feature at the end of a round must set its faces
  // free again, or the second round would find nothing.
  for (int again = 0; again < 2; ++again) {
    AFRList<UdfFeatureBase*> found;
    ASSERT_TRUE(UdfRecognizeFeaturesLocal(part, picked, Generic(), found, {}).ok());
    ASSERT_EQ(found.Count(), 1);
    AFREntList<FRFACE> faces;
    found[0]->GetFeatureFaces(faces);
    EXPECT_TRUE(faces.Contains(picked[0]));
    UdfDeleteFeature(found[0]);
  }
  UdfDeletePart(part);
  EXPECT_EQ(part, nullptr);
}

TEST_F(Templates, RemoveWhatTheyFind) {
  Show(Plate(10) - Pocket(10, 10, 5), {{0, 0, -5}, {5, 0, -2}, {-5, 0, -2}, {0, 5, -2}, {0, -5, -2}});
  Show(Plate(10) + Cylinder(6, 5).At(0, 0, 5), {{3, 0, 2}, {0, 0, 5}});
  MOD_BODY body = Plate(10) - Pocket(10, 10, 5).At(20, 0) - Drill(5, 30) + Cylinder(8, 4).At(-20, 0, 4);
  AFRList<UdfFeatureBase*> removed;
  EXPECT_TRUE(UdfRecognizeAndSuppressFeatures(body, Generic(), removed, {}).ok());
  EXPECT_NEAR(VolumeOf(body), VolumeOf(Plate(10) - Drill(5, 30)), 1e-3);
  ASSERT_EQ(removed.Count(), 2);
  // The pocket holds 10 * 10 * 5 = 500, and the boss of radius 4 and height 4 holds about 201. The
  // order is that of the templates, not that of size.
  const double volumes[] = {500, 16 * FR_PI * 4};
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(removed[i]->IsSuppressed());
    MOD_BODY solid = removed[i]->GetFeatureSolid();
    EXPECT_NEAR(VolumeOf(solid), volumes[i], 1e-3);
    // The solid is deleted separately, before the feature it was asked from.
    solid.delete_body();
    UdfDeleteFeature(removed[i]);
  }
}

namespace {

struct Impatient : CFRCallBackFunc {
  int Run(const FRCallBack& notification) override {
    asked += notification.GetCallBackCode() == FRMessageCode(FRMsg::UDF_CALLBACK);
    // Zero tells the search to stop. Other notifications get the same answer but aren't counted.
    return 0;
  }
  int asked = 0;
};

}  // namespace

TEST_F(Templates, StopWhenTheHostSaysSo) {
  const MOD_BODY part = Plate(10) - Drill(6, 5);
  for (int i = 0; i < 2; ++i) Show(part, {{3, 0, -2}, {0, 0, -5}});
  Impatient host;
  afr_register_callback_object(&host);
  EXPECT_EQ(CountOn(part), 0);
  // The host is a local object, so it must be unregistered before the test returns.
  afr_register_callback_object(nullptr);
  EXPECT_EQ(host.asked, 2) << "once for each template";
}

TEST_F(Templates, SurviveWritingAndReading) {
  const ScratchFile file("template.txt");
  const MOD_BODY shown = Plate(10) - LShape(18, 5);
  UdfFacesetTemplateOptions options;
  options.SetRelaxAxes(1);
  options.SetAxesTol(0.012345678901);
  UdfFacesetTemplate* const original =
      Show(shown, {{0, 6, -5}, {0, 9, -2}, {-9, 0, -2}, {9, 6, -2}, {0, 3, -2}, {-3, 0, -2}, {-6, -9, -2}}, options);
  original->data()->SetFeatureName("L <b>\n pocket");
  ASSERT_TRUE(UdfSaveTemplate(original, file.path.c_str()).ok());
  const std::string text = file.Text();
  EXPECT_NE(text.find("<Tol>0.012345678901</Tol>"), std::string::npos) << "all digits";
  UdfDeleteTemplates(m_templates);

  UdfTemplateBase* read = nullptr;
  ASSERT_TRUE(UdfRestoreTemplate(file.path.c_str(), read).ok());
  // The fixture now owns this template, so the variable can be used again for the second reading,
  // whose result is deleted by hand.
  m_templates.Append(static_cast<UdfFacesetTemplate*>(read));
  EXPECT_STREQ(read->GetFeatureName(), "L <b>\n pocket");
  EXPECT_EQ(m_templates[0]->GetNumFeatureFaces(), 7);
  const MOD_BODY part =
      Plate(60) - LShape(18, 5).At(20, 0) - LShape(24, 7).Facing(1, 0, 0).At(50, 0, -30) - Pocket(18, 18, 5).At(-20, 0);
  EXPECT_EQ(CountOn(part), 2);

  std::string elsewhere;
  for (const char c : text) elsewhere += c == '\n' ? "\r\n" : std::string(1, c);
  file.Write(elsewhere);
  ASSERT_TRUE(UdfRestoreTemplate(file.path.c_str(), read).ok());
  EXPECT_STREQ(read->GetFeatureName(), "L <b>\n pocket");
  UdfDeleteTemplate(read);

  // Damaged text is refused, or is another sound template: it never does harm.
  const auto restore = [&](const std::string& damaged) {
    file.Write(damaged);
    UdfTemplateBase* tmpl = nullptr;
    const bool isRead = UdfRestoreTemplate(file.path.c_str(), tmpl).ok();
    // Success and a template go together: a refused file must leave the pointer null. What is read
    // must also stand a search, which is why one follows.
    EXPECT_EQ(isRead, tmpl != nullptr);
    if (tmpl) {
      AFRList<UdfTemplateBase*> one;
      AFRList<UdfFeatureBase*> found;
      one.Append(tmpl);
      UdfRecognizeFeatures(shown, one, found, {});
      for (UdfFeatureBase* const feature : found) UdfDeleteFeature(feature);
    }
    UdfDeleteTemplate(tmpl);
    return isRead;
  };
  // Cuts are made at every 197th character. The last two lengths are left out, since a text that
  // lacks no more than its final line break may still be complete.
  for (std::size_t length = 0; length + 2 < text.size(); length += 197) {
    EXPECT_FALSE(restore(text.substr(0, length))) << "cut at " << length;
  }
  int place = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // The counter moves on digits alone, because other characters end the condition early. Every
    // 53rd digit is replaced in a copy by a negative number, another digit or a number too large
    // for 32 bits; the outcome may be either, as long as restore's own checks hold.
    if (!std::isdigit(text[i]) || ++place % 53) continue;
    for (const char* const other : {"-1", "9", "99999999999"}) restore(std::string(text).replace(i, 1, other));
  }
}

TEST_F(Templates, LeaveAnOlderFileWhenTheyCannotBeWritten) {
  const ScratchFile file("older.txt");
  file.Write("older");
  UdfFacesetTemplate empty;
  // The save must fail before the file is touched. A grammar template without data or recognizer
  // can be saved, so the next save does replace the old text.
  EXPECT_FALSE(UdfSaveTemplate(&empty, file.path.c_str()).ok());
  EXPECT_EQ(file.Text(), "older");

  UdfGrammarTemplate bare;
  UdfTemplateBase* read = nullptr;
  EXPECT_TRUE(UdfSaveTemplate(&bare, file.path.c_str()).ok());
  EXPECT_TRUE(UdfRestoreTemplate(file.path.c_str(), read).ok()) << file.Text();
  UdfDeleteTemplate(read);
}

namespace {

/// Finds flat faces by a walk over the part's graph.
struct FlatFaces : UdfRecognizerBase {
  int RecognizeOne(UdfPart* part, const GTL::node& start, UdfRecognitionResult* result) override {
    // Nodes that belong to a feature found earlier are marked, so a start among them yields
    // nothing.
    if (part->graph()->IsNodeMarked(start) || !part->graph()->Face(start).IsPlanar()) return 0;
    GTL::bfs around;
    around.start_node(start);
    around.run(*part->graph());
    // Plate and blind hole have 6 + 2 = 8 faces, and the walk reaches the round one too, as only
    // the start must be flat. Later starts return above, so the sum stays at 8.
    reached += static_cast<int>(std::distance(around.begin(), around.end()));
    result->feature = new UdfGrammarFeature;
    result->featureNodes.assign(around.begin(), around.end());
    return 1;
  }
  int reached = 0;
};

}  // namespace

TEST_F(Templates, OfHostsSearchThePartsGraph) {
  UdfPart part{MOD_BODY(Plate(10) - Drill(6, 5))};
  AFRList<UdfFeatureBase*> found;
  FlatFaces recognizer;
  recognizer.Recognize(&part, found);
  EXPECT_EQ(found.Count(), 1) << "all other faces belong to the first feature";
  EXPECT_EQ(recognizer.reached, 8);
  for (UdfFeatureBase* const feature : found) UdfDeleteFeature(feature);
}

TEST_F(Templates, OfHostsAreWrittenByName) {
  struct Recognizer : UdfRecognizerBase {
    int RecognizeOne(UdfPart*, const GTL::node&, UdfRecognitionResult*) override { return 0; }
  };
  const ScratchFile file("grammar.txt");
  UdfGrammarTemplate tmpl(new UdfGrammarTemplateData("abc"), new Recognizer);
  ASSERT_TRUE(UdfSaveTemplate(&tmpl, file.path.c_str()).ok());
  // The host's recognizer leaves an empty element in the text, and what is read back is a template
  // of type UdfGeneric with the same name.
  EXPECT_EQ(file.Text(),
            "<grammar_feature>\n<feature_data>\n<feature_name>abc</feature_name>\n</feature_data>\n"
            "<feature_recognizer>\n</feature_recognizer>\n</grammar_feature>\n");
  UdfTemplateBase* read = nullptr;
  ASSERT_TRUE(UdfRestoreTemplate(file.path.c_str(), read).ok());
  EXPECT_STREQ(read->GetFeatureType(), "UdfGeneric");
  EXPECT_STREQ(read->GetFeatureName(), "abc");
  UdfDeleteTemplate(read);

  // The feature is made for one face list, so the second call below must not add another.
  UdfGrammarFeature feature(&tmpl, 1);
  AFREntList<FRFACE> faces;
  faces.Append(FaceAt(Plate(10), {0, 0, 0}));
  for (int i = 0; i < 2; ++i) feature.AddFaceList(faces);
  EXPECT_EQ(feature.GetCount(), 1) << "one too many";
}

// The fixture isn't used here because it would open a session of its own.
TEST(TemplateSession, OpensOnceAndEndsItsStreams) {
  EXPECT_TRUE(UdfTerminateSession().ok()) << "without a session";
  for (int again = 0; again < 2; ++again) {
    EXPECT_TRUE(UdfInitializeSession().ok());
    EXPECT_EQ(UdfInitializeSession().GetErrorCode(), 1802);
    // One stream serves as log and debug file and isn't deleted here: the session takes it over
    // and must delete it once, not twice.
    auto* const both = new std::ofstream;
    udf_globals::set_log_file(both);
    udf_globals::set_debug_file(both);
    EXPECT_TRUE(UdfTerminateSession().ok());
    EXPECT_EQ(udf_globals::get_log_file(), nullptr);
  }
}

TEST(EntityMap, KeepsTheLastEntityAndTheFirstNumber) {
  const MOD_BODY plate = Plate(10);
  const MOD_FACE a = FaceAt(plate, {0, 0, 0}), b = FaceAt(plate, {0, 0, -10});
  UdfEntityMap map;
  map.MakePair(7, a);
  map.MakePair(7, b);
  // Number 7 now leads to b, so a has no number left and 0 is returned. With 1 and 2 both given to
  // a, the first one counts.
  EXPECT_EQ(map.GetId(a), 0);
  map.MakePair(1, a);
  map.MakePair(2, a);
  EXPECT_EQ(map.GetId(a), 1);
  EXPECT_EQ(UdfEntityMap(map).GetEntity(7), FRENTITY(b));
  EXPECT_TRUE(map.GetEntity(3).isNULL());
}

TEST_F(Templates, EndTheirSearchInARowOfEqualFaces) {
  Part row = Plate(10) - Block(100, 30, 0.5).At(0, 15);
  AFREntList<FRFACE> step;
  // Fifteen posts 6 apart stand across the edge of the step and cut its low wall into 16 equal
  // pieces. With the floor they make a template of 17 faces.
  for (int x = -42; x <= 42; x += 6) row = row + Block(2, 2, 15).At(x, 0, 5);
  const MOD_BODY body = row;
  step.Append(FaceAt(body, {0, 20, -0.5}));
  for (int x = -45; x <= 45; x += 6) step.Append(FaceAt(body, {x + 0.0, 0, -0.25}));
  UdfFacesetTemplate* shown = nullptr;
  ASSERT_TRUE(UdfDefineFacesetTemplate({body, step, "step", {}, {}}, shown).ok());
  m_templates.Append(shown);
  // Equal pieces can be paired in a vast number of ways, so the search may give up without a
  // result. What matters is that it ends and doesn't find the step twice.
  EXPECT_LE(CountOn(body), 1);
}
