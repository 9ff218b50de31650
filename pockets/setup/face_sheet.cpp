/*
 * Sorts out which faces can be seen along a plane's direction and measures each one against that
 * plane. MakeFaceSheet takes a single face through the steps: IsCandidateFace drops walls and
 * planes that turn away, then samples of the normals drop curved faces that nowhere turn towards
 * the direction. What is left gets its depth and its box on the plane. RankFaceSheets works later,
 * on the finished list, and relies on the border sense and depth stored here.
 */
#include "pockets/setup/face_sheet.h"

#include <algorithm>

// Which faces can show from a reference plane, and how each falls on it.

namespace {

/// Gathers where normals point.
class Senses {
 public:
  explicit Senses(const FRUnitVector& direction) : m_direction(direction) {}

  void Add(const FRUnitVector& normal) {
    const double along = normal % m_direction;
    m_towards |= along > FR_RESABS;
    m_away |= along < -FR_RESABS;
  }

  McPocketNormalSense Get() const {
    // Normals square to the direction set neither flag, so a face with only such samples, or with
    // none, counts as Away.
    if (!m_towards) return McPocketNormalSense::Away;
    return m_away ? McPocketNormalSense::Both : McPocketNormalSense::Towards;
  }

 private:
  FRUnitVector m_direction;
  bool m_towards = false, m_away = false;
};

bool RunsAlong(const FRUnitVector& axis, const FRUnitVector& direction) {
  // The sign of the axis doesn't matter. The tolerance is on the cosine, so the angle may reach
  // about the square root of twice FR_RESABS.
  return std::fabs(axis % direction) > 1 - FR_RESABS;
}

/// Whether a curved face is a wall: a cylinder or an extrusion along the direction.
bool IsStraightWall(const MOD_FACE& face, MILSurfaceType kind, const FRUnitVector& direction) {
  FRPosition root;
  FRUnitVector axis;
  // A taper of 1 stands for "no wall": kinds other than cone and extrusion leave it untouched and
  // fail the test below.
  double radius = 0, taper = 1;
  if (kind == MILSurfaceType::cone) face.GetSimplifiedConeParams(root, radius, taper, axis);
  if (kind == MILSurfaceType::extrusion) face.GetSimplifiedExtrudeParams(axis, taper);
  return std::fabs(taper) < FR_RESABS && RunsAlong(axis, direction);
}

/// How near the face comes to the plane. Boxes are tight, so they tell as soon as the direction is
/// one of their axes.
double NearestDepth(const MOD_FACE& face, const McPocketReferencePlane& plane) {
  const FRUnitVector& direction = plane.Direction;
  const bool isAxis = RunsAlong(direction, FRXAxis) || RunsAlong(direction, FRYAxis) || RunsAlong(direction, FRZAxis);
  if (isAxis) return plane.Depth(GetFarthestPointOnBoxAlongDirection(face.get_box(), direction));
  // A slanted direction would make the box too large, so a copy is turned until the direction runs
  // along x. A highest x of -3 then means a depth of 3. The copy is owned here and must be
  // deleted.
  MOD_BODY copy = face.make_sheet();
  FRTransf toOrigin, toX;
  copy.alignToAxis(plane.Position, direction, toOrigin, toX);
  const double nearest = -copy.get_box().high().x();
  copy.delete_body();
  return nearest;
}

}  // namespace

int IsCandidateFace(const MOD_FACE& face, const FRUnitVector& direction, int* wall) {
  if (wall) *wall = 0;
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  face.GetSimplifiedSurfaceType2(kind, simplified);
  bool isWall = false;
  if (kind == MILSurfaceType::plane) {
    const double along = face.planar_normal() % direction;
    if (along >= FR_RESABS) return 1;
    if (along <= -FR_RESABS) return 0;
    isWall = true;
  } else {
    isWall = IsStraightWall(face, kind, direction);
  }
  if (wall) *wall = isWall;
  // Curved faces pass whichever way they turn; their normals are sampled only in MakeFaceSheet.
  return !isWall;
}

McPocketNormalSense GetBoundaryNormalSense(const MOD_FACE& face, const FRUnitVector& direction) {
  Senses senses(direction);
  MODENT_LIST coedges;
  face.GetAllCoEdges(coedges);
  for (const MOD_COEDGE coedge : coedges) {
    senses.Add(coedge.start_norm());
    senses.Add(coedge.mid_norm());
    senses.Add(coedge.end_norm());
  }
  return senses.Get();
}

McPocketNormalSense GetInteriorNormalSense(const MOD_FACE& face, const FRUnitVector& direction) {
  constexpr int kSteps = 5;
  double uv[4];
  if (!face.GetUVBounds(uv)) return McPocketNormalSense::Away;
  const MOD_SURFACE surface = face.geometry();
  Senses senses(direction);
  // Leaves out the bounds themselves: a range from 0 to 10 is sampled at 2, 4, 6 and 8.
  for (int i = 1; i < kSteps; ++i) {
    for (int j = 1; j < kSteps; ++j) {
      FRPosition point;
      FRUnitVector normal;
      surface.EvalAtUVParam(uv[0] + i * (uv[1] - uv[0]) / kSteps, uv[2] + j * (uv[3] - uv[2]) / kSteps, point, normal);
      // The surface's normal has to be flipped where the face runs against its surface.
      senses.Add(face.sense() ? normal : -normal);
    }
  }
  return senses.Get();
}

std::unique_ptr<McPocketFaceSheet> MakeFaceSheet(const MOD_FACE& face, const McPocketReferencePlane& plane) {
  if (!IsCandidateFace(face, plane.Direction)) return nullptr;
  auto sheet = std::make_unique<McPocketFaceSheet>();
  sheet->Face = face;
  if (!face.is_planar()) {
    sheet->BoundarySense = GetBoundaryNormalSense(face, plane.Direction);
    sheet->InteriorSense = GetInteriorNormalSense(face, plane.Direction);
    // Neither sense is enough alone: a half sphere bulging towards the plane has border normals
    // square to the direction, hence Away, but inner ones that point Towards.
    if (sheet->BoundarySense == McPocketNormalSense::Away && sheet->InteriorSense == McPocketNormalSense::Away)
      return nullptr;
  }
  sheet->Depth = NearestDepth(face, plane);
  sheet->IsNormalPlane = face.is_planar() && face.planar_normal() == plane.Direction;
  sheet->SheetBox = GetProjectedBox(face.get_box(), plane.Position, plane.Direction);
  return sheet;
}

void RankFaceSheets(McPocketFaceSheets& sheets) {
  const auto turnsAway = [](const auto& sheet) { return sheet->BoundarySense == McPocketNormalSense::Away; };
  // Border sense outranks depth: a sheet at depth 1 whose border turns away comes after one at
  // depth 5 whose border doesn't. Ties keep their order.
  std::stable_sort(sheets.begin(), sheets.end(), [&](const auto& a, const auto& b) {
    if (turnsAway(a) != turnsAway(b)) return turnsAway(b);
    return a->Depth < b->Depth;
  });
}
