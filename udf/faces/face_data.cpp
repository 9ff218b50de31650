/*
 * Describes a face by numbers: its coedges by convexity, its loops and vertex chains, a code for
 * the kind of surface, an origin with a direction, and the side to which a round face looks. A
 * fresh record is filled step by step. The surface code must be there before the last step, which
 * is taken only for cones and cylinders.
 */
#include "udf/faces/face_data.h"

#include <algorithm>

#include "fr/topology.h"

namespace {

/// Rims in pieces have no end of a run, by which runs are counted otherwise.
int CountRimsInPieces(const MOD_FACE& face, FRConvexity convexity) {
  MODENT_LIST loops;
  face.all_loops(loops);
  int rims = 0;
  for (const MOD_LOOP loop : loops) {
    const MOD_COEDGE start = loop.start();
    // Passed over are a rim of one coedge, which is its own next, and a loop that does not border
    // one single face.
    if (start.next() == start || !UdfBordersOneFace(loop)) continue;
    // The first edge speaks for the whole rim, so four convex pieces add 1 to the convex count and
    // nothing to the concave one.
    rims += FREdgeUtil::GetMidConvexityType(start.edge()) == convexity;
  }
  return rims;
}

int CountCoedges(const MOD_FACE& face, FRConvexity convexity) {
  MODENT_LIST coedges;
  const int all = FRDts::GetCoedgesOfConvexityType(face, convexity, &coedges, &coedges);
  // If all 4 pieces of a closed rim count as redundant, 4 - 4 leaves nothing, and the rim itself
  // brings the count to 1.
  return all - FRDts::GetNumRedundantEdges(coedges) + CountRimsInPieces(face, convexity);
}

int SurfaceCodeOf(const MOD_FACE& face) {
  switch (FRFaceUtil::GetSimplifiedSurfaceType(face)) {
    case mil_surf_type::plane:
      return kUdfPlane;
    case mil_surf_type::cone: {
      mil_surf_type type = mil_surf_type::none;
      int fitted = 0;
      FRPosition point;
      FRUnitVector axis;
      double radius = 0.0, halfAngle = 0.0;
      face.surf_params(type, fitted, point, axis, radius, halfAngle);
      // Cylinders arrive here as cones too; a half angle of practically zero tells them apart.
      return std::fabs(halfAngle) < FR_RESNOR ? kUdfCylinder : kUdfCone;
    }
    case mil_surf_type::sphere:
      return kUdfSphere;
    case mil_surf_type::torus:
      return kUdfTorus;
    case mil_surf_type::general:
      return kUdfGeneral;
    default:
      return kUdfNoSurface;
  }
}

void FindDirection(const MOD_FACE& face, UdfFaceData& data) {
  const MOD_SURFACE surface = face.geometry();
  FRPosition origin;
  FRUnitVector direction;
  double unused[2];
  int found = 0;
  // This goes by the surface as stored, while the surface code goes by the simplified type, so a
  // face may have the code of a plane and no direction.
  switch (surface.type()) {
    case mil_surf_type::plane:
      found = surface.get_plane_params(origin, direction);
      break;
    case mil_surf_type::cone:
      found = surface.get_cyl_params(origin, unused[0], unused[1], direction);
      break;
    case mil_surf_type::torus:
      found = surface.get_torus_params(origin, unused[0], unused[1], direction);
      break;
    default:
      break;
  }
  if (!found) return;
  data.Origin = origin;
  // A face that runs against its surface turns the direction round: (0, 0, 1) becomes (0, 0, -1).
  data.Direction = face.sense() ? direction : -direction;
}

/// Looked at on the boundary: points inside a face take longest to find of all.
int VolumeSenseOf(const MOD_FACE& face) {
  FRPosition root;
  FRUnitVector axis;
  double radius, halfAngle;
  if (!face.GetSimplifiedConeParams(root, radius, halfAngle, axis)) return 0;
  const MOD_COEDGE rim = face.loop().start();
  const FRPosition point = rim.mid_pos();
  // Compares the normal with the way to the axis. At (5, 0, 0) beside the z axis that way is (-1,
  // 0, 0); a normal of (1, 0, 0) gives -1 and the result 1, as on a shaft, while a hole gives -1.
  const double inwards = rim.mid_norm() % normalise(point.project(root, axis) - point);
  if (std::fabs(inwards) < FR_KERN_RESABS) return 0;
  return inwards < 0 ? 1 : -1;
}

}  // namespace

bool UdfBordersOneFace(const MOD_LOOP& loop) {
  const MOD_FACE neighbour = loop.start().owner_face_partner();
  // A loop along open edges has no neighbour anywhere, which must not pass for one common face.
  if (neighbour.isNULL()) return false;
  MODENT_LIST coedges;
  loop.all_coedges(coedges);
  const auto bordersIt = [&](const MOD_COEDGE& c) { return c.owner_face_partner() == neighbour; };
  return std::all_of(coedges.begin(), coedges.end(), bordersIt);
}

UdfFaceData ComputeFaceData(const MOD_FACE& face) {
  UdfFaceData data;
  data.ConvexCoedges = CountCoedges(face, FRConvexity::convex);
  data.ConcaveCoedges = CountCoedges(face, FRConvexity::concave);
  data.InnerLoops = FRDts::GetNumInnerLoops(face);
  data.ConvexityTransitions = FRDts::GetNumConvexityTransitions(face);
  data.ExternalLoops = face.num_external_loops();
  data.ConcaveVertexChains = FRDts::GetNumChainsOfConcaveVertices(face);
  data.SurfaceCode = SurfaceCodeOf(face);
  FindDirection(face, data);
  if (data.SurfaceCode == kUdfCone || data.SurfaceCode == kUdfCylinder) data.VolumeSense = VolumeSenseOf(face);
  return data;
}
