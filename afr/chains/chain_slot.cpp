/*
 * Builds a slot candidate from one stretch of a face's border. FindSlotFaces gathers the faces
 * into a SlotFaces, EdgesAt turns their meetings into one SlotEdges per open side, and FindKind
 * compares these with fixed patterns to settle type and volume. The lists have to be filled in
 * order, first the walls, then the faces beside them, then the rest, because each step leans on
 * the former. Open sides on different surfaces may send the build round again with a wider
 * stretch. Null means that the stretch makes no slot of the wanted sort.
 */
#include <algorithm>

#include "afr/adjacency.h"
#include "afr/chains/coedge_chains.h"
#include "afr/model/walk.h"
#include "afr/searches/shared_tests.h"

// A slot as its mouth shows it: the border of a face bends into the part along the walls. The
// faces around are sorted from there into bases (like the first face), ends (opposite), walls and
// open sides. What the feature is follows from the kinds of edges between them.

namespace {

struct SlotFaces {
  FaceList base, end, walls, openSides;

  bool HasNone(const AFR_FACE* face) const {
    return !base.has(face) && !end.has(face) && !walls.has(face) && !openSides.has(face);
  }
};

/// How the faces of a slot meet; unknown where they don't.
struct SlotEdges {
  int baseToWall;
  int endToWall;
  int openToWall;
  int openToBase;
  int openToEnd;

  bool operator==(const SlotEdges& other) const {
    return baseToWall == other.baseToWall && endToWall == other.endToWall && openToWall == other.openToWall &&
           openToBase == other.openToBase && openToEnd == other.openToEnd;
  }
};

/// The simple faces beyond a stretch; false when one isn't or the edges differ.
bool collect_chain_walls(const CoedgeChain& chain, FaceList& walls) {
  const ANGLE_TYPE kind = chain.first->get_fillet_edge_type();
  // Runs up to and including chain.last, which must be reachable from chain.first by
  // nonfillet_next; otherwise only a failing wall ends the loop.
  for (AFR_COEDGE* coedge = chain.first;; coedge = coedge->nonfillet_next()) {
    AFR_FACE* wall = coedge->get_nonfillet_neighbour();
    if (!wall || !IsSimple(wall) || coedge->get_fillet_edge_type() != kind) return false;
    walls.add(wall);
    if (coedge == chain.last) return true;
  }
}

/// The faces next to the outer walls, away from the mouth: first an open side, then an end.
bool FindFacesBesideWalls(const CoedgeChain& chain, SlotFaces& faces) {
  const auto add = [&](AFR_COEDGE* beside, AFR_COEDGE* opposite) {
    AFR_FACE* openSide = beside->get_nonfillet_neighbour();
    AFR_FACE* end = opposite->get_nonfillet_neighbour();
    if (openSide) faces.openSides.add(openSide);
    if (end) faces.end.add(end);
  };
  // The partner lies on the first wall and runs against the stretch, so its next coedge is the
  // side at the stretch's start, and the one after that lies opposite. On a four-edged wall p, e1,
  // e2, e3 with p at the base, e1 gives the open side and e2 the end.
  const AFR_COEDGE* first = chain.first->get_nonfillet_partner();
  if (!first) return false;
  add(first->nonfillet_next(), first->nonfillet_next()->nonfillet_next());
  const AFR_FACE* lastWall = chain.last->get_nonfillet_neighbour();
  // At the far end of the stretch the count goes backwards: e3, then e2. Two steps reach the
  // opposite edge only on a wall of four edges, hence the test.
  if (lastWall->is_face_four_edged()) {
    const AFR_COEDGE* last = chain.last->get_nonfillet_partner();
    if (!last) return false;
    add(last->nonfillet_previous(), last->nonfillet_previous()->nonfillet_previous());
  }
  return !faces.openSides.empty();
}

bool MeetsOneOf(const AFR_FACE* face, const FaceList& others) {
  return std::any_of(others.begin(), others.end(),
                     [=](const AFR_FACE* other) { return is_adjacent_face(face, other); });
}

/// Sorts whatever else the walls meet, and the walls found on the way.
bool Grow(SlotFaces& faces, ANGLE_TYPE turn) {
  // By index and against the current size, since the walls added below must be visited as well.
  for (int i = 0; i < faces.walls.size(); ++i) {
    const AFR_FACE* wall = faces.walls[i];
    if (!IsSimple(wall) && wall->get_face_type() != AFR_FACE_SIMPLE) return false;
    const AFR_COEDGE* atBase = get_coedge_towards_list(faces.base, wall);
    if (!atBase) return false;
    for (AFR_COEDGE* coedge : RingThroughFillets(atBase->get_afrloop())) {
      AFR_FACE* beyond = coedge->get_nonfillet_neighbour();
      if (coedge == atBase || !beyond || !faces.HasNone(beyond)) continue;
      // The order decides: a face that meets no base is an end, one that meets a base but no end
      // found so far is another base, and only one that meets both is a wall or an open side. On a
      // stretch of convex edges the turn is not convex, so a face that meets both becomes a wall
      // over a concave edge and an open side over a convex one.
      if (!MeetsOneOf(beyond, faces.base))
        faces.end.add(beyond);
      else if (!MeetsOneOf(beyond, faces.end))
        faces.base.add(beyond);
      else
        (coedge->get_edge_type() == turn ? faces.walls : faces.openSides).add(beyond);
    }
  }
  return true;
}

// Reads faces.end[0], so the ends must not be empty. The first two fields don't depend on the open
// side or its wall, so they are equal for both sides of a slot.
SlotEdges EdgesAt(const AFR_FACE* openSide, const AFR_FACE* wall, const SlotFaces& faces, const CoedgeChain& chain) {
  return {chain.first->get_fillet_edge_type(), get_edge_kind_to_faces(faces.end[0], faces.walls),
          get_nonfillet_edge_type_between(openSide, wall), get_edge_kind_to_faces(openSide, faces.base),
          get_edge_kind_to_faces(openSide, faces.end)};
}

bool IsCurved(const AFR_FACE* face) {
  return face && face->get_mil_face_type() == mil_surf_type::cone;
}

struct Kind {
  FEA_TYPE type;
  VOLUME_TYPE volume;
};

/// A slot that has only one open side bends round a corner of the part.
bool FindKindWithOneSide(const CoedgeChain& chain, const SlotFaces& faces, const WallPair& walls,
                         const SlotEdges& edges, Kind& kind) {
  if (!AreSlotsAllowed()) return false;
  const AFR_FACE* openSide = faces.openSides[0];
  const AFR_FACE* base = chain.first->get_owner();
  const bool endsOnOpenSide =
      chain.first->get_nonfillet_partner()->nonfillet_next()->get_nonfillet_neighbour() == openSide &&
      chain.last->get_nonfillet_partner()->nonfillet_previous()->get_nonfillet_neighbour() == openSide;
  const SlotEdges allConvex{kConvex, kConvex, kConvex, kConvex, kConvex};
  // A curved wall, an end that touches the base and a stretch without the open side at both its
  // ends make a corner slot. Then only convex edges will do, and none of the patterns below is
  // tried.
  if ((IsCurved(walls.first) || IsCurved(walls.second)) && is_adjacent_face(base, faces.end[0]) && !endsOnOpenSide) {
    kind = {FEA_CORNER_SLOT, FEA_DEPRESSION};
    return edges == allConvex;
  }
  if (edges == SlotEdges{kConcave, kConcave, kConcave, kConcave, kConcave} ||
      edges == SlotEdges{kConcave, kConcave, kConvex, kConvex, kConvex}) {
    kind = {FEA_SLOT, FEA_PROTRUSION};
    return true;
  }
  if (!(edges == allConvex) || !walls.first) return false;
  kind = {FEA_SLOT, FEA_DEPRESSION};
  const FRPosition from = chain.first->get_part_coedge().start_pos();
  const MOD_FACE wall = walls.first->get_part_face();
  const bool startsOnWall = wall.get_closest_point(from) == from;
  // When the stretch starts on the wall, it must lead off to the side the wall's normal points to.
  // With normal (0,1,0), a way along (0.6,0.8,0) gives 0.8 and is a slot; along (1,0,0) it gives 0
  // and isn't.
  return !startsOnWall || normalise(chain.last->get_part_coedge().end_pos() - from) % wall.normal(from) > FR_RESABS;
}

/// Both open sides lie on one surface: the slot runs straight through.
bool FindKindOfStraightSlot(const SlotEdges& first, const SlotEdges& second, Kind& kind) {
  if (!AreSlotsAllowed() || first.openToWall != second.openToWall || first.openToBase != second.openToBase)
    return false;
  const auto is = [&](int base, int end, int openBase, int openEnd) {
    return first.baseToWall == base && first.endToWall == end && first.openToBase == openBase &&
           first.openToEnd == openEnd;
  };
  kind = {FEA_SLOT, first.openToWall == AFR_EDGE_CONVEX ? FEA_DEPRESSION : FEA_PROTRUSION};
  if (is(kConcave, kConvex, kConcave, kConvex) || is(kConcave, kConcave, kConcave, kConcave) ||
      is(kConvex, kConvex, kConvex, kConvex))
    return true;
  return is(kConvex, kConcave, kConvex, kConcave) && first.openToWall == AFR_EDGE_CONVEX;
}

bool decide_chain_volume(const SlotEdges& first, const SlotEdges& second, VOLUME_TYPE& volume) {
  for (const SlotEdges* edges : {&first, &second})
    for (const int edge : {edges->baseToWall, edges->endToWall, edges->openToWall, edges->openToBase, edges->openToEnd})
      if (edge == AFR_ANGLE_UNKNOWN) return false;
  volume = FEA_DEPRESSION;
  // EdgesAt gives both sides the same base and end edges, so those of the first stand for both.
  const int base = first.baseToWall, end = first.endToWall;
  const bool isLikeBase = first.openToWall == base && second.openToWall == base && first.openToBase == base;
  if (base == kConvex && end == kConvex) return isLikeBase && first.openToEnd == kConvex;
  if (base == kConcave && end == kConcave) {
    // Concave all round stands out of the part. With convex edges from open sides to walls it is a
    // depression, which build_chain_slot_candidate takes only as a virtual slot.
    if (first.openToWall == kConcave) volume = FEA_PROTRUSION;
    return second.openToWall == first.openToWall && first.openToBase == kConcave && first.openToEnd == kConcave;
  }
  if (base == kConcave) {
    if (first.openToWall == kConcave) volume = FEA_PROTRUSION;
    return afr_controls::m_bThruSlotProtrusionFeatureTypePreference && first.openToBase == kConcave &&
           second.openToBase == kConcave && first.openToEnd == kConvex && second.openToEnd == kConvex &&
           first.openToWall == second.openToWall;
  }
  // At least one open side has to meet the end over a concave edge: if the first doesn't, the
  // second must differ from it.
  return isLikeBase && second.openToBase == kConvex &&
         (first.openToEnd == kConcave || first.openToEnd != second.openToEnd);
}

/// No point of the second face lies outside the first one's tangent plane.
bool is_face_behind_plane(const AFR_FACE* face, const AFR_FACE* other) {
  const MOD_FACE part = face->get_part_face();
  // With this control on, a curved face is never a top, so extend_chain_to_top steps past it; with
  // it off, that search gives up there instead.
  if (afr_controls::m_bThroughSlotWithNonPlanarTopCSF && part.analytic_type() != mil_surf_type::plane) return false;
  const FRPosition point = part.loop().start().start_pos();
  const FRUnitVector normal = part.normal(point);
  // Measured from a point on the face, corner by corner. With a plane at height 10 and its normal
  // up, a corner at 4 gives 6 and passes; one at 12 gives -2 and fails.
  for (const AFR_COEDGE* coedge : Ring(other->loop()))
    if ((point - coedge->get_part_coedge().start_pos()) % normal < -FR_RESABS) return false;
  return true;
}

int CountEdges(const CoedgeChain& chain) {
  int count = 1;
  for (const AFR_COEDGE* coedge = chain.first; coedge != chain.last; coedge = coedge->nonfillet_next()) ++count;
  return count;
}

/// The stretch widened on both sides to the faces that bound the feature on top; false when it
/// isn't bounded by one surface.
bool extend_chain_to_top(const CoedgeChain& chain, const FaceList& ends, CoedgeChain& wider) {
  const auto isTop = [&](const AFR_FACE* face) {
    return std::any_of(ends.begin(), ends.end(), [=](const AFR_FACE* end) { return is_face_behind_plane(face, end); });
  };
  const auto findTop = [&](AFR_COEDGE* from, AFR_COEDGE* (AFR_COEDGE::*step)() const, AFR_FACE*& top) -> AFR_COEDGE* {
    for (AFR_COEDGE* coedge = (from->*step)(); coedge != from; coedge = (coedge->*step)()) {
      AFR_FACE* face = coedge->get_nonfillet_neighbour();
      if (!face || (!afr_controls::m_bThroughSlotWithNonPlanarTopCSF && !IsPlane(face))) return nullptr;
      if (!isTop(face)) continue;
      top = face;
      return coedge;
    }
    return nullptr;
  };
  AFR_FACE *before = nullptr, *after = nullptr;
  const AFR_COEDGE* first = findTop(chain.first, &AFR_COEDGE::nonfillet_previous, before);
  const AFR_COEDGE* last = first ? findTop(chain.last, &AFR_COEDGE::nonfillet_next, after) : nullptr;
  if (!last || (before != after && !before->get_part_face().geometry_is_same(after->get_part_face()))) return false;
  // The edges to the tops stay outside the stretch. With coedges numbered along the border, a
  // stretch from 3 to 4 and tops beyond 1 and 6 give 2 to 5.
  wider = {first->nonfillet_next(), last->nonfillet_previous(), chain.turn};
  return true;
}

/// A ridge between two slots stands on the walls that the slots share with it: these are its open
/// sides, and all others its walls.
bool TurnIntoRidge(SlotFaces& faces, const WallPair& walls, Kind& kind) {
  // A ridge needs two distinct shared walls; pick_two_list_faces gives the same wall twice when
  // there is only one.
  if (!afr_controls::m_bThruSlotProtrusionFeatureTypePreference || !walls.second || walls.first == walls.second)
    return false;
  if (walls.first->get_part_face().geometry_is_same(walls.second->get_part_face())) {
    kind.type = FEA_SLOT;
  } else {
    const auto wallBeside = [&](const AFR_FACE* wall) {
      return FacesAround(wall).take_if([&](const AFR_FACE* face) { return faces.walls.has(face); })[0];
    };
    const AFR_FACE *first = wallBeside(walls.first), *second = wallBeside(walls.second);
    if (!first || !second || !faces_near_perpendicular(walls.first, walls.second, first, second)) return false;
    for (AFR_COEDGE* coedge : Ring(first->loop())) {
      const AFR_FACE* beyond = coedge->get_neighbour();
      if (beyond != walls.first && beyond != walls.second && coedge->get_edge_type() == AFR_EDGE_NOT_CONVEX)
        return false;
    }
  }
  // take_if removes what matches, so from here on the list holds only the ridge's own walls.
  faces.walls.take_if([&](const AFR_FACE* wall) { return wall == walls.first || wall == walls.second; });
  for (int i = 1; i < faces.walls.size(); ++i)
    if (get_edge_type_between(faces.walls[i - 1], faces.walls[i]) == AFR_EDGE_NOT_CONVEX) return false;
  faces.openSides = {walls.first, walls.second};
  for (AFR_FACE* side : faces.openSides) side->set_face_type(AFR_FACE_OPEN_SIDE);
  kind.volume = FEA_PROTRUSION;
  return true;
}

/// Two open sides at an angle: the feature lies in a corner of the part.
bool FindKindOfCornerSlot(SlotFaces& faces, const WallPair& walls, const SlotEdges& first, const SlotEdges& second,
                          Kind& kind) {
  const AFR_FACE *side = faces.openSides[0], *other = faces.openSides[1];
  if (!AreCornerSlotsAllowed() || faces.base.size() > 1 || faces.end.size() > 1 || (!IsPlane(side) && !IsPlane(other)))
    return false;
  kind.type = FEA_CORNER_SLOT;
  if (!decide_chain_volume(first, second, kind.volume)) return false;
  return faces_near_perpendicular(side, other, walls.first, walls.second) || TurnIntoRidge(faces, walls, kind);
}

/// Nothing round about may bend out of the face while only the first features come off.
bool BendsOut(const AFR_COEDGE* coedge) {
  const Ring ring(coedge->get_afrloop());
  return std::any_of(ring.begin(), ring.end(), [](const AFR_COEDGE* other) { return other->nonlin_convexity(); });
}

/// The faces round the slot, as far as they make one.
bool FindSlotFaces(const CoedgeChain& chain, SlotFaces& faces) {
  faces.base = {chain.first->get_owner()};
  // The order matters: FindFacesBesideWalls dereferences the last wall, which collect_chain_walls
  // has checked for null, and Grow tells bases from walls and open sides by the ends found before
  // it.
  if (!collect_chain_walls(chain, faces.walls) || !FindFacesBesideWalls(chain, faces) || !Grow(faces, chain.turn))
    return false;
  // FindFacesBesideWalls has made sure of one open side, so there are one or two. Later steps
  // index openSides[0] and end[0] on the strength of these tests.
  return faces.openSides.size() <= 2 && !faces.end.empty() &&
         (faces.base.size() == 1 || check_end_faces(faces.base, faces.walls)) &&
         check_end_faces(faces.end, faces.walls);
}

/// Two open sides on different surfaces may be no sides at all, but steps within a wider slot.
bool IsWithinWiderSlot(const CoedgeChain& chain, const SlotFaces& faces, CoedgeChain& wider) {
  return faces.openSides.size() == 2 &&
         !faces.openSides[0]->get_part_face().geometry_is_same(faces.openSides[1]->get_part_face()) &&
         extend_chain_to_top(chain, faces.end, wider);
}

bool FindKind(const CoedgeChain& chain, SlotFaces& faces, const WallPair& walls, const SlotEdges& edges, Kind& kind) {
  if (faces.openSides.size() == 1) return FindKindWithOneSide(chain, faces, walls, edges, kind);
  const SlotEdges others = EdgesAt(faces.openSides[1], walls.second, faces, chain);
  const MOD_FACE side = faces.openSides[0]->get_part_face(), other = faces.openSides[1]->get_part_face();
  return side.geometry_is_same(other) ? FindKindOfStraightSlot(edges, others, kind)
                                      : FindKindOfCornerSlot(faces, walls, edges, others, kind);
}

}  // namespace

Candidate build_chain_slot_candidate(const CoedgeChain& chain, ChainSlots wanted) {
  SlotFaces faces;
  if (!FindSlotFaces(chain, faces)) return nullptr;
  const WallPair walls = pick_two_list_faces(faces.openSides, faces.walls);
  const SlotEdges edges = EdgesAt(faces.openSides[0], walls.first, faces, chain);
  const bool isConcaveSomewhere = edges.baseToWall == 0 || edges.endToWall == 0;
  // Concave edges at base or end lead to a protrusion or a virtual slot, so without either control
  // a search for through slots can stop early.
  if (isConcaveSomewhere && wanted == ChainSlots::through &&
      !afr_controls::m_bThruSlotProtrusionFeatureTypePreference && !afr_controls::m_bNewVirtualFeatureTypePreference)
    return nullptr;
  if (faces.end[0]->get_dts6() == 0) return nullptr;

  if (CoedgeChain wider; IsWithinWiderSlot(chain, faces, wider)) {
    // On a short border the way to the top can lead back round to the stretch, and then for ever to and fro.
    if (CountEdges(wider) <= CountEdges(chain)) return nullptr;
    // Grow accepts a wall by this type even when IsSimple doesn't hold. The recursion ends because
    // each round has more edges than the last and a border has only so many.
    for (AFR_FACE* wall : faces.walls) wall->set_face_type(AFR_FACE_SIMPLE);
    return build_chain_slot_candidate(wider, wanted);
  }
  Kind kind{FEA_SLOT, FEA_DEPRESSION};
  if (!FindKind(chain, faces, walls, edges, kind) || !IsAllowed(kind.volume)) return nullptr;
  const bool isFirstPass = afr_glob_ptr && afr_glob_ptr->pass == 0;
  if (kind.volume == FEA_PROTRUSION && isFirstPass && edges.baseToWall == 0 && BendsOut(chain.first)) return nullptr;

  FEATURE_TYPE_INFO info{kind.type, FEA_THROUGH, kind.volume};
  // A depression with concave edges is taken only as a virtual slot, and only if the caller asked
  // for those; a protrusion keeps the info above.
  if (kind.volume == FEA_DEPRESSION && isConcaveSomewhere) {
    if (!afr_controls::m_bNewVirtualFeatureTypePreference || wanted != ChainSlots::virtualOnly) return nullptr;
    info = {kind.type == FEA_CORNER_SLOT ? FEA_VIRTUAL_CORNER_SLOT : FEA_VIRTUAL_SLOT, FEA_BLIND, kind.volume};
    // A virtual slot stands the other way round: the former ends become its base and the former
    // bases its ends. The marking has to follow the swap to reach the right faces.
    std::swap(faces.base, faces.end);
    for (AFR_FACE* base : faces.base) base->set_face_type(AFR_FACE_SHARED_BASE);
  }
  // This has to follow the swap, which changes what base and end mean, and come before the
  // candidate is made from the lists.
  collect_hole_fillet_faces(faces.base, faces.end, faces.walls, faces.openSides);
  auto found =
      std::make_unique<FEATURE_CANDIDATE>(FEATURE_CANDIDATE{faces.base, faces.end, faces.walls, faces.openSides, info});
  found->mode = BuildMode::openSides;
  return found;
}
