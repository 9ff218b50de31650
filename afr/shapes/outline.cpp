/*
 * Walks the single loop of a face once and keeps its straight and circular sides, from which
 * smooth corners, angles and distances are then told.
 */
#include "afr/shapes/outline.h"

FaceOutline::FaceOutline(const MOD_FACE& face) {
  if (face.num_loops() != 1) return;
  const MOD_LOOP loop = face.loop();
  MOD_COEDGE coedge = loop.start();
  for (int left = loop.num_coedges(); left > 0; --left, coedge = coedge.next()) {
    FRPosition centre;
    const mil_curve_type type = coedge.type(&centre);
    if (type != mil_curve_type::line && type != mil_curve_type::circle) {
      // One side of another kind empties both lists, so the tests find no sides and refuse the
      // face.
      m_sides.clear();
      m_lines.clear();
      return;
    }
    const bool isArc = type == mil_curve_type::circle;
    if (!isArc) m_lines.push_back(m_sides.size());
    m_sides.push_back({coedge, isArc, isArc ? centre.distance(coedge.start_pos()) : 0.0, centre});
  }
}

bool FaceOutline::AreArcsCorners() const {
  for (std::size_t i = 0; i < m_sides.size(); ++i) {
    if (!m_sides[i].isArc) continue;
    // The sides form a ring: of 8, the one before side 0 is side 7.
    const Side &before = m_sides[Wrap(static_cast<int>(i) - 1, m_sides.size())],
               &after = m_sides[(i + 1) % m_sides.size()];
    if (before.isArc || after.isArc || parallel(before.End(), m_sides[i].Start()) != 1 ||
        parallel(m_sides[i].End(), after.Start()) != 1)
      return false;
  }
  return true;
}

double FaceOutline::AngleBetween(const Side& a, const Side& b) {
  double angle = 0.0;
  a.Start().angle(b.Start(), angle);
  return angle;
}

double FaceOutline::Distance(const Side& from, const Side& to) {
  // Measured square to the endless line through `to`; where the two aren't parallel, swapping them
  // can change the result.
  const FRPosition start = from.coedge.start_pos();
  return start.distance(start.project(to.coedge.start_pos(), to.Start()));
}
