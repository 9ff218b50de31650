#pragma once

#include <Message_ProgressIndicator.hxx>

/// Stops an algorithm that was started with `limit->Start()` when it has asked often enough whether to go on: each time
/// two entities are to be intersected. The same work always ends at the same place, however busy the machine is.
class StepLimit : public Message_ProgressIndicator {
 public:
  explicit StepLimit(int steps) : m_left(steps) {}

 protected:
  Standard_Boolean UserBreak() override { return --m_left < 0; }
  void Show(const Message_ProgressScope&, Standard_Boolean) override {}

 private:
  int m_left;
};
