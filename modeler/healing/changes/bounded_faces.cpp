#include "modeler/healing/changes/bounded_faces.h"

#include <algorithm>

#include "modeler/boundary/face_region.h"
#include "modeler/boundary/loop_trace.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
#include "modeler/geometry/geometry.h"

void AddLoop(MDLFace* face, const Border& border) {
  std::vector<MDLVertex*> corners;
  for (const BorderSide& side : border) corners.push_back(NewVertex(face->body, side.start));
  std::vector<std::pair<MDLEdge*, bool>> ring;
  for (std::size_t i = 0; i < border.size(); ++i) {
    ring.emplace_back(AddSide(face->body, border[i], corners[i], corners[(i + 1) % border.size()]), true);
    ring.back().first->tolerance = border[i].tolerance;
  }
  AddRing(face, ring);
}

namespace {

/// The loop has the smaller of the two regions that it parts on its left.
double ChooseSide(MDLFace* face) {
  double areas[2];
  for (const bool along : {true, false}) {
    AttachSurface(face, *face->surface, along);
    areas[along] = MomentsOf(face).area;
  }
  const bool along = areas[false] <= 0 || (areas[true] > 0 && areas[true] < areas[false]);
  if (along) AttachSurface(face, *face->surface, along);
  return areas[along];
}

struct Patch {
  MDLFace* face;
  double area = 0;
  int round = -1;     // the closed direction that its loop goes round
  double across = 0;  // how far up the other one
};

void MoveInto(const Patch& host, const Patch& other) {
  MoveLoop(other.face->loops, host.face);
  Kill(other.face);
}

/// Loops that go round the surface bound the bands between them.
void PairBands(std::vector<Patch>& patches) {
  std::stable_sort(patches.begin(), patches.end(), [](const Patch& a, const Patch& b) {
    return std::make_pair(a.round < 0, a.across) < std::make_pair(b.round < 0, b.across);
  });
  for (std::size_t i = 0; i + 1 < patches.size() && patches[i + 1].round >= 0; ++i) {
    MoveInto(patches[i], patches[i + 1]);
    patches.erase(patches.begin() + static_cast<std::ptrdiff_t>(i) + 1);
  }
}

}  // namespace

std::vector<MDLFace*> AddFaces(MDLBody* body, const SurfaceState& surface, const std::vector<Border>& loops) {
  std::vector<Patch> patches;
  for (const Border& loop : loops) {
    Patch patch{NewFace(body)};
    AttachSurface(patch.face, surface, true);
    AddLoop(patch.face, loop);
    const LoopTrace trace = Trace(patch.face->loops);
    if (trace.turns[0] || trace.turns[1]) {
      patch.round = trace.turns[0] ? 0 : 1;
      for (const LoopTrace::Point& point : trace.points) patch.across += point.at[1 - patch.round];
      patch.across /= static_cast<double>(trace.points.size());
    }
    patches.push_back(patch);
  }
  PairBands(patches);
  for (Patch& patch : patches) patch.area = ChooseSide(patch.face);
  std::stable_sort(patches.begin(), patches.end(), [](const Patch& a, const Patch& b) { return a.area > b.area; });
  std::vector<Patch> hosts;
  for (const Patch& patch : patches) {
    const MDLCoEdge* border = patch.face->loops->start;
    double uv[2];
    const bool isPlaced = ParametersAt(border, (border->edge->t0 + border->edge->t1) / 2, uv);
    const auto host = std::find_if(hosts.begin(), hosts.end(), [&](const Patch& other) {
      return isPlaced && other.face->along != patch.face->along && RegionOf(other.face).Contains(uv[0], uv[1]);
    });
    host == hosts.end() ? hosts.push_back(patch) : MoveInto(*host, patch);
  }
  std::vector<MDLFace*> faces;
  for (const Patch& host : hosts) faces.push_back(host.face);
  for (MDLFace* face : faces) ChooseWindow(face);
  return faces;
}
