#include <algorithm>
#include <cmath>

#include "neighbourhood.h"

// Ledges and layers in a pocket part its volume, and the library finds the pieces. That they are one is seen at the
// mouth: no piece holds all the walls around it.

namespace {

bool IsMouth(const MOD_LOOP& loop) {
  MODENT_LIST rim;
  loop.all_coedges(rim);
  return AllOf(rim, IsSharpEdge);
}

Faces WallsAround(const MOD_LOOP& mouth) {
  MODENT_LIST ring;
  mouth.all_adjacent_faces(ring);
  Faces walls;
  for (const MOD_FACE wall : ring) walls.Append(wall);
  return walls;
}

/// Nothing leads from its walls to the outside but the mouth and holes.
bool OpensOnlyAt(const MOD_LOOP& mouth, const Faces& walls, const Faces& round) {
  const MOD_FACE outside = mouth.face();
  Faces inside = walls;
  for (int i = 0; i < inside.Count(); ++i) {
    for (const MOD_COEDGE& coedge : EdgesOf(MOD_FACE(inside[i]))) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (beyond == outside && coedge.partner().loop() != mouth) return false;
      if (beyond == outside || round.Contains(beyond)) continue;
      if ((coedge.mid_pos() - outside.get_point_on_face()) % outside.planar_normal() > FR_RESABS) return false;
      inside.AddUnique(beyond);
    }
  }
  return true;
}

/// In hollow corners: what stands on the floor isn't the pocket's.
Faces PocketFrom(const Faces& walls, const MOD_FACE& outside, const Faces& round) {
  return GrownFrom(walls, [&](const MOD_COEDGE& edge) {
    return IsHollowCorner(edge) && edge.owner_face_partner() != outside && !round.Contains(edge.owner_face_partner());
  });
}

/// Some of it is known, but no hollow that was found has all of it.
bool IsInPieces(const Faces& pocket, const Neighbourhood& shapes) {
  bool isKnown = false;
  for (const FRFACE& wall : pocket)
    for (const Shape* shape : shapes.On(wall)) {
      if (!shape->found->is_negative_vol()) continue;
      if (Without(pocket, shape->faces).Count() == 0) return false;
      isKnown = true;
    }
  return isKnown;
}

double ExtentAlong(const FRUnitVector& way, const std::vector<FRPosition>& points) {
  double most = -1e100;
  for (const FRPosition& point : points) most = std::max(most, (point - FRPosition()) % way);
  return most;
}

/// Through the part, and hardly wider inside than at its mouth. What is much wider may be all that lies around the
/// part, and a hole with a slit beside it is no window.
bool IsWindow(const MOD_LOOP& mouth, const Faces& hollow, const Faces& round) {
  constexpr int kWays = 8;
  constexpr double kWider = 0.15;
  if (AnyOf(hollow, [&](const FRFACE& face) { return round.Contains(face); })) return false;
  MODENT_LIST edges;
  mouth.all_coedges(edges);
  const std::vector<FRPosition> outline = PointsOn({edges.begin(), edges.end()});
  std::vector<FRPosition> inside;
  for (const MOD_FACE face : hollow)
    for (const FRPosition& point : PointsAround(face)) inside.push_back(point);
  const FRUnitVector across = MOD_COEDGE(edges[0]).mid_tangent();
  const FRVector up = mouth.face().planar_normal() * across;
  for (int i = 0; i < kWays; ++i) {
    const double turn = 2 * FR_PI * i / kWays;
    const FRUnitVector way = normalise(across * std::cos(turn) + up * std::sin(turn));
    const double rim = ExtentAlong(way, outline), width = rim + ExtentAlong(-way, outline);
    if (ExtentAlong(way, inside) > rim + kWider * width) return false;
  }
  return true;
}

/// From the other side of the part.
bool IsKnown(const Faces& window, const std::vector<WholePocket>& pockets) {
  return AnyOf(pockets, [&](const WholePocket& other) { return Without(window, other.faces).Count() == 0; });
}

}  // namespace

std::vector<WholePocket> PocketsInPieces(const FRBODY& body, const Neighbourhood& shapes, const Faces& round) {
  std::vector<WholePocket> pockets;
  for (const MOD_FACE& face : FacesOn(body)) {
    MODENT_LIST external, inner;
    if (face.is_planar()) face.all_loops(external, inner);
    for (const MOD_LOOP mouth : inner) {
      const Faces walls = WallsAround(mouth);
      if (!IsMouth(mouth)) continue;
      const Faces pocket = PocketFrom(walls, face, round);
      const bool opensOnce = OpensOnlyAt(mouth, walls, round);
      if (!opensOnce && (!IsWindow(mouth, pocket, round) || IsKnown(pocket, pockets))) continue;
      if (IsInPieces(opensOnce ? pocket : walls, shapes)) pockets.push_back({pocket, face});
    }
  }
  return pockets;
}
