#pragma once

#include <vector>

#include "pockets/pool/pocket_util.h"

// What the recognizer of pockets through a corner asks about a flat face, the base, and about a
// notch in its boundary: a chain of coedges that meet in concave corners.

std::vector<AFREntList<FRCOEDGE>> FindNotches(const MOD_FACE& base);

/// What lies around a notch.
struct CornerPocket {
  using Faces = AFREntList<FRFACE>;
  using Fillets = AFRList<CflFeature*>;

  MOD_FACE Base;
  AFREntList<FRCOEDGE> Chain;
  MOD_FACE FarFace;                // where all walls end
  Faces Walls;                     // in the order of the chain, without blends
  MOD_FACE FaceBefore, FaceAfter;  // those that close the pocket beyond the ends of the chain, if any
  Fillets EdgeFillets;             // along the base and the far face
  Fillets WallFillets;             // between the walls, and between them and the faces beyond the ends
  int HasNearFillet = 0;           // a blend lies between the base and a wall,
  int HasFarFillet = 0;            // or between a wall and the far face,
  int LeansOnBlend = 0;            // and it leans on the very face across the notch, or is a corner patch
};

/// Finds the far face; 0 when the walls don't all lead to one over convex edges.
int FindFaceBeyondWalls(const McPocketUtil& util, CornerPocket& pocket);
/// Follows every wall from the notch to the far face, and the base's boundary on beyond its ends.
void CollectWallFaces(const McPocketUtil& util, CornerPocket& pocket);
/// Sorts the blends in the corner of the notch at the vertex.
void CollectCornerFillets(const McPocketUtil& util, const MOD_VERTEX& vertex, CornerPocket& pocket);

/// The walls with the faces beyond both ends, gaps closed by a face that touches both sides. Runs
/// from the end of the chain to its start.
AFREntList<FRFACE> OrderedProfileFaces(const CornerPocket& pocket);
/// Where each of these faces meets the next one: their common edge nearest to the base.
AFREntList<FREDGE> ProfileEdges(const AFREntList<FRFACE>& faces, const MOD_FACE& base);
