/*
 * Stores named values of a feature in a list that owns its BaseParameter objects. AFSParamMgr
 * looks a parameter up by name and passes the request on to it, and the parameter itself checks
 * the type. Calls return 1 on success and 0 on failure.
 */
#include "fr/afr/feature_shape.h"
#include "values/entries.h"

BaseParameter::~BaseParameter() = default;

int ScalarParameter::GetValue(ParamType type, void* value) {
  // A scalar is read and written as PARAM_DOUBLE alone; other types or a null pointer leave
  // everything unchanged.
  if (type != PARAM_DOUBLE || !value) return 0;
  *static_cast<double*>(value) = m_value;
  return 1;
}

int ScalarParameter::SetValue(ParamType type, void* value) {
  if (type != PARAM_DOUBLE || !value) return 0;
  m_value = *static_cast<const double*>(value);
  return 1;
}

AFSParamMgr::~AFSParamMgr() {
  while (num_entry() > 0) RemoveParam(num_entry() - 1);
}

AFSParamMgr& AFSParamMgr::operator=(const AFSParamMgr& other) {
  // Needed because the list is emptied before the other one is read.
  if (this == &other) return *this;
  while (num_entry() > 0) RemoveParam(num_entry() - 1);
  for (BaseParameter* parameter : EntriesOf<BaseParameter>(other)) {
    double value = 0;
    // Only parameters that can be read as a double are carried over, each as a new object.
    if (parameter->GetValue(PARAM_DOUBLE, &value)) AddParameter(parameter->Name().c_str(), PARAM_DOUBLE, &value);
  }
  return *this;
}

BaseParameter* AFSParamMgr::CreateParameter(const char* name, ParamType type) const {
  if (type == PARAM_DOUBLE) return new ScalarParameter(name);
  return type == PARAM_OPAQUE ? new OpaqueParameter(name) : nullptr;
}

int AFSParamMgr::FindIndex(const char* name) const {
  // A null name ends the loop at once and gives -1, like an unknown one.
  for (int i = 0; name && i < num_entry(); ++i)
    if (static_cast<BaseParameter*>((*this)[i])->Name() == name) return i;
  return -1;
}

BaseParameter* AFSParamMgr::FindParam(const char* name) const {
  const int i = FindIndex(name);
  return i < 0 ? nullptr : static_cast<BaseParameter*>((*this)[i]);
}

int AFSParamMgr::RemoveParam(int index) {
  if (index < 0 || index >= num_entry()) return 0;
  auto* const parameter = static_cast<BaseParameter*>((*this)[index]);
  // Taken off the list before it is deleted, so that the list never holds a dead pointer.
  remove(parameter);
  delete parameter;
  return 1;
}

int AFSParamMgr::AddParameter(const char* name, ParamType type, const void* value) {
  if (!name) return 0;
  // A known name gets the new value in place, but only under its old type; names thus stay unique.
  if (BaseParameter* const known = FindParam(name))
    return known->GetType() == type && known->SetValue(type, const_cast<void*>(value));
  // The pointer frees the new parameter if it refuses the value. The list takes it over only after
  // that.
  std::unique_ptr<BaseParameter> parameter(CreateParameter(name, type));
  if (!parameter || !parameter->SetValue(type, const_cast<void*>(value))) return 0;
  push(parameter.release());
  return 1;
}

int AFSParamMgr::GetValue(const char* name, ParamType type, void* value) const {
  BaseParameter* const parameter = FindParam(name);
  return parameter ? parameter->GetValue(type, value) : 0;
}

int AFSParamMgr::SetValue(const char* name, ParamType type, const void* value) {
  BaseParameter* const parameter = FindParam(name);
  return parameter ? parameter->SetValue(type, const_cast<void*>(value)) : 0;
}
