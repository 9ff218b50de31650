#include <gtest/gtest.h>

#include <cstdarg>
#include <vector>

#include "fr/foundation.h"

namespace {

struct Heard {
  int code;
  void* data;
};
std::vector<Heard> function_heard;
int function_answer = 1;

int Function(int code, ...) {
  va_list arguments;
  va_start(arguments, code);
  function_heard.push_back({code, va_arg(arguments, void*)});
  va_end(arguments);
  return function_answer;
}

void NeverCalled(int, char*) {
  ADD_FAILURE();
}

class Object : public CFRCallBackFunc {
 public:
  explicit Object(int answer) : m_answer(answer) {}
  int Run(const FRCallBack& notification) override {
    heard.push_back({notification.GetCallBackCode(), notification.GetCallBackInfo()->GetCallBackData()});
    return m_answer;
  }
  std::vector<Heard> heard;

 private:
  int m_answer;
};

class Notifications : public testing::Test {
 protected:
  void SetUp() override { function_heard.clear(); }
  void TearDown() override {
    afr_register_callback_object(nullptr);
    afr_register_notifications(nullptr, nullptr);
    afr_restart_notify_application();
  }
};

TEST_F(Notifications, ReachTheObjectFirstAndThenTheFunction) {
  constexpr int kAbsent = -99;
  const struct {
    const char* what;
    int object, function;
    bool stopped;
    int answer;
    bool function_hears;
  } cases[] = {
      {"nobody there", kAbsent, kAbsent, false, 1, false},
      {"only a function", kAbsent, 7, false, 7, true},
      {"only a function, switched off", kAbsent, 0, true, 1, false},
      {"the object stops", 0, 1, false, 0, false},
      {"the object answers neither", 2, 0, false, 2, false},
      {"the function stops", 1, 0, false, 0, true},
      {"the object hears though switched off", 0, 1, true, 0, false},
  };
  for (const auto& c : cases) {
    Object object(c.object);
    int count = 3;
    function_answer = c.function;
    function_heard.clear();
    afr_register_callback_object(c.object == kAbsent ? nullptr : &object);
    afr_register_notifications(c.function == kAbsent ? nullptr : Function, NeverCalled);
    c.stopped ? afr_stop_notify_application() : afr_restart_notify_application();

    EXPECT_EQ(afr_notify_application(FRMsg::CFL_FACES_TO_PROCESS, &count), c.answer) << c.what;
    EXPECT_EQ(function_heard.size(), c.function_hears) << c.what;
    EXPECT_EQ(object.heard.size(), c.object != kAbsent) << c.what;
    for (const auto& heard : {function_heard, object.heard}) {
      if (heard.empty()) continue;
      EXPECT_EQ(heard[0].code, 300) << c.what;
      EXPECT_EQ(heard[0].data, &count) << c.what;
    }
  }
}

TEST_F(Notifications, GoOnUnlessTheHostSaysOtherwise) {
  CFRCallBackFunc silent;
  afr_register_callback_object(&silent);
  EXPECT_EQ(afr_notify_application(FRMsg::ABORT_STATUS), 1);
}

}  // namespace
