#include "modeler/healing/checks/closing_check.h"

#include <BRepCheck_Analyzer.hxx>
#include <algorithm>
#include <cmath>
#include <memory>
#include <tuple>
#include <unordered_map>

#include "modeler/bodies/make_sheet.h"
#include "modeler/boundary/coedge_samples.h"
#include "modeler/boundary/loop_trace.h"
#include "modeler/edits/journal.h"
#include "modeler/faces/check_face.h"
#include "modeler/faces/closed_rings.h"
#include "modeler/faces/face_moments.h"
#include "modeler/faces/faces_near.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/records/facts.h"
#include "modeler/transfer/transfer.h"

namespace {

constexpr double kNearlyAll = 0.9;  // a chain of blends may end at others, where the border bends the other way
constexpr double kMost = 0.58;      // not where a round ends: there the border is no guide

constexpr double kFarGrown = 1.5;  // times the area of the face before

constexpr double kReach = 3;  // of the gap's size: farther off nothing changes

/// 1 at an edge of a hollow, which sticks out, -1 at one of a bump.
int DirectionAt(const MDLCoEdge* border) {
  switch (MOD_COEDGE(const_cast<MDLCoEdge*>(border)).edge_mid_convexity()) {
    case mil_ed_convexity::convex:
    case mil_ed_convexity::smoothConvex:
      return 1;
    case mil_ed_convexity::concave:
    case mil_ed_convexity::smoothConcave:
      return -1;
    default:
      return 0;
  }
}

/// As a strip between two faces does that ends at others of another kind. However short its sides are, it may well be
/// they that meet when it goes.
bool EndsAtOtherKind(const MDLFace* face) {
  if (!face->loops || face->loops->next) return false;
  std::vector<int> directions;
  for (const MDLCoEdge* coedge : Ring(face->loops->start))
    if (const int direction = DirectionAt(coedge); direction != 0) directions.push_back(direction);
  int turns = 0;
  for (std::size_t i = 0; i < directions.size(); ++i) turns += directions[i] != directions[(i + 1) % directions.size()];
  return turns == 4;
}

bool Borders(const MDLCoEdge* coedge, const FaceSet& gone) {
  return coedge->partner[0] && gone.count(coedge->partner[0]->loop->face);
}

/// Positive where the faces go from a bump. Their border is closed by faces around them that meet in edges; seen from
/// the ends of these, nearly all of its volume is behind the faces that go.
double VolumeBehind(const FaceGroup& gone, const FaceSet& set) {
  FRVector sum;
  int ends = 0;
  for (const MDLLoop* loop : BorderLoops(gone, set))
    for (MDLCoEdge* coedge : Ring(loop->start))
      if (Borders(coedge, set) != Borders(coedge->next, set))
        ++ends, sum += MOD_COEDGE(coedge).end_pos() - FRPosition();
  double volume = 0;
  if (ends > 0)
    for (const MDLFace* face : gone) volume += MomentsOf(face).Volume(FRPosition() + sum / ends);
  return volume;
}

/// What stood on a face goes, and what was cut into it is filled, even where other edges around would say otherwise.
/// But a lug that is flush with the face takes the hole in it along.
int DirectionOfHoles(const FaceGroup& gone, const FaceSet& set, BorderTells tells) {
  double change = 0;
  for (const MDLLoop* loop : BorderLoops(gone, set))
    if (IsFilledBy(loop, set))
      for (MDLCoEdge* coedge : Ring(loop->start)) change += DirectionAt(coedge) * MOD_COEDGE(coedge).length();
  if (change > 0 && tells == BorderTells::ifNearlyAllAgree && VolumeBehind(gone, set) > 0) return -1;
  return change > 0 ? 1 : change < 0 ? -1 : 0;
}

template <class List, class T>
bool Contains(const List& list, const T& item) {
  return std::find(list.begin(), list.end(), item) != list.end();
}

/// In a file, an edge may miss its ends by as much as its tolerance, and the face in which it ends there.
bool IsInside(MDLEdge* edge, const FRPosition& p) {
  const double beside = std::max(10 * FR_KERN_RESABS, 2 * edge->tolerance);
  for (const MDLVertex* end : {edge->start, edge->end})
    if (end && end->point.distance(p) < beside) return false;
  return MOD_EDGE(edge).is_on_edge(p);
}

/// The edge's own stretch of its curve, which may run on far beyond it.
MOD_CURVE StretchOf(const MDLEdge* edge) {
  if (!edge->curve) return {};
  if (edge->curve->type == mil_curve_type::general) SamplesOf(*edge->curve);  // made once, and shared by the stretch
  CurveState stretch = *edge->curve;
  std::tie(stretch.low, stretch.high) = std::minmax(edge->t0, edge->t1);
  return FreeCurve(stretch);
}

/// The edge passes through the face, away from its own ends and the face's border.
bool Pierces(MDLEdge* edge, MDLFace* face) {
  int count = 0;
  FRPosition* points = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(MOD_FACE(face).geometry(), StretchOf(edge), count, points);
  const std::unique_ptr<FRPosition[]> owner(points);
  return std::any_of(points, points + count,
                     [&](const FRPosition& p) { return IsInside(edge, p) && MOD_FACE(face).isOnFace(p, 1); });
}

std::vector<MDLEdge*> EdgesNear(const FaceGroup& faces, const FRBox& region) {
  std::vector<MDLEdge*> edges;
  std::unordered_set<const MDLEdge*> seen;
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop : LoopsNear(face, region))
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        FRBox box;
        if (MOD_EDGE(coedge->edge).GetBox(box) && (box && region) && seen.insert(coedge->edge).second)
          edges.push_back(coedge->edge);
      }
  return edges;
}

bool Bounds(const MDLEdge* edge, const MDLFace* face) {
  return std::any_of(edge->coedges.begin(), edge->coedges.end(),
                     [face](const MDLCoEdge* coedge) { return coedge->loop->face == face; });
}

bool AnyPierces(const std::vector<MDLEdge*>& edges, const FaceGroup& faces) {
  for (MDLFace* face : faces) {
    const FRBox box = MOD_FACE(face).get_box();
    for (MDLEdge* edge : edges) {
      FRBox reach;
      if (!Bounds(edge, face) && MOD_EDGE(edge).GetBox(reach) && (reach && box) && Pierces(edge, face)) return true;
    }
  }
  return false;
}

/// A loop that comes back to a corner falls into rings there. Says how many of them run round a piece of the face.
int OutlinesIn(const MDLLoop* loop) {
  const LoopTrace trace = Trace(loop);
  std::unordered_map<const MDLCoEdge*, double> swept;
  for (std::size_t i = 1; i < trace.points.size(); ++i) {
    const double *a = trace.points[i - 1].at, *b = trace.points[i].at;
    swept[trace.points[i].coedge] += a[0] * b[1] - a[1] * b[0];
  }
  int outlines = 0;
  std::vector<const MDLCoEdge*> open;
  const auto close = [&](std::vector<const MDLCoEdge*>::iterator from) {
    double area = 0;
    for (auto side = from; side != open.end(); ++side) area += swept[*side];
    outlines += (area > 0) == loop->face->along;
    open.erase(from, open.end());
  };
  for (const MDLCoEdge* coedge : Ring(loop->start)) {
    const auto isHere = [&](const MDLCoEdge* other) { return StartOf(other) == StartOf(coedge); };
    const auto back = std::find_if(open.begin(), open.end(), isHere);
    if (back != open.end()) close(back);
    open.push_back(coedge);
  }
  close(open.begin());
  return outlines;
}

bool ComesBack(const MDLLoop* loop) {
  std::unordered_set<const MDLVertex*> corners;
  for (const MDLCoEdge* coedge : Ring(loop->start))
    if (StartOf(coedge) && !corners.insert(StartOf(coedge)).second) return true;
  return false;
}

/// Two pieces of the face hang together in a point only. A hole may touch its outline there.
bool PinchesFace(const MDLLoop* loop) {
  return ComesBack(loop) && OutlinesIn(loop) > 1;
}

}  // namespace

bool IsStillSound(MDLFace* face, const FRBox& gone) {
  const std::vector<MDLLoop*> changed = face->body->journal->LoopsChangedSinceMark(face);
  if (!std::all_of(changed.begin(), changed.end(), IsClosedRing)) return false;
  const std::vector<const MDLLoop*> near = LoopsNearChanges(face, gone);
  return IsSoundWith(face, near) && std::none_of(near.begin(), near.end(), PinchesFace);
}

bool IsStillValid(MDLFace* face, const FRBox& gone) {
  const ChangedPart part(MOD_FACE(face), gone);
  if (!part.Face()) return false;
  std::optional<bool>& valid = FactsOf(part.Face()).valid;
  if (!valid) valid = AreValid({part.Face()});
  return *valid;
}

bool HasNewRoughEdge(const MDLFace* face) {
  constexpr double kExact = 10 * FR_KERN_RESABS;
  Journal& journal = *face->body->journal;
  bool hasNew = FormOf(face).kind == MILSurfaceType::general;
  ForEachSide(journal.LoopsChangedSinceMark(face), [&](const MDLCoEdge* side) {
    const MDLCurve* const curve = side->edge->curve.get();
    const bool mayMiss = curve && (curve->type == mil_curve_type::general || side->edge->tolerance > kExact);
    hasNew |= mayMiss && (journal.HasChanged(side->edge) || journal.HasChanged(curve));
  });
  return hasNew;
}

// Outlines that run along themselves come first: Open CASCADE goes through all points at which two free forms touch.
bool AreValid(const FaceGroup& faces) {
  if (!std::all_of(faces.begin(), faces.end(), IsSound)) return false;
  const TopoDS_Shape shape = ShapeOf(faces, {}).shape;
  return !shape.IsNull() && BRepCheck_Analyzer(shape).IsValid();
}

int DirectionOfGap(const FaceGroup& gone, BorderTells tells) {
  const FaceSet set(gone.begin(), gone.end());
  double hollow = 0, bump = 0;  // length of the border
  bool isSharp = true, isSmooth = true;
  for (const MDLFace* face : gone)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (MDLCoEdge* coedge : Ring(loop->start)) {
        if (!coedge->partner[0] || set.count(coedge->partner[0]->loop->face)) continue;
        const int direction = DirectionAt(coedge);
        (direction > 0 ? hollow : bump) += direction ? MOD_COEDGE(coedge).length() : 0;
        (IsSharp(coedge) ? isSmooth : isSharp) = false;
      }
  if (tells == BorderTells::ifNearlyAllAgree && gone.size() == 1 && EndsAtOtherKind(gone.front())) return 0;
  const double share = isSharp && tells == BorderTells::always ? kMost : kNearlyAll;
  if (std::max(hollow, bump) > share * (hollow + bump)) return hollow > bump ? 1 : -1;
  return isSmooth ? 0 : DirectionOfHoles(gone, set, tells);  // rounds on edges go together with those in corners
}

ClosingCheck::ClosingCheck(const FaceGroup& gone, int direction)
    : m_body(gone.front()->body), m_room(gone), m_gap(BoxOf(gone)), m_direction(direction), m_supports(gone) {
  const FaceSet set(gone.begin(), gone.end());
  for (const MDLFace* face : gone) {
    m_volumeBefore += VolumeOf(face);
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start))
        // All that meet at its end. An open surface has nothing beyond its border.
        for (const MDLCoEdge* at = coedge->partner[0]; at && !set.count(at->loop->face); at = at->next->partner[0])
          if (!Contains(m_around, at->loop->face)) m_around.push_back(at->loop->face);
  }
  m_othersBefore = m_body->faces.count - static_cast<int>(gone.size() + m_around.size());
  for (MDLFace* face : m_around) {
    m_volumeBefore += VolumeOf(face);
    if (MOD_FACE(face).analytic_type() == mil_surf_type::general) m_freeForms.emplace_back(face, MomentsOf(face).area);
  }
}

double ClosingCheck::VolumeOf(const MDLFace* face) const {
  return MomentsOf(face).Volume(m_gap.low());
}

/// On the surface of one that was there: the others are counted before and after.
bool ClosingCheck::MayBePiece(const MDLFace* face) const {
  return std::any_of(m_around.begin(), m_around.end(),
                     [&](const MDLFace* other) { return other->live && other->surface->geom == face->surface->geom; });
}

/// A free form leads anywhere far beyond its end, and may fold over itself.
bool ClosingCheck::HasFreeFormGrownFar() const {
  return std::any_of(m_freeForms.begin(), m_freeForms.end(), [](const auto& before) {
    return before.first->live && MomentsOf(before.first).area > kFarGrown * before.second;
  });
}

bool ClosingCheck::Allows(const FaceGroup& touched) const {
  FaceGroup around = m_around;
  for (MDLFace* face : touched) {
    if (!IsStillSound(face, m_gap)) return false;
    if (Contains(m_around, face)) continue;
    if (!MayBePiece(face)) return false;
    around.push_back(face);
  }
  if (!m_supports.HaveMet() || !m_room.HoldsAll()) return false;
  double change = -m_volumeBefore;
  int left = 0;
  for (const MDLFace* face : around)
    if (face->live) ++left, change += VolumeOf(face);
  if (m_body->faces.count != m_othersBefore + left) return false;
  // A face that took the other side of its border covers all the rest of its surface.
  const double room = kReach * (m_gap.high() - m_gap.low()).len();
  if (!(std::fabs(change) <= room * room * room)) return false;
  if (std::min(change * m_direction, change * m_supports.Direction()) < -FR_RESABS) return false;
  return !HasFreeFormGrownFar() || std::all_of(touched.begin(), touched.end(), [&](MDLFace* face) {
    return !HasNewRoughEdge(face) || IsStillValid(face, m_gap);
  });
}

bool ClosingCheck::IsClear(const FaceGroup& touched) const {
  FRBox region = m_gap;
  region.expand((m_gap.high() - m_gap.low()).len());  // sharp corners reach that far beyond
  MODENT_LIST near;
  FacesNear(MOD_BODY(m_body), region, near);
  FaceGroup others;
  for (const MOD_FACE face : near)
    if (!Contains(touched, face.data())) others.push_back(face.data());
  const std::vector<MDLEdge*> grown = EdgesNear(touched, region);
  return !AnyPierces(EdgesNear(others, region), touched) && !AnyPierces(grown, others) && !AnyPierces(grown, touched);
}
