#include "fr/topology.h"
#include "pockets/pool/pocket_util.h"

namespace {

FRUnitVector DirectionOf(const McPocketFeatureData& record) {
  if (record.Direction != FRNullVector) return record.Direction;
  return record.CreatedEndFaces.Count() > 0 ? -MOD_FACE(record.CreatedEndFaces[0]).planar_normal() : FRUnitVector();
}

/// The middle of the first coedge that leads to the face; the origin without one.
FRPosition FootOf(const MOD_FACE& wall, const MODENT_LIST& loop) {
  for (const MOD_COEDGE coedge : loop) {
    if (coedge.owner_face_partner() == wall) return coedge.mid_pos();
  }
  return {};
}

}  // namespace

/// Two walls follow each other either way round: which comes first is seen from the sense in which
/// corners and walls alternate around the direction.
void McPocketUtil::OrientTwoWallShell(McPocketFeatureData* record, const MODENT_LIST& loop) const {
  if (!record || record->ShellEdges.Count() != 2 || record->OrderedShellFaces.Count() != 2) return;
  const FRUnitVector direction = DirectionOf(*record);
  if (direction == FRNullVector) return;

  FRPosition points[] = {MOD_EDGE(record->ShellEdges[0]).mid_pos(), FootOf(record->OrderedShellFaces[0], loop),
                         MOD_EDGE(record->ShellEdges[1]).mid_pos(), FootOf(record->OrderedShellFaces[1], loop)};
  for (FRPosition& point : points) point = point.project_on_plane(FRPosition(), direction);
  const double area = GetSignedAreaOfPolygon(4, points, direction);
  if (record->Type == FRMcFeatureType::Island ? area < 0 : area > 0) record->OrderedShellFaces.Reverse();
}

int McPocketUtil::HasNonManifoldFaces(const McPocketFeatureData& record, Faces& manifold) const {
  Faces faces = record.OrderedShellFaces;
  faces.AddList(record.CreatedEndFaces);
  for (const CflFeature* blend : record.Fillets) {
    if (blend && blend->GetFeatureData()) faces.Append(blend->GetFeatureData()->GetFace());
  }
  for (const FRFACE& face : faces) {
    if (manifold.Contains(face)) continue;
    Faces single;
    single.Append(face);
    if (FRNonManifoldUtil::IsNonManifoldEntityPresent(single)) return 1;
    manifold.Append(face);
  }
  return 0;
}
