/*
 * Ties a feature to the shapes of its two ends and works out its axis, depth and fillets. The axis
 * comes first, as the depth is measured along it; without one there is no depth. Several measures
 * are tried in an order that the depth control decides. An object made from a feature or an id
 * owns what it points to, while a copy shares the pointers and frees nothing, so it must not
 * outlive the owner.
 */
#include "fr/afr/feature_shape.h"

#include <cstring>

#include "afr/results/axis_and_depth.h"
#include "afr/shapes/extract_shape.h"
#include "values/entries.h"

namespace {

char* NewText(const char* text) {
  constexpr std::size_t kLeast = 100;
  // At least 100 characters, all zero behind the text: an empty text gets 100, one of 120
  // characters gets 121. The caller frees it with delete[].
  const std::size_t size = std::max(std::strlen(text) + 1, kLeast);
  char* const copy = new char[size]();
  std::strcpy(copy, text);
  return copy;
}

}  // namespace

AFS::AFS(int id, SHAPE* shape1, SHAPE* shape2) : m_id(id) {
  TakeShape(0, shape1);
  TakeShape(1, shape2);
}

AFS::AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2)
    : AFS(feature ? feature->get_feature_id() : -1, shape1, shape2) {
  // The feature belongs to this object from here on and is deleted with it.
  m_feature = feature;
  init();
}

AFS::AFS(const AFS& other) {
  Share(other);
}

AFS& AFS::operator=(const AFS& other) {
  if (this == &other) return *this;
  Release();
  Share(other);
  return *this;
}

AFS::~AFS() {
  Release();
}

void AFS::Share(const AFS& other) {
  m_feature = other.m_feature;
  m_id = other.m_id;
  for (int end : {0, 1}) {
    m_shapes[end] = other.m_shapes[end];
    m_centroids[end] = other.m_centroids[end];
  }
  m_axis = other.m_axis;
  m_depth = other.m_depth;
  m_fillets = other.m_fillets;
  m_parameters = other.m_parameters;
  m_isCopy = true;
}

void AFS::Release() {
  // The owner frees these; a copy doing so too would delete them twice.
  if (m_isCopy) return;
  for (SHAPE* shape : m_shapes) delete shape;
  delete m_feature;
  CflDeleteFeatures(m_fillets);
}

void AFS::TakeShape(int end, SHAPE* shape) {
  m_shapes[end] = shape;
  if (shape) m_centroids[end] = shape->location;
}

void AFS::init() {
  // Axis and depth are told from both ends, so a feature that lacks one is left without them.
  if (!m_feature || !m_feature->fir_end_feaface() || !m_feature->sec_end_feaface()) return;
  if (afr_controls::m_bFilletedFeature) AddFilletFeatures();
  FRPosition onAxis;
  m_axis = FindFeatureAxis(*m_feature, onAxis);
  if (!(m_axis == FRNullVector)) MeasureDepth(onAxis);
}

void AFS::AddFilletFeatures() {
  AFREntList<FRFACE> seen;
  for (const FEA_FACE* list : {m_feature->fillet_face(), m_feature->created_face()}) {
    for (const FEA_FACE* face = list; face; face = face->next) {
      // A face can be in both lists, but its fillet must be taken only once.
      if (face->face.isNULL() || seen.Contains(face->face)) continue;
      const CflFeature* fillet = QueryCflFeatureFaceAttrib(FRFACE(face->face));
      if (!fillet) continue;
      // The object deletes its fillets, so it needs copies of its own and not those attached to
      // the faces.
      m_fillets.Append(fillet->Copy());
      seen.Append(face->face);
    }
  }
}

void AFS::re_init(const MOD_FACE& end1, const MOD_FACE& end2) {
  const MOD_FACE* const ends[] = {&end1, &end2};
  for (int end : {0, 1}) {
    // A null end keeps the shape that it has.
    if (ends[end]->isNULL()) continue;
    // In a copy the old shape still belongs to the owner.
    if (!m_isCopy) delete m_shapes[end];
    TakeShape(end, extract_shape(*ends[end]).release());
  }
  if (end1.isNULL() || end2.isNULL()) return;
  if (ComputeDepth() && std::abs(m_depth) >= FR_KERN_RESABS) return;
  // Where the usual measures yield nothing or almost 0, the start points of the two outlines are
  // compared along the first end's normal. Points at (0, 0, 0) and (3, 0, 5) with a normal along z
  // give 5.
  m_depth = std::abs((end1.loop().start().start_pos() - end2.loop().start().start_pos()) % end1.planar_normal());
}

int AFS::ComputeDepth() {
  return m_feature && !(m_axis == FRNullVector) && MeasureDepth(FRPosition());
}

/// The deepest extent, or the distance of the ends' middles, as the control says. A chain of holes
/// is only measured by its solid.
int AFS::MeasureDepth(const FRPosition& onAxis) {
  const bool takesDeepest = afr_controls::m_bMaxFeatureDepth != 0;
  const bool isHoleChain = m_feature->is_coax_hole() && m_feature->get_brkchain_id() == 0;
  // The borders are measured only when the pocket's parameters give no depth, and the solid only
  // after both have failed.
  if (!isHoleChain && takesDeepest && (MeasurePocketDepth(*m_feature, m_axis, m_depth) || SetDepthByMaxMinCondition()))
    return 1;
  if (!isHoleChain && !takesDeepest && SetDepthFromCentroidToCentroid()) return 1;
  // Without the control for the deepest extent the solid isn't measured, so a chain of holes then
  // gets no depth here.
  return takesDeepest && MeasureSolid(*m_feature, onAxis, m_axis, m_depth);
}

int AFS::SetDepthFromCentroidToCentroid() {
  if (!m_feature) return 0;
  const ConeDepth cone = MeasurePointedCone(*m_feature, m_axis, m_depth);
  // A cone with a tip settles it either way: having no second end, it would gain nothing from a
  // comparison of ends.
  if (cone != ConeDepth::noCone) return cone == ConeDepth::measured;
  MeasureBetweenCentroids(*m_feature, m_axis, m_depth);
  return m_depth != 0.0;
}

int AFS::SetDepthByMaxMinCondition() {
  if (!m_feature) return 0;
  const ConeDepth cone = MeasurePointedCone(*m_feature, m_axis, m_depth);
  if (cone != ConeDepth::noCone) return cone == ConeDepth::measured;
  // A depth of 0 counts as not measured, so that MeasureDepth goes on to the solid.
  return MeasureBetweenBorders(*m_feature, m_axis, m_depth) && m_depth != 0.0;
}

char* AFS::dump_param() const {
  return NewText("");
}

double AFS::Measure(int i) const {
  const SHAPE* shape = m_shapes[0];
  // Reads from the first end's shape; an index past its parameters gives 0. `i` counts from 0 and
  // must not be negative.
  return shape && i < static_cast<int>(shape->parameters.size()) ? shape->parameters[i].value : 0.0;
}

FEA_FACE* AFS::bottom_end_feaface() const {
  return m_feature ? m_feature->bottom_end_feaface() : nullptr;
}

FEA_FACE* AFS::top_end_feaface() const {
  return m_feature ? m_feature->top_end_feaface() : nullptr;
}

MOD_FACE AFS::bottom_end_feasldface() const {
  return SolidFace(bottom_end_feaface());
}

MOD_FACE AFS::top_end_feasldface() const {
  return SolidFace(top_end_feaface());
}

void AFS::openside_feasldfaces(MODENT_LIST& faces) const {
  if (!m_feature) return;
  AFR_Lin_List openSides;
  m_feature->openside_feafaces(openSides);
  for (const FEA_FACE* side : EntriesOf<FEA_FACE>(openSides)) {
    const MOD_FACE face = SolidFace(side);
    // Sides without a face on the solid are left out, so there may be fewer faces than open sides.
    if (!face.isNULL()) faces.push(face);
  }
}
