#pragma once

#include <deque>

#include "fr/afr/face.h"

enum FEA_TYPE : int {
  FEA_HOLE = 1,  // pockets, holes and bosses
};

/// A face of a feature, in the list of the faces that have the same part in it.
struct FEA_FACE {
  MOD_FACE face;
  AFR_FACE_TYPE type;
  FEA_FACE* next;
};

/// A feature that recognition took off a body, by the faces of the part that bound it.
class FR_API ATOMIC_FORM_FEATURE {
 public:
  ATOMIC_FORM_FEATURE() = default;
  ATOMIC_FORM_FEATURE(const ATOMIC_FORM_FEATURE&) = delete;
  ATOMIC_FORM_FEATURE& operator=(const ATOMIC_FORM_FEATURE&) = delete;

  /// The faces that came into being with the feature; null without any.
  const FEA_FACE* created_face() const { return m_created.empty() ? nullptr : &m_created.front(); }
  FEA_FACE* add_to_crf_list(const MOD_FACE& face, AFR_FACE_TYPE type);

  FEA_TYPE get_feature_type() const { return m_type; }
  void set_type(FEA_TYPE type) { m_type = type; }
  /// Several holes on one axis, one behind the other.
  int is_coax_hole() const { return m_is_coax_hole; }
  void set_coax_hole_flag(int is_coax_hole) { m_is_coax_hole = is_coax_hole; }

 private:
  std::deque<FEA_FACE> m_created;
  FEA_TYPE m_type = FEA_HOLE;
  int m_is_coax_hole = 0;
};

/// 1 for a feature that can be broken up into the holes on its axis.
FR_API int is_coax_hole_chain(const ATOMIC_FORM_FEATURE* feature);
