#include <algorithm>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/euler/euler_rings.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/edges/gap.h"
#include "modeler/healing/edges/split_outlines.h"
#include "modeler/transfer/transfer.h"

namespace {

constexpr double kSamePoint = 2e-5;             // as near as edges on grown faces meet
constexpr double kLoosest = FR_SPLINE_POS_TOL;  // between grown free forms and the edges and vertices on them

/// Carries a plan out on the records. Rings are linked anew round each corner; which loops
/// and faces they form is worked out when all edges are in place, then the curves.
class Closer {
 public:
  Closer(const FaceGroup& gone, const std::vector<GapRing>& rings, const GapPlan& plan)
      : m_gone(gone), m_rings(rings), m_plan(plan), m_body(gone.front()->body), m_arms(plan.arms.size()) {}

  bool Close(FaceGroup& touched) {
    RemoveGone();
    for (std::size_t i = 0; i < m_arms.size(); ++i)
      if (const GapArm& arm = m_plan.arms[i]; arm.out) m_arms[i] = {arm.out->edge, arm.out, arm.out->partner[0]};
    for (const GapPlan::Corner& corner : m_plan.corners) Tie(corner);
    for (const auto& [first, second] : m_plan.merged) Join(first, second);
    for (const GapPlan::ClosedEdge& ring : m_plan.closed)
      if (!AddClosedEdge(ring)) return false;
    if (!DropEdgesInside()) return false;
    MergeFaces();
    FormLoops();
    for (const auto& [face, surface] : m_plan.extended) Grow(face, surface);
    for (std::size_t i = 0; i < m_arms.size(); ++i)
      if (!PutOnCurve(static_cast<int>(i))) return false;
    for (MDLEdge* edge : m_made) PairCoEdges(edge);
    for (MDLVertex* vertex : m_joints)
      if (vertex->live) JoinEdgesAt(vertex);
    for (MDLFace* face : m_parted)
      for (MDLFace* piece : SplitAtOutlines(face)) NoteFace(piece);
    for (MDLFace* face : m_faces) ChooseWindow(face);
    touched = m_faces;
    return true;
  }

 private:
  struct Arm {
    MDLEdge* edge = nullptr;
    MDLCoEdge* out = nullptr;  // leads away from the arm's end
    MDLCoEdge* in = nullptr;   // leads to it
  };

  void RemoveGone() {
    for (const GapRing& ring : m_rings)
      for (MDLCoEdge* coedge : ring.border) Affect(coedge->loop);
    for (const GapArm& arm : m_plan.arms) {
      for (MDLFace* face : {arm.before, arm.after}) NoteFace(face);
      // Some only touch the gap in a corner.
      if (arm.out)
        for (const MDLCoEdge* coedge : {arm.out, arm.out->partner[0]}) Affect(coedge->loop);
    }
    for (MDLLoop* loop : m_affected) {
      Touch(loop);
      loop->start = nullptr;
    }
    for (const GapRing& ring : m_rings)
      for (MDLCoEdge* coedge : ring.border) Kill(coedge);
    RemoveFaces(m_gone);
  }

  static void AddOnce(FaceGroup& faces, MDLFace* face) {
    if (std::find(faces.begin(), faces.end(), face) == faces.end()) faces.push_back(face);
  }

  void NoteFace(MDLFace* face) { AddOnce(m_faces, face); }

  void Affect(MDLLoop* loop) {
    NoteFace(loop->face);
    if (!m_isAffected.insert(loop).second) return;
    m_affected.push_back(loop);
    for (MDLCoEdge* coedge : Ring(loop->start)) m_coedges.push_back({coedge, loop->face});
  }

  // ---- corners

  MDLVertex* EndOf(int arm) const {
    const Arm& own = m_arms[arm];
    return own.out->along ? own.edge->start : own.edge->end;
  }

  /// Lets the arm end at the vertex.
  void RunTo(int arm, MDLVertex* vertex) {
    const Arm& own = m_arms[arm];
    MDLVertex* former = EndOf(arm);
    if (former == vertex) return;
    SetEnds(own.edge, own.out->along ? vertex : own.edge->start, own.out->along ? own.edge->end : vertex);
    if (former->edges.empty()) Kill(former);
  }

  /// Vertices that are there already serve again, so that no arm of no length is left.
  MDLVertex* VertexAt(const GapPlan::Corner& corner) {
    for (const int arm : corner.arms) {
      if (!m_arms[arm].edge) continue;
      for (MDLVertex* vertex : {EndOf(arm), m_arms[arm].out->along ? m_arms[arm].edge->end : m_arms[arm].edge->start})
        if (vertex->point.distance(corner.point) < kSamePoint) return vertex;
    }
    return NewVertex(m_body, corner.point);
  }

  /// A new edge that starts at the vertex; where it ends is still open.
  void Start(int arm, MDLVertex* vertex) {
    MDLEdge* edge = NewEdge(m_body);
    m_made.push_back(edge);
    SetEnds(edge, vertex, vertex);
    m_arms[arm] = {edge, MakeCoEdge(edge, m_plan.arms[arm].before, false),
                   MakeCoEdge(edge, m_plan.arms[arm].after, true)};
  }

  MDLCoEdge* MakeCoEdge(MDLEdge* edge, MDLFace* face, bool along) {
    MDLCoEdge* coedge = NewCoEdge(edge, face->loops, along);
    m_coedges.push_back({coedge, face});
    return coedge;
  }

  void Tie(const GapPlan::Corner& corner) {
    MDLVertex* vertex = VertexAt(corner);
    std::vector<std::pair<MDLCoEdge*, MDLCoEdge*>> round;  // to the vertex and from it
    for (const int arm : corner.arms) {
      const bool starts = !m_arms[arm].edge;
      starts ? Start(arm, vertex) : RunTo(arm, vertex);
      const Arm& own = m_arms[arm];
      round.push_back(starts ? std::make_pair(own.out, own.in) : std::make_pair(own.in, own.out));
    }
    for (std::size_t i = 0; i < round.size(); ++i) LinkNext(round[i].first, round[(i + 1) % round.size()].second);
    if (round.size() > 2) return;
    m_joints.push_back(vertex);
    const GapArm &one = m_plan.arms[corner.arms[0]], &other = m_plan.arms[corner.arms[1]];
    Join(one.before, other.after);
    Join(one.after, other.before);
  }

  /// An edge without ends between the faces all round the two borders.
  bool AddClosedEdge(const GapPlan::ClosedEdge& ring) {
    MDLEdge* edge = NewEdge(m_body);
    m_made.push_back(edge);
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
    for (MDLFace* face : InOrder(m_body->faces)) {
      if (face != a && face != b) continue;
      m_joined.push_back(face == a ? b : a);
      m_into[m_joined.back()] = face;
      return;
    }
  }

  MDLFace* WholeOf(MDLFace* face) const {
    for (auto it = m_into.find(face); it != m_into.end(); it = m_into.find(face)) face = it->second;
    return face;
  }

  void MergeFaces() {
    for (MDLFace* gone : m_joined) {
      std::vector<MDLLoop*> loops;
      for (MDLLoop* loop = gone->loops; loop; loop = loop->next) loops.push_back(loop);
      for (MDLLoop* loop : loops) MoveLoop(loop, WholeOf(gone));
      m_faces.erase(std::remove(m_faces.begin(), m_faces.end(), gone), m_faces.end());
      Kill(gone);
    }
  }

  /// Halves that met elsewhere too are one face there as well.
  bool DropEdgesInside() {
    for (std::size_t i = 0; i < m_coedges.size(); ++i) {
      MDLCoEdge *one = m_coedges[i].first, *other = one->live ? one->partner[0] : nullptr;
      if (!other || one->loop->face == other->loop->face) continue;
      if (WholeOf(one->loop->face) != WholeOf(other->loop->face)) continue;
      if (!m_isAffected.count(one->loop) || !m_isAffected.count(other->loop)) return false;
      CloseOver(one, other);
      for (MDLVertex* vertex : {one->edge->start, one->edge->end})
        if (vertex) m_joints.push_back(vertex);
      KillWithFreeEnds(one->edge);
    }
    return true;
  }

  /// The rings that came out are the loops of their faces.
  void FormLoops() {
    std::unordered_set<const MDLCoEdge*> seen;
    std::unordered_set<const MDLLoop*> used;
    for (const auto& [first, face] : m_coedges) {
      if (!first->live || seen.count(first)) continue;
      MDLLoop* loop = first->loop;
      if (!m_isAffected.count(loop) || loop->face != WholeOf(face) || !used.insert(loop).second) {
        loop = NewLoop(WholeOf(face));
        AddOnce(m_parted, WholeOf(face));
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
    for (const auto& [coedge, face] : m_coedges)
      if (coedge->live && WholeOf(face) != face) coedge->pcurve.Nullify();  // in the parameters of the other bank
    for (MDLLoop* loop : m_affected) {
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
    const GapArm& arm = m_plan.arms[index];
    MDLEdge* edge = m_arms[index].edge;
    if (!edge->live) return true;
    const bool along = ((arm.way > 0) != m_arms[index].out->along) != arm.turns;
    if (edge->start == edge->end && (!arm.out || arm.vanishes)) return DropPoint(edge);
    if (!arm.curve.data()) return false;
    const auto range = RangeOn(*arm.curve.data(), along, edge, false);
    if (!range) return false;
    double gap = 0;
    for (const MDLVertex* vertex : {edge->start, edge->end}) {
      const double own = GapTo(*arm.curve.data(), vertex);
      const bool isNew = !arm.out || vertex == EndOf(index);  // in a file, edges may miss their ends by more
      if (isNew && own > kLoosest) return false;
      gap = std::max(gap, own);
    }
    AttachCurve(edge, *arm.curve.data(), along);
    SetRange(edge, *range);
    edge->tolerance = std::max({edge->tolerance, gap, std::min(OffFaces(edge), kLoosest)});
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

  const FaceGroup& m_gone;
  const std::vector<GapRing>& m_rings;
  const GapPlan& m_plan;
  MDLBody* m_body;
  std::vector<Arm> m_arms;
  FaceGroup m_faces;
  std::vector<MDLLoop*> m_affected;
  std::unordered_set<const MDLLoop*> m_isAffected;
  std::vector<std::pair<MDLCoEdge*, MDLFace*>> m_coedges;  // of the affected loops and new ones
  std::vector<MDLEdge*> m_made;
  std::vector<MDLVertex*> m_joints;
  FaceGroup m_joined;  // into others
  std::unordered_map<MDLFace*, MDLFace*> m_into;
  FaceGroup m_parted;  // have more loops than before; in order, as their pieces get their places by it
};

}  // namespace

bool CloseGap(const FaceGroup& gone, const std::vector<GapRing>& rings, const GapPlan& plan, FaceGroup& touched) {
  return Closer(gone, rings, plan).Close(touched);
}
