/*
 * Judges a cut by what was measured on the body before it. The constructor notes the walls'
 * corners, surfaces and area, the open sides of hollow rounds, the area of round feet, and which
 * faces and how many shells there were, so it must run before anything is changed. AreGone looks
 * at the changed body and fails on the first sign of a wrong cut. When it fails, BoresLaidOpen can
 * still tell which holes were cut open.
 */
#include "modeler/healing/bumps/bump_traces.h"

#include <algorithm>
#include <numeric>

#include "modeler/bodies/lumps.h"
#include "modeler/faces/face_moments.h"
#include "modeler/healing/bumps/bump_ground.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/records/facts.h"

namespace {

FaceSet AllFaces(const MDLBody* body) {
  FaceSet faces;
  for (const MDLFace* face : InOrder(body->faces)) faces.insert(face);
  return faces;
}

}  // namespace

// Members are set in the order in which the class declares them. m_before and m_shells are read
// from m_body, so m_body must stay declared ahead of them.
BumpTraces::BumpTraces(const FaceGroup& walls, const FaceGroup& around, const FaceSet& feet)
    : m_body(walls.front()->body),
      m_walls(walls.begin(), walls.end()),
      m_around(around.begin(), around.end()),
      m_before(AllFaces(m_body)),
      m_area(AreaOf(walls)),
      m_shells(CountShells(m_body)) {
  for (MDLFace* face : around) {
    if (feet.count(face)) m_feet.emplace_back(face, MOD_FACE(face).geometry());
    if (IsHollowRound(face)) m_bores.push_back({MOD_FACE(face), OpenSidesOf(face)});
  }
  for (MDLFace* face : around) {
    if (!feet.count(face) || FormOf(face).kind != MILSurfaceType::cone || IsHollowRound(face)) continue;
    FaceGroup same;
    // A shaft may be split into several faces. Their areas are taken together, so that a single
    // face in their place after the cut doesn't seem to have grown.
    std::copy_if(around.begin(), around.end(), std::back_inserter(same),
                 [face](MDLFace* other) { return MOD_FACE(other).geometry_is_same(MOD_FACE(face)); });
    m_necks.push_back({MOD_FACE(face), AreaOf(same)});
  }
  for (const MOD_FACE& wall : m_walls) m_surfaces.push_back(wall.geometry());
  // Comes last because it matches the walls' edges against m_feet.
  m_corners = CornersOfWalls();
}

bool BumpTraces::AreGone(const BumpGround& ground) const {
  const auto isSound = [](const MOD_FACE& face) { return !Live(face) || IsStillSound(face.data()); };
  const FaceGroup made = NewFaces();
  // New faces are let through only where the ground has ends: there the cut runs along a wall's
  // surface and closes the arm with a face. On any other ground a single new face is enough to
  // fail.
  return !IsMostlyLeft() && !IsStumpLeft(ground.feet) && BoresLaidOpen().empty() && !HasNeckRunOn() &&
         (made.empty() || (!ground.ends.empty() && AreEndsOfArms(made))) && CountShells(m_body) <= m_shells &&
         std::all_of(m_around.begin(), m_around.end(), isSound);
}

double BumpTraces::LengthOf(const std::vector<Corner>& corners) {
  return std::accumulate(corners.begin(), corners.end(), 0.0,
                         [](double length, const Corner& corner) { return length + corner.length; });
}

std::vector<BumpTraces::Corner> BumpTraces::CornersOfWalls() const {
  std::vector<Corner> corners;
  const auto add = [&](MDLCoEdge* side) {
    const FRPosition p = MOD_COEDGE(side).mid_pos();
    // The first foot within the tolerance is taken, by its surface as it was before the cut. The
    // face that now lies across the edge doesn't matter.
    const auto foot = std::find_if(m_feet.begin(), m_feet.end(), [&](const auto& other) {
      return other.second.GetClosestPoint(p).distance(p) < FR_SPLINE_POS_TOL;
    });
    if (foot != m_feet.end()) corners.push_back({p, MOD_COEDGE(side).length(), foot->first});
  };
  for (const MOD_FACE& wall : m_walls)
    if (Live(wall))
      ForEachSide(wall.data(), [&](MDLCoEdge* side) {
        if (IsInnerCorner(side)) add(side);
      });
  return corners;
}

/// Half of an arm would be cut off it.
bool BumpTraces::IsMostlyLeft() const {
  FaceGroup left;
  for (const MOD_FACE& wall : m_walls)
    if (Live(wall)) left.push_back(wall.data());
  // Of walls with an area of 100, 50 may stay, but 51 is too much.
  return 2 * AreaOf(left) > m_area;
}

/// A wall may go on beyond the bump and stand on the ground there too, as it did before.
bool BumpTraces::IsStumpLeft(const FaceSet& ground) const {
  constexpr double kHardlyAny = 0.25;  // beside rounds there may be splinters
  std::vector<Corner> left = CornersOfWalls();
  const double before = LengthOf(m_corners);
  // With corners of 80 before, 60 or more left fails at once, wherever they are. No corners before
  // fails too, as 0 >= 0 holds.
  if (LengthOf(left) >= (1 - kHardlyAny) * before) return true;
  const auto isBeyond = [&](const Corner& corner) {
    return ground.count(corner.foot) && std::any_of(m_corners.begin(), m_corners.end(), [&](const Corner& other) {
             return other.middle.distance(corner.middle) < FR_SPLINE_POS_TOL;
           });
  };
  // Only corners on this ground with the same middle as before are forgiven. One that was
  // shortened has another middle and still counts, as does one on a foot outside this ground. Of
  // 80 before, 20 that remain here make a stump.
  left.erase(std::remove_if(left.begin(), left.end(), isBeyond), left.end());
  return LengthOf(left) >= kHardlyAny * before;
}

FaceGroup BumpTraces::NewFaces() const {
  FaceGroup faces;
  // A face is new when its record wasn't in the body before. One that was only trimmed and kept
  // its record isn't.
  for (MDLFace* face : InOrder(m_body->faces))
    if (!m_before.count(face)) faces.push_back(face);
  return faces;
}

/// Each where a wall was, and small beside the walls. Where two walls cut into something together, it went on under the
/// bump.
bool BumpTraces::AreEndsOfArms(const FaceGroup& faces) const {
  constexpr double kMost = 0.2;  // of the walls
  const auto isWhereWallWas = [this](const MDLFace* face) {
    const FRPosition p = MOD_FACE(const_cast<MDLFace*>(face)).get_point_on_face();
    // One point of the face stands for all of it, and it is held against the surfaces of the
    // walls, which were stored because the walls themselves may be gone by now.
    return std::any_of(m_surfaces.begin(), m_surfaces.end(), [&](const MOD_SURFACE& surface) {
      return surface.GetClosestPoint(p).distance(p) < FR_SPLINE_POS_TOL;
    });
  };
  const auto meetsAnother = [&](MDLFace* face) {
    return std::any_of(faces.begin(), faces.end(), [face](MDLFace* other) {
      // Pieces of one end may touch, as they share a surface. An edge between two different
      // surfaces is what gives away a stump.
      return HaveCommonEdge(face, other) && !MOD_FACE(face).geometry_is_same(MOD_FACE(other));
    });
  };
  return AreaOf(faces) < kMost * m_area && std::all_of(faces.begin(), faces.end(), isWhereWallWas) &&
         std::none_of(faces.begin(), faces.end(), meetsAnother);
}

int BumpTraces::OpenSidesOf(MDLFace* round) {
  int sides = 0;
  ForEachSide(round, [&](MDLCoEdge* side) {
    // Smooth joints don't count, so a hole made of two half rounds has no open sides. Cut along
    // its length, it gets sharp straight edges.
    sides += side->edge->curve && side->edge->curve->type == mil_curve_type::line && IsSharp(side);
  });
  return sides;
}

/// Half of a hole that ran along the ground would be left as a groove.
FaceSet BumpTraces::BoresLaidOpen() const {
  FaceSet opened;
  // Compared with the number before, since a round may have had open sides already, as a slot's
  // end does where it meets a flat at an angle.
  for (const Bore& bore : m_bores)
    if (Live(bore.face) && OpenSidesOf(Live(bore.face)) > bore.openSides) opened.insert(Live(bore.face));
  return opened;
}

/// What stands on the neck of a shaft would leave a thinner shaft.
bool BumpTraces::HasNeckRunOn() const {
  constexpr double kFar = 5;  // times its area
  return std::any_of(m_necks.begin(), m_necks.end(), [](const Neck& neck) {
    // Two halves of 10 each make a neck of 20. It has run on when one face of it is now larger
    // than 100.
    return Live(neck.face) && MomentsOf(neck.face.data()).area > kFar * neck.area;
  });
}
