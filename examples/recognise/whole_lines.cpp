#include "whole_lines.h"

#include <algorithm>
#include <iostream>
#include <vector>

#include "faces.h"
#include "rooms.h"

// The steps look at the part in different states. So one may see a hollow whole of which another saw a piece: the round
// end of a keyhole, a bore without its flat, or a slit without the seat behind it. A stepped pocket, or one that a slot
// crosses, may be seen in two pieces between the same walls. A person sees one feature.

namespace {

using FacesByNumber = std::unordered_map<std::string, MOD_FACE>;

struct Line {
  std::string kind, sizes;
  Faces faces, with;
};

/// The faces after a word; takes both off the text.
Faces TakeFaces(const std::string& word, std::string& text, const FacesByNumber& byNumber) {
  Faces faces;
  if (text.compare(0, word.size(), word) != 0) return faces;
  const std::size_t end = std::min(text.find(' ', 1), text.size());
  std::istringstream list(text.substr(word.size(), end - word.size()));
  for (std::string number; std::getline(list, number, ',');) faces.Append(byNumber.at(number));
  text.erase(0, end);
  return faces;
}

Line Parsed(const std::string& text, const FacesByNumber& byNumber) {
  const std::size_t end = std::min(text.find(' '), text.size());
  Line line{text.substr(0, end), text.substr(end), {}, {}};
  line.faces = TakeFaces(" faces=", line.sizes, byNumber);
  line.with = TakeFaces(" with=", line.sizes, byNumber);
  return line;
}

/// A step in a slot and a groove in a bore are seen besides these.
bool MayBePiece(const std::string& kind, const std::string& ofKind) {
  constexpr const char* kPieces[][2] = {{"hole", "hole"},   {"hole", "pocket"}, {"hole", "slot"},  {"pocket", "pocket"},
                                        {"slot", "pocket"}, {"slot", "slot"},   {"slot", "groove"}};
  return AnyOf(kPieces, [&](const auto& piece) { return piece[0] == kind && piece[1] == ofKind; });
}

Faces Common(const Line& a, const Line& b) {
  return Those(a.faces, [&](const MOD_FACE& face) { return b.faces.Contains(face); });
}

bool IsPiece(const Line& line, const Line& whole) {
  constexpr double kLeast = 0.33;  // of the whole: what is smaller is a feature in it
  const bool isSmaller = line.faces.Count() + line.with.Count() < whole.faces.Count() + whole.with.Count();
  return isSmaller && MayBePiece(line.kind, whole.kind) &&
         Without(Without(line.faces, whole.faces), whole.with).Count() == 0 &&
         AreaOf(Common(line, whole)) > kLeast * AreaOf(whole.faces);
}

/// Of two hollows side by side under one ceiling no faces do.
bool GoOn(const MOD_FACE& a, const MOD_FACE& b) {
  return !a.find_common_coedge(b).isNULL() || (!a.is_planar() && a.geometry_is_same(b));
}

/// Two walls that look at each other are most of both.
bool LieBetweenSameWalls(const Line& a, const Line& b) {
  if (a.kind != b.kind || (a.kind != "slot" && a.kind != "pocket")) return false;
  const Faces common = Common(a, b);
  const double least = std::max(AreaOf(a.faces), AreaOf(b.faces)) / 4;
  const Faces large = Those(common, [&](const MOD_FACE& wall) { return wall.area(1e-3) > least; });
  return AnyPair(large, LookAtEachOther) && AnyPair(Without(a.faces, common), Without(b.faces, common), GoOn);
}

Line Joined(Line line, const Line& other) {
  line.faces.AddUniqueList(other.faces);
  line.sizes = line.kind == "pocket" ? DepthOf(line.faces) : WidthOf(line.faces);
  line.with = Without(line.with.AddUniqueList(other.with), line.faces);
  return line;
}

/// A step and a rib have walls in common with the hollow beside them, and the rounds between its walls are its own.
bool StandsByItself(const std::string& line) {
  constexpr const char* kKinds[] = {"step", "rib", "fillet", "chamfer"};
  return AnyOf(kKinds, [kind = line.substr(0, line.find(' '))](const char* other) { return kind == other; });
}

bool IsFeatureIn(const Line& line, const Line& whole) {
  return line.faces.Count() > 0 && line.faces.Count() < whole.faces.Count() &&
         Without(line.faces, whole.faces).Count() == 0;
}

/// The faces of a rib that stands in a hollow, with its ends; none of one that has a side in each of two hollows.
Faces RibIn(const Faces& hollow, const Line& rib) {
  const Faces sides = Those(rib.faces, [&](const MOD_FACE& side) { return side.is_planar() && hollow.Contains(side); });
  const bool hasBoth = AnyPair(sides, [](const MOD_FACE& a, const MOD_FACE& b) {
    return a.planar_normal() % b.planar_normal() < -0.99 && !LookAtEachOther(a, b);
  });
  if (!hasBoth) return {};
  return GrownFrom(
      sides, [&](const MOD_COEDGE& edge) { return IsSharpEdge(edge) && hollow.Contains(edge.owner_face_partner()); });
}

/// What has a line of its own, as a groove in a bore or a niche in a pocket, is only picked with the larger feature.
Line WithoutOthers(Line line, const std::vector<Line>& all, const std::vector<Line>& ribs) {
  const Faces whole = line.faces;
  for (const Line& other : all)
    if (IsFeatureIn(other, {line.kind, "", whole, {}})) line.faces = Without(line.faces, other.faces);
  for (const Line& rib : ribs) line.faces = Without(line.faces, RibIn(whole, rib));
  if (line.faces.Count() == 0) line.faces = whole;
  line.with.AddUniqueList(Without(whole, line.faces));
  return line;
}

std::vector<Line> WholeOnes(const std::vector<Line>& lines) {
  std::vector<Line> whole;
  for (const Line& line : lines) {
    if (AnyOf(lines, [&](const Line& other) { return IsPiece(line, other); })) continue;
    const auto same =
        std::find_if(whole.begin(), whole.end(), [&](const Line& other) { return LieBetweenSameWalls(line, other); });
    if (same == whole.end())
      whole.push_back(line);
    else
      *same = Joined(*same, line);
  }
  return whole;
}

}  // namespace

WholeLines::WholeLines(const MOD_BODY& body, const Numbering& number)
    : m_number(number), m_shown(std::cout.rdbuf(this)) {
  for (const MOD_FACE& face : FacesOn(body)) m_faces[number(Faces().Append(face))] = face;
}

int WholeLines::sync() {
  std::istringstream printed(str());
  str({});
  std::ostream shown(m_shown);
  for (std::string line; std::getline(printed, line);) {
    if (StandsByItself(line)) shown << line << std::endl;
    if (line.compare(0, 4, "rib ") == 0)
      m_ribs.push_back(line);
    else if (!StandsByItself(line))
      m_waiting.push_back(line);
  }
  return 0;
}

WholeLines::~WholeLines() {
  std::cout << std::flush;
  std::cout.rdbuf(m_shown);
  std::vector<Line> lines, ribs;
  for (const std::string& line : m_waiting) lines.push_back(Parsed(line, m_faces));
  for (const std::string& rib : m_ribs) ribs.push_back(Parsed(rib, m_faces));
  const std::vector<Line> whole = WholeOnes(lines);
  for (const Line& each : whole) {
    const Line line = WithoutOthers(each, whole, ribs);
    std::cout << line.kind << " faces=" << m_number(line.faces);
    if (line.with.Count() > 0) std::cout << " with=" << m_number(line.with);
    std::cout << line.sizes << '\n';
  }
  std::cout << std::flush;
}
