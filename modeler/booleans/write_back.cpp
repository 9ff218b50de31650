#include "modeler/booleans/write_back.h"

#include <BRepBndLib.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRep_Tool.hxx>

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
  Writer(const Operand& body, const ShapeTopology& tables, const Origins& origins)
      : operand_(body),
        body_(body.body),
        t_(tables),
        origins_(origins),
        claims_(tables, origins, body),
        vertices_(tables.vertices.size()),
        edges_(tables.edges.size()),
        faces_(tables.faces.size()) {}

  /// `divides`: new edges stay as they were drawn, for callers to find again what stands on them.
  bool Write(Rewritten& rewritten, bool divides = false) {
    ClearBoundaries();
    for (std::size_t i = 0; i < t_.faces.size(); ++i)
      if (t_.faces[i].into < 0) faces_[i] = claims_.IsUnchanged(i) ? claims_.FaceOf(i) : WriteFace(i);
    if (!PassOnLoopsLeftBehind()) return false;
    RemoveWhatIsGone();
    for (MDLEdge* edge : bounding_) PairCoEdges(edge);
    for (MDLFace* face : written_) ChooseWindow(face);
    if (!divides) JoinEdges();
    for (MDLFace* face : InOrder(body_->faces))
      if (changed_.count(face) && !made_.count(face)) rewritten.touched.push_back(face);
    if (!isSolid_) return true;
    if (!IsClosed()) return false;
    for (const MDLFace* face : written_) gained_ += VolumeOf(face);
    rewritten.volume = gained_;
    return true;
  }

  void CollectNewFaces(MODENT_LIST& faces) const {
    for (MDLFace* face : written_)
      if (made_.count(face)) faces.push(MOD_FACE(face));
  }

 private:
  bool IsOwn(const MDLEntity* record) const { return record && record->body == body_; }
  double VolumeOf(const MDLFace* face) const { return MomentsOf(face).Volume(apex_); }

  // ---- what was there

  struct FormerCoedge {
    MDLCoEdge* record;
    const MDLFace* face;
    bool along;
  };

  /// Takes out the boundaries that changed, and remembers their coedges.
  void ClearBoundaries() {
    std::unordered_set<const MDLFace*> unchanged;
    for (std::size_t i = 0; i < t_.faces.size(); ++i)
      if (claims_.IsUnchanged(i)) unchanged.insert(claims_.FaceOf(i));
    for (MDLFace* face : operand_.faces) {
      if (unchanged.count(face)) continue;
      cleared_.push_back(face);
      if (isSolid_) gained_ -= VolumeOf(face);
      VisitLoops(operand_, face, [&](MDLLoop* loop) {
        for (MDLCoEdge* coedge : Ring(loop->start)) {
          former_[coedge->edge].push_back({coedge, face, coedge->along});
          formerEdges_.push_back(coedge->edge);
          for (MDLVertex* vertex : {coedge->edge->start, coedge->edge->end})
            if (vertex && formerEnds_.emplace(vertex, vertex->edges.size()).second) formerVertices_.push_back(vertex);
        }
        Kill(loop);
      });
    }
  }

  // ---- what is there now

  MDLVertex* VertexOf(int index) {
    if (index < 0) return nullptr;
    MDLVertex*& vertex = vertices_[index];
    if (vertex) return vertex;
    const TopoDS_Vertex& shape = t_.vertices[index].shape;
    vertex = origins_.vertices[index];
    if (!IsOwn(vertex) || !taken_.insert(vertex).second) {
      vertex = NewVertex(body_, FromOcct(BRep_Tool::Pnt(shape)));
      vertex->tolerance = BRep_Tool::Tolerance(shape);
      madeVertices_.push_back(vertex);
    } else if (HasMoved(shape, vertex)) {
      Touch(vertex);
      vertex->point = FromOcct(BRep_Tool::Pnt(shape));
    }
    return vertex;
  }

  MDLEdge* EdgeOf(int index) {
    MDLEdge*& edge = edges_[index];
    if (edge) return edge;
    edge = claims_.EdgeOf(index);
    if (claims_.IsIntact(index)) return edge;
    if (!edge) {
      edge = NewEdge(body_);
      made_.insert(edge);
      if (IsOwn(origins_.edges[index])) origins_.edges[index]->attributes.CloneTo(edge, true);
    }
    const auto& from = t_.edges[index];
    MDLVertex *low = VertexOf(from.start), *high = VertexOf(from.end);
    const bool rises = claims_.Rises(index);
    SetEnds(edge, rises ? low : high, rises ? high : low);
    TakeGeometry(edge, from.shape);
    if (!rises) SetGeometry(edge, edge->curve->geom, edge->t1, edge->t0);
    return edge;
  }

  /// The coedge that the face had on this side of the edge comes back, if there was one.
  MDLCoEdge* CoedgeOf(MDLFace* face, MDLEdge* edge, MDLLoop* loop, bool along) {
    for (const FormerCoedge& former : former_[edge]) {
      if (former.face != face || former.along != along || former.record->live) continue;
      Revive(former.record);
      AttachCoEdge(former.record, edge, loop, along);
      return former.record;
    }
    return NewCoEdge(edge, loop, along);
  }

  MDLFace* WriteFace(int index) {
    MDLFace* face = claims_.FaceOf(index);
    if (face)
      changed_.insert(face);
    else
      face = MakeFace(index);
    written_.push_back(face);
    for (const int first : t_.faces[index].loops) {
      MDLLoop* loop = NewLoop(face);
      MDLCoEdge* last = nullptr;
      for (const RingSide& side : claims_.SidesOf(first)) {
        MDLEdge* edge = EdgeOf(side.edge);
        MDLCoEdge* coedge = CoedgeOf(face, edge, loop, side.along);
        for (const int member : claims_.MembersOf(index))
          if (coedge->pcurve.IsNull()) TakeParameterCurve(coedge, t_.edges[side.edge].shape, t_.faces[member].shape);
        if (isBounding_.insert(edge).second) bounding_.push_back(edge);
        if (last) LinkNext(last, coedge);
        last = coedge;
      }
      LinkNext(last, loop->start);
    }
    return face;
  }

  /// A piece cut off a face of the body, or a face of the tool.
  MDLFace* MakeFace(int index) {
    const MDLFace* origin = nullptr;
    for (const int member : claims_.MembersOf(index))
      if (!origin || (!IsOwn(origin) && IsOwn(origins_.faces[member]))) origin = origins_.faces[member];
    MDLFace* face = NewFace(body_);
    made_.insert(face);
    const TopoDS_Face& shape = t_.faces[index].shape;
    if (origin)
      AttachSurface(face, *origin->surface, shape.Orientation() != TopAbs_REVERSED);
    else
      TakeGeometry(face, shape);
    if (IsOwn(origin)) origin->attributes.CloneTo(face, true);
    return face;
  }

  // ---- what stayed behind, and what has to go

  /// The loops that did not go in belong to the piece of their face that they lie in.
  bool PassOnLoopsLeftBehind() {
    for (MDLFace* face : cleared_) {
      std::vector<MDLLoop*> loops;
      for (MDLLoop* loop = face->loops; loop; loop = loop->next)
        if (operand_.without.count(loop)) loops.push_back(loop);
      if (loops.empty()) continue;
      std::vector<Piece> pieces;
      for (std::size_t i = 0; i < t_.faces.size(); ++i)
        if (origins_.faces[i] == face) pieces.emplace_back(static_cast<int>(i), t_.faces[i].shape);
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
          BRepClass_FaceClassifier(t_.faces[piece].shape, point, FR_KERN_RESABS).State() != TopAbs_IN)
        continue;
      while (t_.faces[piece].into >= 0) piece = t_.faces[piece].into;
      return faces_[piece];
    }
    return nullptr;
  }

  void RemoveWhatIsGone() {
    for (MDLFace* face : cleared_)
      if (!changed_.count(face)) Kill(face);
    for (MDLEdge* edge : formerEdges_)
      if (edge->live && edge->coedges.empty()) Kill(edge);
    for (MDLVertex* vertex : formerVertices_)
      if (vertex->live && vertex->edges.empty()) Kill(vertex);
  }

  /// Vertices that the operation made, or that lost an edge to it, need not end the others.
  /// An edge that was there before survives one that was made.
  void JoinEdges() {
    std::vector<MDLVertex*> loose = madeVertices_;
    for (MDLVertex* vertex : formerVertices_)
      if (vertex->live && formerEnds_[vertex] > vertex->edges.size()) loose.push_back(vertex);
    for (MDLVertex* vertex : loose) {
      if (!vertex->live || vertex->edges.size() != 2) continue;
      MDLEdge *a = vertex->edges[0], *b = vertex->edges[1];
      std::vector<MDLFace*> around;
      for (const MDLCoEdge* coedge : a->coedges) around.push_back(coedge->loop->face);
      const bool isMade[] = {made_.count(a) > 0, made_.count(b) > 0};
      if (!JoinEdgesAt(vertex, isMade[0] == isMade[1] ? nullptr : isMade[0] ? b : a)) continue;
      changed_.insert(around.begin(), around.end());
    }
  }

  bool IsClosed() const {
    for (const MDLFace* face : written_)
      for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
        for (const MDLCoEdge* coedge : Ring(loop->start))
          if (!coedge->partner[0]) return false;
    return true;
  }

  const Operand& operand_;
  MDLBody* body_;
  const ShapeTopology& t_;
  const Origins& origins_;
  const KeptRecords claims_;

  const bool isSolid_ = operand_.closes || IsSolid(operand_);
  const FRPosition apex_ = isSolid_ ? MomentsOf(operand_.faces.front()).origin : FRPosition();
  double gained_ = 0;

  std::vector<MDLVertex*> vertices_;  // by index in the tables
  std::vector<MDLEdge*> edges_;
  std::vector<MDLFace*> faces_;

  std::vector<MDLFace*> cleared_, written_;
  std::vector<MDLEdge*> formerEdges_, bounding_;
  std::vector<MDLVertex*> formerVertices_, madeVertices_;
  std::unordered_map<const MDLEdge*, std::vector<FormerCoedge>> former_;
  std::unordered_map<const MDLVertex*, std::size_t> formerEnds_;
  std::unordered_set<const MDLEntity*> taken_, made_, isBounding_, changed_;
};

}  // namespace

bool WriteBack(const Operand& body, const Outcome& outcome, const Operand* tool, bool turned, Rewritten& rewritten) {
  ShapeTopology tables = ReadTopology(outcome.shape);
  const Origins origins = FindOrigins(outcome, body, tool);
  RejoinFaces(tables, origins, body, turned);
  return Writer(body, tables, origins).Write(rewritten);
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
