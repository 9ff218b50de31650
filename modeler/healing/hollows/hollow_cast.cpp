#include "modeler/healing/hollows/hollow_cast.h"

#include <algorithm>
#include <unordered_map>

#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/changes/bounded_faces.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/edges/gap_geometry.h"
#include "modeler/records/guarded.h"

// The walls alone are open along the borders of the hollow. Where the face beyond has all of the hollow behind it, that
// face was cut there, and a lid on its surface begins at the border. Where it hasn't, it is the wall of another hollow,
// and this one's wall runs on. So the rest of the border is a gap like any other, that closes when edges run on.

namespace {

constexpr int kMostPlans = 8;
constexpr std::size_t kMostArms = 200;  // around so many nothing closes, and each takes its time

/// The next side of the border, round the same mouth.
MDLCoEdge* NextOpen(MDLCoEdge* side) {
  MDLCoEdge* next = side->next;
  while (next->partner[0]) next = next->partner[0]->next;
  return next;
}

MDLEdge* Twin(const MDLEdge* edge) {
  MDLEdge* const twin = NewEdge(edge->body);
  AttachCurve(twin, *edge->curve, edge->along);
  SetEnds(twin, edge->start, edge->end);
  twin->t0 = edge->t0, twin->t1 = edge->t1;
  twin->tolerance = edge->tolerance;
  return twin;
}

void LinkAll(const std::vector<MDLCoEdge*>& ring) {
  for (std::size_t i = 0; i < ring.size(); ++i) LinkNext(ring[i], ring[(i + 1) % ring.size()]);
  ring.front()->loop->start = ring.front();
}

bool AreOnOneSurface(MDLFace* a, MDLFace* b) {
  return a == b || MOD_FACE(a).geometry_is_same(MOD_FACE(b));
}

/// In part at least.
bool Cover(MDLFace* a, MDLFace* b) {
  const MOD_FACE one(a), other(b);
  return one.geometry_is_same(other) &&
         (one.isOnFace(other.get_point_on_face()) || other.isOnFace(one.get_point_on_face()));
}

/// Faces on one surface that look the same way, and where they ended.
struct Spread {
  std::vector<MOD_FACE> faces;
  Border before;
};

void Append(Border& border, const MDLFace* face) {
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next) {
    const Border sides = BorderOf(loop);
    border.insert(border.end(), sides.begin(), sides.end());
  }
}

void NoteFace(MDLFace* face, std::vector<Spread>& spreads) {
  const FRPosition p = MOD_COEDGE(face->loops->start).mid_pos();
  const auto known = std::find_if(spreads.begin(), spreads.end(), [&](const Spread& spread) {
    const MOD_FACE& other = spread.faces.front();
    return other.geometry_is_same(MOD_FACE(face)) && other.normal(p) % MOD_FACE(face).normal(p) > 0;
  });
  Spread& spread = known == spreads.end() ? spreads.emplace_back() : *known;
  spread.faces.push_back(MOD_FACE(face));
  Append(spread.before, face);
}

/// The new faces look the other way: out of what fills the hollow.
bool AddGrowth(const Spread& spread, MDLBody* sheets) {
  Border now;
  const MDLFace* left = nullptr;
  for (const MOD_FACE& handle : spread.faces)
    if (const MDLFace* const face = Live(handle)) Append(now, left = face);
  std::vector<Border> loops;
  if (!left || !BorderChange(spread.before, now, loops)) return false;
  const FaceGroup grown = AddFaces(sheets, *left->surface, loops);
  return std::none_of(grown.begin(), grown.end(), [&](const MDLFace* face) { return face->along == left->along; });
}

}  // namespace

HollowCast::HollowCast(const FaceGroup& walls, const FacesBeyond& beyond)
    : m_walls(walls), m_beyond(beyond), m_cast(NewBody()) {}

HollowCast::~HollowCast() {
  m_cast.delete_body();
}

/// The copies come in the same order.
void HollowCast::FindSides() {
  std::unordered_map<const MDLCoEdge*, MDLCoEdge*> beyond;
  auto wall = m_walls.begin();
  for (MDLFace* copy : InOrder(m_cast.data()->faces)) {
    const MDLLoop* loop = (*wall++)->loops;
    for (const MDLLoop* own = copy->loops; own; own = own->next, loop = loop->next) {
      const MDLCoEdge* coedge = loop->start;
      for (const MDLCoEdge* side : Ring(own->start)) {
        if (!side->partner[0]) beyond[side] = coedge->partner[0];
        coedge = coedge->next;
      }
    }
  }
  std::unordered_set<const MDLCoEdge*> seen;
  for (MDLFace* copy : InOrder(m_cast.data()->faces))
    for (const MDLLoop* loop = copy->loops; loop; loop = loop->next)
      for (MDLCoEdge* first : Ring(loop->start)) {
        if (first->partner[0] || seen.count(first)) continue;
        m_rings.emplace_back();
        for (MDLCoEdge* side = first; seen.insert(side).second; side = NextOpen(side))
          m_rings.back().push_back({side, beyond.at(side)->loop->face});
      }
}

void HollowCast::CloseForNow() {
  m_rest = NewFace(m_cast.data());
  AttachSurface(m_rest, *m_walls.front()->surface, true);
  for (const std::vector<Side>& ring : m_rings) AddRing(ring);
  for (MDLEdge* edge : InOrder(m_cast.data()->edges)) PairCoEdges(edge);
}

/// Between the rest and each lid there is an edge that lies on the border, so that the lid has no width yet.
void HollowCast::AddRing(const std::vector<Side>& ring) {
  const std::size_t count = ring.size();
  const auto continues = [&](std::size_t i) {  // the lid of the side before
    const Side &own = ring[i % count], &before = ring[(i + count - 1) % count];
    return IsLid(own) && IsLid(before) && IsRim(own) == IsRim(before) &&
           (IsRim(own) || AreOnOneSurface(own.beyond, before.beyond));
  };
  std::size_t start = 0;
  while (start < count && continues(start)) ++start;
  std::vector<MDLCoEdge*> rest;
  MDLLoop* const loop = NewLoop(m_rest);
  for (std::size_t i = start % count, done = 0; done < count;) {
    const Side& side = ring[i % count];
    if (!IsLid(side)) {
      rest.push_back(NewCoEdge(side.wall->edge, loop, !side.wall->along));
      ++i, ++done;
      continue;
    }
    std::vector<const Side*> sides;
    do sides.push_back(&ring[i++ % count]), ++done;
    while (done < count && continues(i));
    for (MDLCoEdge* coedge : AddLid(sides, start == count))
      rest.push_back(NewCoEdge(coedge->edge, loop, !coedge->along));
  }
  std::reverse(rest.begin(), rest.end());
  LinkAll(rest);
}

/// Returns what of the lid lies towards the rest.
std::vector<MDLCoEdge*> HollowCast::AddLid(const std::vector<const Side*>& sides, bool isWholeRing) {
  const MDLFace* const beyond = sides.front()->beyond;
  MDLFace* const lid = NewFace(m_cast.data());
  if (IsRim(*sides.front()))
    AttachSurface(lid, *m_beyond.flat, false);
  else
    AttachSurface(lid, *beyond->surface, !beyond->along);
  MDLLoop* const outside = NewLoop(lid);
  MDLLoop* const inside = isWholeRing ? NewLoop(lid) : outside;
  std::vector<MDLCoEdge*> outer, inner;
  for (const Side* side : sides) {
    outer.push_back(NewCoEdge(side->wall->edge, outside, !side->wall->along));
    inner.push_back(NewCoEdge(Twin(side->wall->edge), inside, side->wall->along));
  }
  std::reverse(outer.begin(), outer.end());
  if (isWholeRing) LinkAll(inner);
  if (!isWholeRing) outer.insert(outer.end(), inner.begin(), inner.end());
  LinkAll(outer);
  return inner;
}

bool HollowCast::IsSound() const {
  const MDLBody* const body = m_cast.data();
  FaceGroup faces;
  for (MDLFace* face : InOrder(body->faces)) {
    if (!IsStillSound(face) ||
        std::any_of(faces.begin(), faces.end(), [&](MDLFace* other) { return Cover(face, other); }))
      return false;
    faces.push_back(face);
  }
  double volume = 0;
  return body->openEdges == 0 && m_cast.volume(volume) && volume < 0;  // the walls look into it
}

bool HollowCast::CloseBy(const Planning& planning, const std::vector<GapRing>& rings) {
  const FaceGroup rest{m_rest};
  Choices choices;
  int plans = 0;
  do {
    GapPlan plan;
    if (!Guarded([&] { return planning(choices, plan); })) continue;
    EditScope scope(m_cast.data());
    FaceGroup touched;
    if (Guarded([&] { return CloseGap(rest, rings, plan, touched) && IsSound(); })) return scope.Keep() != 0;
  } while (++plans < kMostPlans && choices.Next());
  return false;
}

/// The pieces of a bore belong together, though each would close to a whole one.
bool HollowCast::Close() {
  std::vector<GapRing> rings;
  if (!FindGapRings({m_rest}, {m_rest}, rings)) return false;
  std::size_t arms = 0;
  for (const GapRing& ring : rings) arms += ring.arms.size();
  if (arms > kMostArms) return false;
  const FRBox box = BoxOf(m_walls);
  GapGeometry geometry(m_cast.data(), {box.low() + (box.high() - box.low()) / 2, (box.high() - box.low()).len() / 2});
  const auto across = [&](Choices& choices, GapPlan& plan) { return PlanGapAcross(rings, geometry, choices, plan); };
  const auto any = [&](Choices& choices, GapPlan& plan) {
    return PlanGap(rings, geometry, GapFreedom::none, choices, plan);
  };
  return (GroupsOf(m_walls).size() > 1 && CloseBy(across, rings)) || CloseBy(any, rings);
}

// What is new of a surface lies between its borders before and now. Faces on one surface may have become one.
MOD_BODY HollowCast::MakeSheets() {
  CopyFaces({m_walls.begin(), m_walls.end()}, m_cast.data());
  FindSides();
  CloseForNow();
  std::vector<Spread> spreads;
  for (MDLFace* face : InOrder(m_cast.data()->faces))
    if (face != m_rest) NoteFace(face, spreads);
  MOD_BODY sheets;
  if (!Close()) return sheets;
  sheets = MOD_BODY(NewBody());
  const bool isMade = Guarded([&] {
    return std::all_of(spreads.begin(), spreads.end(),
                       [&](const Spread& spread) { return AddGrowth(spread, sheets.data()); });
  });
  if (!isMade) sheets.delete_body();
  return isMade ? sheets : MOD_BODY();
}
