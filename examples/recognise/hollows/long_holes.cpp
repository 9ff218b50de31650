#include <algorithm>
#include <cmath>
#include <iostream>

#include "../faces_by_surface.h"
#include "../print.h"
#include "../rooms.h"

// A long hole that crosses a slot or a seat parts both. It is known by its round ends, and goes before them as round
// holes do.

namespace {

/// Round holes pushed along a way.
struct LongHole {
  Cone end;
  FRVector way;  // to the axis of the other end
  Faces faces;
};

bool IsRoundEnd(const MOD_FACE& face) {
  const std::optional<Cone> cone = SideOfAxis(face) < 0 ? ConeOf(face) : std::nullopt;
  return cone && std::abs(cone->halfAngle) < FR_RESANG;
}

Faces FacesRunningOn(const MOD_FACE& face) {
  return FacesBeyond(OuterEdges(face), [&](const MOD_COEDGE& edge) {
    return edge.edge_mid_convexity() == mil_ed_convexity::smoothConcave;
  });
}

/// The round end across from one, over a flat side into which both run smoothly; null if there is none.
MOD_FACE EndAcross(const MOD_FACE& end) {
  const Cone cone = *ConeOf(end);
  for (const MOD_FACE side : FacesRunningOn(end)) {
    if (!side.is_planar()) continue;
    for (const MOD_FACE other : FacesRunningOn(side))
      if (!other.geometry_is_same(end) && IsRoundEnd(other) && AreParallel(ConeOf(other)->axis, cone.axis) &&
          std::abs(ConeOf(other)->radius - cone.radius) < FR_RESABS)
        return other;
  }
  return {};
}

/// Others may lie in line with it, and have their sides in the same planes.
bool LiesOnWall(const MOD_FACE& face, const LongHole& hole) {
  return AllOf(PointsAround(face), [&](const FRPosition& point) {
    const FRVector from = point - hole.end.root;
    const double along = std::clamp(from % hole.way / (hole.way % hole.way), 0., 1.);
    const FRVector out = from - hole.way * along;
    return std::abs((out * hole.end.axis).len() - hole.end.radius) < 1e-3;
  });
}

LongHole HoleWithEnd(const MOD_FACE& end, const FacesBySurface& all) {
  const MOD_FACE across = EndAcross(end);
  if (across.isNULL()) return {};
  LongHole hole{*ConeOf(end), {}, {}};
  const FRVector way = ConeOf(across)->root - hole.end.root;
  hole.way = way - hole.end.axis * (way % hole.end.axis);
  Faces walls = FacesRunningOn(end);
  walls.AddUniqueList(FacesRunningOn(across));
  walls.Append(end);
  walls.Append(across);
  for (const MOD_FACE wall : walls)
    for (const MOD_FACE piece : all.Beside(wall))
      if (piece.is_live() && LiesOnWall(piece, hole)) hole.faces.AddUnique(piece);
  return hole;
}

/// Something ends in its side, and not only at its mouths.
bool IsCrossed(const LongHole& hole) {
  return AnyOf(hole.faces, [&](const MOD_FACE& wall) {
    return AnyOf(EdgesOf(wall), [&](const MOD_COEDGE& edge) {
      return !hole.faces.Contains(edge.owner_face_partner()) && AreParallel(edge.mid_tangent(), hole.end.axis);
    });
  });
}

}  // namespace

void PrintCrossedLongHoles(Part& part) {
  const FacesBySurface bySurface(part.body, Blends());
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (!face.is_live() || !IsRoundEnd(face)) continue;
    const LongHole hole = HoleWithEnd(face, bySurface);
    if (hole.faces.Count() < 4 || !IsCrossed(hole)) continue;
    const std::string line = part.FacesToFill(hole.faces) + DepthOf(hole.faces);
    if (part.Fill(hole.faces)) std::cout << "pocket faces=" << line << std::endl;
  }
}
