#pragma once

#include <string>

/// Reads tagged text that may have been damaged or forged. The first thing that isn't as expected
/// ends it: from then on every answer is a null one.
class UdfTextReader {
 public:
  explicit UdfTextReader(const std::string& text) : m_text(text) {}
  bool IsGood() const { return m_isGood; }
  void Fail() { m_isGood = false; }

  /// Whether this comes next, after white space.
  bool Sees(const std::string& word);
  void Expect(const std::string& word);
  /// Text up to a mark, which is passed over.
  std::string Until(const std::string& mark);

  long Whole(long lowest, long highest);
  double Number();
  /// The same between <tag> and </tag>.
  long Whole(const std::string& tag, long lowest, long highest);
  double Number(const std::string& tag);

 private:
  template <class Value>
  Value Parse(const char* characters);

  const std::string& m_text;
  std::size_t m_place = 0;
  bool m_isGood = true;
};
