#include <dlfcn.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include "fr/foundation.h"

namespace {

/// Loads the library, uses it as a host does, and unloads it.
void LoadUseUnload() {
  void* const library = dlopen(FR_LIBRARY, RTLD_NOW | RTLD_LOCAL);
  ASSERT_NE(library, nullptr) << dlerror();

  const auto get_message = reinterpret_cast<FRMessage (*)(int)>(dlsym(library, "_Z12FRGetMessagei"));
  const auto notify = reinterpret_cast<int (*)(int, void*)>(dlsym(library, "_Z22afr_notify_applicationiPv"));
  ASSERT_TRUE(get_message && notify);
  EXPECT_NE(get_message, &FRGetMessage) << "the test's own copy";
  EXPECT_STREQ(get_message(1809).name, "UDF_ERROR_terminate_failed");
  EXPECT_EQ(notify(515, nullptr), 1);

  EXPECT_EQ(dlclose(library), 0);
  EXPECT_EQ(dlopen(FR_LIBRARY, RTLD_NOW | RTLD_NOLOAD), nullptr) << "something keeps it loaded";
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
