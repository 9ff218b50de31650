/*
 * Derives the outline of a blind feature from the border of its end face where blends hide the
 * sharp edges. OutlineByOffsets measures for each border edge how far the blend across it pushes
 * the outline, extends a sheet within the border by these distances, and then finds the wall
 * behind each side by position. Offsets and border share one index, so their order must stay the
 * same throughout. RecordEdgesWithoutWall works later on the result: it reads the bottom sheet,
 * and for corners the depth and axis too.
 */
#include "parameterisers/offset_outline.h"

#include <cmath>

#include "fr/parameterisers/param_utils.h"
#include "parameterisers/edge_blends.h"

namespace {

using Coedges = AFREntList<FRCOEDGE>;
using Faces = AFREntList<FRFACE>;

Coedges BorderOf(const MOD_FACE& face) {
  Coedges border;
  MODENT_LIST coedges;
  face.external_loop().all_coedges(coedges);
  for (const MOD_COEDGE coedge : coedges) border.Append(coedge);
  return border;
}

/// The blend across an edge of the end face, if it bends towards the feature's walls.
const CflFeature* BlendAcross(const MOD_COEDGE& coedge, const TXPExtrudeFeature& feature) {
  const CflFeature* const blend = QueryCflFeatureFaceAttrib(FRFACE(coedge.owner_face_partner()));
  if (!blend || blend->GetTopolType() != CflTopolType::Edge || !blend->GetFeatureData() || !blend->GetGeom())
    return nullptr;
  const CflAngleType wanted = feature.ExtrudeType == TXP_BOSS ? CflAngleType::Convex : CflAngleType::Concave;
  return blend->GetGeom()->GetAngleType() == wanted ? blend : nullptr;
}

// Anything but a fillet of constant radius gives 0, so without a sharp curve the border edge stays
// where it is.
double RadiusOf(const CflFeature& blend) {
  const auto* const fillet = dynamic_cast<const CflConstEdgeFillet*>(blend.GetGeom());
  return fillet ? std::abs(fillet->GetRadius()) : 0;
}

/// How far the sharp edge is, or as far as the blend reaches when it has none.
double OffsetAt(const MOD_COEDGE& coedge, const CflFeature& blend) {
  MOD_CURVE sharp;
  if (!TXPParamUtils().GetIntersectionEdgeCurve(&blend, sharp)) return RadiusOf(blend);
  // For a fillet of radius 3 between a floor and an upright wall, the floor ends 3 before the
  // sharp edge, so the offset is 3. The curve was made for this call alone and is deleted after
  // measuring.
  FRPosition closest;
  sharp.GetClosestPoint(coedge.mid_pos(), closest);
  sharp.delete_curve();
  return closest.distance(coedge.mid_pos());
}

/// One for each coedge. Those that go on smoothly move by one distance, that of the first.
std::vector<double> OffsetsOf(const Coedges& border, const TXPExtrudeFeature& feature) {
  // Entries start at 0, which keeps edges without a matching blend in place.
  std::vector<double> offsets(border.Count());
  Coedges handled;
  for (const MOD_COEDGE coedge : border) {
    const CflFeature* const blend = BlendAcross(coedge, feature);
    if (!blend || handled.Contains(coedge)) continue;
    Coedges run;
    TXPParamUtils().GetSmoothlyConnectedOrderedCoedges(coedge, run);
    // The run must hold the coedge it started from, or that one would never get its offset.
    // Neighbours in a smooth run that moved by different distances would no longer meet; with 3
    // measured on the first, a line, arc and line all get 3. Coedges already handled keep the
    // offset of their run.
    run.AddUnique(coedge);
    const double offset = OffsetAt(coedge, *blend);
    for (int i = 0; i < border.Count(); ++i)
      if (run.Contains(border[i]) && BlendAcross(border[i], feature) && handled.AddUnique(border[i]))
        offsets[i] = offset;
  }
  return offsets;
}

/// Directly, or past the blend at the foot of the wall.
FRFACE WallAt(const MOD_COEDGE& coedge, const TXPExtrudeFeature& feature) {
  Faces beyond;
  beyond.Append(coedge.owner_face_partner());
  const CflFeature* const blend = QueryCflFeatureFaceAttrib(beyond[0]);
  // The direct neighbour comes first in the list, so it wins over the blend's supports if it is a
  // wall itself. If none is a wall, the null face returned makes SweepOutline treat the side as
  // upright.
  if (IsEdgeBlend(blend)) beyond.AddUniqueList(SupportsOf(*blend));
  for (const FRFACE& face : beyond)
    if (feature.ShellFaces.Contains(face)) return face;
  return {};
}

/// The sides of the outline run beside the edges from which they were moved.
void MapSides(const Coedges& border, const TXPExtrudeFeature& feature, Outline& outline) {
  MODENT_LIST sides;
  outline.sheet.all_edges(sides);
  for (const MOD_EDGE side : sides) {
    double least = HUGE_VAL;
    for (const MOD_COEDGE coedge : border) {
      const double distance = coedge.mid_pos().distance(side.mid_pos());
      // Distance alone could pick an adjacent edge where a side is short, so the direction has to
      // agree too. An arc's tangent at its middle is parallel to its chord, so arcs pass as lines
      // do. The entry is overwritten whenever a nearer coedge turns up.
      if (distance >= least || !parallel(coedge.mid_tangent(), side.end_pos() - side.start_pos())) continue;
      least = distance;
      outline.wallOfEdge[side] = WallAt(coedge, feature);
    }
  }
}

}  // namespace

Outline OutlineByOffsets(const TXPExtrudeFeature& feature) {
  if (feature.FeatType != TXP_BLIND) return {};
  const MOD_FACE end(feature.FeatureFaces[0]);
  const Coedges border = BorderOf(end);
  std::vector<double> offsets = OffsetsOf(border, feature);
  MODENT_LIST edges;
  for (const MOD_COEDGE coedge : border) edges.push(coedge.edge());
  MOD_BODY inner = mil_modeler->CreateProfileSheetBody(edges, nullptr, 0, end.planar_normal());
  Outline outline;
  // The inner sheet is only the start for the extended one and is deleted once that is made.
  if (!inner.isNULL()) outline.sheet = mil_modeler->CreateDiffExtrapolSheetBody(inner, edges, offsets.data(), 1);
  inner.delete_body();
  MapSides(border, feature, outline);
  return outline;
}

namespace {

bool NeedsPoint(const CflFeature* blend) {
  if (!blend || !blend->GetFeatureData() || !blend->GetTreeData()) return false;
  // An edge blend that is no cliff has two supports that meet in a sharp edge, so it needs no
  // point. Cliffs and corners do, unless edge features are already linked to them.
  const bool hasSharpEdge = blend->GetTopolType() == CflTopolType::Edge && !blend->GetFeatureData()->IsCliff();
  return !hasSharpEdge && blend->GetTreeData()->GetEdgeFeatures().Count() == 0;
}

/// On the outline, where the blend's edge was moved to.
FRPosition PointOnOutline(const FRPosition& near, const MOD_BODY& outline) {
  MODENT_LIST edges;
  outline.all_edges(edges);
  FRPosition nearest;
  double least = HUGE_VAL;
  for (const MOD_EDGE edge : edges) {
    FRPosition closest;
    edge.getClosestPointOn(near, closest);
    if (closest.distance(near) < least) least = closest.distance(near), nearest = closest;
  }
  return nearest;
}

/// Where two sides of the outline meet, half way up.
FRPosition PointAtCorner(const FRPosition& near, const TXPExtrudeFeature& feature) {
  MODENT_LIST edges;
  feature.BottomProfileSheet.all_edges(edges);
  FRPosition nearest;
  double least = HUGE_VAL;
  for (const MOD_EDGE edge : edges) {
    // Start points are enough: in a closed outline, the end of one edge is the start of the next.
    const FRPosition corner = edge.start_pos();
    if (corner.distance(near) < least) least = corner.distance(near), nearest = corner;
  }
  // The axis points to the bottom, so going against it leads up: with a depth of 10, the point
  // lies 5 above the corner.
  return nearest - feature.Axis * (feature.Depth / 2);
}

}  // namespace

void RecordEdgesWithoutWall(const TXPExtrudeFeature& feature) {
  for (const CflFeature* blend : feature.BottomFillets) {
    if (!NeedsPoint(blend)) continue;
    const CflFeatureData& data = *blend->GetFeatureData();
    const FRPosition near = MOD_FACE(data.GetFace()).get_point_on_face();
    const FRPosition point = blend->GetTopolType() == CflTopolType::Edge
                                 ? PointOnOutline(near, feature.BottomProfileSheet)
                                 : PointAtCorner(near, feature);
    RecordSharpEdge(*blend, point, data.GetPrimarySupport());
  }
}
