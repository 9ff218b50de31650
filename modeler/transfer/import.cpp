#include <BRep_Tool.hxx>
#include <Geom_ElementarySurface.hxx>
#include <cmath>

#include "fr/occt.h"
#include "modeler/boundary/coedge_samples.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/box_finder.h"
#include "modeler/faces/external_loops.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"
#include "modeler/transfer/transfer.h"

namespace {

/// Makes the records of a new body from the tables, geometry included.
class Writer {
 public:
  Writer(const ShapeTopology& tables, MDLBody* body)
      : m_t(tables), m_body(body), m_vertices(m_t.vertices.size()), m_edges(m_t.edges.size()) {}

  void Write() {
    const bool wire = m_t.faces.empty();
    for (std::size_t i = 0; i < m_edges.size(); ++i)
      if (!m_t.edges[i].gone && (wire || !m_t.edges[i].coedges.empty())) m_edges[i] = WriteEdge(m_t.edges[i]);
    for (const auto& face : m_t.faces) WriteFace(face);
    for (MDLEdge* edge : InOrder(m_body->edges)) LoosenToFaces(edge), PairCoEdges(edge);
    for (MDLFace* face : InOrder(m_body->faces)) ChooseWindow(face);
    for (std::size_t i = 0; i < m_vertices.size(); ++i)
      if (m_vertices[i] && (m_t.vertices[i].stripped || DividesOneCurve(m_vertices[i]))) JoinEdgesAt(m_vertices[i]);
    PrepareEdits();
  }

 private:
  /// What would make the first edit of a large body slow, and costs little here.
  void PrepareEdits() {
    constexpr int kManyLoops = 16;
    for (const MDLFace* face : InOrder(m_body->faces))
      if (face->loopCount > kManyLoops) ExternalLoops(face);
    m_body->finder = std::make_unique<FaceFinder>(m_body);
  }

  MDLVertex* VertexOf(int index) {
    if (index < 0) return nullptr;
    MDLVertex*& vertex = m_vertices[index];
    if (!vertex) {
      const TopoDS_Vertex& shape = m_t.vertices[index].shape;
      vertex = NewVertex(m_body, FromOcct(BRep_Tool::Pnt(shape)));
      vertex->tolerance = BRep_Tool::Tolerance(shape);
    }
    return vertex;
  }

  MDLEdge* WriteEdge(const ShapeTopology::Edge& from) {
    MDLEdge* edge = NewEdge(m_body);
    SetEnds(edge, VertexOf(from.start), VertexOf(from.end));
    TakeGeometry(edge, from.shape);
    if (edge->curve) PlaceLostEnds(edge);
    return edge;
  }

  /// A vertex whose coordinates are no numbers stands where one of its edges ends: no algorithm would come to an end
  /// on such a body.
  static void PlaceLostEnds(MDLEdge* edge) {
    const auto place = [&](MDLVertex* vertex, double t) {
      const FRPosition& at = vertex->point;
      if (!std::isfinite(at.x() + at.y() + at.z())) vertex->point = FromOcct(edge->curve->geom->Value(t));
    };
    if (edge->start) place(edge->start, edge->t0);
    if (edge->end) place(edge->end, edge->t1);
  }

  /// A spline surface may end short of an edge that the file calls precise, as it measures on what lies beyond the
  /// surface's border.
  static void LoosenToFaces(MDLEdge* edge) {
    if (!edge->curve) return;
    for (const MDLCoEdge* coedge : edge->coedges) {
      const MDLSurface* surface = coedge->loop->face->surface.get();
      const bool mayEndShort = IsDefined(surface) && !surface->geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface));
      if (mayEndShort && coedge->pcurve.IsNull()) edge->tolerance = std::max(edge->tolerance, OffFace(coedge));
    }
  }

  void WriteFace(const ShapeTopology::Face& from) {
    MDLFace* face = NewFace(m_body);
    TakeGeometry(face, from.shape);
    for (const int first : from.loops) {
      MDLLoop* loop = NewLoop(face);
      MDLCoEdge* last = nullptr;
      int c = first;
      do {
        const auto& coedge = m_t.coedges[c];
        MDLCoEdge* next = NewCoEdge(m_edges[coedge.edge], loop, coedge.along);
        TakeParameterCurve(next, m_t.edges[coedge.edge].shape, from.shape);
        if (last) LinkNext(last, next);
        last = next;
        c = coedge.next;
      } while (c != first);
      LinkNext(last, loop->start);
    }
  }

  const ShapeTopology& m_t;
  MDLBody* m_body;
  std::vector<MDLVertex*> m_vertices;
  std::vector<MDLEdge*> m_edges;
};

/// Ends the body unless it is taken over.
struct Unfinished {
  MOD_BODY body;
  ~Unfinished() { body.delete_body(); }
};

}  // namespace

MOD_BODY BodyFromShape(const TopoDS_Shape& shape) {
  if (shape.IsNull()) return {};
  return Guarded([&]() -> MOD_BODY {
    const ShapeTopology tables = ReadTopology(shape);
    if (tables.faces.empty() && tables.edges.empty()) return {};
    Unfinished body{MOD_BODY(NewBody())};
    Writer(tables, body.body.data()).Write();
    return std::exchange(body.body, MOD_BODY());
  });
}
