#include <algorithm>
#include <cmath>

#include "../print.h"
#include "../rooms.h"

// Half a stepped bore, as for something turned that lies in the part, is one channel. Its pieces are as wide as they
// like, so that the library finds one where they are alike, or each alone.

namespace {

bool IsWallOf(const Cone& bore, const MOD_FACE& face) {
  return SideOfAxis(face) < 0 && AreAroundOneAxis(*ConeOf(face), bore);
}

/// A step between two pieces, or the end of one. Where several stand on it, it's the floor between them.
bool IsShoulder(const MOD_FACE& face, const Cone& bore) {
  if (!LiesAcross(bore.axis, face)) return false;
  MOD_FACE wall;
  for (const MOD_COEDGE& edge : EdgesOf(face)) {
    const MOD_FACE next = edge.owner_face_partner();
    if (!IsHollowCorner(edge) || !IsWallOf(bore, next)) continue;
    if (!wall.isNULL() && !wall.geometry_is_same(next)) return false;
    wall = next;
  }
  return !wall.isNULL();
}

Faces BedFrom(const MOD_FACE& trough) {
  const Cone bore = *ConeOf(trough);
  Faces bed;
  bed.Append(trough);
  for (int i = 0; i < bed.Count(); ++i)
    for (const MOD_COEDGE& edge : OuterEdges(MOD_FACE(bed[i]))) {
      const MOD_FACE next = edge.owner_face_partner();
      if (IsWallOf(bore, next) || IsShoulder(next, bore)) bed.AddUnique(next);
    }
  return bed;
}

/// Else it is a plain one, perhaps with a seat at its end.
bool IsStepped(const Faces& bed) {
  std::vector<double> widths;
  for (const MOD_FACE face : bed) {
    if (!IsTrough(face)) continue;
    const double width = ConeOf(face)->radius;
    if (std::none_of(widths.begin(), widths.end(), [&](double known) { return std::abs(known - width) < FR_RESABS; }))
      widths.push_back(width);
  }
  return widths.size() > 1;
}

}  // namespace

void PrintSteppedBeds(Part& part) {
  Faces seen = part.known;
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (seen.Contains(face) || !IsTrough(face)) continue;
    const Faces bed = BedFrom(face);
    seen.AddUniqueList(bed);
    if (!IsStepped(bed) || Without(bed, part.known).Count() < bed.Count()) continue;
    part.Print("slot", part.FacesToFill(bed), WidthOf(bed));
    part.known.AddUniqueList(bed);
  }
}
