#pragma once

#include <memory>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// The plane on which everything is projected. It lies beyond the body, and its direction points
/// away from it.
struct McPocketReferencePlane {
  FRPosition Position;
  FRUnitVector Direction;

  FRPosition Shadow(const FRPosition& point) const { return point.project_on_plane(Position, Direction); }
  double Depth(const FRPosition& point) const { return (Position - point) % Direction; }
};

/// Where the normals of a face point.
enum class McPocketNormalSense {
  Away = 0,     // none towards the reference plane
  Towards = 1,  // some towards it, none away from it
  Both = 2,
};

/// One face that may show, as it falls on the reference plane.
struct McPocketFaceSheet {
  FRFACE Face;
  double Depth = 0.0;
  int IsNormalPlane = 0;  // looks straight at the reference plane
  McPocketNormalSense BoundarySense = McPocketNormalSense::Towards;
  McPocketNormalSense InteriorSense = McPocketNormalSense::Towards;
  FRBox SheetBox;  // of the shadow

  /// Then the shadow may end inside the face, where that turns away.
  bool TurnsAway() const {
    return BoundarySense != McPocketNormalSense::Towards || InteriorSense != McPocketNormalSense::Towards;
  }
};
using McPocketFaceSheets = std::vector<std::unique_ptr<McPocketFaceSheet>>;

/// Whether the face may show. `wall` tells of one that doesn't because it runs along the direction.
int IsCandidateFace(const MOD_FACE& face, const FRUnitVector& direction, int* wall = nullptr);
McPocketNormalSense GetBoundaryNormalSense(const MOD_FACE& face, const FRUnitVector& direction);
McPocketNormalSense GetInteriorNormalSense(const MOD_FACE& face, const FRUnitVector& direction);
/// Null for a face that can't show.
std::unique_ptr<McPocketFaceSheet> MakeFaceSheet(const MOD_FACE& face, const McPocketReferencePlane& plane);
/// Those that turn towards the plane along their border first, the nearest of them first.
void RankFaceSheets(McPocketFaceSheets& sheets);
