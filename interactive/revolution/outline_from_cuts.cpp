#include "fr/interactive/revolved_volume.h"
#include "interactive/revolution/angle.h"
#include "interactive/revolution/clipping.h"
#include "interactive/revolution/outline.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Bodies that only serve until the outline is found.
class TemporaryBodies {
 public:
  ~TemporaryBodies() {
    for (MOD_BODY& body : m_bodies) body.delete_body();
  }
  void Add(const MOD_BODY& body) { m_bodies.push_back(body); }

 private:
  std::vector<MOD_BODY> m_bodies;
};

/// A stretch of the outline: one face cut by the half plane.
struct Cut {
  MOD_FACE face;
  MOD_EDGE edge;
  FRPosition start, end;  // along the outline
};

bool IsEdgeOnAxis(const MOD_EDGE& edge, const RevolveAxis& axis) {
  return axis.Holds(edge.start_pos()) && axis.Holds(edge.mid_pos()) && axis.Holds(edge.end_pos());
}

/// Cuts in order along the outline. None when a face is cut twice, or when they don't form one chain.
std::vector<Cut> CutFaces(const Faces& faces, const MOD_BODY& plane, const RevolveAxis& axis, TemporaryBodies& bodies) {
  Faces cutFaces;
  MODENT_LIST edges, ordered;
  for (const MOD_FACE face : faces) {
    const MOD_BODY sheet = face.make_sheet();
    MOD_BODY wire;
    MODENT_LIST own;
    plane.GetIntersectionEdges(sheet, own, wire);
    bodies.Add(sheet);
    bodies.Add(wire);
    for (const MOD_EDGE edge : own) {
      if (IsEdgeOnAxis(edge, axis)) continue;
      if (!cutFaces.AddUnique(face)) return {};
      edges.push(edge);
    }
  }
  Faces orderedFaces;
  if (!InterAFRUtils::OrderProfileEdgeList(edges, ordered) ||
      !InterAFRUtils::OrderChainedFacesFromProfileEdges(cutFaces, edges, ordered, orderedFaces))
    return {};
  std::vector<Cut> cuts;
  for (int i = 0; i < ordered.num_ents(); ++i) {
    const MOD_EDGE edge(ordered[i]);
    cuts.push_back({orderedFaces[i], edge, edge.start_pos(), edge.end_pos()});
  }
  return cuts;
}

/// An opening or an edge in the way spoils the cut: then it is tried elsewhere within the turn.
std::vector<Cut> CutSomewhere(const Faces& faces, MOD_BODY& plane, const RevolveAxis& axis, TemporaryBodies& bodies) {
  const RevolveTurn turn = MeasureTurn(faces, axis);
  const double reach = turn.IsPartial() ? turn.angle : 2 * FR_PI;
  double at = 0;
  for (const double fraction : {0.0, 0.11, -0.11, 0.23, -0.23, 0.37, -0.37, 0.47}) {
    plane.transform(GetRotateTransf(fraction * reach - at, axis.point, axis.direction));
    at = fraction * reach;
    std::vector<Cut> cuts = CutFaces(faces, plane, axis, bodies);
    if (!cuts.empty()) return cuts;
  }
  return {};
}

/// Turns the cuts so that each ends where the next starts.
void Align(std::vector<Cut>& cuts) {
  for (std::size_t i = 0; i < cuts.size(); ++i) {
    Cut& cut = cuts[i];
    const bool isAgainst =
        i > 0 ? cut.start != cuts[i - 1].end : cuts.size() > 1 && cut.end != cuts[1].start && cut.end != cuts[1].end;
    if (isAgainst) std::swap(cut.start, cut.end);
  }
}

/// Whether the straight way from a point to the axis meets the outline.
bool IsBlocked(const FRPosition& point, const std::vector<Cut>& cuts, const RevolveAxis& axis) {
  const double station = axis.Station(point), radius = axis.Radius(point);
  return std::any_of(cuts.begin(), cuts.end(), [&](const Cut& cut) {
    const double from = axis.Station(cut.start) - station, to = axis.Station(cut.end) - station;
    if (std::min(from, to) > -FR_RESABS || std::max(from, to) < FR_RESABS) return false;
    const double there = axis.Radius(cut.start) + (axis.Radius(cut.end) - axis.Radius(cut.start)) * from / (from - to);
    return there < radius - FR_RESABS;
  });
}

/// An end that turns back over the rest of the outline belongs to a neighbour of the feature.
void TrimBlockedEnds(std::vector<Cut>& cuts, const RevolveAxis& axis, const Faces* keep) {
  while (cuts.size() > 1) {
    const bool atFront = IsBlocked(cuts.front().start, cuts, axis);
    if (!atFront && !IsBlocked(cuts.back().end, cuts, axis)) return;
    const auto end = atFront ? cuts.begin() : cuts.end() - 1;
    if (keep && keep->Contains(end->face)) return;
    cuts.erase(end);
    const Cut& next = atFront ? cuts.front() : cuts.back();
    const bool runsRadially = std::abs(axis.Station(next.start) - axis.Station(next.end)) < FR_RESABS;
    if (runsRadially && cuts.size() > 1) cuts.erase(atFront ? cuts.begin() : cuts.end() - 1);
  }
}

/// The faces that have a part in the outline, with all their pieces.
Faces FacesOf(const std::vector<Cut>& cuts, const Faces& faces) {
  Faces used, kept;
  for (const Cut& cut : cuts) used.AddUniqueList(PiecesOf(cut.face));
  for (const FRFACE& face : faces) {
    if (used.Contains(face)) kept.AddUnique(face);
  }
  return kept.AddUniqueList(used);
}

/// Whether the outline already runs from its wider end towards the other one, so that no line can close it there.
bool RunsBackFromWiderEnd(const std::vector<Cut>& cuts, const RevolveAxis& axis) {
  FRPosition narrow = cuts.front().start, wide = cuts.back().end, next = cuts.back().start;
  if (axis.Radius(narrow) > axis.Radius(wide)) {
    std::swap(narrow, wide);
    next = cuts.front().end;
  }
  const double onwards = axis.Station(next) - axis.Station(wide), across = axis.Station(narrow) - axis.Station(wide);
  return std::abs(axis.Radius(next) - axis.Radius(wide)) < FR_RESABS && onwards * across > 0;
}

/// Away from the axis, but for a groove in a bore of which only one side is known.
Opening OpeningOfGroove(const Faces& faces, const std::vector<Cut>& cuts, const RevolveAxis& axis) {
  return !IsGroove(faces, axis) && RunsBackFromWiderEnd(cuts, axis) ? Opening::Inwards : Opening::Outwards;
}

}  // namespace

MOD_BODY AFRRevFeature::CreateRevSheetBody(Faces& faces, double& angle, FRUnitVector& direction, FRPosition& onAxis,
                                           const Faces* keep, int isGroove) {
  const RevolveAxis axis{onAxis, direction};
  TemporaryBodies bodies;
  MOD_BODY plane, unused;
  if (!InterAFRUtils::GetCuttingPlaneSheet(faces, direction, onAxis, plane, unused)) return {};
  bodies.Add(plane);
  std::vector<Cut> cuts = CutSomewhere(faces, plane, axis, bodies);
  if (cuts.empty()) return {};
  Align(cuts);
  const bool isClosed = cuts.front().start == cuts.back().end;
  if (!isClosed && !isGroove) TrimBlockedEnds(cuts, axis, keep);
  faces = FacesOf(cuts, faces);
  Outline outline(new FRProfile);
  for (const Cut& cut : cuts) outline.Add(cut.edge.geometry(), cut.start, cut.end);
  outline.Close(axis, isGroove ? OpeningOfGroove(faces, cuts, axis) : Opening::AtAxis);
  MOD_BODY sheet = outline.MakeSheet(plane.face().planar_normal());
  angle = PutAtStart(sheet, faces, axis);
  return sheet;
}
