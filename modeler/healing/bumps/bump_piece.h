#pragma once

#include "modeler/healing/bumps/bump_ground.h"
#include "modeler/healing/cells/cut_space.h"
#include "modeler/healing/cells/gap_surroundings.h"

/// What stands on the ground, cut off it. The part's own faces part it from the rest, the surfaces of the ground, and
/// those of its own walls where something leans on them.
class BumpPiece {
 public:
  BumpPiece(const GapSurroundings& walls, const BumpGround& ground)
      : m_gap(walls), m_ground(ground), m_space(walls.toFrame) {}

  /// Null when the ground doesn't cut it off, or not within so many steps.
  MOD_BODY Make(int mostSteps);
  int StepsTaken() const { return m_space.StepsTaken(); }
  /// The faces at which it ends, and those around the walls.
  MODENT_LIST Touched();
  /// Faces beside the walls of which nothing would be left but a stump.
  FaceGroup Others();

 private:
  bool Parts(const MDLFace* face) const { return m_ground.feet.count(face) || m_ground.ends.count(face); }
  bool AddGround();
  bool FindCells();
  int MaterialSide(const CutSpace::Wall& wall, MDLFace* face) const;
  bool IsOnWall(const CutSpace::Wall& wall, MDLFace* end) const;
  bool IsInside(int cell) const { return cell >= 0 && m_isInside[cell]; }

  const GapSurroundings& m_gap;
  const BumpGround& m_ground;
  CutSpace m_space;
  std::vector<bool> m_isInside;  // by cell
};
