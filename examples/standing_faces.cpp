#include "standing_faces.h"

#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

namespace {

constexpr double kRoughly = 0.01;     // areas
constexpr double kFlat = 1e-3;        // as far as a face may dip into the ground
constexpr double kLeastShare = 0.25;  // of its area: a rib with one side flush still has the other one
constexpr double kMost = 0.45;        // of its border: the inner rim of a ring is a little shorter than the outer one

std::vector<MOD_COEDGE> BorderOf(const MOD_FACE& face) {
  MODENT_LIST edges;
  face.GetAllCoedges(edges);
  return {edges.begin(), edges.end()};
}

bool IsHollowCorner(const MOD_COEDGE& edge) {
  const mil_ed_convexity convexity = edge.edge_mid_convexity();
  return convexity == mil_ed_convexity::concave || convexity == mil_ed_convexity::smoothConcave;
}

/// Most of it looks away from its middle, while the walls and the floor of a hollow look at it.
bool SticksOut(const AFREntList<FRFACE>& block) {
  FRBox box;
  for (const MOD_FACE face : block) box |= face.get_box();
  const FRPosition middle = box.low() + (box.high() - box.low()) / 2;
  double out = 0;
  for (const MOD_FACE face : block) {
    const FRPosition p = face.get_point_on_face();
    out += face.area(kRoughly) * ((p - middle) % face.normal(p));
  }
  return out > 0;
}

/// The lowest and the highest point of the face's border.
std::pair<double, double> HeightsOver(const MOD_FACE& ground, const MOD_FACE& face) {
  std::vector<double> heights;
  for (const MOD_COEDGE& edge : BorderOf(face))
    for (const FRPosition& p : {edge.start_pos(), edge.mid_pos()})
      heights.push_back((p - ground.geometry().GetClosestPoint(p)) % ground.normal(p));
  const auto [lowest, highest] = std::minmax_element(heights.begin(), heights.end());
  return heights.empty() ? std::make_pair(0.0, 0.0) : std::make_pair(*lowest, *highest);
}

bool StandsOn(const AFREntList<FRFACE>& grounds, const MOD_FACE& face) {
  return std::all_of(grounds.begin(), grounds.end(),
                     [&](const MOD_FACE& ground) { return HeightsOver(ground, face).first > -kFlat; });
}

/// The faces that it meets in hollow corners. One that it passes on both sides, as a rib does where it crosses another,
/// is none.
AFREntList<FRFACE> GroundsOf(const AFREntList<FRFACE>& block) {
  AFREntList<FRFACE> feet, met, grounds;
  for (const MOD_FACE face : block)
    for (const MOD_COEDGE& edge : BorderOf(face)) {
      if (block.Contains(edge.owner_face_partner()) || !IsHollowCorner(edge)) continue;
      feet.AddUnique(face);
      met.AddUnique(edge.owner_face_partner());
    }
  for (const MOD_FACE ground : met)
    if (std::all_of(feet.begin(), feet.end(),
                    [&](const MOD_FACE& foot) { return HeightsOver(ground, foot).second > kFlat; }))
      grounds.Append(ground);
  return grounds;
}

bool HangsOn(const AFREntList<FRFACE>& faces, const MOD_FACE& face) {
  double common = 0, all = 0;
  for (const MOD_COEDGE& edge : BorderOf(face)) {
    all += edge.length();
    if (faces.Contains(edge.owner_face_partner())) common += edge.length();
  }
  return common > kMost * all;
}

double AreaOf(const AFREntList<FRFACE>& faces) {
  return std::accumulate(faces.begin(), faces.end(), 0.0,
                         [](double sum, const MOD_FACE& face) { return sum + face.area(kRoughly); });
}

}  // namespace

AFREntList<FRFACE> StandingFaces(const AFREntList<FRFACE>& block) {
  AFREntList<FRFACE> standing;
  const AFREntList<FRFACE> grounds = SticksOut(block) ? GroundsOf(block) : standing;
  if (grounds.Count() == 0) return standing;
  for (const MOD_FACE face : block)
    if (StandsOn(grounds, face)) standing.Append(face);
  if (AreaOf(standing) < kLeastShare * AreaOf(block)) return {};
  for (int i = 0; i < standing.Count(); ++i)
    for (const MOD_COEDGE& edge : BorderOf(standing[i])) {
      const MOD_FACE next = edge.owner_face_partner();
      if (!standing.Contains(next) && !grounds.Contains(next) && HangsOn(standing, next) && StandsOn(grounds, next))
        standing.Append(next);
    }
  return standing;
}
