#include "suppression/block_faces.h"

#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

#include "modeler/bodies/volume_gain.h"
#include "suppression/undo_mark.h"
#include "topology/coedges.h"
#include "topology/feature_room.h"

// A block stands on the faces that it meets in hollow corners. What has to go is what lies above them.

namespace {

using Faces = AFREntList<FRFACE>;

constexpr double kRoughly = 0.01;     // areas
constexpr double kLeastShare = 0.25;  // of its area: a rib with one side flush still has the other one
constexpr double kMost = 0.45;        // of a border: the inner rim of a ring is a little shorter than the outer one

/// Seen from the middle of its border, most of it looks away, while the walls and the floor of a hollow look back.
bool SticksOut(const Faces& block) {
  FRVector sum;
  int edges = 0;
  for (const MOD_FACE face : block)
    for (const MOD_COEDGE& edge : CoedgesOf(face))
      if (!block.Contains(edge.owner_face_partner())) ++edges, sum += edge.mid_pos() - FRPosition();
  if (edges == 0) return false;
  const FRPosition middle = FRPosition() + sum / edges;
  double out = 0;
  for (const MOD_FACE face : block) {
    const FRPosition p = face.get_point_on_face();
    out += face.area(kRoughly) * ((p - middle) % face.normal(p));
  }
  return out > 0;
}

/// The lowest and the highest point of the face's border.
std::pair<double, double> HeightsOver(const MOD_FACE& ground, const MOD_FACE& face) {
  std::vector<double> heights;
  for (const MOD_COEDGE& edge : CoedgesOf(face))
    for (const FRPosition& p : {edge.start_pos(), edge.mid_pos()})
      heights.push_back((p - ground.geometry().GetClosestPoint(p)) % ground.normal(p));
  const auto [lowest, highest] = std::minmax_element(heights.begin(), heights.end());
  return heights.empty() ? std::make_pair(0.0, 0.0) : std::make_pair(*lowest, *highest);
}

bool StandsOn(const Faces& grounds, const MOD_FACE& face) {
  return std::all_of(grounds.begin(), grounds.end(),
                     [&](const MOD_FACE& ground) { return HeightsOver(ground, face).first > -FR_SPLINE_POS_TOL; });
}

/// Only, or nearly so.
bool HangsOn(const Faces& faces, const MOD_FACE& face) {
  double common = 0, all = 0;
  for (const MOD_COEDGE& edge : CoedgesOf(face)) {
    all += edge.length();
    if (faces.Contains(edge.owner_face_partner())) common += edge.length();
  }
  return common > kMost * all;
}

/// Others end with the face, and nothing can be said to lie above them elsewhere.
bool GoesOn(const MOD_FACE& face) {
  const mil_surf_type type = face.analytic_type();
  return type == mil_surf_type::plane || type == mil_surf_type::cone || type == mil_surf_type::sphere;
}

/// The faces that it meets in hollow corners. One that it passes on both sides, as a rib does where it crosses another,
/// is none, nor is a round at its foot that was forgotten.
Faces GroundsOf(const Faces& block) {
  Faces feet, met, grounds;
  for (const MOD_FACE face : block)
    for (const MOD_COEDGE& edge : CoedgesOf(face)) {
      if (block.Contains(edge.owner_face_partner()) || !IsConcave(edge)) continue;
      feet.AddUnique(face);
      met.AddUnique(edge.owner_face_partner());
    }
  for (const MOD_FACE ground : met)
    if (GoesOn(ground) && !HangsOn(block, ground) && std::all_of(feet.begin(), feet.end(), [&](const MOD_FACE& foot) {
          return HeightsOver(ground, foot).second > FR_SPLINE_POS_TOL;
        }))
      grounds.Append(ground);
  return grounds;
}

double AreaOf(const Faces& faces) {
  return std::accumulate(faces.begin(), faces.end(), 0.0,
                         [](double sum, const MOD_FACE& face) { return sum + face.area(kRoughly); });
}

/// And what stands in them only. What they carry would go far beyond.
Faces WithInside(Faces faces, const Faces& grounds) {
  constexpr double kMargin = 0.1;  // for the rounds at its foot as well
  const FRFeatureRoom room = FRFeatureRoom(faces).Grow(kMargin);
  for (int i = 0; i < faces.Count(); ++i)
    for (const MOD_COEDGE& edge : CoedgesOf(faces[i])) {
      const MOD_FACE next = edge.owner_face_partner();
      if (!faces.Contains(next) && !grounds.Contains(next) && room.Holds(next) && HangsOn(faces, next) &&
          StandsOn(grounds, next))
        faces.Append(next);
    }
  return faces;
}

/// The most likely first.
std::vector<Faces> WaysToGo(const Faces& block) {
  const Faces grounds = SticksOut(block) ? GroundsOf(block) : Faces();
  if (grounds.Count() == 0) return {};
  Faces above;
  for (const MOD_FACE face : block)
    if (StandsOn(grounds, face)) above.Append(face);
  if (AreaOf(above) < kLeastShare * AreaOf(block)) return {};
  return {WithInside(above, grounds), WithInside(block, grounds)};
}

}  // namespace

bool RemoveBlock(const MOD_BODY& body, const Faces& block, const std::function<bool(const Faces&)>& remove) {
  const std::vector<Faces> ways = WaysToGo(block);
  return std::any_of(ways.begin(), ways.end(), [&](const Faces& faces) {
    FRUndoMark undo(body);
    return remove(faces) && VolumeGained(body) < 0 && undo.Keep();
  });
}
