/*
 * Cuts the walls of a pocket with a sheet through a given point and hands back the section as a
 * sheet body. CreateProfileSheetBody chooses between two ways, which size the cutting sheet by the
 * faces beside the walls or by the border edges on the point's side. The profile edges are settled
 * before the sheet is built, since both ways of sizing read them. They go in and out: edges from
 * the caller are put in order, and an empty list may be filled. Both ways list the walls to cut
 * and end in CutSection.
 */
#include "fr/profiles/sweep_parameterizer.h"
#include "fr/topology.h"
#include "profiles/cutting_sheet.h"
#include "profiles/lone_wall.h"
#include "profiles/pocket_faces.h"
#include "topology/coedges.h"

namespace {

using Edges = AFREntList<FREDGE>;

/// Puts the edges in the order in which a walk over the walls meets them, from the one at
/// the feature's side; round a closed ring from anywhere. What the walk doesn't reach is dropped.
void OrderShellEdgesForOpenProfile(const PocketFaces& walls, Edges& edges) {
  Edges ordered;
  MOD_FACE wall;
  for (const MOD_EDGE edge : edges) {
    MOD_FACE a, b;
    edge.adjacent_faces(a, b);
    // An edge with a wall on just one side is an end of an open row, so the walk starts there. If
    // there is none, as in a closed ring, wall stays on a wall beside the last edge and the walk
    // starts with nothing ordered yet.
    if (walls.Contains(a)) wall = a;
    if (walls.Contains(b)) wall = b;
    if (walls.Contains(a) == walls.Contains(b)) continue;
    ordered.Append(edge);
    break;
  }
  // One step for each wall is enough: an open row of 3 walls has 4 edges, the first of them taken
  // above, and a ring of 3 walls has 3. Each step takes an edge of the wall that isn't ordered yet
  // and crosses it.
  for (int left = walls.Count(); left > 0 && !wall.isNULL(); --left) {
    MODENT_LIST sides;
    wall.all_edges(sides);
    int i = 0;
    while (i < sides.num_ents() && (!edges.Contains(sides[i]) || ordered.Contains(sides[i]))) ++i;
    if (i == sides.num_ents()) break;
    MOD_FACE a, b;
    MOD_EDGE(sides[i]).adjacent_faces(a, b);
    ordered.Append(sides[i]);
    wall = a == wall ? b : a;
  }
  edges = ordered;
}

int FindProfileEdges(const FRUtilPocketFeature& feature, const PocketFaces& walls, Edges& edges) {
  if (edges.Count() > 0) {
    OrderShellEdgesForOpenProfile(feature.GetCreatedShellFaces(), edges);
    return 1;
  }
  const int found = FRPocketParameterizer().GetShellEdges(&feature, edges);
  // Finding no edges is a success only for a single wall, which the callers bound with
  // BoundLoneWall instead of by edges.
  return edges.Count() > 0 ? found : walls.Count() == 1;
}

int CutSection(FRParamUtils& utils, AFR_Lin_List& infos, const CuttingSheet& cuttingSheet, MOD_BODY& sheet) {
  FRProfile* profile = nullptr;
  const int cut = utils.CreateProfileSketchUsingIntersection(infos, cuttingSheet.Body(), profile, 1, 1);
  if (cut) sheet = utils.GetProfileSheetBody();
  // The sheet is fetched before the profiles go. Both deletions run after a failed cut too, so
  // callers leave the list's entries to this function.
  utils.DeleteProfiles(profile);
  utils.DeleteFaceInfoList(infos);
  return cut;
}

/// The faces beside the walls that hold the point. Of two others in a row one stays: the sheet gets wider by it.
PocketFaces NeighboursAt(const FRPosition& point, const PocketFaces& walls, const Edges& profileEdges) {
  PocketFaces neighbours;
  for (const MOD_FACE wall : walls) {
    for (const MOD_COEDGE& coedge : CoedgesOf(wall)) {
      const MOD_FACE across = coedge.owner_face_partner();
      if (!profileEdges.Contains(coedge.edge()) && !walls.Contains(across)) neighbours.AddUnique(across);
    }
  }
  // The index moves on after a removal as well, so the face that slides into the gap isn't tested.
  // Of three faces that all miss the point, the first and third go and the second stays.
  for (int i = 0; i < neighbours.Count(); ++i)
    if (!MOD_FACE(neighbours[i]).isOnFace(point)) neighbours.RemoveAt(i);
  return neighbours;
}

}  // namespace

int FRSweepParameterizer::CreateProfileSheetBody(const FRUtilPocketFeature* feature, Edges& profileEdges,
                                                 const FRPosition& point, const FRUnitVector& normal, MOD_BODY& sheet,
                                                 int method) const {
  if (method == 1) return CreateProfileSheetBody1(feature, profileEdges, point, normal, sheet);
  // Any method other than 0 and 1 fails and leaves sheet untouched.
  return method == 0 ? CreateProfileSheetBody2(feature, profileEdges, point, normal, sheet) : 0;
}

int FRSweepParameterizer::CreateProfileSheetBody1(const FRUtilPocketFeature* feature, Edges& profileEdges,
                                                  const FRPosition& point, const FRUnitVector& normal,
                                                  MOD_BODY& sheet) const {
  const PocketFaces walls = feature ? AllWalls(*feature) : PocketFaces();
  // A null feature gives no walls, so the first test returns before the feature is dereferenced.
  if (walls.Count() == 0 || !FindProfileEdges(*feature, walls, profileEdges)) return 0;
  const CuttingSheet cuttingSheet(point, normal, FRFaceUtil::GetUnionBox(NeighboursAt(point, walls, profileEdges)));
  if (cuttingSheet.Body().isNULL()) return 0;
  FRParamUtils utils;
  AFR_Lin_List infos;
  if (profileEdges.Count() == 0 && walls.Count() == 1) {
    infos.push(BoundLoneWall(walls[0], point, normal));
  } else {
    utils.BuildFaceInfoList(profileEdges, walls, infos);
  }
  return CutSection(utils, infos, cuttingSheet, sheet);
}

namespace {

/// Walls in a row, from a shared one on.
PocketFaces WallsInARow(const MOD_FACE& first, const PocketFaces& walls) {
  PocketFaces row;
  // Each step goes to the first neighbouring wall that isn't in the row yet. That check keeps the
  // walk from turning back and ends it in a closed ring. At a fork one branch is followed and the
  // other is not revisited.
  for (MOD_FACE wall = first; !wall.isNULL();) {
    row.Append(wall);
    MODENT_LIST coedges;
    wall.GetAllCoedges(coedges);
    wall = MOD_FACE();
    for (int i = 0; i < coedges.num_ents() && wall.isNULL(); ++i) {
      const MOD_FACE across = MOD_COEDGE(coedges[i]).owner_face_partner();
      if (walls.Contains(across) && !row.Contains(across)) wall = across;
    }
  }
  return row;
}

bool StartsOrEndsAt(const MOD_EDGE& edge, const FRPosition& point) {
  return edge.start_pos() == point || edge.end_pos() == point;
}

/// The edges that hang together with the one at the point.
Edges ConnectedAt(const FRPosition& point, Edges left) {
  Edges connected;
  // A single edge starts the search, the first one found with an end at the point. If no edge
  // touches the point, the result is empty.
  for (const MOD_EDGE edge : left)
    if (connected.Count() == 0 && StartsOrEndsAt(edge, point)) connected.Append(edge);
  for (const MOD_EDGE edge : connected) {
    left.Remove(edge);
    for (const MOD_EDGE other : left)
      if (AreConnected(edge, other)) connected.AddUnique(other);
  }
  return connected;
}

/// The border of the walls on the point's side. A single border is cut by the profile edges.
Edges BorderAt(const FRPosition& point, const PocketFaces& walls, const Edges& profileEdges) {
  const FRRegion region(walls);
  Edges border;
  for (const FRBoundary* loop : region.GetOuterLoops()) {
    loop->GetBoundaryEdges(border);
    const bool isReached =
        std::any_of(border.begin(), border.end(), [&](const FREDGE& edge) { return StartsOrEndsAt(edge, point); });
    if (isReached) break;
  }
  // With a single outer loop, both rims of an open row of walls lie on the same border, joined by
  // the edges at its ends. Taking out the profile edges parts them, and only the piece at the
  // point is kept.
  return region.GetOuterLoops().Count() == 1 ? ConnectedAt(point, border.RemoveList(profileEdges)) : border;
}

}  // namespace

int FRSweepParameterizer::CreateProfileSheetBody2(const FRUtilPocketFeature* feature, Edges& profileEdges,
                                                  const FRPosition& point, const FRUnitVector& normal,
                                                  MOD_BODY& sheet) const {
  const PocketFaces walls = feature ? AllWalls(*feature) : PocketFaces();
  if (walls.Count() == 0) return 0;
  const bool hasShared = feature->GetSharedShellFaces().Count() > 0;
  // With shared faces the profile edges are not looked up or ordered, because the walls are then
  // listed by walking from a shared face.
  if (!hasShared && !FindProfileEdges(*feature, walls, profileEdges)) return 0;
  FRBox box;
  for (const MOD_EDGE edge : BorderAt(point, feature->GetCreatedShellFaces(), profileEdges)) {
    FRBox own;
    if (edge.GetBox(own)) box |= own;
  }
  const CuttingSheet cuttingSheet(point, normal, box);
  if (cuttingSheet.Body().isNULL()) return 0;
  FRParamUtils utils;
  AFR_Lin_List infos;
  // This case comes before the shared one, so a lone wall without profile edges is bounded even if
  // it is shared.
  if (profileEdges.Count() == 0 && walls.Count() == 1) {
    infos.push(BoundLoneWall(walls[0], point, normal));
  } else if (hasShared) {
    utils.BuildSurfaceInfoList(WallsInARow(feature->GetSharedShellFaces()[0], walls), infos);
  } else {
    utils.BuildFaceInfoList(profileEdges, walls, infos);
  }
  return CutSection(utils, infos, cuttingSheet, sheet);
}
