/*
 * Gets a feature its solid by trying the ways that suit its type, one after the other. The first
 * way that yields a body decides: the body is then matched with the faces of the feature, and if
 * that fails, no further way is tried. The feature notes the method that worked, or that it was
 * merely tried.
 */
#include <vector>

#include "afr/features/confirmation.h"
#include "afr/features/solid_creator.h"

namespace {

bool IsSweepable(const ATOMIC_FORM_FEATURE& feature, const FEA_FACE* end) {
  const FEA_TYPE type = feature.get_feature_type();
  const bool passesSideways =
      (type == FEA_SLOT || type == FEA_CORNER_SLOT) && feature.get_feature_sub_type() == FEA_THROUGH;
  return end && end->face.is_planar() && !feature.is_coax_hole() && feature.is_swept() && !passesSideways;
}

using Creators = std::vector<std::unique_ptr<SOLID_CREATOR>>;

/// The ways that may work for the feature, likely ones first.
Creators CreatorsFor(ATOMIC_FORM_FEATURE& feature) {
  const FEA_TYPE type = feature.get_feature_type();
  const FEA_FACE* end = type == FEA_GENERIC_HOLE ? nullptr : feature.fir_end_feaface();
  const bool mayLackEnd = type == FEA_GENERIC_HOLE || type == FEA_VIRTUAL_SLOT || type == FEA_VIRTUAL_CORNER_SLOT;
  Creators creators;
  // An empty list makes create_feature_solid return null with the method left at FEA_SOLID_TRIED.
  if (!end && !mayLackEnd) return creators;
  const bool isCorner = type == FEA_CORNER_SLOT && feature.get_volume_type() == FEA_DEPRESSION;
  if (IsSweepable(feature, end) && !isCorner) creators.push_back(std::make_unique<SWEEP_SOLID_CREATOR>(feature));
  // A virtual hole has sweeping as its one way, so it gets no solid where that doesn't suit.
  if (type != FEA_VIRTUAL_HOLE) creators.push_back(std::make_unique<DELETE_FACES_SOLID_CREATOR>(feature));
  return creators;
}

/// Faces that the modeler only holds for the same with the control on count here too.
class LooseSameness {
 public:
  // Keeps the former state and puts it back at the end of the scope, on early returns as well.
  LooseSameness() {
    mil_get_control_state(MIL_CONTROL_TYPE::looseSameness, m_former);
    mil_set_control_state(MIL_CONTROL_TYPE::looseSameness, 1);
  }
  ~LooseSameness() { mil_set_control_state(MIL_CONTROL_TYPE::looseSameness, m_former); }
  LooseSameness(const LooseSameness&) = delete;
  LooseSameness& operator=(const LooseSameness&) = delete;

 private:
  int m_former = 0;
};

}  // namespace

MOD_BODY create_feature_solid(ATOMIC_FORM_FEATURE& feature, std::unique_ptr<TrialEdit>& removal) {
  feature.set_solid_creation_method(FEA_SOLID_TRIED);
  for (const std::unique_ptr<SOLID_CREATOR>& creator : CreatorsFor(feature)) {
    MOD_BODY solid = creator->Create();
    if (solid.isNULL()) continue;
    // Covers the matching of faces but not the making of the solid, which is over by now.
    const LooseSameness control;
    if (!creator->Validate(solid)) {
      // Nobody else gets hold of the body on this path, so it has to go here.
      solid.delete_body();
      return {};
    }
    feature.set_solid_creation_method(creator->Method());
    // Set on success only; otherwise the caller's pointer stays untouched.
    removal = creator->TakeRemoval();
    return solid;
  }
  return {};
}

bool HaveSolidFaces(const ATOMIC_FORM_FEATURE& feature) {
  // With the check switched off, a solid passes even if some entries have no face on it.
  if (!afr_controls::m_bSolidFaceNotFoundCheck) return true;
  for (const FEA_FACE* list : {feature.shared_face(), feature.created_face()})
    for (const FEA_FACE* face = list; face; face = face->next)
      if (face->second_face.isNULL()) return false;
  return true;
}
