#pragma once

#include "fr/afr/body.h"

/// The surroundings of picked faces, for recognition that looks no further. The clue faces are
/// the picked ones or a region grown from them; features are looked for on these and the faces
/// next to them. Two more rings of faces around give those the numbers that they have in the
/// whole body.
class FR_API AFR_LBODY : public AFR_BODY {
 public:
  /// With `confirmation` 0 the seeds are faces of the part and `body` is a copy linked to it;
  /// otherwise they are faces of `body`, and features are accepted without their volumes.
  AFR_LBODY(const MOD_BODY& body, const MODENT_LIST& seeds, int confirmation);

  /// 0 takes features whose faces are all clue faces. 1 grows the clue faces from the seeds and
  /// takes features that touch them. Any other takes all.
  void SetAlgo(int algo) { m_algo = algo; }
  /// How the clue faces grow: 1 by one layer, 2 as far as they can.
  void SetLevel(int level) { m_level = level; }
  /// The features accepted so far; the list stays the caller's.
  void SetFeatureList(const AFR_Lin_List* features) { m_features = features; }
  int IncrementClueLevel() { return 0; }

  using AFR_BODY::init;
  int init() override;
  void remove_afrface(AFR_FACE* face) override;
  void reclassify_faces() override;
  /// `flags` gains 0xf00 with an answer of 0.
  int IsValidFeature(ATOMIC_FORM_FEATURE* feature, int& flags) override;
  /// 0 when an accepted feature has one of its created faces.
  int IsUniqueFeature(ATOMIC_FORM_FEATURE* feature) override;
  int IsConfirmation() override { return m_confirmation; }
  /// Takes the faces of an accepted feature off the clue faces.
  void ConfirmationUpdate(ATOMIC_FORM_FEATURE* feature) override;
  void set_cfl_data() override;

  /// The faces on which features are looked for; none without seeds.
  int no_of_clue_faces() const { return m_seedFaces.num_ents() ? m_clueAfrFaces.num_entry() : 0; }
  AFR_FACE* get_afr_clueface_from_index(int i) const { return static_cast<AFR_FACE*>(m_clueAfrFaces[i]); }
  int is_face_in_cluelist(AFR_FACE* face) const { return m_clueAfrFaces.find(face); }

 protected:
  AFR_FACE* replace_afrface(AFR_FACE* face) override;
  void bind_fillet(AFR_FACE& face) override;

 private:
  int m_confirmation;
  int m_algo = 0;
  int m_level = 0;
  MODENT_LIST m_seedFaces;
  MODENT_LIST m_clueFaces;
  AFR_Lin_List m_clueAfrFaces;    // views of the clue faces and those next to them
  AFR_Lin_List m_regionAfrFaces;  // the same, and the next ring
  const AFR_Lin_List* m_features = nullptr;
};
