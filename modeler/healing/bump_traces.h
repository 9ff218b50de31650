#pragma once

#include "modeler/healing/drop_loops.h"
#include "modeler/healing/face_groups.h"

/// What would tell that a bump was cut off in the wrong place, as it was before the cut.
class BumpTraces {
 public:
  /// `around` holds all faces that may change, `feet` those on which the bump may stand.
  BumpTraces(const FaceGroup& walls, const FaceGroup& around, const FaceSet& feet);

  /// It is off the ground and its other feet, nothing new shows, and all around is whole.
  bool AreGone(const FaceSet& ground) const;

 private:
  /// In which a wall stands on a foot.
  struct Corner {
    FRPosition middle;
    double length;
    const MDLFace* foot;
  };
  struct Bore {
    MOD_FACE face;
    int openSides;
  };

  static double LengthOf(const std::vector<Corner>& corners);
  static int OpenSidesOf(MDLFace* round);
  std::vector<Corner> CornersOfWalls() const;
  bool IsStumpLeft(const FaceSet& ground) const;
  bool HasNewFaces() const;
  bool IsBoreLaidOpen() const;

  const MDLBody* const m_body;
  const std::vector<MOD_FACE> m_walls, m_around;
  std::vector<std::pair<const MDLFace*, MOD_SURFACE>> m_feet;
  std::vector<Corner> m_corners;
  std::vector<Bore> m_bores;
  const int m_faces, m_shells;
};
