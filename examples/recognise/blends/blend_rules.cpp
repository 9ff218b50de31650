#include "blend_rules.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "../rooms.h"
#include "fillet_rules.h"

namespace {

double LengthOf(const AFREntList<FRCOEDGE>& edges) {
  double length = 0;
  for (const MOD_COEDGE edge : edges) length += edge.length();
  return length;
}

/// How much of a part lies along each direction and in each plane.
class FlatFaces {
 public:
  FlatFaces(const MOD_BODY& body, const Faces& chamfers) {
    MODENT_LIST faces;
    body.all_faces(faces);
    for (const MOD_FACE face : faces) {
      if (!face.is_planar()) continue;
      const double area = face.area(1e-3);
      m_area += area;
      m_alongDirection[DirectionOf(face)] += area;
      double& largest = m_largestInPlane[PlaneOf(face)];
      if (!chamfers.Contains(face)) largest = std::max(largest, area);
    }
  }
  double Area() const { return m_area; }
  double AlongDirectionOf(const MOD_FACE& face) const { return m_alongDirection.at(DirectionOf(face)); }
  /// Of the faces that are no chamfers.
  double LargestInPlaneOf(const MOD_FACE& face) const { return m_largestInPlane.at(PlaneOf(face)); }

 private:
  using Direction = std::array<long, 3>;
  using Plane = std::array<long, 4>;

  static Plane PlaneOf(const MOD_FACE& face) {
    constexpr double kSteps = 1000;  // finer than any slope or offset that is meant
    FRPosition root;
    FRUnitVector normal;
    face.get_analytic_plane_params(root, normal);
    normal = face.planar_normal();
    const double offset = normal % (root - FRPosition());
    return {std::lround(kSteps * normal.x()), std::lround(kSteps * normal.y()), std::lround(kSteps * normal.z()),
            std::lround(kSteps * offset)};
  }
  /// The same for opposite normals.
  static Direction DirectionOf(const MOD_FACE& face) {
    const Plane plane = PlaneOf(face);
    return std::max(Direction{plane[0], plane[1], plane[2]}, Direction{-plane[0], -plane[1], -plane[2]});
  }

  double m_area = 0;
  std::map<Direction, double> m_alongDirection;
  std::map<Plane, double> m_largestInPlane;
};

constexpr double kFarLarger = 4;  // in area

bool IsFarLarger(const MOD_FACE& face, const MOD_FACE& than) {
  return face.area(1e-3) > kFarLarger * than.area(1e-3);
}

/// A narrow face on an outer edge, no sharper than most, of two sides.
bool BevelsLargeSides(const CflFeature& feature, const Faces& supports) {
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  const double turn = chamfer ? chamfer->GetAngle1() + chamfer->GetAngle2() : 0;  // negative on an inner edge
  return turn > 0 && turn < CflChamferControls().GetMaxAngle() && AllOf(supports, [&](const MOD_FACE& support) {
           return support.is_planar() && IsFarLarger(support, feature.GetFeatureData()->GetFace());
         });
}

/// Between two slopes a wall looks like a chamfer, and they like its supports. But more of the part lies along a wall
/// than along what slants away from it.
bool IsWallBetweenSlopes(const CflFeature& feature, const FlatFaces& part) {
  const Faces supports = SupportsOf(feature);
  if (BevelsLargeSides(feature, supports)) return false;  // along others by chance
  const double own = part.AlongDirectionOf(feature.GetFeatureData()->GetFace()) * (1 - 1e-6);
  return supports.Count() > 0 && AllOf(supports, [&](const MOD_FACE& support) {
           return !support.is_planar() || part.AlongDirectionOf(support) < own;
         });
}

/// What fills an inner edge, leans to one side and is larger than a face beside it is a ramp.
bool IsRamp(const CflFeature& feature) {
  constexpr double kLeaning = 1.5;
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  if (!chamfer || chamfer->GetAngleType() != CflAngleType::Concave) return false;
  const auto [flat, steep] = std::minmax({std::abs(chamfer->GetAngle1()), std::abs(chamfer->GetAngle2())});
  const Faces supports = SupportsOf(feature);
  const double area = MOD_FACE(feature.GetFeatureData()->GetFace()).area(1e-3);
  return steep > kLeaning * flat && AnyOf(supports, [&](const MOD_FACE& support) { return support.area(1e-3) < area; });
}

/// What fills an inner edge and is far wider than the edge is long holds up a wall: a rib.
bool IsSlopeOfRib(const CflFeature& feature) {
  constexpr double kLong = 0.5;
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  if (!chamfer || chamfer->GetAngleType() != CflAngleType::Concave) return false;
  const double width = chamfer->GetWidth();
  return MOD_FACE(feature.GetFeatureData()->GetFace()).area(1e-3) < kLong * width * width;
}

/// A corner in the outline of something flat, such as a raised sign or a film, is far wider than the edge is long.
bool IsOutlineOfFilm(const CflFeature& feature) {
  constexpr double kShortest = 0.1;
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  if (!chamfer) return false;
  const double width = chamfer->GetWidth();
  return MOD_FACE(feature.GetFeatureData()->GetFace()).area(1e-3) < kShortest * width * width;
}

/// The gap between a wall and that across its floor; 0 if there is none.
double GapBeside(const MOD_FACE& wall) {
  double gap = 0;
  for (const MOD_COEDGE& foot : OuterEdges(wall)) {
    if (!IsHollowCorner(foot)) continue;
    for (const MOD_COEDGE& coedge : OuterEdges(foot.owner_face_partner())) {
      const MOD_FACE other = coedge.owner_face_partner();
      if (other == wall || !IsHollowCorner(coedge) || !LookAtEachOther(wall, other)) continue;
      const FRPosition from = wall.get_point_on_face();
      gap = std::max(gap, from.distance(other.get_closest_point(from)));
    }
  }
  return gap;
}

/// Much wider than the slot that it leads to, which only gives room for an edge at the bottom of the vee.
bool IsSideOfVee(const CflFeature& feature) {
  constexpr double kMuchWider = 1.95;
  const MOD_FACE face = feature.GetFeatureData()->GetFace();
  if (feature.GetGeom()->GetAngleType() != CflAngleType::Convex) return false;
  const double length = LengthOf(face), width = face.area(1e-3) / length;
  return AnyOf(OuterEdges(face), [&](const MOD_COEDGE& coedge) {
    if (coedge.edge().length() < length / 2 || IsHollowCorner(coedge)) return false;
    const double gap = GapBeside(coedge.owner_face_partner());
    return gap > 0 && kMuchWider * gap < width;
  });
}

/// It is a bevel then, however wide it is.
bool IsEven(const CflEdgeChamfer& chamfer) {
  return std::abs(std::abs(chamfer.GetAngle1()) - FR_PI / 4) < FR_RESANG &&
         std::abs(std::abs(chamfer.GetAngle2()) - FR_PI / 4) < FR_RESANG;
}

bool IsWideSlope(const CflFeature& feature, double partLength) {
  constexpr double kWidest = 0.175;  // of the part's length
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  return chamfer && chamfer->GetWidth() > kWidest * partLength && !IsEven(*chamfer);
}

/// It reaches beyond the strip between what it leans on: one of many slanted sides. Where other bevels take nearly all
/// that it leans on, nobody can tell.
bool IsNoStrip(const CflFeature& feature) {
  constexpr double kBeyond = 1.4;
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  const MOD_FACE face = feature.GetFeatureData()->GetFace();
  if (!chamfer || !face.is_planar() || IsEven(*chamfer)) return false;
  const CflFeatureData& place = *feature.GetFeatureData();
  const double longest = std::max(LengthOf(place.GetSpringCoedges1()), LengthOf(place.GetSpringCoedges2()));
  return longest > chamfer->GetWidth() / 2 && face.area(1e-3) > kBeyond * longest * chamfer->GetWidth();
}

/// From one of its edges.
double WidthBeyond(const MOD_COEDGE& edge) {
  const FRPosition start = edge.start_pos();
  const FRUnitVector way = normalise(edge.end_pos() - start);
  double width = 0;
  for (const FRPosition& point : PointsAround(edge.owner_face()))
    width = std::max(width, ((point - start) * way).len());
  return width;
}

/// Each side of a hexagon bevels the corner of the two beside it, but is as wide as they are.
bool IsSideOfPolygon(const CflFeature& feature) {
  constexpr double kRoughly = 0.01;
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  if (!chamfer || chamfer->GetAngleType() != CflAngleType::Convex || IsEven(*chamfer)) return false;
  const auto isAsWide = [&](const MOD_COEDGE& spring) {
    const MOD_FACE support = spring.owner_face_partner();
    return support.is_planar() && std::abs(WidthBeyond(spring.partner()) / chamfer->GetWidth() - 1) < kRoughly;
  };
  const CflFeatureData& place = *feature.GetFeatureData();
  return AnyOf(place.GetSpringCoedges1(), isAsWide) && AnyOf(place.GetSpringCoedges2(), isAsWide);
}

/// The faces from which a chamfer on an outer edge turns less.
Faces FlatterSide(const CflFeature& feature, const CflEdgeChamfer& chamfer) {
  const CflFeatureData& place = *feature.GetFeatureData();
  return chamfer.GetAngle1() < chamfer.GetAngle2() ? place.GetSpringFaces1() : place.GetSpringFaces2();
}

/// The wall of a moulded part leans a little. Away from it may lie no more than the band where two halves of the mould
/// meet. Where the wall is one of the sides that make the part's shape, it may lean more, and the band be wider.
bool IsDraftedWall(const CflFeature& feature, const FlatFaces& part) {
  constexpr double kDraft = 0.25, kMost = 0.45;  // radians
  constexpr double kSide = 0.015;                // of all flat faces
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  if (!chamfer || chamfer->GetAngleType() == CflAngleType::Concave) return false;
  const MOD_FACE wall = feature.GetFeatureData()->GetFace();
  const bool isSide = wall.is_planar() && wall.area(1e-3) > kSide * part.Area();
  const Faces band = FlatterSide(feature, *chamfer);
  return std::min(chamfer->GetAngle1(), chamfer->GetAngle2()) < (isSide ? kMost : kDraft) && band.Count() > 0 &&
         AllOf(band, [&](const MOD_FACE& face) {
           return isSide ? !IsFarLarger(face, wall) : wall.area(1e-3) > face.area(1e-3);
         });
}

/// Both end at the same face.
bool GoesOnAsLarger(const MOD_FACE& face, const Faces& supports) {
  MODENT_LIST around;
  face.get_adjacent_faces(around);
  return AnyOf(around, [&](const MOD_FACE& end) {
    MODENT_LIST others;
    if (!supports.Contains(end)) end.get_adjacent_faces(others);
    return AnyOf(others, [&](const MOD_FACE& other) {
      return other.geometry_is_same(face) && other.area(1e-3) > face.area(1e-3);
    });
  });
}

/// A slope that others cut apart leaves pieces as narrow as chamfers.
bool IsPieceOfSlope(const CflFeature& feature, const FlatFaces& part) {
  const MOD_FACE face = feature.GetFeatureData()->GetFace();
  const double largest = part.LargestInPlaneOf(face), area = face.area(1e-3);
  return largest > kFarLarger * area || (largest > area && GoesOnAsLarger(face, SupportsOf(feature)));
}

/// What bevels only a part of an edge leaves a triangle for a floor where it stops, between itself and its supports: a
/// corner has been cut out.
bool StopsOnFloor(const CflFeature& feature) {
  const MOD_FACE face = feature.GetFeatureData()->GetFace();
  const Faces supports = SupportsOf(feature);
  return AnyOf(OuterEdges(face), [&](const MOD_COEDGE& coedge) {
    const MOD_FACE floor = coedge.owner_face_partner();
    const std::vector<MOD_COEDGE> around = OuterEdges(floor);
    const auto leadsToSupport = [&](const MOD_COEDGE& side) {
      return side.owner_face_partner() == face || supports.Contains(side.owner_face_partner());
    };
    return around.size() == 3 && IsSharpCorner(coedge) && floor.is_planar() && AllOf(around, leadsToSupport) &&
           std::abs(face.planar_normal() % floor.planar_normal()) < 1e-3;
  });
}

/// The walls of a nut's seat turn as chamfers on sharp edges do, but inwards.
bool IsWallOfPolygon(const CflFeature& feature) {
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  return chamfer && chamfer->GetAngleType() == CflAngleType::Concave &&
         std::abs(chamfer->GetAngle1()) + std::abs(chamfer->GetAngle2()) > CflChamferControls().GetMaxAngle();
}

/// Between such walls the floor looks like the corner of chamfers.
bool IsFloorOfPolygon(const CflFeature& feature, const Faces& walls) {
  return feature.GetTopolType() == CflTopolType::Vertex &&
         AnyOf(feature.GetFeatureData()->GetCrossFaces(), [&](const FRFACE& end) { return walls.Contains(end); });
}

/// A bevel on a round edge is a cone. What goes straight around between two cones is the crest or root of a thread.
bool IsCylinder(const MOD_FACE& face) {
  FRPosition root;
  FRUnitVector axis;
  double radius, halfAngle = 0;
  return face.get_analytic_cyl_params(root, radius, halfAngle, axis) && std::abs(halfAngle) < FR_RESANG;
}

}  // namespace

void DropFalseBlends(const FRBODY& body, AFRList<CflFeature*>& features) {
  Faces chamfers, polygonWalls;
  for (const CflFeature* feature : features) {
    const FRFACE face = feature->GetFeatureData()->GetFace();
    if (feature->GetType() == CflFeatureType::Chamfer) chamfers.Append(face);
    if (IsWallOfPolygon(*feature)) polygonWalls.Append(face);
  }
  const FlatFaces part(body, chamfers);
  const double length = LengthOf(MOD_BODY(body));
  const auto isFalse = [&](const CflFeature& feature) {
    const MOD_FACE face = feature.GetFeatureData()->GetFace();
    if (IsFalseFillet(feature)) return true;
    if (IsRamp(feature) || IsSlopeOfRib(feature) || IsOutlineOfFilm(feature) || IsDraftedWall(feature, part) ||
        IsWideSlope(feature, length))
      return true;
    if (!chamfers.Contains(face)) return false;
    if (!face.is_planar()) return IsCylinder(face);
    if (IsSideOfVee(feature) || IsNoStrip(feature) || IsSideOfPolygon(feature)) return true;
    return polygonWalls.Contains(face) || IsFloorOfPolygon(feature, polygonWalls) ||
           IsWallBetweenSlopes(feature, part) || IsPieceOfSlope(feature, part) || StopsOnFloor(feature);
  };
  AFRList<CflFeature*> good, bad;
  for (CflFeature* feature : features) (isFalse(*feature) ? bad : good).Append(feature);
  features = good;
  CflDeleteFeatures(bad);
}
