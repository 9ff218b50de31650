#pragma once

#include <Message_ProgressIndicator.hxx>

/// Stops an algorithm that was started with `limit->Start()` when it has asked often enough whether to go on: each time
/// two entities are to be intersected. The same work always ends at the same place, however busy the machine is.
class StepLimit : public Message_ProgressIndicator {
 public:
  explicit StepLimit(int steps) : m_most(steps) {}
  int Taken() const { return m_taken; }

 protected:
  Standard_Boolean UserBreak() override { return ++m_taken > m_most; }
  void Show(const Message_ProgressScope&, Standard_Boolean) override {}

 private:
  const int m_most;
  int m_taken = 0;
};
