#pragma once

#include <sstream>

#include "modeler/records/records.h"

/// All of a body as text: which records it has in which order, their links and geometry,
/// and what queries answer from their caches. Equal texts mean that nothing has changed.
inline std::string Snapshot(const MOD_BODY& body) {
  std::ostringstream out;
  out.precision(17);
  const auto point = [&](const FRVector& p) { out << p.x() << ' ' << p.y() << ' ' << p.z() << ' '; };
  for (MDLVertex* vertex : InOrder(body.data()->vertices)) {
    out << "\nvertex " << vertex << ' ' << vertex->tolerance << ' ';
    point(vertex->point - FRPosition());
    for (const MDLEdge* edge : vertex->edges) out << edge << ' ';
  }
  for (MDLEdge* edge : InOrder(body.data()->edges)) {
    out << "\nedge " << edge << ' ' << edge->curve.get() << ' ' << edge->along << ' ' << edge->start << ' ' << edge->end
        << ' ' << edge->t0 << ' ' << edge->t1 << ' ' << MOD_EDGE(edge).length() << ' ';
    for (const MDLCoEdge* coedge : edge->coedges) out << coedge << ' ';
  }
  for (MDLFace* face : InOrder(body.data()->faces)) {
    out << "\nface " << face << ' ' << face->surface.get() << ' ' << face->along << ' ';
    if (face->surface)
      out << face->surface->window.u_range().low() << ' ' << face->surface->window.v_range().low() << ' ';
    for (MOD_LOOP loop = MOD_FACE(face).loop(); loop.data(); loop = loop.next()) {
      out << "\n loop " << loop.data() << ' ' << loop.external();
      for (MDLCoEdge* coedge : Ring(loop.data()->start)) {
        out << "\n  " << coedge << ' ' << coedge->edge << ' ' << coedge->along << ' ' << coedge->partner[0] << ' ';
        out << static_cast<int>(MOD_COEDGE(coedge).edge_mid_convexity()) << ' ';
        point(MOD_COEDGE(coedge).mid_pos() - FRPosition());
        point(MOD_COEDGE(coedge).mid_norm());
      }
    }
  }
  return out.str();
}
