/*
 * Recognises trapezia and T outlines by their straight sides, while arcs only add radii. Each test
 * picks a line to count from, the base or the top of the bar, and reaches the others by offsets
 * that wrap round the loop. Results are zeroed first, so a refused face leaves zeros.
 */
#include <algorithm>
#include <cmath>
#include <string>

#include "afr/shapes/outline.h"

namespace {

bool AreParallel(const FaceOutline::Side& a, const FaceOutline::Side& b) {
  // Opposite sides run against each other round the loop, so either sign will do.
  return parallel(a.Start(), b.Start(), FR_RESABS) != 0;
}

/// Of the two parallel lines the one on which the others lean outwards.
int ChooseBase(const FaceOutline& outline, int pair) {
  // With a base from (0, 0) to (4, 0) and the next side ending at (6, 3) this is 56 degrees, and
  // `pair` stays. A right angle settles nothing, so then the line before decides.
  const double angle = FaceOutline::AngleBetween(outline.Line(pair), outline.Line(pair + 1));
  if (angle < FR_PI_by_2 - FR_RESABS) return pair;
  const bool isRightAngle = angle < FR_PI_by_2 + FR_RESABS;
  const double other = FaceOutline::AngleBetween(outline.Line(pair), outline.Line(pair + 3));
  return isRightAngle && other < FR_PI_by_2 - FR_RESABS ? pair : pair + 2;
}

/// One letter for each corner: L where the border turns left; empty unless all are right angles.
std::string Turns(const FaceOutline& outline, const FRUnitVector& normal) {
  std::string turns;
  for (int i = 0; i < outline.NumLines(); ++i) {
    const FaceOutline::Side &a = outline.Line(i), &b = outline.Line(i + 1);
    if (std::abs(FaceOutline::AngleBetween(a, b) - FR_PI_by_2) >= FR_RESABS) return {};
    turns += (a.Start() * b.Start()) % normal > 0 ? 'L' : 'R';
  }
  return turns;
}

}  // namespace

int IsU(MOD_FACE face, double& width, double& height, double& angle1, double& angle2, double& r1, double& r2,
        double& r3, double& r4) {
  width = height = angle1 = angle2 = r1 = r2 = r3 = r4 = 0.0;
  const FaceOutline outline(face);
  if (outline.NumLines() != 4 || !outline.AreArcsCorners()) return 0;
  const bool even = AreParallel(outline.Line(0), outline.Line(2)), odd = AreParallel(outline.Line(1), outline.Line(3));
  // Two parallel pairs make a parallelogram, none makes no trapezium.
  if (even == odd) return 0;
  const int base = ChooseBase(outline, even ? 0 : 1);
  width = outline.Line(base).coedge.length();
  height = FaceOutline::Distance(outline.Line(base), outline.Line(base + 2));
  angle1 = FaceOutline::AngleBetween(outline.Line(base + 1), outline.Line(base));
  angle2 = FaceOutline::AngleBetween(outline.Line(base + 3), outline.Line(base));
  // r1 and r2 are at the ends of the base, r4 and r3 opposite them.
  r1 = outline.RadiusAfter(base);
  r4 = outline.RadiusAfter(base + 1);
  r3 = outline.RadiusAfter(base + 2);
  r2 = outline.RadiusAfter(base + 3);
  return 1;
}

int IsTee(MOD_FACE face, double* params) {
  constexpr int kNumParams = 13, kNumLines = 8;
  std::fill_n(params, kNumParams, 0.0);
  const FaceOutline outline(face);
  if (outline.NumLines() != kNumLines || !outline.AreArcsCorners()) return 0;
  const std::string turns = Turns(outline, face.planar_normal());
  // The turns of a T written twice, so that they match from whichever line the loop starts. An
  // empty string would be found too, hence its own test.
  if (turns.empty() || std::string("RLLLLRLLRLLLLRLL").find(turns) == std::string::npos) return 0;
  const int top = static_cast<int>((turns + turns).find("LLLL")) + 2;
  const auto line = [&](int i) -> const FaceOutline::Side& { return outline.Line(top + i); };
  if (FaceOutline::Distance(line(2), line(6)) >= FR_RESABS) return 0;  // the undersides of the bar
  // From the top at 0 follow a bar end, an underside, the stem as 3 to 5, the other underside and
  // the other end.
  params[0] = FaceOutline::Distance(line(3), line(5));
  params[1] = FaceOutline::Distance(line(1), line(7));
  params[2] = FaceOutline::Distance(line(2), line(4));
  params[3] = FaceOutline::Distance(line(0), line(2));
  params[4] = FaceOutline::Distance(line(5), line(7));
  for (int i = 0; i < kNumLines; ++i) params[5 + i] = outline.RadiusAfter(top + i);
  return 1;
}
