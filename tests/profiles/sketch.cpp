#include <gtest/gtest.h>

#include "fr/profiles.h"
#include "tests/solids.h"

TEST(Sketch, SamplesClosedCurvesAllAround) {
  // Two bores of different size meet in a closed curve that has no exact form.
  const MOD_BODY body = Block(60, 60, 60) - Drill(20, 80) - Drill(8, 30).Facing(1, 0, 0).At(30, 0, -30);
  const MOD_EDGE rim = EdgeAt(body, {std::sqrt(84.0), 4, -30});
  const MOD_CURVE curve = rim.geometry();
  FRInterval range;
  ASSERT_TRUE(curve.getInterval(range));
  FRSketch sketch;
  ASSERT_TRUE(sketch.AddEntity(curve, range.low(), range.high()));
  ASSERT_TRUE(sketch.AddEntity(curve, rim.start_pos(), rim.start_pos(), rim.mid_pos()));
  for (FRSketchEntity* entity : sketch.GetSketchEntityList()) {
    auto* const sampled = dynamic_cast<FRSketchUnknown*>(entity);
    ASSERT_TRUE(sampled);
    std::vector<double> xyz(3 * sampled->GetPointCount());
    sampled->GetData(xyz.data());
    EXPECT_GT(FRPosition(&xyz[0]).distance(FRPosition(&xyz[12])), 7) << "the middle lies across";
    sketch.RemoveEntity(entity);
  }
  EXPECT_EQ(sketch.GetSketchEntityList().Count(), 0);
}

TEST(Sketch, OwnsMovesAndCopiesItsEntities) {
  const MOD_BODY body = Plate(10) - Drill(6, 20);
  FRSketch sketch;
  ASSERT_TRUE(sketch.AddEntity(FaceAt(body, {40, 20, 0})));
  const int header[] = {3, 2, 2, 0};
  const double knots[] = {0, 0, 1, 1}, points[] = {0, 0, 0, 1, 2, 3};
  ASSERT_TRUE(sketch.AddEntity(new FRSketchSpline(header, knots, points)));
  ASSERT_EQ(sketch.GetSketchEntityList().Count(), 6) << "four sides, a hole and the spline";
  sketch.SetPlane({0, 0, 0}, FRZAxis);

  FRSketch moved;
  TransformSketch(GetRotateTransf(FR_PI_by_2, FRXAxis) * GetTranslateTransf({0, 0, 10}), sketch, moved);
  EXPECT_TRUE(moved.GetRootPoint() == FRPosition(0, 0, 10));
  EXPECT_TRUE(moved.GetNormal() == -FRYAxis);
  int circles = 0;
  for (const FRSketchEntity* entity : moved.GetSketchEntityList()) {
    EXPECT_EQ(entity->GetParent(), &moved);
    if (const auto* circle = dynamic_cast<const FRSketchCircle*>(entity)) {
      FRPosition centre, start, end, mid;
      circle->GetData(centre, start, end, mid);
      EXPECT_TRUE(centre == FRPosition(0, 0, 10));
      EXPECT_NEAR(mid.distance(start), 6, 1e-9) << "half way round";
      ++circles;
    }
  }
  EXPECT_EQ(circles, 1);
  auto* const spline = static_cast<FRSketchSpline*>(moved.GetSketchEntityList()[5]);
  int movedHeader[4];
  double movedKnots[4], movedPoints[6];
  spline->GetData(movedHeader, movedKnots, movedPoints);
  EXPECT_TRUE(FRPosition(movedPoints + 3) == FRPosition(1, -3, 12));

  FRSketchPoint stranger({1, 2, 3});
  EXPECT_TRUE(moved.RemoveEntity(&stranger)) << "left alone";
  EXPECT_TRUE(moved.RemoveEntity(spline));
  EXPECT_EQ(moved.GetSketchEntityList().Count(), 5);
  EXPECT_EQ(FRSketch(sketch).GetSketchEntityList().Count(), 6);
}
