#include <cmath>

#include "modeler/coedge_samples.h"
#include "modeler/euler_rings.h"
#include "modeler/transfer.h"

// Where a hole touches the outline of its face in a point, files give two loops that meet
// there. Turning about the vertex by partner and previous would then never get from the
// edges of the one to those of the other. So the boundary goes on to the edge that comes
// next around the vertex, and the two loops are one.

namespace {

constexpr double kApart = 1e-3;  // radians between edges whose order can be told

/// The way from one coedge to the next at the vertex, as directions away from it.
struct Corner {
  MDLCoEdge* before;
  MDLCoEdge* after;
  double arrival, departure;  // angles about the face's normal
};

double Angle(const FRUnitVector& direction, const FRUnitVector& x, const FRUnitVector& y) {
  return std::atan2(direction % y, direction % x);
}

/// The corners that a face has at the vertex; none when they can't be told apart.
std::vector<Corner> CornersOf(const MDLFace* face, const MDLVertex* vertex) {
  std::vector<Corner> corners;
  FRUnitVector x, y;
  for (const MDLEdge* edge : vertex->edges)
    for (MDLCoEdge* side : edge->coedges) {
      if (side->loop->face != face || EndOf(side) != vertex) continue;
      const CoEdgeFacts::Sample& end = SampleAt(side, Place::end);
      if (corners.empty()) {
        x = end.tangent;
        y = normalise(end.normal * end.tangent);
        if (y.len() == 0) return {};
      }
      const FRUnitVector out = SampleAt(side->next, Place::start).tangent;
      corners.push_back({side, side->next, Angle(-end.tangent, x, y), Angle(out, x, y)});
    }
  return corners;
}

/// How far one turns clockwise, through the face, from the arriving to the departing edge.
double Turn(const Corner& from, const Corner& to) {
  const double turn = std::remainder(from.arrival - to.departure, 2 * FR_PI);
  return turn > kApart ? turn : turn + 2 * FR_PI;
}

bool AreApart(const std::vector<Corner>& corners) {
  for (const Corner& a : corners)
    for (const Corner& b : corners) {
      const auto near = [](double p, double q) { return std::fabs(std::remainder(p - q, 2 * FR_PI)) < kApart; };
      if (&a != &b && (near(a.arrival, b.arrival) || near(a.departure, b.departure))) return false;
      if (a.before->edge != b.after->edge && near(a.arrival, b.departure)) return false;
    }
  return true;
}

/// For each corner the one whose departing coedge comes next.
std::vector<const Corner*> Following(const std::vector<Corner>& corners) {
  std::vector<const Corner*> following;
  for (const Corner& from : corners)
    following.push_back(&*std::min_element(corners.begin(), corners.end(), [&](const Corner& a, const Corner& b) {
      return Turn(from, a) < Turn(from, b);
    }));
  return following;
}

/// Gives each ring that now starts at a corner one of the loops that there were.
void ShareLoops(const std::vector<Corner>& corners) {
  std::vector<MDLLoop*> loops;
  for (const Corner& corner : corners)
    if (std::find(loops.begin(), loops.end(), corner.before->loop) == loops.end()) loops.push_back(corner.before->loop);
  MDLFace* face = loops[0]->face;
  std::vector<const MDLCoEdge*> done;
  for (const Corner& corner : corners) {
    if (std::find(done.begin(), done.end(), corner.before) != done.end()) continue;
    MDLLoop* loop = loops.empty() ? NewLoop(face) : loops.front();
    if (!loops.empty()) loops.erase(loops.begin());
    loop->start = corner.after;
    for (MDLCoEdge* coedge : Ring(loop->start)) {
      MoveCoEdge(coedge, loop);
      done.push_back(coedge);
    }
  }
  for (MDLLoop* loop : loops) KillEmpty(loop);
}

void OrderCorners(const MDLFace* face, const MDLVertex* vertex) {
  const std::vector<Corner> corners = CornersOf(face, vertex);
  if (corners.size() < 2 || !AreApart(corners)) return;
  const std::vector<const Corner*> following = Following(corners);
  bool changed = false;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    if (std::count(following.begin(), following.end(), &corners[i]) != 1) return;
    changed = changed || following[i] != &corners[i];
  }
  if (!changed) return;
  for (std::size_t i = 0; i < corners.size(); ++i) LinkNext(corners[i].before, following[i]->after);
  ShareLoops(corners);
}

}  // namespace

void OrderCornersAt(MDLVertex* vertex) {
  if (vertex->edges.size() < 4) return;
  std::vector<const MDLFace*> faces;
  for (const MDLEdge* edge : vertex->edges)
    for (const MDLCoEdge* side : edge->coedges)
      if (EndOf(side) == vertex) faces.push_back(side->loop->face);
  for (std::size_t i = 1; i < faces.size(); ++i)
    if (std::count(faces.begin(), faces.begin() + i, faces[i]) == 1) OrderCorners(faces[i], vertex);
}
