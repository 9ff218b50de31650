/*
 * Answers the host's questions about a finished set of features, which it holds as an untyped
 * pointer. Most questions pass through a chain of helpers: from the id to the feature's shape, and
 * from there to the feature, to one of its two ends or to a face in one of its lists. Where a step
 * finds nothing, or something throws, the host gets the failure answer that the question brought
 * along. Results that don't fit the return value are written by the innermost step, so an unknown
 * id leaves them as they were.
 */
#include <cstring>

#include "afr/session/guarded.h"
#include "fr/afr/session.h"

namespace {

const FEAT_SET* SetOf(const void* set) {
  return static_cast<const FEAT_SET*>(set);
}

/// The answer of `ask` to the feature's shape; the failure for an unknown one.
template <class Answer, class Ask>
Answer AskShape(const void* set, int id, Answer failure, const Ask& ask) {
  // Tested outside the guard, so a missing set is a plain failure and causes no notification.
  if (!set) return failure;
  return AfrGuarded(failure, [&]() -> Answer {
    const AFS* afs = SetOf(set)->afs_from_id(id);
    return afs ? ask(*afs) : failure;
  });
}

template <class Answer, class Ask>
Answer AskFeature(const void* set, int id, Answer failure, const Ask& ask) {
  return AskShape(set, id, failure, [&](const AFS& afs) { return ask(*afs.get_feature()); });
}

template <class Answer, class Ask>
Answer AskEnd(const void* set, int id, int which, Answer failure, const Ask& ask) {
  return AskShape(set, id, failure, [&](const AFS& afs) {
    // Ends are numbered 1 and 2. Any other number is treated like an end that the feature doesn't
    // have.
    const SHAPE* shape = which == 1 ? afs.get_shape1() : which == 2 ? afs.get_shape2() : nullptr;
    return shape ? ask(*shape) : failure;
  });
}

template <class Answer, class Ask>
Answer AskFace(const void* set, int id, int j, FEA_FACE* (ATOMIC_FORM_FEATURE::*list)() const, Answer failure,
               const Ask& ask) {
  return AskFeature(set, id, failure, [&](const ATOMIC_FORM_FEATURE& feature) -> Answer {
    // Faces count from 1: for j = 3 the loop takes two steps from the head. A list that is too
    // short runs out to null, and j below 1 never starts, so both give the failure.
    const FEA_FACE* face = j > 0 ? (feature.*list)() : nullptr;
    for (int i = 1; face && i < j; ++i) face = face->next;
    return face ? ask(*face) : failure;
  });
}

// Pointers to the list getters let AskFace walk either list with the same code.
constexpr auto kCreated = &ATOMIC_FORM_FEATURE::created_face;
constexpr auto kShared = &ATOMIC_FORM_FEATURE::shared_face;

FRFACE OnPart(const FEA_FACE& face) {
  return face.face;
}
// The face on the feature's own solid that goes with the one on the part. find_shapes measures the
// ends on these.
FRFACE OnSolid(const FEA_FACE& face) {
  return face.second_face;
}
AFR_FACE_TYPE TypeOf(const FEA_FACE& face) {
  return face.type;
}

int CopyText(const std::string& text, char* buffer, int length) {
  if (!buffer || length < 0) return 0;
  // Zeroes the whole buffer first, so a shorter text is properly ended: "CIRCLE" in a buffer of 10
  // is followed by four zeros.
  std::memset(buffer, 0, length);
  std::memcpy(buffer, text.data(), std::min(text.size(), static_cast<std::size_t>(length)));
  return 1;
}

// Interactions count from 1 as well: index 3 goes two steps on, and an index past the end gives
// null.
const INTER_FEA* Interaction(const ATOMIC_FORM_FEATURE& feature, int index) {
  const INTER_FEA* interaction = feature.inter_feature();
  for (int i = 1; interaction && i < index; ++i) interaction = interaction->next();
  return interaction;
}

}  // namespace

// Turns a place in the set into the id that the other queries take. 0 stands for no feature.
int afr_get_atomic_featureID(const void* set, int index) {
  const AFS* afs = set ? SetOf(set)->get_afs(index) : nullptr;
  return afs && afs->get_feature() ? afs->get_feature()->get_feature_id() : 0;
}

int afr_get_atomic_feattype(const void* set, int id, FEA_TYPE& type, FEA_SUB_TYPE& subType, VOLUME_TYPE& volume) {
  return AskFeature(set, id, 0, [&](const ATOMIC_FORM_FEATURE& feature) {
    type = feature.get_feature_type();
    subType = feature.get_feature_sub_type();
    volume = feature.get_volume_type();
    return 1;
  });
}

int afr_get_nof_created_faces(const void* set, int id) {
  return AskFeature(set, id, 0, [](const ATOMIC_FORM_FEATURE& feature) { return feature.num_cr_faces(); });
}
int afr_get_nof_shared_faces(const void* set, int id) {
  return AskFeature(set, id, 0, [](const ATOMIC_FORM_FEATURE& feature) { return feature.num_sh_faces(); });
}
FRFACE afr_get_created_face_on_part(const void* set, int id, int j) {
  return AskFace(set, id, j, kCreated, FRFACE(), OnPart);
}
FRFACE afr_get_shared_face_on_part(const void* set, int id, int j) {
  return AskFace(set, id, j, kShared, FRFACE(), OnPart);
}
FRFACE afr_get_created_face_on_solid(const void* set, int id, int j) {
  return AskFace(set, id, j, kCreated, FRFACE(), OnSolid);
}
FRFACE afr_get_shared_face_on_solid(const void* set, int id, int j) {
  return AskFace(set, id, j, kShared, FRFACE(), OnSolid);
}
AFR_FACE_TYPE afr_get_created_facetype(const void* set, int id, int j) {
  return AskFace(set, id, j, kCreated, AFR_FACE_UNCLASSIFIED, TypeOf);
}
AFR_FACE_TYPE afr_get_shared_facetype(const void* set, int id, int j) {
  return AskFace(set, id, j, kShared, AFR_FACE_UNCLASSIFIED, TypeOf);
}

FRBODY afr_get_atomic_featsolid(const void* set, int id) {
  // The return type is spelled out because the conditional in AskShape needs the same type on both
  // sides, here FRBODY.
  return AskFeature(set, id, FRBODY(),
                    [](const ATOMIC_FORM_FEATURE& feature) -> FRBODY { return feature.get_solid(); });
}

char* afr_get_feature_shape(const void* set, int id) {
  // A bare nullptr would make std::nullptr_t the type of the answer, hence the cast.
  return AskShape(set, id, static_cast<char*>(nullptr), [](const AFS& afs) { return afs.dump_param(); });
}

int afr_get_interacting_featcount(const void* set, int id) {
  return AskFeature(set, id, 0, [](const ATOMIC_FORM_FEATURE& feature) {
    int count = 0;
    for (const INTER_FEA* i = feature.inter_feature(); i; i = i->next()) ++count;
    return count;
  });
}

int afr_get_interacting_featinfo(const void* set, int id, int index, int& other, INTER_TYPE& type) {
  return AskFeature(set, id, 0, [&](const ATOMIC_FORM_FEATURE& feature) {
    const INTER_FEA* interaction = Interaction(feature, index);
    if (!interaction) return 0;
    other = interaction->aff()->get_feature_id();
    type = interaction->get_inter_type();
    return 1;
  });
}

// Goes past AskShape, since the set itself does the search. Only the number gets out; the list of
// islands ends with the call.
int afr_get_islands(const void* set, int id, int& count) {
  if (!set) return 0;
  return AfrGuarded(0, [&] {
    AFR_Lin_List islands;
    SetOf(set)->get_islands(SetOf(set)->afs_from_id(id), islands);
    count = islands.num_entry();
    return 1;
  });
}

int afr_get_feature_validshapecount(const void* set, int id) {
  // Each end that has a shape adds one, so the answer is 0, 1 or 2. It is no range for `which`: a
  // feature with a shape at its second end alone answers 1, yet is asked with 2.
  return AskShape(set, id, 0,
                  [](const AFS& afs) { return (afs.get_shape1() != nullptr) + (afs.get_shape2() != nullptr); });
}

int afr_get_shape_name(const void* set, int id, int which, char* name, int length) {
  return AskEnd(set, id, which, 0, [&](const SHAPE& shape) { return CopyText(shape.name, name, length); });
}

int afr_get_shape_paramcount(const void* set, int id, int which) {
  return AskEnd(set, id, which, 0, [](const SHAPE& shape) { return static_cast<int>(shape.parameters.size()); });
}

int afr_get_shape_parameter(const void* set, int id, int which, int index, char* name, int length, double& value) {
  return AskEnd(set, id, which, 0, [&](const SHAPE& shape) {
    // Parameters count from 1 in the order in which extract_shape added them. A circle has only
    // RADIUS: index 1 reads parameters[0], and 2 fails.
    if (index < 1 || index > static_cast<int>(shape.parameters.size())) return 0;
    const SHAPE::Parameter& parameter = shape.parameters[index - 1];
    // Written before the name is copied, so the value arrives even where a null buffer makes the
    // answer 0.
    value = parameter.value;
    return CopyText(parameter.name, name, length);
  });
}

int afr_get_shape_centroid(const void* set, int id, int which, double xyz[3]) {
  return AskEnd(set, id, which, 0, [&](const SHAPE& shape) {
    shape.location.get(xyz);
    return 1;
  });
}

int afr_get_feature_axis(const void* set, int id, double xyz[3]) {
  return AskShape(set, id, 0, [&](const AFS& afs) {
    afs.get_axis().get(xyz);
    return 1;
  });
}

int afr_get_feature_depth(const void* set, int id, double& depth) {
  return AskShape(set, id, 0, [&](const AFS& afs) {
    depth = afs.get_depth();
    return 1;
  });
}

int afr_get_afr_version(char* version, int length) {
  CopyText("18.0.0.22", version, length);
  return 1;
}

int afr_read_shape_sig(const char*) {
  return 1;
}

int afr_del_feature_shape() {
  return 1;
}
