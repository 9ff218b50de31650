/*
 * Makes the bump a solid of its own by dividing the space around it into cells. Make gives
 * CutSpace the faces, then the whole surfaces of those that part the bump from the rest, cuts, and
 * lets FindCells mark the cells that belong to the bump. Touched and Others read these marks, so
 * they are to be called after Make.
 */
#include "modeler/healing/bumps/bump_piece.h"

#include <algorithm>
#include <cmath>

#include "modeler/faces/face_moments.h"
#include "modeler/healing/hollows/faces_beyond.h"

namespace {

/// The ground may fall away beside a foot: what is before that slope stands out, though it is behind the other one.
bool StandsOut(const FaceSet& before, const FaceSet& behind) {
  const auto fallsAway = [](const MDLFace* slope, const MDLFace* foot) {
    return ShareBefore(const_cast<MDLFace*>(foot), {const_cast<MDLFace*>(slope)}) < 0.5;
  };
  // A cell with nothing behind it passes at once. One that is behind a foot and before none fails,
  // as any_of finds nothing in an empty set.
  return std::all_of(behind.begin(), behind.end(), [&](const MDLFace* foot) {
    return std::any_of(before.begin(), before.end(), [&](const MDLFace* slope) { return fallsAway(slope, foot); });
  });
}

}  // namespace

/// Of what parts the bump from the rest only the edges: the surfaces take its place.
MOD_BODY BumpPiece::Make(int mostSteps) {
  const auto parts = [this](const MDLFace* face) { return Parts(face); };
  if (!m_space.AddFaces(m_gap.faces, parts) || !AddGround() || !m_space.Cut(mostSteps) || !FindCells()) return {};
  return m_space.SolidsOf(m_isInside);
}

bool BumpPiece::AddGround() {
  FaceGroup known;
  for (MDLFace* face : m_gap.faces) {
    // Faces that share a surface, as the parts of a split plane do, add it once, and the first of
    // them stands for the others.
    const auto isSame = [face](MDLFace* other) { return MOD_FACE(other).geometry_is_same(MOD_FACE(face)); };
    if (!Parts(face) || std::any_of(known.begin(), known.end(), isSame)) continue;
    known.push_back(face);
    if (!m_space.AddSurface(face, m_gap.region)) return false;
  }
  return true;
}

/// Those behind the walls that stand before the ground.
bool BumpPiece::FindCells() {
  const std::size_t count = m_space.Volumes().size();
  std::vector<FaceSet> before(count), behind(count);
  m_isInside.assign(count, false);
  for (const CutSpace::Surface& surface : m_space.Surfaces()) {
    MDLFace* const face = surface.face;
    const bool isGround = m_ground.feet.count(face) > 0;
    if (!isGround && !m_gap.gone.count(face)) continue;
    for (const int index : m_space.WallsOn(surface)) {
      const CutSpace::Wall& wall = m_space.Walls()[index];
      // The surface of an end also runs through the arm that leans there. Those pieces must not
      // mark cells, or the arm would count as part of the bump.
      if (m_ground.ends.count(face) && !IsOnWall(wall, face)) continue;
      const int side = MaterialSide(wall, face);
      if (side < 0) return false;
      // Say the cells are 4 and 7 and the side is 0: the face has its material in 4. For a ground
      // face, 4 is then behind it and 7 before it; for a wall, 4 is marked as inside. A negative
      // index means no cell and is passed over.
      const int within = wall.cell[side], outside = wall.cell[1 - side];
      if (isGround && outside >= 0) before[outside].insert(face);
      if (isGround && within >= 0) behind[within].insert(face);
      if (!isGround && within >= 0) m_isInside[within] = true;
    }
  }
  // Touching the inner side of a wall isn't enough: a wall may go on below the ground, and the
  // cell there is dropped here.
  for (std::size_t i = 0; i < count; ++i) m_isInside[i] = m_isInside[i] && StandsOut(before[i], behind[i]);
  return std::find(m_isInside.begin(), m_isInside.end(), true) != m_isInside.end();
}

/// Of the face that lies there; -1 when it can't be told.
int BumpPiece::MaterialSide(const CutSpace::Wall& wall, MDLFace* face) const {
  const auto spot = m_space.SpotInside(wall);
  if (!spot) return -1;
  // Side 0 is the one against which the wall's own normal points, so it holds the material when
  // the face's normal points the same way.
  return MOD_FACE(face).normal(spot->point) % spot->normal > 0 ? 0 : 1;
}

/// Not over an arm, where the wall's surface only runs on.
bool BumpPiece::IsOnWall(const CutSpace::Wall& wall, MDLFace* end) const {
  const auto spot = m_space.SpotInside(wall);
  if (!spot) return false;
  // One face stands for all on its surface, so each end with that geometry is asked whether the
  // spot lies on it.
  return std::any_of(m_gap.faces.begin(), m_gap.faces.end(), [&](MDLFace* face) {
    return m_ground.ends.count(face) && MOD_FACE(face).geometry_is_same(MOD_FACE(end)) &&
           MOD_FACE(face).isOnFace(spot->point);
  });
}

MODENT_LIST BumpPiece::Touched() {
  FaceSet touched = m_gap.neighbours;
  touched.insert(m_gap.gone.begin(), m_gap.gone.end());
  for (const CutSpace::Surface& surface : m_space.Surfaces())
    for (const int wall : m_space.WallsOn(surface))
      if (IsInside(m_space.Walls()[wall].cell[0]) || IsInside(m_space.Walls()[wall].cell[1]))
        touched.insert(surface.face);
  MODENT_LIST faces;
  // Going through m_gap.faces keeps their order, which the set doesn't have.
  for (MDLFace* face : m_gap.faces)
    if (touched.count(face)) faces.push(MOD_FACE(face));
  return faces;
}

FaceGroup BumpPiece::Others() {
  constexpr double kNearlyAll = 0.8;
  std::unordered_map<const MDLFace*, double> areas;
  for (const CutSpace::Surface& surface : m_space.Surfaces()) {
    const MDLFace* const face = surface.face;
    if (m_ground.feet.count(face) || m_gap.gone.count(face)) continue;
    for (const int index : m_space.WallsOn(surface)) {
      const CutSpace::Wall& wall = m_space.Walls()[index];
      if (!IsInside(wall.cell[0]) && !IsInside(wall.cell[1])) continue;
      areas[face] += CutSpace::AreaOf(wall);
    }
  }
  FaceGroup others;
  // The cut may split a face into several walls, so their areas were summed. Of a face of 50, more
  // than 40 must border on the bump: 42 counts, 38 doesn't.
  for (MDLFace* face : m_gap.faces)
    if (areas.count(face) && areas[face] > kNearlyAll * MomentsOf(face).area) others.push_back(face);
  return others;
}
