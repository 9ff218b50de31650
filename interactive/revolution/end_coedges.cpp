#include "interactive/revolution/surfaces.h"

namespace {

/// Where a coedge lies along the axis.
double StationOf(const MOD_COEDGE& coedge, const RevolveAxis& axis) {
  return (axis.Station(coedge.start_pos()) + axis.Station(coedge.mid_pos()) + axis.Station(coedge.end_pos())) / 3;
}

}  // namespace

unsigned char GetEndCoedgesOfFace(const MOD_FACE& face, MODENT_LIST& ends, FRPosition onAxis,
                                  const FRUnitVector& direction) {
  const int loops = face.num_external_loops();
  if (loops < 1 || loops > 2) return 0;
  const FRRegion region(PiecesOf(face));
  const AFREntList<FRCOEDGE> boundary = BoundaryCoedges(region.GetOuterLoops());
  if (boundary.Count() == 0) return 0;
  const int kind = GetFaceSurfaceClass(face);
  const bool hasNoAxis = kind == static_cast<int>(MILSurfaceType::sphere) && direction == FRNullUnitVector;
  if (kind == static_cast<int>(MILSurfaceType::plane) || hasNoAxis) {
    for (const FRCOEDGE& coedge : boundary) ends.add(coedge);
    return 1;
  }
  const RevolveAxis axis{onAxis, direction};
  double lowest = StationOf(boundary[0], axis), highest = lowest;
  for (const MOD_COEDGE coedge : boundary) {
    lowest = std::min(lowest, StationOf(coedge, axis));
    highest = std::max(highest, StationOf(coedge, axis));
  }
  for (const MOD_COEDGE coedge : boundary) {
    const double station = StationOf(coedge, axis);
    if (station < lowest + FR_RESABS || station > highest - FR_RESABS) ends.add(coedge);
  }
  return 1;
}
