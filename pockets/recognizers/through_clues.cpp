#include "foundation/entity_lists.h"
#include "fr/topology.h"
#include "pockets/pool/blends.h"
#include "pockets/recognizers/passage.h"
#include "pockets/recognizers/through_recognizer.h"
#include "topology/coedges.h"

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

int IsBlendOn(const McPocketUtil& util, const MOD_FACE& face, const MOD_FACE& wall, const MOD_FACE& next) {
  const CflFeature* const blend = BlendOf(util, face);
  return blend && LeansOn(*blend, wall) && LeansOn(*blend, next);
}

/// The blend between two walls; null when they touch, or something else lies between them.
MOD_FACE BlendBetween(const McPocketUtil& util, const MOD_FACE& wall, const MOD_FACE& next) {
  if (wall == next || wall.IsAdjoining(next)) return {};
  for (const MOD_FACE face : FacesAround(wall))
    if (face.IsAdjoining(next) && IsBlendOn(util, face, wall, next)) return face;
  return {};
}

/// Where a rounded rim ends in a corner of the opening, no edge leads from there to the rounded
/// corner below: it joins the ring of walls here.
AFREntList<FRFACE> WithRoundedCorners(const McPocketUtil& util, const AFREntList<FRFACE>& ring) {
  AFREntList<FRFACE> walls;
  for (int i = 0; i < ring.Count(); ++i) {
    walls.AddUnique(ring[i]);
    const MOD_FACE corner = BlendBetween(util, ring[i], ring[(i + 1) % ring.Count()]);
    if (!corner.isNULL() && !ring.Contains(corner)) walls.AddUnique(corner);
  }
  return walls;
}

/// The far edge of a wall. Straight on from the middle of a slanted mouth, a long wall ends at one of its sides: then
/// the way out is what lies between the sides.
MOD_COEDGE FarEdge(const McPocketUtil& util, const MOD_COEDGE& entry) {
  MOD_COEDGE far;
  util.GetOppositeCoedge(entry, far, 0);
  const MOD_COEDGE side = entry.next(), otherSide = entry.previous();
  if (far != side && far != otherSide) return far;
  MOD_COEDGE longest = far;
  double length = 0;
  for (MOD_COEDGE coedge = side.next(); coedge != otherSide && coedge != entry; coedge = coedge.next()) {
    if (coedge.edge().length() <= length) continue;
    longest = coedge;
    length = coedge.edge().length();
  }
  return longest;
}

McPocketWayDown FollowWall(const McPocketUtil& util, const MOD_COEDGE& entry) {
  MOD_COEDGE exit;
  CflFeature* fillet = nullptr;
  int flag = 0;
  const MOD_COEDGE far = FarEdge(util, entry);
  if (far.isNULL()) return {};
  const int isOpen = util.IsConvexAcrossFillets(far, exit, fillet, flag);
  return {entry.owner_face(), isOpen, exit.owner_face(), far};
}

/// The ways down from a coedge of the opening: the blend of a rim may run along several walls.
std::vector<McPocketWayDown> FollowWallsDown(const McPocketUtil& util, const MOD_COEDGE& top) {
  MOD_COEDGE entry;
  CflFeature* fillet = nullptr;
  int flag = 0;
  if (!util.IsConvexAcrossFillets(top, entry, fillet, flag)) return {};
  if (!fillet || entry == top.partner()) return {FollowWall(util, entry)};

  const CflFeatureData& blend = *fillet->GetFeatureData();
  const auto& side =
      blend.GetSpringCoedges1().Contains(entry.partner()) ? blend.GetSpringCoedges1() : blend.GetSpringCoedges2();
  std::vector<McPocketWayDown> ways;
  for (const MOD_COEDGE along : side) ways.push_back(FollowWall(util, along.partner()));
  return ways;
}

}  // namespace

McPocketWayDown FollowWallDown(const McPocketUtil& util, const MOD_COEDGE& top) {
  const std::vector<McPocketWayDown> ways = FollowWallsDown(util, top);
  return ways.empty() ? McPocketWayDown() : ways[0];
}

void McPocketThroughRecognizer::FindTopCoedgeClues(const Faces& faces, Clues& clues) const {
  const bool strict = GetOptions().GetEdgeRecognitionFlag() == 1;
  const auto find = [&](const MOD_FACE& top, const MOD_LOOP& loop, const MODENT_LIST& opening) {
    for (auto& clue : CluesOfOpening(top, loop, opening, strict)) clues.Append(clue.release());
  };
  for (const MOD_FACE top : faces) {
    MODENT_LIST outer, openings;
    top.all_loops(outer, openings);
    for (const MOD_LOOP opening : openings) find(top, opening, CoedgesOfOpening(opening, top));
  }
  for (const AFREntList<FRCOEDGE>& opening : FindSplitOpenings(faces)) {
    find(MOD_COEDGE(opening[0]).owner_face(), MOD_LOOP(), EntitiesOf(opening));
  }
}

std::vector<std::unique_ptr<McThroughPocketClue>> McPocketThroughRecognizer::CluesOfOpening(const MOD_FACE& top,
                                                                                            const MOD_LOOP& loop,
                                                                                            const MODENT_LIST& opening,
                                                                                            bool strict) const {
  Faces walls;
  FRMap<FRFACE, FRFACE> exitOfWall;
  FRMap<FRFACE, FRCOEDGE> coedgeOfWall;
  for (const MOD_COEDGE coedge : opening) {
    for (const McPocketWayDown& way : FollowWallsDown(m_util, coedge)) {
      if (way.Wall.isNULL()) continue;
      if (strict && (!way.IsOpen || HasLedge(way.Wall, top.planar_normal()))) return {};
      if (!way.IsOpen) continue;
      walls.AddUnique(way.Wall);
      exitOfWall[way.Wall] = way.Exit;
      coedgeOfWall[way.Wall] = coedge;
    }
  }

  std::vector<std::unique_ptr<McThroughPocketClue>> clues;
  for (const Faces& ring : GroupWallFaces(walls)) {
    Faces exits;
    AFREntList<FRCOEDGE> coedges;
    for (const FRFACE& wall : ring) {
      if (exitOfWall[wall].data()) exits.AddUnique(exitOfWall[wall]);
      coedges.AddUnique(coedgeOfWall[wall]);
    }
    clues.push_back(std::make_unique<McThroughPocketClue>(top, loop, WithRoundedCorners(m_util, ring),
                                                          WithoutBlends(m_util, exits), &coedges));
    if (loop.isNULL()) clues.back()->NumTopCoedges = opening.num_ents();
  }
  return clues;
}
