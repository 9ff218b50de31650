/*
 * Checks who holds what during a recognition session and how long it lives. Stamps hang on
 * attributes, which hang on faces, and stay alive until the session-wide cleanup, whatever becomes
 * of the attribute or the body. Recognition returns its features through an opaque pointer, and
 * the caller deletes the solid of a suppressed feature before it deletes the set. The parameters
 * of a shape keep one type per name and survive in a copy.
 */
#include <gtest/gtest.h>

#include "tests/afr/support.h"

namespace {

/// A stamp that tells when it is deleted.
class CountedStamp : public AFR_STAMP {
 public:
  CountedStamp() : AFR_STAMP(STAMP_AFR, 7) { ++alive; }
  ~CountedStamp() override { --alive; }
  static int alive;
};
int CountedStamp::alive = 0;

}  // namespace

TEST(Stamps, GoOnceAtTheEndOfTheSession) {
  {
    MOD_BODY body = MOD_BODY(Block(10, 10, 10)).copy();
    MOD_ENT top = FaceAt(body, {0, 0, 0}).entity(), side = FaceAt(body, {5, 0, -5}).entity();
    AttachStampToEntity(&top, new CountedStamp);
    AttachStampToEntity(&top, new CountedStamp);
    AFR_STAMP* const shared = FindStampAttribOfEntity(top)->GetFirstStamp();
    AttachStampToEntity(&side, nullptr);
    // Both faces now share one stamp, so a cleanup that deleted stamps per entity would leave this
    // face with a dangling pointer.
    FindStampAttribOfEntity(side)->SetFirstStamp(shared);
    EXPECT_EQ(FindStampAttribOfEntity(side)->GetPrevAttrib(), FindStampAttribOfEntity(top));
    { const AFR_STAMP_ATTRIB copy(*FindStampAttribOfEntity(top)); }
    EXPECT_EQ(CountedStamp::alive, 2);
    EXPECT_EQ(FindStampAttribOfEntity(top)->GetFirstStamp(), shared);
    // Both stamps carry 7, so this shows that a second one is linked behind the first, not which
    // of them leads.
    EXPECT_EQ(shared->GetPrevStamp()->GetPrimaryFeatureID(), 7);
    CleanupStampAttribOfEntity(top);
    EXPECT_EQ(FindStampAttribOfEntity(top), nullptr);
    body.delete_body();
  }
  EXPECT_EQ(CountedStamp::alive, 2) << "the body is gone, the session isn't";
  CleanupStampAttribs();
  EXPECT_EQ(CountedStamp::alive, 0);
  afr_remove_stamp_attrib_def();
}

TEST(FeatureSet, LeavesTheHostWhatItHolds) {
  const MOD_BODY body = Plate(20) - Block(30, 20, 6);
  afr_initialize(body, "TEST_");
  CflInitializeSession();
  const MOD_FACE face = body.face();
  AttachCflFaceAttrib(face);
  FRBODY rest;
  void* set = nullptr;
  ASSERT_EQ(afr_recog_atomic_features(body, rest, set), 1);
  EXPECT_NE(QueryCflAttribOnEntity(face), nullptr) << "the host's session for fillets is still open";
  CflTerminateSession();

  auto& features = *static_cast<FEAT_SET*>(set);
  MOD_BODY solid = features.get_afs(0)->get_feature()->get_solid();
  {
    const FEAT_SET copy(features);
    EXPECT_EQ(copy.num_feat(), 1);
    EXPECT_EQ(copy.get_part_body(), features.get_part_body());
  }
  EXPECT_EQ(features.suppress_feature(features.get_afs(0)), 1);
  // The solid is the pocket that was cut out, 30 x 20 x 6 = 3600, and it is still whole after the
  // suppression.
  EXPECT_NEAR(VolumeOf(solid), 3600, 1e-6);
  solid.delete_body();
  afr_delete_atomic_features(set);
  afr_terminate(body);
}

TEST(FeatureSet, KeepsValuesOfTheHost) {
  AFS shape;
  double in = 2.5, out = 0;
  EXPECT_EQ(shape.AddParameter("depth", PARAM_DOUBLE, &in), 1);
  EXPECT_EQ(shape.AddParameter("depth", PARAM_OPAQUE, &in), 0);
  // Case doesn't tell names apart: this one clashes with the stored double just as the line above
  // does.
  EXPECT_EQ(shape.AddParameter("Depth", PARAM_OPAQUE, &in), 0);
  in = 3;
  EXPECT_EQ(shape.AddParameter("depth", PARAM_DOUBLE, &in), 1);
  const AFS copy(shape);
  EXPECT_EQ(shape.RemoveParameter("depth"), 1);
  EXPECT_EQ(shape.GetValue("depth", PARAM_DOUBLE, &out), 0);
  EXPECT_EQ(copy.GetValue("depth", PARAM_DOUBLE, &out), 1);
  EXPECT_EQ(out, 3);
}
