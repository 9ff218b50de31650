#pragma once

#include <Message_ProgressIndicator.hxx>
#include <chrono>

/// Stops an algorithm that was started with `limit->Start()` when its time is up.
class TimeLimit : public Message_ProgressIndicator {
 public:
  explicit TimeLimit(double seconds)
      : end_(std::chrono::steady_clock::now() +
             std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<double>(seconds))) {}

 protected:
  Standard_Boolean UserBreak() override { return std::chrono::steady_clock::now() > end_; }
  void Show(const Message_ProgressScope&, Standard_Boolean) override {}

 private:
  std::chrono::steady_clock::time_point end_;
};
