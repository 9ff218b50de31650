#include <algorithm>

#include "modeler/faces/external_loops.h"
#include "modeler/healing/gap_geometry.h"

// Of two neighbouring arms each may end where it meets the other. The pair that meets first
// is a corner; an edge between the two outer faces starts there and takes their place. So
// the gap loses a side at a time, until the last two arms run into each other.

namespace {

constexpr double kTie = 2e-5;

class Planner {
 public:
  Planner(const std::vector<GapRing>& rings, GapGeometry& geometry, GapPlan& plan)
      : geometry_(geometry), rings_(rings), plan_(plan) {}

  bool Plan() {
    MergeBanks();
    const GapPlan before = plan_;
    const auto closesAlone = [this](const GapRing& ring) { return CloseAlone(ring); };
    bool closed = std::all_of(rings_.begin(), rings_.end(), closesAlone);
    if (!closed) {
      plan_ = before;
      closed = rings_.size() == 2 && CloseTogether();
    }
    plan_.extended = geometry_.Extended();
    return closed;
  }

 private:
  // ---- borders

  /// Banks that face each other across a groove, or a pocket's rim and that of an island in
  /// it, bound one face when the gap is closed.
  void MergeBanks() {
    const auto bankOf = [this](const GapRing& ring) {
      return std::find_if(rings_.begin(), rings_.end(), [&](const GapRing& other) {
        return &other != &ring && other.arms.empty() && geometry_.AreOne(ring.face, other.face) &&
               !(IsHole(ring.border.front()->loop) && IsHole(other.border.front()->loop));
      });
    };
    for (std::size_t i = 0; i < rings_.size();) {
      const auto bank = rings_[i].arms.empty() ? bankOf(rings_[i]) : rings_.end();
      if (bank == rings_.end()) {
        ++i;
        continue;
      }
      plan_.merged.push_back({rings_[i].face, bank->face});
      rings_.erase(bank);
      rings_.erase(rings_.begin() + i);
    }
  }

  /// As at the two ends of a passage.
  bool CloseAlone(const GapRing& ring) {
    if (ring.arms.empty()) return IsHole(ring.border.front()->loop);
    std::vector<int> arms;
    return BeginArms(ring, arms) && Close(arms);
  }

  /// The gap runs all round something, between two borders.
  bool CloseTogether() {
    if (rings_[0].arms.empty() && rings_[1].arms.empty()) {
      plan_.closed.emplace_back();
      return geometry_.MeetAllRound(rings_[0], rings_[1], plan_.closed.back());
    }
    std::vector<int> open;
    return CutOpen(open) && Close(open);
  }

  // ---- arms

  int Add(GapArm arm) {
    if (!geometry_.Begin(arm)) return -1;
    plan_.arms.push_back(arm);
    return static_cast<int>(plan_.arms.size()) - 1;
  }

  bool BeginArms(const GapRing& ring, std::vector<int>& arms) {
    for (const GapArm& arm : ring.arms) arms.push_back(Add(arm));
    return std::find(arms.begin(), arms.end(), -1) == arms.end();
  }

  /// A new edge between the faces, from where others have met.
  int Add(MDLFace* before, MDLFace* after, const FRPosition& from, int first, int second) {
    GapArm arm;
    arm.before = before, arm.after = after, arm.from = from;
    const int index = Add(arm);
    if (index >= 0)
      geometry_.ChooseWay(plan_.arms[index], first < 0 ? nullptr : &plan_.arms[first],
                          second < 0 ? nullptr : &plan_.arms[second]);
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

  Crossing FirstCrossing(const std::vector<int> (&arms)[2]) {
    Crossing first;
    for (const int side : {0, 1})
      for (std::size_t i = 0; i < arms[side].size(); ++i) {
        const GapArm& arm = plan_.arms[arms[side][i]];
        const auto consider = [&](const ArmMeeting& meeting, std::size_t target) {
          if (meeting.first < first.meeting.first) first = {meeting, side, i, target};
        };
        const std::vector<int>& others = arms[1 - side];
        for (std::size_t k = 0; k < others.size(); ++k) {
          const GapArm& other = plan_.arms[others[k]];
          if (geometry_.AreOne(arm.before, other.after) && geometry_.AreOne(arm.after, other.before))
            consider(geometry_.Meet(arm, other), k);
        }
        for (std::size_t k = 0; k < others.size(); ++k)
          consider(geometry_.RunInto(arm, plan_.arms[others[k]].before), k);
        if (others.empty()) consider(geometry_.RunInto(arm, rings_[1 - side].face), 0);
      }
    return first;
  }

  /// Cuts the gap there, so that both borders are one.
  bool CutOpen(std::vector<int>& open) {
    std::vector<int> arms[2];
    if (!BeginArms(rings_[0], arms[0]) || !BeginArms(rings_[1], arms[1])) return false;
    const Crossing at = FirstCrossing(arms);
    if (!at.meeting.Exists()) return false;

    std::vector<int> own = arms[at.side], others = arms[1 - at.side];
    std::rotate(own.begin(), own.begin() + at.arm, own.end());
    std::rotate(others.begin(), others.begin() + at.target, others.end());
    GapPlan::Step step{own[0], -1, at.meeting.point, {-1, -1}};
    open.assign(own.begin() + 1, own.end());
    if (at.meeting.joins) {
      step.second = others[0];
      open.insert(open.end(), others.begin() + 1, others.end());
    } else {
      MDLFace* face = others.empty() ? rings_[1 - at.side].face : plan_.arms[others[0]].before;
      const GapArm arm = plan_.arms[own[0]];
      step.next[0] = cut_[0] = Add(arm.before, face, step.point, own[0], -1);
      step.next[1] = cut_[1] = Add(face, arm.after, step.point, -1, own[0]);
      if (cut_[0] < 0 || cut_[1] < 0) return false;
      open.push_back(cut_[0]);
      open.insert(open.end(), others.begin(), others.end());
      open.push_back(cut_[1]);
    }
    plan_.steps.push_back(step);
    return true;
  }

  // ---- corners

  bool Close(std::vector<int>& ring) {
    while (ring.size() > 1) {
      std::vector<ArmMeeting> meetings;
      for (std::size_t i = 0; i < ring.size(); ++i) meetings.push_back(MeetingAfter(ring, i));
      const int corner = FirstCorner(meetings);
      if (corner < 0 || !Take(ring, corner, meetings[corner])) return false;
    }
    return ring.empty();
  }

  ArmMeeting MeetingAfter(const std::vector<int>& ring, std::size_t i) {
    const int first = ring[i], second = ring[(i + 1) % ring.size()];
    if (first == cut_[0] && second == cut_[1]) return {};  // they have just parted
    const auto [known, isNew] = meetings_.try_emplace({first, second});
    if (isNew) known->second = geometry_.Meet(plan_.arms[first], plan_.arms[second]);
    return known->second;
  }

  /// The nearest of the meetings that come first for both their arms.
  static int FirstCorner(const std::vector<ArmMeeting>& meetings) {
    int first = -1;
    const std::size_t count = meetings.size();
    for (std::size_t i = 0; i < count; ++i) {
      const ArmMeeting &at = meetings[i], &before = meetings[(i + count - 1) % count],
                       &after = meetings[(i + 1) % count];
      if (!at.Exists() || at.first > before.second + kTie || at.second > after.first + kTie) continue;
      if (first < 0 || at.first + at.second < meetings[first].first + meetings[first].second)
        first = static_cast<int>(i);
    }
    return first;
  }

  bool Take(std::vector<int>& ring, int corner, const ArmMeeting& meeting) {
    const int first = ring[corner], second = ring[(corner + 1) % ring.size()];
    for (const int arm : {first, second}) geometry_.Settle(plan_.arms[arm], meeting.point);
    if (AreEndsOfOneEdge(plan_.arms[first], plan_.arms[second]))
      plan_.arms[first].vanishes = plan_.arms[second].vanishes = false;
    GapPlan::Step step{first, second, meeting.point, {-1, -1}};
    if (!meeting.joins) {
      step.next[0] = Add(plan_.arms[first].before, plan_.arms[second].after, meeting.point, first, second);
      if (step.next[0] < 0) return false;
    }
    plan_.steps.push_back(step);
    ring[corner] = step.next[0];
    const auto hasEnded = [second](int arm) { return arm < 0 || arm == second; };
    ring.erase(std::remove_if(ring.begin(), ring.end(), hasEnded), ring.end());
    return true;
  }

  GapGeometry& geometry_;
  std::vector<GapRing> rings_;
  GapPlan& plan_;
  std::map<std::pair<int, int>, ArmMeeting> meetings_;  // of arms that follow each other
  int cut_[2] = {-1, -1};                               // the arms that start where the gap was cut open
};

}  // namespace

bool PlanGap(const std::vector<GapRing>& rings, GapGeometry& geometry, GapFreedom freedom, GapPlan& plan) {
  geometry.Grant(freedom);
  return !rings.empty() && Planner(rings, geometry, plan).Plan();
}
