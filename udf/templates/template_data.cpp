/*
 * Keeps what a faceset template is made from: the body, its feature faces, the base faces around
 * them, the options and the host's numbers. The constructor derives the base faces from the
 * feature faces, whereas assignment takes them over. CopyData copies the body and carries faces
 * and numbers over to the copy by links between the two.
 */
#include "foundation/entity_lists.h"
#include "fr/topology.h"
#include "fr/udf/attributes.h"
#include "fr/udf/template.h"
#include "suppression/interface/feature_of_body.h"
#include "udf/faces/attributes.h"

UdfTemplateDataBase::~UdfTemplateDataBase() = default;

UdfTemplateDataBase& UdfTemplateDataBase::operator=(const UdfTemplateDataBase& other) {
  if (this != &other) SetFeatureName(other.GetFeatureName());
  return *this;
}

void UdfTemplateDataBase::SetFeatureName(const char* name) {
  // A null name changes nothing, so a name set earlier stays.
  if (!name) return;
  m_name = name;
  m_hasName = true;
}

UdfFacesetTemplateData::UdfFacesetTemplateData(const FRBODY& body, const AFREntList<FRFACE>& faces, const char* name,
                                               const UdfFacesetTemplateOptions& options, const UdfEntityMap& map)
    : m_basePart(body), m_featureFaces(faces), m_options(options), m_map(std::make_unique<UdfEntityMap>(map)) {
  SetFeatureName(name);
  FindBaseFaces();
}

UdfFacesetTemplateData::UdfFacesetTemplateData(const UdfFacesetTemplateData& other) : UdfTemplateDataBase(other) {
  *this = other;
}

UdfFacesetTemplateData& UdfFacesetTemplateData::operator=(const UdfFacesetTemplateData& other) {
  if (this == &other) return *this;
  UdfTemplateDataBase::operator=(other);
  m_basePart = other.m_basePart;
  m_featureFaces = other.m_featureFaces;
  m_baseFaces = other.m_baseFaces;
  m_options = other.m_options;
  // Each data object has a map of its own, so pairs added to one don't show in the other. A
  // missing map becomes an empty one.
  m_map = other.m_map ? std::make_unique<UdfEntityMap>(*other.m_map) : std::make_unique<UdfEntityMap>();
  return *this;
}

void UdfFacesetTemplateData::FindBaseFaces() {
  MODENT_LIST neighbours;
  FRFaceUtil::GetNeighbourFaces(EntitiesOf(m_featureFaces), neighbours);
  for (const MOD_ENT& face : neighbours) m_baseFaces.AddUnique(face);
}

int UdfFacesetTemplateData::IsValid() const {
  // The feature faces must belong to the body and hang together as one region.
  return AreFacesOf(m_basePart, m_featureFaces) && GetNumRegions(m_featureFaces) == 1;
}

UdfFacesetTemplateData* UdfFacesetTemplateData::CopyData() const {
  if (!m_map) return nullptr;
  // The links are the only tie from a copied face or edge to its source, so they are removed only
  // after the loop.
  const MOD_BODY copy = CopyBodyWithPartLinks(m_basePart);
  UdfEntityMap map;
  AFREntList<FRFACE> featureFaces;
  MODENT_LIST faces;
  copy.all_faces(faces);
  for (const MOD_FACE face : faces) {
    const FRFACE source = GetPartLinkFace(face);
    // The face lists name faces of the original body, so the source is looked up and not the copy.
    const bool isFeatureFace = m_featureFaces.Contains(source);
    if (!isFeatureFace && !m_baseFaces.Contains(source)) continue;

    AttachUdfFaceAttrib(face);
    if (isFeatureFace) featureFaces.Append(face);
    map.MakePair(m_map->GetId(source), face);
    MODENT_LIST edges;
    face.all_edges(edges);
    // An edge between two of these faces comes up twice, each time with the same number.
    for (const MOD_EDGE edge : edges) map.MakePair(m_map->GetId(GetPartLinkEdge(edge)), edge);
  }
  RemovePartLinks(copy);
  // Base faces aren't passed on, because the constructor finds them again on the copied body. The
  // caller owns the result.
  return new UdfFacesetTemplateData(copy, featureFaces, GetFeatureName(), m_options, map);
}

void UdfFacesetTemplateData::DeleteData() {
  MOD_BODY(m_basePart).delete_body();
}
