/*
 * Moves one place forward through a text and keeps one flag that, once down, stays down. Sees
 * skips white space and looks; Expect also steps over what it found; the numbers are built on
 * these two.
 */
#include "udf/templates/text_reader.h"

#include <algorithm>
#include <charconv>

bool UdfTextReader::Sees(const std::string& word) {
  // With just white space left the search gives npos, on which compare would throw; the end of the
  // text is a valid place.
  m_place = std::min(m_text.find_first_not_of(" \t\r\n", m_place), m_text.size());
  return m_isGood && m_text.compare(m_place, word.size(), word) == 0;
}

void UdfTextReader::Expect(const std::string& word) {
  if (Sees(word)) {
    m_place += word.size();
  } else {
    Fail();
  }
}

std::string UdfTextReader::Until(const std::string& mark) {
  const std::size_t end = m_isGood ? m_text.find(mark, m_place) : std::string::npos;
  if (end == std::string::npos) {
    Fail();
    return {};
  }
  const std::string found = m_text.substr(m_place, end - m_place);
  m_place = end + mark.size();
  return found;
}

/// The longest stretch of these characters, as a number.
template <class Value>
Value UdfTextReader::Parse(const char* characters) {
  // The empty word always matches, so this skips white space and tests the flag.
  if (!Sees("")) return {};
  const std::size_t end = std::min(m_text.find_first_not_of(characters, m_place), m_text.size());
  std::string word = m_text.substr(m_place, end - m_place);
  m_place = end;
  // Some hosts run in a language that puts a comma before the decimals.
  std::replace(word.begin(), word.end(), ',', '.');
  Value value{};
  const char* const wordEnd = word.data() + word.size();
  const auto [last, error] = std::from_chars(word.data(), wordEnd, value);
  // The whole word must be used up: 1.2.3 stops after 1.2 and fails, as does an empty word.
  if (error == std::errc() && last == wordEnd) return value;
  Fail();
  return {};
}

long UdfTextReader::Whole(long lowest, long highest) {
  // A failed Parse gives 0, which may lie within the range; the flag still tells.
  const long value = Parse<long>("-0123456789");
  if (value >= lowest && value <= highest) return value;
  Fail();
  return 0;
}

double UdfTextReader::Number() {
  return Parse<double>("-0123456789.,");
}

long UdfTextReader::Whole(const std::string& tag, long lowest, long highest) {
  Expect("<" + tag + ">");
  const long value = Whole(lowest, highest);
  Expect("</" + tag + ">");
  return m_isGood ? value : 0;
}

double UdfTextReader::Number(const std::string& tag) {
  Expect("<" + tag + ">");
  const double value = Number();
  Expect("</" + tag + ">");
  return m_isGood ? value : 0.0;
}
