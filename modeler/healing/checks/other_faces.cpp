#include "modeler/healing/checks/other_faces.h"

#include <algorithm>

#include "modeler/faces/faces_near.h"
#include "modeler/healing/requests/face_groups.h"

namespace {

bool IsOnBorder(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST near;
  FacesNear(body, FRBox(point, point), near);
  return std::any_of(near.begin(), near.end(), [&](const MOD_FACE& face) { return face.isOnFace(point) != 0; });
}

}  // namespace

OtherFaces::OtherFaces(const GapSurroundings& gap) : m_body((*gap.gone.begin())->body) {
  for (const FaceGroup& sheet : gap.sheets)
    for (const FaceGroup& other : GroupsOf(sheet)) {
      m_others.push_back(other);
      m_points.push_back(MOD_FACE(other.front()).get_point_on_face());
      m_areas.push_back(AreaOf(other));
    }
}

double OtherFaces::LostArea() const {
  double lost = 0;
  for (std::size_t i = 0; i < m_others.size(); ++i) {
    const bool isLeft =
        std::any_of(m_others[i].begin(), m_others[i].end(), [](const MDLFace* face) { return face->live; });
    if (!isLeft && !IsOnBorder(m_body, m_points[i])) lost += m_areas[i];
  }
  return lost;
}
