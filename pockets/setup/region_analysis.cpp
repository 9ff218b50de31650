/*
 * Works out what surrounds one region of the view, step by step, with each result stored in the
 * region for the next. Floor blends come first, since the outer boundary is drawn around them and
 * the floor groups. Except for openings, the wall edges are then picked along that outer boundary,
 * and from them follow the supports and the shared end faces. In another order the steps would
 * read lists that are not filled yet. Depth grows away from the reference plane, so the smaller
 * depth is the higher group.
 */
#include "pockets/pool/blends.h"
#include "pockets/setup/sheet_recognizer.h"
#include "pockets/setup/view.h"

// What borders a region of the view: the blends of its floor, its walls, and what lies beyond
// them. Groups without a wall between them are passed when they are blends.

namespace {

using FaceGroups = AFRList<McPocketVisibleFaceGroup*>;
using Boundaries = AFRList<FRBoundary*>;

void DeleteAll(const Boundaries& boundaries) {
  for (const FRBoundary* boundary : boundaries) delete boundary;
}

/// The boundary that runs along a face which the given one has across it; the last of several.
const FRBoundary* FacingBoundary(const FRBoundary& boundary, const Boundaries& candidates) {
  // A lone candidate is taken unchecked. With none at all the result is null, and the region keeps
  // its own boundary.
  if (candidates.Count() == 1) return candidates[0];
  AFREntList<FRCOEDGE> coedges;
  boundary.GetBoundaryCoedges(coedges);
  AFREntList<FRFACE> across;
  // Faces on the far side of the given boundary; a candidate faces it when one of its own coedges
  // lies on such a face.
  for (const FRCOEDGE& coedge : coedges) across.AddUnique(MOD_COEDGE(coedge).owner_face_partner());
  const FRBoundary* facing = nullptr;
  for (const FRBoundary* candidate : candidates) {
    coedges.Clear();
    candidate->GetBoundaryCoedges(coedges);
    for (const FRCOEDGE& coedge : coedges)
      if (across.Contains(MOD_COEDGE(coedge).owner_face())) facing = candidate;
  }
  return facing;
}

/// The shallowest groups; those at no depth count only among themselves.
FaceGroups Shallowest(FaceGroups groups) {
  groups.Sort(CompareSheetRecordsByDepth);
  groups.Reverse();
  FaceGroups shallowest;
  for (McPocketVisibleFaceGroup* group : groups) {
    // Measured against the first group, not the previous one, so small steps can't add up: with
    // the first at 5, a group at 8 ends the list.
    if (std::fabs(group->Depth - groups[0]->Depth) > FR_RESABS) break;
    shallowest.Append(group);
  }
  return shallowest;
}

/// The side of a model edge that lies on the first of the faces.
MOD_COEDGE CoedgeOnFirst(const MOD_EDGE& edge, const AFREntList<FRFACE>& faces) {
  // The edge has to border the first face, as the partner is returned without asking whose it is.
  const MOD_COEDGE coedge = edge.coedge();
  return coedge.owner_face() == MOD_FACE(faces[0]) ? coedge : coedge.partner();
}

}  // namespace

McPocketSheetRecognizer::EdgeGroups McPocketSheetRecognizer::EdgeGroupsOf(const FRBoundary& boundary) const {
  AFREntList<FREDGE> edges;
  boundary.GetBoundaryEdges(edges);
  EdgeGroups groups;
  CollectVisibleEdgeLists(edges, groups);
  return groups;
}

void McPocketSheetRecognizer::ClassifyAdjacentGroups(const EdgeGroups& edges, FaceGroups& others,
                                                     FaceGroups& fillets) const {
  for (const McPocketVisibleEdgeGroup* edge : edges) {
    for (McPocketVisibleFaceGroup* group : {edge->UpperGroup, edge->LowerGroup}) {
      // Once placed, a group isn't tested again: the first edge that reaches it decides, and
      // callers keep a group out of the fillets by putting it into `others` beforehand.
      if (!group || others.Contains(group) || fillets.Contains(group)) continue;
      CflFeature* fillet = nullptr;
      // A wall on the line parts the two sides, so a blend across it doesn't count as one here.
      const bool isFillet = !edge->WallFaces.Count() && IsFilletRegion(m_util, group, fillet);
      (isFillet ? fillets : others).Append(group);
    }
  }
}

void McPocketSheetRecognizer::CollectFloorFilletGroups(McPocketSheetRegion& region) const {
  FaceGroups others, beside, fillets;
  others.Append(region.Group);
  ClassifyAdjacentGroups(EdgeGroupsOf(region.Boundary), others, beside);
  // Blends that don't lean on the floor go to `others`, which stops the second pass from picking
  // them up again.
  for (McPocketVisibleFaceGroup* group : beside) {
    CflFeature* fillet = nullptr;
    const bool isOfFloor =
        IsFilletRegion(m_util, group, fillet) && fillet && LeansOn(*fillet, region.Group->ModelFaces);
    (isOfFloor ? fillets : others).Append(group);
  }
  if (!fillets.Count()) return;
  // Patches in the corners touch the floor in a point only.
  AFREntList<FRCOEDGE> outside;
  region.Boundary.GetExternalCoedges(outside);
  EdgeGroups atCorners;
  CollectBoundaryVisibleEdgeLists(outside, atCorners);
  ClassifyAdjacentGroups(atCorners, others, fillets);
  // The classification drops the feature it finds, so it is fetched again here; a group without
  // one is left out.
  for (McPocketVisibleFaceGroup* group : fillets) {
    CflFeature* fillet = nullptr;
    if (IsFilletRegion(m_util, group, fillet) && fillet) region.FloorFilletGroups.Append(group);
  }
  region.HasFloorFillets = region.FloorFilletGroups.Count() > 0;
}

void McPocketSheetRecognizer::ComputeOuterBoundary(McPocketSheetRegion& region) const {
  region.OuterBoundary = region.Boundary;
  if (!region.FloorFilletGroups.Count()) return;
  FaceGroups grown = region.FloorFilletGroups;
  grown.AddList(region.FloorGroups);
  Boundaries enclosing, others;
  BuildRegionBoundaries(grown, others, enclosing);
  // For a raised region the wanted border is the one across the blends from its own, not the one
  // that encloses everything.
  const FRBoundary* outer = region.Kind == kRaised ? FacingBoundary(region.Boundary, others) : enclosing[0];
  if (outer) region.OuterBoundary = *outer;
  // The chosen boundary has been copied into the region, so both lists can be freed now.
  DeleteAll(enclosing);
  DeleteAll(others);
}

void McPocketSheetRecognizer::CollectWallEdgeGroups(McPocketSheetRegion& region) const {
  if (region.Kind == kOpening) {
    region.WallEdgeGroups = region.Group->EdgeGroups;
    return;
  }
  for (McPocketVisibleEdgeGroup* edge : EdgeGroupsOf(region.OuterBoundary)) {
    const double upper = edge->UpperGroup ? edge->UpperGroup->Depth : 0.0;
    // With the region at 20, an edge with an upper group at 5 and some lower group is a wall; an
    // upper group at 20, at 0 or absent makes it none.
    const bool isWall = upper != 0.0 && upper < region.Group->Depth - FR_RESABS && edge->LowerGroup;
    if (isWall)
      region.WallEdgeGroups.Append(edge);
    else if (region.Kind == kLevel)
      region.OtherEdgeGroups.Append(edge);
  }
}

void McPocketSheetRecognizer::CollectSupportGroups(McPocketSheetRegion& region) const {
  for (McPocketVisibleEdgeGroup* edge : region.WallEdgeGroups) {
    McPocketVisibleEdgeGroup *opposite = nullptr, *neighbour = nullptr;
    FindOppositeEdgeGroup(m_util, edge, opposite, 0);
    if (!opposite) continue;
    CflFeature* fillet = nullptr;
    FindNeighbourRegion(m_util, opposite, opposite->UpperGroup, neighbour, fillet);
    // A vertex blend is kept as a support blend but yields no support. Otherwise, a neighbour
    // other than the opposite edge means that a blend was crossed, and the support is the group
    // above that neighbour.
    const bool isCorner = fillet && fillet->GetGeom() && fillet->GetGeom()->GetType() == CflGeomType::VertexFillet;
    if ((isCorner || neighbour != opposite) && opposite->UpperGroup)
      region.SupportFilletGroups.AddUnique(opposite->UpperGroup);
    if (!isCorner && neighbour->UpperGroup) region.SupportGroups.AddUnique(neighbour->UpperGroup);
  }
  if (region.Kind == kRaised) region.SupportGroups = Shallowest(region.SupportGroups);
}

void McPocketSheetRecognizer::CollectSharedEndFaces(McPocketSheetRegion& region) const {
  for (const McPocketVisibleEdgeGroup* edge : region.WallEdgeGroups) {
    if (!edge->ModelEdges.Count()) continue;
    const AFREntList<FRFACE>& walls = edge->WallFaces.Count() ? edge->WallFaces : edge->UpperGroup->ModelFaces;
    if (!walls.Count()) continue;
    const MOD_COEDGE top = CoedgeOnFirst(edge->ModelEdges[0], walls);
    MOD_COEDGE bottom = top.partner();
    // Where the wall runs along the direction, its end is sought at the opposite edge; where it
    // leans, the partner of the top edge serves as it is.
    if (std::fabs(top.mid_norm() % region.Direction) < FR_RESABS) m_util.GetOppositeCoedge(top, bottom, 1);
    CflFeature* fillet = nullptr;
    int flag = 0;
    const MOD_FACE end = m_util.GetCoedgeAcrossFillets(bottom, fillet, flag).owner_face();
    if (!end.isNULL()) region.SharedEndFaces.AddUnique(end);
  }
}

// One higher neighbour is enough. Unlike the wall test, this also counts an upper group at depth 0
// and asks for no lower group.
bool McPocketSheetRecognizer::IsRaisedBoundary(const McPocketSheetRegion& region) const {
  for (const McPocketVisibleEdgeGroup* edge : EdgeGroupsOf(region.Boundary))
    if (edge->UpperGroup && edge->UpperGroup->Depth < region.Group->Depth - FR_RESABS) return true;
  return false;
}
