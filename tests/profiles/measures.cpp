#include <gtest/gtest.h>

#include <cmath>
#include <memory>

#include "fr/profiles.h"
#include "tests/solids.h"

TEST(Measures, CurvesMeetPlanes) {
  const MOD_BODY pin = Cylinder(10, 20), block = Block(10, 10, 10);
  const MOD_FACE top = FaceAt(pin, {0, 0, 0});
  const MOD_EDGE rim = top.loop().start().edge(), side = FaceAt(block, {0, 0, 0}).loop().start().edge();
  const struct {
    const char* what;
    MOD_EDGE edge;
    MOD_CURVE curve;
    FRPosition onPlane;
    FRUnitVector normal;
    int points;
  } cases[] = {
      {"through a circle", rim, rim.geometry(), {0, 0, 0}, FRXAxis, 2},
      {"touching it", rim, rim.geometry(), {5, 0, 0}, FRXAxis, 1},
      {"above it", rim, rim.geometry(), {0, 0, 1}, FRZAxis, 0},
      {"through a line", side, side.geometry(), side.mid_pos(), side.coedge().start_dir(), 1},
      {"no curve", side, MOD_CURVE(), side.mid_pos(), side.coedge().start_dir(), 0},
  };
  for (const auto& c : cases) {
    int count = -1;
    FRPosition* points = nullptr;
    EXPECT_EQ(FRParamUtils().IntersectCurvePlane(c.edge, c.curve, c.onPlane, c.normal, count, points), c.points > 0)
        << c.what;
    const std::unique_ptr<FRPosition[]> owned(points);
    EXPECT_EQ(count, c.points) << c.what;
  }
}

TEST(Measures, RingTurnsFromItsAxis) {
  const MOD_BODY ring = Torus(10, 3);
  const MOD_FACE wall = ring.face();
  const MOD_CURVE section = wall.geometry().getConstParamCurve(MIL_PARAM_ENUM::constantU, 0);
  FRParamUtilsControls controls;
  controls.SetRevolveAxisInfo(FRZAxis, {0, 0, 0});
  FRParamUtils utils;
  utils.SetControls(controls);
  const struct {
    const char* what;
    double from, to;  // degrees round the section, from its outside
    int isMixed;
  } cases[] = {
      {"over the top", 30, 150, 1},
      {"inside", 100, 170, 0},
      {"both ends outside", -60, 255, 1},
      {"the first sample stands on top and tells nothing", 69, 279, 0},
  };
  const auto at = [](double degrees) {
    const double angle = degrees * FR_PI / 180;
    return FRPosition(10 + 3 * std::cos(angle), 0, 3 * std::sin(angle));
  };
  for (const auto& c : cases)
    EXPECT_EQ(utils.IsMixedVolTypeCurve(section, wall, at(c.from), at(c.to), 1), c.isMixed) << c.what;
}
