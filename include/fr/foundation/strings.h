#pragma once

#include <ostream>
#include <string>

#include "fr/export.h"

/// The text type of the interface. A null pointer is an empty text.
class FR_API FRString {
 public:
  FRString() = default;
  FRString(const char* text) : m_text(text ? text : "") {}

  FRString& operator=(const char* text);
  FRString& operator=(char c);

  char& operator[](int i) { return m_text[static_cast<std::size_t>(i)]; }
  char operator[](int i) const { return m_text[static_cast<std::size_t>(i)]; }
  const char* c_str() const { return m_text.c_str(); }
  int length() const { return static_cast<int>(m_text.size()); }

  /// The first place, or -1.
  int find(const FRString& part) const;
  int find(char c) const;

  FRString& operator+=(const FRString& tail);
  FRString& operator+=(char c);

  /// What lies outside the text is left out.
  FRString substr(int pos, int count) const;
  /// A negative count replaces everything from `pos` on. Does nothing for a place outside the text.
  FRString& replace(int pos, int count, const FRString& with);

 private:
  std::string m_text;
};

// Byte by byte, up to the first NUL.
FR_API int operator==(const FRString& a, const FRString& b);
FR_API int operator!=(const FRString& a, const FRString& b);
FR_API int operator<(const FRString& a, const FRString& b);
FR_API int operator<=(const FRString& a, const FRString& b);
FR_API int operator>(const FRString& a, const FRString& b);
FR_API int operator>=(const FRString& a, const FRString& b);

FR_API FRString operator+(const FRString& a, const FRString& b);
FR_API FRString operator+(char a, const FRString& b);
FR_API FRString operator+(const FRString& a, char b);

class FR_API FRLogUtil {
 public:
  static FRString Itoa(int n);
};
