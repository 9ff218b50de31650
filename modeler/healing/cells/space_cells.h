#pragma once

#include "modeler/healing/cells/cut_space.h"
#include "modeler/healing/cells/gap_surroundings.h"

/// The pieces into which the surfaces of the neighbours and the faces that stay cut the space around a gap.
class SpaceCells {
 public:
  struct Wall : CutSpace::Wall {
    bool isGone = false;
    bool stays = false;                // another face of the body lies there
    int material = -1;                 // the side that was material, when a face of the body lies there
    bool mayHold[2] = {false, false};  // a neighbour may bound material on this side
    FaceGroup origins;                 // the faces whose surface it is on
  };

  explicit SpaceCells(const GapSurroundings& gap) : m_gap(gap), m_space(gap.toFrame) {}

  /// False when Open CASCADE can't, or not within a number of steps.
  bool Make();

  const std::vector<Wall>& Walls() const { return m_walls; }
  const std::vector<double>& Volumes() const { return m_space.Volumes(); }
  const std::vector<bool>& WereMaterial() const { return m_were; }
  /// Of a side in the open space.
  bool OutsideWas(const Wall& wall, int side) const;
  MOD_BODY SolidsOf(const std::vector<bool>& cells) const { return m_space.SolidsOf(cells); }
  /// Those that stay or go of which a piece ends in one of these edges.
  FaceSet FacesAt(const TopTools_IndexedMapOfShape& edges);

 private:
  void FindOrigins();
  bool Describe(Wall& wall);
  bool FindMaterial();

  const GapSurroundings& m_gap;
  CutSpace m_space;
  std::vector<Wall> m_walls;
  std::vector<bool> m_were;
};
