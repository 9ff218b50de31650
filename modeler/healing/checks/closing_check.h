#pragma once

#include <utility>

#include "modeler/healing/checks/room_to_grow.h"
#include "modeler/healing/checks/strip_supports.h"
#include "modeler/healing/edges/drop_loops.h"

/// How sure it is that material has to be added where most edges round the faces stick out, and taken where they don't.
/// A small blend may have longer edges with what ends it than with what it leans on.
enum class BorderTells { always, ifNearlyAllAgree };

/// 1 when material must be added where these faces go, -1 when taken, 0 when it can't be told.
int DirectionOfGap(const FaceGroup& gone, BorderTells tells);

/// By Open CASCADE's own measure, which takes longer: for new faces and those that have grown over a gap.
bool AreValid(const FaceGroup& faces);

/// The face's loops are whole after a change. `gone` is the room of what was removed: a hole there may have lost the
/// face around it.
bool IsStillSound(MDLFace* face, const FRBox& gone = FRBox());
/// The same by Open CASCADE's measure.
bool IsStillValid(MDLFace* face, const FRBox& gone);
/// A new edge may miss its neighbours by a hair, or cross them, when it is a free form or lies only roughly on its
/// faces.
bool HasNewRoughEdge(const MDLFace* face);

/// What is there before faces are removed, to judge the body that comes out. Algorithms
/// call it success when they made some valid body, wanted or not.
class ClosingCheck {
 public:
  /// `direction` is that of the gap.
  ClosingCheck(const FaceGroup& gone, int direction);
  MDLBody* Body() const { return m_body; }

  /// Only faces round the gap have changed or joined, their loops are sound, and material
  /// was added to a hollow or taken from a bump.
  bool Allows(const FaceGroup& touched) const;

  /// The grown faces run into nothing that was beyond the gap.
  bool IsClear(const FaceGroup& touched) const;

 private:
  double VolumeOf(const MDLFace* face) const;
  bool HasFreeFormGrownFar() const;
  bool MayBePiece(const MDLFace* face) const;

  MDLBody* m_body;
  const RoomToGrow m_room;
  FRBox m_gap;
  FaceGroup m_around;
  int m_othersBefore;
  double m_volumeBefore = 0;
  std::vector<std::pair<MDLFace*, double>> m_freeForms;  // around the gap, with their areas before
  int m_direction;
  const StripSupports m_supports;
};
