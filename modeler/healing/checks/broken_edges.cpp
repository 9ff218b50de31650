#include "modeler/healing/checks/broken_edges.h"

#include <Geom_Plane.hxx>
#include <algorithm>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/faces/face_moments.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/intersections/clearance.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kNarrow = 1.5;  // times a break's width

bool IsFreeForm(const MDLCoEdge* side) {
  return !ElementaryClearance(side->loop->face->surface->geom);
}

/// The faces stick out there, and turn by clearly less than a right angle. Or not at all: a round that is a free form
/// runs on straight, where a plain one turns back.
bool IsBlunt(MDLCoEdge* side) {
  constexpr double kLeastAlike = 0.3;  // cosine
  const mil_ed_convexity bend = MOD_COEDGE(side).edge_mid_convexity();
  if (bend == mil_ed_convexity::smoothConvex) return IsFreeForm(side) || IsFreeForm(side->partner[0]);
  return bend == mil_ed_convexity::convex &&
         NormalAt(side, MiddleOf(side)) % NormalAt(side->partner[0], MiddleOf(side)) > kLeastAlike;
}

/// How far the gap sticks out where the face beyond the side runs on: so much of it would stay open. Nothing where a
/// plate's top closes over a pocket. A free form is taken to run on straight.
double LeftOpenBy(const MDLCoEdge* side, const FaceGroup& gone) {
  const MDLCoEdge* const beyond = side->partner[0];
  const FRPosition foot = MOD_COEDGE(const_cast<MDLCoEdge*>(side)).mid_pos();
  ClearanceOf clearance = ElementaryClearance(beyond->loop->face->surface->geom);
  if (!clearance)
    clearance = ElementaryClearance(new Geom_Plane(ToPnt(foot), gp_Dir(ToVec(NormalAt(beyond, MiddleOf(side))))));
  const bool isOutward = clearance(ToPnt(foot)).away.Dot(ToVec(NormalAt(beyond, MiddleOf(side)))) > 0;
  double farthest = 0;
  for (const MDLFace* face : gone)
    ForEachSide(face, [&](MDLCoEdge* other) {
      const double distance = clearance(ToPnt(MOD_COEDGE(other).mid_pos())).distance;
      farthest = std::max(farthest, isOutward ? distance : -distance);
    });
  return farthest;
}

/// A break turns from the faces that go to others.
bool IsBluntBeyond(const MDLFace* face, const FaceSet& gone) {
  bool isBlunt = false;
  ForEachSide(face, [&](MDLCoEdge* side) {
    MDLFace* const across = FaceAcross(side);
    isBlunt = isBlunt || (across && across != face && !gone.count(across) && IsBlunt(side));
  });
  return isBlunt;
}

/// As the strip along a straight edge has. A ring has none, nor has the patch where bevels meet in a corner.
bool HasEnds(const MDLFace* face) {
  bool hasEnds = false;
  ForEachSide(face, [&](MDLCoEdge* side) { hasEnds = hasEnds || !IsBlunt(side); });
  return hasEnds;
}

double SizeOf(const FRBox& box) {
  return (box.high() - box.low()).len();
}

double LengthOfInnerCorners(const MDLFace* face) {
  double length = 0;
  ForEachSide(face, [&](MDLCoEdge* side) { length += IsInnerCorner(side) ? MOD_COEDGE(side).length() : 0; });
  return length;
}

/// Of a strip.
double WidthOf(const MDLFace* face) {
  double border = 0;
  ForEachSide(face, [&](MDLCoEdge* side) { border += MOD_COEDGE(side).length(); });
  return border > 0 ? 2 * MomentsOf(face).area / border : 0;
}

/// What it may get of these before it stands round a hollow. At a strip, any that is longer than the mitres at both
/// ends leads along it, however wide the hollow was. But a patch may stay as a nick.
double MostInnerCorners(const MDLFace* face, double leftOpen) {
  return LengthOfInnerCorners(face) + (HasEnds(face) ? 2 * kNarrow * WidthOf(face) : leftOpen);
}

}  // namespace

BrokenEdges::BrokenEdges(const FaceGroup& gone) {
  const FaceSet set(gone.begin(), gone.end());
  FaceSet seen = set, judged = set;
  FaceGroup around;
  for (const MDLFace* face : gone)
    ForEachSide(face, [&](MDLCoEdge* side) {
      MDLFace* const beyond = FaceAcross(side);
      if (!beyond) return;
      if (seen.insert(beyond).second) around.push_back(beyond);
      if (judged.count(beyond) || !IsBlunt(side)) return;  // a plate has thousands of sides, and mostly isn't
      judged.insert(beyond);
      if (!IsBluntBeyond(beyond, set)) return;
      const double leftOpen = LeftOpenBy(side, gone);
      m_breaks.push_back({MOD_FACE(beyond), 0, WidthOf(beyond), MostInnerCorners(beyond, leftOpen), leftOpen});
    });
  for (Break& broken : m_breaks) {
    FRBox box;
    for (MDLFace* face : around)  // what a slot has cut in two may join again
      if (broken.face.geometry_is_same2(MOD_FACE(face))) box |= MOD_FACE(face).get_box();
    broken.size = SizeOf(box);
  }
}

bool BrokenEdges::AreLeftAlone() const {
  constexpr double kFar = 5;
  return std::any_of(m_breaks.begin(), m_breaks.end(), [](const Break& before) {
    if (!Live(before.face)) return false;
    const bool isRoundHollow = LengthOfInnerCorners(before.face.data()) > before.mostInnerCorners;
    return SizeOf(before.face.get_box()) > kFar * before.size ||
           (isRoundHollow && before.leftOpen > kNarrow * before.width);
  });
}
