/*
 * Checks which name and measures a planar face gets from its outline. The first test takes the top
 * faces of solids, the second builds flat sheets from corner points. Both compare the parameters
 * by position, so the order within each expected list matters. A face that has no shape gives
 * null, which the tables write as an empty name.
 */
#include <gtest/gtest.h>

#include "afr/shapes/extract_shape.h"
#include "tests/solids.h"

TEST(Shapes, AreToldByTheirOutline) {
  const Part plate = Plate(10, 40, 20);
  const Part bar = Block(40, 10, 10).At(0, 20), stem = Block(10, 30, 10);
  // For a rectangle the two sides come first, then the radius common to all corners, then the four
  // single radii. One corner of radius 3 therefore leaves the common value at 0, and four of them
  // set it to 3. An irregular outline keeps only its extents.
  const struct {
    const char* what;
    Part part;
    std::string name;
    std::vector<double> params;
  } cases[] = {
      {"a rectangle", plate, "RECTANGLE", {40, 20, 0, 0, 0, 0, 0}},
      {"one round corner", Fillet(plate, 3, {{20, 10, -5}}), "RECTANGLE", {40, 20, 0, 3, 0, 0, 0}},
      {"all round",
       Fillet(plate, 3, {{20, 10, -5}, {-20, 10, -5}, {20, -10, -5}, {-20, -10, -5}}),
       "RECTANGLE",
       {40, 20, 3, 3, 3, 3, 3}},
      {"a circle", Cylinder(20, 10), "CIRCLE", {10}},
      {"a corner cut off", Chamfer(plate, 5, {{20, 10, -5}}), "IRREGULAR", {40, 20, 0}},
      {"a hole in it", plate - Drill(5, 10), "", {}},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    // The point is off the centre because the drilled plate has no face there.
    const std::unique_ptr<SHAPE> shape = extract_shape(FaceAt(body, {-8, 0, 0}));
    ASSERT_EQ(shape ? shape->name : "", c.name) << c.what;
    if (!shape) continue;
    ASSERT_EQ(shape->parameters.size(), c.params.size()) << c.what;
    for (std::size_t i = 0; i < c.params.size(); ++i)
      EXPECT_NEAR(shape->parameters[i].value, c.params[i], 1e-9) << c.what << " " << shape->parameters[i].name;
  }
}

TEST(Shapes, AreMeasuredOnSheets) {
  // The trapezium's 20 is its shorter parallel side, x from 10 to 30, and each flank climbs 10
  // over 10, which is 0.785398 radians. The tee has a stem 10 wide and 30 high under a bar 35 long
  // and 10 thick, which overhangs the stem by 20 - 5 = 15 on the right.
  const struct {
    const char* what;
    std::vector<FRPosition> corners;
    std::string name;
    std::vector<double> params;
  } cases[] = {
      {"a trapezium", {{0, 0, 0}, {40, 0, 0}, {30, 10, 0}, {10, 10, 0}}, "U", {20, 10, 0.785398, 0.785398, 0, 0, 0, 0}},
      {"a tee",
       {{-5, 0, 0}, {5, 0, 0}, {5, 30, 0}, {20, 30, 0}, {20, 40, 0}, {-15, 40, 0}, {-15, 30, 0}, {-5, 30, 0}},
       "TEE",
       {10, 35, 30, 10, 15, 0, 0, 0, 0, 0, 0, 0, 0}},
      {"a channel",
       {{0, 0, 0}, {30, 0, 0}, {30, 20, 0}, {20, 20, 0}, {20, 10, 0}, {10, 10, 0}, {10, 20, 0}, {0, 20, 0}},
       "IRREGULAR",
       {30, 20, 0}},
  };
  for (const auto& c : cases) {
    const int count = static_cast<int>(c.corners.size());
    std::vector<FRPosition> corners = c.corners;
    std::vector<mil_curve_type> types(count, mil_curve_type::line);
    // Radii and centres stay zero, since each segment is a line.
    std::vector<double> radii(count);
    std::vector<FRPosition> centres(count);
    MOD_BODY sheet =
        mil_modeler->CreateSheetBody(count, corners.data(), FRZAxis, types.data(), radii.data(), centres.data());
    const std::unique_ptr<SHAPE> shape = extract_shape(sheet.face());
    ASSERT_EQ(shape ? shape->name : "", c.name) << c.what;
    for (std::size_t i = 0; i < c.params.size(); ++i)
      EXPECT_NEAR(shape->parameters[i].value, c.params[i], 1e-6) << c.what << " " << shape->parameters[i].name;
    sheet.delete_body();
  }
}
