#include "fr/topology.h"
#include "fr/udf/attributes.h"
#include "fr/udf/template.h"
#include "udf/faces/attributes.h"

UdfTemplateDataBase::~UdfTemplateDataBase() = default;

UdfTemplateDataBase& UdfTemplateDataBase::operator=(const UdfTemplateDataBase& other) {
  if (this != &other) SetFeatureName(other.GetFeatureName());
  return *this;
}

void UdfTemplateDataBase::SetFeatureName(const char* name) {
  if (!name) return;
  m_name = name;
  m_has_name = true;
}

UdfFacesetTemplateData::UdfFacesetTemplateData(const FRBODY& body, const AFREntList<FRFACE>& faces, const char* name,
                                               const UdfFacesetTemplateOptions& options, const UdfEntityMap& map)
    : m_base_part(body), m_feature_faces(faces), m_options(options), m_map(std::make_unique<UdfEntityMap>(map)) {
  SetFeatureName(name);
  FindBaseFaces();
}

UdfFacesetTemplateData::UdfFacesetTemplateData(const UdfFacesetTemplateData& other) : UdfTemplateDataBase(other) {
  *this = other;
}

UdfFacesetTemplateData& UdfFacesetTemplateData::operator=(const UdfFacesetTemplateData& other) {
  if (this == &other) return *this;
  UdfTemplateDataBase::operator=(other);
  m_base_part = other.m_base_part;
  m_feature_faces = other.m_feature_faces;
  m_base_faces = other.m_base_faces;
  m_options = other.m_options;
  m_map = other.m_map ? std::make_unique<UdfEntityMap>(*other.m_map) : std::make_unique<UdfEntityMap>();
  return *this;
}

void UdfFacesetTemplateData::FindBaseFaces() {
  MODENT_LIST faces, neighbours;
  FaceListToModentList(m_feature_faces, faces);
  FRFaceUtil::GetNeighbourFaces(faces, neighbours);
  for (const MOD_ENT& face : neighbours) m_base_faces.AddUnique(face);
}

int UdfFacesetTemplateData::IsValid() const {
  return GetNumRegions(m_feature_faces) == 1;
}

UdfFacesetTemplateData* UdfFacesetTemplateData::CopyData() const {
  if (!m_map) return nullptr;
  const MOD_BODY copy = CopyBodyWithPartLinks(m_base_part);
  UdfEntityMap map;
  AFREntList<FRFACE> feature_faces;
  MODENT_LIST faces;
  copy.all_faces(faces);
  for (const MOD_FACE face : faces) {
    const FRFACE source = GetPartLinkFace(face);
    const bool is_feature_face = m_feature_faces.Contains(source);
    if (!is_feature_face && !m_base_faces.Contains(source)) continue;

    AttachUdfFaceAttrib(face);
    if (is_feature_face) feature_faces.Append(face);
    map.MakePair(m_map->GetId(source), face);
    MODENT_LIST edges;
    face.all_edges(edges);
    for (const MOD_EDGE edge : edges) map.MakePair(m_map->GetId(GetPartLinkEdge(edge)), edge);
  }
  RemovePartLinks(copy);
  return new UdfFacesetTemplateData(copy, feature_faces, GetFeatureName(), m_options, map);
}

void UdfFacesetTemplateData::DeleteData() {
  MOD_BODY(m_base_part).delete_body();
}
