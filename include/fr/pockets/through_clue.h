#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// An opening that may lead through the part: the inner loop of a top face, the walls that go
/// down from it, and the faces on the other side into which they lead. The counts stay those of
/// the start when the lists change.
class FR_API McThroughPocketClue {
 public:
  using Faces = AFREntList<FRFACE>;
  using Coedges = AFREntList<FRCOEDGE>;

  /// Face and loop may be null handles; without coedges, one for each wall, TopCoedges stays empty.
  McThroughPocketClue(const MOD_FACE& face, const MOD_LOOP& loop, const Faces& walls, const Faces& exits,
                      const Coedges* coedges);

  MOD_FACE TopFace;
  MOD_LOOP TopLoop;
  Faces WallFaces;
  int HasTopFace = 0;
  int NumTopCoedges = 0;
  int NumWallFaces = 0;
  Faces ExitFaces;
  Coedges TopCoedges;
};
