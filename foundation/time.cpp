/*
 * Keeps a time stamp in whole seconds, measures the time elapsed since then, and turns times into
 * text.
 */
#include <ctime>

#include "fr/foundation/time.h"

namespace {

long long Now() {
  return std::time(nullptr);
}

}  // namespace

long long FRTime::SetTimeStamp(long long stamp) {
  // After the swap the parameter holds the former stamp, which goes back to the caller.
  std::swap(stamp, m_stamp);
  return stamp;
}

void FRTime::ResetTimeStamp() {
  m_stamp = Now();
}

double FRTime::GetTimeElapsed() const {
  return static_cast<double>(Now() - m_stamp);
}

FRString FRTime::GetTickCount() const {
  const std::time_t now = std::time(nullptr);
  const FRString text = std::asctime(std::localtime(&now));
  return text.substr(0, text.length() - 1);  // without its line end
}

FRString FRTime::FormatTime(double seconds) {
  const int s = static_cast<int>(seconds), m = s / 60, h = m / 60;
  // Each part is what the larger units leave, without leading zeros: 3725.9 is cut to 3725 and
  // gives "1 : 2 : 5".
  return FRLogUtil::Itoa(h) + " : " + FRLogUtil::Itoa(m - 60 * h) + " : " + FRLogUtil::Itoa(s - 60 * m);
}

void FRTime::PrintTimeElapsed(const FRTime& time, std::ostream& out) {
  out << FormatTime(time.GetTimeElapsed()).c_str();
}

void FRTime::PrintCurrentTime(std::ostream& out) {
  out << FRTime().GetTickCount().c_str();
}
