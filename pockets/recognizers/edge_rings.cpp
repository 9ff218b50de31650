/*
 * Finds prismatic pockets from straight edges alone. Edges between free faces are sorted into
 * classes of parallel lines, and each class gives the seeds from which TraceEdgeRing walks around
 * the walls. A closed walk is classified, turned to its bottom and added, then added once more in
 * reverse when both ends lead into pockets. One record carries the ring through these steps, so
 * the first feature has to be created before the record is turned.
 */
#include "pockets/recognizers/edge_rings.h"

#include "fr/topology.h"
#include "pockets/model/attributes.h"
#include "pockets/recognizers/direction_classes.h"
#include "topology/coedges.h"

namespace {

using Edges = AFREntList<FREDGE>;

constexpr int kFewestWalls = 3;

/// Edges between two faces that no pocket has, one for each pair.
Edges EdgesBetweenFreeFaces(const AFREntList<FRFACE>& faces) {
  Edges edges;
  for (const MOD_FACE face : faces) {
    if (QueryMcPocketFeatureFaceAttrib(face)) continue;
    for (const MOD_FACE next : FacesAround(face)) {
      if (!QueryMcPocketFeatureFaceAttrib(next)) edges.AddUnique(face.find_common_coedge(next).edge());
    }
  }
  return edges;
}

struct ParallelEdges {
  FRUnitVector direction;
  Edges edges;
};

std::vector<ParallelEdges> ParallelClasses(const Edges& edges) {
  std::vector<ParallelEdges> parallels;
  DirectionClasses classes;
  for (const MOD_EDGE edge : edges) {
    if (edge.analytic_type() != mil_curve_type::line) continue;
    const FRUnitVector direction = edge.coedge().mid_tangent();
    // Opposite directions share a class. Find gives -1 for an unknown direction, so the maximum
    // picks whichever sense is known: once (0, 0, 1) has number 0, an edge along (0, 0, -1) finds
    // -1 and 0, and joins class 0.
    const int number = std::max(classes.Find(direction), classes.Find(-direction));
    if (number >= 0) {
      parallels[static_cast<std::size_t>(number)].edges.AddUnique(edge);
      continue;
    }
    // Add and push_back go together, which keeps the number of a class equal to its index in
    // parallels.
    classes.Add(direction);
    parallels.push_back({direction, {}});
    parallels.back().edges.Append(edge);
  }
  return parallels;
}

/// Whether a concave edge leaves the coedge's end at anything but a reflex corner: the ring would
/// not go on there.
bool IsObstructed(const McPocketUtil& util, const MOD_COEDGE& coedge, const MOD_COEDGE& neighbour) {
  MOD_COEDGE partner;
  return util.IsConcaveCoedge(neighbour, partner) &&
         FRVertexUtil::GetVertexConvexity(coedge, neighbour) != FRConvexity::concave;
}

bool CanStartRing(const McPocketUtil& util, const MOD_EDGE& edge) {
  const MOD_COEDGE coedge = edge.coedge();
  for (const MOD_COEDGE& side : {coedge, coedge.partner()}) {
    if (side.isNULL() || !side.loop().external()) return false;
    if (IsObstructed(util, side, side.previous()) || IsObstructed(util, side, side.next())) return false;
  }
  return true;
}

void AddFeature(const McPocketUtil& util, McPocketFeatureData& record, AFRList<FRMcPocketFeature*>& features) {
  FRMcPocketFeature* feature = nullptr;
  util.CreatePocketFeature(record, feature);
  features.AddUnique(feature);
}

/// The same ring seen from its other end.
void TurnToTwin(McPocketFeatureData& record) {
  ReverseRing(record);
  // A copy, because SharedEndFaces2 is overwritten next. It has a first face to compare with, as
  // ChooseRingEnds gives 0 when either end has no faces.
  const AFREntList<FRFACE> far = record.SharedEndFaces2;
  record.SharedEndFaces2 = record.SharedEndFaces1;
  record.SharedEndFaces1.Clear();
  for (const MOD_FACE face : far) {
    if (face.geometry_is_same(far[0])) record.SharedEndFaces1.AddUnique(face);
  }
  record.MultiThruFlag = 1;
}

void RecognizeRing(const McPocketUtil& util, McPocketFeatureData& record, AFRList<FRMcPocketFeature*>& features) {
  ClassifyRingWinding(record);
  int twin = 0;
  if (record.Type != FRMcFeatureType::Ring || !ChooseRingEnds(util, record, twin)) return;
  AddFeature(util, record, features);
  if (!twin) return;
  TurnToTwin(record);
  AddFeature(util, record, features);
}

}  // namespace

void ReverseRing(McPocketFeatureData& record) {
  // Direction and order turn together, so the ring keeps its winding when seen against its own
  // direction. The end faces stay as they are: callers set them afterwards.
  record.Direction = -record.Direction;
  record.CreatedShellFaces.Reverse();
  record.VirtualShellFaces.Reverse();
  record.OrderedShellFaces.Reverse();
  record.ShellEdges.Reverse();
}

void RecognizeFromEdges(const McPocketUtil& util, const AFREntList<FRFACE>& faces,
                        AFRList<FRMcPocketFeature*>& features) {
  for (const ParallelEdges& parallels : ParallelClasses(EdgesBetweenFreeFaces(faces))) {
    Edges seeds;
    for (const MOD_EDGE edge : parallels.edges) {
      if (CanStartRing(util, edge)) seeds.Append(edge);
    }
    FREdgeUtil::SortEdgesBasedOnLength(seeds);
    while (seeds.Count() >= kFewestWalls) {
      McPocketFeatureData record;
      const int closed = TraceEdgeRing(util, seeds[0], parallels.direction, record);
      // The trace enters its start edge before it walks, so even a failed one removes at least
      // seeds[0] and the loop comes to an end.
      seeds.RemoveList(record.ShellEdges);
      if (closed) RecognizeRing(util, record, features);
    }
  }
}
