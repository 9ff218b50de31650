#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "../print.h"
#include "turned_faces.h"

// The cooling ribs of a cylinder, also of half a one, go around it in a row. On half a shell with flanges a single one
// is no less a rib: it leads over the shell from one flange to the other.

namespace {

/// Where a ring ends in a hollow corner.
struct Foot {
  MOD_FACE ground;
  double along, radius, length;
};

struct Ring {
  Faces faces;
  Axis axis;
  std::vector<Foot> feet;
  double top = 0;  // its largest radius
  bool isArch = false;

  double Width() const { return std::abs(feet[0].along - feet[1].along); }
};

/// Where the cylinder is cut lengthwise.
bool IsCut(const MOD_FACE& face, const Axis& axis) {
  return face.is_planar() && std::abs(face.planar_normal() % axis.direction) < 1e-5;
}

/// All that hangs together without a hollow corner; without faces if some of it doesn't go around the axis.
Ring RingAround(const MOD_FACE& seed, const Axis& axis) {
  Ring ring{{}, axis, {}};
  ring.faces.Append(seed);
  for (int i = 0; i < ring.faces.Count(); ++i) {
    const MOD_FACE face = ring.faces[i];
    ring.top = std::max(ring.top, axis.Radius(face.get_point_on_face()));
    for (const MOD_COEDGE& edge : EdgesOf(face)) {
      const MOD_FACE beyond = edge.owner_face_partner();
      ring.top = std::max(ring.top, axis.Radius(edge.mid_pos()));
      if (IsHollowCorner(edge) && IsCut(beyond, axis))
        ring.isArch = true;
      else if (IsHollowCorner(edge))
        ring.feet.push_back({beyond, axis.Along(edge.mid_pos()), axis.Radius(edge.mid_pos()), edge.edge().length()});
      else if (GoesAround(beyond, axis))
        ring.faces.AddUnique(beyond);
      else if (!IsCut(beyond, axis))
        return {};
    }
  }
  return ring;
}

/// Narrow, on the same round ground at both sides, and at least half a turn long, but for the flanges.
bool IsRib(const Ring& ring) {
  constexpr double kLowest = 0.3, kSame = 1e-3, kHalfTurn = 0.95 * FR_PI, kArch = 0.7 * FR_PI;
  if (ring.feet.size() != 2) return false;
  const Foot &a = ring.feet[0], &b = ring.feet[1];
  const auto isRound = [&](const MOD_FACE& ground) { return !ground.is_planar() && GoesAround(ground, ring.axis); };
  return std::abs(a.radius - b.radius) < kSame && isRound(a.ground) && isRound(b.ground) &&
         ring.top - a.radius > kLowest * ring.Width() && ring.Width() < a.radius &&
         std::min(a.length, b.length) > (ring.isArch ? kArch : kHalfTurn) * a.radius;
}

bool AreAlike(const Ring& a, const Ring& b) {
  constexpr double kSame = 0.01;
  return GoesAround(a.feet[0].ground, b.axis) && std::abs(a.Width() - b.Width()) < kSame * a.Width() &&
         std::abs(a.feet[0].radius - b.feet[0].radius) < kSame * a.Width();
}

/// The cylinder goes on beyond the row: what grooves left of it has no more ground at its ends.
bool StandOnCylinder(const std::vector<Ring>& row) {
  constexpr double kWider = 1.5;
  double narrowest = 1e99, widest = 0;
  for (const Ring& ring : row)
    for (const Foot& foot : ring.feet) {
      const double area = foot.ground.area(1e-3);
      narrowest = std::min(narrowest, area);
      widest = std::max(widest, area);
    }
  return widest > kWider * narrowest;
}

std::vector<Ring> RingsOn(const MOD_BODY& body) {
  std::vector<Ring> rings;
  Faces known;
  for (const MOD_FACE& face : FacesOn(body)) {
    Axis axis;
    if (face.is_planar() || known.Contains(face) || !FindAxis(face, axis)) continue;
    const Ring ring = RingAround(face, axis);
    known.AddUniqueList(ring.faces);
    if (IsRib(ring)) rings.push_back(ring);
  }
  return rings;
}

}  // namespace

void PrintRingRibs(Part& part) {
  constexpr std::size_t kRow = 3;
  std::vector<Ring> rings = RingsOn(part.body);
  while (!rings.empty()) {
    const auto others = std::partition(std::next(rings.begin()), rings.end(),
                                       [first = rings.front()](const Ring& ring) { return AreAlike(ring, first); });
    const std::vector<Ring> row(rings.begin(), others);
    rings.erase(rings.begin(), others);
    if (!row.front().isArch && (row.size() < kRow || !StandOnCylinder(row))) continue;
    for (const Ring& ring : row) {
      part.Print("rib", part.FacesToTakeOff(ring.faces), Word("width", ring.Width()));
      if (ring.isArch) part.known.AddUniqueList(ring.faces);
      for (const Foot& foot : ring.feet) part.known.AddUnique(foot.ground);
    }
  }
}
