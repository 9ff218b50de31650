#include "fr/ribs.h"
#include "ribs/rib_recognizer.h"

void FRRibParam::GetRibMidPlane(double point[3], double normal[3]) const {
  std::copy_n(m_point, 3, point);
  std::copy_n(m_normal, 3, normal);
}
void FRRibParam::SetRibMidPlane(const double point[3], const double normal[3]) {
  std::copy_n(point, 3, m_point);
  std::copy_n(normal, 3, m_normal);
}

FRRibProfileEdge::FRRibProfileEdge(const FREDGE& edge, const FRFACE& support, const double* width)
    : m_edge(edge), m_support(support) {
  if (!support.isNULL()) MOD_FACE(support).get_point_on_face().get(m_support_point);
  if (width) std::copy_n(width, 3, m_width);
}
void FRRibProfileEdge::GetSupportPoint(double point[3]) const {
  std::copy_n(m_support_point, 3, point);
}
void FRRibProfileEdge::GetRibWidth(double width[3]) const {
  std::copy_n(m_width, 3, width);
}

FRRibProfile::FRRibProfile(const FRRibProfile& other)
    : m_sheet(other.m_sheet), m_edges(other.m_edges), m_open_edges(other.m_open_edges) {}
FRRibProfile& FRRibProfile::operator=(const FRRibProfile& other) {
  if (this == &other) return *this;
  DeleteEdges();
  m_sheet = other.m_sheet;
  m_edges = other.m_edges;
  m_open_edges = other.m_open_edges;
  return *this;
}
FRRibProfile::~FRRibProfile() {
  DeleteEdges();
}
void FRRibProfile::SetRibProfileEdgeList(const AFRList<FRRibProfileEdge*>& edges) {
  m_edges = edges;
  m_owns_edges = true;
}
void FRRibProfile::DeleteEdges() {
  if (!m_owns_edges) return;
  for (const FRRibProfileEdge* edge : m_edges) delete edge;
  m_owns_edges = false;
}

FRRibFeature::FRRibFeature(const RibInfo* info)
    : m_shell_faces(info->shell_faces),
      m_end_faces{info->end_faces[0], info->end_faces[1]},
      m_support_faces{info->support_faces[0], info->support_faces[1]},
      m_other_faces(info->other_faces),
      m_shared_faces(info->shared_faces),
      m_shell_coedges(info->shell_coedges),
      m_end_coedges(info->end_coedges),
      m_support_coedges(info->support_coedges),
      m_shared_coedges(info->shared_coedges) {}

AFREntList<FRFACE> FRRibFeature::GetRibEndFaces() const {
  Faces both = m_end_faces[0];
  both.AddUniqueList(m_end_faces[1]);
  return both;
}
AFREntList<FRFACE> FRRibFeature::GetRibSupportFaces() const {
  Faces both = m_support_faces[0];
  both.AddUniqueList(m_support_faces[1]);
  return both;
}
