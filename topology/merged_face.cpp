#include "fr/topology/merged_face.h"

#include "foundation/delete_all.h"
#include "fr/topology/sheet_util.h"
#include "topology/attribute_type.h"
#include "topology/coedges.h"

namespace {

/// Leads from a face to its merged face.
class FRMergedFaceAttrib : public MOD_ATTRIB {
 public:
  FRMergedFaceAttrib(const MOD_ENT& face, const MOD_ATTRIB_DEF& type) : MOD_ATTRIB(face, type) {}

  FRMergedFace* merged_face = nullptr;
};

AttributeType<FRMergedFaceAttrib> merged_face_type("FRMERGED_FACE_ATTRIBUTE");

/// The face and all that continue it, each compared with the neighbour that led to it.
AFREntList<FRFACE> CollectSimilarFaces(const MOD_FACE& face) {
  AFREntList<FRFACE> group;
  if (!face.isNULL()) group.Append(face);
  for (int i = 0; i < group.Count(); ++i) {
    const MOD_FACE member = group[i];
    MODENT_LIST across;  // a piece may lie inside another one
    member.get_adjacent_faces(across);
    for (const MOD_FACE next : across) {
      if (!group.Contains(next) && member.geometry_is_same2(next)) group.Append(next);
    }
  }
  return group;
}

/// One sheet over all faces; null when they don't make one.
MOD_BODY SheetOver(const AFREntList<FRFACE>& faces) {
  MODENT_LIST pieces;
  for (const MOD_FACE face : faces) {
    const FRBox box = face.get_box();
    pieces.push(face.make_sheet(&box));
  }
  MOD_BODY sheet;
  mil_modeler->StitchBodies(pieces, sheet, 0);
  const int simplified = FRSimplifyTopology::SimplifySheetBody(sheet);
  for (MOD_BODY piece : pieces) {
    if (piece != sheet) piece.delete_body();
  }
  if (!simplified) sheet.delete_body();
  return simplified ? sheet : MOD_BODY();
}

}  // namespace

FRMergedFace::FRMergedFace(const MOD_FACE& face) : m_faces(CollectSimilarFaces(face)) {
  if (!merged_face_type.IsDefined()) return;
  for (const FRFACE& member : m_faces) {
    FRMergedFaceAttrib* const known = merged_face_type.Find(member);
    (known ? known : merged_face_type.Attach(member))->merged_face = this;
  }
}

FRMergedFace& FRMergedFace::operator=(const FRMergedFace& other) {
  if (this == &other) return *this;
  Forget();
  m_faces = other.m_faces;
  return *this;
}

FRMergedFace::~FRMergedFace() {
  Forget();
}

void FRMergedFace::Forget() {
  for (const FRFACE& member : m_faces) {
    FRMergedFaceAttrib* const known = merged_face_type.Find(member);
    if (known && known->merged_face == this) delete known;
  }
  m_faces.Clear();
  m_edges.Clear();
  m_mergedFace = FRFACE();
  m_sheet.delete_body();
}

FRFACE FRMergedFace::GetMergedFace() {
  if (m_sheet.isNULL()) CreateMergedFRFace();
  return m_mergedFace;
}

void FRMergedFace::CreateMergedFRFace() {
  m_sheet = SheetOver(m_faces);
  if (m_sheet.isNULL()) return;
  m_mergedFace = m_sheet.GetFirstFace();

  AFREntList<FREDGE> ownEdges;
  for (const MOD_FACE member : m_faces) {
    MODENT_LIST edges;
    member.all_edges(edges);
    for (const MOD_EDGE own : edges) ownEdges.AddUnique(own);
  }
  MODENT_LIST outline;
  MOD_FACE(m_mergedFace).all_edges(outline);
  for (const MOD_EDGE merged : outline) {
    const FRPosition middle = merged.mid_pos();
    const auto below =
        std::find_if(ownEdges.begin(), ownEdges.end(), [&](const MOD_EDGE& edge) { return edge.is_on_edge(middle); });
    m_edges[merged] = below == ownEdges.end() ? FREDGE() : *below;
  }
}

void FRMergedFace::GetConstituentFaces(AFREntList<FRFACE>& faces) const {
  faces.AddList(m_faces);
}

void FRMergedFace::GetExternalEdges(AFREntList<FREDGE>& edges) {
  GetMergedFace();
  for (const auto& [merged, own] : m_edges) edges.Append(own);
}

void FRMergedFace::GetAdjacentFaces(AFREntList<FRFACE>& faces) const {
  for (const MOD_FACE member : m_faces) {
    for (const MOD_FACE across : FacesAcrossOutline(member)) faces.Append(across);
  }
}

void FRMergedFace::GetAdjacentMergedFaces(AFRList<FRMergedFace*>& merged) const {
  AFREntList<FRFACE> adjacent;
  AFRList<FRMergedFace*> around;
  GetAdjacentFaces(adjacent);
  GetMergedFaces(adjacent, around);
  merged.AddList(around);
}

void InitializeFRMergedFaceSession(const MOD_ENT& entity) {
  merged_face_type.Define(entity);
}

void TerminateFRMergedFaceSession() {
  merged_face_type.Remove();
}

FRMergedFace* GetCreatedMergedFace(const FRFACE& face) {
  const FRMergedFaceAttrib* const known = merged_face_type.Find(face);
  return known ? known->merged_face : nullptr;
}

FRMergedFace* CreateMergedFace(const FRFACE& face) {
  FRMergedFace* const known = GetCreatedMergedFace(face);
  return known ? known : new FRMergedFace(MOD_FACE(face));
}

void GetMergedFaces(const AFREntList<FRFACE>& faces, AFRList<FRMergedFace*>& merged) {
  for (const FRFACE& face : faces) merged.AddUnique(CreateMergedFace(face));
}

void GetRepresentativeFaces(const AFRList<FRMergedFace*>& merged, AFREntList<FRFACE>& faces) {
  for (const FRMergedFace* group : merged) {
    AFREntList<FRFACE> members;
    if (group) group->GetConstituentFaces(members);
    if (members.Count()) faces.Append(members[0]);
  }
}

void GetConstituentFaces(const AFRList<FRMergedFace*>& merged, AFREntList<FRFACE>& faces) {
  for (const FRMergedFace* group : merged) {
    AFREntList<FRFACE> members;
    if (group) group->GetConstituentFaces(members);
    faces.AddUniqueList(members);
  }
}

void DeleteMergedFaces(AFRList<FRMergedFace*>& merged) {
  DeleteAll(merged);
}
