#include "fr/foundation/notifications.h"

namespace {

FRNotifyFunction notify_function = nullptr;
CFRCallBackFunc* callback_object = nullptr;
bool function_hears = true;

}  // namespace

FRCallBackInfo::~FRCallBackInfo() = default;

void FRCallBack::debug(FILE* file) const {
  if (!file) return;
  if (ok()) {
    std::fprintf(file, "CallBack: ok\n");
  } else {
    std::fprintf(file, "CallBack: error number %d\n", m_code);
  }
}

CFRCallBackFunc::~CFRCallBackFunc() = default;

int CFRCallBackFunc::Run(const FRCallBack&) {
  return 1;
}

void afr_register_notifications(FRNotifyFunction function, void (*)(int, char*)) {
  notify_function = function;
}

void afr_register_callback_object(CFRCallBackFunc* object) {
  callback_object = object;
}

void afr_stop_notify_application() {
  function_hears = false;
}

void afr_restart_notify_application() {
  function_hears = true;
}

int afr_notify_application(int code, void* data) {
  int answer = 1;
  if (callback_object) {
    FRCallBackInfo info(data);
    answer = callback_object->Run(FRCallBack(code, &info));
  }
  if (function_hears && notify_function && answer == 1) answer = notify_function(code, data);
  return answer;
}
