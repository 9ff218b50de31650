/*
 * Fills a clue from one opening; when the loop is null, CluesOfOpening replaces the coedge count
 * taken from it here.
 */
#include "fr/pockets/through_clue.h"

McThroughPocketClue::McThroughPocketClue(const MOD_FACE& face, const MOD_LOOP& loop, const Faces& walls,
                                         const Faces& exits, const Coedges* coedges)
    : TopFace(face),
      TopLoop(loop),
      WallFaces(walls),
      HasTopFace(!face.isNULL()),
      NumTopCoedges(loop.num_coedges()),
      NumWallFaces(walls.Count()),
      ExitFaces(exits) {
  if (coedges) TopCoedges = *coedges;
}
