#include "parameterisers/extrude_faces.h"

#include <algorithm>
#include <cmath>

#include "fr/parameterisers/extrude_recognizer.h"
#include "fr/parameterisers/param_utils.h"
#include "fr/profiles.h"
#include "fr/topology.h"
#include "parameterisers/edge_blends.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;
using Blends = AFRList<CflFeature*>;

/// Square to all of the walls, whether or not they touch; null when they are parallel.
FRUnitVector SquareTo(const Faces& walls) {
  for (const MOD_FACE a : walls)
    for (const MOD_FACE b : walls) {
      const FRVector square = FRVector(a.planar_normal()) * FRVector(b.planar_normal());
      if (square.len() > FR_RESANG) return normalise(square);
    }
  return {};
}

/// From the top to the bottom: into the floor of a pocket, out of the cap of a boss.
FRUnitVector AxisOf(const TXPExtrudeFeature& feature) {
  if (feature.EndFaces.Count() > 0) {
    const FRUnitVector normal = MOD_FACE(feature.EndFaces[0]).planar_normal();
    return feature.ExtrudeType == TXP_BOSS ? normal : -normal;
  }
  FRUtilPocketFeature pocket;
  pocket.SetCreatedShellFaces(feature.ShellFaces);
  pocket.SetSharedEndFaces(feature.SupportFaces);
  FRUnitVector axis;
  FRPocketParameterizer().GetPocketAxis(&pocket, &axis);
  return axis == FRNullUnitVector ? SquareTo(feature.ShellFaces) : axis;
}

bool IsAcross(const MOD_FACE& face, const FRUnitVector& axis) {
  return face.is_planar() && parallel(face.planar_normal(), axis);
}

Faces BesideEnds(const TXPExtrudeFeature& feature) {
  Faces convex, beside;
  TXPParamUtils().GetNeigborFacesIgnoringChamfil(feature.EndFaces, convex, beside);
  return beside.AddUniqueList(convex);
}

/// What the feature opens onto, or stands on, for hosts that name only its own faces.
Faces AroundFeature(const TXPExtrudeFeature& feature) {
  Faces convex, concave;
  TXPParamUtils().GetNeigborFacesIgnoringChamfil(feature.FeatureFaces, convex, concave);
  return feature.ExtrudeType == TXP_BOSS ? concave : convex;
}

/// Not the part around the mouth, which a rounded floor may reach without a wall in between.
void MoveBesideEnd(const FRFACE& support, TXPExtrudeFeature& feature) {
  if (!IsAcross(support, feature.Axis) && feature.SupportFaces.Remove(support))
    feature.EndSupportFaces.AddUnique(support);
}

/// Across the edge, or past a marked blend there.
bool LeadsToWall(const MOD_COEDGE& coedge, const TXPExtrudeFeature& feature) {
  const FRFACE across = coedge.owner_face_partner();
  return feature.ShellFaces.Contains(across) ||
         TXPParamUtils().IsSpringFound(feature.ShellFaces, QueryCflFeatureFaceAttrib(across));
}

/// Whether the face goes on beside a wall: it stands upright and meets the wall in an edge along the axis. There
/// the feature is open.
bool StandsBesideWall(const MOD_FACE& face, const TXPExtrudeFeature& feature) {
  if (!face.is_planar() || std::abs(face.planar_normal() % feature.Axis) > FR_RESANG) return false;
  const std::vector<MOD_COEDGE> coedges = CoedgesOf(face);
  return std::any_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
    return parallel(coedge.mid_tangent(), feature.Axis) && LeadsToWall(coedge, feature);
  });
}

/// Flatter than any wall with a draft.
bool IsSlanted(const MOD_FACE& face, const FRUnitVector& axis) {
  constexpr double kMostDraft = 0.35;  // radians
  return std::abs(face.normal(face.get_point_on_face()) % axis) > std::sin(kMostDraft);
}

/// Adds the flat faces across the axis that lie beyond a rim, which may have been bevelled more than once.
void CrossRim(const MOD_COEDGE& from, const FRUnitVector& axis, int mostBevels, Faces& beyond) {
  MODENT_LIST facing;
  FRCoedgeUtil::GetOppositeFacingCoedges(from, &facing, 1);
  for (const MOD_COEDGE far : facing) {
    const MOD_FACE next = far.owner_face_partner();
    if (IsAcross(next, axis))
      beyond.AddUnique(next);
    else if (mostBevels > 1 && IsSlanted(next, axis))
      CrossRim(far.partner(), axis, mostBevels - 1, beyond);
  }
}

/// Beyond a rounding or bevel that nobody marked, the flat faces across the axis; the face itself without any. A slope
/// with the feature in its midst is no bevel.
Faces BeyondRim(const MOD_FACE& rim, const TXPExtrudeFeature& feature) {
  constexpr int kMostBevels = 3;
  Faces beyond;
  for (const MOD_COEDGE& coedge : CoedgesOf(rim)) {
    const bool isPierced = rim.is_planar() && !coedge.loop().external();
    const bool runsAlongWall = std::abs(coedge.mid_tangent() % feature.Axis) < 0.5;
    if (!isPierced && runsAlongWall && LeadsToWall(coedge, feature))
      CrossRim(coedge, feature.Axis, kMostBevels, beyond);
  }
  if (beyond.Count() == 0) beyond.Append(rim);
  return beyond;
}

/// One wall or the other may go on beyond the mouth. What it alone meets farther up isn't the part around the feature.
void LeaveOutBeyondMouth(TXPExtrudeFeature& feature) {
  Faces mouth, beyond;
  int goOn = 0;
  for (const MOD_FACE wall : feature.ShellFaces) {
    Faces inwards, outwards;
    for (const MOD_COEDGE& coedge : CoedgesOf(wall)) {
      const FRFACE across = coedge.owner_face_partner();
      if (feature.SupportFaces.Contains(across)) (LeadsInwards(coedge, feature) ? inwards : outwards).AddUnique(across);
    }
    goOn += inwards.Count() > 0;
    mouth.AddUniqueList(inwards);
    (inwards.Count() > 0 ? beyond : mouth).AddUniqueList(outwards);
  }
  if (2 * goOn < feature.ShellFaces.Count()) feature.SupportFaces.RemoveList(beyond.RemoveList(mouth));
}

}  // namespace

bool IsUpright(const MOD_FACE& face, const FRUnitVector& axis) {
  Faces one, spurious;
  one.Append(face);
  TXPExtrudeRecognizer().GetNonExtrudeSpuriousFeatureFaces(axis, one, spurious);
  return spurious.Count() == 0 && !IsSlanted(face, axis);
}

bool LeadsInwards(const MOD_COEDGE& coedge, const TXPExtrudeFeature& feature) {
  const FRConvexity inwards = feature.ExtrudeType == TXP_BOSS ? FRConvexity::convex : FRConvexity::concave;
  return ConvexityOf(coedge.edge_mid_convexity()) == inwards;
}

bool LeadsInwards(const MOD_FACE& face, const Faces& others, const TXPExtrudeFeature& feature) {
  const std::vector<MOD_COEDGE> coedges = CoedgesOf(face);
  return std::any_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& coedge) {
    return others.Contains(coedge.owner_face_partner()) && LeadsInwards(coedge, feature);
  });
}

CoedgeReach ReachOf(const Faces& faces, const FRUnitVector& along) {
  MODENT_LIST coedges;
  for (const MOD_FACE face : faces) face.GetAllCoedges(coedges);
  return ReachAlong(coedges, along);
}

void ClassifyFaces(TXPExtrudeFeature& feature) {
  feature.ShellFaces = feature.FeatureFaces;
  feature.SupportFaces = feature.OtherFaces.Count() > 0 ? feature.OtherFaces : AroundFeature(feature);
  if (feature.FeatType == TXP_BLIND) {
    feature.EndFaces.Append(feature.FeatureFaces[0]);
    feature.ShellFaces.Remove(feature.FeatureFaces[0]);
  }
  feature.Axis = AxisOf(feature);
  for (const FRFACE& step : Faces(feature.ShellFaces))
    if (IsAcross(step, feature.Axis)) feature.EndFaces.AddUnique(step);
  feature.ShellFaces.RemoveList(feature.EndFaces);
  for (const FRFACE& beside : BesideEnds(feature)) MoveBesideEnd(beside, feature);
  for (const FRFACE& support : Faces(feature.SupportFaces)) {
    const CflFeature* const blend = QueryCflFeatureFaceAttrib(support);
    if (IsAcross(support, feature.Axis) || TXPParamUtils().IsSpringFound(feature.FeatureFaces, blend)) continue;
    feature.SupportFaces.Remove(support);
    if (StandsBesideWall(support, feature))
      feature.EndSupportFaces.AddUnique(support);
    else
      feature.SupportFaces.AddUniqueList(BeyondRim(support, feature));
  }
  LeaveOutBeyondMouth(feature);
}

FRUtilPocketFeature AsPocket(const TXPExtrudeFeature& feature) {
  Blends atEnds = feature.TopFillets;
  Faces blended;
  GetCflFeatureFaces(atEnds.AddUniqueList(feature.BottomFillets), blended);
  return {feature.ShellFaces, feature.EndSupportFaces, feature.EndFaces, feature.SupportFaces, {}, blended};
}

namespace {

Blends BlendsOn(const TXPExtrudeFeature& feature) {
  Faces around;
  FRFaceUtil::GetAdjacentFaces(feature.FeatureFaces, around);
  around.AddUniqueList(feature.FeatureFaces).RemoveList(feature.ExcludedFaces);
  Blends blends;
  for (const FRFACE& face : around) {
    CflFeature* const blend = QueryCflFeatureFaceAttrib(face);
    if (IsEdgeBlend(blend) && TXPParamUtils().IsSpringFound(feature.FeatureFaces, blend)) blends.AddUnique(blend);
  }
  return blends;
}

/// The list that the first support in question decides for; null for a blend that touches neither end.
Blends* EndOf(const CflFeature& blend, TXPExtrudeFeature& feature) {
  for (const FRFACE& support : SupportsOf(blend)) {
    if (feature.EndFaces.Contains(support)) return &feature.BottomFillets;
    if (feature.SupportFaces.Contains(support)) return &feature.TopFillets;
  }
  return nullptr;
}

bool JoinsWalls(const CflFeature& blend, const TXPExtrudeFeature& feature) {
  Faces walls = feature.ShellFaces;
  walls.AddUniqueList(feature.EndSupportFaces);
  return TXPParamUtils().IsSpring1Found(walls, &blend) && TXPParamUtils().IsSpring2Found(walls, &blend);
}

/// Rounded corners between two of the feature's walls belong to its shape, as walls. Those beside a face of the part
/// don't.
Faces RoundedCorners(const TXPExtrudeFeature& feature) {
  const TXPParamUtils utils;
  Faces corners;
  for (const CflFeature* blend : feature.ShellFillets) {
    if (!utils.IsSpring1Found(feature.ShellFaces, blend) || !utils.IsSpring2Found(feature.ShellFaces, blend)) continue;
    for (const FRFACE& face : blend->GetFeatureData()->GetFaceList())
      if (IsUpright(face, feature.Axis)) corners.AddUnique(face);
  }
  return corners;
}

/// Where blends meet. One that borders on the feature's end looks like a wall there.
Faces CornerPatches(const Faces& walls) {
  Faces patches;
  for (const FRFACE& wall : walls) {
    const CflFeature* const blend = QueryCflFeatureFaceAttrib(wall);
    if (blend && blend->GetTopolType() == CflTopolType::Vertex) patches.Append(wall);
  }
  return patches;
}

void AddCrossing(Blends& blends) {
  for (const CflFeature* blend : Blends(blends)) blends.AddUniqueList(blend->GetCrossFeatures());
}

}  // namespace

void ClassifyBlends(TXPExtrudeFeature& feature) {
  for (CflFeature* blend : BlendsOn(feature)) {
    Blends* const end = EndOf(*blend, feature);
    if (end)
      end->AddUnique(blend);
    else if (JoinsWalls(*blend, feature))
      feature.ShellFillets.AddUnique(blend);
  }
  AddCrossing(feature.BottomFillets);
  AddCrossing(feature.TopFillets);
  feature.BottomFillets.RemoveList(feature.ShellFillets);
  feature.TopFillets.RemoveList(feature.ShellFillets);

  const Faces corners = RoundedCorners(feature);
  Faces blended = AsPocket(feature).GetEndFilletFaces();
  GetCflFeatureFaces(feature.ShellFillets, blended);
  blended.RemoveList(corners);
  blended.AddUniqueList(CornerPatches(feature.ShellFaces));
  feature.ShellFaces.AddUniqueList(corners);
  for (Faces* faces : {&feature.EndFaces, &feature.ShellFaces, &feature.SupportFaces, &feature.EndSupportFaces})
    faces->RemoveList(blended);
  // What a blend at an end leans on stands beside that end.
  for (const CflFeature* blend : feature.BottomFillets)
    if (blend->GetFeatureData())
      for (const FRFACE& support : SupportsOf(*blend)) MoveBesideEnd(support, feature);
}
