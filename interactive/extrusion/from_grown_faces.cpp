#include "foundation/entity_lists.h"
#include "fr/interactive/utils.h"
#include "fr/topology.h"
#include "interactive/extrusion/companions.h"
#include "interactive/extrusion/extrusion.h"
#include "interactive/extrusion/feature_sweep.h"
#include "interactive/extrusion/grown_faces.h"
#include "interactive/extrusion/removed_volume.h"
#include "interactive/face_roles.h"
#include "interactive/suppression_steps.h"
#include "topology/coedges.h"

// On real parts holes, blends and other features cut into the walls, and an outline with one height
// doesn't tell the feature any more. Its faces still do: what their removal changes is its volume.

namespace {

using Faces = AFREntList<FRFACE>;

/// What the removal of a cut fills, or that of a boss takes away; null when the faces are neither. The part
/// stays as it is.
MOD_BODY VolumeBehind(const Faces& faces, VOLUME_TYPE type) {
  MOD_BODY body = MOD_FACE(faces[0]).body();
  if (faces.Count() >= body.num_faces()) return {};
  FRVolumeFeature volume(faces, {}, VolumeTypeOf(type));
  return VolumeOfRemoval(body, [&] {
    MOD_BODY solid;
    SuppressionSteps().SuppressVolumeFeature(body, volume, solid, 1, 1);
    return solid;
  });
}

/// Flat ends through which the part goes on.
Faces StepsOf(const Faces& wallsAndEnds) {
  Faces steps;
  for (const MOD_FACE face : wallsAndEnds)
    if (face.is_planar() && face.num_internal_loops() == 1) steps.Append(face);
  return steps;
}

/// A shoulder between two ends of a shaft that aren't equally thick ends at a step on either side. One of them has to
/// stay, and leads from one end of the shaft to the other. Null when that doesn't help.
MOD_BODY VolumeBesideStep(GrownFeature& feature, VOLUME_TYPE type) {
  const Faces steps = StepsOf(feature.wallsAndEnds);
  if (steps.Count() != 2) return {};
  for (const FRFACE& step : steps) {
    Faces others = feature.all;
    others.Remove(step);
    const MOD_BODY solid = VolumeBehind(others, type);
    if (solid.isNULL()) continue;
    feature.all = others;
    return solid;
  }
  return {};
}

/// Or more. A wall in pieces counts once.
bool HasThreeSurfaces(const Faces& faces) {
  Faces surfaces;
  for (const MOD_FACE face : faces) {
    const auto isPiece = [&](const MOD_FACE& other) { return other.geometry_is_same(face); };
    if (std::none_of(surfaces.begin(), surfaces.end(), isPiece)) surfaces.Append(face);
    if (surfaces.Count() == 3) return true;
  }
  return false;
}

FaceRoles RolesOf(const Faces& faces, const FRUnitVector& sweep) {
  FaceRoles roles;
  for (const MOD_FACE face : faces) (RunsAlong(face, sweep) ? roles.createdShell : roles.createdEnd).Append(face);
  Faces around;
  FRFaceUtil::GetAdjacentFaces(faces, around);
  for (const MOD_FACE face : around) {
    if (!faces.Contains(face)) (RunsAlong(face, sweep) ? roles.supportShell : roles.supportEnd).AddUnique(face);
  }
  roles.created = faces;
  return roles;
}

/// Along a part of its outline, as the floor of a wide step has: else it is only beside a wall of something else.
bool HasWallsAround(const MOD_FACE& face) {
  constexpr double kLeastShare = 0.15;
  double enclosed = 0, all = 0;
  for (const MOD_COEDGE& coedge : CoedgesOf(face.external_loop())) {
    const double length = coedge.edge().length();
    all += length;
    if (ConvexityOf(coedge.edge_mid_convexity()) == FRConvexity::concave) enclosed += length;
  }
  return enclosed > kLeastShare * all;
}

void Store(const GrownFeature& grown, const FeatureSweep& sweep, const MOD_BODY& solid, ExtrusionWork& work) {
  work.StartAfresh();
  IfrExtrusionFeature& feature = work.feature;
  feature.SetSolid(solid);
  double vector[3];
  sweep.along.get(vector);
  feature.SetSweepDir(vector);
  feature.SetDraftAngle(sweep.draft);
  const FRUnitVector direction = normalise(sweep.along);
  const MOD_FACE section = LargestAcross(direction, FacesOf(solid));
  if (!section.isNULL()) feature.SetSheetBody(section.make_sheet());
  RolesOf(grown.all, direction).StoreIn(feature);
}

/// Takes the solid over. Faces that only come off with others are no feature when that has no depth, such as the
/// shoulder in a hole when it is picked as a boss.
bool StoreIfDeep(const GrownFeature& grown, MOD_BODY solid, ExtrusionWork& work) {
  if (solid.isNULL()) return false;
  const FeatureSweep sweep = SweepBehind(grown, solid, work.type);
  if (sweep.along.len() > FR_KERN_RESABS) {
    Store(grown, sweep, solid, work);
    return true;
  }
  solid.delete_body();
  return false;
}

/// Only the top tells how far down a boss in a corner goes: one that points elsewhere is something else.
bool ExtrudeCornerBoss(ExtrusionWork& work, const MOD_FACE& top) {
  if (!top.is_planar()) return false;
  ExtrusionWork boss{work.type, work.extendArcs, {}};
  if (!ExtrudeFeatureFromGrownFaces(boss, GrowBossToItsFoot(top, BossPlace::inCorner))) return false;
  double sweep[3];
  boss.feature.GetSweepDir(sweep);
  if (parallel(top.planar_normal(), FRVector(sweep)) != -1) return false;
  work.StartAfresh();
  work.feature = boss.feature;
  return true;
}

}  // namespace

bool ExtrudeWithCompanions(ExtrusionWork& work, const GrownFeature& grown) {
  if (GoesAlone(grown.all, work.type)) return false;
  GrownFeature whole = grown;
  const MOD_BODY solid = AddCompanions(whole.all, work.type);
  return StoreIfDeep(whole, solid, work);
}

bool ExtrudeFeatureFromGrownFaces(ExtrusionWork& work, const GrownFeature& grown) {
  if (grown.all.Count() == 0) return false;
  MOD_BODY solid = VolumeBehind(grown.all, work.type);
  if (!solid.isNULL()) return StoreIfDeep(grown, solid, work);
  GrownFeature whole = grown;
  solid = VolumeBesideStep(whole, work.type);
  if (solid.isNULL()) solid = AddCompanions(whole.all, work.type);
  if (solid.isNULL() && HasThreeSurfaces(grown.wallsAndEnds)) {  // what opens inside may lead on into the part
    whole.all = grown.wallsAndEnds;
    solid = VolumeAlone(whole.all, work.type);
    if (solid.isNULL()) solid = AddCompanions(whole.all, work.type);
  }
  return StoreIfDeep(whole, solid, work);
}

bool ExtrudeFlushBoss(ExtrusionWork& work, const MOD_FACE& picked) {
  if (work.type != FEA_PROTRUSION) return false;
  return ExtrudeFeatureFromGrownFaces(work, GrowBossToItsFoot(picked, BossPlace::atEdge)) ||
         ExtrudeCornerBoss(work, picked);
}

bool ExtrudeCutFromFloor(ExtrusionWork& work, const GrownFeature& grown) {
  if (work.type != FEA_DEPRESSION) return false;  // a boss that can't be removed was mostly grown over the part
  const FeatureSweep sweep = SweepBehind(grown, {}, work.type);
  const bool leavesFloor = sweep.along % sweep.end.planar_normal() > FR_KERN_RESABS;
  if (!leavesFloor || !HasWallsAround(sweep.end)) return false;
  MODENT_LIST outline;
  for (const MOD_COEDGE& coedge : CoedgesOf(sweep.end.external_loop())) outline.push(coedge.edge());
  MOD_BODY sheet = mil_modeler->CreateProfileSheetBody(outline, nullptr, 0, sweep.end.planar_normal()), solid;
  if (!sheet.isNULL()) sheet.Sweep(sweep.along, sweep.draft, solid);
  sheet.delete_body();
  if (solid.isNULL()) return false;
  Store(grown, sweep, solid, work);
  return true;
}
