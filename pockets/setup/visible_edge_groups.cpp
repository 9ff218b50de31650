#include <algorithm>
#include <unordered_map>

#include "pockets/setup/sheet_builder.h"

// What stands on the lines between two groups: the edges of the body that throw them, and the
// walls that go down from those edges.

namespace {

constexpr double kBorderPlay = 100 * FR_RESABS;  // within which imprints lay one border on another

/// Edges of faces with the boxes of their shadows, since each line asks for the few above it.
class Borders {
 public:
  explicit Borders(const McPocketReferencePlane& plane) : m_plane(plane) {}

  /// The first edge of the face whose shadow passes through the point; null when none does.
  MOD_EDGE EdgeOver(const FRPosition& point, const MOD_FACE& face, double play) {
    for (const auto& [edge, box] : Of(face))
      if (box >> point && DistanceToShadow(edge, point) < play) return edge;
    return MOD_EDGE();
  }

 private:
  using Edges = std::vector<std::pair<MOD_EDGE, FRBox>>;

  const Edges& Of(const MOD_FACE& face) {
    const auto [entry, isNew] = m_edges.try_emplace(face.data());
    if (!isNew) return entry->second;
    MODENT_LIST edges;
    face.all_edges(edges);
    for (const MOD_EDGE edge : edges) {
      FRBox box;
      edge.GetBox(box);
      entry->second.emplace_back(edge, GetProjectedBox(box, m_plane.Position, m_plane.Direction).expand(kBorderPlay));
    }
    return entry->second;
  }

  /// Looks for the nearest point at the depth of the last one, until that stays the same.
  double DistanceToShadow(const MOD_EDGE& edge, const FRPosition& point) const {
    constexpr int kSteps = 50;
    if (edge.analytic_type() == mil_curve_type::line) return DistanceToSegment(edge, point);
    FRPosition nearest = edge.mid_pos();
    for (int i = 0; i < kSteps; ++i) {
      const FRPosition last = nearest;
      edge.getClosestPointOn(point - m_plane.Direction * m_plane.Depth(last), nearest);
      if (nearest.distance(last) < FR_RESNOR) break;
    }
    return m_plane.Shadow(nearest).distance(point);
  }

  double DistanceToSegment(const MOD_EDGE& edge, const FRPosition& point) const {
    const FRPosition start = m_plane.Shadow(edge.start_pos());
    const FRVector run = m_plane.Shadow(edge.end_pos()) - start;
    const double square = run % run;
    const double along = square > 0 ? std::clamp((point - start) % run / square, 0., 1.) : 0.;
    return (start + run * along).distance(point);
  }

  const McPocketReferencePlane& m_plane;
  std::unordered_map<const MDLFace*, Edges> m_edges;
};

double DepthOf(const McPocketVisibleFaceGroup* group) {
  return group ? group->Depth : -1.0;
}

/// Whether the first group is the nearer one. Open sides and regions without a face lie below
/// everything; what slopes down from a floor comes as near as that and still lies below it.
bool IsUpper(const McPocketVisibleFaceGroup* a, const McPocketVisibleFaceGroup* b) {
  const double depthA = DepthOf(a), depthB = DepthOf(b);
  if (depthB <= 0) return true;
  if (depthA <= 0) return false;
  if (std::fabs(depthA - depthB) < FR_RESABS && a->IsNormalPlane != b->IsNormalPlane) return a->IsNormalPlane;
  return depthB > depthA;
}

/// Whether the face goes down to the lower side: along the direction, or undercut when there is a
/// floor. Where one looks through, a face that turns away is the underside of the part.
bool IsWallAbove(const McPocketVisibleFaceGroup* lower, const MOD_FACE& face, const FRUnitVector& direction) {
  int isWall = 0;
  return !IsCandidateFace(face, direction, &isWall) && (isWall || DepthOf(lower) > 0);
}

void AddModelEdge(const MOD_EDGE& edge, const MOD_FACE& face, const FRUnitVector& direction,
                  McPocketVisibleEdgeGroup& group) {
  group.ModelEdges.AddUnique(edge);
  const MOD_COEDGE coedge = edge.coedge();
  const MOD_FACE across = coedge.owner_face() == face ? coedge.owner_face_partner() : coedge.owner_face();
  if (across.isNULL() || (group.LowerGroup && group.LowerGroup->ModelFaces.Contains(across))) return;
  if (IsWallAbove(group.LowerGroup, across, direction)) group.WallFaces.AddUnique(across);
}

/// Looks for the edges of the upper faces above the line. It starts tight, as others may run close by.
void FindModelEdges(const FRUnitVector& direction, Borders& borders, McPocketVisibleEdgeGroup& group) {
  const FRPosition middle = MOD_EDGE(group.Edges[0]).mid_pos();
  for (double play = FR_RESABS; play < 2 * kBorderPlay && !group.ModelEdges.Count(); play *= 2) {
    for (const McPocketFaceSheet* sheet : group.UpperGroup->FaceSheets) {
      const MOD_EDGE over = borders.EdgeOver(middle, sheet->Face, play);
      if (!over.isNULL()) AddModelEdge(over, sheet->Face, direction, group);
    }
  }
}

}  // namespace

void McPocketSheetBuilder::BuildEdgeGroups(McPocketVisibilityModel& view) const {
  FRMap<FRFACE, McPocketVisibleFaceGroup*> groups;
  for (McPocketVisibleFaceGroup* group : view.FaceGroups)
    for (const FRFACE& region : group->Faces) groups[region] = group;
  const auto groupOf = [&](const MOD_FACE& region) {
    McPocketVisibleFaceGroup* const* const group = groups.Find(region);
    return group ? *group : nullptr;
  };

  Borders borders(m_plane);
  MODENT_LIST edges;
  MOD_BODY(view.ReferenceSheet).all_edges(edges);
  for (const MOD_EDGE edge : edges) {
    McPocketVisibleFaceGroup* const sides[] = {groupOf(edge.coedge().owner_face()),
                                               groupOf(edge.coedge().owner_face_partner())};
    if (!sides[0] && !sides[1]) continue;
    auto* const group = new McPocketVisibleEdgeGroup;
    view.EdgeGroups.Append(group);
    group->Edges.Append(edge);
    if (sides[0] == sides[1]) continue;
    for (McPocketVisibleFaceGroup* side : sides)
      if (side) side->EdgeGroups.AddUnique(group);
    const int upper = IsUpper(sides[0], sides[1]) ? 0 : 1;
    group->UpperGroup = sides[upper];
    group->LowerGroup = sides[1 - upper];
    if (group->UpperGroup) FindModelEdges(m_plane.Direction, borders, *group);
  }
}
