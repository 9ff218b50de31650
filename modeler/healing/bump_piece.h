#pragma once

#include "modeler/healing/cut_space.h"
#include "modeler/healing/gap_surroundings.h"

/// What stands on the ground, cut off it. The part's own faces and the surfaces of the ground part it from the rest.
class BumpPiece {
 public:
  BumpPiece(const GapSurroundings& walls, const FaceSet& ground) : m_gap(walls), m_ground(ground) {}

  /// Null when the ground doesn't cut it off.
  MOD_BODY Make();
  /// The faces at which it ends, and those around the walls.
  MODENT_LIST Touched();
  /// Faces beside the walls of which nothing would be left but a stump.
  std::vector<MDLFace*> Others();

 private:
  void AddFaces();
  bool AddGround();
  bool FindCells();
  int MaterialSide(const CutSpace::Wall& wall, MDLFace* face) const;
  bool IsInside(int cell) const { return cell >= 0 && m_isInside[cell]; }

  const GapSurroundings& m_gap;
  const FaceSet& m_ground;
  CutSpace m_space;
  std::vector<std::pair<TopoDS_Shape, MDLFace*>> m_surfaces;
  std::vector<bool> m_isInside;  // by cell
};
