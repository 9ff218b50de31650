/*
 * Stores and reads what is known of an edge in records that hang on the edge as an attribute.
 * Building a view finds or attaches that attribute; each access then looks up the record by coedge
 * and picks the view's own side in it. Middle frames and smoothness are worked out on first
 * request and kept. Views hold plain pointers to the attribute, so none made before CflDropCaches
 * may be used after it.
 */
#include <algorithm>

#include "cfl/cache/local_geometry.h"
#include "cfl/interface/attribute_types.h"
#include "fr/cfl/controls.h"

namespace {

// The operator * is the cross product and % the dot product. From x to y about z gives plus a
// quarter turn, about -z minus a quarter turn; parallel vectors have no cross product and keep the
// unsigned angle.
double SignedAngle(const FRVector& from, const FRVector& to, const FRVector& about) {
  double angle = 0;
  from.angle(to, angle);
  return (from * to) % about < 0 ? -angle : angle;
}

template <class Attribute>
Attribute* FindOrMake(const MOD_ENT& entity, AttributeType<Attribute>& type) {
  Attribute* const found = type.Find(entity);
  return found ? found : type.Attach(entity);
}

}  // namespace

// ---- the record of an edge

const CflEdgePointFrame& CflCoedgeData::Middle(int side) {
  if (!sides[side].middle.computed) CflEvalMidPointFrame(sides[side].coedge, sides[side].middle);
  return sides[side].middle;
}

double CflCoedgeData::GetMidAngle() {
  // Swapping the sides reverses both the cross product and the tangent, so the sign doesn't depend
  // on which coedge was asked for first.
  return SignedAngle(Middle(0).normal, Middle(1).normal, Middle(0).tangent);
}

// The two coedges run against each other: one starts where the other ends.

double CflCoedgeData::GetStartAngle() const {
  return SignedAngle(sides[0].coedge.start_norm(), sides[1].coedge.end_norm(), sides[0].coedge.start_dir());
}

double CflCoedgeData::GetEndAngle() const {
  return SignedAngle(sides[0].coedge.end_norm(), sides[1].coedge.start_norm(), sides[0].coedge.end_dir());
}

int CflCoedgeData::IsSmooth() {
  if (smooth == -1) {
    const FRUnitVector &here = Middle(0).normal, &there = Middle(1).normal;
    // The dot product is needed because normals that point in opposite directions have a cross
    // product of zero length too.
    smooth = (here * there).len() < CflGlobals::GetTangentTol() && here % there > 0;
  }
  return smooth;
}

CflCoedgeData* CflEdgeAttrib::GetCoedgeData(const MOD_COEDGE& coedge) {
  for (const auto& record : m_records)
    if (record->sides[0].coedge == coedge || record->sides[1].coedge == coedge) return record.get();
  // Either coedge of a pair finds the same record, so marks set from one side are visible from the
  // other. Records are allocated one by one, so pointers already handed out stay valid when the
  // vector grows.
  m_records.push_back(std::make_unique<CflCoedgeData>());
  m_records.back()->sides[0].coedge = coedge;
  m_records.back()->sides[1].coedge = coedge.partner();
  return m_records.back().get();
}

// ---- views

CflCoedge::CflCoedge(const MOD_COEDGE& coedge)
    : m_coedge(coedge), m_cache(FindOrMake(coedge.edge(), g_cflEdgeAttribType)) {}

CflFace::CflFace(const MOD_FACE& face) : m_face(face), m_cache(FindOrMake(face, g_cflFaceAttribType)) {}

void CflDropCaches() {
  g_cflFaceAttribType.DeleteAttributes();
  g_cflEdgeAttribType.DeleteAttributes();
}

CflFace CflCoedge::OwnerFace() const {
  return m_coedge.owner_face();
}

int CflCoedge::IsInList(const CflCoedgeList& list) const {
  return std::find(list.begin(), list.end(), *this) != list.end();
}

CflCoedgeData::Side* CflCoedge::OwnSide() const {
  CflCoedgeData* record = Record();
  return record ? &record->sides[OwnIndex(*record)] : nullptr;
}

void CflCoedge::SetCoedgeType(CflCoedgeType type) const {
  if (CflCoedgeData::Side* side = OwnSide()) side->type = type;
}

void CflCoedge::SetBothSides(CflCoedgeType type) const {
  if (CflCoedgeData* record = Record()) record->sides[0].type = record->sides[1].type = type;
}

int CflCoedge::IsEitherSideType1() const {
  const CflCoedgeData* record = Record();
  return record &&
         (record->sides[0].type == CflCoedgeType::Support1 || record->sides[1].type == CflCoedgeType::Support1);
}

void CflCoedge::SetEdgeMark(int mark) const {
  if (CflCoedgeData* record = Record()) record->edgeMark = mark;
}

void CflCoedge::SetEdgeFlag(int flag) const {
  if (CflCoedgeData* record = Record()) record->edgeFlag = flag;
}

void CflCoedge::SetSideValue(double value) const {
  if (CflCoedgeData::Side* side = OwnSide()) side->value = value;
}

const CflEdgePointFrame* CflCoedge::GetData() const {
  CflCoedgeData* record = Record();
  return record ? &record->Middle(OwnIndex(*record)) : nullptr;
}

CflEdgePointFrame CflCoedge::GetPointFrameAt(double parameter) const {
  CflEdgePointFrame frame;
  CflEvalEdgePointFrame(m_coedge, parameter, frame);
  return frame;
}

int CflCoedge::GetClosestPoint(const FRPosition& position, FRPosition& closest) const {
  m_coedge.edge().getClosestPointOn(position, closest);
  return 1;
}
