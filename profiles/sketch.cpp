/*
 * Builds sketches from curves, edges, faces and simple geometry objects. The AddEntity overloads
 * come down to the one that takes a finished entity, which puts it in the list and makes the
 * sketch its parent. Lines, circles and ellipses keep an exact form, and other curves become a row
 * of sampled points. The sketch owns its entities: it deletes them when cleaned or destroyed, and
 * copies and transformed sketches get clones.
 */
#include "fr/profiles/sketch.h"
#include "foundation/delete_all.h"
#include "topology/coedges.h"

FRSketchEntity::~FRSketchEntity() = default;

FRSketchSpline::FRSketchSpline(const int header[4], const double* knots, const double* points, FRSketch* parent)
    : FRSketchEntity(parent) {
  // Null or negative input leaves the spline without data.
  if (!header || !knots || !points || header[0] < 0 || header[1] < 0 || header[2] < 0) return;
  std::copy(header, header + 4, m_header);
  // The caller's arrays must be as long as the header says: 3, 4, 6 in its first places means 4 +
  // 6 = 10 knots and 3 * 6 = 18 numbers for points.
  m_knots.assign(knots, knots + header[1] + header[2]);
  m_points.assign(points, points + header[0] * header[2]);
}

void FRSketchSpline::Transform(const FRTransf& motion) {
  // Takes the numbers in threes, so 18 of them are moved as six positions.
  for (std::size_t i = 0; i + 2 < m_points.size(); i += 3) (FRPosition(&m_points[i]) * motion).get(&m_points[i]);
}

void FRSketchSpline::GetData(int header[4], double* knots, double* points) const {
  // Null arguments are skipped, so a caller can fetch the header first and size the other two
  // arrays by it.
  if (header) std::copy(m_header, m_header + 4, header);
  if (knots) std::copy(m_knots.begin(), m_knots.end(), knots);
  if (points) std::copy(m_points.begin(), m_points.end(), points);
}

FRSketchUnknown::FRSketchUnknown(int count, const double* coordinates, FRSketch* parent) : FRSketchEntity(parent) {
  // Reads three numbers for each point; null coordinates give an entity without points.
  for (int i = 0; coordinates && i < count; ++i) m_points.emplace_back(coordinates + 3 * i);
}

void FRSketchUnknown::Transform(const FRTransf& motion) {
  for (FRPosition& point : m_points) point *= motion;
}

void FRSketchUnknown::GetData(double* coordinates) const {
  for (std::size_t i = 0; coordinates && i < m_points.size(); ++i) m_points[i].get(coordinates + 3 * i);
}

FRSketch::FRSketch(const FRSketch& other) {
  *this = other;
}

FRSketch& FRSketch::operator=(const FRSketch& other) {
  // Cleaning comes next and would otherwise delete the entities to be cloned.
  if (this == &other) return *this;
  cleanSketch();
  for (const FRSketchEntity* entity : other.m_entities) AddEntity(entity->Clone());
  m_root = other.m_root;
  m_normal = other.m_normal;
  m_transform = other.m_transform;
  return *this;
}

FRSketch::~FRSketch() {
  cleanSketch();
}

void FRSketch::cleanSketch() {
  DeleteAll(m_entities);
  m_root = FRPosition();
  m_normal = FRUnitVector();
  m_transform = FRTransf();
}

void FRSketch::SetPlane(const FRPosition& p1, const FRPosition& p2, const FRPosition& p3) {
  // The normal is the cross product of the two directions from p1: (0,0,0), (1,0,0), (0,1,0) give
  // (0,0,1). The points must not lie on one line, where that product vanishes.
  SetPlane(p1, normalise((p2 - p1) * (p3 - p1)));
}

int FRSketch::AddEntity(FRSketchEntity* entity) {
  if (!entity) return 0;
  // Adding an entity again keeps one entry, so it isn't deleted twice later.
  m_entities.AddUnique(entity);
  entity->SetParent(this);
  return 1;
}

int FRSketch::RemoveEntity(FRSketchEntity* entity) {
  // Only an entity of this sketch is deleted, and the caller's pointer is dead afterwards. The
  // result is 1 in both cases.
  if (m_entities.Remove(entity)) delete entity;
  return 1;
}

namespace {

/// Null for a curve that has no exact form in a sketch.
FRSketchEntity* ExactEntity(const MOD_CURVE& curve, const FRPosition& start, const FRPosition& end,
                            const FRPosition& mid) {
  FRPosition centre;
  FRUnitVector axis, axis2;
  double radius = 0, radius2 = 0;
  switch (curve.type()) {
    case mil_curve_type::line:
      return new FRSketchLine(start, end);
    case mil_curve_type::circle:
      curve.getCircleParams(centre, axis, radius);
      return new FRSketchCircle(centre, start, end, mid);
    case mil_curve_type::ellipse:
      curve.getEllipseParams(centre, radius, axis, radius2, axis2);
      // The axes are passed as points on the ellipse: centre (1,0,0) with a radius of 3 along x
      // gives (4,0,0).
      return new FRSketchEllipse(centre, centre + axis * radius, centre + axis2 * radius2, start, end, mid);
    default:
      return nullptr;
  }
}

/// Points spread evenly over a curve, its ends included.
FRSketchEntity* Sample(const MOD_CURVE& curve, double t0, double t1) {
  constexpr int kPoints = 9;
  FRPosition points[kPoints];
  // Nine points make eight steps, so parameters from 0 to 4 are sampled every 0.5.
  for (int i = 0; i < kPoints; ++i) curve.eval_position(t0 + i * (t1 - t0) / (kPoints - 1), points[i]);
  return new FRSketchUnknown(kPoints, points);
}

/// Ends that coincide stand for the whole of a closed curve.
FRSketchEntity* SampleBetween(const MOD_CURVE& curve, const FRPosition& start, const FRPosition& end) {
  FRInterval whole;
  // Both ends would give the same parameter, and the nine points would fall together; the curve's
  // full range is used instead.
  if (start == end && curve.getInterval(whole)) return Sample(curve, whole.low(), whole.high());
  double t0 = 0, t1 = 0;
  curve.GetParam(start, t0);
  curve.GetParam(end, t1);
  return Sample(curve, t0, t1);
}

FRSketchEntity* SampleEdge(const MOD_EDGE& edge) {
  double t0 = 0, t1 = 0;
  // The edge supplies its own parameters, so they needn't be found from end points, which may
  // coincide.
  edge.GetStartEndParamsPos(t0, t1);
  return Sample(edge.geometry(), t0, t1);
}

}  // namespace

int FRSketch::AddEntity(const MOD_CURVE& curve, const FRPosition& start, const FRPosition& end, const FRPosition& mid,
                        const MOD_COEDGE* coedge) {
  if (curve.isNULL()) return 0;
  if (FRSketchEntity* const exact = ExactEntity(curve, start, end, mid)) return AddEntity(exact);
  // Reached by curves without an exact form. The mid point has no part in the sampling.
  return AddEntity(coedge ? SampleEdge(coedge->edge()) : SampleBetween(curve, start, end));
}

int FRSketch::AddEntity(const MOD_CURVE& curve, double t0, double t1) {
  if (curve.isNULL()) return 0;
  FRPosition start, mid, end;
  curve.eval_position(t0, start);
  curve.eval_position((t0 + t1) / 2, mid);
  curve.eval_position(t1, end);
  FRSketchEntity* const exact = ExactEntity(curve, start, end, mid);
  return AddEntity(exact ? exact : Sample(curve, t0, t1));
}

int FRSketch::AddEntity(const MOD_COEDGE& coedge) {
  return AddEntity(coedge.edge().geometry(), coedge.start_pos(), coedge.end_pos(), coedge.mid_pos(), &coedge);
}

int FRSketch::AddEntity(const MOD_FACE& face) {
  // The results of the single edges aren't passed on; the face as a whole reports 1.
  for (const MOD_COEDGE& coedge : CoedgesOf(face)) AddEntity(coedge);
  return 1;
}

int FRSketch::AddEntity(const CSimGeomCurve* curve) {
  FRPosition centre, axis1, axis2, start, mid, end;
  FRUnitVector direction;
  FRVector radius;
  // A dynamic_cast of null gives null, so a null curve falls through to the 0 at the end, as an
  // unknown kind does.
  if (const auto* line = dynamic_cast<const CSimGeomLinearCurve*>(curve)) {
    line->GetData(centre, direction, start, end, mid);
    return AddEntity(new FRSketchLine(start, end));
  }
  if (const auto* circle = dynamic_cast<const CSimGeomCircularCurve*>(curve)) {
    circle->GetData(centre, radius, direction, start, end, mid);
    return AddEntity(new FRSketchCircle(centre, start, end, mid));
  }
  if (const auto* ellipse = dynamic_cast<const CSimGeomEllipticalCurve*>(curve)) {
    ellipse->GetData(centre, axis1, axis2, start, end, mid);
    return AddEntity(new FRSketchEllipse(centre, axis1, axis2, start, end, mid));
  }
  return 0;
}

void TransformSketch(const FRTransf& motion, const FRSketch& source, FRSketch& target) {
  // The list is copied first, so the loop isn't disturbed if source and target are the same
  // sketch.
  const FRSketch::Entities entities = source.GetSketchEntityList();
  // The motion may change the length of the normal, hence the normalising.
  target.SetPlane(source.GetRootPoint() * motion, normalise(FRVector(source.GetNormal()) * motion));
  for (const FRSketchEntity* entity : entities) {
    FRSketchEntity* const moved = entity->Clone();
    moved->Transform(motion);
    // The moved clones join what the target already holds; it isn't cleared first.
    target.AddEntity(moved);
  }
}
