#include <BRep_Tool.hxx>

#include "fr/occt.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/face_finder.h"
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
      : t_(tables), body_(body), vertices_(t_.vertices.size()), edges_(t_.edges.size()) {}

  void Write() {
    const bool wire = t_.faces.empty();
    for (std::size_t i = 0; i < edges_.size(); ++i)
      if (!t_.edges[i].gone && (wire || !t_.edges[i].coedges.empty())) edges_[i] = WriteEdge(t_.edges[i]);
    for (const auto& face : t_.faces) WriteFace(face);
    for (MDLEdge* edge : InOrder(body_->edges)) PairCoEdges(edge);
    for (MDLFace* face : InOrder(body_->faces)) ChooseWindow(face);
    for (std::size_t i = 0; i < vertices_.size(); ++i)
      if (vertices_[i] && t_.vertices[i].stripped) JoinEdgesAt(vertices_[i]);
    PrepareEdits();
  }

 private:
  /// What would make the first edit of a large body slow, and costs little here.
  void PrepareEdits() {
    constexpr int kManyLoops = 16;
    for (const MDLFace* face : InOrder(body_->faces))
      if (face->loopCount > kManyLoops) ExternalLoops(face);
    body_->finder = std::make_unique<FaceFinder>(body_);
  }

  MDLVertex* VertexOf(int index) {
    if (index < 0) return nullptr;
    MDLVertex*& vertex = vertices_[index];
    if (!vertex) {
      const TopoDS_Vertex& shape = t_.vertices[index].shape;
      vertex = NewVertex(body_, FromOcct(BRep_Tool::Pnt(shape)));
      vertex->tolerance = BRep_Tool::Tolerance(shape);
    }
    return vertex;
  }

  MDLEdge* WriteEdge(const ShapeTopology::Edge& from) {
    MDLEdge* edge = NewEdge(body_);
    SetEnds(edge, VertexOf(from.start), VertexOf(from.end));
    TakeGeometry(edge, from.shape);
    return edge;
  }

  void WriteFace(const ShapeTopology::Face& from) {
    MDLFace* face = NewFace(body_);
    TakeGeometry(face, from.shape);
    for (const int first : from.loops) {
      MDLLoop* loop = NewLoop(face);
      MDLCoEdge* last = nullptr;
      int c = first;
      do {
        const auto& coedge = t_.coedges[c];
        MDLCoEdge* next = NewCoEdge(edges_[coedge.edge], loop, coedge.along);
        TakeParameterCurve(next, t_.edges[coedge.edge].shape, from.shape);
        if (last) LinkNext(last, next);
        last = next;
        c = coedge.next;
      } while (c != first);
      LinkNext(last, loop->start);
    }
  }

  const ShapeTopology& t_;
  MDLBody* body_;
  std::vector<MDLVertex*> vertices_;
  std::vector<MDLEdge*> edges_;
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
