#include "modeler/booleans/reduced_body.h"
#include "modeler/faces/external_loops.h"

#include <Geom_Plane.hxx>
#include <algorithm>

namespace {

/// Faces that hang together without crossing the rim of a hole in a plane.
struct Branch {
  std::vector<MDLFace*> faces;
  std::vector<int> holders;  // branches in whose holes this one grows
  FRBox box;
  bool kept = false;
};

class Branches {
 public:
  explicit Branches(const MDLBody* body) {
    for (MDLFace* seed : InOrder(body->faces))
      if (!m_branch.count(seed)) Grow(seed);
    for (const MDLLoop* hole : m_holes) LinkAcross(hole);
  }

  /// With everything that it grows on, down to the outermost.
  void Keep(int index) {
    if (m_all[index].kept) return;
    m_all[index].kept = true;
    for (const int holder : m_all[index].holders) Keep(holder);
  }

  /// And the outermost, without which nothing is solid.
  void KeepNear(const FRBox& region) {
    for (std::size_t i = 0; i < m_all.size(); ++i)
      if (IsOutermost(m_all[i]) || (m_all[i].box && region)) Keep(static_cast<int>(i));
  }

  /// The faces themselves, and what grows in their holes.
  void KeepAround(const std::vector<MDLFace*>& faces) {
    for (const MDLFace* face : faces) {
      Keep(Of(face));
      for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
        for (const MDLCoEdge* coedge : Ring(loop->start))
          if (coedge->partner[0]) Keep(Of(coedge->partner[0]->loop->face));
    }
  }

  bool IsKept(const MDLFace* face) const { return m_all[Of(face)].kept; }

  /// Holes in kept faces whose branch is not.
  std::unordered_set<const MDLLoop*> LoopsToLeave() const {
    std::unordered_set<const MDLLoop*> loops;
    for (const MDLLoop* hole : m_holes)
      if (IsKept(hole->face) && hole->start->partner[0] && !IsKept(hole->start->partner[0]->loop->face))
        loops.insert(hole);
    return loops;
  }

 private:
  int Of(const MDLFace* face) const { return m_branch.at(face); }

  /// A bore seems to hold the part when it is widened by a groove, whose planes it pierces.
  bool IsOutermost(const Branch& branch) const {
    const auto size = [](const Branch& b) { return (b.box.high() - b.box.low()).len(); };
    return std::none_of(branch.holders.begin(), branch.holders.end(),
                        [&](int holder) { return size(m_all[holder]) > size(branch); });
  }

  void Grow(MDLFace* seed) {
    const int index = static_cast<int>(m_all.size());
    m_all.push_back({{seed}, {}, {}, false});
    m_branch.emplace(seed, index);
    std::vector<MDLFace*>& faces = m_all.back().faces;
    for (std::size_t i = 0; i < faces.size(); ++i) {
      m_all.back().box |= MOD_FACE(faces[i]).get_box();
      for (const MDLLoop* loop = faces[i]->loops; loop; loop = loop->next) {
        if (NoteHole(loop)) continue;
        for (const MDLCoEdge* coedge : Ring(loop->start)) {
          const MDLCoEdge* across = coedge->partner[0];
          if (across && !NoteHole(across->loop) && m_branch.emplace(across->loop->face, index).second)
            faces.push_back(across->loop->face);
        }
      }
    }
  }

  /// What grows in one hole stays or goes together.
  void LinkAcross(const MDLLoop* hole) {
    int last = -1;
    for (const MDLCoEdge* coedge : Ring(hole->start)) {
      const MDLCoEdge* across = coedge->partner[0];
      if (!across || m_isHole.count(across->loop)) continue;
      const int branch = Of(across->loop->face);
      if (branch == last) continue;
      m_all[branch].holders.push_back(Of(hole->face));
      if (last >= 0) m_all[branch].holders.push_back(last), m_all[last].holders.push_back(branch);
      last = branch;
    }
  }

  /// Only hollows are left out: a bump may have a bore inside, which would come through
  /// where the bump was cut off.
  static bool SticksOut(MDLCoEdge* rim) { return MOD_COEDGE(rim).edge_mid_convexity() == mil_ed_convexity::convex; }

  bool NoteHole(const MDLLoop* loop) {
    const auto [known, isNew] = m_checked.emplace(loop, false);
    if (!isNew) return known->second;
    const MDLFace* face = loop->face;
    if (!face->loops->next || !face->surface->geom->IsKind(STANDARD_TYPE(Geom_Plane))) return false;
    if (!IsHole(loop) || !SticksOut(loop->start)) return false;
    m_holes.push_back(loop);
    m_isHole.insert(loop);
    return known->second = true;
  }

  std::vector<Branch> m_all;
  std::unordered_map<const MDLFace*, int> m_branch;
  std::unordered_map<const MDLLoop*, bool> m_checked;
  std::vector<const MDLLoop*> m_holes;
  std::unordered_set<const MDLLoop*> m_isHole;
};

}  // namespace

Operand ReducedBody(MDLBody* body, const FRBox& region, const std::vector<MDLFace*>& needed) {
  Branches branches(body);
  branches.KeepNear(region);
  branches.KeepAround(needed);
  Operand reduced;
  reduced.body = body;
  for (MDLFace* face : InOrder(body->faces))
    if (branches.IsKept(face)) reduced.faces.push_back(face);
  reduced.without = branches.LoopsToLeave();
  reduced.shape = ShapeOf(reduced.faces, reduced.without);
  return reduced;
}
