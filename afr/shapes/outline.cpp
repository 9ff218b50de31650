#include "afr/shapes/outline.h"

OUTLINE::OUTLINE(const MOD_FACE& face) {
  if (face.num_loops() != 1) return;
  const MOD_LOOP loop = face.loop();
  MOD_COEDGE coedge = loop.start();
  for (int left = loop.num_coedges(); left > 0; --left, coedge = coedge.next()) {
    FRPosition centre;
    const mil_curve_type type = coedge.type(&centre);
    if (type != mil_curve_type::line && type != mil_curve_type::circle) {
      sides_.clear();
      lines_.clear();
      return;
    }
    const bool is_arc = type == mil_curve_type::circle;
    if (!is_arc) lines_.push_back(sides_.size());
    sides_.push_back({coedge, is_arc, is_arc ? centre.distance(coedge.start_pos()) : 0.0, centre});
  }
}

bool OUTLINE::AreArcsCorners() const {
  for (std::size_t i = 0; i < sides_.size(); ++i) {
    if (!sides_[i].is_arc) continue;
    const Side &before = sides_[Wrap(static_cast<int>(i) - 1, sides_.size())], &after = sides_[(i + 1) % sides_.size()];
    if (before.is_arc || after.is_arc || parallel(before.End(), sides_[i].Start()) != 1 ||
        parallel(sides_[i].End(), after.Start()) != 1)
      return false;
  }
  return true;
}

double OUTLINE::AngleBetween(const Side& a, const Side& b) {
  double angle = 0.0;
  a.Start().angle(b.Start(), angle);
  return angle;
}

double OUTLINE::Distance(const Side& from, const Side& to) {
  const FRPosition start = from.coedge.start_pos();
  return start.distance(start.project(to.coedge.start_pos(), to.Start()));
}
