#pragma once

#include <memory>

#include "afr/model/face_list.h"

/// Sorts the faces of a feature that passes through the part. The walk starts at the border of one
/// base, goes once around each wall that it reaches, and tells by the changes along the way which
/// faces are bases, which are ends on the other side, and which are open sides.
class FACE_WALKER {
 public:
  FACE_WALKER(AFR_COEDGE* first, AFR_COEDGE* last) : m_first(first), m_last(last) {}
  virtual ~FACE_WALKER() = default;
  /// Which walk fits a stretch of the base's border; null when none does.
  static std::unique_ptr<FACE_WALKER> Make(AFR_COEDGE* first, AFR_COEDGE* last);

  /// True when every face found its place.
  bool Run();

  FaceList base, end, side, openSide;

 protected:
  enum class Mode { base, end, open, pending };

  virtual bool IsWorthWhile() const { return true; }
  /// Whether the walk may go on over this wall.
  virtual bool Accepts(const AFR_FACE* wall) const = 0;
  /// Moves along the wall's border; false when it can't be this feature's.
  virtual bool Step(AFR_COEDGE*& coedge, bool& isChange) const = 0;
  virtual bool OnChange(const AFR_COEDGE* coedge) = 0;
  /// Decides from which coedge the next wall is walked; the start ends the walk.
  virtual bool GoOn(bool hasChanged) = 0;
  virtual bool IsWall(const AFR_FACE* wall) const { return wall->get_dts3() == 0; }
  virtual bool AreWallsComplete() const { return true; }

  AFR_COEDGE* const m_first;
  AFR_COEDGE* const m_last;
  AFR_COEDGE* m_start = nullptr;  // on the first wall
  AFR_COEDGE* m_entry = nullptr;  // on the wall being walked
  Mode m_mode = Mode::base;
  bool m_isAccepted = false;
  bool m_isFar = false;  // on the side of the ends

 private:
  bool WalkWall();
  bool Place(AFR_FACE* face);
  bool Resolve();
  bool ResolvePending(const AFR_FACE* face);

  FaceList m_pending;
};
