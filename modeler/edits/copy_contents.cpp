#include "modeler/edits/copy_contents.h"

#include <unordered_map>

#include "modeler/edits/edit.h"
#include "modeler/records/facts.h"

namespace {

class Copier {
 public:
  enum Attributes { none, asCopies, asPieces };
  Copier(MDLBody* into, Attributes attributes) : m_into(into), m_attributes(attributes) {}

  void Copy(const MDLBody* from) {
    for (const MDLVertex* vertex : InOrder(from->vertices)) CopyVertex(vertex);
    for (const MDLEdge* edge : InOrder(from->edges)) CopyEdge(edge);
    for (const MDLFace* face : InOrder(from->faces)) CopyFace(face, LoopsOf(face));
    for (const MDLEdge* edge : InOrder(from->edges)) LinkPartners(edge);
    for (const MDLEdge* edge : InOrder(from->edges)) CopyFacts(edge);
    for (const MDLFace* face : InOrder(from->faces)) CopyFacts(face);
  }

  using Loops = std::vector<const MDLLoop*>;
  static Loops LoopsOf(const MDLFace* face) {
    Loops loops;
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next) loops.push_back(loop);
    return loops;
  }

  void CopyPart(const std::vector<std::pair<const MDLFace*, Loops>>& faces) {
    std::vector<const MDLEdge*> edges;
    for (const auto& [face, loops] : faces)
      for (const MDLLoop* loop : loops)
        for (const MDLCoEdge* coedge : Ring(loop->start)) {
          const MDLEdge* edge = coedge->edge;
          if (Of(edge)) continue;
          for (const MDLVertex* vertex : {edge->start, edge->end})
            if (vertex && !Of(vertex)) CopyVertex(vertex);
          CopyEdge(edge);
          edges.push_back(edge);
        }
    for (const auto& [face, loops] : faces) CopyFace(face, loops);
    for (const MDLEdge* edge : edges) LinkPartners(edge);
  }

 private:
  template <class Record>
  Record* Of(const Record* source) const {
    const auto it = m_copies.find(source);
    return it == m_copies.end() ? nullptr : static_cast<Record*>(it->second);
  }

  template <class Record>
  Record* Note(const Record* source, Record* copy) {
    m_copies.emplace(source, copy);
    if (m_attributes == asCopies) source->attributes.CopyTo(copy);
    if (m_attributes == asPieces) source->attributes.SplitTo(copy);
    return copy;
  }

  void CopyVertex(const MDLVertex* source) {
    MDLVertex* vertex = Note(source, NewVertex(m_into));
    vertex->point = source->point;
    vertex->placed = source->placed;
    vertex->tolerance = source->tolerance;
  }

  void CopyEdge(const MDLEdge* source) {
    MDLEdge* edge = Note(source, NewEdge(m_into));
    if (source->curve) AttachCurve(edge, *source->curve, source->along);
    edge->along = source->along;
    SetEnds(edge, Of(source->start), Of(source->end));
    edge->t0 = source->t0;
    edge->t1 = source->t1;
    edge->tolerance = source->tolerance;
  }

  void CopyFace(const MDLFace* source, const Loops& loops) {
    MDLFace* face = Note(source, NewFace(m_into));
    if (source->surface) AttachSurface(face, *source->surface, source->along);
    face->along = source->along;
    for (const MDLLoop* loop : loops) CopyLoop(loop, face);
  }

  void CopyLoop(const MDLLoop* source, MDLFace* face) {
    MDLLoop* loop = Note(source, NewLoop(face));
    MDLCoEdge* previous = nullptr;
    for (const MDLCoEdge* coedge : Ring(source->start)) {
      MDLCoEdge* copy = Note(coedge, NewCoEdge(Of(coedge->edge), loop, coedge->along));
      copy->pcurve = coedge->pcurve;
      if (previous) LinkNext(previous, copy);
      previous = copy;
    }
    if (previous) LinkNext(previous, loop->start);
  }

  /// Pairs and radial order as they were: cheaper than finding them again, and the same.
  void LinkPartners(const MDLEdge* source) {
    MDLEdge* edge = Of(source);
    edge->coedges.clear();
    for (const MDLCoEdge* coedge : source->coedges) {
      MDLCoEdge* copy = Of(coedge);
      if (!copy) continue;
      edge->coedges.push_back(copy);
      for (int side : {0, 1}) copy->partner[side] = Of(coedge->partner[side]);
    }
    const std::size_t count = edge->coedges.size();
    if (count > 1 && count < source->coedges.size()) PairCoEdges(edge);  // a face that only touched these stayed behind
  }

  // What is known of a whole body holds for its copy, but for what names its entities. In a part of a body faces may
  // have lost their neighbours.

  void CopyFacts(const MDLEdge* source) const {
    MDLEdge* const edge = Of(source);
    edge->fitsWithin = source->fitsWithin;
    if (source->facts) FactsOf(edge) = *source->facts;
    for (const MDLCoEdge* coedge : source->coedges)
      if (coedge->facts) FactsOf(Of(coedge)) = *coedge->facts;
  }

  void CopyFacts(const MDLFace* source) const {
    MDLFace* const face = Of(source);
    for (const MDLLoop* loop = source->loops; loop; loop = loop->next) {
      Of(loop)->facts = loop->facts;
      Of(loop)->facts.share.reset();
    }
    if (source->facts) {
      FactsOf(face) = *source->facts;
      FactsOf(face).region.reset();
    }
    if (source->outline) {
      OutlineOf(face).form = source->outline->form;
      OutlineOf(face).box = source->outline->box;
      OutlineOf(face).innerPoint = source->outline->innerPoint;
    }
  }

  MDLBody* m_into;
  Attributes m_attributes;
  std::unordered_map<const MDLEntity*, MDLEntity*> m_copies;
};

std::vector<std::pair<const MDLFace*, Copier::Loops>> Whole(const std::vector<const MDLFace*>& faces) {
  std::vector<std::pair<const MDLFace*, Copier::Loops>> whole;
  for (const MDLFace* face : faces) whole.emplace_back(face, Copier::LoopsOf(face));
  return whole;
}

}  // namespace

void CopyFace(const MDLFace* face, MDLBody* into) {
  CopyFace(face, Copier::LoopsOf(face), into);
}

void CopyFace(const MDLFace* face, const std::vector<const MDLLoop*>& loops, MDLBody* into) {
  Copier(into, Copier::none).CopyPart({{face, loops}});
}

void CopyFaces(const std::vector<const MDLFace*>& faces, MDLBody* into) {
  Copier(into, Copier::none).CopyPart(Whole(faces));
}

void CopyPart(const std::vector<const MDLFace*>& faces, MDLBody* into) {
  Copier(into, Copier::asPieces).CopyPart(Whole(faces));
}

void CopyContents(const MDLBody* from, MDLBody* into) {
  Copier(into, Copier::asCopies).Copy(from);
}

void CopyShape(const MDLBody* from, MDLBody* into) {
  Copier(into, Copier::none).Copy(from);
}
