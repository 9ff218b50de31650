#include "lines.h"

#include <algorithm>
#include <iostream>
#include <vector>

#include "rooms.h"

// The steps look at the part in different states. So one may see a hollow whole of which another saw a piece: the round
// end of a keyhole, a bore without its flat, or a slit without the seat behind it. A stepped pocket, or one that a slot
// crosses, may be seen in two pieces between the same walls. A person sees one feature.

namespace {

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
bool StandsByItself(const Line& line) {
  constexpr const char* kKinds[] = {"step", "rib", "fillet", "chamfer"};
  return AnyOf(kKinds, [&](const char* kind) { return line.kind == kind; });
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

/// It ends in a flat side that goes on beyond it. The wall of a slot in it doesn't.
bool IsFlushWith(const MOD_FACE& side, const Faces& block) {
  const Faces around = FacesBeyond(OuterEdges(side), IsSharpEdge);
  return IsFlat(side) && Without(around, block).Count() > 0 &&
         AnyOf(around, [&](const MOD_FACE& wall) { return wall.is_planar() && block.Contains(wall); });
}

/// Through the rib or boss to a side of the part that it is flush with, as in a gusset: no wall would be left around
/// them. The bore of a round boss goes on below that.
Faces WindowsToFlushSides(const Faces& block) {
  Faces windows;
  for (const MOD_COEDGE& mouth : EdgesOf(block)) {
    if (mouth.loop().external() || !IsSharpEdge(mouth)) continue;
    const Faces window = GrownFrom(Faces().Append(mouth.owner_face_partner()), [&](const MOD_COEDGE& edge) {
      const MOD_FACE next = edge.owner_face_partner();
      return !block.Contains(next) && (!IsSharpEdge(edge) || SideOfAxis(next) < 0);
    });
    const Faces sides = Without(Without(FacesBeyond(EdgesOf(window), IsSharpEdge), block), window);
    if (sides.Count() == 1 && IsFlushWith(sides[0], block)) windows.AddUniqueList(window);
  }
  return Without(windows, block);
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
    const auto same = std::find_if(whole.begin(), whole.end(), [&](const Line& other) {
      return !other.isPrinted && LieBetweenSameWalls(line, other);
    });
    if (same == whole.end())
      whole.push_back(line);
    else
      *same = Joined(*same, line);
  }
  return whole;
}

/// A hole may have steps, but a groove or a keyway in it is a feature of its own, and a slit beside it may be the rest
/// of a larger one.
bool IsPlainHole(const Line& hole) {
  const MOD_FACE wall = LargestFace(hole.faces);
  const std::optional<Cone> cone = wall.is_planar() ? std::nullopt : ConeOf(wall);
  const auto runsAlong = [&](const MOD_COEDGE& edge) { return std::abs(edge.mid_tangent() % cone->axis) > 0.9; };
  return cone && !AnyPair(hole.faces, LookAtEachOther) &&
         NoneOf(EdgesOf(hole.faces), [&](const MOD_COEDGE& edge) { return IsSharpEdge(edge) && runsAlong(edge); });
}

/// Nothing found later can change its line: it goes on nowhere, as the part sticks out all around it, and nothing
/// stands in it.
bool IsSettled(const Line& line) {
  const Faces all = Faces(line.faces).AddUniqueList(line.with);
  const auto isWithin = [&](const MOD_COEDGE& edge) { return all.Contains(edge.owner_face_partner()); };
  const std::vector<MOD_COEDGE> edges = EdgesOf(all);
  if (line.kind == "boss")
    return NoneOf(edges, [&](const MOD_COEDGE& edge) { return isWithin(edge) && IsHollowCorner(edge); });
  if (!AllOf(edges, [&](const MOD_COEDGE& edge) { return isWithin(edge) || IsSharpEdge(edge); })) return false;
  if (line.kind == "hole") return IsPlainHole(line);
  return NoneOf(edges, [&](const MOD_COEDGE& edge) { return isWithin(edge) && IsSharpEdge(edge); });
}

}  // namespace

Lines::Lines(const MOD_BODY& body, int facesBefore) : m_faces(FacesOn(body)), m_facesBefore(facesBefore) {
  for (const MOD_FACE& face : m_faces) m_numbers[MOD_ENT(face).data()] = ++facesBefore;
}

void Lines::Add(const Feature& feature) {
  const auto facesOf = [this](const std::vector<int>& numbers) {
    Faces faces;
    for (const int number : numbers) faces.Append(m_faces[number - m_facesBefore - 1]);
    return faces;
  };
  Line line{feature.kind, feature.sizes, facesOf(feature.picked.faces), facesOf(feature.picked.with)};
  if (line.kind == "rib" || line.kind == "boss")
    line.with.AddUniqueList(WindowsToFlushSides(Faces(line.faces).AddUniqueList(line.with)));
  if (StandsByItself(line)) Print(line);
  if (line.kind == "rib") m_ribs.push_back(line);
  if (StandsByItself(line)) return;
  const auto isOpenPiece = [&](const Line& other) { return !other.isPrinted && IsFeatureIn(other, line); };
  line.isPrinted = IsSettled(line) && NoneOf(m_others, isOpenPiece);
  if (line.isPrinted) Print(WithoutOthers(line, m_others, m_ribs));
  m_others.push_back(line);
}

void Lines::PrintRest() const {
  const std::vector<Line> whole = WholeOnes(m_others);
  for (const Line& line : whole)
    if (!line.isPrinted) Print(WithoutOthers(line, whole, m_ribs));
}

void Lines::Print(const Line& line) const {
  const auto printFaces = [this](const char* word, const Faces& faces) {
    const char* separator = word;
    for (const FRFACE& face : faces) {
      std::cout << separator << m_numbers.at(MOD_ENT(face).data());
      separator = ",";
    }
  };
  std::cout << line.kind;
  printFaces(" faces=", line.faces);
  printFaces(" with=", line.with);
  std::cout << line.sizes << std::endl;
}
