/*
 * Lets a host read compound holes, and add parameters to them, through plain functions and untyped
 * pointers. The queries that take a list and an index go through AskHole, which finds the hole and
 * gives the failure answer when there is none. Names are copied into the host's buffer, while
 * parameter dumps and text values are new arrays that the host gives back to afr_del_param_string.
 */
#include <cstring>

#include "afr/session/guarded.h"
#include "compound/afr_holes.h"
#include "compound/chain_holes.h"
#include "fr/compound.h"

// What a host asks about compound holes.

namespace {

/// The answer of `ask` about compound hole i; that of a failure when there is none.
template <class Answer, class Ask>
Answer AskHole(const void* compholes, int i, Answer failure, const Ask& ask) {
  return AfrGuarded(failure, [&] {
    const auto* list = static_cast<const AFR_Lin_List*>(compholes);
    // A null list and a null entry end the same way, so `ask` may use its hole untested.
    const auto* hole = list ? static_cast<const COMPOUND_FEATURE*>((*list)[i]) : nullptr;
    return hole ? ask(*hole) : failure;
  });
}

/// Parameter k, from 1; null when there is none.
const feature_params* ParamAt(const COMPOUND_FEATURE& hole, int k) {
  if (k < 1) return nullptr;
  // Parameter 1 is the head of the list, and k = 3 is reached in two steps. A list that is too
  // short ends in null.
  const feature_params* param = hole.get_param_list_ptr();
  while (param && --k > 0) param = param->next();
  return param;
}

// Made with new[] to suit the delete[] in afr_del_param_string.
char* CopyOf(const char* text) {
  char* copy = new char[std::strlen(text) + 1];
  return std::strcpy(copy, text);
}

/// Pads with zeros; a name that is too long is cut off without one.
void CopyName(const char* from, char* name, int length) {
  // "DEPTH" with length 8 gives five letters and three zeros, with length 3 just "DEP". A negative
  // length counts as 0, and nothing is written.
  const std::size_t room = length > 0 ? length : 0, size = std::strlen(from);
  std::memset(name, 0, room);
  std::memcpy(name, from, size < room ? size : room);
}

// Position and axis are needed for the call but dropped. GetHoleParams takes radius2 before
// radius1, the other way round from the parameters here.
int Measure(TXHoleInfoInterface&& info, void* hole, double& radius1, double& radius2, double& angle, double& depth) {
  FRPosition position;
  FRUnitVector axis;
  return info.GetHoleParams(hole, position, axis, angle, radius2, radius1, depth);
}

}  // namespace

int afr_get_comphole_memcount(const void* compholes, int i) {
  return AskHole(compholes, i, 0, [](const COMPOUND_FEATURE& hole) { return hole.get_compfeat_num(); });
}

// The type is spelled out because nullptr alone would make Answer a std::nullptr_t.
char* afr_get_comphole_params(const void* compholes, int i) {
  return AskHole<char*>(compholes, i, nullptr, [](const COMPOUND_FEATURE& hole) { return hole.dump_param(); });
}

// Null is fine here, as delete[] ignores it.
int afr_del_param_string(char* text) {
  delete[] text;
  return 1;
}

int afr_get_comphole_name(const void* compholes, int i, char* name, int length) {
  return AskHole(compholes, i, 0, [&](const COMPOUND_FEATURE& hole) {
    CopyName(hole.get_compfeat_name(), name, length);
    return 1;
  });
}

// The host's array must have room for three numbers.
int afr_get_comphole_dir(const void* compholes, int i, double direction[3]) {
  return AskHole(compholes, i, 0, [&](const COMPOUND_FEATURE& hole) {
    hole.get_feat_dir().get(direction);
    return 1;
  });
}

int afr_get_comphole_param_count(const void* compholes, int i) {
  return AskHole(compholes, i, 0, [](const COMPOUND_FEATURE& hole) { return hole.get_param_count(); });
}

int afr_get_comphole_parameter(const void* compholes, int i, int k, char* name, int length, double& value) {
  return AskHole(compholes, i, 0, [&](const COMPOUND_FEATURE& hole) {
    const feature_params* param = ParamAt(hole, k);
    // Name and value stay as they were when there is no parameter k.
    if (!param) return 0;
    CopyName(param->get_param_name(), name, length);
    value = param->value();
    return 1;
  });
}

int afr_get_comphole_parameter(const void* compholes, int i, int k, char* name, int length,
                               FRCompHoleParamValue& value) {
  return AskHole(compholes, i, 0, [&](const COMPOUND_FEATURE& hole) {
    const feature_params* param = ParamAt(hole, k);
    if (!param) return 0;
    FRCompHoleParamValue copy = param->get_param_value();
    // The stored pointer leads into the parameter's own string, which goes when the hole does. The
    // host gets a copy that it has to free.
    if (copy.kind == 3) copy.text = CopyOf(copy.text);
    CopyName(param->get_param_name(), name, length);
    value = copy;
    return 1;
  });
}

// A member is an untyped pointer, so `kind` has to name the source that the holes came from; the
// wrong one would read the member as another type. An unknown kind gives 0.
int afr_get_comphole_memberID(const void* compholes, int i, int k, FR_HOLE_PREPROCESSOR kind) {
  return AskHole(compholes, i, 0, [&](const COMPOUND_FEATURE& hole) {
    void* member = hole.getAtomicFeaturePtr(k);
    if (!member) return 0;
    switch (kind) {
      case FR_HOLES_OF_FEATURE_SET:
        return TXAFRHoleInfoInterface(nullptr).GetHoleFeatureID(member);
      case FR_HOLES_OF_CHAINS:
        return TXQvbInfoInterface(nullptr).GetHoleFeatureID(member);
      default:
        return 0;
    }
  });
}

int afr_get_comphole_feature(const void* comphole, int i, void*& member) {
  return AfrGuarded(0, [&] {
    if (comphole) member = static_cast<const COMPOUND_FEATURE*>(comphole)->getAtomicFeaturePtr(i);
    return 1;
  });
}

// For a list of members such as a check callback is given, before there is a compound hole to ask.
int afr_get_hole_in_chain(const AFR_Lin_List& members, int i, void*& member) {
  member = members[i];
  return 1;
}

// Takes the hole itself, as a measure callback is given it. A parameter is added even if one of
// that name exists, and the older one stays in the list.
int afr_set_comphole_params(void* comphole, const char* name, double value) {
  return AfrGuarded(0, [&] { return comphole ? static_cast<COMPOUND_FEATURE*>(comphole)->set_param(name, value) : 1; });
}

int afr_set_comphole_params(void* comphole, const char* name, const FRCompHoleParamValue& value) {
  return AfrGuarded(0, [&] { return comphole ? static_cast<COMPOUND_FEATURE*>(comphole)->set_param(name, value) : 0; });
}

int afr_get_hole_params(const FRHoleFeature* hole, double& radius1, double& radius2, double& angle, double& depth) {
  // The cast is needed only because GetHoleParams takes an untyped pointer that isn't const.
  return Measure(TXQvbInfoInterface(nullptr), const_cast<FRHoleFeature*>(hole), radius1, radius2, angle, depth);
}

int afr_vol_get_hole_params(AFS* hole, double& radius1, double& radius2, double& angle, double& depth) {
  return Measure(TXAFRHoleInfoInterface(nullptr), hole, radius1, radius2, angle, depth);
}
