#include "interactive/revolution/chained_faces.h"

#include <algorithm>

#include "interactive/revolution/angle.h"
#include "topology/coedges.h"

// Rounded corners of the part, and the ends of slots, are often centred on a screw's hole. They go less than half
// round it and are no steps of it; neither is the flat face between, nor what lies beyond them.

namespace {

using Faces = AFREntList<FRFACE>;

/// Those of the faces that hang together with the seeds.
Faces ConnectedTo(const Faces& seeds, const Faces& faces) {
  Faces connected = seeds;
  for (int i = 0; i < connected.Count(); ++i) {
    for (const MOD_FACE face : FacesAround(connected[i]))
      if (faces.Contains(face)) connected.AddUnique(face);
  }
  return connected;
}

}  // namespace

ChainedFaces WithoutCorners(const ChainedFaces& chain, const Faces& seeds, const RevolveAxis& axis) {
  const auto turnOf = [&](const Faces& faces) { return MeasureTurn(faces, axis).angle; };
  if (turnOf(PiecesOf(seeds[0])) < 2 * FR_PI - FR_RESABS) return chain;
  const auto isCorner = [&](const FRFACE& face) {
    Faces one;
    one.Append(face);
    return !seeds.Contains(face) && turnOf(one) < FR_PI - FR_RESABS;
  };
  ChainedFaces plain;
  for (const FRFACE& face : chain.revolved)
    if (!isCorner(face)) plain.revolved.Append(face);
  const auto touches = [&](const MOD_FACE& flat, int least) {
    const MODENT_LIST around = FacesAround(flat);
    return std::count_if(around.begin(), around.end(),
                         [&](const MOD_FACE& face) { return plain.revolved.Contains(face); }) >= least;
  };
  for (const FRFACE& shoulder : chain.shoulders)
    if (touches(shoulder, 2)) plain.shoulders.Append(shoulder);
  Faces all = plain.revolved;
  const Faces connected = ConnectedTo(seeds, all.AddUniqueList(plain.shoulders));
  for (Faces* faces : {&plain.revolved, &plain.shoulders})
    for (const FRFACE& face : Faces(*faces))
      if (!connected.Contains(face)) faces->Remove(face);
  for (const FRFACE& cap : chain.caps)
    if (touches(cap, 1)) plain.caps.Append(cap);
  return plain;
}
