#include <dlfcn.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include "fr/foundation.h"

namespace {

/// A host that has had enough after three faces.
class Impatient : public CFRCallBackFunc {
 public:
  int Run(const FRCallBack& notification) override {
    if (notification.GetCallBackCode() == 301) ++faces;
    return faces < 3;
  }
  int faces = 0;
};

int function_heard = 0;
int Function(int, ...) {
  ++function_heard;
  return 1;
}

template <class Call>
Call Find(void* library, const char* symbol) {
  void* const address = dlsym(library, symbol);
  EXPECT_NE(address, nullptr) << symbol;
  return reinterpret_cast<Call>(address);
}

/// Loads the library, uses it as a host and as a recogniser do, and unloads it.
void LoadUseUnload() {
  void* const library = dlopen(FR_LIBRARY, RTLD_NOW | RTLD_LOCAL);
  ASSERT_NE(library, nullptr) << dlerror();

  const auto getMessage = Find<FRMessage (*)(int)>(library, "_Z12FRGetMessagei");
  ASSERT_NE(getMessage, &FRGetMessage) << "this is the test's own copy";
  EXPECT_STREQ(getMessage(1809).name, "UDF_ERROR_terminate_failed");

  Impatient host;
  function_heard = 0;
  Find<void (*)(CFRCallBackFunc*)>(library, "_Z28afr_register_callback_objectP15CFRCallBackFunc")(&host);
  Find<void (*)(FRNotifyFunction, void (*)(int, char*))>(library, "_Z26afr_register_notificationsPFiizEPFviPcE")(
      Function, nullptr);
  const auto notify = Find<int (*)(int, void*)>(library, "_Z22afr_notify_applicationiPv");
  int face = 0;
  while (face < 10 && notify(301, &face)) ++face;
  EXPECT_EQ(face, 2) << "stopped by the host";
  EXPECT_EQ(function_heard, 2);

  EXPECT_EQ(dlclose(library), 0);
  EXPECT_EQ(dlopen(FR_LIBRARY, RTLD_LAZY | RTLD_NOLOAD), nullptr) << "something keeps it loaded";
}

TEST(Loading, LeavesNothingBehind) {
  // The loader and the heap's caches settle first. Then any block left behind each time shows.
  constexpr int kTimes = 50;
  for (int i = 0; i < kTimes; ++i) LoadUseUnload();
  const std::size_t settled = mallinfo2().uordblks;
  for (int i = 0; i < kTimes; ++i) LoadUseUnload();
  EXPECT_LT(mallinfo2().uordblks, settled + kTimes * sizeof(void*));
}

}  // namespace
