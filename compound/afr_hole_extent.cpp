#include "compound/afr_hole_extent.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "afr/results/single_wall.h"
#include "topology/coedges.h"

// Holes with two regular ends have been measured by recognition. The others, cones with a tip
// and holes that end on a curved face, are measured by the edges at their ends.

namespace {

struct HoleEnd {
  std::vector<MOD_COEDGE> rim;
  // Those that the radius is taken from: the extremes of one edge of the rim, or the tip.
  std::vector<FRPosition> points;
};

/// The rim of a tip is a circle as well, but says nothing about the tip.
bool IsRegular(const SHAPE* shape, const FEA_FACE* end) {
  return shape && shape->name != "IRREGULAR" && end && end->second_face.is_planar();
}

bool WasMeasured(const AFS& hole, HoleExtent& extent) {
  const ATOMIC_FORM_FEATURE* feature = hole.get_feature();
  if (!feature || !IsRegular(hole.get_shape1(), feature->fir_end_feaface()) ||
      !IsRegular(hole.get_shape2(), feature->sec_end_feaface()))
    return false;
  const auto* circular = dynamic_cast<const CIRCULAR_SHP_AFS*>(&hole);
  if (!circular || circular->get_radius1() < 0 || circular->get_radius() < 0) return false;
  extent = {hole.get_depth(), circular->get_radius1(), circular->get_radius()};
  return true;
}

std::vector<FRPosition> Extremes(const MOD_COEDGE& coedge, const FRUnitVector& axis) {
  FRPosition farthest, nearest;
  coedge.get_maxmin_points(axis, farthest, nearest);
  return {farthest, nearest};
}

/// The end's own face on the feature's solid.
HoleEnd EndOnSolid(const MOD_FACE& face) {
  HoleEnd end;
  FRPosition apex;
  MOD_LOOP loop1, loop2;
  if (face.IsConeAtApex(apex, loop1, loop2)) {
    end.rim = CoedgesOf(loop1.isNULL() ? loop2 : loop1);
    end.points = {apex};
    return end;
  }
  for (MOD_LOOP loop = face.loop(); !loop.isNULL() && loop.external() && end.rim.empty(); loop = loop.next())
    end.rim = CoedgesOf(loop);
  return end;
}

/// An end that the solid has no face for: where the wall meets it on the part.
HoleEnd EndOnPart(const ATOMIC_FORM_FEATURE& feature, const FEA_FACE* missing) {
  const FEA_FACE* wall = nullptr;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next)
    if (face->type == AFR_FACE_SIMPLE) wall = face;
  HoleEnd end;
  if (!wall || !missing) return end;
  const MOD_COEDGE common = wall->face.find_common_coedge(missing->face);
  if (!common.isNULL()) end.rim.push_back(common);
  return end;
}

/// A circle of the rim if it has one.
void ChoosePoints(HoleEnd& end, const FRUnitVector& axis) {
  if (!end.points.empty() || end.rim.empty()) return;
  const auto circle = std::find_if(end.rim.begin(), end.rim.end(), [](const MOD_COEDGE& coedge) {
    return coedge.curve_type() == mil_curve_type::circle;
  });
  end.points = Extremes(circle == end.rim.end() ? end.rim.back() : *circle, axis);
}

double RadiusOf(const HoleEnd& end, const FRUnitVector& axis, const FRPosition& onAxis) {
  double radius = 0;
  for (const FRPosition& p : end.points) radius = std::max(radius, p.distance(p.project(onAxis, axis)));
  return radius;
}

struct Reach {
  double low = std::numeric_limits<double>::max(), high = std::numeric_limits<double>::lowest();

  void Add(const std::vector<FRPosition>& points, const FRUnitVector& axis, const FRPosition& onAxis) {
    for (const FRPosition& p : points) {
      const double at = (p - onAxis) % axis;
      low = std::min(low, at);
      high = std::max(high, at);
    }
  }
};

Reach ReachOf(const HoleEnd& end, const FRUnitVector& axis, const FRPosition& onAxis) {
  Reach reach;
  reach.Add(end.points, axis, onAxis);
  for (const MOD_COEDGE& coedge : end.rim) reach.Add(Extremes(coedge, axis), axis, onAxis);
  return reach;
}

}  // namespace

const FEA_FACE* WallOf(const ATOMIC_FORM_FEATURE* feature) {
  if (!feature) return nullptr;
  for (const FEA_FACE* face = feature->created_face(); face; face = face->next)
    if (face->type == AFR_FACE_SIMPLE) return face;
  return SingleTip(*feature);
}

bool first_wall_cylinder_params(const AFS& hole, HoleWall& wall) {
  const FEA_FACE* face = WallOf(hole.get_feature());
  if (!face) return false;
  const MOD_SURFACE surface = face->face.geometry();
  if (surface.type() == mil_surf_type::cone)
    surface.get_cyl_params(wall.position, wall.radius, wall.angle, wall.axis);
  else
    face->face.get_analytic_cyl_params(wall.position, wall.radius, wall.angle, wall.axis);
  return true;
}

HoleExtent compute_afr_hole_extent(const AFS& hole, const FRUnitVector& axis, const FRPosition& onAxis) {
  HoleExtent extent;
  if (WasMeasured(hole, extent)) return extent;
  const ATOMIC_FORM_FEATURE* feature = hole.get_feature();
  if (!feature) return {};

  const FEA_FACE* const faces[] = {feature->fir_end_feaface(), feature->sec_end_feaface()};
  const auto onSolid = [](const FEA_FACE* face) { return face && !face->second_face.isNULL(); };
  if (!onSolid(faces[0]) && !onSolid(faces[1])) return {};

  HoleEnd ends[2];
  for (int i : {0, 1}) {
    ends[i] = onSolid(faces[i]) ? EndOnSolid(faces[i]->second_face) : EndOnPart(*feature, faces[i]);
    ChoosePoints(ends[i], axis);
  }
  extent.radius1 = RadiusOf(ends[0], axis, onAxis);
  extent.radius2 = RadiusOf(ends[1], axis, onAxis);
  if (ends[0].points.empty() || ends[1].points.empty()) return extent;
  const Reach first = ReachOf(ends[0], axis, onAxis), second = ReachOf(ends[1], axis, onAxis);
  extent.depth = std::max(first.high - second.low, second.high - first.low);
  return extent;
}
