#pragma once

#include <Message_ProgressIndicator.hxx>
#include <ctime>

/// Stops an algorithm that was started with `limit->Start()` when it has worked long enough. Other
/// programs on the machine don't count, as the outcome would depend on them.
class TimeLimit : public Message_ProgressIndicator {
 public:
  explicit TimeLimit(double seconds) : end_(Now() + seconds) {}

 protected:
  Standard_Boolean UserBreak() override { return Now() > end_; }
  void Show(const Message_ProgressScope&, Standard_Boolean) override {}

 private:
  static double Now() {
#ifdef CLOCK_THREAD_CPUTIME_ID
    timespec time;
    if (clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time) == 0) return time.tv_sec + 1e-9 * time.tv_nsec;
#endif
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
  }

  const double end_;
};
