#include <algorithm>

#include "../print.h"
#include "../rooms.h"
#include "round_rows.h"

namespace {

constexpr double kRoughness = 0.01;  // millimetres

MODENT_LIST FacesAround(const MOD_FACE& face) {
  MODENT_LIST around;
  face.get_adjacent_faces(around);
  return around;
}

/// Whether the face stays within the widest cylinder of the row.
bool LiesInside(const MOD_FACE& face, const Chains& row) {
  const double width = WidthOf(row);
  const FRUnitVector axis = normalise(AxisOf(row));
  return AllOf(PointsAround(face), [&](const FRPosition& point) {
    return ((point - MouthOf(*row[0])) * axis).len() < width / 2 + kRoughness;
  });
}

/// How far the walls of a hole reach from its axis, and along it.
class Bore {
 public:
  Bore(const Chains& row, const Faces& walls) : m_mouth(MouthOf(*row.front())), m_axis(normalise(AxisOf(row))) {
    const Faces round = Those(walls, [](const MOD_FACE& wall) { return !IsFlat(wall); });  // a floor may go on outside
    for (const MOD_FACE wall : round)
      for (const FRPosition& point : PointsAround(wall)) {
        m_radius = std::max(m_radius, FromAxis(point));
        m_low = std::min(m_low, AlongAxis(point));
        m_high = std::max(m_high, AlongAxis(point));
      }
  }
  bool Holds(const MOD_FACE& face) const {
    return AllOf(PointsAround(face), [&](const FRPosition& point) {
      const double along = AlongAxis(point);
      return FromAxis(point) < m_radius + kRoughness && along > m_low - kRoughness && along < m_high + kRoughness;
    });
  }

 private:
  double AlongAxis(const FRPosition& point) const { return (point - m_mouth) % m_axis; }
  double FromAxis(const FRPosition& point) const { return ((point - m_mouth) * m_axis).len(); }

  FRPosition m_mouth;
  FRUnitVector m_axis;
  double m_radius = 0, m_low = 0, m_high = 0;
};

/// All that a face leads to without crossing the walls of a hole; empty if it leads out of it. A groove in the hole may
/// be wider than the whole part, but for a ring around that.
Faces LedgesFrom(const MOD_FACE& seed, const Faces& walls, const Bore& bore) {
  Faces ledges;
  ledges.Append(seed);
  for (int i = 0; i < ledges.Count(); ++i) {
    if (!bore.Holds(ledges[i])) return {};
    for (const MOD_FACE next : FacesAround(ledges[i]))
      if (!walls.Contains(next)) ledges.AddUnique(next);
  }
  return ledges.Count() + walls.Count() < seed.body().num_faces() ? ledges : Faces();
}

/// A circle no wider than the pin, or one between two halves of a wall.
bool GoesAround(const MOD_COEDGE& edge, double diameter) {
  FRPosition centre;
  FRUnitVector axis;
  double radius = 0;
  return edge.owner_face().geometry_is_same(edge.owner_face_partner()) ||
         (edge.edge().getAnalyticCircleParams(centre, axis, radius) && 2 * radius < diameter + FR_KERN_RESABS);
}

/// A wire goes on behind its bends, up to its tip. It may be sunk into what it stands on. So does a bore, up to its
/// mouths.
Faces WithBends(Faces pin, double diameter, FRHoleVolumeType type) {
  const bool isPin = type == FRHoleVolumeType::Protrusion;
  const auto leadsOut = [&](const MOD_COEDGE& edge) {
    return edge.edge_mid_convexity() == (isPin ? mil_ed_convexity::concave : mil_ed_convexity::convex);
  };
  for (int i = 0; i < pin.Count(); ++i) {
    if (IsFlat(pin[i])) continue;  // it ends there: two bores may share a floor
    for (const MOD_COEDGE& edge : OuterEdges(pin[i])) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (leadsOut(edge) || pin.Contains(beyond) || !GoesAround(edge, diameter)) continue;
      if (SideOfAxis(beyond) == (isPin ? -1 : 1)) continue;
      const std::vector<MOD_COEDGE> border = OuterEdges(beyond);
      if (AllOf(border, [&](const MOD_COEDGE& other) { return leadsOut(other) || GoesAround(other, diameter); }))
        pin.Append(beyond);
    }
  }
  return pin;
}

Faces WithLedges(const Chains& row, const Faces& walls) {
  const Bore bore(row, walls);
  Faces all = walls;
  for (const FRFACE& wall : walls)
    for (const MOD_FACE next : FacesAround(wall))
      if (!all.Contains(next)) all.AddUniqueList(LedgesFrom(next, walls, bore));
  return all;
}

/// A pin may stand on the floor of one that ends in the part.
bool IsSteppedThrough(const Chains& hole) {
  return hole[0]->GetVolumeType() == FRHoleVolumeType::Depression && !IsBlind(hole) && Diameters(hole).size() > 1;
}

}  // namespace

bool ArePieces(const Chains& row) {
  const FRPosition mouth = MouthOf(*row[0]), end = EndOf(*row[0]);
  return row.size() > 1 && AllOf(row, [&](const FRHoleChain* chain) {
           return POSEQ(MouthOf(*chain), mouth, FR_KERN_RESABS) && POSEQ(EndOf(*chain), end, FR_KERN_RESABS);
         });
}

Faces FacesOf(const Chains& row) {
  Faces all, faces;
  for (const FRHoleChain* chain : row) chain->GetFeatureFaces(all, 0);
  for (const FRFACE& face : all)
    if (row[0]->GetVolumeType() == FRHoleVolumeType::Depression || LiesInside(face, row)) faces.Append(face);
  if (row.size() > 1 ? !ArePieces(row) : IsSteppedThrough(row)) faces = WithLedges(row, faces);
  if (row[0]->GetVolumeType() == FRHoleVolumeType::Depression) return faces;
  const Faces boss = Those(faces, [](const MOD_FACE& face) { return SideOfAxis(face) >= 0; });  // holes end in it
  return WithBends(boss, WidthOf(row), row[0]->GetVolumeType());
}

Faces BehindBends(const Chains& hole) {
  return WithBends(FacesOf(hole), WidthOf(hole), hole[0]->GetVolumeType());
}

Faces WithLedges(const Chains& row) {
  return WithLedges(row, FacesOf(row));
}
