#include "modeler/booleans/operand.h"

#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>

#include "modeler/records/facts.h"

namespace {

/// Follows the records of one kind through the algorithm's history.
template <class Record>
class Follower {
 public:
  Follower(const Outcome& outcome, TopAbs_ShapeEnum kind, std::vector<Record*>& origins)
      : m_history(outcome.history), m_origins(origins) {
    TopExp::MapShapes(outcome.shape, kind, m_result);
    m_origins.resize(m_result.Extent());
  }

  void Follow(Record* record, const BodyShape& shape) {
    if (!record || !m_seen.insert(record).second) return;
    for (const TopoDS_Shape& image : shape.Images(record)) {
      const TopTools_ListOfShape& pieces = m_history->Modified(image);
      for (const TopoDS_Shape& piece : pieces) Note(piece, record);
      if (pieces.IsEmpty() && !m_history->IsRemoved(image)) Note(image, record);
    }
  }

 private:
  void Note(const TopoDS_Shape& piece, Record* record) {
    const int index = m_result.FindIndex(piece);
    if (index && !m_origins[index - 1]) m_origins[index - 1] = record;
  }

  const Handle(BRepTools_History) & m_history;
  std::vector<Record*>& m_origins;
  TopTools_IndexedMapOfShape m_result;
  std::unordered_set<const MDLEntity*> m_seen;
};

}  // namespace

Operand WholeBody(MDLBody* body) {
  Operand whole;
  whole.body = body;
  for (MDLFace* face : InOrder(body->faces)) whole.faces.push_back(face);
  whole.shape = ShapeOf(whole.faces);
  return whole;
}

Operand PartNear(MDLBody* body, const FRBox& region) {
  Operand near;
  near.body = body;
  for (MDLFace* face : InOrder(body->faces)) {
    if (!(MOD_FACE(face).get_box() && region)) continue;
    near.faces.push_back(face);
    if (!MOD_FACE(face).is_planar()) continue;
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      if (!(BoxOfEdges(loop) && region)) near.without.insert(loop);  // no outer loop is farther than its face
  }
  near.shape = ShapeOf(near.faces, near.without);
  return near;
}

bool IsSolid(const Operand& operand) {
  return TopExp_Explorer(operand.shape.shape, TopAbs_SOLID).More();
}

Origins FindOrigins(const Outcome& outcome, const Operand& first, const Operand* second) {
  Origins origins;
  Follower<MDLFace> faces(outcome, TopAbs_FACE, origins.faces);
  Follower<MDLEdge> edges(outcome, TopAbs_EDGE, origins.edges);
  Follower<MDLVertex> vertices(outcome, TopAbs_VERTEX, origins.vertices);
  for (const Operand* operand : {&first, second}) {
    if (!operand) continue;
    for (MDLFace* face : operand->faces) {
      faces.Follow(face, operand->shape);
      for (const MDLLoop* loop = face->loops; loop; loop = loop->next) {
        if (operand->without.count(loop)) continue;
        for (const MDLCoEdge* coedge : Ring(loop->start)) {
          edges.Follow(coedge->edge, operand->shape);
          vertices.Follow(coedge->edge->start, operand->shape);
          vertices.Follow(coedge->edge->end, operand->shape);
        }
      }
    }
  }
  return origins;
}
