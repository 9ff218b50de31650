#include "modeler/booleans/pierced_solid.h"

#include <algorithm>

namespace {

constexpr double kDeep = 10 * FR_RESABS;  // an edge may lie in a side of the solid as well as a file has it

struct Side {
  FRPosition point;
  FRUnitVector normal;

  double HeightOf(const FRPosition& p) const { return (p - point) % normal; }
};

/// None unless the solid is all that lies behind them.
std::vector<Side> SidesOf(const MDLBody* solid) {
  std::vector<Side> sides;
  for (MDLFace* face : InOrder(solid->faces)) {
    const Side side{MOD_FACE(face).get_point_on_face(), MOD_FACE(face).planar_normal()};
    if (side.normal.len() == 0) return {};
    for (const MDLVertex* vertex : InOrder(solid->vertices))
      if (side.HeightOf(vertex->point) > FR_RESABS) return {};
    sides.push_back(side);
  }
  return sides;
}

/// Whether one part of the straight way lies inside and another one outside.
bool Pierces(const FRPosition& from, const FRPosition& to, const std::vector<Side>& sides) {
  double enters = 0, leaves = 1;  // of the way
  for (const Side& side : sides) {
    const double start = side.HeightOf(from) + kDeep, end = side.HeightOf(to) + kDeep;
    if (start >= 0 && end >= 0) return false;
    if (start > 0) enters = std::max(enters, start / (start - end));
    if (end > 0) leaves = std::min(leaves, start / (start - end));
  }
  return enters < leaves && (enters > 0 || leaves < 1);
}

}  // namespace

bool IsPierced(const MDLBody* solid, const Operand& faces) {
  const std::vector<Side> sides = SidesOf(solid);
  if (sides.empty()) return false;
  for (const MDLFace* face : faces.faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next) {
      if (faces.without.count(loop)) continue;
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        const MDLEdge* edge = coedge->edge;
        if (edge->curve && edge->curve->type == mil_curve_type::line &&
            Pierces(edge->start->point, edge->end->point, sides))
          return true;
      }
    }
  return false;
}
