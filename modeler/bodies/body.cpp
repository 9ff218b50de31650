#include "fr/modeler/body.h"

#include "fr/modeler/body_version.h"

#include "modeler/edits/edit.h"

namespace {

template <class Entity, class Record>
int AppendAll(const Order<Record>& order, MODENT_LIST& out) {
  const bool fresh = out.num_ents() == 0;
  for (Record* record : InOrder(order)) fresh ? out.push(Entity(record)) : out.add(Entity(record));
  return order.count;
}

}  // namespace

int MOD_BODY::all_faces(MODENT_LIST& out) const {
  const MDLBody* body = Live(*this);
  return body ? AppendAll<MOD_FACE>(body->faces, out) : 0;
}

int MOD_BODY::all_edges(MODENT_LIST& out) const {
  const MDLBody* body = Live(*this);
  return body ? AppendAll<MOD_EDGE>(body->edges, out) : 0;
}

int MOD_BODY::all_vertices(MODENT_LIST& out) const {
  const MDLBody* body = Live(*this);
  return body ? AppendAll<MOD_VERTEX>(body->vertices, out) : 0;
}

int MOD_BODY::num_faces() const {
  const MDLBody* body = Live(*this);
  return body ? body->faces.count : 0;
}

MOD_FACE MOD_BODY::face() const {
  const MDLBody* body = Live(*this);
  return MOD_FACE(body ? body->faces.first : nullptr);
}

void MOD_BODY::delete_body() {
  if (MDLBody* body = Live(*this)) KillBody(body);
}

long VersionOf(const MOD_BODY& body) {
  const MDLBody* const record = Live(body);
  return record ? record->version : 0;
}

int VersionOf(const MOD_LOOP& loop) {
  const MDLLoop* const record = Live(loop);
  return record ? record->edits : -1;
}

// ---- session calls that need nothing done

int MOD_BODY::fix_transf() {
  return Live(*this) != nullptr;
}

void MOD_BODY::AddReference() {}

// ---- flags

eFRDeleteFaceOption MOD_BODY::GetSuppressionOrderType() const {
  const MDLBody* body = Live(*this);
  return body ? body->suppressionOrder : eFRDeleteFaceOption::smartFirst;
}

void MOD_BODY::SetSuppressionOrderType(eFRDeleteFaceOption order) {
  if (MDLBody* body = Live(*this)) Touch(body), body->suppressionOrder = order;
}

int MOD_BODY::GetRemoveFaceFlag() const {
  const MDLBody* body = Live(*this);
  return body ? body->removeFaceFlag : 0;
}

void MOD_BODY::SetRemoveFaceFlag(int flag) {
  if (MDLBody* body = Live(*this)) Touch(body), body->removeFaceFlag = flag;
}

void MOD_BODY::SetMergedCaseFlag(int flag) {
  if (MDLBody* body = Live(*this)) Touch(body), body->mergedCaseFlag = flag;
}
