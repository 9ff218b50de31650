/*
 * Runs recognition from picked faces and checks how far it spreads, then checks how a listening
 * host can end or upset a run over a whole body. The local tests find a face by a point on it,
 * pass it on in a list, count the features that come back and delete them again. The host tests
 * register a listener that counts messages by code and can refuse or throw at a chosen one. The
 * listener is registered for as long as the Host object lives, so it has to exist before
 * recognition is called. Both halves also check that recognition leaves the bodies clean.
 */
#include <gtest/gtest.h>

#include <map>
#include <stdexcept>

#include "tests/cfl/blends.h"

namespace {

const Part kBlock = Block(40, 30, 20);
// The middle of the arc of the rim fillet, which has radius 2. Its axis runs at y = -13, z = -2,
// and 2 / sqrt(2) = 1.41 outwards and upwards from there gives about -14.4 and -0.6.
const FRPosition kFrontFillet(0, -14.4, -0.6);

/// Four upright fillets, and a smaller one around the top that runs over them.
Part RunOver() {
  // Each point is the middle of an upright edge: the block is centred on the origin and reaches
  // from z = 0 down to -20.
  const Part uprights = Fillet(kBlock, 5, {{20, 15, -10}, {20, -15, -10}, {-20, 15, -10}, {-20, -15, -10}});
  // Only the front edge is named. The blend follows the smooth rim over the upright fillets, so it
  // has eight faces: four straight ones and four round the corners.
  return Fillet(uprights, 2, {{0, -15, 0}});
}

AFREntList<FRFACE> Pick(std::initializer_list<MOD_FACE> faces) {
  AFREntList<FRFACE> picked;
  for (const MOD_FACE& face : faces) picked.Append(face);
  return picked;
}

/// Hears all that the module tells, and answers or throws as asked.
class Host : public CFRCallBackFunc {
 public:
  Host() { afr_register_callback_object(this); }
  // Registers nothing in its place, so that the module keeps no pointer to a dead host. This
  // clears whichever host is registered, so two must not overlap.
  ~Host() override { afr_register_callback_object(nullptr); }
  int Run(const FRCallBack& notification) override {
    const int code = notification.GetCallBackCode();
    // Counts before it throws or refuses, so the message that ends a run is counted too.
    ++heard[code];
    if (code == throwsAt) throw std::runtime_error("the host gave up");
    return code != refuses;
  }
  int Heard(FRMsg message) const {
    // Looks the code up with find, since operator[] would add an entry and cannot be used in a
    // const method.
    const auto it = heard.find(FRMessageCode(message));
    return it == heard.end() ? 0 : it->second;
  }

  std::map<int, int> heard;
  // Codes of the messages to answer with 0 and to throw at; -1 stands for none.
  int refuses = -1, throwsAt = -1;
};

}  // namespace

TEST(LocalRecognition, SpreadsAsAsked) {
  const struct {
    const char* what;
    CflLocalPropagation spread;
    FRPosition pick;
    // 1 is the picked face alone, 8 is the whole rim, and 12 is the rim with the four upright
    // fillets. An unknown way finds nothing, not even the picked fillet, yet the outcome is still
    // ok.
    int found;
  } cases[] = {
      {"nowhere", CflLocalPropagation::None, kFrontFillet, 1},
      {"around the rim, across the ends of fillets", CflLocalPropagation::AcrossAcceptedCross, kFrontFillet, 8},
      {"never from a face that is none", CflLocalPropagation::AcrossAcceptedCross, {0, 0, 0}, 0},
      {"to all neighbours of fillets", CflLocalPropagation::ToNeighbours, kFrontFillet, 12},
      {"through the region", CflLocalPropagation::ThroughRegions, kFrontFillet, 12},
      {"an unknown way", CflLocalPropagation(9), kFrontFillet, 0},
  };
  const MOD_BODY body = RunOver();
  for (const auto& c : cases) {
    AFREntList<FRFACE> picked = Pick({FaceAt(body, c.pick)});
    AFRList<CflFeature*> features;
    const CflInteractiveControls controls(c.spread);
    EXPECT_TRUE(CflRecognizeFilletsAndChamfersLocal(picked, features, nullptr, nullptr, &controls).ok()) << c.what;
    EXPECT_EQ(features.Count(), c.found) << c.what;
    EXPECT_TRUE(IsClean(body)) << c.what;
    CflDeleteFeatures(features);
  }
}

TEST(LocalRecognition, AFilletOnAnUnpickedOneInteracts) {
  const MOD_BODY body = RunOver();
  const CflInteractiveControls nowhere(CflLocalPropagation::None);
  const struct {
    const char* what;
    // The upright fillet has radius 5 and its axis at (15, -10), so the middle of its arc is 3.54
    // further out each way, near (18.5, -13.5).
    FRPosition pick;
    int interacts;
  } cases[] = {{"an upright fillet below the rim's", {18.5, -13.5, -10}, 1}, {"a side of the rim", kFrontFillet, 0}};
  for (const auto& c : cases) {
    AFREntList<FRFACE> picked = Pick({FaceAt(body, c.pick)});
    AFRList<CflFeature*> features;
    CflRecognizeFilletsLocal(picked, features, nullptr, &nowhere);
    ASSERT_EQ(features.Count(), 1) << c.what;
    // The rim fillet cuts the end of the upright one, which counts although the rim was neither
    // picked nor recognised.
    EXPECT_EQ(features[0]->GetFeatureData()->IsInteracting(), c.interacts) << c.what;
    CflDeleteFeatures(features);
  }
}

TEST(LocalRecognition, TakesPicksOnSeveralBodiesOrNone) {
  const MOD_BODY one = Fillet(kBlock, 2, {{0, -15, 0}}), other = Chamfer(kBlock, 2, {{0, -15, 0}});
  // The second point is the middle of the chamfer, which runs from (y, z) = (-13, 0) to (-15, -2).
  AFREntList<FRFACE> picked = Pick({FaceAt(one, kFrontFillet), FaceAt(other, {0, -14, -1})}), none;
  AFRList<CflFeature*> features;
  EXPECT_TRUE(CflRecognizeFilletsAndChamfersLocal(picked, features).ok());
  EXPECT_EQ(features.Count(), 2);
  EXPECT_TRUE(IsClean(one));
  EXPECT_TRUE(IsClean(other));
  CflDeleteFeatures(features);

  // The same list is used again, so nothing of the first run may be left in it.
  EXPECT_TRUE(CflRecognizeFilletsAndChamfersLocal(none, features).ok());
  EXPECT_EQ(features.Count(), 0);
}

// Each of the two passes ends after the face that the host has had enough at.
TEST(RecognitionHost, EndsAPassWithItsAnswer) {
  const MOD_BODY body = Fillet(kBlock, 2);
  AFRList<CflFeature*> features;
  Host host;
  EXPECT_TRUE(CflRecognizeFillets(body, features).ok());
  // 6 flat faces, 12 edge fillets and 8 corners make 26 faces, so 52 messages in two passes. The
  // 20 features are the fillets and corners.
  EXPECT_EQ(host.Heard(FRMsg::CFL_POST_FACE_PROCESSED), 2 * body.num_faces());
  EXPECT_EQ(features.Count(), 20);
  CflDeleteFeatures(features);

  host.heard.clear();
  host.refuses = FRMessageCode(FRMsg::CFL_POST_FACE_PROCESSED);
  EXPECT_TRUE(CflRecognizeFillets(body, features).ok());
  // One message for each pass: a refusal ends the pass it falls in, but the next one still starts.
  EXPECT_EQ(host.Heard(FRMsg::CFL_POST_FACE_PROCESSED), 2);
  EXPECT_LE(features.Count(), 1) << "only the first face was offered";
  EXPECT_TRUE(IsClean(body));
  CflDeleteFeatures(features);
}

TEST(RecognitionHost, HearsOfAnExceptionAndGetsACleanBody) {
  const MOD_BODY body = Fillet(kBlock, 2);
  AFRList<CflFeature*> features;
  Host host;
  // The exception starts inside the host's own callback. It must come back as an error code
  // instead of leaving the call, and the same host must still be told of it.
  host.throwsAt = FRMessageCode(FRMsg::CFL_POST_FILLET_RECOG);
  const FROutcome outcome = CflRecognizeFilletsAndChamfers(body, features);
  EXPECT_EQ(outcome.GetErrorCode(), FRMessageCode(FRMsg::CFL_ERROR_exception));
  EXPECT_EQ(host.Heard(FRMsg::AFR_EXCEPTION), 1);
  EXPECT_EQ(features.Count(), 0);
  EXPECT_TRUE(IsClean(body));
}
