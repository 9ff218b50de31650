/*
 * Keeps a record for each edge, with its two faces, sample points and length, in a tree that owns
 * the records. Removing an edge blanks its record but leaves it in place, so that the points and
 * length survive.
 */
#include <utility>

#include "fr/cfl/feature.h"

// m_supportSide numbers the face of the edge's own coedge: side 0 swaps the faces, which puts it
// second, number 2; any other side leaves it first, number 1. The face points follow the swapped
// order.
CflEdgeFeature::CflEdgeFeature(const FREDGE& edge, int side) : m_edge(edge), m_supportSide(side == 0 ? 2 : 1) {
  const MOD_EDGE sharp(edge);
  const MOD_COEDGE own = sharp.coedge();
  m_faces[0] = own.owner_face();
  m_faces[1] = own.owner_face_partner();
  if (side == 0) std::swap(m_faces[0], m_faces[1]);
  m_point = sharp.mid_pos();
  for (int i : {0, 1}) m_facePoints[i] = MOD_FACE(m_faces[i]).get_point_on_face();
  m_length = sharp.length();
}

void CflEdgeFeature::Nullify() {
  m_edge = FREDGE();
  m_faces[0] = m_faces[1] = FRFACE();
}

void CflEdgeFeature::GetPoint(double point[3]) const {
  m_point.get(point);
}
void CflEdgeFeature::GetFacePoint1(double point[3]) const {
  m_facePoints[0].get(point);
}
void CflEdgeFeature::GetFacePoint2(double point[3]) const {
  m_facePoints[1].get(point);
}
void CflEdgeFeature::SetPoint(const double point[3]) {
  m_point = FRPosition(point);
}

// Copies each record, so that both trees can delete their own; null records are left out.
CflTreeData::CflTreeData(const CflTreeData* source) {
  if (!source) return;
  for (const CflEdgeFeature* record : source->m_edges)
    if (record) m_edges.Append(new CflEdgeFeature(*record));
}

// A throw while copying leaves this tree as it was; the old records go with `copy`.
CflTreeData& CflTreeData::operator=(const CflTreeData& source) {
  CflTreeData copy(source);
  std::swap(m_edges, copy.m_edges);
  return *this;
}

CflTreeData::~CflTreeData() {
  for (CflEdgeFeature* record : m_edges) delete record;
}

CflEdgeFeature* CflTreeData::GetEdgeFeature(const FREDGE& edge) const {
  for (CflEdgeFeature* record : m_edges)
    if (record && record->GetEdge() == edge) return record;
  return nullptr;
}

void CflTreeData::RemoveEdge(const FREDGE& edge) {
  if (CflEdgeFeature* record = GetEdgeFeature(edge)) record->Nullify();
}

// A removed edge still has its record and shows up as a null handle.
AFREntList<FREDGE> CflTreeData::GetEdgeList() const {
  AFREntList<FREDGE> edges;
  for (const CflEdgeFeature* record : m_edges)
    if (record) edges.Append(record->GetEdge());
  return edges;
}
