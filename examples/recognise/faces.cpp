#include "faces.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kSameWay = 0.999;  // cosine

/// From the one farthest from the middle: where the points begin says nothing.
double FromEndToEnd(const std::vector<FRPosition>& points) {
  FRVector sum;
  for (const FRPosition& point : points) sum += point - FRPosition();
  FRPosition end = FRPosition() + sum / std::max<double>(1, points.size());
  double length = 0;
  for (bool isLonger = true; isLonger;) {
    const auto farthest = std::max_element(points.begin(), points.end(), [&](const FRPosition& a, const FRPosition& b) {
      return end.distance(a) < end.distance(b);
    });
    isLonger = farthest != points.end() && end.distance(*farthest) > length + FR_RESABS;
    if (isLonger) length = end.distance(*farthest), end = *farthest;
  }
  return length;
}

/// As where a round was drawn for a wall that leans a little since: nobody sees a corner there.
bool IsNearlySmooth(const MOD_COEDGE& coedge) {
  constexpr double kLeast = 0.05;  // radians
  return (coedge.mid_norm() * coedge.partner().mid_norm()).len() < kLeast;
}

template <typename Edges>
std::vector<MOD_COEDGE> OfAll(const Faces& faces, const Edges& edgesOf) {
  std::vector<MOD_COEDGE> all;
  for (const MOD_FACE face : faces) {
    const std::vector<MOD_COEDGE> own = edgesOf(face);
    all.insert(all.end(), own.begin(), own.end());
  }
  return all;
}

}  // namespace

std::vector<MOD_FACE> FacesOn(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  return {faces.begin(), faces.end()};
}

double VolumeOf(const MOD_BODY& body) {
  double volume = 0;
  body.volume(volume);
  return volume;
}

double LengthOf(const MOD_BODY& body) {
  MODENT_LIST edges;
  body.all_edges(edges);
  std::vector<FRPosition> points;
  for (const MOD_EDGE edge : edges) points.insert(points.end(), {edge.start_pos(), edge.mid_pos()});
  return FromEndToEnd(points);
}

bool Remove(const FRBODY& body, const Faces& feature, FRVolumeType type) {
  FRVolumeFeature volume(feature, {}, type);
  return FRSuppressor().DeleteFaces(body, &volume, FRDeleteFacesControls());
}

Faces Without(const Faces& faces, const Faces& others) {
  return Those(faces, [&](const MOD_FACE& face) { return !others.Contains(face); });
}

double AreaOf(const Faces& faces) {
  double area = 0;
  for (const MOD_FACE face : faces) area += face.area(1e-3);
  return area;
}

bool IsFlat(const MOD_FACE& face) {
  return face.is_planar();
}

bool AreParallel(const FRUnitVector& a, const FRUnitVector& b) {
  return std::abs(a % b) > kSameWay;
}

bool LooksTo(const FRVector& way, const MOD_FACE& face) {
  return face.is_planar() && face.planar_normal() % way > kSameWay;
}

bool LiesAcross(const FRVector& axis, const MOD_FACE& face) {
  return LooksTo(axis, face) || LooksTo(-axis, face);
}

/// The first of those that only rounding tells apart: it differs with the way the part lies.
MOD_FACE LargestFace(const Faces& faces) {
  return *std::max_element(faces.begin(), faces.end(), [](const MOD_FACE& a, const MOD_FACE& b) {
    return a.area(1e-3) < b.area(1e-3) * (1 - FR_RESABS);
  });
}

std::vector<MOD_COEDGE> EdgesOf(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  return {coedges.begin(), coedges.end()};
}

std::vector<MOD_COEDGE> OuterEdges(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.all_coedges(&coedges, nullptr);
  return {coedges.begin(), coedges.end()};
}

std::vector<MOD_COEDGE> EdgesOf(const Faces& faces) {
  return OfAll(faces, [](const MOD_FACE& face) { return EdgesOf(face); });
}

std::vector<MOD_COEDGE> OuterEdges(const Faces& faces) {
  return OfAll(faces, [](const MOD_FACE& face) { return OuterEdges(face); });
}

bool IsSharpEdge(const MOD_COEDGE& coedge) {
  return coedge.edge_mid_convexity() == mil_ed_convexity::convex;
}

bool IsSharpCorner(const MOD_COEDGE& coedge) {
  return coedge.edge_mid_convexity() == mil_ed_convexity::concave;
}

bool IsHollowCorner(const MOD_COEDGE& coedge) {
  const mil_ed_convexity convexity = coedge.edge_mid_convexity();
  if (convexity == mil_ed_convexity::smoothConcave) return true;
  return convexity == mil_ed_convexity::concave && !IsNearlySmooth(coedge);
}

std::vector<FRPosition> PointsOn(const std::vector<MOD_COEDGE>& edges) {
  std::vector<FRPosition> points;
  for (const MOD_COEDGE& edge : edges) points.insert(points.end(), {edge.start_pos(), edge.mid_pos()});
  return points;
}

std::vector<FRPosition> PointsAround(const MOD_FACE& face) {
  return PointsOn(OuterEdges(face));
}

std::vector<FRPosition> PointsAround(const Faces& faces) {
  return PointsOn(OuterEdges(faces));
}

double ExtentOf(const std::vector<FRPosition>& points, const FRVector& way) {
  const auto [first, last] = std::minmax_element(
      points.begin(), points.end(), [&](const FRPosition& a, const FRPosition& b) { return (b - a) % way > 0; });
  return points.empty() ? 0 : (*last - *first) % way;
}

double LengthOf(const MOD_FACE& face) {
  return FromEndToEnd(PointsAround(face));
}

double LengthOf(const std::vector<MOD_COEDGE>& edges) {
  double length = 0;
  for (const MOD_COEDGE& edge : edges) length += edge.edge().length();
  return length;
}

bool AreInOnePlane(const MOD_FACE& a, const MOD_FACE& b) {
  return b.is_planar() && LooksTo(b.planar_normal(), a) && a.geometry_is_same(b);
}

bool HasBehind(const MOD_FACE& face, const MOD_FACE& other) {
  constexpr double kRoughness = 0.01;  // millimetres
  if (!face.is_planar()) return false;
  const std::vector<FRPosition> border = PointsAround(other);
  return std::any_of(border.begin(), border.end(), [&, root = face.get_point_on_face()](const FRPosition& point) {
    return (point - root) % face.planar_normal() < -kRoughness;
  });
}

bool Bulges(const MOD_FACE& face) {
  const FRPosition middle = face.get_point_on_face();
  const FRUnitVector out = face.normal(middle);
  const std::vector<MOD_COEDGE> coedges = OuterEdges(face);
  return std::none_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
    return (coedge.start_pos() - middle) % out > -1e-3 && (coedge.mid_pos() - middle) % out > -1e-3;
  });
}

std::optional<Cone> ConeOf(const MOD_FACE& wall) {
  Cone cone;
  if (!wall.GetSimplifiedConeParams(cone.root, cone.radius, cone.halfAngle, cone.axis)) return {};
  return cone;
}

bool AreAroundOneAxis(const Cone& a, const Cone& b) {
  return AreParallel(a.axis, b.axis) && ((b.root - a.root) * a.axis).len() < FR_KERN_RESABS;
}

int SideOfAxis(const MOD_FACE& wall) {
  constexpr double kShoulder = 0.1;  // cosine; what is flatter looks along its axis
  const std::optional<Cone> cone = ConeOf(wall);
  if (!cone) return 0;
  const FRPosition point = wall.get_point_on_face();
  const FRVector way = point - cone->root;
  const double outwards = normalise(way - (way % cone->axis) * cone->axis) % wall.normal(point);
  if (std::abs(outwards) < kShoulder) return 0;
  return outwards > 0 ? 1 : -1;
}
