#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <algorithm>
#include <cmath>
#include <functional>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/boundary/flat_face.h"
#include "modeler/construction/profile.h"
#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/check_face.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Walls lean over without any change of topology: they get new surfaces, their edges go
// where these meet the neighbours, and the corners where the edges meet. So every record
// stays what it was, and planes and cones stay exact.

namespace {

struct Draft {
  FRPosition foot;  // in the plane in which walls stay where they are
  FRUnitVector up;
  double angle;  // walls lean out of the material on the way up

  double HeightOf(const FRPosition& p) const { return (p - foot) % up; }
};

/// What a wall becomes.
struct LeaningWall {
  SurfaceState surface;
  bool along;
  std::function<FRPosition(const FRPosition&)> slide;  // moves a point of the wall level onto it
};
using Walls = std::unordered_map<MDLFace*, LeaningWall>;

bool LeanPlane(const Geom_Plane& plane, const MDLFace* face, const Draft& draft, LeaningWall& wall) {
  const FRUnitVector& up = draft.up;
  const FRUnitVector normal = FromOcct(face->along ? plane.Axis().Direction() : plane.Axis().Direction().Reversed());
  const FRUnitVector level = normalise(normal - up * (normal % up));
  if (level.len() == 0) return false;
  const FRPosition any = FromOcct(plane.Location());
  const FRVector slope = up - normal * (normal % up);
  const FRPosition root = any - slope * (draft.HeightOf(any) / (slope % up));

  const FRUnitVector leaning = normalise(level * std::cos(draft.angle) - up * std::sin(draft.angle));
  const gp_Ax3 frame(ToPnt(root), ToDir(face->along ? leaning : -leaning), ToDir(normalise(up * level)));
  wall.surface = NaturalSurface(new Geom_Plane(frame));
  wall.along = face->along;
  wall.slide = [=](const FRPosition& p) { return p - level * ((p - root) % leaning / (level % leaning)); };
  return true;
}

/// Cylinders and cones that stand upright.
bool LeanRound(const Geom_ElementarySurface& round, double radius, double widening, const MDLFace* face,
               const Draft& draft, LeaningWall& wall) {
  const gp_Ax3& frame = round.Position();
  const FRUnitVector axis = FromOcct(frame.Direction());
  if (!parallel(axis, draft.up)) return false;
  const FRUnitVector up = axis % draft.up > 0 ? axis : -axis;
  const FRPosition root =
      FromOcct(frame.Location()) - up * (draft.HeightOf(FromOcct(frame.Location())) / (up % draft.up));
  const double radiusThere = radius + widening * ((root - FromOcct(frame.Location())) % axis);
  if (radiusThere < FR_RESABS) return false;

  wall.along = face->along == frame.Direct();  // out from the axis
  const double angle = wall.along ? draft.angle : -draft.angle;
  const gp_Ax3 upright(ToPnt(root), ToDir(up), frame.XDirection());
  wall.surface = std::abs(angle) < FR_RESNOR ? NaturalSurface(new Geom_CylindricalSurface(upright, radiusThere))
                                             : NaturalSurface(new Geom_ConicalSurface(upright, angle, radiusThere));
  wall.slide = [=](const FRPosition& p) {
    const FRPosition centre = p.project(root, up);
    return centre + normalise(p - centre) * (radiusThere + std::tan(angle) * ((centre - root) % up));
  };
  return true;
}

bool Lean(const MDLFace* face, const Draft& draft, LeaningWall& wall) {
  if (!face->surface) return false;
  const Handle(Geom_Surface)& geom = face->surface->geom;
  if (const auto plane = Handle(Geom_Plane)::DownCast(geom)) return LeanPlane(*plane, face, draft, wall);
  if (const auto cylinder = Handle(Geom_CylindricalSurface)::DownCast(geom))
    return LeanRound(*cylinder, cylinder->Radius(), 0, face, draft, wall);
  if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(geom))
    return LeanRound(*cone, cone->RefRadius(), std::tan(cone->SemiAngle()), face, draft, wall);
  return false;
}

bool IsSmooth(const MDLEdge* edge) {
  switch (MOD_COEDGE(edge->coedges.front()).edge_mid_convexity()) {
    case mil_ed_convexity::smooth:
    case mil_ed_convexity::smoothConvex:
    case mil_ed_convexity::smoothConcave:
      return true;
    default:
      return false;
  }
}

template <class Visit>
void VisitEdges(const MDLFace* face, const Visit& visit) {
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start)) visit(coedge->edge);
}

class Taperer {
 public:
  explicit Taperer(const Draft& draft) : m_draft(draft) {}

  /// Takes in the face and all that continue it smoothly, which would tear off otherwise.
  bool Add(MDLFace* seed) {
    std::vector<MDLFace*> open{seed};
    while (!open.empty()) {
      MDLFace* face = open.back();
      open.pop_back();
      if (m_walls.count(face)) continue;
      LeaningWall wall;
      if (!Lean(face, m_draft, wall)) return false;
      m_walls.emplace(face, wall);
      VisitEdges(face, [&](MDLEdge* edge) {
        if (!m_seen.insert(edge).second) return;
        m_edges.push_back(edge);
        if (!IsSmooth(edge)) return;
        m_smooth.insert(edge);
        for (const MDLCoEdge* side : edge->coedges) open.push_back(side->loop->face);
      });
    }
    return true;
  }

  bool Taper() {
    m_edges.erase(std::remove_if(m_edges.begin(), m_edges.end(), [&](const MDLEdge* edge) { return !Moves(edge); }),
                  m_edges.end());
    for (const MDLEdge* edge : m_edges)
      for (const MDLCoEdge* side : edge->coedges)
        if (const auto wall = m_walls.find(side->loop->face);
            wall != m_walls.end() && m_leant.insert(wall->first).second)
          AttachSurface(wall->first, wall->second.surface, wall->second.along);
    for (MDLEdge* edge : m_edges)
      if (!MoveEdge(edge)) return false;
    return MoveCorners() && IsSoundAround();
  }

 private:
  const LeaningWall& WallBeside(const MDLEdge* edge) const {
    for (const MDLCoEdge* side : edge->coedges)
      if (const auto wall = m_walls.find(side->loop->face); wall != m_walls.end()) return wall->second;
    throw Standard_Failure("no wall beside the edge");
  }

  bool Moves(const MDLEdge* edge) const {
    for (const MDLCoEdge* side : edge->coedges) {
      const auto wall = m_walls.find(side->loop->face);
      if (wall == m_walls.end()) continue;
      for (const double part : {0., 0.5, 1.}) {
        const FRPosition p = PointAt(edge, edge->t0 + part * (edge->t1 - edge->t0));
        if (wall->second.slide(p) != p) return true;
      }
    }
    return false;
  }

  /// An edge inside the wall, or the border of a sheet, goes along with it. Others are
  /// where the wall meets its neighbour.
  bool MoveEdge(MDLEdge* edge) {
    return m_smooth.count(edge) || edge->coedges.size() == 1 ? Slide(edge) : TakeIntersection(edge, true);
  }

  bool Slide(MDLEdge* edge) {
    const auto& slide = WallBeside(edge).slide;
    const FRPosition start = slide(PointAt(edge, edge->t0)), end = slide(PointAt(edge, edge->t1));
    const FRPosition middle = slide(PointAt(edge, (edge->t0 + edge->t1) / 2));
    if (edge->curve->type == mil_curve_type::line) {
      const ProfileSide side = StraightSide(start, end);
      AttachCurve(edge, side.curve, true);
      edge->t0 = side.t0, edge->t1 = side.t1;
      return middle == side.At(side.t1 / 2);
    }
    const auto circle = Handle(Geom_Circle)::DownCast(edge->curve->geom);
    if (circle.IsNull()) return false;
    const double radius = start.distance(FromOcct(circle->Location()));
    CurveState moved = *edge->curve;
    moved.samples = nullptr;
    moved.geom = new Geom_Circle(circle->Position(), radius);
    AttachCurve(edge, moved, edge->along);
    return middle == PointAt(edge, (edge->t0 + edge->t1) / 2);
  }

  bool MoveCorners() {
    std::unordered_set<const MDLVertex*> moved;
    for (const MDLEdge* edge : m_edges)
      for (MDLVertex* vertex : {edge->start, edge->end}) {
        if (!vertex || !moved.insert(vertex).second) continue;
        MilSetGeometry::SetVertexGeometry(MOD_VERTEX(vertex), NearestToAll(vertex->edges, vertex->point));
        for (MDLEdge* end : vertex->edges) {
          if (GapTo(*end->curve, vertex) > AllowedGap(vertex)) return false;
          m_around.insert(end);
        }
      }
    m_around.insert(m_edges.begin(), m_edges.end());
    return true;
  }

  /// An edge that runs backwards has vanished on the way.
  bool IsSoundAround() const {
    std::unordered_set<const MDLFace*> faces;
    for (MDLEdge* edge : m_around) {
      if (edge->t0 == edge->t1 || (edge->t0 < edge->t1) != edge->along) return false;
      if (!MilSetGeometry::SetEdgeGeometry(MOD_EDGE(edge), MOD_EDGE(edge), edge->along)) return false;
      for (const MDLCoEdge* side : edge->coedges) faces.insert(side->loop->face);
    }
    for (const auto& [face, wall] : m_walls) ChooseWindow(face);
    return std::all_of(faces.begin(), faces.end(), IsSound);
  }

  const Draft m_draft;
  Walls m_walls;
  std::vector<MDLEdge*> m_edges;  // of the walls
  std::unordered_set<const MDLEdge*> m_seen, m_smooth;
  std::unordered_set<const MDLFace*> m_leant;
  std::unordered_set<MDLEdge*> m_around;
};

}  // namespace

int MOD_BODY::taper_faces(const MODENT_LIST& faces, const FRPosition& p, const FRUnitVector& d, double angle) {
  MDLBody* body = Live(*this);
  if (!body || faces.num_ents() == 0 || d.len() == 0 || !(std::abs(angle) < FR_PI_by_2)) return 0;
  if (!IsComplete(body)) return 0;
  return Guarded([&] {
    Taperer taperer({p, d, angle});
    for (int i = 0; i < faces.num_ents(); ++i) {
      MDLFace* face = Live(MOD_FACE(faces[i]));
      if (!face || face->body != body || !taperer.Add(face)) return 0;
    }
    EditScope scope(body);
    return taperer.Taper() ? scope.Keep() : 0;
  });
}
