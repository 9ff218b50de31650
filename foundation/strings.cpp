/*
 * Wraps a standard string behind int positions and int truth values. Both searches pass through
 * one helper that turns npos into -1, and all six comparisons through one strcmp, so they can't
 * disagree. The sums build a new left side and let += do the work, which leaves their operands as
 * they were.
 */
#include "fr/foundation/strings.h"

#include <algorithm>
#include <cstring>

namespace {

int Compare(const FRString& a, const FRString& b) {
  // strcmp stops at the first zero character, so text after one inside a string doesn't count.
  return std::strcmp(a.c_str(), b.c_str());
}

int PlaceOf(std::size_t found) {
  return found == std::string::npos ? -1 : static_cast<int>(found);
}

}  // namespace

FRString& FRString::operator=(const char* text) {
  return *this = FRString(text);
}

FRString& FRString::operator=(char c) {
  m_text = c;
  return *this;
}

int FRString::find(const FRString& part) const {
  return PlaceOf(m_text.find(part.m_text));
}

int FRString::find(char c) const {
  return PlaceOf(m_text.find(c));
}

FRString& FRString::operator+=(const FRString& tail) {
  m_text += tail.m_text;
  return *this;
}

FRString& FRString::operator+=(char c) {
  m_text += c;
  return *this;
}

FRString FRString::substr(int pos, int count) const {
  FRString part;
  pos = std::max(pos, 0);
  // The count runs from the clamped start: on "abc", substr(-1, 2) gives "ab". A start at or past
  // the end gives an empty string.
  if (pos < length() && count > 0) part.m_text = m_text.substr(pos, count);
  return part;
}

FRString& FRString::replace(int pos, int count, const FRString& with) {
  if (pos < 0 || pos > length()) return *this;
  // A position equal to the length passes the check and appends. A negative count replaces
  // everything up to the end.
  m_text.replace(pos, count < 0 ? std::string::npos : count, with.m_text);
  return *this;
}

int operator==(const FRString& a, const FRString& b) {
  return Compare(a, b) == 0;
}
int operator!=(const FRString& a, const FRString& b) {
  return Compare(a, b) != 0;
}
int operator<(const FRString& a, const FRString& b) {
  return Compare(a, b) < 0;
}
int operator<=(const FRString& a, const FRString& b) {
  return Compare(a, b) <= 0;
}
int operator>(const FRString& a, const FRString& b) {
  return Compare(a, b) > 0;
}
int operator>=(const FRString& a, const FRString& b) {
  return Compare(a, b) >= 0;
}

FRString operator+(const FRString& a, const FRString& b) {
  FRString sum = a;
  return sum += b;
}

FRString operator+(char a, const FRString& b) {
  FRString sum;
  sum = a;
  return sum += b;
}

FRString operator+(const FRString& a, char b) {
  FRString sum = a;
  return sum += b;
}

FRString FRLogUtil::Itoa(int n) {
  return std::to_string(n).c_str();
}
