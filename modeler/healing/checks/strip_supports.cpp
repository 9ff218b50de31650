#include "modeler/healing/checks/strip_supports.h"

#include <algorithm>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/healing/checks/walls.h"

namespace {

using Sides = std::vector<MDLCoEdge*>;

double LengthOf(MDLCoEdge* side) {
  return MOD_COEDGE(side).length();
}

bool IsShorter(MDLCoEdge* one, MDLCoEdge* other) {
  return LengthOf(one) < LengthOf(other);
}

/// A round, however short, runs smoothly into what it lies between. Of a bevel only the length tells.
bool LiesBetweenFirstAndThird(const MDLFace* face, const Sides& sides) {
  constexpr double kClearlyLonger = 2;  // a bevel may be wider than it is long
  if (IsRound(face)) return !IsSharp(sides[0]) && IsSharp(sides[1]) && !IsSharp(sides[2]) && IsSharp(sides[3]);
  return LengthOf(sides[0]) + LengthOf(sides[2]) > kClearlyLonger * (LengthOf(sides[1]) + LengthOf(sides[3]));
}

/// The first and third lie along it, the others at its ends. None when the face is no strip, or a free form, of which
/// it can't be told.
Sides SidesOfStrip(const MDLFace* face) {
  Sides sides;
  ForEachSide(face, [&](MDLCoEdge* side) { sides.push_back(side); });
  const bool meetsTwoFaces = sides.size() == 5;  // at one end, where the longer side tells
  if (meetsTwoFaces) sides.erase(std::min_element(sides.begin(), sides.end(), IsShorter));
  if (face->loopCount != 1 || sides.size() != 4 || !std::all_of(sides.begin(), sides.end(), FaceAcross)) return {};
  if (MOD_FACE(const_cast<MDLFace*>(face)).analytic_type() == mil_surf_type::general) return {};
  if (LiesBetweenFirstAndThird(face, sides)) return sides;
  std::rotate(sides.begin(), sides.begin() + 1, sides.end());
  return LiesBetweenFirstAndThird(face, sides) ? sides : Sides();
}

/// At least one end bends the other way. The next piece of a smooth rim is no end.
bool EndsInOtherCorner(const Sides& sides) {
  const bool isInner = IsInnerCorner(sides[0]);
  return (IsInnerCorner(sides[1]) != isInner || IsInnerCorner(sides[3]) != isInner) && IsSharp(sides[1]) &&
         IsSharp(sides[3]);
}

/// The two of a sheet can't, nor can a face with itself.
bool CanMeet(const MDLCoEdge* one, const MDLCoEdge* other) {
  constexpr double kHardlyTapered = 0.3;  // sine
  return one->loop->face != other->loop->face &&
         (NormalAt(one, MiddleOf(one)) * NormalAt(other, MiddleOf(other))).len() > kHardlyTapered;
}

double SharedLength(const MDLFace* a, const MDLFace* b) {
  if (a->loopCount > b->loopCount) std::swap(a, b);  // a plate may have thousands
  double length = 0;
  ForEachSide(a, [&](MDLCoEdge* side) { length += FaceAcross(side) == b ? LengthOf(side) : 0; });
  return length;
}

}  // namespace

StripSupports::StripSupports(const FaceGroup& gone) {
  const Sides sides = gone.size() == 1 ? SidesOfStrip(gone.front()) : Sides();
  if (sides.empty() || IsInnerCorner(sides[0]) != IsInnerCorner(sides[2])) return;
  if (!CanMeet(sides[0]->partner[0], sides[2]->partner[0])) return;
  m_direction = IsInnerCorner(sides[0]) ? -1 : 1;
  if (!EndsInOtherCorner(sides)) return;
  m_one = FaceAcross(sides[0]);
  m_other = FaceAcross(sides[2]);
  m_length = std::min(LengthOf(sides[0]), LengthOf(sides[2]));
}

bool StripSupports::HaveMet() const {
  constexpr double kMost = 0.5;  // mitres at its ends take some
  return !m_one || !m_one->live || !m_other->live || SharedLength(m_one, m_other) > kMost * m_length;
}
