#include <algorithm>

#include "modeler/construction/profile.h"
#include "modeler/edits/edit.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Sheets and wires from curves, points and edges that the caller keeps.

namespace {

bool Meet(const FRPosition& a, const FRPosition& b) {
  return POSEQ(a, b, kJoint);
}

/// The sides in the order given, each turned so that they chain end to end. The first
/// side decides by the second.
bool Chain(ProfileLoop& sides) {
  if (sides.size() < 2) return !sides.empty();
  const ProfileSide& second = sides[1];
  if (!Meet(sides[0].End(), second.Start()) && !Meet(sides[0].End(), second.End())) sides[0] = sides[0].Reversed();
  for (std::size_t i = 1; i < sides.size(); ++i) {
    const FRPosition at = sides[i - 1].End();
    if (Meet(sides[i].Start(), at)) continue;
    if (!Meet(sides[i].End(), at)) return false;
    sides[i] = sides[i].Reversed();
  }
  return true;
}

/// A measured centre is a little off. One as far from both ends lets the arc meet its neighbours.
FRPosition BetweenEnds(const FRPosition& centre, const FRPosition& from, const FRPosition& to) {
  const FRUnitVector chord = normalise(to - from);
  const FRVector off = chord * ((interpolate(from, to, 0.5) - centre) % chord);
  return off.len() < FR_SPLINE_POS_TOL ? centre + off : centre;
}

ProfileSide ArcSide(const FRPosition& from, const FRPosition& to, const FRPosition& measured,
                    const FRUnitVector& normal) {
  const FRPosition centre = BetweenEnds(measured, from, to);
  // Less than half a turn; at exactly half, counter-clockwise about the normal.
  const double turn = ((from - centre) * (to - centre)) % normal;
  const bool counterClockwise = turn > -FR_RESABS * from.distance(centre);
  const MOD_CURVE circle =
      mil_modeler->CreateCircle(centre, counterClockwise ? normal : -normal, from.distance(centre), from);
  return SideBetween(*circle.data(), from, to, MILGeomOrientation::along);
}

}  // namespace

MOD_BODY MIL_MODELER::CreateSheetBody(int n, XOMEdgeCurve** curves, double* starts, const FRUnitVector& normal, int,
                                      MILGeomOrientation* run) {
  if (n < 1 || !curves || !starts) return {};
  return Guarded([&]() -> MOD_BODY {
    const auto corner = [&](int i) { return FRPosition(starts + 3 * (i % n)); };
    ProfileLoop sides;
    for (int i = 0; i < n; ++i) {
      if (!curves[i] || curves[i]->geom.IsNull()) return {};
      sides.push_back(SideBetween(*curves[i], corner(i), corner(i + 1), run ? run[i] : MILGeomOrientation::unknown));
    }
    return PlanarSheet({sides}, normal);
  });
}

MOD_BODY MIL_MODELER::CreateSheetBody(int n, FRPosition* points, const FRUnitVector& normal, mil_curve_type* types,
                                      double*, FRPosition* centres) {
  if (n < 2 || !points || normal.len() == 0) return {};
  return Guarded([&]() -> MOD_BODY {
    ProfileLoop sides;
    for (int i = 0; i < n; ++i) {
      const FRPosition &from = points[i], &to = points[(i + 1) % n];
      if (from == to) return {};
      const bool arc = types && centres && types[i] == mil_curve_type::circle;
      sides.push_back(arc ? ArcSide(from, to, centres[i], normal) : StraightSide(from, to));
    }
    return PlanarSheet({sides}, normal);
  });
}

MOD_BODY MIL_MODELER::CreateProfileSheetBody(const MODENT_LIST& edges, FRPosition* corners, int n,
                                             const FRUnitVector& normal) {
  return Guarded([&]() -> MOD_BODY {
    ProfileLoop sides;
    for (int i = 0; i < edges.num_ents(); ++i) {
      const MDLEdge* edge = Live(MOD_EDGE(edges[i]));
      if (!edge || !edge->curve) return {};
      sides.push_back(SideOf(edge));
    }
    if (!Chain(sides)) return {};
    if (corners) {
      for (std::size_t i = 0; i < sides.size() && static_cast<int>(i) < n; ++i) {
        const FRPosition &from = corners[i], &to = corners[(i + 1) % static_cast<std::size_t>(n)];
        const auto run = sides[i].t0 <= sides[i].t1 ? MILGeomOrientation::along : MILGeomOrientation::against;
        sides[i] = SideBetween(sides[i].curve, from, to, run);
      }
      for (int i = edges.num_ents(); i < n; ++i) sides.push_back(StraightSide(corners[i], corners[(i + 1) % n]));
    } else if (!sides.empty() && !Meet(sides.back().End(), sides.front().Start())) {
      sides.push_back(StraightSide(sides.back().End(), sides.front().Start()));
    }
    return PlanarSheet({sides}, normal);
  });
}

int MIL_MODELER::CreateWireBodyFromEdges(const MODENT_LIST& edges, MOD_BODY& out) {
  out = MOD_BODY();
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MDLEdge* edge = Live(MOD_EDGE(edges[i]));
    if (!edge || !edge->curve) return 0;
  }
  if (edges.num_ents() == 0) return 0;

  MDLBody* wire = NewBody();
  out = MOD_BODY(wire);
  const auto vertexAt = [&](const FRPosition& p) {
    for (MDLVertex* vertex : InOrder(wire->vertices))
      if (POSEQ(vertex->point, p, MDLGeometryUtils::m_resolution)) return vertex;
    return NewVertex(wire, p);
  };
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MDLEdge* source = MOD_EDGE(edges[i]).data();
    const ProfileSide side = SideOf(source);
    MDLEdge* edge = NewEdge(wire);
    AttachCurve(edge, side.curve, source->along);
    edge->t0 = side.t0;
    edge->t1 = side.t1;
    edge->tolerance = source->tolerance;
    MDLVertex* start = vertexAt(MOD_EDGE(edges[i]).start_pos());
    SetEnds(edge, start, vertexAt(MOD_EDGE(edges[i]).end_pos()));
  }
  return 1;
}

int MOD_CURVE::createWireBody(const FRInterval& range, MOD_BODY& out) const {
  out = MOD_BODY();
  const MDLCurve* curve = data();
  if (!curve || curve->geom.IsNull()) return 0;
  return Guarded([&] {
    const ProfileSide side{*curve, range.low(), range.high()};
    MDLBody* wire = NewBody();
    out = MOD_BODY(wire);
    MDLEdge* edge = NewEdge(wire);
    AttachCurve(edge, side.curve, side.t0 <= side.t1);
    edge->t0 = side.t0;
    edge->t1 = side.t1;
    edge->curve->low = std::min(side.t0, side.t1);
    edge->curve->high = std::max(side.t0, side.t1);
    MDLVertex* start = NewVertex(wire, side.Start());
    SetEnds(edge, start, side.IsClosed() ? start : NewVertex(wire, side.End()));
    return 1;
  });
}
