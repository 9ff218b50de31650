/*
 * Builds and queries the ring of edges and faces around a hole. Add copies each element into a
 * heap object that the hole owns, so the pointers it returns, and those that CloseRing stores in
 * `left` and `right`, stay valid while the vectors grow.
 */
#include "suppression/smart/loop_hole.h"

#include <algorithm>

FRExternalFace::FRExternalFace(const MOD_FACE& face, const MOD_COEDGE& start, const MOD_COEDGE& end)
    : face(face), start(start), end(end), originalStart(start), originalEnd(end) {
  faces.Append(face);
}

double FRExternalFace::GetClosestDistance(const FRPosition& point) const {
  double closest = -1;
  for (const MOD_FACE candidate : faces) {
    const double distance = candidate.get_closest_point(point).distance(point);
    if (closest < 0 || distance < closest) closest = distance;
  }
  return closest;
}

FRExternalEdge* FRLoopHole::Add(const FRExternalEdge& edge) {
  edges.push_back(std::make_unique<FRExternalEdge>(edge));
  return edges.back().get();
}

FRExternalFace* FRLoopHole::Add(const FRExternalFace& face) {
  faces.push_back(std::make_unique<FRExternalFace>(face));
  return faces.back().get();
}

void FRLoopHole::CloseRing(int first) {
  // Face i lies between edges i and i + 1, and the last face leads back to `first`: with first = 2
  // and four edges, face 3 joins edge 3 to edge 2. There must be as many faces as edges.
  for (int i = first; i < Count(); ++i) {
    const int next = i + 1 < Count() ? i + 1 : first;
    edges[i]->right = faces[i].get();
    edges[next]->left = faces[i].get();
  }
}

namespace {

template <class T>
int PositionIn(const std::vector<std::unique_ptr<T>>& list, const T* element) {
  const auto found = std::find_if(list.begin(), list.end(), [&](const auto& entry) { return entry.get() == element; });
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

}  // namespace

int FRLoopHole::IndexOf(const FRExternalEdge* edge) const {
  return PositionIn(edges, edge);
}
int FRLoopHole::IndexOf(const FRExternalFace* face) const {
  return PositionIn(faces, face);
}

FRExternalEdge* FRLoopHole::Find(const MOD_COEDGE& coedge) const {
  for (const auto& edge : edges)
    if (!edge->IsDummy() && edge->GetEdge() == coedge.edge()) return edge.get();
  return nullptr;
}

void FRLoopHole::ComputeExternalEdge() {
  startEdge = nullptr;
  // The first edge that is not trailing ends the search; failing that, the last trailing one stays
  // chosen. A ring of dummies leaves null.
  for (const auto& edge : edges) {
    if (edge->IsDummy()) continue;
    startEdge = edge.get();
    if (!edge->trailing) return;
  }
}
