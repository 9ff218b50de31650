#include <algorithm>
#include <cmath>

#include "../print.h"
#include "fr/interactive.h"
#include "fr/topology.h"
#include "turned_faces.h"

namespace {

constexpr double kMostlyAround = 1.2 * FR_PI;

bool AreEqual(double a, double b) {
  return std::abs(a - b) < 1e-5;
}

/// The faces that hang together in hollow corners, those inside a ring too; none if one of them doesn't go around the
/// axis. The first that doesn't ends the search: the ground of many bosses has thousands.
Faces ChannelAround(const MOD_FACE& seed, const Axis& axis) {
  Faces channel;
  channel.Append(seed);
  for (int i = 0; i < channel.Count(); ++i)
    for (MOD_LOOP loop = MOD_FACE(channel[i]).loop(); !loop.isNULL(); loop = loop.next()) {
      MOD_COEDGE coedge = loop.start();
      do {
        const MOD_FACE beyond = coedge.owner_face_partner();
        if (IsHollowCorner(coedge) && !channel.Contains(beyond)) {
          if (!GoesAround(beyond, axis)) return {};
          channel.Append(beyond);
        }
        coedge = coedge.next();
      } while (coedge != loop.start());
    }
  return channel;
}

struct Rim {
  MOD_FACE beyond;
  double along, radius, angle;
};

/// The circles around the axis with which the faces of a channel end.
std::vector<Rim> RimsOf(const Faces& channel, const Axis& axis) {
  std::vector<Rim> rims;
  for (const MOD_FACE face : channel) {
    for (const MOD_COEDGE& coedge : EdgesOf(face)) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      const FRPosition start = coedge.start_pos(), middle = coedge.mid_pos();
      const double radius = axis.Radius(middle);
      const Rim rim{beyond, axis.Along(middle), radius, coedge.edge().length() / radius};
      const bool isCircle = AreEqual(axis.Along(start), rim.along) && AreEqual(axis.Radius(start), rim.radius);
      if (isCircle && GoesAround(beyond, axis)) rims.push_back(rim);
    }
  }
  return rims;
}

/// What lies in half a bore is no ring. A keyway may cut one.
bool GoesMostlyAround(const Rim& rim, const std::vector<Rim>& rims) {
  double angle = 0;
  for (const Rim& piece : rims)
    if (AreEqual(piece.along, rim.along) && AreEqual(piece.radius, rim.radius)) angle += piece.angle;
  return angle > kMostlyAround;
}

/// What lies between the two rims with which a ring comes out in the surface it was cut into.
struct Mouth {
  double along = 0, across = 0;

  double Width() const { return std::hypot(along, across); }
};

/// The widest; none if it is no ring, or wider than what it goes around. The gap of a fork has round rims, but its
/// bottom lies on one side of the axis.
Mouth MouthOf(const Faces& channel, const Axis& axis) {
  std::vector<Rim> corners = RimsOf(channel, axis);
  const auto firstRim = std::partition(corners.begin(), corners.end(),
                                       [&](const Rim& circle) { return channel.Contains(circle.beyond); });
  const std::vector<Rim> rims(firstRim, corners.end());
  corners.erase(firstRim, corners.end());
  if (!AllOf(corners, [&](const Rim& corner) { return GoesMostlyAround(corner, corners); })) return {};
  Mouth widest;
  for (const Rim& inner : rims) {
    if (!GoesMostlyAround(inner, rims)) continue;
    for (const Rim& outer : rims) {
      const Mouth mouth{std::abs(inner.along - outer.along), outer.radius - inner.radius};
      const bool isNarrow = mouth.across < inner.radius && mouth.along < 2 * inner.radius;
      if (mouth.across > -FR_RESABS && isNarrow && mouth.Width() > widest.Width() &&
          inner.beyond.geometry_is_same(outer.beyond))
        widest = mouth;
    }
  }
  return widest;
}

/// Away from the axis or towards it: the wall of a bore doesn't.
bool LeadsOut(const MOD_FACE& side, const Axis& axis) {
  const std::vector<MOD_COEDGE> border = EdgesOf(side);
  const double radius = axis.Radius(side.get_point_on_face());
  return AnyOf(border,
               [&](const MOD_COEDGE& edge) { return std::abs(axis.Radius(edge.mid_pos()) - radius) > FR_KERN_RESABS; });
}

/// A flat side goes up to another circle around the axis, or most of one: not to the edge of a square plate. That of a
/// bead is round itself.
bool IsShoulder(const MOD_FACE& side, const MOD_FACE& bottom, const Axis& axis) {
  constexpr double kLowest = 0.05;  // millimetres; what printers need to bridge a seat is less
  if (!side.is_planar() && !ConeOf(side)) return side.num_loops() == 2;
  const double ground = axis.Radius(bottom.get_point_on_face());
  double angle = 0;
  for (const MOD_COEDGE& edge : EdgesOf(side)) {
    FRPosition centre;
    FRUnitVector direction;
    double radius = 0;
    if (edge.owner_face_partner() != bottom && edge.edge().getAnalyticCircleParams(centre, direction, radius) &&
        std::abs(radius - ground) > kLowest && AreEqual(axis.Radius(centre), 0) &&
        AreEqual(std::abs(direction % axis.direction), 1))
      angle += edge.edge().length() / radius;
  }
  return angle > kMostlyAround;
}

/// The round bottom of a groove meets a ring at each end, in a corner, and itself all around. Only one of these may end
/// elsewhere. A keyway may cut them.
bool IsGrooveBottom(const MOD_FACE& face, const Axis& axis) {
  int corners = 0;
  double angle = 0;
  bool hasShoulder = false, isCut = false;
  for (const MOD_COEDGE& coedge : OuterEdges(face)) {
    const MOD_FACE beyond = coedge.owner_face_partner();
    if (!IsSharpCorner(coedge)) {
      isCut = isCut || !FREdgeUtil::IsSmooth(coedge.edge()) || !GoesAround(beyond, axis);
      continue;
    }
    const bool isShoulder = IsShoulder(beyond, face, axis);
    if (!beyond.is_planar() && !GoesAround(beyond, axis)) return false;  // the neck of a branch stands on a pipe
    if (!LeadsOut(beyond, axis) || (beyond.num_loops() < 2 && !isShoulder)) return false;
    hasShoulder = hasShoulder || isShoulder;
    angle += coedge.edge().length() / axis.Radius(coedge.mid_pos());
    ++corners;
  }
  return corners >= 2 && hasShoulder && (!isCut || angle > 2 * kMostlyAround) && !face.is_planar();
}

struct Groove {
  Faces faces;
  double width = 0;
};

/// The other wall of a ring that goes around something in a bore: both sides stand on it too.
Faces WallsAcross(const MOD_FACE& bottom, const Faces& sides) {
  Faces across;
  for (const MOD_COEDGE& edge : EdgesOf(sides)) {
    const MOD_FACE wall = edge.owner_face_partner();
    const bool isOther = wall != bottom && IsHollowCorner(edge) && SideOfAxis(wall) == -SideOfAxis(bottom);
    if (isOther && AllOf(sides, [&](const MOD_FACE& side) { return !side.find_common_coedge(wall).isNULL(); }))
      across.AddUnique(wall);
  }
  return across;
}

/// Also where it lies at a shoulder, so that its sides are of different height.
Groove GrooveOver(const MOD_FACE& bottom, const FRUnitVector& axis) {
  FRPosition end1, end2;
  double radius1 = 0, radius2 = 0;
  InterAFRUtils::GetAxialExtentsOfSplitHoleFaces(bottom, axis, end1, end2, radius1, radius2);
  const double width = end1.distance(end2);
  if (width > 2 * radius1) return {};  // the neck of a shaft
  Groove groove{{}, width};
  groove.faces.Append(bottom);
  for (const MOD_COEDGE& edge : OuterEdges(bottom))
    if (IsHollowCorner(edge) || FREdgeUtil::IsSmooth(edge.edge())) groove.faces.AddUnique(edge.owner_face_partner());
  groove.faces.AddUniqueList(WallsAcross(bottom, Without(groove.faces, Faces().Append(bottom))));
  return groove;
}

/// A ring of whatever profile, around something round or in a flat face.
Groove RingThrough(const MOD_FACE& face, const Axis& axis) {
  const Faces channel = ChannelAround(face, axis);
  const double width = MouthOf(channel, axis).Width();
  return width > FR_RESABS ? Groove{channel, width} : Groove();
}

/// A ring pressed into a can: one face with round edges, which have been removed.
Groove WaistAt(const MOD_FACE& face, const Axis& axis, const Blends& blends) {
  Faces waist;
  waist.Append(face);
  const std::vector<MOD_COEDGE> rims = OuterEdges(face);
  const double middle = axis.Radius(face.get_point_on_face()), width = MouthOf(waist, axis).Width();
  const bool isThinner =
      AllOf(rims, [&](const MOD_COEDGE& coedge) { return axis.Radius(coedge.start_pos()) > middle + FR_RESABS; });
  return isThinner && width > FR_RESABS ? Groove{waist.AddUniqueList(blends.RoundsOn(face)), width} : Groove();
}

Groove GrooveAt(const MOD_FACE& face, const Axis& axis, const Blends& blends) {
  if (IsGrooveBottom(face, axis)) return GrooveOver(face, axis.direction);
  const Groove ring = RingThrough(face, axis);
  return ring.faces.Count() > 0 ? ring : WaistAt(face, axis, blends);
}

}  // namespace

bool IsSideOfFlatRing(const MOD_FACE& face) {
  Axis axis;
  if (face.is_planar() || !FindAxis(face, axis)) return false;
  const Groove ring = RingThrough(face, axis);
  return ring.width > 0 && AreEqual(MouthOf(ring.faces, axis).along, 0);
}

void PrintGrooves(Part& part) {
  Faces known;
  for (const MOD_FACE& face : FacesOn(part.body)) {
    Axis axis;
    if (face.is_planar() || known.Contains(face) || !FindAxis(face, axis)) continue;
    const Groove groove = GrooveAt(face, axis, part.blends);
    if (groove.faces.Count() == 0) continue;
    known.AddUniqueList(groove.faces);
    part.Print("groove", part.FacesToFill(groove.faces), Word("width", groove.width) + Word("axis", axis.direction));
  }
  part.known.AddUniqueList(known);
}
