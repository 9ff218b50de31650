/*
 * Builds lists of faces with two limits each, from a ring of edges or a ring of faces, and then
 * gives entries a direction to start in. From edges, an entry is the face between one edge and the
 * next; from faces, it is a face with its borders to the neighbours on both sides. The direction
 * clues come last, because they read the face and the first limit of entries that are already in
 * the list.
 */
#include "fr/profiles/param_utils.h"
#include "topology/coedges.h"
#include "values/entries.h"

namespace {

using Faces = AFREntList<FRFACE>;

bool HasEdges(const MOD_FACE& face, const MOD_EDGE& e1, const MOD_EDGE& e2) {
  MODENT_LIST edges;
  face.all_edges(edges);
  return edges.find(e1) && edges.find(e2);
}
// One end on the face is enough, so an edge that leaves the face still counts.
bool EndsOnFace(const MOD_FACE& face, const MOD_EDGE& edge) {
  return face.isOnFace(edge.start_pos()) || face.isOnFace(edge.end_pos());
}
bool EndsOnSurface(const MOD_FACE& face, const MOD_EDGE& edge) {
  const auto isOn = [&](const FRPosition& p) { return face.geometry().GetClosestPoint(p).distance(p) < FR_RESABS; };
  return isOn(edge.start_pos()) || isOn(edge.end_pos());
}

/// The face between two edges. Edges of another body only lie on it, more or less.
MOD_FACE FaceBetween(const Faces& faces, const MOD_FACE& before, const MOD_EDGE& e1, const MOD_EDGE& e2) {
  const auto hasBoth = [&](const MOD_FACE& face) { return HasEdges(face, e1, e2); };
  const auto touchesBoth = [&](const MOD_FACE& face) { return EndsOnFace(face, e1) && EndsOnFace(face, e2); };
  const auto continuesBoth = [&](const MOD_FACE& face) { return EndsOnSurface(face, e1) && EndsOnSurface(face, e2); };
  const auto find = [&](const auto& fits) {
    for (const MOD_FACE face : faces)
      if (face != before && fits(face)) return face;
    return MOD_FACE();
  };
  // Goes from the strictest test to the loosest over all faces, so a face that really has both
  // edges wins over one that they only touch, and that over one whose surface merely continues to
  // them.
  MOD_FACE found = find(hasBoth);
  if (found.isNULL()) found = find(touchesBoth);
  return found.isNULL() ? find(continuesBoth) : found;
}

}  // namespace

void FRParamUtils::BuildFaceInfoList(const AFREntList<FREDGE>& edges, const Faces& faces, AFR_Lin_List& infos) const {
  MOD_FACE before;
  for (int i = 0; i < edges.Count(); ++i) {
    const FREDGE e1 = edges[i], e2 = edges[(i + 1) % edges.Count()];
    // Leaving out the previous face matters with two edges: the pairs 0-1 and 1-0 hold the same
    // edges, and without it both would find the same face.
    const MOD_FACE face = FaceBetween(faces, before, e1, e2);
    if (e1.isNULL() || e2.isNULL() || face.isNULL()) continue;
    infos.push(new FRFaceWithLimits(face, e1, e2));
    // A pair that finds no face is skipped and leaves this at the last face found.
    before = face;
  }
}

namespace {

/// As the two pieces of the seam of a shaft are, on both sides of a slot that crosses it.
bool AreOnOneLine(const MOD_EDGE& a, const MOD_EDGE& b) {
  FRPosition onLine;
  FRUnitVector along;
  return a.geometry().getLineParams(onLine, along) && b.start_pos().is_on_line(along, onLine) &&
         b.end_pos().is_on_line(along, onLine);
}

// Gives the first edge with the neighbour across it. When one is taken already, that edge and
// others on its line are passed over, so the result is a second border or null.
MOD_EDGE SharedEdge(const MOD_FACE& face, const MOD_FACE& neighbour, const MOD_EDGE& taken) {
  for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
    const MOD_EDGE edge = coedge.edge();
    if (coedge.owner_face_partner() == neighbour && edge != taken && (taken.isNULL() || !AreOnOneLine(taken, edge)))
      return edge;
  }
  return {};
}

/// The curve along which a face ends at its neighbour, also when they don't touch. Null
/// unless the surfaces meet in exactly one.
MOD_CURVE BorderCurve(const MOD_FACE& face, const MOD_FACE& neighbour, const MOD_EDGE& shared) {
  if (!shared.isNULL()) return shared.geometry();
  MODENT_LIST curves;
  MilIntersectors::IntersectSurfaceWithSurface(face.geometry(), neighbour.geometry(), curves);
  // A plane parallel to the axis of a cylinder can cut it in two lines, and nothing here tells
  // which of them is the border.
  return curves.num_ents() == 1 ? MOD_CURVE(curves[0]) : MOD_CURVE();
}

}  // namespace

void FRParamUtils::BuildSurfaceInfoList(const Faces& ring, AFR_Lin_List& infos) const {
  const int n = ring.Count();
  if (n < 2) return;
  for (int i = 0; i < n; ++i) {
    // Adding n keeps the index from going negative: with three faces, the first has face 2 before
    // it and face 1 after it.
    const MOD_FACE face(ring[i]), before(ring[(i + n - 1) % n]), after(ring[(i + 1) % n]);
    // In a ring of two, both neighbours are the same face, so the second search has to avoid the
    // first edge.
    const MOD_EDGE e1 = SharedEdge(face, before, {}), e2 = SharedEdge(face, after, before == after ? e1 : MOD_EDGE());
    if (!e1.isNULL() && !e2.isNULL()) {
      infos.push(new FRFaceWithLimits(face, FREDGE(e1), FREDGE(e2)));
      continue;
    }
    const MOD_CURVE c1 = BorderCurve(face, before, e1), c2 = BorderCurve(face, after, e2);
    if (c1.isNULL() || c2.isNULL()) continue;
    // This constructor takes a surface and leaves the face empty, so it is set afterwards;
    // SetCurveDirectionClues picks its entries by that face.
    auto* const info = new FRFaceWithLimits(face.geometry(), FRCURVE(c1), FRCURVE(c2), 0);
    info->SetFace(face);
    infos.push(info);
  }
}

void FRParamUtils::SetCurveDirectionClues(AFR_Lin_List& infos, const FRUnitVector& direction, const Faces& first,
                                          const Faces& second) const {
  for (FRFaceWithLimits* info : EntriesOf<FRFaceWithLimits>(infos)) {
    if (!info || !(first.Contains(info->GetFace()) || second.Contains(info->GetFace()))) continue;
    FREDGE edge;
    FRCURVE curve;
    FRPosition start;
    FRUnitVector along;
    if (info->GetEdge1(edge)) {
      start = MOD_EDGE(edge).start_pos();
    } else if (info->GetCurve1(curve)) {
      MOD_CURVE(curve).getLineParams(start, along);
    }
    const MOD_FACE face = info->GetFace();
    // The normal of a curved face changes from place to place, so it is taken where the first
    // limit starts.
    const FRUnitVector normal = face.normal(face.get_closest_point(start));
    // The cross product lies in the face and across the direction. With direction (0,0,1) and
    // normal (1,0,0) it is (0,1,0); a face of the second list gets (0,-1,0), and one in both lists
    // counts as first.
    const FRUnitVector clue = normalise(FRVector(direction) * FRVector(normal));
    info->SetCurveStartDirection(first.Contains(face) ? clue : -clue);
    info->SetCurveDirectionClueFlag(1);
  }
}
