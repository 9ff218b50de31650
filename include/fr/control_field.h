#pragma once

/// A setting in a class of controls: a field with its Get and Set.
#define FR_CONTROL_FIELD(Type, Name, Default) \
 public:                                      \
  Type Get##Name() const {                    \
    return m_##Name;                          \
  }                                           \
  void Set##Name(Type value) {                \
    m_##Name = value;                         \
  }                                           \
                                              \
 private:                                     \
  Type m_##Name = Default;
