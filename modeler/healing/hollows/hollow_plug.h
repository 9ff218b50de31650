#pragma once

#include "modeler/healing/cells/cut_space.h"
#include "modeler/healing/cells/gap_surroundings.h"

/// The solid that fills a hollow. The surfaces of its walls and of their neighbours cut the space there into cells.
/// Those at the walls are filled, and others with them, until only neighbours bound the filling. Where another hollow
/// runs in, a wall's surface may do so too, but as little as possible.
class HollowPlug {
 public:
  /// Which surfaces grow over the gap. Any other face ends where it does, so that it may touch these smoothly. The last
  /// is for a filling that takes in what stands in the hollow: covers are wherever that did, too.
  enum class Growing { all, flat, flatOverAll };
  HollowPlug(const GapSurroundings& gap, Growing growing);

  /// Null when the surfaces take too long to cut, or close nothing that a person would see as the end of the hollow.
  /// The shared walls belong to another hollow too, and only go where this one is. The space is cut only once, however
  /// often one asks.
  MOD_BODY Make(const FaceSet& shared);
  /// Its new faces where other hollows run in.
  int Covers() const { return m_covers; }

 private:
  struct Wall : CutSpace::Wall {
    double area = 0;
    std::size_t sheet = 0;
    int material = -1;                // the side that was material, when a face lies there
    const MDLFace* gone = nullptr;    // that face, when it is one of the hollow
    bool mayEnd[2] = {false, false};  // the filling on this side, at a neighbour
    bool mayCover = false;            // another hollow, at what was a wall
  };

  bool CanBeCut() const;
  bool MayEnd() const;
  bool IsCut();
  bool Cut();
  bool AddSheets();
  std::size_t SheetWith(const MDLFace* face) const;
  bool Describe(Wall& wall);
  bool FindCells();
  bool Choose();
  double CostOfEnd(const Wall& wall, int filled) const;
  std::optional<int> EndAt(const Wall& wall) const;
  bool IsFilled(int cell) const { return cell >= 0 && m_fills[cell]; }
  bool IsShared(const Wall& wall) const { return m_shared.count(wall.gone) > 0; }
  bool LeavesMiddle() const;
  double AreaOfOthersWalls() const;
  bool IsPlain();
  bool Grows(const FaceGroup& sheet) const;

  const GapSurroundings& m_gap;
  const Growing m_growing;
  FaceSet m_shared;
  std::vector<FaceGroup> m_sheets;  // faces by the surface on which they lie
  CutSpace m_space;
  std::optional<bool> m_isCut;  // none before it was tried
  std::vector<Wall> m_walls;
  std::vector<bool> m_isOpen;    // cells that belong to the hollow or to one that runs into it
  std::vector<bool> m_isAtWall;  // of the hollow
  std::vector<bool> m_fills;
  int m_covers = 0;
};
