#include "modeler/healing/hollows/cut_bore.h"

#include "modeler/construction/profile.h"

FRPosition MiddleOf(const MDLLoop* loop) {
  FRVector sum;
  int points = 0;
  for (MDLCoEdge* side : Ring(loop->start))
    for (const FRPosition& p : {MOD_COEDGE(side).start_pos(), MOD_COEDGE(side).mid_pos()})
      sum += p - FRPosition(), ++points;
  return FRPosition() + sum / points;
}

bool CutBore(MOD_BODY& filling, const MDLLoop* mouth, double reach) {
  const FRUnitVector out = MOD_FACE(mouth->face).planar_normal();
  for (const double way : {-reach, reach}) {
    MOD_BODY sheet = PlanarSheet({LoopOf(mouth)}, out), column;
    const bool isSwept = !sheet.isNULL() && sheet.Sweep(way * out, 0, column);
    sheet.delete_body();
    if (!isSwept || !filling.subtract(column)) return false;
  }
  return true;
}
