#include <BRepTools_WireExplorer.hxx>
#include <BRep_Tool.hxx>
#include <GeomLProp_SLProps.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Wire.hxx>

#include "modeler/transfer/transfer.h"

// Open CASCADE cuts closed faces open along a seam and closes their poles with degenerate
// edges. Here both vanish: the boundary that runs into such an edge goes on where it comes
// out on the other side. So a cylinder wall gets two loops, a cone that runs to its apex
// one, a sphere none, and the rim of a hole that lies across a seam is whole again.

namespace {

using Edge = ShapeTopology::Edge;
using CoEdge = ShapeTopology::CoEdge;

constexpr double kKink = 8.7e-3;  // radians: a crease along a seam sharper than this is an edge

template <class T>
int Count(const std::vector<T>& list) {
  return static_cast<int>(list.size());
}

int Next(const ShapeTopology& t, int coedge) {
  int next = t.coedges[coedge].next;
  while (t.edges[t.coedges[next].edge].gone) next = t.coedges[t.coedges[next].across].next;
  return next;
}

int Owner(const ShapeTopology& t, int face) {
  while (t.faces[face].into >= 0) face = t.faces[face].into;
  return face;
}

/// Closes the rings over the edges that are gone and finds the loops anew. The links are
/// worked out first and set afterwards, since each follows the old ones.
void FormLoops(ShapeTopology& t) {
  const int count = Count(t.coedges);
  const auto gone = [&](int coedge) { return t.edges[t.coedges[coedge].edge].gone; };
  std::vector<int> next(count);
  for (int c = 0; c < count; ++c) next[c] = gone(c) ? t.coedges[c].next : Next(t, c);
  for (int c = 0; c < count; ++c) t.coedges[c].next = next[c];

  for (auto& face : t.faces) face.loops.clear();
  std::vector<bool> seen(count);
  for (int first = 0; first < count; ++first) {
    if (seen[first] || gone(first)) continue;
    const int face = Owner(t, t.coedges[first].face);
    t.faces[face].loops.push_back(first);
    for (int c = first; !seen[c]; c = next[c]) {
      seen[c] = true;
      t.coedges[c].face = face;
    }
  }
}

void Strip(ShapeTopology& t, Edge& edge) {
  edge.gone = true;
  for (const int vertex : {edge.start, edge.end})
    if (vertex >= 0) t.vertices[vertex].stripped = true;
}

void StripBetween(ShapeTopology& t, Edge& edge) {
  const int a = edge.coedges[0], b = edge.coedges[1];
  t.coedges[a].across = b;
  t.coedges[b].across = a;
  Strip(t, edge);
}

class Reader {
 public:
  explicit Reader(const TopoDS_Shape& shape) {
    TopExp::MapShapes(shape, TopAbs_FACE, m_faces);
    TopExp::MapShapes(shape, TopAbs_EDGE, m_edges);
    TopExp::MapShapes(shape, TopAbs_VERTEX, m_vertices);
  }

  ShapeTopology Read() {
    for (int i = 1; i <= m_vertices.Extent(); ++i) m_t.vertices.push_back({TopoDS::Vertex(m_vertices(i))});
    for (int i = 1; i <= m_edges.Extent(); ++i) ReadEdge(TopoDS::Edge(m_edges(i).Oriented(TopAbs_FORWARD)));
    for (int i = 1; i <= m_faces.Extent(); ++i) ReadFace(TopoDS::Face(m_faces(i)));
    for (Edge& edge : m_t.edges) {
      if (BRep_Tool::Degenerated(edge.shape)) Strip(m_t, edge);
      if (IsSeam(edge)) StripBetween(m_t, edge);
    }
    FormLoops(m_t);
    if (OrderCorners(m_t)) FormLoops(m_t);
    return std::move(m_t);
  }

 private:
  int IndexOf(const TopoDS_Edge& shape) const { return m_edges.FindIndex(shape) - 1; }

  void ReadEdge(const TopoDS_Edge& shape) {
    TopoDS_Vertex start, end;
    TopExp::Vertices(shape, start, end);
    m_t.edges.push_back({shape, m_vertices.FindIndex(start) - 1, m_vertices.FindIndex(end) - 1, {}, false});
  }

  void ReadFace(const TopoDS_Face& shape) {
    const int face = Count(m_t.faces), first = Count(m_t.coedges);
    m_t.faces.push_back({shape, {}, -1});
    const TopoDS_Face forward = TopoDS::Face(shape.Oriented(TopAbs_FORWARD));
    for (TopoDS_Iterator it(forward); it.More(); it.Next())
      if (it.Value().ShapeType() == TopAbs_WIRE) ReadWire(TopoDS::Wire(it.Value()), forward, face);
    if (shape.Orientation() == TopAbs_REVERSED) TurnRound(first);
  }

  /// Most wires hold their edges in order. The explorer sorts the others, which costs more.
  void ReadWire(const TopoDS_Wire& wire, const TopoDS_Face& face, int index) {
    std::vector<TopoDS_Edge> ring;
    for (TopoDS_Iterator it(wire); it.More(); it.Next()) {
      const TopAbs_Orientation side = it.Value().Orientation();
      if (side == TopAbs_FORWARD || side == TopAbs_REVERSED) ring.push_back(TopoDS::Edge(it.Value()));
    }
    if (!IsChain(ring)) {
      ring.clear();
      for (BRepTools_WireExplorer it(wire, face); it.More(); it.Next()) ring.push_back(it.Current());
    }
    const int first = Count(m_t.coedges);
    for (const TopoDS_Edge& shape : ring) {
      const int coedge = Count(m_t.coedges), edge = IndexOf(shape);
      m_t.edges[edge].coedges.push_back(coedge);
      m_t.coedges.push_back({edge, index, coedge + 1, coedge, shape.Orientation() == TopAbs_FORWARD});
    }
    if (!ring.empty()) m_t.coedges.back().next = first;
  }

  bool IsChain(const std::vector<TopoDS_Edge>& ring) const {
    const auto end = [&](const TopoDS_Edge& shape, bool atStart) {
      const Edge& edge = m_t.edges[IndexOf(shape)];
      return (shape.Orientation() == TopAbs_FORWARD) == atStart ? edge.start : edge.end;
    };
    for (std::size_t i = 0; i < ring.size(); ++i)
      if (end(ring[i], false) != end(ring[(i + 1) % ring.size()], true)) return false;
    return true;
  }

  /// Seen from outside, a reversed face is bounded the other way round.
  void TurnRound(int first) {
    const int count = Count(m_t.coedges);
    std::vector<int> previous(count - first);
    for (int c = first; c < count; ++c) previous[m_t.coedges[c].next - first] = c;
    for (int c = first; c < count; ++c) {
      m_t.coedges[c].next = previous[c - first];
      m_t.coedges[c].along = !m_t.coedges[c].along;
    }
  }

  /// An edge that a closed face has on both sides, and nothing else.
  bool IsSeam(const Edge& edge) const {
    if (edge.coedges.size() != 2) return false;
    const CoEdge &a = m_t.coedges[edge.coedges[0]], &b = m_t.coedges[edge.coedges[1]];
    if (a.face != b.face || a.along == b.along) return false;
    const TopoDS_Face face = TopoDS::Face(m_t.faces[a.face].shape.Oriented(TopAbs_FORWARD));
    return BRep_Tool::IsClosed(edge.shape, face) && !IsCreased(edge.shape, face);
  }

  /// Closed splines may meet themselves at an angle: that is an edge of the model.
  static bool IsCreased(const TopoDS_Edge& edge, const TopoDS_Face& face) {
    Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
    if (const auto trimmed = Handle(Geom_RectangularTrimmedSurface)::DownCast(surface))
      surface = trimmed->BasisSurface();
    if (surface->IsKind(STANDARD_TYPE(Geom_ElementarySurface))) return false;
    double low, high;
    const Handle(Geom2d_Curve) sides[] = {BRep_Tool::CurveOnSurface(edge, face, low, high),
                                          BRep_Tool::CurveOnSurface(TopoDS::Edge(edge.Reversed()), face, low, high)};
    if (sides[0].IsNull() || sides[1].IsNull()) return false;
    for (const double part : {0.27, 0.5, 0.73}) {
      const double t = low + part * (high - low);
      const gp_Pnt2d a = sides[0]->Value(t), b = sides[1]->Value(t);
      GeomLProp_SLProps first(surface, a.X(), a.Y(), 1, 1e-9), second(surface, b.X(), b.Y(), 1, 1e-9);
      if (first.IsNormalDefined() && second.IsNormalDefined() && first.Normal().Angle(second.Normal()) > kKink)
        return true;
    }
    return false;
  }

  TopTools_IndexedMapOfShape m_faces, m_edges, m_vertices;
  ShapeTopology m_t;
};

}  // namespace

ShapeTopology ReadTopology(const TopoDS_Shape& shape) {
  return Reader(shape).Read();
}

void DropEdges(ShapeTopology& t, const std::vector<int>& edges) {
  for (const int index : edges) {
    Edge& edge = t.edges[index];
    if (edge.gone || edge.coedges.size() != 2) continue;
    StripBetween(t, edge);
    const int first = Owner(t, t.coedges[edge.coedges[0]].face), second = Owner(t, t.coedges[edge.coedges[1]].face);
    if (first != second) t.faces[std::max(first, second)].into = std::min(first, second);
  }
  FormLoops(t);
}
