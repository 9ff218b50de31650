#pragma once

#include <memory>

#include "fr/pockets/feature.h"
#include "fr/topology.h"

/// What a recognizer has gathered about one pocket before it becomes a feature. For an Island
/// CreatedEndFaces is the face on which it stands, and SharedEndFaces2 its top.
struct McPocketFeatureData {
  using Faces = FRMcPocketFeature::Faces;

  /// All virtual walls.
  void GetVirtualFaces(Faces& faces) const;
  /// SharedEndFaces2 first.
  void GetSharedEndFaces(Faces& faces) const;

  FRUnitVector Direction;
  Faces CreatedEndFaces, SharedEndFaces1, SharedEndFaces2;
  Faces CreatedShellFaces, SharedShellFaces, VirtualShellFaces, VirtualOpenShellFaces;
  Faces OrderedShellFaces;  // the walls in the order of the loop that they stand on
  AFREntList<FREDGE> ShellEdges;
  AFRList<CflFeature*> Fillets;  // not owned
  FRMcFeatureType Type = FRMcFeatureType::None;
  int BottomFilletFlag = 0;
  FRPosition BottomPoint;
  int CliffFeatureFlag = 0;
  std::shared_ptr<const FRBoundary> Boundary;  // around the opening
  int OpenSlotWithIslandFlag = 0;
  int GenericProtrusionFlag = 0;
  int MillTurnFlatFlag = 0;
  int DegenerateFlag = 0;
  int MultiThruFlag = 0;
};
