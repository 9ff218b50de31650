#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"
#include "turned_faces.h"

// Narrow ribs along the wall of a bore, which hold what is pressed into it. They may go all the way from one end of the
// bore to the other.

namespace {

/// As the wall of the bore does, and what runs along it; moulded ones lean a little.
bool LooksAcross(const MOD_FACE& face, const Axis& axis) {
  constexpr double kDraft = 0.1;
  return std::abs(face.normal(face.get_point_on_face()) % axis.direction) < kDraft;
}

bool IsWallOfBore(const MOD_FACE& face, const Axis& axis) {
  return SideOfAxis(face) < 0 && GoesAround(face, axis);
}

/// All that runs along the bore and hangs together without a hollow corner, and where it stands on something that does
/// so too.
struct Strip {
  Strip(const MOD_FACE& seed, const Axis& axis) : axis(axis) {
    faces.Append(seed);
    for (int i = 0; i < faces.Count(); ++i)
      for (const MOD_COEDGE& edge : EdgesOf(faces[i])) {
        const MOD_FACE beyond = edge.owner_face_partner();
        if (!IsHollowCorner(edge))
          (LooksAcross(beyond, axis) ? faces : ends).AddUnique(beyond);
        else if (LooksAcross(beyond, axis))
          feet.push_back(edge);
      }
  }
  /// From the axis to the wall.
  double Ground() const { return axis.Radius(feet.front().mid_pos()); }
  double Width() const {
    const Axis first{feet.front().mid_pos(), axis.direction};
    double width = 0;
    for (const MOD_COEDGE& foot : feet) width = std::max(width, first.Radius(foot.mid_pos()));
    return width;
  }
  double Height() const {
    double top = Ground();
    for (const MOD_FACE face : faces) top = std::min(top, axis.Radius(face.get_point_on_face()));
    return Ground() - top;
  }

  Axis axis;
  Faces faces, ends;
  std::vector<MOD_COEDGE> feet;
};

/// Those of its own: the side of the part in which the bore opens is larger.
Faces EndsOf(const Strip& strip) {
  const double largest = AreaOf(strip.faces);
  return Those(strip.ends, [&](const MOD_FACE& end) { return end.area(1e-3) < largest; });
}

/// Both its edges stand on the wall, with much more of that beside it: the teeth of a spline have gaps between them
/// that are seen. The flat in a bore for a shaft is hardly higher than the wall, and wider posts are bosses.
bool IsRib(const Strip& strip) {
  constexpr double kWidest = 0.2, kLowest = 0.2, kShortest = 2, kRoom = 2;
  if (strip.feet.size() < 2) return false;
  const double area = AreaOf(strip.faces);
  double length = 0;
  for (const MOD_COEDGE& foot : strip.feet) {
    const MOD_FACE ground = foot.owner_face_partner();
    if (!IsWallOfBore(ground, strip.axis) || ground.area(1e-3) < kRoom * area) return false;
    length += foot.edge().length() / 2;
  }
  return strip.Width() < kWidest * strip.Ground() && length > kShortest * strip.Width() &&
         strip.Height() > kLowest * strip.Width();
}

std::vector<Strip> RibsOn(const MOD_BODY& body) {
  std::vector<Strip> ribs;
  Faces seen;
  for (const MOD_FACE& wall : FacesOn(body)) {
    Axis axis;
    if (SideOfAxis(wall) >= 0 || !FindAxis(wall, axis)) continue;
    for (const MOD_COEDGE& edge : EdgesOf(wall)) {
      const MOD_FACE seed = edge.owner_face_partner();
      if (!IsHollowCorner(edge) || seen.Contains(seed) || !LooksAcross(seed, axis)) continue;
      const Strip strip(seed, axis);
      seen.AddUniqueList(strip.faces);
      if (IsRib(strip)) ribs.push_back(strip);
    }
  }
  return ribs;
}

}  // namespace

void PrintCrushRibs(Part& part) {
  const std::vector<Strip> ribs = RibsOn(part.body);
  if (ribs.empty()) return;
  const Faces holes = FacesOfHoles(part.body);
  for (const Strip& rib : ribs) {
    const Faces faces = Faces(rib.faces).AddUniqueList(EndsOf(rib));
    part.Print("rib", part.FacesToTakeOff(faces), Word("width", rib.Width()));
    part.known.AddUniqueList(faces);
    RemoveBlock(part, faces);
  }
  part.FollowMerges();
  PrintOtherHoles(part, holes);
}
