/*
 * Keeps the faces and coedges of a feature together with the faces across its borders.
 * Construction derives those neighbours, the body and the sample points of each side. After the
 * model has changed, Update drops what is gone and adds neighbours again from the surviving
 * coedges, while UpdateSupportFaces finds a lost support face by the point stored for its side.
 */
#include <algorithm>

#include "cfl/cache/outer_loop_coedges.h"
#include "fr/cfl/feature.h"

namespace {

void AddFacesAcross(const AFREntList<FRCOEDGE>& coedges, AFREntList<FRFACE>& faces) {
  for (const FRCOEDGE& coedge : coedges) faces.AddUnique(MOD_COEDGE(coedge).partner().owner_face());
}

template <class Entity, class Test>
void KeepIf(AFREntList<Entity>& list, const Test& isKept) {
  AFREntList<Entity> kept;
  for (const Entity& entity : list)
    if (isKept(entity)) kept.Append(entity);
  if (kept.Count() != list.Count()) list = kept;
}

void DropDeleted(AFREntList<FRFACE>& faces) {
  KeepIf(faces, [](const FRFACE& face) { return face.is_live() != 0; });
}

// The box test comes first because it is much cheaper than the test on the face.
bool Holds(const MOD_FACE& face, const FRPosition& point) {
  return face.get_box() >> point && face.isOnFace(point, 0) == 1;
}

// Null when no face of the body holds the point.
FRFACE FaceAt(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces)
    if (Holds(face, point)) return face;
  return {};
}

}  // namespace

// Relies on Support1 to Support5 being consecutive in the enumeration.
int IsCflSupportCoedgeType(CflCoedgeType type) {
  return type >= CflCoedgeType::Support1 && type <= CflCoedgeType::Support5;
}

int IsCflRelationSupportType(CflCoedgeType type) {
  return type == CflCoedgeType::Support1 || type == CflCoedgeType::Support3 || type == CflCoedgeType::Support4;
}

CflFeatureData::CflFeatureData(const AFREntList<FRFACE>& faces, const AFREntList<FRCOEDGE>& springCoedges1,
                               const AFREntList<FRCOEDGE>& springCoedges2, const AFREntList<FRCOEDGE>& crossCoedges,
                               const AFREntList<FRCOEDGE>& mitterCoedges)
    : m_faces(faces), m_crossCoedges(crossCoedges), m_mitterCoedges(mitterCoedges) {
  m_sides[0].coedges = springCoedges1;
  m_sides[1].coedges = springCoedges2;
  // Without a face there is no body to look up: the coedges are kept, but neighbours and points
  // are not derived.
  if (m_faces.Count() == 0) return;
  for (Side& side : m_sides) AddFacesAcross(side.coedges, side.faces);
  AddFacesAcross(m_crossCoedges, m_crossFaces);
  AddFacesAcross(m_mitterCoedges, m_mitterFaces);
  FindBodyAndPoints();
}

CflFeatureData::CflFeatureData(const CflFeatureData* source) {
  if (!source) return;
  *this = *source;
  // Body and points are derived anew and not taken from the source, so a copy without faces has
  // none of them.
  m_body = FRBODY();
  m_interacting = source->IsInteracting();
  m_dangling = source->IsDangling();
  for (Side& side : m_sides) {
    side.springMiddle = Side().springMiddle;
    side.supportPoint = Side().supportPoint;
  }
  if (m_faces.Count() != 0) FindBodyAndPoints();
}

// Needs at least one face. A side without faces or coedges keeps the point it had.
void CflFeatureData::FindBodyAndPoints() {
  m_body = MOD_FACE(m_faces[0]).body();
  for (Side& side : m_sides) {
    if (side.faces.Count() != 0) side.supportPoint = MOD_FACE(side.faces[0]).get_point_on_face();
    if (side.coedges.Count() != 0) side.springMiddle = MOD_COEDGE(side.coedges[0]).mid_pos();
  }
}

void CflFeatureData::GetMidPtsOfSpringCoedges(double middle1[3], double middle2[3]) const {
  m_sides[0].springMiddle.get(middle1);
  m_sides[1].springMiddle.get(middle2);
}

// One side of another type is enough: Support1 with Support4 is no cliff, Support1 with Support3
// is.
int CflFeatureData::IsCliff() const {
  return std::any_of(std::begin(m_sides), std::end(m_sides), [](const Side& side) {
    return side.type != CflCoedgeType::Support1 && side.type != CflCoedgeType::Support4;
  });
}

// Mitter faces are never dropped: a chain still has to know them when they are gone.
void CflFeatureData::Update() {
  for (AFREntList<FRFACE>* faces : {&m_faces, &m_sides[0].faces, &m_sides[1].faces, &m_crossFaces}) DropDeleted(*faces);

  MODENT_LIST outline;
  // Only faces that are still live may be asked for their loops, hence the dropping before.
  // Coedges that have left the outer loops are then removed, so that no neighbour is looked up
  // across them.
  for (const FRFACE& face : m_faces) CflGetOuterLoopCoedges(face, outline);
  for (AFREntList<FRCOEDGE>* coedges : {&m_sides[0].coedges, &m_sides[1].coedges, &m_crossCoedges, &m_mitterCoedges})
    KeepIf(*coedges, [&](const FRCOEDGE& coedge) { return outline.find(coedge) != 0; });

  for (Side& side : m_sides) AddFacesAcross(side.coedges, side.faces);
  AddFacesAcross(m_crossCoedges, m_crossFaces);
  AddFacesAcross(m_mitterCoedges, m_mitterFaces);
}

void CflFeatureData::UpdateSupportFaces() {
  for (Side& side : m_sides) {
    DropDeleted(side.faces);
    const auto holdsPoint = [&](const FRFACE& face) { return Holds(face, side.supportPoint); };
    // If a listed face still holds the stored point, the side is complete. Otherwise the whole
    // body is searched for the face that now lies there, and a null result adds nothing.
    if (std::any_of(side.faces.begin(), side.faces.end(), holdsPoint)) continue;
    const FRFACE support = FaceAt(m_body, side.supportPoint);
    if (support.data()) side.faces.AddUnique(support);
  }
}
