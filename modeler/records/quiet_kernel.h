#pragma once

/// While one lives, nothing that Open CASCADE says on this thread reaches the host's output: neither through the
/// printers that the host has set up, nor what some algorithms write straight to the standard streams.
class QuietKernel {
 public:
  QuietKernel();
  ~QuietKernel();
  QuietKernel(const QuietKernel&) = delete;
  QuietKernel& operator=(const QuietKernel&) = delete;
};
