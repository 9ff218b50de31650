/*
 * Holds what is known of a recognized rib: its parameters, the edges of its outline and its groups
 * of faces and coedges. FRRibFeature copies its groups out of a RibInfo, while FRRibProfile keeps
 * raw pointers to its edges and a flag that tells whether it must delete them.
 */
#include "fr/ribs.h"
#include "ribs/rib_recognizer.h"

void FRRibParam::GetRibMidPlane(double point[3], double normal[3]) const {
  m_point.get(point);
  m_normal.get(normal);
}
void FRRibParam::SetRibMidPlane(const double point[3], const double normal[3]) {
  m_point = FRPosition(point);
  m_normal = FRVector(normal);
}

FRRibProfileEdge::FRRibProfileEdge(const FREDGE& edge, const FRFACE& support, const double* width)
    : m_edge(edge), m_support(support), m_width(width) {
  if (!support.isNULL()) m_supportPoint = MOD_FACE(support).get_point_on_face();
}
void FRRibProfileEdge::GetSupportPoint(double point[3]) const {
  m_supportPoint.get(point);
}
void FRRibProfileEdge::GetRibWidth(double width[3]) const {
  m_width.get(width);
}

FRRibProfile::FRRibProfile(const FRRibProfile& other)
    : m_sheet(other.m_sheet), m_edges(other.m_edges), m_openEdges(other.m_openEdges) {}
FRRibProfile& FRRibProfile::operator=(const FRRibProfile& other) {
  // Without this test DeleteEdges would free the very edges that are about to be copied.
  if (this == &other) return *this;
  DeleteEdges();
  m_sheet = other.m_sheet;
  m_edges = other.m_edges;
  // The ownership flag isn't copied, so the edges are shared and remain valid only as long as
  // their owner keeps them.
  m_openEdges = other.m_openEdges;
  return *this;
}
FRRibProfile::~FRRibProfile() {
  DeleteEdges();
}
void FRRibProfile::SetRibProfileEdgeList(const AFRList<FRRibProfileEdge*>& edges) {
  m_edges = edges;
  m_ownsEdges = true;
}
void FRRibProfile::DeleteEdges() {
  if (!m_ownsEdges) return;
  for (const FRRibProfileEdge* edge : m_edges) delete edge;
  // Clearing the flag makes a second call harmless, but m_edges still holds the old pointers until
  // it is replaced.
  m_ownsEdges = false;
}

FRRibFeature::FRRibFeature(const RibInfo* info) {
  if (!info) return;
  for (int side : {0, 1}) {
    m_endFaces[side] = info->endFaces[side];
    m_supportFaces[side] = info->supportFaces[side];
  }
  m_shellFaces = info->shellFaces;
  m_otherFaces = info->otherFaces;
  m_sharedFaces = info->sharedFaces;
  m_shellCoedges = info->shellCoedges;
  m_endCoedges = info->endCoedges;
  m_supportCoedges = info->supportCoedges;
  m_sharedCoedges = info->sharedCoedges;
}

AFREntList<FRFACE> FRRibFeature::GetRibEndFaces() const {
  Faces both = m_endFaces[0];
  // A face that belongs to both ends is listed once.
  both.AddUniqueList(m_endFaces[1]);
  return both;
}
AFREntList<FRFACE> FRRibFeature::GetRibSupportFaces() const {
  Faces both = m_supportFaces[0];
  both.AddUniqueList(m_supportFaces[1]);
  return both;
}
