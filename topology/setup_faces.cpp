#include "fr/topology/edge_util.h"
#include "fr/topology/face_util.h"
#include "topology/utility_attributes.h"

// Faces that a cutter moving along a direction meets together: those in the space between the
// side walls around a seed face.

namespace {

int IsAlong(const FRUnitVector& axis, const FRUnitVector& direction) {
  return std::fabs(axis % direction) > 1 - FR_RESABS;
}

int HasConcaveEnd(const MOD_COEDGE& c) {
  return FRVertexUtil::GetVertexConvexity(c, c.next()) == FRConvexity::concave ||
         FRVertexUtil::GetVertexConvexity(c.previous(), c) == FRConvexity::concave;
}

/// Whether an edge between the two faces ends in a concave corner of one of them.
int MeetAtConcaveVertex(const MOD_FACE& a, const MOD_FACE& b) {
  const MODENT_LIST common = a.find_common_coedge_list(b);
  for (const MOD_COEDGE c : common) {
    if (HasConcaveEnd(c) || HasConcaveEnd(c.partner())) return 1;
  }
  return 0;
}

/// A wall is not entered round a sharp outer edge that ends in a concave corner.
int LeadsToWall(const MOD_COEDGE& c, const FRUnitVector& direction) {
  const MOD_FACE across = c.owner_face_partner();
  int sideFace = 0;
  FRFaceUtil::BasicVisibiltyTest(across, direction, sideFace);
  if (!sideFace) return 0;
  const mil_ed_convexity convexity = FREdgeUtil::GetMidConvexity(c.edge());
  const int turnsOutwards = convexity == mil_ed_convexity::convex || convexity == mil_ed_convexity::smoothConvex;
  return !turnsOutwards || !MeetAtConcaveVertex(c.owner_face(), across);
}

/// The seed and the side walls reached from it through one another.
AFREntList<FRFACE> WallsAround(const MOD_FACE& seed, const FRUnitVector& direction) {
  AFREntList<FRFACE> walls;
  walls.Append(seed);
  int sideFace = 0;
  if (!FRFaceUtil::BasicVisibiltyTest(seed, direction, sideFace) && !sideFace) return walls;
  for (int i = 0; i < walls.Count(); ++i) {
    FaceCoedges own;
    const MODENT_LIST& coedges = CoedgesOf(walls[i], own).external;
    for (const MOD_COEDGE c : coedges) {
      const FRFACE across = c.owner_face_partner();
      if (!walls.Contains(across) && LeadsToWall(c, direction)) walls.Append(across);
    }
  }
  return walls;
}

}  // namespace

int FRFaceUtil::BasicVisibiltyTest(const MOD_FACE& face, const FRUnitVector& direction, int& sideFace) {
  sideFace = 0;
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  face.GetSimplifiedSurfaceType2(kind, simplified);

  if (kind == MILSurfaceType::plane) {
    const double against = face.planar_normal() % -direction;
    sideFace = std::fabs(against) < FR_RESABS;
    return against >= FR_RESABS;
  }
  FRPosition root;
  FRUnitVector axis;
  double radius = 0.0, taper = 0.0;
  if (kind == MILSurfaceType::cone) {
    face.get_analytic_cyl_params(root, radius, taper, axis);
  } else if (kind == MILSurfaceType::extrusion) {
    face.GetSimplifiedExtrudeParams(axis, taper);
  } else {
    return 1;
  }
  sideFace = std::fabs(taper) < FR_RESABS && IsAlong(axis, direction);
  return !sideFace;
}

int FRFaceUtil::CollectFacesWithinBox(const MOD_BODY& body, const FRBox& box, AFREntList<FRFACE>& faces) {
  MODENT_LIST all;
  body.all_faces(all);
  for (const MOD_FACE face : all) {
    if (box && face.get_box()) faces.Append(face);
  }
  return faces.Count();
}

void FRFaceUtil::CollectSetupFaces(const MOD_BODY& body, const AFREntList<FRFACE>& seeds, AFREntList<FRFACE>& faces,
                                   const FRUnitVector& direction) {
  for (const FRFACE& seed : seeds) {
    if (faces.Contains(seed)) continue;
    FRBox space = GetUnionBox(WallsAround(seed, direction));
    space.expand(1000 * FR_RESABS);
    AFREntList<FRFACE> inside;
    CollectFacesWithinBox(body, space, inside);
    faces.AddUniqueList(inside);
  }
}
