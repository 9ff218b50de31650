#include <gtest/gtest.h>

#include "tests/modeler/shape_checks.h"
#include "tests/solids.h"

namespace {

/// A corner in the xz half-plane, and the side that leaves it: an arc about a centre
/// given as another point, else a line.
struct Point {
  double r, z;
  std::optional<std::pair<double, double>> centre = {};
};

MOD_BODY Profile(const std::vector<Point>& points) {
  std::vector<FRPosition> corners, centres;
  std::vector<mil_curve_type> types;
  std::vector<double> radii(points.size());
  for (const Point& p : points) {
    corners.emplace_back(p.r, 0, p.z);
    types.push_back(p.centre ? mil_curve_type::circle : mil_curve_type::line);
    centres.push_back(p.centre ? FRPosition(p.centre->first, 0, p.centre->second) : FRPosition());
  }
  return mil_modeler->CreateSheetBody(static_cast<int>(points.size()), corners.data(), FRYAxis, types.data(),
                                      radii.data(), centres.data());
}

MOD_BODY Revolve(const MOD_BODY& sheet, double angle, const FRUnitVector& axis = FRZAxis) {
  return sheet.face().loop().revolvePlanarLoop({0, 0, 7}, axis, angle);
}

constexpr double kTurn = 2 * FR_PI;

}  // namespace

TEST(Revolution, MakesSolidsOfEveryProfile) {
  const struct {
    const char* what;
    std::vector<Point> profile;
    double volume;  // of the whole turn
    int faces, edges;
    int partFaces, partEdges;
  } cases[] = {
      {"cylinder", {{0, 0}, {5, 0}, {5, 10}, {0, 10}}, 250 * FR_PI, 3, 2, 5, 9},
      {"pipe", {{3, 0}, {5, 0}, {5, 10}, {3, 10}}, 160 * FR_PI, 4, 4, 6, 12},
      {"pipe, level but for rounding", {{3, 0}, {5, 0}, {5, 10}, {3, 10 + 9e-7}}, 160 * FR_PI, 4, 4, 6, 12},
      {"cone", {{0, 0}, {6, 0}, {0, 9}}, 108 * FR_PI, 2, 1, 4, 6},
      {"frustum on the other side", {{0, 0}, {-6, 0}, {-3, 9}, {0, 9}}, 189 * FR_PI, 3, 2, 5, 9},
      {"drilled and countersunk", {{0, 0}, {3, 2}, {3, 10}, {5, 12}, {0, 12}}, (6 + 72 + 98. / 3) * FR_PI, 4, 3, 6, 12},
      {"ball", {{0, -4, {{0, 0}}}, {0, 4}}, 256 / 3. * FR_PI, 1, 0, 3, 3},
      {"ball end", {{0, 0}, {4, 0}, {4, 5, {{0, 5}}}, {0, 9}}, (80 + 128 / 3.) * FR_PI, 3, 2, 5, 9},
      {"ring of two halves", {{8, 0, {{10, 0}}}, {12, 0, {{10, 0}}}}, 80 * FR_PI * FR_PI, 2, 2, 4, 6},
      {"touches the axis in a corner", {{0, 0}, {4, -3}, {4, 3}}, 64 * FR_PI, 3, 2, 5, 8},
      {"bullet",
       {{0, 0}, {4, 0, {{-4, 0}}}, {0, std::sqrt(48.)}},
       (48 * std::sqrt(48.) - 256 / 3. * FR_PI) * FR_PI,
       2,
       1,
       4,
       6},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY sheet = Profile(c.profile);
    ASSERT_FALSE(sheet.isNULL());
    for (const double angle : {kTurn, FR_PI, 1., -4.}) {
      SCOPED_TRACE(angle);
      const bool whole = angle == kTurn;
      MOD_BODY solid = Revolve(sheet, angle);
      ASSERT_FALSE(solid.isNULL());
      MODENT_LIST edges;
      EXPECT_EQ(solid.num_faces(), whole ? c.faces : c.partFaces);
      EXPECT_EQ(solid.all_edges(edges), whole ? c.edges : c.partEdges);
      EXPECT_TRUE(IsValid(solid));
      EXPECT_EQ(solid.check(), 1);
      double volume = 0;
      const double wanted = c.volume * std::abs(angle) / kTurn;
      solid.volume(volume);
      EXPECT_NEAR(volume, wanted, 1e-7 * wanted);
      EXPECT_NEAR(OcctVolumeOf(solid), wanted, 1e-6 * wanted);
      solid.delete_body();
    }
    sheet.delete_body();
  }
}

/// Pappus: the area times the way of its centre, for holes in the top of a plate.
TEST(Revolution, TurnsClosedCurvesIntoRings) {
  const struct {
    const char* what;
    Part plate;
    double area;
  } cases[] = {
      {"circle", Plate(10) - Drill(6, 30).At(20, 0), 9 * FR_PI},
      {"ellipse", Plate(10) - Drill(6, 60).Facing(1, 0, 1).At(40, 0, 20), 9 * std::sqrt(2) * FR_PI},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY plate = c.plate;
    const MOD_LOOP hole = FaceAt(plate, {0, 0, 0}).loop().next();
    ASSERT_FALSE(hole.isNULL());
    for (const double angle : {kTurn, 2.}) {
      MOD_BODY ring = hole.revolvePlanarLoop({0, 0, 0}, FRYAxis, angle);
      EXPECT_EQ(ring.num_faces(), angle == kTurn ? 1 : 3);
      EXPECT_TRUE(IsValid(ring));
      EXPECT_EQ(ring.check(), 1);
      double volume = 0;
      ring.volume(volume);
      EXPECT_NEAR(volume, c.area * 20 * angle, 1e-6 * volume);
      ring.delete_body();
    }
  }
}

/// The rest of the ellipse would sweep the same surface again from behind the axis.
TEST(Revolution, TurnsHalfAnEllipseAboutItsDiameter) {
  const Part rod = Cylinder(6, 20).At(0, 0, 10) - Block(40, 40, 40).Facing(-1, 0, -1);
  const struct {
    FRUnitVector diameter;
    Part half;
    double volume;  // for each radian
  } cases[] = {
      {FRUnitVector(1, 0, -1), rod - Block(40, 40, 40).At(0, -20, 20), 18 * std::sqrt(2)},
      {FRYAxis, rod - Block(40, 40, 40).At(20, 0, 20), 36},
  };
  for (const auto& c : cases) {
    const MOD_BODY half = c.half;
    for (const double angle : {kTurn, FR_PI, 1.}) {
      MOD_BODY solid = FaceAt(half, {-1, 1, 1}).loop().revolvePlanarLoop({0, 0, 0}, c.diameter, angle);
      EXPECT_TRUE(IsValid(solid)) << angle;
      EXPECT_NEAR(OcctVolumeOf(solid), c.volume * angle, 1e-6 * c.volume) << angle;
      solid.delete_body();
    }
  }
}

TEST(Revolution, RefusesWhatCantTurn) {
  const MOD_BODY plate = Plate(10), post = Cylinder(10, 10).At(5, 0);
  const MOD_LOOP square = FaceAt(plate, {0, 0, 0}).loop(), circle = FaceAt(post, {5, 0, 0}).loop();
  EXPECT_TRUE(square.revolvePlanarLoop({50, 0, 0}, FRYAxis, 0).isNULL());
  EXPECT_TRUE(square.revolvePlanarLoop({50, 0, 0}, FRNullUnitVector, 1).isNULL());
  EXPECT_TRUE(square.revolvePlanarLoop({49, 0, 0}, FRYAxis, 1).isNULL()) << "crosses the axis";
  EXPECT_TRUE(square.revolvePlanarLoop({50, 0, 0}, FRZAxis, 1).isNULL()) << "axis across the plane";
  EXPECT_TRUE(square.revolvePlanarLoop({50, 0, 5}, FRYAxis, 1).isNULL()) << "axis beside the plane";
  EXPECT_TRUE(circle.revolvePlanarLoop({0, 0, 0}, FRYAxis, 1).isNULL()) << "touches the axis in passing";
  EXPECT_TRUE(MOD_LOOP().revolvePlanarLoop({50, 0, 0}, FRYAxis, 1).isNULL());
  MOD_BODY solid = square.revolvePlanarLoop({50 + 5e-7, 0, 0}, FRYAxis, kTurn);
  EXPECT_EQ(solid.num_faces(), 3) << "a side that lies on the axis but for rounding";
  solid.delete_body();
}

TEST(Revolution, SolidsServeAsTools) {
  MOD_BODY sheet = Profile({{0, -12}, {4, -12, {{-4, -12}}}, {0, -12 - std::sqrt(48.)}});
  ASSERT_FALSE(sheet.isNULL());
  MOD_BODY block = Block(20, 20, 20);
  const MOD_BODY bullet = Revolve(sheet, kTurn);
  double taken = 0, left = 0;
  bullet.volume(taken);
  ASSERT_EQ(block.subtract(bullet), 1);
  block.volume(left);
  EXPECT_NEAR(left, 8000 - taken, 1e-3);
  EXPECT_TRUE(IsValid(block));
  sheet.delete_body();
}
