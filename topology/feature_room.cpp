#include "topology/feature_room.h"

#include <algorithm>
#include <vector>

#include "modeler/faces/turned_box.h"
#include "topology/coedges.h"

namespace {

/// Where a face looks or the axis about which it turns: the longer, the larger the face is.
FRVector DirectionOf(const MOD_FACE& face) {
  constexpr double kAreaTolerance = 0.01;
  MILSurfaceType kind = MILSurfaceType::general;
  int simplified = 0;
  FRPosition point;
  FRUnitVector own;
  double a = 0, b = 0;
  return face.GetSimplifiedSurfParams(kind, simplified, point, own, a, b) ? own * face.area(kAreaTolerance)
                                                                          : FRVector();
}

/// One for all faces that look the same way or the opposite one.
std::vector<FRVector> DirectionsOf(const MOD_BODY& part) {
  MODENT_LIST faces;
  part.all_faces(faces);
  std::vector<FRVector> directions;
  for (const MOD_FACE face : faces) {
    const FRVector own = DirectionOf(face);
    if (own.len() < FR_RESABS * FR_RESABS) continue;
    const auto same = std::find_if(directions.begin(), directions.end(),
                                   [&](const FRVector& other) { return parallel(other, own) != 0; });
    if (same == directions.end())
      directions.push_back(own);
    else
      *same += *same % own > 0 ? own : -own;
  }
  return directions;
}

/// A disc has no straight side: there the middle of its edge tells.
std::vector<FRVector> DirectionsOf(const MOD_FACE& face) {
  std::vector<FRVector> directions{DirectionOf(face)}, across;
  for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
    const bool isLine = coedge.curve_type() == mil_curve_type::line;
    (isLine ? directions : across).push_back((isLine ? coedge.end_pos() : coedge.mid_pos()) - coedge.start_pos());
  }
  if (directions.size() == 1) directions.insert(directions.end(), across.begin(), across.end());
  return directions;
}

/// The longest after the part along the axis is taken away. Of equal ones the first: rounding mustn't choose.
FRUnitVector Longest(const std::vector<FRVector>& directions, const FRUnitVector& axis) {
  constexpr double kClearly = 1 + 1e-6;
  FRVector longest;
  for (const FRVector& direction : directions) {
    const FRVector across = direction - axis * (direction % axis);
    if (across.len() > longest.len() * kClearly && across.len() > FR_RESANG * direction.len()) longest = across;
  }
  return normalise(longest);
}

FRTransf FrameOf(const std::vector<FRVector>& directions) {
  const FRUnitVector first = Longest(directions, {});
  if (first == FRNullUnitVector) return {};
  FRUnitVector second = Longest(directions, first);
  if (second == FRNullUnitVector)  // a ring is the same all around
    second = Longest({FRXAxis, FRYAxis, FRZAxis}, first);
  const FRVector third = first * second;
  const double axes[3][3] = {
      {first.x(), first.y(), first.z()}, {second.x(), second.y(), second.z()}, {third.x(), third.y(), third.z()}};
  const double shift[3] = {};
  return FRTransf(axes, shift).inverse();
}

}  // namespace

FRFeatureRoom::FRFeatureRoom(const AFREntList<FRFACE>& faces) {
  if (faces.Count() == 0) return;
  m_toFrame = FrameOf(DirectionsOf(MOD_FACE(faces[0]).body()));
  for (const MOD_FACE face : faces) m_box |= TurnedBox(face, m_toFrame);
}

FRFeatureRoom::FRFeatureRoom(const MOD_FACE& face)
    : m_toFrame(FrameOf(DirectionsOf(face))), m_box(TurnedBox(face, m_toFrame)) {}

FRFeatureRoom& FRFeatureRoom::Grow(double share) {
  m_box.expand(share * (m_box.high() - m_box.low()).len());
  return *this;
}

bool FRFeatureRoom::Holds(const MOD_FACE& face) const {
  return m_box >> TurnedBox(face, m_toFrame);
}

bool FRFeatureRoom::Holds(const MOD_BODY& body) const {
  MODENT_LIST faces;
  body.all_faces(faces);
  return std::all_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) { return Holds(face); });
}

bool FRFeatureRoom::IsPassedBy(const MOD_FACE& face) const {
  const FRBox box = TurnedBox(face, m_toFrame);
  const FRVector before = m_box.low() - box.low(), behind = box.high() - m_box.high();
  const auto isPassed = [](double low, double high) { return std::min(low, high) > FR_RESABS; };
  return isPassed(before.x(), behind.x()) || isPassed(before.y(), behind.y()) || isPassed(before.z(), behind.z());
}
