#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// The faces around the opening of a candidate: found along the upper boundary of its floor and
// walls, or, when all of its walls reach further, on top of those.

namespace {

/// Blends of convex edges belong to the faces around the pocket.
AFREntList<FRFACE> FacesOfConcaveBlends(const AFRList<CflFeature*>& blends) {
  AFREntList<FRFACE> faces;
  for (const CflFeature* blend : blends) {
    if (!blend->GetGeom() || !blend->GetFeatureData()) continue;
    if (blend->GetGeom()->GetAngleType() == CflAngleType::Convex) continue;
    faces.AddUniqueList(blend->GetFeatureData()->GetFaceList());
  }
  return faces;
}

/// The boundary that reaches farthest from the floor's plane, the first of equals.
const FRBoundary* HighestBoundary(const AFRList<FRBoundary*>& boundaries, const Plane& floor) {
  if (boundaries.Count() == 1) return boundaries[0];
  const FRBoundary* highest = nullptr;
  double height = -1;
  for (const FRBoundary* boundary : boundaries) {
    AFREntList<FRCOEDGE> coedges;
    boundary->GetBoundaryCoedges(coedges);
    for (const MOD_COEDGE coedge : coedges) {
      const double distance = std::fabs((coedge.mid_pos() - floor.root) % floor.up);
      if (distance <= height + FR_RESABS) continue;
      highest = boundary;
      height = distance;
    }
  }
  return highest;
}

constexpr int kMostBevels = 4;  // one behind the other along a rim

/// Where a convex step from the rim ends: past blends that break the edge of the last one, and past one
/// that leans on one side only. Null when that leads nowhere.
MOD_COEDGE TopCoedge(const McPocketUtil& util, MOD_COEDGE across) {
  for (int i = 0; i < kMostBevels; ++i) {
    const CflFeature* blend = BlendOf(util, across.owner_face());
    if (!blend || !blend->GetFeatureData()) return across;
    if (blend->GetFeatureData()->IsCliff()) return OppositeCoedge(util, across, Across::Face).partner();
    if (!across.loop().external()) return across;
    WallStep step;
    if (!step.IsConvex(util, across.partner()) || !step.blend || step.across == across) return {};
    across = step.across;
  }
  return {};
}

}  // namespace

void FindTopBoundary(McPocketFeatureData& record) {
  AFREntList<FRFACE> faces = record.CreatedShellFaces;
  // The face on which an island stands may be large, and carry many.
  if (record.Type != FRMcFeatureType::Island) faces.AddList(record.CreatedEndFaces);
  faces.AddUniqueList(FacesOfConcaveBlends(record.Fillets));
  const FRRegion region(faces);
  const FRBoundary* highest = HighestBoundary(region.GetOuterLoops(), PlaneOfFloor(record));
  if (highest) record.Boundary = std::make_shared<FRBoundary>(*highest);
}

void FindSupportFaces(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop) {
  if (!record.Boundary) return;
  const FRUnitVector up = PlaneOfFloor(record).up;
  AFREntList<FRCOEDGE> rim;
  record.Boundary->GetBoundaryCoedges(rim);

  AFREntList<FRFACE> supports;
  for (const MOD_COEDGE coedge : rim) {
    WallStep step;
    if (loop.find(coedge) || !step.IsConvex(util, coedge) || step.across.isNULL()) continue;
    const MOD_COEDGE top = TopCoedge(util, step.across);
    if (top.isNULL() || top.mid_norm() % up < FR_RESABS) continue;
    const MOD_FACE face = top.owner_face();
    if (!record.CreatedEndFaces.Contains(face)) supports.AddUnique(face);
  }
  record.SharedEndFaces2 = supports;
}

void FindSupportFacesFromVirtualWalls(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop) {
  if (record.SharedEndFaces2.Count() > 0 || record.CreatedEndFaces.Count() == 0) return;
  AFREntList<FRFACE> walls;
  record.GetVirtualFaces(walls);
  if (walls.Count() == 0) return;

  for (const MOD_COEDGE coedge : loop) {
    WallStep toWall, toTop;
    if (!toWall.IsConcave(util, coedge) || !walls.Contains(toWall.across.owner_face())) continue;
    const MOD_COEDGE opposite = OppositeCoedge(util, toWall.across, Across::Face);
    if (opposite.isNULL() || !toTop.IsConvex(util, opposite) || toTop.across.isNULL()) continue;
    record.SharedEndFaces2.AddUnique(toTop.across.owner_face());
  }
}
