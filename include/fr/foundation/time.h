#pragma once

#include "fr/foundation/strings.h"

/// A timer that counts seconds from its stamp.
class FR_API FRTime {
 public:
  FRTime() { ResetTimeStamp(); }

  /// The previous stamp, in seconds since 1970.
  long long SetTimeStamp(long long stamp);
  void ResetTimeStamp();
  double GetTimeElapsed() const;
  /// The present local time, such as "Thu Jan  1 00:00:00 1970".
  FRString GetTickCount() const;

  /// Hours, minutes and seconds: "1 : 2 : 5".
  static FRString FormatTime(double seconds);
  static void PrintTimeElapsed(const FRTime& time, std::ostream& out);
  static void PrintCurrentTime(std::ostream& out);

 private:
  long long m_stamp;
};
