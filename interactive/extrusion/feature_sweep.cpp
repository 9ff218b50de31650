#include "interactive/extrusion/feature_sweep.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "foundation/entity_lists.h"
#include "fr/interactive/utils.h"
#include "fr/topology.h"
#include "interactive/face_reach.h"
#include "topology/body_volume.h"
#include "topology/coedges.h"

// Faces alone don't tell which way a feature was extruded: a slot is one along, across and downwards. What the user
// means by its depth starts at its largest opening, and that needs nothing but the border of the faces.

namespace {

using Faces = AFREntList<FRFACE>;

/// The ends of short pieces of a coedge, from its start to its end.
std::vector<FRPosition> PointsAlong(const MOD_COEDGE& coedge) {
  constexpr int kPieces = 8;
  double start = 0, end = 0;
  coedge.start_end_params_pos(start, end);
  std::vector<FRPosition> points{coedge.start_pos()};
  if (coedge.curve_type() != mil_curve_type::line)
    for (int i = 1; i < kPieces; ++i) points.push_back(coedge.param_pos(start + (end - start) * i / kPieces));
  points.push_back(coedge.end_pos());
  return points;
}

/// The area that a closed border encloses, times the direction in which it looks.
FRVector AreaWithin(const MODENT_LIST& border) {
  FRVector area;
  for (const MOD_COEDGE coedge : border) {
    const FRPosition origin = MOD_COEDGE(border[0]).start_pos();
    const std::vector<FRPosition> points = PointsAlong(coedge);
    for (std::size_t i = 1; i < points.size(); ++i) area += (points[i - 1] - origin) * (points[i] - origin) / 2;
  }
  return area;
}

/// The mouth of a cut or the foot of a boss: the largest border around the faces.
struct Opening {
  MODENT_LIST border;
  FRVector area;
};
Opening LargestOpening(const Faces& faces) {
  const FRRegion region(faces);
  Opening largest;
  for (const FRBoundary* loop : region.GetOuterLoops()) {
    AFREntList<FRCOEDGE> coedges;
    loop->GetBoundaryCoedges(coedges);
    Opening own;
    for (const FRCOEDGE& coedge : coedges) own.border.push(coedge);
    own.area = AreaWithin(own.border);
    if (IsLarger(own.area.len(), largest.area.len())) largest = own;
  }
  return largest;
}

/// A boss points where the faces look on which it stands. Its border also runs up a side that it has in common with the
/// part, where the edges bend outwards, or along its foot where that side is in two pieces. Around a shaft these faces
/// look everywhere: there a collar lies along the shaft, as its border does.
FRVector LookOfFoot(const Opening& foot) {
  constexpr double kLeastShare = 0.1;  // of the border
  FRVector look;
  double length = 0;
  for (const MOD_COEDGE coedge : foot.border) {
    if (ConvexityOf(coedge.edge_mid_convexity()) == FRConvexity::convex) continue;
    const MOD_FACE ground = coedge.owner_face_partner();
    if (ground.geometry_is_same(coedge.owner_face())) continue;
    const std::vector<FRPosition> points = PointsAlong(coedge);
    for (std::size_t i = 1; i < points.size(); ++i) {
      const double piece = points[i - 1].distance(points[i]);
      look += FRVector(ground.normal(interpolate(points[i - 1], points[i], 0.5))) * piece;
      length += piece;
    }
  }
  return look.len() > kLeastShare * length ? look : foot.area;
}

/// Of the faces' normals and axes, the one nearest to the direction.
FRUnitVector Nearest(const FRUnitVector& outwards, const Faces& faces) {
  FRUnitVector nearest;
  double best = 0;
  for (const MOD_FACE face : faces) {
    FRUnitVector direction = face.planar_normal();
    if (!face.is_planar() && !GetFaceRevolveAxis(face, direction, nullptr)) continue;
    const double cosine = direction % outwards;
    if (std::abs(cosine) <= best + FR_RESABS) continue;
    best = std::abs(cosine);
    nearest = cosine > 0 ? direction : -direction;
  }
  return nearest;
}

/// Whether the faces have round walls, and nothing but walls and ends along that axis.
bool IsBoredAlong(const FRUnitVector& axis, const Faces& faces) {
  const auto isRoundWall = [&](const MOD_FACE& face) { return !face.is_planar() && RunsAlong(face, axis); };
  const auto fits = [&](const MOD_FACE& face) {
    return RunsAlong(face, axis) || parallel(face.planar_normal(), axis) != 0;
  };
  return std::any_of(faces.begin(), faces.end(), isRoundWall) && std::all_of(faces.begin(), faces.end(), fits);
}

/// The mouth of a feature that lies in a slope, or is open at a side as well, looks askew: its floor or the axis of its
/// round walls lies better. But a vee has neither, and its mouth lies in a face of the part.
FRUnitVector Straightened(const FRUnitVector& outwards, const Faces& faces) {
  constexpr double kSlope = 0.9;  // the cosine
  const FRUnitVector nearest = Nearest(outwards, faces);
  if (nearest % outwards > kSlope || IsBoredAlong(nearest, faces)) return nearest;
  Faces around;
  FRFaceUtil::GetAdjacentFaces(faces, around);
  const bool liesInFace = std::any_of(around.begin(), around.end(), [&](const MOD_FACE& face) {
    return face.is_planar() && parallel(face.planar_normal(), outwards);
  });
  return liesInFace || nearest == FRNullUnitVector ? outwards : nearest;
}

Faces ClosedEnds(const GrownFeature& feature, const FRUnitVector& outwards) {
  Faces ends;
  for (const MOD_FACE face : feature.wallsAndEnds)
    if (parallel(face.planar_normal(), outwards) == 1) ends.Append(face);
  return ends;
}

/// From its flat end to its opening. Its solid may reach farther at both, where other features open in the end and
/// where something below the foot of a boss goes with it; and walls may go on beyond the opening. But a groove around a
/// shaft opens beside its end: it is as deep as its solid.
double DepthOf(const Faces& ends, const Opening& opening, const MOD_BODY& solid, const FRUnitVector& outwards,
               VOLUME_TYPE type) {
  const CoedgeReach open = ReachAlong(opening.border, outwards);
  const CoedgeReach changed = solid.isNULL() ? CoedgeReach{-HUGE_VAL, HUGE_VAL} : FullReachOf(FacesOf(solid), outwards);
  const CoedgeReach closed = ends.Count() > 0 ? FullReachOf(ends, outwards) : changed;
  const double depth = type == FEA_PROTRUSION ? closed.high - std::max(open.low, changed.low)
                                              : std::min(open.high, changed.high) - closed.low;
  return depth > FR_KERN_RESABS || solid.isNULL() ? depth : changed.high - changed.low;
}

double DraftOf(const Faces& faces, const FRUnitVector& outwards) {
  bool isFirst = true;
  double draft = 0;
  for (const MOD_FACE face : faces) {
    if (!RunsAlong(face, outwards)) continue;
    const double own = std::asin(face.normal(face.get_point_on_face()) % outwards);
    if (!isFirst && std::abs(own - draft) > FR_RESANG) return 0;
    draft = own;
    isFirst = false;
  }
  return std::abs(draft) > FR_RESANG ? draft : 0;
}

}  // namespace

bool RunsAlong(const MOD_FACE& face, const FRUnitVector& direction) {
  constexpr double kDraft = 0.2;
  if (face.is_planar()) return std::fabs(face.planar_normal() % direction) < kDraft;
  FRUnitVector axis;
  return GetFaceRevolveAxis(face, axis, nullptr) && parallel(axis, direction) != 0;
}

MOD_FACE LargestAcross(const FRUnitVector& direction, const Faces& faces) {
  constexpr double kAreaTolerance = 0.01;
  MOD_FACE largest;
  double area = 0;
  for (const MOD_FACE face : faces) {
    if (!face.is_planar() || !parallel(face.planar_normal(), direction) || face.area(kAreaTolerance) <= area) continue;
    largest = face;
    area = face.area(kAreaTolerance);
  }
  return largest;
}

FeatureSweep SweepBehind(const GrownFeature& feature, const MOD_BODY& solid, VOLUME_TYPE type) {
  const Opening opening = LargestOpening(feature.all);
  const FRVector look = type == FEA_PROTRUSION ? LookOfFoot(opening) : opening.area;
  const FRUnitVector outwards = Straightened(normalise(look), feature.wallsAndEnds);
  const Faces ends = ClosedEnds(feature, outwards);
  if (solid.isNULL() && ends.Count() == 0) return {};
  const double depth = DepthOf(ends, opening, solid, outwards, type);
  return {outwards * (type == FEA_PROTRUSION ? -depth : depth), DraftOf(feature.wallsAndEnds, outwards),
          LargestAcross(outwards, ends)};
}
