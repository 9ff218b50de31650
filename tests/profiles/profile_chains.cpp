#include <gtest/gtest.h>

#include "fr/profiles.h"

namespace {

FRProfileSegment* Line(const FRPosition& from, const FRPosition& to) {
  double start[3], end[3];
  from.get(start);
  to.get(end);
  return new FRProfileSegment(mil_modeler->CreateLineSegment(from, to == from ? from + FRXAxis : to, 0), start, end);
}

}  // namespace

TEST(Profiles, AreCleanedOrderedAndClosed) {
  const FRPosition a{0, 0, 0}, b{4, 0, 0}, c{4, 3, 0}, d{0, 3, 0};
  const struct {
    const char* what;
    std::vector<std::pair<FRPosition, FRPosition>> lines;
    int mayBeOpen, made, left;
  } cases[] = {
      {"any order and direction", {{a, b}, {c, d}, {a, d}, {c, b}}, 0, 1, 4},
      {"repeats and points", {{a, b}, {b, b}, {b, c}, {c, b}, {c, d}, {d, a}}, 0, 1, 4},
      {"open", {{a, b}, {b, c}}, 0, 0, 2},
      {"open, closed by a side", {{a, b}, {b, c}}, 1, 1, 2},
      {"in two pieces", {{a, b}, {c, d}}, 1, 0, 2},
  };
  for (const auto& test : cases) {
    auto* profile = new FRProfile;
    for (const auto& [from, to] : test.lines) profile->Append(Line(from, to));
    FRParamUtils utils;
    MOD_BODY sheet;
    EXPECT_EQ(utils.CreateSheetBodyFromProfile(*profile, FRZAxis, sheet, test.mayBeOpen, 0, 0), test.made) << test.what;
    EXPECT_EQ(profile->Count(), test.left) << test.what;
    const double area = !test.made ? 0 : test.lines.size() == 2 ? 6 : 12;
    EXPECT_NEAR(sheet.face().area(1e-6), area, 1e-9) << test.what;
    sheet.delete_body();
    DeleteFRProfile(profile);
    EXPECT_EQ(profile, nullptr);
  }
}

TEST(Profiles, HostsMayHandOverGapsAndNothing) {
  const FRPosition a{0, 0, 0}, b{4, 0, 0}, c{4, 3, 0};
  auto* profile = new FRProfile;
  for (FRProfileSegment* segment : {static_cast<FRProfileSegment*>(nullptr), Line(a, b), Line(b, c)})
    profile->Append(segment);
  FRParamUtils utils;
  AFR_Lin_List ordered;
  EXPECT_TRUE(utils.OrderProfileList(profile, ordered));
  EXPECT_EQ(ordered.num_entry(), 2);
  EXPECT_FALSE(utils.ArrangeProfileList(*profile, 0)) << "open";

  double* starts = nullptr;
  XOMEdgeCurve** curves = nullptr;
  ASSERT_TRUE(utils.CreatePositionAndCurveArray(*profile, starts, curves, 0));
  EXPECT_TRUE(FRPosition(starts + 6) == c) << "the closing side";
  MOD_BODY sheet = mil_modeler->CreateSheetBody(3, curves, starts, FRZAxis, 0, nullptr);
  EXPECT_NEAR(sheet.face().area(1e-6), 6, 1e-9);
  sheet.delete_body();
  delete[] starts;
  delete[] curves;

  utils.FilterProfileList(profile);
  EXPECT_EQ(profile->Count(), 2);
  DeleteFRProfile(profile);
  utils.FilterProfileList(profile);
  EXPECT_FALSE(utils.OrderProfileList(profile, ordered));
  EXPECT_EQ(utils.GetFirstEdgeDiplacementID(profile, sheet), -1);
}

TEST(Profiles, SegmentsFindTheirMiddle) {
  const MOD_CURVE circle = mil_modeler->CreateCircle({0, 0, 0}, FRZAxis, 2, {2, 0, 0});
  const double start[] = {2, 0, 0}, top[] = {0, 2, 0};
  double middle[3];
  FRProfileSegment(circle, start, start).GetIntermediatePos(middle);
  EXPECT_TRUE(FRPosition(middle) == FRPosition(-2, 0, 0)) << "half way round a full circle";
  FRProfileSegment arc(circle, start, top);
  arc.SetIntermediatePos(top);
  arc.GetIntermediatePos(middle);
  EXPECT_TRUE(FRPosition(middle) == FRPosition(top));
  FRProfileSegment(arc).GetIntermediatePos(middle);
  EXPECT_TRUE(FRPosition(middle) == FRPosition(std::sqrt(2), std::sqrt(2), 0)) << "a copy works it out anew";
}
