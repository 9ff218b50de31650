#include "modeler/records/records.h"

#include "modeler/records/facts.h"

MDLSurface::MDLSurface(MDLFace* owner) : MDLEntity(Kind::surface, owner->body), face(owner) {}
MDLCurve::MDLCurve(MDLEdge* owner) : MDLEntity(Kind::curve, owner->body), edge(owner) {}
MDLFace::MDLFace(MDLBody* owner) : MDLEntity(Kind::face, owner) {}
MDLFace::~MDLFace() = default;
MDLCoEdge::MDLCoEdge(MDLBody* owner) : MDLEntity(Kind::coedge, owner) {}
MDLCoEdge::~MDLCoEdge() = default;
MDLEdge::MDLEdge(MDLBody* owner) : MDLEntity(Kind::edge, owner) {}
MDLEdge::~MDLEdge() = default;

void FRENTITYBASE::HoldRecord(MDLEntity* record) {
  ++record->holds;
}
void FRENTITYBASE::ReleaseRecord(MDLEntity* record) {
  if (--record->holds == 0) delete record;
}
int FRENTITYBASE::IsDeletedBody() const {
  return m_record->kind == Kind::body && !m_record->live;
}
int FRENTITYBASE::is_live() const {
  return m_record && m_record->live;
}

namespace {

template <class Record>
Record* As(const FRENTITYBASE& entity, Kind kind) {
  MDLEntity* record = entity.data();
  return record && record->kind == kind ? static_cast<Record*>(record) : nullptr;
}

}  // namespace

MDLBody* BodyRecord(const FRENTITYBASE& entity) {
  return As<MDLBody>(entity, Kind::body);
}
MDLFace* FaceRecord(const FRENTITYBASE& entity) {
  return As<MDLFace>(entity, Kind::face);
}
MDLLoop* LoopRecord(const FRENTITYBASE& entity) {
  return As<MDLLoop>(entity, Kind::loop);
}
MDLCoEdge* CoEdgeRecord(const FRENTITYBASE& entity) {
  return As<MDLCoEdge>(entity, Kind::coedge);
}
MDLEdge* EdgeRecord(const FRENTITYBASE& entity) {
  return As<MDLEdge>(entity, Kind::edge);
}
MDLVertex* VertexRecord(const FRENTITYBASE& entity) {
  return As<MDLVertex>(entity, Kind::vertex);
}
MDLSurface* SurfaceRecord(const FRENTITYBASE& entity) {
  return As<MDLSurface>(entity, Kind::surface);
}
MDLCurve* CurveRecord(const FRENTITYBASE& entity) {
  return As<MDLCurve>(entity, Kind::curve);
}

bool HaveCommonEdge(const MDLFace* a, const MDLFace* b) {
  if (a->loopCount > b->loopCount) std::swap(a, b);  // a plate may have thousands
  for (const MDLLoop* loop = a->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start))
      if (coedge->partner[0] && coedge->partner[0]->loop->face == b) return true;
  return false;
}
