#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"
#include "../rooms.h"
#include "turned_faces.h"

// Flutes run along a knob or a shaft, one beside the other all around it, so that it can be gripped. They part its
// wall, and leave little of it.

namespace {

struct Flute {
  Faces faces;
  std::vector<MOD_COEDGE> rims;  // along the wall that it was cut into
  MOD_FACE wall;
  double area = 0, width = 0;
};

/// Around something round, seen from outside.
bool IsOutside(const MOD_FACE& face) {
  return !face.is_planar() && SideOfAxis(face) > 0;
}

/// The wall stands on it, as a knob does on its collar, and so do the flutes.
bool IsGroundOf(const MOD_FACE& wall, const MOD_FACE& face) {
  return AnyOf(EdgesOf(face), [&](const MOD_COEDGE& edge) {
    return IsHollowCorner(edge) && edge.owner_face_partner().geometry_is_same(wall);
  });
}

bool RunsAlong(const MOD_COEDGE& edge, const Axis& axis) {
  constexpr double kMostAslant = 0.8;  // cosine
  const FRVector way = edge.end_pos() - edge.start_pos();
  return std::abs(way % axis.direction) > kMostAslant * way.len();
}

Flute FluteBehind(const MOD_COEDGE& rim, const Axis& axis) {
  const MOD_FACE wall = rim.owner_face();
  Flute flute;
  flute.wall = wall;
  flute.faces = HollowUpTo([&](const MOD_FACE& face) { return IsGroundOf(wall, face); }, rim.owner_face_partner());
  flute.area = AreaOf(flute.faces);
  for (const MOD_COEDGE& edge : OuterEdges(flute.faces))
    if (!IsHollowCorner(edge) && RunsAlong(edge, axis) && edge.owner_face_partner().geometry_is_same(wall))
      flute.rims.push_back(edge);
  return flute;
}

/// Where it is widest, from one rim straight across to the other. Each may come in pieces.
double WidthOf(const Flute& flute, const Axis& axis) {
  constexpr double kLevel = 1e-3;  // millimetres
  double width = 0;
  for (const FRPosition& a : PointsOn(flute.rims))
    for (const MOD_COEDGE& rim : flute.rims)
      for (const FRPosition& b : {rim.start_pos(), rim.mid_pos(), rim.end_pos()})
        if (std::abs(axis.Along(a) - axis.Along(b)) < kLevel) width = std::max(width, a.distance(b));
  return width;
}

/// A flat for a wrench has no more than a floor.
bool IsFlat(const Flute& flute) {
  return AllOf(flute.rims, [&](const MOD_COEDGE& rim) {
    return rim.owner_face().is_planar() && rim.owner_face() == flute.rims[0].owner_face();
  });
}

/// As a window through the wall of a cup does.
bool LeadsInside(const Flute& flute) {
  return AnyOf(flute.faces, [](const MOD_FACE& face) {
    return AnyOf(EdgesOf(face), [](const MOD_COEDGE& edge) {
      return !IsHollowCorner(edge) && SideOfAxis(edge.owner_face_partner()) < 0;
    });
  });
}

/// No wider than a quarter of the way round.
bool IsFlute(const Flute& flute, const Axis& axis) {
  if (flute.rims.empty()) return false;
  const double widest = std::sqrt(2.) * axis.Radius(flute.rims[0].mid_pos());
  return !IsFlat(flute) && !LeadsInside(flute) && flute.width > FR_RESABS && flute.width < widest;
}

/// What else is cut into the part may shorten one.
bool AreAlike(const Flute& a, const Flute& b) {
  constexpr double kSame = 0.1;
  return a.wall.geometry_is_same(b.wall) && a.faces.Count() == b.faces.Count() &&
         std::abs(a.area - b.area) < kSame * a.area;
}

std::vector<Flute> FlutesOn(const MOD_BODY& body) {
  std::vector<Flute> flutes;
  Faces known;
  for (const MOD_FACE& wall : FacesOn(body)) {
    Axis axis;
    if (!IsOutside(wall) || !FindAxis(wall, axis)) continue;
    for (const MOD_COEDGE& rim : EdgesOf(wall)) {
      if (IsHollowCorner(rim) || !RunsAlong(rim, axis) || known.Contains(rim.owner_face_partner())) continue;
      Flute flute = FluteBehind(rim, axis);
      flute.width = WidthOf(flute, axis);
      known.AddUniqueList(flute.faces);
      if (IsFlute(flute, axis)) flutes.push_back(flute);
    }
  }
  return flutes;
}

std::vector<Flute> RowsOf(const std::vector<Flute>& flutes) {
  constexpr int kFewest = 3;
  std::vector<Flute> rows;
  for (const Flute& flute : flutes) {
    const auto isAlike = [&](const Flute& other) { return AreAlike(flute, other); };
    if (std::count_if(flutes.begin(), flutes.end(), isAlike) >= kFewest) rows.push_back(flute);
  }
  return rows;
}

}  // namespace

void PrintFlutes(Part& part) {
  for (const Flute& flute : RowsOf(FlutesOn(part.body))) {
    part.Print("slot", part.FacesToFill(flute.faces), Word("width", flute.width));
    if (!part.Fill(flute.faces)) part.known.AddUniqueList(flute.faces);
  }
  part.FollowMerges();
}
