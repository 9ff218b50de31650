#pragma once

#include <cstdio>

#include "fr/export.h"
#include "fr/foundation/messages.h"

/// Details that a host may hang on an outcome. The library makes none.
class FR_API FRErrorInfo {
 public:
  virtual ~FRErrorInfo();
};

/// What became of a call: 0 for success, or the code of a message that tells what failed.
/// Owns nothing of what it points to.
class FR_API FROutcome {
 public:
  FROutcome(int code = 0, FRErrorInfo* info = nullptr) : m_code(code), m_info(info) {}
  FROutcome(FRMsg message, FRErrorInfo* info = nullptr) : FROutcome(FRMessageCode(message), info) {}

  int ok() const { return m_code == 0; }
  int IsOk() const { return ok(); }
  int GetErrorCode() const { return m_code; }
  FRErrorInfo* GetErrorInfo() const { return m_info; }
  void SetErrorInfo(FRErrorInfo* info) { m_info = info; }
  void* GetErrorData() const { return m_data; }
  void SetErrorData(void* data) { m_data = data; }

  FRMessage GetErrorMessage() const { return FRGetMessage(m_code); }
  /// The text of the message; null for success and for unknown codes.
  const char* error_details() const { return GetErrorMessage().text; }
  /// The name of the catalogue that holds the code, null when there is none.
  const char* GetModuleName() const { return FRGetModuleName(m_code); }
  void debug(FILE* file) const;

 private:
  int m_code;
  FRErrorInfo* m_info;
  void* m_data = nullptr;
};
