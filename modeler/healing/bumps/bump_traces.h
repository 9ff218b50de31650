#pragma once

#include "modeler/healing/bumps/bump_ground.h"

/// What would tell that a bump was cut off in the wrong place, as it was before the cut.
class BumpTraces {
 public:
  /// `around` holds all faces that may change, `feet` those on which the bump may stand.
  BumpTraces(const FaceGroup& walls, const FaceGroup& around, const FaceSet& feet);

  /// It is off the ground and its other feet, nothing new shows but the ends of arms, and all around is whole.
  bool AreGone(const BumpGround& ground) const;
  /// Holes of which the cut left a groove.
  FaceSet BoresLaidOpen() const;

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

  /// A round foot, with the area of all on its surface.
  struct Neck {
    MOD_FACE face;
    double area;
  };

  static double LengthOf(const std::vector<Corner>& corners);
  static int OpenSidesOf(MDLFace* round);
  std::vector<Corner> CornersOfWalls() const;
  bool IsStumpLeft(const FaceSet& ground) const;
  bool IsMostlyLeft() const;
  FaceGroup NewFaces() const;
  bool AreEndsOfArms(const FaceGroup& faces) const;
  bool HasNeckRunOn() const;

  const MDLBody* const m_body;
  const std::vector<MOD_FACE> m_walls, m_around;
  std::vector<std::pair<const MDLFace*, MOD_SURFACE>> m_feet;
  std::vector<MOD_SURFACE> m_surfaces;  // of the walls
  std::vector<Corner> m_corners;
  std::vector<Bore> m_bores;
  std::vector<Neck> m_necks;
  const FaceSet m_before;  // all faces of the body
  const double m_area;     // of the walls
  const int m_shells;
};
