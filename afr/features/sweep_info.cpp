#include <algorithm>
#include <cmath>

#include "afr/adjacency.h"
#include "afr/features/confirmation.h"
#include "afr/model/walk.h"

namespace {

/// Whether the walls lean by one angle all round; edges that turn the other way count as the same.
bool LeanAlike(const AFR_LOOP* loop, double& angle) {
  loop->first_coedge()->get_edge_type(&angle);
  for (AFR_COEDGE* coedge : Ring(loop)) {
    double other = 0.0;
    coedge->get_edge_type(&other);
    const double difference = std::abs(angle - other);
    if (difference >= FR_RESABS && std::abs(difference - FR_PI) > FR_RESABS) return false;
  }
  return true;
}

/// A wall bent in two directions is never swept, unless it is a prism in disguise.
bool CanBeSwept(const AFR_FACE* wall) {
  const mil_surf_type type = wall->get_mil_face_type();
  if (type == mil_surf_type::plane || type == mil_surf_type::cone) return true;
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  wall->get_part_face().GetSimplifiedSurfaceType2(kind, simplified);
  return type != mil_surf_type::none && kind == MILSurfaceType::extrusion;
}

bool FitsOneEnd(const AFR_FACE* base, const AFR_FACE* end) {
  const FRVector across = base->get_part_face().planar_normal() * end->get_part_face().planar_normal();
  return IsPlane(end) && IsPlane(base) && across.len() <= FR_RESABS;
}

bool DoEndsTouch(const FaceList& ends) {
  for (int i = 0; i + 1 < ends.size(); ++i)
    if (is_adjacent_face(ends[i], ends[i + 1])) return true;
  return false;
}

/// One face that leads there from the base will do, and a plate may have thousands around it.
bool ReachesEnd(const FEATURE_CANDIDATE& c) {
  const auto leadsThere = [&](const AFR_COEDGE* coedge) {
    const AFR_FACE* wall = coedge->get_neighbour();
    return wall && (IsVirtual(c.info.type) || wall->get_face_type() == AFR_FACE_SIMPLE) &&
           is_adjacent_face(wall, c.end[0]);
  };
  for (const AFR_LOOP* loop = c.base[0]->loop(); loop; loop = loop->next()) {
    const Ring coedges(loop);
    if (std::any_of(coedges.begin(), coedges.end(), leadsThere)) return true;
  }
  return false;
}

}  // namespace

bool compute_sweep_info(const FEATURE_CANDIDATE& c, double& angle) {
  angle = 0.0;
  const AFR_FACE* base = c.base[0];
  const bool hasOnlyOpenSides = c.side.empty() && IsVirtual(c.info.type);
  const AFR_FACE* wall = hasOnlyOpenSides ? c.openSide[0] : c.side[0];
  const AFR_COEDGE* atWall = base && wall ? base->coedge_towards(wall) : nullptr;
  if (!atWall || !CanBeSwept(wall)) return false;
  if (c.info.type == FEA_HOLE && c.info.subType == FEA_THROUGH && c.end.size() >= 2 && c.info.volume == FEA_DEPRESSION)
    return false;
  if (c.end.size() == 1 && !FitsOneEnd(base, c.end[0])) return false;
  if (c.info.type == FEA_HOLE && c.info.subType == FEA_BLIND && DoEndsTouch(c.end)) return false;
  double leaning = 0.0;
  if (!LeanAlike(atWall->get_afrloop(), leaning)) return false;
  if (!hasOnlyOpenSides && !ReachesEnd(c)) return false;
  angle = leaning;
  return true;
}
