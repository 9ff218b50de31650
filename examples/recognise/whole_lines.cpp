#include "whole_lines.h"

#include <algorithm>
#include <iostream>
#include <string>

#include "faces.h"

// The steps look at the part in different states. So one may see a hollow whole of which another saw a piece: the round
// end of a keyhole, a bore without its flat, or a slit without the seat behind it. A person sees one feature.

namespace {

struct Line {
  std::string text, kind;
  std::vector<std::string> faces, all;  // the second with what else goes with them
};

std::vector<std::string> NumbersAfter(const std::string& word, const std::string& text) {
  std::vector<std::string> numbers;
  const std::size_t start = text.find(word);
  if (start == std::string::npos) return numbers;
  const std::size_t first = start + word.size();
  std::istringstream list(text.substr(first, text.find(' ', first) - first));
  for (std::string number; std::getline(list, number, ',');) numbers.push_back(number);
  return numbers;
}

Line Parsed(const std::string& text) {
  Line line{text, text.substr(0, text.find(' ')), NumbersAfter(" faces=", text), NumbersAfter(" with=", text)};
  line.all.insert(line.all.end(), line.faces.begin(), line.faces.end());
  std::sort(line.faces.begin(), line.faces.end());
  std::sort(line.all.begin(), line.all.end());
  return line;
}

/// A step in a slot and a groove in a bore are seen besides these.
bool MayBePiece(const std::string& kind, const std::string& ofKind) {
  constexpr const char* kPieces[][2] = {{"hole", "hole"},   {"hole", "pocket"}, {"hole", "slot"},  {"pocket", "pocket"},
                                        {"slot", "pocket"}, {"slot", "slot"},   {"slot", "groove"}};
  return AnyOf(kPieces, [&](const auto& piece) { return piece[0] == kind && piece[1] == ofKind; });
}

bool IsWithin(const Line& piece, const Line& whole) {
  return piece.all.size() < whole.all.size() &&
         std::includes(whole.all.begin(), whole.all.end(), piece.faces.begin(), piece.faces.end());
}

}  // namespace

WholeLines::WholeLines(const MOD_BODY& body, const Numbering& number) : m_shown(std::cout.rdbuf(m_lines.rdbuf())) {
  for (const MOD_FACE& face : FacesOn(body)) m_areas[number(Faces().Append(face))] = face.area(1e-3);
}

WholeLines::~WholeLines() {
  constexpr double kLeast = 0.33;  // of the whole: what is smaller is a feature in it
  std::cout.rdbuf(m_shown);
  std::vector<Line> lines;
  std::istringstream text(m_lines.str());
  for (std::string line; std::getline(text, line);) lines.push_back(Parsed(line));
  const auto commonArea = [&](const Line& whole, const Line& piece) {
    double area = 0;
    for (const std::string& face : whole.faces)
      if (std::binary_search(piece.faces.begin(), piece.faces.end(), face)) area += m_areas[face];
    return area;
  };
  const auto isPiece = [&](const Line& line) {
    return AnyOf(lines, [&](const Line& whole) {
      return MayBePiece(line.kind, whole.kind) && IsWithin(line, whole) &&
             commonArea(whole, line) > kLeast * commonArea(whole, whole);
    });
  };
  for (const Line& line : lines)
    if (!isPiece(line)) std::cout << line.text << '\n';
  std::cout << std::flush;
}
