/*
 * Keeps the faces of a feature in two chains, those it creates and those it shares with its
 * surroundings, and answers from them which faces close its ends. The end queries pick entries by
 * the subtype of the feature and the type that an entry carries, so both have to be set before.
 * init_solid_creation_info gives the entries their first marks for the solid and needs filled
 * chains as well. The chains own their entries; the feature also deletes its solid and its
 * interactions.
 */
#include "fr/afr/atomic_feature.h"

#include <algorithm>
#include <initializer_list>

#include "afr/adjacency.h"
#include "afr/features/confirmation.h"
#include "afr/features/open_side.h"

namespace {

using Types = std::initializer_list<AFR_FACE_TYPE>;

bool HasType(const FEA_FACE& face, Types types) {
  return std::find(types.begin(), types.end(), face.type) != types.end();
}

/// The face of these types that comes after `skipped` others.
FEA_FACE* Find(FEA_FACE* face, Types types, int skipped = 0) {
  // A face of another type leaves `skipped` alone, as the type is tested first: with 1 skipped,
  // the types simple, clue, clue give the third entry.
  for (; face; face = face->next)
    if (HasType(*face, types) && skipped-- == 0) return face;
  return nullptr;
}

int Count(FEA_FACE* face, Types types) {
  int count = 0;
  for (; face; face = face->next) count += HasType(*face, types);
  return count;
}

FEA_FACE* Find(FEA_FACE* entry, const MOD_FACE& face) {
  while (entry && !(entry->face == face)) entry = entry->next;
  return entry;
}

/// A feature between two ends alone has both in one role.
bool LiesBetweenTwoEnds(const ATOMIC_FORM_FEATURE& feature) {
  // Callers rely on there being exactly two entries when they take the second one without a test.
  return feature.num_sh_faces() == 2 && Count(feature.shared_face(), {AFR_FACE_END}) == 2;
}

MOD_FACE* PartFace(FEA_FACE* entry) {
  return entry ? &entry->face : nullptr;
}

}  // namespace

FEA_SOLID_INFO::~FEA_SOLID_INFO() {
  delete first_list;
  delete second_list;
}

ATOMIC_FORM_FEATURE::Chain::~Chain() {
  while (first) {
    FEA_FACE* const next = first->next;
    delete first;
    first = next;
  }
}

FEA_FACE* ATOMIC_FORM_FEATURE::Chain::Add(const MOD_FACE& face, const MOD_FACE& secondFace, AFR_FACE_TYPE type) {
  TakeOver(new FEA_FACE{face, secondFace, type});
  return last;
}

// Takes a single entry or a whole linked run and owns it from then on, so the entries must not
// belong to another chain. Walking to the end of the run keeps `last` and `count` right for the
// next one.
void ATOMIC_FORM_FEATURE::Chain::TakeOver(FEA_FACE* faces) {
  for (; faces; faces = faces->next) {
    (last ? last->next : first) = faces;
    last = faces;
    ++count;
  }
}

ATOMIC_FORM_FEATURE::ATOMIC_FORM_FEATURE(FEA_FACE* created, int, FEA_FACE* shared, int, FEA_TYPE type,
                                         FEA_SUB_TYPE subType, VOLUME_TYPE volume, int id)
    : m_type(type), m_subType(subType), m_volume(volume), m_id(id) {
  m_created.TakeOver(created);
  m_shared.TakeOver(shared);
}

ATOMIC_FORM_FEATURE::~ATOMIC_FORM_FEATURE() {
  m_solid.delete_body();
  while (m_interactions) {
    INTER_FEA* const next = m_interactions->next();
    delete m_interactions;
    m_interactions = next;
  }
}

// Mode 1 looks among the created faces, 2 among the shared ones and 0 in both, where a created
// entry wins. Another mode finds nothing.
FEA_FACE* ATOMIC_FORM_FEATURE::lookup(const MOD_FACE& face, int mode) const {
  FEA_FACE* found = nullptr;
  if (mode == 0 || mode == 1) found = Find(m_created.first, face);
  if (!found && (mode == 0 || mode == 2)) found = Find(m_shared.first, face);
  return found;
}

void ATOMIC_FORM_FEATURE::openside_feafaces(AFR_Lin_List& faces) const {
  for (FEA_FACE* face = m_shared.first; face; face = face->next)
    if (IsOpenSide(*face)) faces.add(face);
}

// A blind feature answers with its first clue, one that passes through with its through base;
// other subtypes give null. The pointer leads into an entry and lasts no longer than that.
MOD_FACE* ATOMIC_FORM_FEATURE::fir_end_face() const {
  if (m_subType == FEA_BLIND || m_subType == FEA_DOUBLE_BLIND) return PartFace(Find(m_created.first, {AFR_FACE_CLUE}));
  if (m_subType != FEA_THROUGH) return nullptr;
  if (LiesBetweenTwoEnds(*this)) return PartFace(m_shared.first);
  return PartFace(Find(m_shared.first, {AFR_FACE_THROUGH_BASE}));
}

MOD_FACE* ATOMIC_FORM_FEATURE::sec_end_face() const {
  if (m_subType == FEA_DOUBLE_BLIND) return PartFace(Find(m_created.first, {AFR_FACE_CLUE}, 1));
  if (m_subType != FEA_BLIND && m_subType != FEA_THROUGH) return nullptr;
  if (LiesBetweenTwoEnds(*this)) return PartFace(m_shared.first->next);
  // For a virtual feature choose_two_end_faces marks the far end as the second end, so the plain
  // type isn't looked for there.
  return PartFace(Find(m_shared.first, {IsVirtual(get_feature_type()) ? AFR_FACE_SECOND_END : AFR_FACE_END}));
}

FEA_FACE* ATOMIC_FORM_FEATURE::fir_end_feaface() const {
  FEA_FACE* found = nullptr;
  if (m_subType == FEA_BLIND || m_subType == FEA_DOUBLE_BLIND) {
    // These two may keep their base among the shared faces. If it was created instead, this search
    // fails and the fallback below finds it as a clue.
    const bool keepsBaseShared = m_type == FEA_VIRTUAL_SLOT || m_type == FEA_VIRTUAL_CORNER_SLOT;
    found = keepsBaseShared ? Find(m_shared.first, {AFR_FACE_SHARED_BASE}) : Find(m_created.first, {AFR_FACE_CLUE});
  } else if (m_subType == FEA_THROUGH) {
    found = LiesBetweenTwoEnds(*this) ? m_shared.first : Find(m_shared.first, {AFR_FACE_THROUGH_BASE});
  }
  if (!found) found = Find(m_created.first, {AFR_FACE_CLUE});
  return found ? found : Find(m_shared.first, {AFR_FACE_THROUGH_BASE});
}

FEA_FACE* ATOMIC_FORM_FEATURE::sec_end_feaface() const {
  if (m_subType == FEA_DOUBLE_BLIND) return Find(m_created.first, {AFR_FACE_CLUE}, 1);
  if (m_subType != FEA_BLIND && m_subType != FEA_THROUGH) return nullptr;
  return LiesBetweenTwoEnds(*this) ? m_shared.first->next : Find(m_shared.first, {AFR_FACE_END, AFR_FACE_SECOND_END});
}

int ATOMIC_FORM_FEATURE::single_opening() const {
  constexpr int kMany = 4;  // pieces of one end, that is
  return !Find(m_shared.first, {AFR_FACE_FIRST_END, AFR_FACE_SECOND_END, AFR_FACE_OPEN_SIDE_OF_HOST}) &&
         Count(m_shared.first, {AFR_FACE_THROUGH_BASE}) < kMany && Count(m_shared.first, {AFR_FACE_END}) < kMany;
}

void ATOMIC_FORM_FEATURE::init_solid_creation_info() {
  for (FEA_FACE* created = m_created.first; created; created = created->next) {
    created->set_goes_on(0);
    // The solid of a depression fills what the part leaves empty, so its faces look the other way.
    created->set_is_reversed(m_volume == FEA_DEPRESSION);
    created->set_is_whole(1);
  }
  // A shared face reaches beyond the feature, so it isn't whole in the solid. The first created
  // face that has an edge in common with it decides its direction; without such a neighbour the
  // flag stays as it was.
  for (FEA_FACE* shared = m_shared.first; shared; shared = shared->next) {
    shared->set_goes_on(1);
    shared->set_is_whole(0);
    for (const FEA_FACE* created = m_created.first; created; created = created->next) {
      const MOD_COEDGE common = shared->face.find_common_coedge(created->face);
      if (common.isNULL()) continue;
      if (compute_edge_angle_type(common, nullptr) == AFR_EDGE_NOT_CONVEX) shared->set_is_reversed(1);
      break;
    }
  }
}

int ATOMIC_FORM_FEATURE::add_adj_fea(INTER_FEA* interaction) {
  if (!interaction) return 0;
  interaction->m_next = m_interactions;
  m_interactions = interaction;
  return 1;
}

void ATOMIC_FORM_FEATURE::debug(FILE* file) const {
  if (file) std::fflush(file);
}

int is_coax_hole_chain(const ATOMIC_FORM_FEATURE* feature) {
  return feature && feature->get_feature_type() == FEA_HOLE && feature->is_coax_hole();
}
