#include <BRep_Tool.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <cmath>
#include <map>

#include "modeler/transfer/transfer.h"

// Where a hole touches the outline of its face in a point, Open CASCADE has two wires that
// meet there. Turning about the vertex by partner and previous would then never get from
// the edges of the one to those of the other. So the boundary goes on to the edge that
// comes next around the vertex, and the two loops become one.

namespace {

using CoEdge = ShapeTopology::CoEdge;

constexpr double kApart = 1e-3;  // radians between edges whose order can be told

int EndOf(const ShapeTopology& t, const CoEdge& coedge) {
  const auto& edge = t.edges[coedge.edge];
  return coedge.along ? edge.end : edge.start;
}

/// The way from one coedge to the next at a vertex.
struct Corner {
  int before, after;          // coedges
  double arrival, departure;  // their directions away from the vertex, as angles about the face's normal
};

/// The direction from one end of the coedge into it.
gp_Vec Inwards(const ShapeTopology& t, const CoEdge& coedge, bool fromStart) {
  double low, high;
  const Handle(Geom_Curve) curve = BRep_Tool::Curve(t.edges[coedge.edge].shape, low, high);
  if (curve.IsNull()) return {};
  const bool atLow = coedge.along == fromStart;
  const gp_Vec tangent = curve->DN(atLow ? low : high, 1);
  return atLow ? tangent : -tangent;
}

/// Out of the face, where the coedge ends.
gp_Vec NormalAtEnd(const ShapeTopology& t, const CoEdge& coedge) {
  const TopoDS_Face& face = t.faces[coedge.face].shape;
  double low, high;
  const Handle(Geom2d_Curve) flat =
      BRep_Tool::CurveOnSurface(t.edges[coedge.edge].shape, TopoDS::Face(face.Oriented(TopAbs_FORWARD)), low, high);
  if (flat.IsNull()) return {};
  const gp_Pnt2d uv = flat->Value(coedge.along ? high : low);
  gp_Pnt point;
  gp_Vec du, dv;
  BRep_Tool::Surface(face)->D1(uv.X(), uv.Y(), point, du, dv);
  return face.Orientation() == TopAbs_REVERSED ? dv.Crossed(du) : du.Crossed(dv);
}

/// Empty when the directions can't be told.
std::vector<Corner> CornersBehind(const ShapeTopology& t, const std::vector<int>& arriving) {
  const gp_Vec normal = NormalAtEnd(t, t.coedges[arriving[0]]), x = Inwards(t, t.coedges[arriving[0]], false);
  const gp_Vec y = normal.Crossed(x);
  if (y.Magnitude() < gp::Resolution()) return {};
  const auto angle = [&](const gp_Vec& way) {
    return std::atan2(way.Dot(y) / y.Magnitude(), way.Dot(x) / x.Magnitude());
  };
  std::vector<Corner> corners;
  for (const int before : arriving) {
    const int after = t.coedges[before].next;
    const gp_Vec back = Inwards(t, t.coedges[before], false), on = Inwards(t, t.coedges[after], true);
    if (back.Magnitude() < gp::Resolution() || on.Magnitude() < gp::Resolution()) return {};
    corners.push_back({before, after, angle(back), angle(on)});
  }
  return corners;
}

bool AreApart(const ShapeTopology& t, const std::vector<Corner>& corners) {
  const auto near = [](double a, double b) { return std::fabs(std::remainder(a - b, 2 * FR_PI)) < kApart; };
  for (const Corner& a : corners)
    for (const Corner& b : corners) {
      if (&a != &b && (near(a.arrival, b.arrival) || near(a.departure, b.departure))) return false;
      if (t.coedges[a.before].edge != t.coedges[b.after].edge && near(a.arrival, b.departure)) return false;
    }
  return true;
}

/// How far one turns, through the face, from the arriving to the departing coedge.
double Turn(const Corner& from, const Corner& to) {
  const double turn = std::remainder(from.arrival - to.departure, 2 * FR_PI);
  return turn > kApart ? turn : turn + 2 * FR_PI;
}

/// Lets each arriving coedge go on to the departing one that comes next.
bool Relink(ShapeTopology& t, const std::vector<Corner>& corners) {
  std::vector<int> next;
  for (const Corner& from : corners) {
    const auto to = std::min_element(corners.begin(), corners.end(),
                                     [&](const Corner& a, const Corner& b) { return Turn(from, a) < Turn(from, b); });
    if (std::find(next.begin(), next.end(), to->after) != next.end()) return false;
    next.push_back(to->after);
  }
  bool changed = false;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    changed = changed || next[i] != corners[i].after;
    t.coedges[corners[i].before].next = next[i];
  }
  return changed;
}

}  // namespace

bool OrderCorners(ShapeTopology& t) {
  const int count = static_cast<int>(t.coedges.size());
  const auto endOf = [&](int c) { return t.edges[t.coedges[c].edge].gone ? -1 : EndOf(t, t.coedges[c]); };

  std::vector<int> lastFace(t.vertices.size(), -1);
  std::vector<bool> isShared(t.vertices.size());  // by loops, or parts of one, of some face
  for (int c = 0; c < count; ++c) {
    const int vertex = endOf(c), face = t.coedges[c].face;
    if (vertex >= 0 && std::exchange(lastFace[vertex], face) == face) isShared[vertex] = true;
  }

  std::map<std::pair<int, int>, std::vector<int>> arriving;  // by face and vertex
  for (int c = 0; c < count; ++c)
    if (const int vertex = endOf(c); vertex >= 0 && isShared[vertex])
      arriving[{t.coedges[c].face, vertex}].push_back(c);

  bool changed = false;
  for (const auto& [where, coedges] : arriving) {
    if (coedges.size() < 2) continue;
    const std::vector<Corner> corners = CornersBehind(t, coedges);
    if (!corners.empty() && AreApart(t, corners) && Relink(t, corners)) changed = true;
  }
  return changed;
}
