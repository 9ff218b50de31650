#include <unordered_map>

#include "fr/modeler/body.h"
#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

/// Moved geometry, each object once: faces that share a surface go on sharing it.
class MovedGeometry {
 public:
  MovedGeometry(const MDLBody* body, const gp_Trsf& trsf) {
    for (const MDLEdge* edge : InOrder(body->edges)) Add(edge->curve.get(), trsf);
    for (const MDLFace* face : InOrder(body->faces)) Add(face->surface.get(), trsf);
  }

  template <class Record>
  void PutInto(Record* record) const {
    if (!record) return;
    Touch(record);
    record->geom = static_cast<decltype(record->geom.get())>(m_moved.at(record->geom.get()).get());
    record->samples.reset();
  }

 private:
  template <class Record>
  void Add(const Record* record, const gp_Trsf& trsf) {
    if (!record) return;
    Handle(Geom_Geometry)& moved = m_moved[record->geom.get()];
    if (moved.IsNull()) moved = record->geom->Transformed(trsf);
  }

  std::unordered_map<const Geom_Geometry*, Handle(Geom_Geometry)> m_moved;
};

}  // namespace

MOD_BODY MOD_BODY::copy() const {
  const MDLBody* source = Live(*this);
  if (!source) return {};
  const MOD_BODY body(NewBody());
  MDLBody* copy = body.data();
  CopyContents(source, copy);
  source->attributes.CopyTo(copy);
  copy->suppressionOrder = source->suppressionOrder;
  copy->removeFaceFlag = source->removeFaceFlag;
  copy->mergedCaseFlag = source->mergedCaseFlag;
  copy->refusals = source->refusals;
  return body;
}

int MOD_BODY::transform(const FRTransf& t) {
  MDLBody* body = Live(*this);
  if (!body) return 0;
  return Guarded([&] {
    const MovedGeometry moved(body, ToTrsf(t));  // all of it, before anything changes
    for (MDLVertex* vertex : InOrder(body->vertices)) {
      Touch(vertex);
      vertex->point *= t;
    }
    for (MDLEdge* edge : InOrder(body->edges)) {
      Touch(edge);
      moved.PutInto(edge->curve.get());
    }
    for (MDLFace* face : InOrder(body->faces)) {
      Touch(face);
      moved.PutInto(face->surface.get());
    }
    return 1;
  });
}

int MOD_BODY::alignToAxis(const FRPosition& point, const FRUnitVector& axis, FRTransf& toOrigin, FRTransf& toX) {
  if (!Live(*this) || axis.len() == 0) return 0;
  const FRTransf shift = GetTranslateTransf(FRPosition() - point);
  // An axis that looks back turns about z, as it has no plane in common with +x.
  const FRVector about = axis * FRXAxis;
  const FRTransf turn =
      GetRotateTransf(std::atan2(about.len(), axis % FRXAxis), about.len() < FR_RESNOR ? FRZAxis : about);
  if (!transform(shift * turn)) return 0;
  toOrigin = shift;
  toX = turn;
  return 1;
}

void MOD_BODY::reverse() {
  MDLBody* body = Live(*this);
  if (!body) return;
  for (MDLFace* face : InOrder(body->faces)) {
    Touch(face);
    face->along = !face->along;
    for (MDLLoop* loop = face->loops; loop; loop = loop->next) {
      Touch(loop);
      std::vector<MDLCoEdge*> ring;
      for (MDLCoEdge* coedge : Ring(loop->start)) ring.push_back(coedge);
      for (MDLCoEdge* coedge : ring) {
        Touch(coedge);
        std::swap(coedge->next, coedge->previous);
        coedge->along = !coedge->along;
      }
    }
  }
  for (MDLEdge* edge : InOrder(body->edges)) PairCoEdges(edge);
}
