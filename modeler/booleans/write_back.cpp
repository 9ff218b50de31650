#include "modeler/booleans/write_back.h"

#include <BRepBndLib.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRep_Tool.hxx>
#include <Geom_BSplineSurface.hxx>

#include "modeler/booleans/kept_records.h"
#include "modeler/booleans/rejoin_faces.h"
#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

/// Calls `visit` with each loop of a face that went through the algorithm.
template <class Visit>
void VisitLoops(const Operand& operand, const MDLFace* face, const Visit& visit) {
  for (MDLLoop *loop = face->loops, *next; loop; loop = next) {
    next = loop->next;
    if (!operand.without.count(loop)) visit(loop);
  }
}

class Writer {
 public:
  Writer(const Operand& body, const ShapeTopology& tables, const Origins& origins, const Operand* tool = nullptr)
      : m_operand(body),
        m_body(body.body),
        m_t(tables),
        m_origins(origins),
        m_claims(tables, origins, body),
        m_apex(m_isSolid ? MomentsOf((tool ? *tool : body).faces.front()).origin : FRPosition()),
        m_vertices(tables.vertices.size()),
        m_edges(tables.edges.size()),
        m_faces(tables.faces.size()) {}

  /// `divides`: new edges stay as they were drawn, for callers to find again what stands on them.
  bool Write(Rewritten& rewritten, bool divides = false) {
    ClearBoundaries();
    for (std::size_t i = 0; i < m_t.faces.size(); ++i)
      if (m_t.faces[i].into < 0) m_faces[i] = m_claims.IsUnchanged(i) ? m_claims.FaceOf(i) : WriteFace(i);
    if (!PassOnLoopsLeftBehind()) return false;
    RemoveWhatIsGone();
    for (MDLEdge* edge : m_bounding) PairCoEdges(edge);
    for (MDLFace* face : m_written) ChooseWindow(face);
    if (!divides) JoinEdges();
    for (MDLFace* face : InOrder(m_body->faces))
      if (m_changed.count(face) && !m_made.count(face)) rewritten.touched.push_back(face);
    if (!m_isSolid) return true;
    if (!IsClosed()) return false;
    for (const MDLFace* face : m_written) m_gained += VolumeOf(face);
    rewritten.volume = m_gained;
    return true;
  }

  void CollectNewFaces(MODENT_LIST& faces) const {
    for (MDLFace* face : m_written)
      if (m_made.count(face)) faces.push(MOD_FACE(face));
  }

 private:
  bool IsOwn(const MDLEntity* record) const { return record && record->body == m_body; }
  double VolumeOf(const MDLFace* face) const { return MomentsOf(face).Volume(m_apex); }

  // ---- what was there

  struct FormerCoedge {
    MDLCoEdge* record;
    const MDLFace* face;
    bool along;
  };

  /// Takes out the boundaries that changed, and remembers their coedges.
  void ClearBoundaries() {
    std::unordered_set<const MDLFace*> unchanged;
    for (std::size_t i = 0; i < m_t.faces.size(); ++i)
      if (m_claims.IsUnchanged(i)) unchanged.insert(m_claims.FaceOf(i));
    for (MDLFace* face : m_operand.faces) {
      if (unchanged.count(face)) continue;
      m_cleared.push_back(face);
      if (m_isSolid) m_gained -= VolumeOf(face);
      VisitLoops(m_operand, face, [&](MDLLoop* loop) {
        for (MDLCoEdge* coedge : Ring(loop->start)) {
          m_former[coedge->edge].push_back({coedge, face, coedge->along});
          m_formerEdges.push_back(coedge->edge);
          for (MDLVertex* vertex : {coedge->edge->start, coedge->edge->end})
            if (vertex && m_formerEnds.emplace(vertex, vertex->edges.size()).second) m_formerVertices.push_back(vertex);
        }
        Kill(loop);
      });
    }
  }

  // ---- what is there now

  MDLVertex* VertexOf(int index) {
    if (index < 0) return nullptr;
    MDLVertex*& vertex = m_vertices[index];
    if (vertex) return vertex;
    const TopoDS_Vertex& shape = m_t.vertices[index].shape;
    vertex = m_origins.vertices[index];
    if (!IsOwn(vertex) || !m_taken.insert(vertex).second) {
      vertex = NewVertex(m_body, FromOcct(BRep_Tool::Pnt(shape)));
      vertex->tolerance = BRep_Tool::Tolerance(shape);
      m_madeVertices.push_back(vertex);
    } else if (HasMoved(shape, vertex)) {
      Touch(vertex);
      vertex->point = FromOcct(BRep_Tool::Pnt(shape));
    }
    return vertex;
  }

  MDLEdge* EdgeOf(int index) {
    MDLEdge*& edge = m_edges[index];
    if (edge) return edge;
    edge = m_claims.EdgeOf(index);
    if (m_claims.IsIntact(index)) return edge;
    if (!edge) {
      edge = NewEdge(m_body);
      m_made.insert(edge);
      if (IsOwn(m_origins.edges[index])) m_origins.edges[index]->attributes.SplitTo(edge);
    }
    const auto& from = m_t.edges[index];
    MDLVertex *low = VertexOf(from.start), *high = VertexOf(from.end);
    const bool rises = m_claims.Rises(index);
    SetEnds(edge, rises ? low : high, rises ? high : low);
    TakeGeometry(edge, from.shape);
    if (!rises) SetGeometry(edge, edge->curve->geom, edge->t1, edge->t0);
    return edge;
  }

  /// The coedge that the face had on this side of the edge comes back, if there was one.
  MDLCoEdge* CoedgeOf(MDLFace* face, MDLEdge* edge, MDLLoop* loop, bool along) {
    for (const FormerCoedge& former : m_former[edge]) {
      if (former.face != face || former.along != along || former.record->live) continue;
      Revive(former.record);
      AttachCoEdge(former.record, edge, loop, along);
      return former.record;
    }
    return NewCoEdge(edge, loop, along);
  }

  void AddBounding(MDLEdge* edge) {
    if (m_isBounding.insert(edge).second) m_bounding.push_back(edge);
  }

  MDLFace* WriteFace(int index) {
    MDLFace* face = m_claims.FaceOf(index);
    if (face)
      m_changed.insert(face);
    else
      face = MakeFace(index);
    m_written.push_back(face);
    for (const int first : m_t.faces[index].loops) {
      MDLLoop* loop = NewLoop(face);
      MDLCoEdge* last = nullptr;
      for (const RingSide& side : m_claims.SidesOf(first)) {
        MDLEdge* edge = EdgeOf(side.edge);
        MDLCoEdge* coedge = CoedgeOf(face, edge, loop, side.along);
        for (const int member : m_claims.MembersOf(index))
          if (coedge->pcurve.IsNull()) TakeParameterCurve(coedge, m_t.edges[side.edge].shape, m_t.faces[member].shape);
        AddBounding(edge);
        if (last) LinkNext(last, coedge);
        last = coedge;
      }
      LinkNext(last, loop->start);
    }
    TakeWiderSurface(face, index);
    return face;
  }

  /// A free form that was extended for the tool joins the body's, which ends before.
  void TakeWiderSurface(MDLFace* face, int index) {
    const MOD_SURFACE own(face->surface.get());
    if (own.isNULL() || !face->surface->geom->IsKind(STANDARD_TYPE(Geom_BSplineSurface)) || ReachesOver(own, face))
      return;
    for (const int member : m_claims.MembersOf(index)) {
      const MDLFace* origin = m_origins.faces[member];
      if (!origin || IsOwn(origin)) continue;
      const MOD_SURFACE wider(origin->surface.get());
      if (!ReachesOver(wider, face)) continue;
      const FRPosition corner = MOD_EDGE(face->loops->start->edge).start_pos();
      const bool isTurned = wider.EvalNormalAtPos(corner) % own.EvalNormalAtPos(corner) < 0;
      return AttachSurface(face, *origin->surface, face->along != isTurned);
    }
  }

  static bool ReachesOver(const MOD_SURFACE& surface, const MDLFace* face) {
    for (const MDLCoEdge* coedge : Ring(face->loops->start)) {
      const FRPosition corner = MOD_EDGE(coedge->edge).start_pos();
      if (surface.GetClosestPoint(corner).distance(corner) > 10 * FR_RESABS) return false;
    }
    return true;
  }

  /// A piece cut off a face of the body, or a face of the tool.
  MDLFace* MakeFace(int index) {
    const MDLFace* origin = nullptr;
    for (const int member : m_claims.MembersOf(index))
      if (!origin || (!IsOwn(origin) && IsOwn(m_origins.faces[member]))) origin = m_origins.faces[member];
    MDLFace* face = NewFace(m_body);
    m_made.insert(face);
    const TopoDS_Face& shape = m_t.faces[index].shape;
    if (origin)
      AttachSurface(face, *origin->surface, shape.Orientation() != TopAbs_REVERSED);
    else
      TakeGeometry(face, shape);
    if (IsOwn(origin)) origin->attributes.SplitTo(face);
    return face;
  }

  // ---- what stayed behind, and what has to go

  /// The loops that did not go in belong to the piece of their face that they lie in.
  bool PassOnLoopsLeftBehind() {
    for (MDLFace* face : m_cleared) {
      std::vector<MDLLoop*> loops;
      for (MDLLoop* loop = face->loops; loop; loop = loop->next)
        if (m_operand.without.count(loop)) loops.push_back(loop);
      if (loops.empty()) continue;
      std::vector<Piece> pieces;
      for (std::size_t i = 0; i < m_t.faces.size(); ++i)
        if (m_origins.faces[i] == face) pieces.emplace_back(static_cast<int>(i), m_t.faces[i].shape);
      for (MDLLoop* loop : loops) {
        MDLFace* owner = OwnerOf(loop, pieces);
        if (!owner) return false;
        if (owner != face) MoveLoop(loop, owner);
      }
    }
    return true;
  }

  struct Piece {
    Piece(int index, const TopoDS_Face& shape) : index(index) { BRepBndLib::Add(shape, box); }
    int index;
    Bnd_Box box;
  };

  /// Mostly the boxes decide: of a face with many holes, a small piece was cut out.
  MDLFace* OwnerOf(const MDLLoop* loop, const std::vector<Piece>& pieces) const {
    const MDLEdge* edge = loop->start->edge;
    const gp_Pnt point = edge->curve->geom->Value((edge->t0 + edge->t1) / 2);
    std::vector<int> around;
    for (const Piece& piece : pieces)
      if (!piece.box.IsOut(point)) around.push_back(piece.index);
    for (int piece : around) {
      if (around.size() > 1 &&
          BRepClass_FaceClassifier(m_t.faces[piece].shape, point, FR_KERN_RESABS).State() != TopAbs_IN)
        continue;
      while (m_t.faces[piece].into >= 0) piece = m_t.faces[piece].into;
      return m_faces[piece];
    }
    return nullptr;
  }

  /// Where a hole only touched another along an edge, the faces of that one are left with the edge.
  void RemoveWhatIsGone() {
    for (MDLFace* face : m_cleared)
      if (!m_changed.count(face)) Kill(face);
    for (MDLEdge* edge : m_formerEdges)
      if (edge->live) edge->coedges.empty() ? Kill(edge) : AddBounding(edge);
    for (MDLVertex* vertex : m_formerVertices)
      if (vertex->live && vertex->edges.empty()) Kill(vertex);
  }

  /// Vertices that the operation made, or that lost an edge to it, need not end the others.
  /// An edge that was there before survives one that was made.
  void JoinEdges() {
    std::vector<MDLVertex*> loose = m_madeVertices;
    for (MDLVertex* vertex : m_formerVertices)
      if (vertex->live && m_formerEnds[vertex] > vertex->edges.size()) loose.push_back(vertex);
    for (MDLVertex* vertex : loose) {
      if (!vertex->live || vertex->edges.size() != 2) continue;
      MDLEdge *a = vertex->edges[0], *b = vertex->edges[1];
      std::vector<MDLFace*> around;
      for (const MDLCoEdge* coedge : a->coedges) around.push_back(coedge->loop->face);
      const bool isMade[] = {m_made.count(a) > 0, m_made.count(b) > 0};
      if (!JoinEdgesAt(vertex, isMade[0] == isMade[1] ? nullptr : isMade[0] ? b : a)) continue;
      m_changed.insert(around.begin(), around.end());
    }
  }

  bool IsClosed() const {
    for (const MDLFace* face : m_written)
      for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
        for (const MDLCoEdge* coedge : Ring(loop->start))
          if (!coedge->partner[0]) return false;
    return true;
  }

  const Operand& m_operand;
  MDLBody* m_body;
  const ShapeTopology& m_t;
  const Origins& m_origins;
  const KeptRecords m_claims;

  const bool m_isSolid = m_operand.closes || IsSolid(m_operand);
  const FRPosition m_apex;  // near the change: seen from afar, gaps along loose edges count for much
  double m_gained = 0;

  std::vector<MDLVertex*> m_vertices;  // by index in the tables
  std::vector<MDLEdge*> m_edges;
  std::vector<MDLFace*> m_faces;

  std::vector<MDLFace*> m_cleared, m_written;
  std::vector<MDLEdge*> m_formerEdges, m_bounding;
  std::vector<MDLVertex*> m_formerVertices, m_madeVertices;
  std::unordered_map<const MDLEdge*, std::vector<FormerCoedge>> m_former;
  std::unordered_map<const MDLVertex*, std::size_t> m_formerEnds;
  std::unordered_set<const MDLEntity*> m_taken, m_made, m_isBounding, m_changed;
};

}  // namespace

bool WriteBack(const Operand& body, const Outcome& outcome, const Operand* tool, bool turned, Rewritten& rewritten) {
  ShapeTopology tables = ReadTopology(outcome.shape);
  const Origins origins = FindOrigins(outcome, body, tool);
  RejoinFaces(tables, origins, body, turned);
  return Writer(body, tables, origins, tool).Write(rewritten);
}

bool WriteImprint(const Operand& body, const Outcome& outcome, MODENT_LIST& pieces) {
  const ShapeTopology tables = ReadTopology(outcome.shape);
  Rewritten rewritten;
  const Origins origins = FindOrigins(outcome, body, nullptr);
  Writer writer(body, tables, origins);
  if (!writer.Write(rewritten, true)) return false;
  writer.CollectNewFaces(pieces);
  return true;
}
