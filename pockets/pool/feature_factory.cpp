/*
 * Fills a new or reused feature from a candidate record. Walls, flags and copies of the blends are
 * handled alike for all types; then the type decides which end faces are set, where the bottom
 * point lies and whether the axis is replaced. The faces are tagged once the lists are in the
 * feature, because tagging is given nothing but the feature. The record loses its list of blends
 * on the way, so it can't be used twice for the same result.
 */
#include "fr/topology.h"
#include "pockets/model/attributes.h"
#include "pockets/pool/pocket_util.h"

// How a candidate record becomes the feature that hosts see.

namespace {

int NextFeatureID() {
  static int last = 0;
  return ++last;
}

/// The record only points to blends of the faces' marks, which may go before the feature does.
AFRList<CflFeature*> CopiesOf(const AFRList<CflFeature*>& fillets) {
  AFRList<CflFeature*> copies;
  for (const CflFeature* fillet : fillets) {
    if (fillet) copies.Append(fillet->Copy());
  }
  return copies;
}

void SetAxis(FRMcPocketFeature& feature, const FRUnitVector& direction) {
  double axis[3];
  direction.get(axis);
  feature.SetAxis(axis);
}

void SetBottom(FRMcPocketFeature& feature, const FRPosition& bottom) {
  double point[3];
  bottom.get(point);
  feature.SetBottomAxialPoint(point);
}

// Without faces the bottom point stays as it was, which the island case relies on. On a plane
// square to the axis, any point of the face gives the same height.
void SetBottomOnFirst(FRMcPocketFeature& feature, const AFREntList<FRFACE>& faces) {
  if (faces.Count() > 0) SetBottom(feature, MOD_FACE(faces[0]).get_point_on_face());
}

void CopyWallsAndFlags(const McPocketFeatureData& record, FRMcPocketFeature& feature) {
  feature.SetType(record.Type);
  feature.SetBottomFilletFlag(record.BottomFilletFlag);
  feature.SetOpenSlotWithIslandFlag(record.OpenSlotWithIslandFlag);
  feature.SetGenericProtrusionFlag(record.GenericProtrusionFlag);
  feature.SetMillTurnFlatFlag(record.MillTurnFlatFlag);
  feature.SetCliffFeatureFlag(record.CliffFeatureFlag);
  feature.SetDegenerateFlag(record.DegenerateFlag);
  feature.SetMultiThruFlag(record.MultiThruFlag);
  feature.SetCreatedShellFaces(record.CreatedShellFaces);
  feature.SetSharedShellFaces(record.SharedShellFaces);
  feature.SetVirtualShellFaces(record.VirtualShellFaces);
  feature.SetVirtualOpenShellFaces(record.VirtualOpenShellFaces);
  feature.SetOrderedShellFaces(record.OrderedShellFaces);
  feature.SetShellEdges(record.ShellEdges);
}

void FinishFloorPocket(const McPocketFeatureData& record, FRMcPocketFeature& feature) {
  feature.SetCreatedEndFaces(record.CreatedEndFaces);
  feature.SetSharedEndFaces1(record.SharedEndFaces1);
  feature.SetSharedEndFaces2(record.SharedEndFaces2);
  SetBottomOnFirst(feature, record.CreatedEndFaces);
  TagFeatureFaces(&feature);
  TagSupportFaces(&feature);
}

/// The highest point of the walls: nearest to a point far above.
FRPosition TipOf(const AFREntList<FRFACE>& walls, const FRUnitVector& up) {
  // From so far away, sideways offsets hardly count against height. With a box diagonal of 10 the
  // point lies 10000 above the middle, and a wall point 5 to the side is only about 0.00125
  // farther away than one straight below it.
  constexpr double kFar = 1e3;  // sizes of the walls
  const FRBox box = FRFaceUtil::GetUnionBox(walls);
  const FRPosition above = interpolate(box.low(), box.high(), 0.5) + up * (kFar * (box.high() - box.low()).len());
  FRPosition tip = box.low();
  for (const MOD_FACE wall : walls) {
    const FRPosition highest = wall.get_closest_point(above);
    if (highest.distance(above) < tip.distance(above)) tip = highest;
  }
  return tip;
}

/// The record was made from the face below the island: its ends change places.
void FinishIsland(const McPocketFeatureData& record, FRMcPocketFeature& feature) {
  feature.SetCreatedEndFaces(record.SharedEndFaces2);
  feature.SetSharedEndFaces2(record.CreatedEndFaces);
  feature.SetFeatureExtendedFlag(record.SharedEndFaces2.Count() > 1);
  // An island without a top face, such as one that ends in a tip, takes its point from the walls.
  // This needs at least one created end face in the record, whose normal points up the island.
  // With a top face, the next call sets the point instead.
  if (record.SharedEndFaces2.Count() == 0)
    SetBottom(feature, TipOf(record.CreatedShellFaces, MOD_FACE(record.CreatedEndFaces[0]).planar_normal()));
  SetBottomOnFirst(feature, record.SharedEndFaces2);
  TagFeatureFaces(&feature);
}

void FinishPassage(const McPocketFeatureData& record, FRMcPocketFeature& feature) {
  // This replaces an axis that was taken from a created end face before.
  SetAxis(feature, record.Direction);
  if (record.Type == FRMcFeatureType::Ring) {
    SetBottomOnFirst(feature, record.SharedEndFaces1);
  } else {
    SetBottom(feature, record.BottomPoint);
  }
  feature.SetSharedEndFaces1(record.SharedEndFaces1);
  feature.SetSharedEndFaces2(record.SharedEndFaces2);
  TagFeatureFaces(&feature);
}

}  // namespace

int McPocketUtil::CreatePocketFeature(McPocketFeatureData& record, FRMcPocketFeature*& feature) const {
  if (!feature) feature = new FRMcPocketFeature;

  feature->SetFeatureExtendedFlag(0);
  CopyWallsAndFlags(record, *feature);
  // A reused feature still holds its former copies. They are deleted only after the new list is in
  // place, so that it never points to deleted blends.
  AFRList<CflFeature*> replaced = feature->GetFillets();
  feature->SetFillets(CopiesOf(record.Fillets));
  CflDeleteFeatures(replaced);
  // Only the pointers go; the blends themselves still belong to the marks.
  record.Fillets.Clear();
  if (record.CreatedEndFaces.Count() > 0) SetAxis(*feature, -MOD_FACE(record.CreatedEndFaces[0]).planar_normal());

  switch (record.Type) {
    case FRMcFeatureType::Floor:
      FinishFloorPocket(record, *feature);
      break;
    case FRMcFeatureType::Island:
      FinishIsland(record, *feature);
      break;
    case FRMcFeatureType::Through:
    case FRMcFeatureType::Ring:
    case FRMcFeatureType::CornerThrough:
      FinishPassage(record, *feature);
      break;
    case FRMcFeatureType::None:
      break;
  }
  // A reused feature gets a new number as well.
  feature->SetFeatureID(NextFeatureID());
  return 1;
}
