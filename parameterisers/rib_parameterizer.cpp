#include <algorithm>
#include <cmath>

#include "fr/parameterisers/param_utils.h"
#include "fr/parameterisers/rib.h"
#include "fr/ribs.h"
#include "fr/topology.h"
#include "parameterisers/rib_blends.h"
#include "parameterisers/rib_faces.h"
#include "parameterisers/rib_outline.h"
#include "parameterisers/rounded_rib.h"

// A rib is measured between the planes of its two sides. Its outline lies half way between them, where the faces from
// side to side are cut; blends count as the sharp edges that they replaced.

namespace {

using Faces = AFREntList<FRFACE>;

/// The one rib that has the face, of any thickness. False when there are several, or none.
bool FindRib(const MOD_FACE& picked, Faces& own, Faces& around) {
  constexpr double kAnyThickness = 10000.0;
  FRRibControls controls;
  controls.SetMaxAllowedRibThickness(kAnyThickness);
  controls.SetAllowFillets(1);
  Faces start;
  start.Append(picked);
  AFRList<FRRibFeature*> ribs;
  RfrRecognizeRibsLocal(picked.body(), start, ribs, controls);
  const bool isOne = ribs.Count() == 1;
  if (isOne) {
    own = ribs[0]->GetRibEndFaces();
    own.AddUniqueList(ribs[0]->GetRibShellFaces()).AddUniqueList(ribs[0]->GetRibSharedFaces());
    AddFacesBetweenSides(own);
    around = ribs[0]->GetRibSupportFaces();
    around.AddUniqueList(ribs[0]->GetRibOtherFaces());
    Faces convex;
    TXPParamUtils().GetNeigborFacesIgnoringChamfil(own, convex, around);
  }
  RfrCleanupList(ribs);
  return isOne;
}

/// The face with the nearest opposite one, and that one, which may belong to the part as well. Found from its top, or
/// from a side whose chamfers hide the other faces, a rib may look as thick as it is long. None when the picked face is
/// one of the two between which it was found.
Faces ThinnerSides(const MOD_FACE& picked, const Faces& rib) {
  Faces sides, others = rib;
  if (picked == rib[0] || AreOpposite(rib[0], picked)) return sides;
  FRFaceUtil::GetAdjacentFaces(rib, others);
  double least = HUGE_VAL;
  for (const MOD_FACE a : rib)
    for (const MOD_FACE b : others) {
      const double distance = AreOpposite(a, b) ? DepthBehind(a, b) : HUGE_VAL;
      if (distance >= least) continue;
      least = distance;
      sides.Clear();
      sides.Append(a).Append(b);
    }
  return sides;
}

/// Between the planes of the two sides, which lean by the same angle. The thickness of drafted ones changes
/// with the height: it is left open.
void MeasureSides(TXPRibFeature& feature) {
  const MOD_FACE first(feature.m_EndFaces1[0]), second(feature.m_EndFaces2[0]);
  const FRUnitVector normal1 = first.planar_normal(), normal2 = second.planar_normal();
  const FRPosition onFirst = first.get_point_on_face(), onSecond = second.get_point_on_face();
  const double angle = std::acos(std::clamp(-(normal1 % normal2), -1.0, 1.0)) / 2;
  const double distance = std::abs((onFirst - onSecond) % normal2);
  feature.m_MidPlaneNormal = normalise(FRVector(normal1) - FRVector(normal2));
  feature.m_MidPlanePoint = onFirst - feature.m_MidPlaneNormal * (distance / std::cos(angle) / 2);
  feature.m_DraftAngle = angle < FR_RESABS ? 0 : angle;
  if (feature.m_DraftAngle == 0)
    feature.m_Thickness = distance;
  else
    feature.m_DraftPlaneNormal = normalise(FRVector(normal1) + FRVector(normal2));
}

double DistanceToMiddle(const TXPRibFeature& feature, const FRPosition& point) {
  return std::abs((point - feature.m_MidPlanePoint) % feature.m_MidPlaneNormal);
}

/// The width of a drafted rib is that of its flat top or, where a rounding took it, that between the sharp
/// edges that the rounding replaced.
void MeasureTop(TXPRibFeature& feature) {
  if (feature.m_DraftAngle == 0) return;
  for (const MOD_FACE top : feature.m_ShellFaces) {
    if (!top.is_planar() || !parallel(top.planar_normal(), feature.m_DraftPlaneNormal)) continue;
    const MOD_FACE side(feature.m_EndFaces1[0]);
    const FRPosition inMiddle =
        top.get_point_on_face().project_on_plane(feature.m_MidPlanePoint, feature.m_MidPlaneNormal);
    const double distance = std::abs((side.get_point_on_face() - inMiddle) % side.planar_normal());
    feature.m_Thickness = 2 * distance / std::cos(feature.m_DraftAngle);
    feature.m_DraftPlaneFace = top;
    return;
  }
  for (const CflFeature* fillet : feature.m_TriTangentFillets) {
    for (const CflEdgeFeature* edge : fillet->GetTreeData()->GetEdgeFeatures()) {
      double point[3];
      edge->GetPoint(point);
      feature.m_Thickness = 2 * DistanceToMiddle(feature, FRPosition(point));
      if (feature.m_Thickness > FR_KERN_RESNOR) return;
    }
  }
}

/// On the flat top, else at the lower end of the outline.
void PlaceDraftPlane(TXPRibFeature& feature) {
  if (feature.m_DraftAngle == 0) return;
  const MOD_FACE top(feature.m_DraftPlaneFace);
  if (!top.isNULL()) {
    feature.m_DraftPlanePoint = top.get_point_on_face();
    return;
  }
  double lowest = HUGE_VAL;
  for (const MOD_EDGE edge : feature.m_ProfileEdges) {
    const double height = (edge.mid_pos() - feature.m_MidPlanePoint) % feature.m_DraftPlaneNormal;
    if (height >= lowest) continue;
    lowest = height;
    feature.m_DraftPlanePoint = edge.mid_pos();
  }
}

}  // namespace

int TXPRibParameterizer::BuildChain(const MOD_FACE& picked, MODENT_LIST& rib, MODENT_LIST& others) const {
  if (picked.isNULL()) return 0;
  Faces own, around;
  if (!FindRib(picked, own, around) && !FindRoundedRib(picked, own, around)) return 0;
  const Faces sides = ThinnerSides(picked, own);
  Faces thinner, aroundThinner;
  if (sides.Count() > 0 && sides[0] != own[0] && FindRib(sides[0], thinner, aroundThinner)) {
    own = thinner;
    around = aroundThinner;
  }
  around.RemoveList(sides);
  for (const Faces& faces : {sides, own})  // sides first: they are measured
    for (const FRFACE& face : faces) rib.add(face);
  for (const FRFACE& face : around) others.push(face);
  return 1;
}

int TXPRibParameterizer::ParameterizeFeature(TXPRibFeature* feature) const {
  if (!feature || feature->m_FeatureFaces.Count() == 0) return 0;
  TXPRibFeature result;
  result.m_FeatureFaces = feature->m_FeatureFaces;
  result.m_OtherFaces = feature->m_OtherFaces;
  result.m_SupportFaces = feature->m_SupportFaces;
  SortRibFaces(result);
  if (result.m_EndFaces1.Count() == 0 || result.m_EndFaces2.Count() == 0) return 0;
  SortRibBlends(result);
  MeasureSides(result);
  MeasureTop(result);
  DrawRibOutline(result);
  PlaceDraftPlane(result);
  *feature = result;
  return 1;
}
