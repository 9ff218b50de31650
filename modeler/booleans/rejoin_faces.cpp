#include "modeler/booleans/rejoin_faces.h"

#include <BRep_Tool.hxx>
#include <algorithm>

#include "modeler/records/occt_values.h"

// Open CASCADE leaves every face of both operands by itself: a pocket that was filled shows
// as a patch in the face around it, a slot as a bridge between its banks. The host wants one
// face there. But two faces that met before were divided on purpose and stay apart, so a
// patch that touches both goes to the earlier one.

namespace {

constexpr double kSmooth = 8.7e-3;  // radians between normals of one surface

/// Faces of the result that are one face to the host.
class Groups {
 public:
  Groups(const std::vector<MDLFace*>& origins, const MDLBody* body) : m_body(body), m_groups(origins.size()) {
    for (std::size_t i = 0; i < origins.size(); ++i) m_groups[i] = {static_cast<int>(i), {origins[i]}};
  }

  int Of(int face) {
    while (m_groups[face].into != face) face = m_groups[face].into = m_groups[m_groups[face].into].into;
    return face;
  }

  void Join(int a, int b) {
    a = Of(a), b = Of(b);
    if (a == b) return;
    m_groups[b].into = a;
    for (MDLFace* origin : m_groups[b].origins)
      if (std::find(m_groups[a].origins.begin(), m_groups[a].origins.end(), origin) == m_groups[a].origins.end())
        m_groups[a].origins.push_back(origin);
  }

  /// Whether joining them would undo a division that was there before. How the tool was
  /// divided only counts where it makes faces of its own.
  bool WereDivided(int a, int b) {
    const auto &first = m_groups[Of(a)].origins, &second = m_groups[Of(b)].origins;
    const bool amongTools = !HasOwn(first) && !HasOwn(second);
    for (const MDLFace* x : first)
      for (const MDLFace* y : second)
        if ((amongTools || (IsOwn(x) && IsOwn(y))) && HaveCommonEdge(x, y)) return true;
    return false;
  }

 private:
  struct Group {
    int into;
    std::vector<MDLFace*> origins;
  };
  bool IsOwn(const MDLFace* face) const { return face && face->body == m_body; }
  bool HasOwn(const std::vector<MDLFace*>& faces) const {
    return std::any_of(faces.begin(), faces.end(), [this](const MDLFace* face) { return IsOwn(face); });
  }

  const MDLBody* m_body;
  std::vector<Group> m_groups;
};

class Rejoiner {
 public:
  Rejoiner(ShapeTopology& tables, const Origins& origins, const Operand& body, bool turned)
      : m_t(tables), m_origins(origins), m_body(body), m_turned(turned), m_groups(origins.faces, body.body) {}

  void Run() {
    std::vector<Border> borders;
    for (std::size_t i = 0; i < m_t.edges.size(); ++i) {
      if (m_t.edges[i].gone || m_t.edges[i].coedges.size() != 2) continue;
      const int a = FaceAt(i, 0), b = FaceAt(i, 1);
      const MDLFace *first = m_origins.faces[a], *second = m_origins.faces[b];
      if (!first || !second) continue;
      if (first == second && !IsEdgeOf(i, first)) m_groups.Join(a, b);
      if (first != second && (!IsOwn(first) || !IsOwn(second)) && ContinueEachOther(i, first, second))
        borders.push_back({static_cast<int>(i), HUGE_VAL});
    }
    for (const Border& border : EarlierFacesFirst(std::move(borders))) {
      const int a = FaceAt(border.edge, 0), b = FaceAt(border.edge, 1);
      if (!m_groups.WereDivided(a, b)) m_groups.Join(a, b);
    }
    DropEdges(m_t, EdgesInside());
  }

 private:
  struct Border {
    int edge;
    double rank;  // of the body's face, in its order
  };

  int FaceAt(std::size_t edge, int side) const { return m_t.coedges[m_t.edges[edge].coedges[side]].face; }
  bool IsOwn(const MDLFace* face) const { return face->body == m_body.body; }
  bool IsEdgeOf(std::size_t edge, const MDLFace* face) const {
    return m_origins.edges[edge] && m_origins.edges[edge]->body == face->body;
  }

  FRUnitVector Outwards(const MDLFace* face, const FRPosition& p) const {
    const FRUnitVector normal = MOD_SURFACE(face->surface.get()).EvalNormalAtPos(p);
    return face->along == (IsOwn(face) || !m_turned) ? normal : -normal;
  }

  bool ContinueEachOther(std::size_t edge, const MDLFace* a, const MDLFace* b) const {
    double low, high;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(m_t.edges[edge].shape, low, high);
    if (curve.IsNull() || !a->surface || !b->surface) return false;
    const FRPosition middle = FromOcct(curve->Value((low + high) / 2));
    return Outwards(a, middle) % Outwards(b, middle) > std::cos(kSmooth) &&
           MOD_FACE(const_cast<MDLFace*>(a)).geometry_is_same(MOD_FACE(const_cast<MDLFace*>(b)));
  }

  std::vector<Border> EarlierFacesFirst(std::vector<Border> borders) const {
    std::unordered_map<const MDLFace*, double> rank;
    for (const Border& border : borders)
      for (int side : {0, 1}) rank[m_origins.faces[FaceAt(border.edge, side)]] = HUGE_VAL;
    if (!rank.empty())
      for (std::size_t i = 0; i < m_body.faces.size(); ++i)
        if (const auto it = rank.find(m_body.faces[i]); it != rank.end()) it->second = static_cast<double>(i);
    for (Border& border : borders)
      for (int side : {0, 1}) border.rank = std::min(border.rank, rank[m_origins.faces[FaceAt(border.edge, side)]]);
    std::stable_sort(borders.begin(), borders.end(), [](const Border& a, const Border& b) { return a.rank < b.rank; });
    return borders;
  }

  /// A slit, an edge with one face on both sides, is the host's and stays.
  std::vector<int> EdgesInside() {
    std::vector<int> inside;
    for (std::size_t i = 0; i < m_t.edges.size(); ++i) {
      if (m_t.edges[i].gone || m_t.edges[i].coedges.size() != 2) continue;
      const int a = FaceAt(i, 0), b = FaceAt(i, 1);
      const MDLFace *first = m_origins.faces[a], *second = m_origins.faces[b];
      const bool slit = first == second && (!first || IsEdgeOf(i, first));
      if (m_groups.Of(a) == m_groups.Of(b) && !slit) inside.push_back(static_cast<int>(i));
    }
    return inside;
  }

  ShapeTopology& m_t;
  const Origins& m_origins;
  const Operand& m_body;
  const bool m_turned;
  Groups m_groups;
};

}  // namespace

void RejoinFaces(ShapeTopology& tables, const Origins& origins, const Operand& body, bool turned) {
  Rejoiner(tables, origins, body, turned).Run();
}
