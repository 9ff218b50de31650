#include "modeler/booleans/section_sheet.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <utility>

#include "modeler/construction/profile.h"
#include "modeler/geometry/geometry.h"
#include "modeler/intersections/branch_through.h"
#include "modeler/records/guarded.h"

// The border of a section passes the solid's edges in single points, and from each of them runs on over a face to the
// next one. To cut the solid in two tells the same, but takes a hundred times as long: that is left for planes through
// vertices, and for sections of several parts.

namespace {

struct Plane {
  FRPosition point;
  FRUnitVector normal;

  double HeightOf(const FRPosition& p) const { return (p - point) % normal; }
  bool Passes(const FRPosition& p) const { return std::fabs(HeightOf(p)) < FR_RESABS; }
};

/// Where an edge passes through the plane, and the side of the section that begins there.
struct Crossing {
  FRPosition point;
  bool rises;  // along the edge
  ProfileSide side = {};
  Crossing* next = nullptr;  // where that side ends
};

bool IsReachedBy(const Plane& plane, const MOD_FACE& face) {
  const FRInterval heights = face.get_box() % plane.normal;
  const double own = (plane.point - FRPosition()) % plane.normal;
  return heights.low() < own && heights.high() > own;
}

/// The border of the one face that is left of a solid in the plane. What it can't tell it refuses.
class Outline {
 public:
  Outline(const MDLBody* solid, const Plane& plane) : m_solid(solid), m_plane(plane) {
    mil_modeler->CreatePlaneSurface(plane.point, plane.normal, m_surface);
  }
  ~Outline() { m_surface.delete_surf(); }
  Outline(const Outline&) = delete;
  Outline& operator=(const Outline&) = delete;

  bool Find() {
    for (const MDLVertex* vertex : InOrder(m_solid->vertices))
      if (m_plane.Passes(vertex->point)) return false;
    for (const MDLEdge* edge : InOrder(m_solid->edges))
      if (!FindCrossings(edge)) return false;
    for (MDLFace* face : InOrder(m_solid->faces))
      if (!CutFace(face)) return false;
    return Chain();
  }
  const ProfileLoop& Loop() const { return m_loop; }

 private:
  bool FindCrossings(const MDLEdge* edge) {
    if (!edge->curve) return false;
    const ProfileSide whole = SideOf(edge);
    const double from = m_plane.HeightOf(whole.Start()), to = m_plane.HeightOf(whole.End());
    std::vector<Crossing>& crossings = m_crossings[edge];
    if (edge->curve->type == mil_curve_type::line) {
      if ((from > 0) != (to > 0))
        crossings.push_back({interpolate(whole.Start(), whole.End(), from / (from - to)), to > 0});
      return true;
    }
    FRPosition* points = nullptr;
    int count = 0;
    CurveState stretch = whole.curve;
    std::tie(stretch.low, stretch.high) = std::minmax(whole.t0, whole.t1);
    const MOD_CURVE curve = FreeCurve(stretch);
    MilIntersectors::IntersectSurfaceWithCurve(m_surface, curve, count, points);
    const std::unique_ptr<FRPosition[]> owned(points);
    for (int i = 0; i < count; ++i) {
      double t = 0;
      FRUnitVector tangent;
      curve.GetParam(points[i], t);
      curve.GetTangent(t, tangent);
      if (std::fabs(tangent % m_plane.normal) < FR_RESANG) return false;
      crossings.push_back({points[i], (tangent % m_plane.normal > 0) == (whole.t0 < whole.t1)});
    }
    return (count % 2 == 1) == ((from > 0) != (to > 0));
  }

  /// A loop has its face on the left, so the section of the face begins where the loop goes down.
  bool CutFace(MDLFace* face) {
    std::vector<Crossing*> starts, ends;
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start))
        for (Crossing& crossing : m_crossings.at(coedge->edge))
          (crossing.rises == coedge->along ? ends : starts).push_back(&crossing);
    if (starts.size() != ends.size()) return false;
    if (MOD_FACE(face).is_planar()) return CutFlat(MOD_FACE(face), starts, ends);
    if (starts.size() == 1) return CutCurved(MOD_FACE(face), *starts.front(), *ends.front());
    return starts.empty() && !IsReachedBy(m_plane, MOD_FACE(face));
  }

  /// A straight line passes them in turn.
  bool CutFlat(const MOD_FACE& face, std::vector<Crossing*>& starts, std::vector<Crossing*>& ends) const {
    const FRVector line = m_plane.normal * face.planar_normal();
    const auto comesFirst = [&](const Crossing* a, const Crossing* b) { return (b->point - a->point) % line > 0; };
    std::sort(starts.begin(), starts.end(), comesFirst);
    std::sort(ends.begin(), ends.end(), comesFirst);
    for (std::size_t i = 0; i < starts.size(); ++i) {
      starts[i]->side = StraightSide(starts[i]->point, ends[i]->point);
      starts[i]->next = ends[i];
    }
    return true;
  }

  bool CutCurved(const MOD_FACE& face, Crossing& start, Crossing& end) const {
    const MOD_CURVE curve = BranchThrough(face.geometry(), m_surface, start.point, face.body().get_box());
    if (curve.isNULL()) return false;
    start.next = &end;
    for (const auto run : {MILGeomOrientation::along, MILGeomOrientation::against}) {
      start.side = SideBetween(*curve.data(), start.point, end.point, run);
      if (face.isOnFace(start.side.At((start.side.t0 + start.side.t1) / 2))) return true;
    }
    return false;
  }

  bool Chain() {
    for (const MDLEdge* edge : InOrder(m_solid->edges))
      for (Crossing& first : m_crossings.at(edge)) {
        if (!first.next) continue;
        if (!m_loop.empty()) return false;
        for (Crossing* at = &first; at->next; at = std::exchange(at->next, nullptr)) m_loop.push_back(at->side);
      }
    return !m_loop.empty();
  }

  const MDLBody* m_solid;
  const Plane m_plane;
  MOD_SURFACE m_surface;
  std::unordered_map<const MDLEdge*, std::vector<Crossing>> m_crossings;
  ProfileLoop m_loop;
};

MOD_BODY FromBorder(const MDLBody* solid, const Plane& plane) {
  return Guarded([&] {
    Outline outline(solid, plane);
    return outline.Find() ? PlanarSheet({outline.Loop()}, plane.normal) : MOD_BODY();
  });
}

MOD_BODY FromPieces(const MOD_BODY& solid, const Plane& plane) {
  MODENT_LIST pieces, back;
  solid.section(plane.point, plane.normal, pieces, back);
  const auto isCut = [&](const MOD_FACE& face) {
    return face.is_planar() && parallel(face.planar_normal(), plane.normal) &&
           face.get_point_on_face().is_on_plane(plane.normal, plane.point);
  };
  MOD_BODY sheet;
  for (const MOD_BODY piece : back) {
    MODENT_LIST faces;
    piece.all_faces(faces);
    const auto cut = std::find_if(faces.begin(), faces.end(), isCut);
    if (cut != faces.end() && sheet.isNULL()) sheet = MOD_FACE(*cut).make_sheet();
  }
  pieces.push(back);
  for (MOD_BODY piece : pieces) piece.delete_body();
  return sheet;
}

}  // namespace

MOD_BODY SectionSheet(const MOD_BODY& solid, const FRPosition& point, const FRUnitVector& normal) {
  if (!Live(solid) || normal.len() == 0) return {};
  const Plane plane{point, normal};
  const MOD_BODY sheet = FromBorder(solid.data(), plane);
  return sheet.isNULL() ? FromPieces(solid, plane) : sheet;
}
