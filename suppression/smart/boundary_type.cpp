#include "suppression/smart/coincidence.h"
#include "suppression/smart/extended_geometry.h"
#include "suppression/smart/face_chart.h"
#include "suppression/smart/opposite_search.h"

namespace {

/// On the curve of a border edge, but beyond that edge.
bool IsOnExtension(const FRSmartRun& run, const MOD_COEDGE& coedge, const FRPosition& point) {
  return !coedge.edge().is_on_edge(point) &&
         PassesThrough(GetExternalEdgeGeometry(run, coedge.edge(), false).curve, point, FR_KERN_RESABS);
}

}  // namespace

// The border arrives at the hole along one edge and leaves along another. A point beyond
// either edge's line is outside, unless the corner itself turns that way.
int GetBoundaryType(const FRSmartRun& run, const FRExternalFace& face, const FRPosition& point) {
  const MOD_COEDGE arriving = face.originalStart, leaving = face.originalEnd;
  if (arriving.isNULL() || leaving.isNULL()) return 1;
  const FRPosition corner1 = arriving.end_pos(), corner2 = leaving.start_pos();
  if (Coincide(point, corner1) || Coincide(point, corner2)) return 1;

  const FaceChart chart(face.face);
  const FRVector chord = chart.Chord(corner1, corner2);
  const FRUnitVector in = chart.EndTangent(arriving), out = chart.StartTangent(leaving);
  const bool beyondArriving =
      chart.Turn(in, chart.Chord(corner1, point)) < -FR_RESABS && chart.Turn(in, chord) >= -FR_RESABS;
  if (beyondArriving && !IsOnExtension(run, arriving, point)) return 0;
  const bool beyondLeaving =
      chart.Turn(chart.Chord(point, corner2), out) < -FR_RESABS && chart.Turn(chord, out) >= -FR_RESABS;
  return !(beyondLeaving && !IsOnExtension(run, leaving, point));
}
