#include "interactive/face_roles.h"

#include <cmath>

#include "interactive/extrusion/extrusion_roles.h"
#include "interactive/extrusion/heights.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The outline's face is an end of the feature, or the face from which it starts.
FaceRoles RolesAcrossProfile(const ExtrusionProfile& profile, VOLUME_TYPE type, const FRUnitVector& along) {
  FaceRoles roles;
  const bool isSupport = parallel(along, profile.face.planar_normal()) == (type == FEA_PROTRUSION ? 1 : -1);
  (isSupport ? roles.supportEnd : roles.createdEnd).Append(profile.face);
  for (const MOD_COEDGE& coedge : profile.coedges) {
    const bool isCreated = (IsConvex(coedge) != isSupport) == (type == FEA_PROTRUSION);
    (isCreated ? roles.createdShell : roles.supportShell).AddUnique(coedge.owner_face_partner());
  }
  return roles;
}

/// The edges of the walls that leave a corner of the outline at the draft angle.
AFREntList<FREDGE> FindSweepEdges(const ExtrusionProfile& profile, const Faces& walls, const FRUnitVector& along,
                                  double draft) {
  MODENT_LIST corners;
  for (const MOD_COEDGE& coedge : profile.coedges) {
    corners.add(coedge.edge().start_vertex());
    corners.add(coedge.edge().end_vertex());
  }
  AFREntList<FREDGE> found;
  for (const MOD_FACE wall : walls) {
    MODENT_LIST edges;
    wall.all_edges(edges);
    for (const MOD_EDGE edge : edges) {
      const bool leavesAtStart = corners.find(edge.start_vertex());
      if (!leavesAtStart && !corners.find(edge.end_vertex())) continue;
      const FRVector chord = edge.end_pos() - edge.start_pos();
      double angle = 0;
      if (!along.angle(leavesAtStart ? chord : -chord, angle)) continue;
      if (std::abs(angle - std::abs(draft)) < FR_RESABS) found.AddUnique(edge);
    }
  }
  return found;
}

enum class EndRole { created, support, supportShell };

/// A face at the far end of a wall: whether the feature made it, by how it looks and how it bends.
EndRole RoleOfEnd(const MOD_FACE& face, const MOD_COEDGE& coedge, VOLUME_TYPE type, const FRUnitVector& along) {
  const bool isConvex = IsConvex(coedge), isBoss = type == FEA_PROTRUSION;
  const double cosine = face.planar_normal() % along;
  const bool isAcross = std::abs(std::abs(cosine) - 1) < FR_RESABS;
  if (!isAcross) return isConvex == isBoss ? EndRole::supportShell : EndRole::support;
  const bool closesFeature = (cosine > 0) == isBoss && isConvex == isBoss;
  return closesFeature ? EndRole::created : EndRole::support;
}

void ClassifyEndFaces(FaceRoles& roles, const ExtrusionProfile& profile, const ExtrusionWork& work,
                      const FRUnitVector& along) {
  const double depth = work.feature.GetDepth();
  const bool isBoss = work.type == FEA_PROTRUSION;
  HeightBase base = BaseOf(profile, work.feature.GetDraftAngle());
  base.up = along;
  base.room = FRFeatureRoom(MOD_BODY(work.feature.GetSheetBody()).face());
  for (const MOD_FACE wall : roles.createdShell) {
    for (const MOD_COEDGE& coedge : CoedgesOf(wall)) {
      const MOD_FACE across = coedge.owner_face_partner();
      if (across == profile.face || roles.createdShell.Contains(across) || roles.supportShell.Contains(across))
        continue;
      const std::optional<double> near = GetHeightToCoedge(base, coedge, HeightOf::nearEnd, isBoss);
      if (!near || *near > depth + FR_RESABS) continue;
      const EndRole role = RoleOfEnd(across, coedge, work.type, along);
      if (role == EndRole::supportShell) {
        roles.supportShell.AddUnique(across);
        continue;
      }
      const bool startsAtEnd = std::abs(*near - depth) < FR_RESABS;
      if (startsAtEnd &&
          GetHeightToCoedge(base, coedge, HeightOf::farEnd, isBoss).value_or(2 * depth) > depth + FR_RESABS)
        continue;
      (role == EndRole::created ? roles.createdEnd : roles.supportEnd).AddUnique(across);
    }
  }
  const std::vector<MOD_FACE> walls(roles.createdShell.begin(), roles.createdShell.end());
  for (const MOD_FACE face : RoundedBottom(profile.face, walls, work.type)) {
    roles.supportEnd.Remove(face);
    roles.supportShell.Remove(face);
    roles.createdEnd.AddUnique(face);
  }
}

/// An end that goes on beyond the feature still counts as its own when it isn't larger than the far
/// end of the solid.
void PromoteSharedEndFaces(FaceRoles& roles, const ExtrusionWork& work, const FRUnitVector& along) {
  constexpr double kAreaTolerance = 0.01;
  MODENT_LIST faces;
  MOD_BODY(work.feature.GetSolid()).all_faces(faces);
  const auto cap = std::find_if(faces.begin(), faces.end(), [&](const MOD_FACE& face) {
    return face.is_planar() && parallel(face.planar_normal(), along) == 1;
  });
  if (cap == faces.end()) return;
  const double area = MOD_FACE(*cap).area(kAreaTolerance);
  const int outwards = work.type == FEA_PROTRUSION ? 1 : -1;
  const Faces shared = roles.sharedEnd;
  for (const MOD_FACE face : shared) {
    if (!face.is_planar() || parallel(face.planar_normal(), along) != outwards ||
        face.area(kAreaTolerance) > area + FR_KERN_RESNOR)
      continue;
    roles.sharedEnd.Remove(face);
    roles.createdEnd.AddUnique(face);
    roles.created.AddUnique(face);
  }
}

}  // namespace

void ClassifyExtrusionFaces(ExtrusionWork& work, const ExtrusionProfile& profile) {
  double sweep[3];
  work.feature.GetSweepDir(sweep);
  const FRUnitVector along(sweep);
  FaceRoles roles = RolesAcrossProfile(profile, work.type, along);
  const AFREntList<FREDGE> edges = FindSweepEdges(profile, roles.createdShell, along, work.feature.GetDraftAngle());
  for (const MOD_EDGE edge : edges) {
    MOD_FACE first, second;
    edge.adjacent_faces(first, second);
    for (const MOD_FACE& beside : {first, second}) {
      if (!roles.createdShell.Contains(beside)) roles.supportShell.AddUnique(beside);
    }
  }
  ClassifyEndFaces(roles, profile, work, along);
  roles.FindSharedFaces();
  PromoteSharedEndFaces(roles, work, along);
  roles.StoreIn(work.feature);
  work.feature.SetSweepEdges(edges);
}
