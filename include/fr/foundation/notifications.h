#pragma once

#include <cstdio>

#include "fr/export.h"
#include "fr/foundation/messages.h"

/// What a notification carries: a count, a feature, a body, as its message says.
class FR_API FRCallBackInfo {
 public:
  explicit FRCallBackInfo(void* data) : m_data(data) {}
  virtual ~FRCallBackInfo();
  void* GetCallBackData() const { return m_data; }

 private:
  void* m_data;
};

/// One notification: the code of its message, and its data.
class FR_API FRCallBack {
 public:
  explicit FRCallBack(int code = 0, FRCallBackInfo* info = nullptr) : m_code(code), m_info(info) {}

  int ok() const { return m_code == 0; }
  int GetCallBackCode() const { return m_code; }
  FRCallBackInfo* GetCallBackInfo() const { return m_info; }
  void SetCallBackInfo(FRCallBackInfo* info) { m_info = info; }
  FRMessage GetCallBackMessage() const { return FRGetMessage(m_code); }
  /// The name of the catalogue that holds the code, null when there is none.
  const char* GetModuleName() const { return FRGetModuleName(m_code); }
  void debug(FILE* file) const;

 private:
  int m_code;
  FRCallBackInfo* m_info;
};

/// A host derives from this, registers an object of it and hears every notification in Run.
/// Answer 1 to go on and 0 to stop, or to refuse what was proposed. What Run is given lives
/// only as long as the call.
class FR_API CFRCallBackFunc {
 public:
  virtual ~CFRCallBackFunc();
  virtual int Run(const FRCallBack& notification);
};

/// The plain way to hear notifications: called with the code and the data pointer.
using FRNotifyFunction = int (*)(int code, ...);

/// Who is told; null for nobody. Object and function stay the host's.
FR_API void afr_register_notifications(FRNotifyFunction function, void (*unused)(int, char*));
FR_API void afr_register_callback_object(CFRCallBackFunc* object);

/// Switch the plain function off and on again. The callback object always hears.
FR_API void afr_stop_notify_application();
FR_API void afr_restart_notify_application();

/// Tells the host what happens, and learns whether to go on. The callback object is asked
/// first, the function only if the object answered 1; without either the answer is 1.
FR_API int afr_notify_application(int code, void* data);
inline int afr_notify_application(FRMsg message, void* data = nullptr) {
  return afr_notify_application(FRMessageCode(message), data);
}
