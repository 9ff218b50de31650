#pragma once

#include <functional>

#include "modeler/healing/changes/border_change.h"
#include "modeler/healing/edges/gap.h"
#include "modeler/healing/hollows/faces_beyond.h"

/// What would fill a hollow, as if one had cast it: its walls, lids in the surfaces around its mouths, and covers where
/// other hollows run in, which are the walls grown over these. All follows from the borders, without a Boolean.
class HollowCast {
 public:
  HollowCast(const FaceGroup& walls, const FacesBeyond& beyond);
  ~HollowCast();
  HollowCast(const HollowCast&) = delete;
  HollowCast& operator=(const HollowCast&) = delete;

  /// The lids and covers, which close the body in place of the walls. Null when the cast doesn't close.
  MOD_BODY MakeSheets();

 private:
  struct Side {
    MDLCoEdge* wall;  // of the cast
    MDLFace* beyond;  // of the body, across the border
  };

  void FindSides();
  bool IsLid(const Side& side) const { return IsRim(side) || m_beyond.lids.count(side.beyond) > 0; }
  bool IsRim(const Side& side) const { return m_beyond.rims.count(side.beyond) > 0; }
  void CloseForNow();
  void AddRing(const std::vector<Side>& ring);
  std::vector<MDLCoEdge*> AddLid(const std::vector<const Side*>& sides, bool isWholeRing);
  using Planning = std::function<bool(Choices&, GapPlan&)>;
  bool Close();
  bool CloseBy(const Planning& planning, const std::vector<GapRing>& rings);
  bool IsSound() const;

  const FaceGroup& m_walls;
  const FacesBeyond& m_beyond;
  MOD_BODY m_cast;
  std::vector<std::vector<Side>> m_rings;
  MDLFace* m_rest = nullptr;  // what isn't closed yet
};
