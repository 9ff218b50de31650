/*
 * Answers questions about the round holes of a feature set by measuring each hole's wall and ends
 * and by asking which features meet. The methods hand lists on: GetChainList gives the holes,
 * GetCoaxialHoleList gathers those on one axis into a group, and GetConnectedHoles draws a run of
 * touching holes out of that group. These two move holes, so a hole leaves one list as it enters
 * the next. The order of a run matters afterwards: GetChainDirection and IsChainThrough take its
 * first and last hole as the outer ones and find the free end of each by looking up its end faces
 * in its neighbour.
 */
#include "compound/afr_holes.h"

#include <cmath>
#include <tuple>
#include <unordered_set>
#include <utility>

#include "afr/results/single_wall.h"
#include "compound/afr_hole_extent.h"
#include "fr/afr/session.h"

namespace {

AFS* HoleAt(const AFR_Lin_List& list, int i) {
  return static_cast<AFS*>(list[i]);
}

bool IsCoaxial(const HoleWall& wall, const FRPosition& onAxis, const FRUnitVector& axis) {
  // Both senses count, since two walls on one axis may point opposite ways: (0,0,1) and (0,0,-1)
  // add up to zero length.
  const bool along = (wall.axis - axis).len() < FR_RESABS || (wall.axis + axis).len() < FR_RESABS;
  // Parallel isn't enough; the wall's point must lie on the line as well, or holes side by side
  // would be grouped.
  return along && wall.position.is_on_line(axis, onAxis);
}

FRUnitVector Turned(const FRUnitVector& axis, const FRVector& wanted) {
  return axis % wanted < 0 ? -axis : axis;
}

/// An end of a hole: its face, and a point there.
struct HoleEnd {
  const FEA_FACE* face = nullptr;
  FRPosition point;

  explicit operator bool() const { return face != nullptr; }
  // Reads the face, so ask only after the end has tested true.
  bool IsOpen() const { return face->type != AFR_FACE_SIMPLE && face->type != AFR_FACE_CLUE; }
};

HoleEnd EndAt(const FEA_FACE* face, const FRPosition& centroid) {
  if (!face) return {};
  return {face, face->second_face.isNULL() ? centroid : face->second_face.get_point_on_face()};
}
HoleEnd FirstEnd(const AFS& hole) {
  return EndAt(hole.get_feature()->fir_end_feaface(), hole.get_centroid1());
}
HoleEnd SecondEnd(const AFS& hole) {
  return EndAt(hole.get_feature()->sec_end_feaface(), hole.get_centroid2());
}

HoleEnd Tip(const AFS& hole) {
  return EndAt(SingleTip(*hole.get_feature()), hole.get_centroid1());
}

/// The end that a hole doesn't share with its neighbour.
HoleEnd far_end_face(const AFS* hole, const AFS* neighbour) {
  if (!hole || !hole->get_feature()) return {};
  if (const HoleEnd tip = Tip(*hole)) return tip;
  const HoleEnd first = FirstEnd(*hole), second = SecondEnd(*hole);
  const ATOMIC_FORM_FEATURE* next = neighbour ? neighbour->get_feature() : nullptr;
  if (!first || !second || !next) return {};
  // If the neighbour knows the first end's face, the two holes meet there, so the second end is
  // the far one.
  if (next->lookup(first.face->face, 0)) return second;
  if (next->lookup(second.face->face, 0)) return first;
  return {};
}

/// Both outer ends of a run, in reading order.
std::pair<HoleEnd, HoleEnd> OuterEnds(const AFR_Lin_List& run) {
  // Needs two holes or more: with one, the neighbours asked for would be entries 1 and -1.
  const int last = run.num_entry() - 1;
  return {far_end_face(HoleAt(run, 0), HoleAt(run, 1)), far_end_face(HoleAt(run, last), HoleAt(run, last - 1))};
}

/// Moves the holes that a hole meets from the group to the run, one after the other.
class RunBuilder {
 public:
  // The ids are copied for as many holes as the group has now, because Build shrinks the group;
  // the caller's array must be at least that long.
  RunBuilder(const FEAT_SET& set, AFR_Lin_List& group, AFR_Lin_List& run, const int* ids)
      : m_set(set), m_group(group), m_run(run), m_ids(ids, ids + group.num_entry()) {}

  void Build() {
    AFS* seed = HoleAt(m_group, 0);
    Move(seed, 0);
    const int count = Interactions(seed);
    // Interactions count from 1. With neighbours A and B of seed S, A goes in front, giving A S,
    // and B behind, giving A S B.
    for (int j = 1; j <= count; ++j)
      if (AFS* next = NewNeighbour(seed, j)) Move(next, j == 1 || m_run.num_entry() < 2 ? 0 : m_run.num_entry());
    if (m_run.num_entry() == 1) return;
    while (AFS* next = NewNeighbour(HoleAt(m_run, 0))) Move(next, 0);
    while (AFS* next = NewNeighbour(HoleAt(m_run, m_run.num_entry() - 1))) Move(next, m_run.num_entry());
  }

 private:
  int Interactions(const AFS* hole) const {
    return afr_get_interacting_featcount(&m_set, hole->get_feature()->get_feature_id());
  }
  /// The hole of interaction j, if it is one of the group and not yet in the run.
  AFS* NewNeighbour(const AFS* hole, int j) const {
    int other = 0;
    INTER_TYPE type = INTER_NONE;
    afr_get_interacting_featinfo(&m_set, hole->get_feature()->get_feature_id(), j, other, type);
    // Holes outside the group are passed over even if they touch, and so are those already in the
    // run, which is what ends the loops in Build.
    AFS* found = m_ids.count(other) ? m_set.afs_from_id(other) : nullptr;
    return found && !m_run.find(found) ? found : nullptr;
  }
  AFS* NewNeighbour(const AFS* hole) const {
    const int count = Interactions(hole);
    for (int j = 1; j <= count; ++j)
      if (AFS* found = NewNeighbour(hole, j)) return found;
    return nullptr;
  }
  void Move(AFS* hole, int place) {
    m_run.ins(hole, place);
    m_group.remove(hole);
  }

  const FEAT_SET& m_set;
  AFR_Lin_List &m_group, &m_run;
  std::unordered_set<int> m_ids;
};

}  // namespace

int TXAFRHoleInfoInterface::SetCircularHoleList(void* source) {
  m_set = static_cast<const FEAT_SET*>(source);
  return 1;
}

void* TXAFRHoleInfoInterface::GetChainList() {
  if (!m_set) return nullptr;
  auto* list = new AFR_Lin_List;
  m_set->get_cir_holes(*list);
  return list;
}

// Holes without a feature stay in. Without a set the list is left as it is, and the answer is
// still 1.
int TXAFRHoleInfoInterface::RetainDepressionHoleChains(AFR_Lin_List& chains) {
  if (!m_set) return 1;
  AFR_Lin_List kept;
  for (int i = 0; i < chains.num_entry(); ++i) {
    const AFS* hole = HoleAt(chains, i);
    const ATOMIC_FORM_FEATURE* feature = hole ? hole->get_feature() : nullptr;
    if (!feature || feature->get_volume_type() != FEA_PROTRUSION) kept.push(chains[i]);
  }
  chains = kept;
  return 1;
}

int TXAFRHoleInfoInterface::GetHoleParams(void* hole, FRPosition& position, FRUnitVector& axis, double& angle,
                                          double& radius2, double& radius1, double& depth) {
  if (!hole) return 0;
  const AFS& shape = *static_cast<const AFS*>(hole);
  HoleWall wall;
  first_wall_cylinder_params(shape, wall);
  HoleExtent extent = compute_afr_hole_extent(shape, wall.axis, wall.position);
  // Extent radii 5 and 3 come out as radius1 = 3 and radius2 = 5.
  if (extent.radius1 > extent.radius2 + FR_RESABS) std::swap(extent.radius1, extent.radius2);

  // A cone's own radius is one somewhere on its axis, perhaps outside the hole.
  const bool isCylinder = std::fabs(wall.angle) < FR_RESABS;
  if (isCylinder && wall.radius > extent.radius2 + FR_RESABS) extent.radius2 = wall.radius;

  position = wall.position;
  // From the second end, the wider one, to the first, as the radii say.
  axis = isCylinder ? wall.axis : -wall.axis;
  angle = wall.angle;
  radius2 = extent.radius2;
  radius1 = extent.radius1;
  depth = extent.depth;
  return 1;
}

// The first hole is in the group before it is measured, so a return of 0 can leave both lists
// changed.
int TXAFRHoleInfoInterface::GetCoaxialHoleList(AFR_Lin_List& chains, FRUnitVector& direction, AFR_Lin_List& group) {
  if (chains.num_entry() == 0) return 0;
  auto* first = static_cast<AFS*>(chains.pop());
  group.push(first);
  HoleWall seed;
  if (!first || !first_wall_cylinder_params(*first, seed)) return 0;
  direction = Turned(seed.axis, direction);

  // Backwards, so that taking a hole out doesn't shift the ones still to be looked at.
  for (int i = chains.num_entry() - 1; i >= 0; --i) {
    HoleWall wall;
    if (!HoleAt(chains, i) || !first_wall_cylinder_params(*HoleAt(chains, i), wall)) return 0;
    if (IsCoaxial(wall, seed.position, seed.axis)) group.push(chains.remove_at(i));
  }
  return 1;
}

int TXAFRHoleInfoInterface::GetConnectedHoles(AFR_Lin_List& group, AFR_Lin_List& run, const int* ids, int&,
                                              int& chainId) {
  chainId = -1;
  if (!m_set || !group[0]) return 0;
  RunBuilder(*m_set, group, run, ids).Build();
  return 1;
}

int TXAFRHoleInfoInterface::GetHoleFeatureID(void* hole) {
  const ATOMIC_FORM_FEATURE* feature = hole ? static_cast<const AFS*>(hole)->get_feature() : nullptr;
  return feature ? feature->get_feature_id() : -1;
}

/// Along the given direction. Without one a run is read from its open end, or from its first
/// hole when both ends are open or closed.
int TXAFRHoleInfoInterface::GetChainDirection(AFR_Lin_List& run, FRUnitVector& axis, const FRUnitVector& given,
                                              int isGiven) {
  const AFS *first = HoleAt(run, 0), *last = HoleAt(run, run.num_entry() - 1);
  if (!first || !last || !first->get_feature()) return 0;
  HoleEnd start, end;
  if (run.num_entry() > 1) {
    std::tie(start, end) = OuterEnds(run);
  } else {
    start = FirstEnd(*first);
    end = SecondEnd(*first);
    // A single hole with a tip may have no second end to measure towards, so the given direction
    // is taken as it is.
    if (!end && Tip(*first)) {
      axis = given;
      return 1;
    }
  }
  if (!start || !end) return 0;

  const FRVector along = end.point - start.point;
  // Given (0,0,1) and ends running along (0,0,-10), the product is -10 and the run is turned
  // round.
  const bool readsBack = isGiven ? along % given < 0 : !start.IsOpen() && end.IsOpen();
  if (readsBack) run.reverse();
  // Without a direction to follow, the parameter still supplies the line of the axis, and only its
  // sign follows the run.
  axis = isGiven ? given : Turned(given, readsBack ? -along : along);
  return 1;
}

int TXAFRHoleInfoInterface::IsChainThrough(AFR_Lin_List& run) {
  if (run.num_entry() < 2) return 0;
  const auto [start, end] = OuterEnds(run);
  return start && end && start.IsOpen() && end.IsOpen();
}

namespace {

bool HasOwnFloor(const ATOMIC_FORM_FEATURE& feature) {
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next)
    if (face->type == AFR_FACE_CLUE) return true;
  return false;
}

}  // namespace

/// The last cone of a run is a drill point, too, when another hole took its tip.
int TXAFRHoleInfoInterface::IsConeAtApex(void* hole, int isLast) {
  if (!hole) return 0;
  FRPosition position;
  FRUnitVector axis;
  double angle = 0, radius2 = 0, radius1 = 0, depth = 0;
  GetHoleParams(hole, position, axis, angle, radius2, radius1, depth);
  if (std::fabs(radius2) < FR_RESABS || std::fabs(radius1) < FR_RESABS) return 1;
  const ATOMIC_FORM_FEATURE* feature = static_cast<const AFS*>(hole)->get_feature();
  // A last hole with radii 5 and 2 and no clue face among its created faces counts; with 5 and 5
  // it doesn't, being no wider at one end.
  return isLast == 1 && radius2 > radius1 + FR_RESABS && feature && !HasOwnFloor(*feature);
}
