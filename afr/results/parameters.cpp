#include "fr/afr/feature_shape.h"

int AFSParamMgr::Find(const char* name) const {
  for (std::size_t i = 0; name && i < m_parameters.size(); ++i)
    if (m_parameters[i].name == name) return static_cast<int>(i);
  return -1;
}

int AFSParamMgr::AddParameter(const char* name, ParamType type, const void* value) {
  if (!name || type != PARAM_DOUBLE || !value) return 0;
  if (Find(name) < 0) m_parameters.push_back({name, 0.0});
  return SetValue(name, type, value);
}

int AFSParamMgr::RemoveParameter(const char* name) {
  const int i = Find(name);
  if (i < 0) return 0;
  m_parameters.erase(m_parameters.begin() + i);
  return 1;
}

int AFSParamMgr::GetValue(const char* name, ParamType type, void* value) const {
  const int i = Find(name);
  if (i < 0 || type != PARAM_DOUBLE || !value) return 0;
  *static_cast<double*>(value) = m_parameters[i].value;
  return 1;
}

int AFSParamMgr::SetValue(const char* name, ParamType type, const void* value) {
  const int i = Find(name);
  if (i < 0 || type != PARAM_DOUBLE || !value) return 0;
  m_parameters[i].value = *static_cast<const double*>(value);
  return 1;
}
