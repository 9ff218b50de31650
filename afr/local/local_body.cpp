/*
 * Prepares the surroundings of a few faces for recognition and judges the features found there.
 * init grows the clue faces if the algorithm asks for it, adds three rings of neighbours and makes
 * AFR faces for them; later, features are accepted or rejected by the faces they create. Two lists
 * hold model faces, the seeds and the clues, and two hold AFR faces, so removing a face has to
 * reach all four.
 */
#include <unordered_set>

#include "afr/fillets/binding.h"
#include "afr/local/clue_region.h"
#include "afr/model/face_lists.h"
#include "fr/afr.h"

namespace {

constexpr int kRejected = 0xf00;
constexpr int kGrowClueFaces = 1;  // the algorithm that does

/// The faces of the copy that stand for these faces of the part, one for each.
MODENT_LIST FacesLinkedTo(const MODENT_LIST& partFaces, const MOD_BODY& copy) {
  std::unordered_set<const MDLEntity*> wanted;
  for (const MOD_ENT& face : partFaces) wanted.insert(face.data());
  MODENT_LIST faces, found;
  copy.all_faces(faces);
  for (const MOD_FACE face : faces) {
    const MOD_ENT partFace = lnk_get_partlink_face(face);
    // erase gives 1 only the first time, so a second face linked to the same part face is left
    // out. The result has the order of the copy's faces.
    if (partFace.data() && wanted.erase(partFace.data())) found.push(face);
  }
  return found;
}

/// Adds the faces next to those from `first` on; where they begin.
int AddRing(MODENT_LIST& region, int first) {
  // Counted before the loop, so that faces added here aren't widened in the same call.
  const int count = region.num_ents();
  for (int i = first; i < count; ++i) {
    MODENT_LIST adjacent;
    MOD_FACE(region[i]).get_adjacent_faces(adjacent);
    region.add(adjacent);
  }
  return count;
}

bool HasCreatedFaceIn(const ATOMIC_FORM_FEATURE& feature, const MODENT_LIST& faces) {
  for (const FEA_FACE* created = feature.created_face(); created; created = created->next)
    if (faces.find(created->face)) return true;
  return false;
}

bool HasAllCreatedFacesIn(const ATOMIC_FORM_FEATURE& feature, const MODENT_LIST& faces) {
  for (const FEA_FACE* created = feature.created_face(); created; created = created->next)
    if (!faces.find(created->face)) return false;
  return true;
}

}  // namespace

AFR_LBODY::AFR_LBODY(const MOD_BODY& body, const MODENT_LIST& seeds, int confirmation) : m_confirmation(confirmation) {
  part_body_for_update() = body;
  m_seedFaces = confirmation ? seeds : FacesLinkedTo(seeds, body);
  m_clueFaces = m_seedFaces;
}

int AFR_LBODY::init() {
  afr_notify_application(FRMsg::PRE_INIT);
  if (m_algo == kGrowClueFaces) {
    // A separate list, as the seeds are read by reference while it fills. A level other than 1 or
    // 2 leaves no clue faces at all.
    MODENT_LIST grown;
    AFR_CLUE_REGION(m_clueFaces, grown, m_level);
    m_clueFaces = grown;
  }
  MODENT_LIST region;
  region.add(m_clueFaces);
  // With 3 clue faces and rings of 5, 6 and 6 new ones, the calls return 3, 8 and 14: the first 8
  // go to the clue faces, the first 14 to the region, and the last 6 are in the body alone.
  const int clueRing = AddRing(region, 0);
  const int outerRing = AddRing(region, clueRing);
  const int lastRing = AddRing(region, outerRing);
  for (int i = 0; i < region.num_ents(); ++i) {
    AFR_FACE* face = make_afr_face(MOD_FACE(region[i]));
    if (!face) continue;
    add_afrface(face);
    if (i < outerRing) m_clueAfrFaces.push(face);
    if (i < lastRing) m_regionAfrFaces.push(face);
  }

  // The last ring is only there to be seen from the one before.
  const std::vector<AFR_FACE*> all = FacesOf(get_face_data());
  const std::vector<AFR_FACE*> faces = FacesOf(m_regionAfrFaces);
  for (AFR_FACE* face : all) {
    face->init();
    assign_adjacency(face);
  }
  set_cfl_data();
  // The region's faces were added first and in the same order, so those from index faces.size() on
  // are the last ring.
  for (std::size_t i = faces.size(); i < all.size(); ++i) {
    all[i]->compute_dts1();
    all[i]->compute_dts3();
  }
  if (!NumberFaces(faces)) return 0;
  for (AFR_FACE* face : faces) face->compute_dfs3();
  return afr_notify_application(FRMsg::POST_INIT);
}

void AFR_LBODY::set_cfl_data() {
  if (!afr_controls::m_bFilletedFeature) return;
  for (AFR_FACE* face : FacesOf(m_regionAfrFaces)) bind_fillet(*face);
}

void AFR_LBODY::bind_fillet(AFR_FACE& face) {
  BindFillet(face, false);
}

void AFR_LBODY::reclassify_faces() {
  for (AFR_FACE* face : FacesOf(m_regionAfrFaces)) face->classify_face();
}

void AFR_LBODY::remove_afrface(AFR_FACE* face) {
  if (!face) return;
  // This comes before the base class, which may delete the face and with it the way to its part
  // face.
  m_seedFaces.remove(face->get_part_face());
  m_clueFaces.remove(face->get_part_face());
  m_clueAfrFaces.remove(face);
  m_regionAfrFaces.remove(face);
  AFR_BODY::remove_afrface(face);
}

AFR_FACE* AFR_LBODY::replace_afrface(AFR_FACE* face) {
  m_clueAfrFaces.remove(face);
  m_regionAfrFaces.remove(face);
  AFR_FACE* view = AFR_BODY::replace_afrface(face);
  if (!view) return nullptr;
  m_clueAfrFaces.push(view);
  m_regionAfrFaces.push(view);
  return view;
}

int AFR_LBODY::IsValidFeature(ATOMIC_FORM_FEATURE* feature, int& flags) {
  if (!feature) return 0;
  bool valid = true;
  // If a feature creates A and B and only A is a clue face, algorithm 0 rejects it, while the
  // growing one accepts it, given that A or B is a seed or the check is off. With no created
  // faces, the first accepts and the second rejects.
  if (m_algo == 0) {
    valid = HasAllCreatedFacesIn(*feature, m_clueFaces);
  } else if (m_algo == kGrowClueFaces) {
    const bool touchesSeed = !afr_controls::m_bLocalFeatureFaceCheck || HasCreatedFaceIn(*feature, m_seedFaces);
    valid = touchesSeed && HasCreatedFaceIn(*feature, m_clueFaces);
  }
  if (!valid) flags |= kRejected;
  return valid;
}

int AFR_LBODY::IsUniqueFeature(ATOMIC_FORM_FEATURE* feature) {
  if (!m_confirmation) return 1;
  if (!m_features) return 0;
  MODENT_LIST own;
  for (const FEA_FACE* created = feature ? feature->created_face() : nullptr; created; created = created->next)
    own.push(created->face);
  for (int i = 0; i < m_features->num_entry(); ++i)
    if (HasCreatedFaceIn(*static_cast<const ATOMIC_FORM_FEATURE*>((*m_features)[i]), own)) return 0;
  return 1;
}

void AFR_LBODY::ConfirmationUpdate(ATOMIC_FORM_FEATURE* feature) {
  for (const FEA_FACE* created = feature ? feature->created_face() : nullptr; created; created = created->next) {
    // A face used up here no longer supports a later feature in IsValidFeature; the seeds and the
    // region keep it.
    m_clueFaces.remove(created->face);
    if (AFR_FACE* view = get_afr_face(created->face)) m_clueAfrFaces.remove(view);
  }
}
