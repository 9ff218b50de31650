#pragma once

#include "modeler/healing/cut_space.h"
#include "modeler/healing/gap_surroundings.h"

/// The solid that fills a hollow. The surfaces of its walls and of their neighbours cut the space there into cells.
/// Those at the walls are filled, and others with them, until only neighbours bound the filling. Where another hollow
/// runs in, a wall's surface may do so too, but as little as possible.
class HollowPlug {
 public:
  explicit HollowPlug(const GapSurroundings& gap);

  /// Null when the surfaces take too long to cut, or close nothing that a person would see as the end of the hollow.
  MOD_BODY Make();

 private:
  struct Wall : CutSpace::Wall {
    double area = 0;
    std::size_t sheet = 0;
    int material = -1;                // the side that was material, when a face lies there
    bool isGone = false;              // that face is one of the hollow
    bool mayEnd[2] = {false, false};  // the filling on this side, at a neighbour
    bool mayCover = false;            // another hollow, at what was a wall
  };

  bool CanBeCut() const;
  bool Cut();
  void AddEdges();
  bool Describe(Wall& wall);
  bool FindCells();
  bool Choose();
  double CostOfEnd(const Wall& wall, int filled) const;
  std::optional<int> EndAt(const Wall& wall) const;
  bool LeavesMiddle() const;
  bool IsPlain() const;

  const GapSurroundings& m_gap;
  std::vector<std::vector<MDLFace*>> m_sheets;  // faces by the surface on which they lie
  CutSpace m_space;
  std::vector<Wall> m_walls;
  std::vector<bool> m_isOpen;    // cells that belong to the hollow or to one that runs into it
  std::vector<bool> m_isAtWall;  // of the hollow
  std::vector<bool> m_fills;
};
