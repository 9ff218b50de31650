#include "fr/topology.h"
#include "pockets/recognizers/through_recognizer.h"

// A through pocket shows in its opening, an inner loop of a face: every wall leads from there to
// another side of the part over convex edges.

namespace {

int ContinuesSurface(const MOD_FACE& face, const MOD_FACE& top) {
  if (!face.geometry_is_same(top)) return 0;
  return !face.is_planar() || !top.is_planar() || face.planar_normal() == top.planar_normal();
}

/// The coedges of an opening, and those around the pieces of the top face that only touch it in a
/// corner: there the opening goes on.
MODENT_LIST CoedgesOfOpening(const MOD_LOOP& opening, const MOD_FACE& top) {
  MODENT_LIST coedges, walls, corners;
  opening.all_coedges(coedges);
  opening.all_adjacent_faces(walls);
  for (const MOD_COEDGE coedge : MODENT_LIST(coedges)) coedge.GetStartVertex().all_faces(corners);
  for (const MOD_FACE face : corners) {
    if (face == top || walls.find(face) || !ContinuesSurface(face, top)) continue;
    if (face.num_external_loops() == 1) face.external_loop().all_coedges(coedges);
  }
  return coedges;
}

/// A concave edge below the wall, across the way down: it ends on a floor.
int HasLedge(const MOD_FACE& wall, const FRUnitVector& topNormal) {
  MODENT_LIST outer, inner;
  FRFaceUtil::GetConcaveCoedges(wall, &outer, &inner);
  if (inner.num_ents() > 0) return 1;
  const FRUnitVector wallNormal = wall.planar_normal();
  return std::any_of(outer.begin(), outer.end(), [&](const MOD_COEDGE& coedge) {
    const FRUnitVector across = normalise(coedge.mid_tangent() * topNormal);
    return across != FRNullVector && across == wallNormal;
  });
}

/// A convex blend along the next wall's edge may reach over to this one: the way out leads past it.
MOD_FACE PastBlend(const McPocketUtil& util, const MOD_FACE& exit, const MOD_FACE& wall) {
  CflFeature* blend = nullptr;
  if (!util.GetFilletFeature(exit, blend) || !blend || !blend->GetFeatureData()) return exit;
  if (!blend->GetGeom() || blend->GetGeom()->GetAngleType() != CflAngleType::Convex) return exit;
  AFREntList<FRFACE> sides = blend->GetFeatureData()->GetSpringFaces1();
  sides.AddUniqueList(blend->GetFeatureData()->GetSpringFaces2());
  for (const MOD_FACE side : sides)
    if (side != wall && !side.IsAdjoining(wall)) return side;
  return exit;
}

}  // namespace

McPocketWayDown FollowWallDown(const McPocketUtil& util, const MOD_COEDGE& top) {
  MOD_COEDGE entry, far, exit;
  CflFeature* fillet = nullptr;
  int flag = 0;
  if (!util.IsConvexAcrossFillets(top, entry, fillet, flag)) return {};
  util.GetOppositeCoedge(entry, far, 0);
  if (far.isNULL()) return {};
  const int isOpen = util.IsConvexAcrossFillets(far, exit, fillet, flag);
  return {entry.owner_face(), isOpen, PastBlend(util, exit.owner_face(), entry.owner_face())};
}

void McPocketThroughRecognizer::FindTopCoedgeClues(const Faces& faces, Clues& clues) const {
  for (const MOD_FACE top : faces) {
    MODENT_LIST outer, openings;
    top.all_loops(outer, openings);
    for (const MOD_LOOP opening : openings) FindCluesOfOpening(top, opening, CoedgesOfOpening(opening, top), clues);
  }
  for (const AFREntList<FRCOEDGE>& opening : FindSplitOpenings(faces)) {
    MODENT_LIST coedges;
    CopyCoedgesToModentList(opening, coedges);
    FindCluesOfOpening(MOD_COEDGE(opening[0]).owner_face(), MOD_LOOP(), coedges, clues);
  }
}

void McPocketThroughRecognizer::FindCluesOfOpening(const MOD_FACE& top, const MOD_LOOP& loop,
                                                   const MODENT_LIST& opening, Clues& clues) const {
  const int isStrict = GetOptions().GetEdgeRecognitionFlag() == 1;
  Faces walls;
  FRMap<FRFACE, FRFACE> exitOfWall;
  FRMap<FRFACE, FRCOEDGE> coedgeOfWall;
  for (const MOD_COEDGE coedge : opening) {
    const McPocketWayDown way = FollowWallDown(m_util, coedge);
    if (way.Wall.isNULL()) continue;
    if (isStrict && (!way.IsOpen || HasLedge(way.Wall, top.planar_normal()))) return;
    if (!way.IsOpen) continue;
    walls.AddUnique(way.Wall);
    exitOfWall[way.Wall] = way.Exit;
    coedgeOfWall[way.Wall] = coedge;
  }

  for (const Faces& ring : GroupWallFaces(walls)) {
    Faces exits;
    AFREntList<FRCOEDGE> coedges;
    for (const FRFACE& wall : ring) {
      if (exitOfWall[wall].data()) exits.AddUnique(exitOfWall[wall]);
      coedges.AddUnique(coedgeOfWall[wall]);
    }
    auto* clue = new McThroughPocketClue(top, loop, ring, exits, &coedges);
    if (loop.isNULL()) clue->NumTopCoedges = opening.num_ents();
    clues.Append(clue);
  }
}
