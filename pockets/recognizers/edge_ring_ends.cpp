#include "fr/topology.h"
#include "pockets/model/attributes.h"
#include "pockets/recognizers/edge_rings.h"

// A ring of walls has two ends. The pocket's bottom is the closed one; of two open ends it is the
// one that leads into the free.

namespace {

struct RingEnd {
  FRUnitVector outwards;
  bool closed = false;
  AFREntList<FRFACE> faces;  // that look outwards, the nearest first
  double nearest = 0;

  /// Only the first of the two faces at an edge's end can set the depth to begin with.
  void Add(const MOD_FACE& face, double depth, bool mayBeFirst) {
    if (face.planar_normal() != outwards || faces.Contains(face)) return;
    const bool first = mayBeFirst && std::fabs(nearest) < FR_RESABS;
    const bool nearer = depth < nearest - FR_RESABS;
    if (first || nearer) nearest = depth;
    faces.Insert(face, nearer && !first ? 0 : faces.Count());
  }
};

/// Whether a concave edge at a corner of the wall closes the ring there.
bool ClosesRing(const McPocketUtil& util, const MOD_COEDGE& side, const MOD_COEDGE& atEnd) {
  MOD_COEDGE partner;
  return util.IsConcaveCoedge(atEnd, partner) && FRVertexUtil::GetVertexConvexity(side, atEnd) == FRConvexity::convex;
}

/// The coedges that leave the two sides of a ring's edge at one end.
struct EndCoedges {
  MOD_COEDGE first, second;
};

void SurveyEnd(const McPocketUtil& util, const MOD_COEDGE& along, const EndCoedges& at, const FRPosition& origin,
               RingEnd& end) {
  end.closed = end.closed || ClosesRing(util, along, at.first) || ClosesRing(util, along.partner(), at.second);
  const auto depth = [&](const MOD_COEDGE& coedge) { return (coedge.mid_pos() - origin) % end.outwards; };
  const MOD_FACE face = at.first.owner_face_partner(), other = at.second.owner_face_partner();
  end.Add(face, depth(at.first), true);
  if (other != face) end.Add(other, depth(at.second), false);
}

void SurveyEnds(const McPocketUtil& util, const AFREntList<FREDGE>& edges, RingEnd& front, RingEnd& back) {
  FRPosition origin;
  bool started = false;
  for (const MOD_EDGE edge : edges) {
    MOD_COEDGE along = edge.coedge();
    if (along.mid_tangent() == back.outwards) along = along.partner();
    if (!started) origin = along.mid_pos();
    started = true;
    const MOD_COEDGE partner = along.partner();
    SurveyEnd(util, along, {along.next(), partner.previous()}, origin, front);
    SurveyEnd(util, along, {along.previous(), partner.next()}, origin, back);
    if (front.closed && back.closed) return;
  }
}

/// The nearest face and those that continue it.
AFREntList<FRFACE> BottomOf(const AFREntList<FRFACE>& faces) {
  const MOD_FACE nearest = faces[0];
  AFREntList<FRFACE> bottom;
  for (const MOD_FACE face : faces) {
    const bool continues = face.geometry_is_same(nearest) && face.planar_normal() == nearest.planar_normal();
    if (face == nearest || continues) bottom.AddUnique(face);
  }
  return bottom;
}

bool LeadsIntoPocket(const RingEnd& end) {
  return QueryMcPocketFeatureFaceAttrib(end.faces[0]) != nullptr;
}

}  // namespace

int ChooseRingEnds(const McPocketUtil& util, McPocketFeatureData& record, int& twin) {
  RingEnd front, back;
  front.outwards = record.Direction;
  back.outwards = -record.Direction;
  SurveyEnds(util, record.ShellEdges, front, back);
  if ((front.closed && back.closed) || front.faces.Count() == 0 || back.faces.Count() == 0) return 0;

  const bool open = !front.closed && !back.closed;
  const bool keep = front.closed || (open && LeadsIntoPocket(back));
  twin = keep && open && LeadsIntoPocket(front);
  if (!keep) ReverseRing(record);
  record.SharedEndFaces1 = BottomOf((keep ? front : back).faces);
  record.SharedEndFaces2 = (keep ? back : front).faces;
  return 1;
}
