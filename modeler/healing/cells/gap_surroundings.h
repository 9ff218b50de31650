#pragma once

#include <gp_Trsf.hxx>

#include "modeler/healing/edges/drop_loops.h"

/// What a filling may show in new faces of its own, as a share of the hollow's walls: more would be a roof over what
/// was open.
constexpr double kMostCover = 0.4;

/// What lies around a gap that cells are to close.
struct GapSurroundings {
  explicit GapSurroundings(const FaceGroup& gone);
  /// Puts the faces into the body's order. They were found in one that hangs on how the part lies.
  void OrderFaces();

  const FaceSet gone;
  FaceSet neighbours;             // their surfaces may bound material anywhere in the region
  std::vector<FaceGroup> sheets;  // the same by the surface on which they lie
  gp_Trsf toFrame;                // where the cells are made, round the middle of the gap
  FRBox region;                   // in the frame; nothing changes beyond
  FaceGroup faces;                // of the body, in the region

 private:
  void AddNeighbour(MDLFace* face);
  void PlaceRegion(const gp_Trsf& turn);
  void FindFaces(const MOD_BODY& body);
};

/// Round the box as it lies before the motion.
FRBox BoxBefore(const gp_Trsf& motion, const FRBox& box);
