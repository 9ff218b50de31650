#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "../print.h"

// Ears for screws in the outline of a flange: nothing parts them from it but the hollow corners at their root.

namespace {

/// Where the outline of a flat face turns inwards, going around it: so do the walls below.
bool IsRoot(const MOD_COEDGE& edge, const FRUnitVector& up) {
  constexpr double kLeastTurn = 0.2;
  return (edge.previous().partner().start_norm() * edge.partner().end_norm()) % up < -kLeastTurn;
}

/// Edges of a flat face from one root to the next.
struct Ear {
  FRUnitVector up;
  std::vector<MOD_COEDGE> rim;

  FRPosition Start() const { return rim.front().start_pos(); }
  FRPosition End() const { return rim.back().end_pos(); }
  FRUnitVector Out() const { return normalise((End() - Start()) * up); }
  std::vector<FRPosition> Points() const {
    std::vector<FRPosition> points = PointsOn(rim);
    points.push_back(End());
    return points;
  }
  /// Up to the line between its roots.
  double Area() const {
    const std::vector<FRPosition> points = Points();
    double twice = 0;
    for (std::size_t i = 1; i < points.size(); ++i) twice += ((points[i - 1] - Start()) * (points[i] - Start())) % up;
    return twice / 2;
  }
  double Height() const {
    double height = 0;
    for (const FRPosition& point : Points()) height = std::max(height, (point - Start()) % Out());
    return height;
  }
};

std::vector<Ear> EarsOf(const MOD_FACE& flange) {
  const std::vector<MOD_COEDGE> border = OuterEdges(flange);
  const FRUnitVector up = flange.planar_normal();
  std::vector<Ear> ears;
  const auto first =
      std::find_if(border.begin(), border.end(), [&](const MOD_COEDGE& edge) { return IsRoot(edge, up); });
  if (first == border.end()) return ears;
  MOD_COEDGE edge = *first;
  do {
    if (IsRoot(edge, up)) ears.push_back({up, {}});
    ears.back().rim.push_back(edge);
    edge = edge.next();
  } while (edge != *first);
  return ears;
}

Faces WallsOf(const Ear& ear) {
  Faces walls;
  for (const MOD_COEDGE& edge : ear.rim) walls.AddUnique(edge.owner_face_partner());
  return walls;
}

/// From its mouth in the flange to the other side; none if it leads elsewhere.
Faces HoleBehind(const MOD_COEDGE& mouth, const Ear& ear) {
  Faces sides, hole;
  for (const MOD_COEDGE& edge : OuterEdges(WallsOf(ear))) sides.AddUnique(edge.owner_face_partner());
  hole.Append(mouth.owner_face_partner());
  for (int i = 0; i < hole.Count(); ++i) {
    const MOD_FACE face = hole[i];
    const bool isSeat = LiesAcross(ear.up, face);
    if (!isSeat && SideOfAxis(face) >= 0) return {};
    for (const MOD_COEDGE& edge : EdgesOf(face))
      if (!sides.Contains(edge.owner_face_partner())) hole.AddUnique(edge.owner_face_partner());
  }
  return hole;
}

/// The mouth of a round hole through the flange, with all of the rim around it.
std::optional<MOD_COEDGE> HoleIn(const Ear& ear, const MOD_FACE& flange) {
  for (const MOD_COEDGE& edge : EdgesOf(flange)) {
    FRPosition centre;
    FRUnitVector axis;
    double radius = 0;
    if (edge.loop().external() || !edge.edge().getAnalyticCircleParams(centre, axis, radius)) continue;
    if ((centre - ear.Start()) % ear.Out() < 0) continue;
    const auto isAround = [&](const MOD_COEDGE& rim) {
      return ((rim.mid_pos() - centre) * rim.mid_tangent()) % ear.up > radius;
    };
    if (AllOf(ear.rim, isAround)) return edge;
  }
  return {};
}

/// Higher than the flange, it stands on that, and is a boss as others are.
bool StandsOn(const MOD_COEDGE& foot, const FRUnitVector& up) {
  const MOD_FACE ground = foot.owner_face_partner();
  return IsHollowCorner(foot) && LiesAcross(up, ground);
}

/// The walls go straight down to the other side of the flange.
bool GoesThrough(const Ear& ear) {
  constexpr double kUpright = 0.02;
  MOD_FACE other;
  for (const MOD_COEDGE& edge : ear.rim) {
    const MOD_FACE wall = edge.owner_face_partner();
    if (IsHollowCorner(edge) || std::abs(edge.partner().mid_norm() % ear.up) > kUpright) return false;
    const std::vector<MOD_COEDGE> border = OuterEdges(wall);
    if (AnyOf(border, [&](const MOD_COEDGE& edge) { return StandsOn(edge, ear.up); })) return false;
    const auto foot = std::find_if(border.begin(), border.end(),
                                   [&](const MOD_COEDGE& foot) { return LooksTo(-ear.up, foot.owner_face_partner()); });
    if (foot == border.end()) return false;
    if (!other.isNULL() && foot->owner_face_partner() != other) return false;
    other = foot->owner_face_partner();
  }
  return true;
}

/// At its roots the flange goes on to both sides: that of an eye at the end of an arm leads back along the arm.
bool StandsOnFlange(const Ear& ear) {
  constexpr double kLeast = 0.3;
  return ear.rim.front().previous().partner().start_norm() % ear.Out() > kLeast &&
         ear.rim.back().next().partner().end_norm() % ear.Out() > kLeast;
}

/// As long as half as wide, and a small part of the flange.
bool StandsOut(const Ear& ear, const MOD_FACE& flange) {
  constexpr double kLeast = 0.4, kLargest = 0.25;
  return ear.Height() > kLeast * ear.Start().distance(ear.End()) &&
         LengthOf(ear.rim) < LengthOf(OuterEdges(flange)) / 2 && ear.Area() < kLargest * flange.area(1e-3);
}

/// The edge of the plate goes on in line with its foot. Where that ends in another hollow corner soon, it is the floor
/// of a notch beside a tooth.
bool IsEdgeOfPlate(const MOD_COEDGE& edge, const Ear& ear) {
  constexpr double kSquare = 0.1, kLeast = 0.5, kLeastBetween = 2;  // of the ear's width
  const double width = ear.Start().distance(ear.End());
  const bool isBetween = IsRoot(edge, ear.up) && IsRoot(edge.next(), ear.up);
  const FRVector way = edge.end_pos() - edge.start_pos();
  return std::abs(way % ear.Out()) < kSquare * way.len() && way.len() > (isBetween ? kLeastBetween : kLeast) * width;
}

/// The plate rises as high again beyond the gap beside it.
bool RisesToo(const MOD_COEDGE& far, const Ear& ear) {
  const FRVector way = far.end_pos() - far.start_pos();
  return std::abs(way % ear.Out()) > 0.99 * ear.Height();
}

/// Two cut-outs in the edge of the plate left it standing.
bool IsLeftBetweenGaps(const Ear& ear) {
  return RisesToo(ear.rim.front().previous().previous(), ear) && RisesToo(ear.rim.back().next().next(), ear);
}

/// Without a hole it is known by the straight edge of a thin plate.
bool StandsOnThinPlate(const Ear& ear, const MOD_FACE& plate) {
  constexpr double kMost = 0.4;  // of the outline
  const double thickness = ThicknessBehind(plate);
  return thickness > 0 && thickness < ear.Start().distance(ear.End()) && !IsLeftBetweenGaps(ear) &&
         LengthOf(ear.rim) < kMost * LengthOf(OuterEdges(plate)) && IsEdgeOfPlate(ear.rim.front().previous(), ear) &&
         IsEdgeOfPlate(ear.rim.back().next(), ear);
}

/// Of its tip, if that is all round.
double DiameterOf(const Faces& walls) {
  double diameter = 0;
  for (const MOD_FACE wall : walls) {
    if (wall.is_planar()) continue;
    if (diameter > 0 || SideOfAxis(wall) != 1) return 0;
    diameter = 2 * ConeOf(wall)->radius;
  }
  return diameter;
}

}  // namespace

void PrintEars(Part& part) {
  for (const MOD_FACE& flange : FacesOn(part.body)) {
    if (!flange.is_planar()) continue;
    for (const Ear& ear : EarsOf(flange)) {
      if (!StandsOut(ear, flange) || !StandsOnFlange(ear) || !GoesThrough(ear)) continue;
      const std::optional<MOD_COEDGE> mouth = HoleIn(ear, flange);
      if (!mouth && !StandsOnThinPlate(ear, flange)) continue;
      const Faces walls = WallsOf(ear), hole = mouth ? HoleBehind(*mouth, ear) : Faces();
      if (part.known.Contains(walls[0])) continue;  // from the other side
      part.known.AddUniqueList(walls);
      const double diameter = DiameterOf(walls);
      part.Print("boss", part.FacesToTakeOff(part.blends.WithCorners(walls, walls), hole),
                 diameter > 0 ? Word("diameters", diameter) : "");
    }
  }
}
