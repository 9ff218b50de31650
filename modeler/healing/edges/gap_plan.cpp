#include <algorithm>
#include <array>
#include <tuple>

#include "modeler/faces/external_loops.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/edges/gap_geometry.h"

// Of two neighbouring arms each may end where it meets the other. The pair that meets first is most likely a corner; an
// edge between the two outer faces starts there and takes their place. So the gap loses a side at a time, until the
// last two arms run into each other.
//
// In a long chain of blends surfaces that have nothing to do with each other may meet first.
// But there it is known which faces meet at the end of each blend. These corners come first,
// and divide the gap into one for each blend.

namespace {

constexpr double kTie = 2e-5;
constexpr std::size_t kMostPairs =
    500;  // of arms at two borders: around so many nothing closes, and each takes its time

class Planner {
 public:
  Planner(const std::vector<GapRing>& rings, GapGeometry& geometry, Choices& choices, GapPlan& plan)
      : m_geometry(geometry), m_rings(rings), m_choices(choices), m_plan(plan) {}

  bool Plan() {
    MergeBanks();
    const bool closed = Try([&] { return CloseEachAlone(); }) || Try([&] { return CloseAcross(); }) ||
                        Try([&] { return CloseUnderLids(); });
    m_plan.extended = m_geometry.Extended();
    return closed;
  }

  bool PlanAcross() {
    const bool closed = CloseAcross();
    m_plan.extended = m_geometry.Extended();
    return closed;
  }

  bool Plan(const std::vector<GapKnot>& knots) {
    Borders borders;
    bool hasCorners = false;
    if (!Begin(borders)) return false;
    for (const GapKnot& knot : knots) hasCorners |= Tie(knot, borders);
    const bool closed = hasCorners && CloseEach(borders);
    m_plan.extended = m_geometry.Extended();
    return closed;
  }

 private:
  /// Leaves the plan as it was when this way doesn't close the gap.
  template <class Way>
  bool Try(const Way& way) {
    const GapPlan before = m_plan;
    if (way()) return true;
    m_plan = before;
    m_meetings.clear();
    return false;
  }

  // ---- borders

  /// Banks that face each other across a groove, or a pocket's rim and that of an island in
  /// it, bound one face when the gap is closed.
  void MergeBanks() {
    const auto bankOf = [this](const GapRing& ring) {
      return std::find_if(m_rings.begin(), m_rings.end(), [&](const GapRing& other) {
        return &other != &ring && other.arms.empty() &&
               AreBanks(ring.border.front()->loop, other.border.front()->loop) &&
               m_geometry.AreOne(ring.face, other.face);
      });
    };
    for (std::size_t i = 0; i < m_rings.size();) {
      const auto bank = m_rings[i].arms.empty() ? bankOf(m_rings[i]) : m_rings.end();
      if (bank == m_rings.end()) {
        ++i;
        continue;
      }
      m_plan.merged.push_back({m_rings[i].face, bank->face});
      m_rings.erase(bank);
      m_rings.erase(m_rings.begin() + i);
    }
  }

  /// As at the two ends of a passage.
  bool CloseAlone(const GapRing& ring) {
    if (ring.arms.empty()) return IsHole(ring.border.front()->loop);
    std::vector<int> arms;
    return BeginArms(ring, arms) && Close(arms);
  }

  bool CloseEachAlone() {
    return std::all_of(m_rings.begin(), m_rings.end(), [this](const GapRing& ring) { return CloseAlone(ring); });
  }

  using Pair = std::array<const GapRing*, 2>;

  bool CloseAcross() { return m_rings.size() == 2 ? CloseTogether({&m_rings[0], &m_rings[1]}) : ClosePassages(); }

  /// Passages that the gap cut in two, as a bore does with holes across it, become whole again.
  bool ClosePassages() {
    std::vector<const GapRing*> open, whole;
    std::vector<Pair> cut;
    for (const GapRing& ring : m_rings) open.push_back(&ring);
    while (!open.empty()) {
      const GapRing* ring = open.back();
      open.pop_back();
      if (const auto rest = FindRest(*ring, open); rest != open.end()) {
        cut.push_back({ring, *rest});
        open.erase(rest);
      } else {
        whole.push_back(ring);
      }
    }
    return !cut.empty() &&
           std::all_of(cut.begin(), cut.end(), [this](const Pair& rings) { return CloseTogether(rings); }) &&
           std::all_of(whole.begin(), whole.end(), [this](const GapRing* ring) { return CloseAlone(*ring); });
  }

  /// Holes in the floor of a slot run on to the face that closes over it. Those through a boss end where it stood.
  bool CloseUnderLids() {
    FaceGroup lids;
    const auto add = [&lids](MDLFace* lid) {
      if (std::find(lids.begin(), lids.end(), lid) == lids.end()) lids.push_back(lid);
    };
    for (const auto& [first, second] : m_plan.merged) add(first);
    std::vector<const GapRing*> holes;
    for (const GapRing& ring : m_rings) {
      if (!Try([&] { return CloseAlone(ring); })) {
        holes.push_back(&ring);
        continue;
      }
      add(ring.face);
      for (const GapArm& arm : ring.arms) add(arm.after);
    }
    return std::all_of(holes.begin(), holes.end(), [&](const GapRing* hole) { return EndAtLid(*hole, lids); });
  }

  /// Most likely at the nearest.
  bool EndAtLid(const GapRing& hole, const FaceGroup& lids) {
    std::vector<std::pair<double, MDLFace*>> near;
    for (MDLFace* lid : lids)
      if (const double distance = m_geometry.DistanceToLid(hole, lid); distance < HUGE_VAL)
        near.emplace_back(distance, lid);
    if (near.empty()) return false;
    std::stable_sort(near.begin(), near.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    GapRing end;
    end.face = near[m_choices.Take(near.size())].second;
    return CloseTogether({&hole, &end});
  }

  static FRPosition StartOf(const GapRing& ring) { return MOD_COEDGE(ring.border.front()).start_pos(); }

  /// The nearest border on the same surface.
  std::vector<const GapRing*>::const_iterator FindRest(const GapRing& ring, const std::vector<const GapRing*>& others) {
    auto nearest = others.end();
    double least = HUGE_VAL;
    for (auto other = others.begin(); other != others.end(); ++other) {
      if (ring.arms.empty() || (*other)->arms.empty() || !m_geometry.AreOne(ring.face, (*other)->face)) continue;
      const double distance = StartOf(**other).distance(StartOf(ring));
      if (distance < least) least = distance, nearest = other;
    }
    return nearest;
  }

  /// The gap runs all round something, between two borders.
  bool CloseTogether(const Pair& rings) {
    if (rings[0]->arms.empty() && rings[1]->arms.empty()) {
      m_plan.closed.emplace_back();
      return m_geometry.MeetAllRound(*rings[0], *rings[1], m_plan.closed.back());
    }
    std::vector<int> open;
    return CutOpen(rings, open) && Close(open);
  }

  // ---- arms

  int Add(GapArm arm) {
    if (!m_geometry.Begin(arm)) return -1;
    m_plan.arms.push_back(arm);
    return static_cast<int>(m_plan.arms.size()) - 1;
  }

  bool BeginArms(const GapRing& ring, std::vector<int>& arms) {
    for (const GapArm& arm : ring.arms) arms.push_back(Add(arm));
    return std::find(arms.begin(), arms.end(), -1) == arms.end();
  }

  /// The arm along which its outer face, 0 or 1 for the one before or after it, comes to its end. An arm that ended
  /// where it started is no edge: the face came along one of those that met there.
  const GapArm* SideOf(int arm, int outer) const {
    while (arm >= 0 && !m_plan.arms[arm].way && m_plan.arms[arm].origins[outer] >= 0)
      arm = m_plan.arms[arm].origins[outer];
    return arm < 0 ? nullptr : &m_plan.arms[arm];
  }

  /// A new edge between the faces, from where others have met.
  int Add(MDLFace* before, MDLFace* after, const FRPosition& from, int first, int second) {
    GapArm arm;
    arm.before = before, arm.after = after, arm.from = from;
    arm.origins[0] = first, arm.origins[1] = second;
    if (first >= 0) arm.arriving = m_plan.arms[first].arriving;
    if (second >= 0) arm.leaving = m_plan.arms[second].leaving;
    const int index = Add(arm);
    if (index >= 0) m_geometry.ChooseWay(m_plan.arms[index], SideOf(first, 0), SideOf(second, 1));
    return index;
  }

  // ---- a gap all round something

  /// Where an arm first runs into the other border: into an arm that comes towards it, or
  /// into a face, which lies before the arm of that index.
  struct Crossing {
    ArmMeeting meeting;
    int side = 0;
    std::size_t arm = 0, target = 0;
  };

  /// `meet` tells where an arm of one side ends at what is at that index of the other one.
  template <class Meet>
  Crossing NearestCrossing(const std::vector<int> (&arms)[2], const Meet& meet) {
    Crossing nearest;
    for (const int side : {0, 1})
      for (std::size_t i = 0; i < arms[side].size(); ++i)
        for (std::size_t k = 0; k < std::max<std::size_t>(arms[1 - side].size(), 1); ++k)
          if (const ArmMeeting meeting = meet(m_plan.arms[arms[side][i]], side, k);
              meeting.first < nearest.meeting.first - kTie)
            nearest = {meeting, side, i, k};
    return nearest;
  }

  /// An edge that goes on across the gap is sure to. Where the walls of a slit taper off, another may run into a face
  /// before that.
  Crossing FirstCrossing(const Pair& rings, const std::vector<int> (&arms)[2]) {
    const Crossing joint = NearestCrossing(arms, [&](const GapArm& arm, int side, std::size_t k) {
      if (arms[1 - side].empty()) return ArmMeeting();
      const GapArm& other = m_plan.arms[arms[1 - side][k]];
      const bool areOne = m_geometry.AreOne(arm.before, other.after) && m_geometry.AreOne(arm.after, other.before);
      return areOne ? m_geometry.Meet(arm, other) : ArmMeeting();
    });
    if (joint.meeting.Exists()) return joint;
    return NearestCrossing(arms, [&](const GapArm& arm, int side, std::size_t k) {
      const std::vector<int>& others = arms[1 - side];
      return m_geometry.RunInto(arm, others.empty() ? rings[1 - side]->face : m_plan.arms[others[k]].before);
    });
  }

  /// Cuts the gap there, so that both borders are one.
  bool CutOpen(const Pair& rings, std::vector<int>& open) {
    std::vector<int> arms[2];
    if (rings[0]->arms.size() * rings[1]->arms.size() > kMostPairs) return false;
    if (!BeginArms(*rings[0], arms[0]) || !BeginArms(*rings[1], arms[1])) return false;
    const Crossing at = FirstCrossing(rings, arms);
    if (!at.meeting.Exists()) return false;

    std::vector<int> own = arms[at.side], others = arms[1 - at.side];
    std::rotate(own.begin(), own.begin() + at.arm, own.end());
    std::rotate(others.begin(), others.begin() + at.target, others.end());
    GapPlan::Corner corner{at.meeting.point, {own[0]}};
    open.assign(own.begin() + 1, own.end());
    if (at.meeting.joins) {
      corner.arms.push_back(others[0]);
      open.insert(open.end(), others.begin() + 1, others.end());
    } else {
      MDLFace* face = others.empty() ? rings[1 - at.side]->face : m_plan.arms[others[0]].before;
      const GapArm arm = m_plan.arms[own[0]];
      m_cut[0] = Add(arm.before, face, corner.point, own[0], -1);
      m_cut[1] = Add(face, arm.after, corner.point, -1, own[0]);
      if (m_cut[0] < 0 || m_cut[1] < 0) return false;
      corner.arms = {m_cut[0], own[0], m_cut[1]};
      open.push_back(m_cut[0]);
      open.insert(open.end(), others.begin(), others.end());
      open.push_back(m_cut[1]);
    }
    m_plan.corners.push_back(corner);
    return true;
  }

  // ---- knots

  /// What follows each side of a border: the arms at its end, and the next side.
  struct Borders {
    std::vector<MDLCoEdge*> sides;
    std::unordered_map<const MDLCoEdge*, std::vector<int>> arms;
    std::unordered_map<const MDLCoEdge*, MDLCoEdge*> next;  // none for the sides of patches

    std::vector<int> ArmsAtEnd(const GapKnot::Blend& blend) {
      std::vector<int> ending = arms[blend.in];
      for (const MDLCoEdge* patch : blend.patches) ending.insert(ending.end(), arms[patch].begin(), arms[patch].end());
      return ending;
    }
  };

  bool Begin(Borders& borders) {
    for (const GapRing& ring : m_rings) {
      for (std::size_t i = 0; i < ring.border.size(); ++i)
        borders.next[ring.border[i]] = ring.border[(i + 1) % ring.border.size()];
      borders.sides.insert(borders.sides.end(), ring.border.begin(), ring.border.end());
      for (const GapArm& arm : ring.arms) {
        const int index = Add(arm);
        if (index < 0) return false;
        borders.arms[arm.arriving].push_back(index);
      }
    }
    return true;
  }

  /// Makes a corner of the knot, from which a new arm goes along each blend. False where its faces don't meet.
  bool Tie(const GapKnot& knot, Borders& borders) {
    GapPlan::Corner corner;
    if (!FindCorner(knot, borders, corner.point)) return false;
    const std::size_t known = m_plan.arms.size();
    std::vector<int> starting;
    for (const GapKnot::Blend& blend : knot.blends) {
      const int arm = AddAlong(blend, corner.point);
      if (arm < 0) {
        m_plan.arms.resize(known);
        return false;
      }
      starting.push_back(arm);
    }
    for (std::size_t i = 0; i < starting.size(); ++i) {
      const GapKnot::Blend& blend = knot.blends[i];
      const std::vector<int> ending = borders.ArmsAtEnd(blend);
      for (const int arm : ending) m_geometry.Settle(m_plan.arms[arm], corner.point);
      corner.arms.push_back(starting[i]);
      corner.arms.insert(corner.arms.end(), ending.begin(), ending.end());
      borders.arms[blend.in] = {starting[i]};
      borders.next[blend.in] = blend.out;
      for (const MDLCoEdge* patch : blend.patches) borders.next.erase(patch);
    }
    m_plan.corners.push_back(corner);
    return true;
  }

  /// Three faces or more meet there. An edge that ends at the knot knows best where it meets the next face.
  bool FindCorner(const GapKnot& knot, Borders& borders, FRPosition& point) {
    FaceGroup faces;
    std::vector<int> ending;
    FRVector middle;
    for (const GapKnot::Blend& blend : knot.blends) {
      const std::vector<int> arms = borders.ArmsAtEnd(blend);
      ending.insert(ending.end(), arms.begin(), arms.end());
      faces.push_back(blend.in->loop->face);
      middle += (MOD_COEDGE(blend.in).end_pos() - FRPosition()) / static_cast<double>(knot.blends.size());
    }
    if (ending.empty()) return faces.size() > 2 && m_geometry.FindCorner(faces, FRPosition() + middle, point);
    for (const int index : ending)
      for (MDLFace* face : faces) {
        const GapArm& arm = m_plan.arms[index];
        const ArmMeeting meeting =
            face == arm.before || face == arm.after ? ArmMeeting() : m_geometry.RunInto(arm, face);
        point = meeting.point;
        if (meeting.Exists()) return true;
      }
    return false;
  }

  /// A new arm that takes the blend's place, from its end.
  int AddAlong(const GapKnot::Blend& blend, const FRPosition& from) {
    GapArm arm;
    arm.before = blend.in->loop->face, arm.after = blend.out->loop->face, arm.from = from;
    arm.arriving = blend.in, arm.leaving = blend.out;
    const int index = Add(arm);
    if (index >= 0) m_geometry.FollowBorder(m_plan.arms[index]);
    return index;
  }

  bool CloseEach(const Borders& borders) {
    std::unordered_set<const MDLCoEdge*> seen;
    for (MDLCoEdge* first : borders.sides) {
      if (seen.count(first) || !borders.next.count(first)) continue;
      std::vector<int> ring;
      for (MDLCoEdge* side = first; seen.insert(side).second; side = borders.next.at(side))
        if (const auto arms = borders.arms.find(side); arms != borders.arms.end())
          ring.insert(ring.end(), arms->second.begin(), arms->second.end());
      if (ring.empty() ? !IsHole(first->loop) : !Close(ring)) return false;
    }
    return true;
  }

  // ---- corners

  bool Close(std::vector<int>& ring) {
    while (ring.size() > 1) {
      std::vector<ArmMeeting> meetings;
      for (std::size_t i = 0; i < ring.size(); ++i) meetings.push_back(MeetingAfter(ring, i));
      const int corner = ChooseCorner(ring, meetings);
      if (corner < 0 || !Take(ring, corner, meetings[corner])) return false;
    }
    return ring.empty();
  }

  ArmMeeting MeetingAfter(const std::vector<int>& ring, std::size_t i) {
    const int first = ring[i], second = ring[(i + 1) % ring.size()];
    if (first == m_cut[0] && second == m_cut[1]) return {};  // they have just parted
    const auto [known, isNew] = m_meetings.try_emplace({first, second});
    if (isNew) known->second = m_geometry.Meet(m_plan.arms[first], m_plan.arms[second]);
    return known->second;
  }

  /// Something that ran into a blend now runs into its support, which was in two pieces beside it. At both ends of the
  /// new edge the pieces and what runs in disagree on its way, as the pieces become one face over it.
  bool RunsIntoOneFace(const ArmMeeting& meeting, int first, int second) const {
    const GapArm &one = m_plan.arms[first], &other = m_plan.arms[second];
    return meeting.joins && !one.out && !other.out && !one.way && !other.way;
  }

  /// Most likely the nearest of the meetings that come first for both their arms.
  int ChooseCorner(const std::vector<int>& ring, const std::vector<ArmMeeting>& meetings) {
    struct Candidate {
      bool isDoubtful, isLate;
      double distance;
      int index;
      bool operator<(const Candidate& other) const {
        return std::tie(isDoubtful, isLate, distance, index) <
               std::tie(other.isDoubtful, other.isLate, other.distance, other.index);
      }
    };
    std::vector<Candidate> corners;
    const std::size_t count = meetings.size();
    for (std::size_t i = 0; i < count; ++i) {
      const ArmMeeting &at = meetings[i], &before = meetings[(i + count - 1) % count],
                       &after = meetings[(i + 1) % count];
      if (!at.Exists()) continue;
      const bool isLate = at.first > before.second + kTie || at.second > after.first + kTie;
      const bool isDoubtful = !RunsIntoOneFace(at, ring[i], ring[(i + 1) % count]);
      corners.push_back({isDoubtful, isLate, at.first + at.second, static_cast<int>(i)});
    }
    if (corners.empty()) return -1;
    std::sort(corners.begin(), corners.end(),
              [](const Candidate& a, const Candidate& b) { return a.distance < b.distance; });
    for (std::size_t i = 1; i < corners.size(); ++i)  // rounding doesn't part them
      if (corners[i].distance < corners[i - 1].distance + kTie) corners[i].distance = corners[i - 1].distance;
    std::sort(corners.begin(), corners.end());
    const bool isLast = count == 2;  // both corners are the same then
    return corners[isLast ? 0 : m_choices.Take(corners.size())].index;
  }

  bool Take(std::vector<int>& ring, int corner, const ArmMeeting& meeting) {
    const int first = ring[corner], second = ring[(corner + 1) % ring.size()];
    for (const int arm : {first, second}) m_geometry.Settle(m_plan.arms[arm], meeting.point);
    if (AreEndsOfOneEdge(m_plan.arms[first], m_plan.arms[second]))
      for (const int end : {first, second}) m_plan.arms[end].vanishes = m_plan.arms[end].turns = false;
    int next = -1;
    if (!meeting.joins) {
      next = Add(m_plan.arms[first].before, m_plan.arms[second].after, meeting.point, first, second);
      if (next < 0) return false;
    }
    m_plan.corners.push_back({meeting.point, {first, second}});
    if (next >= 0) m_plan.corners.back().arms.push_back(next);
    ring[corner] = next;
    const auto hasEnded = [second](int arm) { return arm < 0 || arm == second; };
    ring.erase(std::remove_if(ring.begin(), ring.end(), hasEnded), ring.end());
    return true;
  }

  GapGeometry& m_geometry;
  std::vector<GapRing> m_rings;
  Choices& m_choices;
  GapPlan& m_plan;
  std::map<std::pair<int, int>, ArmMeeting> m_meetings;  // of arms that follow each other
  int m_cut[2] = {-1, -1};                               // the arms that start where the gap was cut open
};

}  // namespace

bool PlanGap(const std::vector<GapRing>& rings, GapGeometry& geometry, GapFreedom freedom, Choices& choices,
             GapPlan& plan) {
  geometry.Grant(freedom);
  return !rings.empty() && Planner(rings, geometry, choices, plan).Plan();
}

bool PlanGapAcross(const std::vector<GapRing>& rings, GapGeometry& geometry, Choices& choices, GapPlan& plan) {
  geometry.Grant(GapFreedom::none);
  return rings.size() > 1 && Planner(rings, geometry, choices, plan).PlanAcross();
}

bool PlanGap(const std::vector<GapRing>& rings, const std::vector<GapKnot>& knots, GapGeometry& geometry,
             Choices& choices, GapPlan& plan) {
  geometry.Grant(GapFreedom::none);
  return !rings.empty() && Planner(rings, geometry, choices, plan).Plan(knots);
}
