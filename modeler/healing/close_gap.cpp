#include <algorithm>

#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/euler/euler_rings.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/drop_loops.h"
#include "modeler/healing/gap.h"
#include "modeler/transfer/transfer.h"

namespace {

constexpr double kSamePoint = 2e-5;  // as near as edges on grown faces meet
constexpr double kLoosest = 1e-4;    // gap between a vertex and the curve of a grown spline face

/// Carries a plan out on the records. Rings are linked anew round each corner; which loops
/// and faces they form is worked out when all edges are in place, then the curves.
class Closer {
 public:
  Closer(const std::vector<MDLFace*>& gone, const std::vector<GapRing>& rings, const GapPlan& plan)
      : gone_(gone), rings_(rings), plan_(plan), body_(gone.front()->body), arms_(plan.arms.size()) {}

  bool Close(std::vector<MDLFace*>& touched) {
    RemoveGone();
    for (std::size_t i = 0; i < arms_.size(); ++i)
      if (const GapArm& arm = plan_.arms[i]; arm.out) arms_[i] = {arm.out->edge, arm.out, arm.out->partner[0]};
    for (const GapPlan::Step& step : plan_.steps) Take(step);
    for (const auto& [first, second] : plan_.merged) Join(first, second);
    for (const GapPlan::ClosedEdge& ring : plan_.closed)
      if (!AddClosedEdge(ring)) return false;
    if (!DropEdgesInside()) return false;
    MergeFaces();
    FormLoops();
    for (const auto& [face, surface] : plan_.extended) Grow(face, surface);
    for (std::size_t i = 0; i < arms_.size(); ++i)
      if (!PutOnCurve(static_cast<int>(i))) return false;
    for (MDLEdge* edge : made_) PairCoEdges(edge);
    for (MDLVertex* vertex : joints_)
      if (vertex->live) JoinEdgesAt(vertex);
    for (MDLFace* face : faces_) ChooseWindow(face);
    touched = faces_;
    return true;
  }

 private:
  struct Arm {
    MDLEdge* edge = nullptr;
    MDLCoEdge* out = nullptr;  // leads away from the arm's end
    MDLCoEdge* in = nullptr;   // leads to it
  };

  void RemoveGone() {
    for (const GapRing& ring : rings_)
      for (MDLCoEdge* coedge : ring.border) {
        if (isAffected_.insert(coedge->loop).second) {
          affected_.push_back(coedge->loop);
          for (MDLCoEdge* other : Ring(coedge->loop->start)) coedges_.push_back({other, coedge->loop->face});
        }
        if (std::find(faces_.begin(), faces_.end(), coedge->loop->face) == faces_.end())
          faces_.push_back(coedge->loop->face);
      }
    for (const GapArm& arm : plan_.arms)
      for (MDLFace* face : {arm.before, arm.after})
        if (std::find(faces_.begin(), faces_.end(), face) == faces_.end()) faces_.push_back(face);
    for (MDLLoop* loop : affected_) {
      Touch(loop);
      loop->start = nullptr;
    }
    for (const GapRing& ring : rings_)
      for (MDLCoEdge* coedge : ring.border) Kill(coedge);
    RemoveFaces(gone_);
  }

  // ---- steps

  MDLVertex* EndOf(int arm) const {
    const Arm& own = arms_[arm];
    return own.out->along ? own.edge->start : own.edge->end;
  }

  /// Lets the arm end at the vertex.
  void RunTo(int arm, MDLVertex* vertex) {
    const Arm& own = arms_[arm];
    MDLVertex* former = EndOf(arm);
    if (former == vertex) return;
    SetEnds(own.edge, own.out->along ? vertex : own.edge->start, own.out->along ? own.edge->end : vertex);
    if (former->edges.empty()) Kill(former);
  }

  /// Vertices that are there already serve again, so that no arm of no length is left.
  MDLVertex* VertexAt(const GapPlan::Step& step) {
    for (const int arm : {step.first, step.second}) {
      if (arm < 0) continue;
      for (MDLVertex* vertex : {EndOf(arm), arms_[arm].out->along ? arms_[arm].edge->end : arms_[arm].edge->start})
        if (vertex->point.distance(step.point) < kSamePoint) return vertex;
    }
    return NewVertex(body_, step.point);
  }

  /// A new edge that starts at the vertex; where it ends is still open.
  void Start(int arm, MDLVertex* vertex) {
    MDLEdge* edge = NewEdge(body_);
    made_.push_back(edge);
    SetEnds(edge, vertex, vertex);
    arms_[arm] = {edge, MakeCoEdge(edge, plan_.arms[arm].before, false), MakeCoEdge(edge, plan_.arms[arm].after, true)};
  }

  MDLCoEdge* MakeCoEdge(MDLEdge* edge, MDLFace* face, bool along) {
    MDLCoEdge* coedge = NewCoEdge(edge, face->loops, along);
    coedges_.push_back({coedge, face});
    return coedge;
  }

  void Take(const GapPlan::Step& step) {
    MDLVertex* vertex = VertexAt(step);
    RunTo(step.first, vertex);
    if (step.second < 0) return Branch(step, vertex);
    RunTo(step.second, vertex);
    const Arm &first = arms_[step.first], &second = arms_[step.second];
    LinkNext(first.in, second.out);
    if (step.next[0] < 0) {
      LinkNext(second.in, first.out);
      joints_.push_back(vertex);
      Join(plan_.arms[step.first].before, plan_.arms[step.second].after);
      return;
    }
    Start(step.next[0], vertex);
    LinkNext(arms_[step.next[0]].out, first.out);
    LinkNext(second.in, arms_[step.next[0]].in);
  }

  void Branch(const GapPlan::Step& step, MDLVertex* vertex) {
    for (const int next : step.next) Start(next, vertex);
    const Arm &arm = arms_[step.first], &left = arms_[step.next[0]], &right = arms_[step.next[1]];
    LinkNext(left.out, arm.out);
    LinkNext(arm.in, right.in);
    LinkNext(right.out, left.in);
  }

  /// An edge without ends between the faces all round the two borders.
  bool AddClosedEdge(const GapPlan::ClosedEdge& ring) {
    MDLEdge* edge = NewEdge(body_);
    made_.push_back(edge);
    for (MDLFace* face : {ring.first, ring.second}) {
      MDLCoEdge* coedge = MakeCoEdge(edge, face, (face == ring.first) == ring.along);
      LinkNext(coedge, coedge);
    }
    AttachCurve(edge, *ring.curve.data(), true);
    const auto range = RangeOn(*ring.curve.data(), true, edge, false);
    if (range) SetRange(edge, *range);
    return range.has_value();
  }

  // ---- faces

  /// Two banks of the gap on one surface become one face.
  void Join(MDLFace* a, MDLFace* b) {
    a = WholeOf(a), b = WholeOf(b);
    if (a == b) return;
    for (MDLFace* face : InOrder(body_->faces)) {
      if (face != a && face != b) continue;
      joined_.push_back(face == a ? b : a);
      into_[joined_.back()] = face;
      return;
    }
  }

  MDLFace* WholeOf(MDLFace* face) const {
    for (auto it = into_.find(face); it != into_.end(); it = into_.find(face)) face = it->second;
    return face;
  }

  void MergeFaces() {
    for (MDLFace* gone : joined_) {
      std::vector<MDLLoop*> loops;
      for (MDLLoop* loop = gone->loops; loop; loop = loop->next) loops.push_back(loop);
      for (MDLLoop* loop : loops) MoveLoop(loop, WholeOf(gone));
      faces_.erase(std::remove(faces_.begin(), faces_.end(), gone), faces_.end());
      Kill(gone);
    }
  }

  /// Halves that met elsewhere too are one face there as well.
  bool DropEdgesInside() {
    for (std::size_t i = 0; i < coedges_.size(); ++i) {
      MDLCoEdge *one = coedges_[i].first, *other = one->live ? one->partner[0] : nullptr;
      if (!other || one->loop->face == other->loop->face) continue;
      if (WholeOf(one->loop->face) != WholeOf(other->loop->face)) continue;
      if (!isAffected_.count(one->loop) || !isAffected_.count(other->loop)) return false;
      CloseOver(one, other);
      for (MDLVertex* vertex : {one->edge->start, one->edge->end})
        if (vertex) joints_.push_back(vertex);
      KillWithFreeEnds(one->edge);
    }
    return true;
  }

  /// The rings that came out are the loops of their faces.
  void FormLoops() {
    std::unordered_set<const MDLCoEdge*> seen;
    std::unordered_set<const MDLLoop*> used;
    for (const auto& [first, face] : coedges_) {
      if (!first->live || seen.count(first)) continue;
      MDLLoop* loop = first->loop;
      if (!isAffected_.count(loop) || loop->face != WholeOf(face) || !used.insert(loop).second) {
        loop = NewLoop(WholeOf(face));
        used.insert(loop);
      }
      Touch(loop);
      loop->start = first;
      for (MDLCoEdge* coedge : Ring(first)) {
        seen.insert(coedge);
        if (coedge->loop == loop) continue;
        Touch(coedge);
        coedge->loop = loop;
      }
    }
    for (const auto& [coedge, face] : coedges_)
      if (coedge->live && WholeOf(face) != face) coedge->pcurve.Nullify();  // in the parameters of the other bank
    for (MDLLoop* loop : affected_) {
      if (!loop->live || used.count(loop)) continue;
      loop->start = nullptr;
      Kill(loop);
    }
  }

  void Grow(MDLFace* face, const MOD_SURFACE& surface) {
    if (face->live) AttachSurface(face, *surface.data(), face->along);
  }

  // ---- curves

  bool PutOnCurve(int index) {
    const GapArm& arm = plan_.arms[index];
    MDLEdge* edge = arms_[index].edge;
    if (!edge->live) return true;
    const bool along = (arm.way > 0) != arms_[index].out->along;
    if (edge->start == edge->end && (!arm.out || arm.vanishes)) return DropPoint(edge);
    if (!arm.curve.data()) return false;
    const auto range = RangeOn(*arm.curve.data(), along, edge, false);
    if (!range) return false;
    double gap = 0;
    for (const MDLVertex* vertex : {edge->start, edge->end}) gap = std::max(gap, GapTo(*arm.curve.data(), vertex));
    if (gap > kLoosest) return false;
    AttachCurve(edge, *arm.curve.data(), along);
    SetRange(edge, *range);
    edge->tolerance = std::max(edge->tolerance, gap);
    return true;
  }

  /// More than three faces may meet in one corner: the edge between is none.
  bool DropPoint(MDLEdge* edge) {
    const std::vector<MDLCoEdge*> coedges = edge->coedges;
    for (const MDLCoEdge* coedge : coedges)
      if (coedge->next == coedge) return false;  // nothing would be left of its loop
    for (MDLCoEdge* coedge : coedges) {
      if (coedge->loop->start == coedge) {
        Touch(coedge->loop);
        coedge->loop->start = coedge->next;
      }
      LinkNext(coedge->previous, coedge->next);
      Kill(coedge);
    }
    Kill(edge);
    return true;
  }

  const std::vector<MDLFace*>& gone_;
  const std::vector<GapRing>& rings_;
  const GapPlan& plan_;
  MDLBody* body_;
  std::vector<Arm> arms_;
  std::vector<MDLFace*> faces_;
  std::vector<MDLLoop*> affected_;
  std::unordered_set<const MDLLoop*> isAffected_;
  std::vector<std::pair<MDLCoEdge*, MDLFace*>> coedges_;  // of the affected loops and new ones
  std::vector<MDLEdge*> made_;
  std::vector<MDLVertex*> joints_;
  std::vector<MDLFace*> joined_;  // into others
  std::unordered_map<MDLFace*, MDLFace*> into_;
};

}  // namespace

bool CloseGap(const std::vector<MDLFace*>& gone, const std::vector<GapRing>& rings, const GapPlan& plan,
              std::vector<MDLFace*>& touched) {
  return Closer(gone, rings, plan).Close(touched);
}
