#include "fr/afr.h"
#include "fr/cfl.h"

namespace {

void Remove(AFR_Lin_List& from, const AFR_Lin_List& faces) {
  for (int i = 0; i < faces.num_entry(); ++i) from.remove(faces[i]);
}

}  // namespace

AFR_FILLET_DATA::AFR_FILLET_DATA(CflFeature* feature, const AFR_Lin_List& spring_faces1,
                                 const AFR_Lin_List& spring_faces2, const AFR_Lin_List& cross_faces)
    : feature(feature), spring_faces1(spring_faces1), spring_faces2(spring_faces2), cross_faces(cross_faces) {}

AFR_FILLET_DATA::~AFR_FILLET_DATA() = default;

const AFR_Lin_List* AFR_FILLET_DATA::other_side(const AFR_FACE* face) const {
  auto* entry = const_cast<AFR_FACE*>(face);
  if (spring_faces1.find(entry)) return &spring_faces2;
  if (spring_faces2.find(entry)) return &spring_faces1;
  return nullptr;
}

void AFR_FACE::set_cfl_feature_data(CflFeature* feature, const AFR_Lin_List& spring_faces1,
                                    const AFR_Lin_List& spring_faces2, const AFR_Lin_List& cross_faces) {
  if (feature) m_is_fillet = 1;
  m_fillet = std::make_unique<AFR_FILLET_DATA>(feature, spring_faces1, spring_faces2, cross_faces);
}

int AFR_FACE::get_num_parent_cflfeatures() const {
  const CflFeature* feature = m_is_fillet ? get_cfl_feature_data() : nullptr;
  return feature ? feature->GetParentFeatures().Count() : 0;
}

ANGLE_TYPE AFR_FACE::get_fillet_angle_type() const {
  const CflFeature* feature = m_is_fillet ? get_cfl_feature_data() : nullptr;
  const CflGeom* geometry = feature ? feature->GetGeom() : nullptr;
  switch (geometry ? geometry->GetAngleType() : CflAngleType::None) {
    case CflAngleType::Concave:
      return AFR_EDGE_NOT_CONVEX;
    case CflAngleType::Convex:
      return AFR_EDGE_CONVEX;
    default:
      return AFR_ANGLE_UNKNOWN;
  }
}

void AFR_FACE::get_spring_afr_faces1(AFR_Lin_List& faces) const {
  if (m_fillet) faces = m_fillet->spring_faces1;
}
void AFR_FACE::get_spring_afr_faces2(AFR_Lin_List& faces) const {
  if (m_fillet) faces = m_fillet->spring_faces2;
}
void AFR_FACE::get_cross_afr_faces(AFR_Lin_List& faces) const {
  if (m_fillet) faces = m_fillet->cross_faces;
}
void AFR_FACE::get_other_spring_facelist(AFR_FACE* face, AFR_Lin_List& faces) const {
  if (const AFR_Lin_List* beyond = m_fillet ? m_fillet->other_side(face) : nullptr) faces = *beyond;
}

void AFR_FACE::set_spring_face(const AFR_Lin_List& faces1, const AFR_Lin_List& faces2) {
  add_to_spring_faces1(faces1);
  add_to_spring_faces2(faces2);
}
void AFR_FACE::add_to_spring_faces1(AFR_FACE* face) {
  if (m_fillet) m_fillet->spring_faces1.add(face);
}
void AFR_FACE::add_to_spring_faces1(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->spring_faces1.add(faces);
}
void AFR_FACE::add_to_spring_faces2(AFR_FACE* face) {
  if (m_fillet) m_fillet->spring_faces2.add(face);
}
void AFR_FACE::add_to_spring_faces2(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->spring_faces2.add(faces);
}
void AFR_FACE::add_to_cross_faces(AFR_FACE* face) {
  if (m_fillet) m_fillet->cross_faces.add(face);
}
void AFR_FACE::add_to_cross_faces(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->cross_faces.add(faces);
}
void AFR_FACE::remove_from_spring_faces1(AFR_FACE* face) {
  if (m_fillet) m_fillet->spring_faces1.remove(face);
}
void AFR_FACE::remove_from_spring_faces1(const AFR_Lin_List& faces) {
  if (m_fillet) Remove(m_fillet->spring_faces1, faces);
}
void AFR_FACE::remove_from_spring_faces2(AFR_FACE* face) {
  if (m_fillet) m_fillet->spring_faces2.remove(face);
}
void AFR_FACE::remove_from_spring_faces2(const AFR_Lin_List& faces) {
  if (m_fillet) Remove(m_fillet->spring_faces2, faces);
}
void AFR_FACE::remove_from_cross_faces(AFR_FACE* face) {
  if (m_fillet) m_fillet->cross_faces.remove(face);
}
void AFR_FACE::remove_from_cross_faces(const AFR_Lin_List& faces) {
  if (m_fillet) Remove(m_fillet->cross_faces, faces);
}
