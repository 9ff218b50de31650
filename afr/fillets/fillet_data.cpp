/*
 * Keeps the faces that a fillet face joins in three lists, two for its sides and one for the faces
 * across its ends, along with the link back from those faces. A listed face holds the fillet in
 * m_joiningFillets as long as at least one list has it; add and remove keep both ends in step, so
 * the lists must be changed through them. The methods of AFR_FACE pass on to these data. Without
 * data, the getters leave their argument as it was and the changes do nothing.
 */
#include "fr/afr.h"
#include "fr/cfl.h"
#include "values/entries.h"

namespace {

// Lets the variants for a single face share the path of those for lists, with their check for
// null.
AFR_Lin_List Only(AFR_FACE* face) {
  AFR_Lin_List list;
  list.push(face);
  return list;
}

}  // namespace

AFR_FILLET_DATA::AFR_FILLET_DATA(AFR_FACE* fillet, CflFeature* feature, const AFR_Lin_List& springFaces1,
                                 const AFR_Lin_List& springFaces2, const AFR_Lin_List& crossFaces)
    : m_fillet(fillet), m_feature(feature) {
  add(spring1, springFaces1);
  add(spring2, springFaces2);
  add(cross, crossFaces);
}

AFR_FILLET_DATA::~AFR_FILLET_DATA() {
  // Goes through remove so that the faces lose their link to a fillet that is ending. It gets a
  // copy, because it takes entries out of the list that it would otherwise be walking.
  for (List list : {spring1, spring2, cross}) remove(list, AFR_Lin_List(m_faces[list]));
}

void AFR_FILLET_DATA::add(List list, const AFR_Lin_List& faces) {
  for (AFR_FACE* face : EntriesOf<AFR_FACE>(faces)) {
    // The link back is made only when the list takes the face.
    if (face && m_faces[list].add(face)) face->m_joiningFillets.insert(m_fillet);
  }
}

void AFR_FILLET_DATA::remove(List list, const AFR_Lin_List& faces) {
  for (AFR_FACE* face : EntriesOf<AFR_FACE>(faces)) {
    const bool wasThere = face && m_faces[list].remove(face);
    // Looked up after the removal, in all three lists. A face in spring1 and cross that leaves
    // cross keeps its link, and loses it when it leaves spring1 too.
    const bool isElsewhere = m_faces[spring1].find(face) || m_faces[spring2].find(face) || m_faces[cross].find(face);
    if (wasThere && !isElsewhere) face->m_joiningFillets.erase(m_fillet);
  }
}

const AFR_Lin_List* AFR_FILLET_DATA::other_side(const AFR_FACE* face) const {
  auto* entry = const_cast<AFR_FACE*>(face);
  // A face on both sides is answered with the second list, as the first is searched first. Cross
  // faces have no other side and give null.
  if (m_faces[spring1].find(entry)) return &m_faces[spring2];
  if (m_faces[spring2].find(entry)) return &m_faces[spring1];
  return nullptr;
}

void AFR_FACE::set_cfl_feature_data(CflFeature* feature, const AFR_Lin_List& springFaces1,
                                    const AFR_Lin_List& springFaces2, const AFR_Lin_List& crossFaces) {
  // Without a feature the flag keeps its value, but the data are still replaced.
  if (feature) m_isFillet = 1;
  // An assignment alone would build the new data first and then destroy the old, whose destructor
  // would erase this fillet from the faces that both of them list.
  m_fillet.reset();  // before the new data, which enter the same faces
  m_fillet = std::make_unique<AFR_FILLET_DATA>(this, feature, springFaces1, springFaces2, crossFaces);
}

int AFR_FACE::get_num_parent_cflfeatures() const {
  const CflFeature* feature = m_isFillet ? get_cfl_feature_data() : nullptr;
  return feature ? feature->GetParentFeatures().Count() : 0;
}

ANGLE_TYPE AFR_FACE::get_fillet_angle_type() const {
  const CflFeature* feature = m_isFillet ? get_cfl_feature_data() : nullptr;
  const CflGeom* geometry = feature ? feature->GetGeom() : nullptr;
  // A face that is no fillet, a missing feature and missing geometry all come out as None, and so
  // as unknown.
  switch (geometry ? geometry->GetAngleType() : CflAngleType::None) {
    case CflAngleType::Concave:
      return AFR_EDGE_NOT_CONVEX;
    case CflAngleType::Convex:
      return AFR_EDGE_CONVEX;
    default:
      return AFR_ANGLE_UNKNOWN;
  }
}

void AFR_FACE::get_other_spring_facelist(AFR_FACE* face, AFR_Lin_List& faces) const {
  // When the face is on neither side, the caller's list isn't cleared, so old entries in it would
  // look like an answer.
  if (const AFR_Lin_List* beyond = m_fillet ? m_fillet->other_side(face) : nullptr) faces = *beyond;
}

// Adds to the lists that are there; earlier entries stay.
void AFR_FACE::set_spring_face(const AFR_Lin_List& faces1, const AFR_Lin_List& faces2) {
  add_to_spring_faces1(faces1);
  add_to_spring_faces2(faces2);
}

void AFR_FACE::set_cross_face(const AFR_Lin_List& faces) {
  add_to_cross_faces(faces);
}

void AFR_FACE::get_spring_afr_faces1(AFR_Lin_List& faces) const {
  if (m_fillet) faces = m_fillet->faces(AFR_FILLET_DATA::spring1);
}
void AFR_FACE::add_to_spring_faces1(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->add(AFR_FILLET_DATA::spring1, faces);
}
void AFR_FACE::add_to_spring_faces1(AFR_FACE* face) {
  add_to_spring_faces1(Only(face));
}
// Emptying the lists doesn't end the fillet: the flag and the feature stay as they are.
void AFR_FACE::remove_from_spring_faces1(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->remove(AFR_FILLET_DATA::spring1, faces);
}
void AFR_FACE::remove_from_spring_faces1(AFR_FACE* face) {
  remove_from_spring_faces1(Only(face));
}

void AFR_FACE::get_spring_afr_faces2(AFR_Lin_List& faces) const {
  if (m_fillet) faces = m_fillet->faces(AFR_FILLET_DATA::spring2);
}
void AFR_FACE::add_to_spring_faces2(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->add(AFR_FILLET_DATA::spring2, faces);
}
void AFR_FACE::add_to_spring_faces2(AFR_FACE* face) {
  add_to_spring_faces2(Only(face));
}
void AFR_FACE::remove_from_spring_faces2(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->remove(AFR_FILLET_DATA::spring2, faces);
}
void AFR_FACE::remove_from_spring_faces2(AFR_FACE* face) {
  remove_from_spring_faces2(Only(face));
}

void AFR_FACE::get_cross_afr_faces(AFR_Lin_List& faces) const {
  if (m_fillet) faces = m_fillet->faces(AFR_FILLET_DATA::cross);
}
// Cross faces get the same link back as the sides, so m_joiningFillets alone doesn't tell in which
// list a face is.
void AFR_FACE::add_to_cross_faces(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->add(AFR_FILLET_DATA::cross, faces);
}
void AFR_FACE::add_to_cross_faces(AFR_FACE* face) {
  add_to_cross_faces(Only(face));
}
void AFR_FACE::remove_from_cross_faces(const AFR_Lin_List& faces) {
  if (m_fillet) m_fillet->remove(AFR_FILLET_DATA::cross, faces);
}
void AFR_FACE::remove_from_cross_faces(AFR_FACE* face) {
  remove_from_cross_faces(Only(face));
}
