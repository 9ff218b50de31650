#include "modeler/faces/check_face.h"

#include <algorithm>
#include <cmath>
#include <gp_Pnt.hxx>
#include <gp_Vec.hxx>

#include "fr/modeler/operations.h"
#include "modeler/boundary/boundary_contact.h"
#include "modeler/boundary/coedge_samples.h"
#include "modeler/boundary/loop_trace.h"
#include "modeler/faces/closed_rings.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"

namespace {

/// Files hold curves that leave their surface by a few times what they say.
double GapAllowed(double tolerance) {
  return 2 * std::max(tolerance, MDLGeometryUtils::m_resolution) + 10 * FR_KERN_RESABS;
}

bool EndsFit(const MDLEdge* edge) {
  for (const auto& [vertex, t] : {std::pair(edge->start, edge->t0), std::pair(edge->end, edge->t1)}) {
    FRPosition end;
    MOD_CURVE(edge->curve.get()).eval_position(t, end);
    if (vertex && end.distance(vertex->point) > GapAllowed(std::max(vertex->tolerance, edge->tolerance))) return false;
  }
  return true;
}

/// Clear of the ends, where files are worst.
bool LiesOnFace(const MDLCoEdge* coedge) {
  const MDLEdge* edge = coedge->edge;
  const MOD_SURFACE surface(coedge->loop->face->surface.get());
  for (const double part : {0.27, 0.5, 0.73}) {
    const double t = edge->t0 + part * (edge->t1 - edge->t0);
    FRPosition foot;
    double uv[2];
    if (!ParametersAt(coedge, t, uv) || !surface.eval_UVparam(uv[0], uv[1], &foot)) return false;
    if (foot.distance(PointAt(edge, t)) > GapAllowed(edge->tolerance)) return false;
  }
  return true;
}

/// An edge shrunk to a point has no curve, or one of which it uses nothing.
bool IsPoint(const MDLEdge* edge) {
  return edge->start != edge->end && edge->start && edge->end && edge->start->point == edge->end->point &&
         edge->t0 == edge->t1;
}

using LoopGroup = std::vector<const MDLLoop*>;

bool BoundaryFits(const LoopGroup& loops) {
  for (const MDLLoop* loop : loops)
    for (const MDLCoEdge* coedge : Ring(loop->start)) {
      const MDLEdge* edge = coedge->edge;
      if (IsPoint(edge)) continue;
      if (!edge->curve || !EndsFit(edge) || !LiesOnFace(coedge)) return false;
    }
  return true;
}

/// The stretches of one loop, with the jumps between them.
using Boundary = std::vector<Stretch>;
struct LoopPart {
  Boundary::const_iterator first, last;
  Boundary::const_iterator begin() const { return first; }
  Boundary::const_iterator end() const { return last; }
};

std::vector<LoopPart> LoopsOf(const Boundary& boundary) {
  std::vector<LoopPart> loops;
  const MDLLoop* loop = nullptr;
  for (auto stretch = boundary.begin(); stretch != boundary.end(); ++stretch) {
    const bool isNext = loops.empty() || (stretch->coedge && loop && stretch->coedge->loop != loop);
    if (stretch->coedge) loop = stretch->coedge->loop;
    isNext ? loops.push_back({stretch, stretch + 1}) : void(loops.back().last = stretch + 1);
  }
  return loops;
}

/// How often the loop goes round the surface in u (0) or v (1), negative against the parameter.
int TurnsOf(const LoopPart& loop, const MDLSurface& surface, int d) {
  const double period = d == 0 ? PeriodU(surface.geom) : PeriodV(surface.geom);
  return period ? static_cast<int>(std::lround((std::prev(loop.last)->at[1][d] - loop.first->at[0][d]) / period)) : 0;
}

bool Winds(const LoopPart& loop, const MDLSurface& surface) {
  return TurnsOf(loop, surface, 0) || TurnsOf(loop, surface, 1);
}

/// A rim needs another one on the other side, unless the surface ends in a point there.
bool RimsMatch(const std::vector<LoopPart>& loops, const MDLSurface& surface) {
  for (int d : {0, 1}) {
    int turns = 0;
    for (const LoopPart& loop : loops) turns += TurnsOf(loop, surface, d);
    if (turns && !HasPole(surface.geom, d, false) && !HasPole(surface.geom, d, true)) return false;
  }
  return true;
}

/// Signed, in the parameter plane; curved stretches count as parabolas.
double AreaOf(const LoopPart& loop, const MDLSurface& surface) {
  const double* origin = loop.first->at[0];
  const auto cross = [&](const double* a, const double* b, const double* from) {
    return (a[0] - from[0]) * (b[1] - from[1]) - (b[0] - from[0]) * (a[1] - from[1]);
  };
  double area = 0;
  for (const Stretch& stretch : loop) {
    area += cross(stretch.at[0], stretch.at[1], origin) / 2;
    if (stretch.straight) continue;
    double middle[2];
    ParametersOn(stretch, surface, (stretch.t[0] + stretch.t[1]) / 2, middle);
    area += cross(middle, stretch.at[1], stretch.at[0]) * 2 / 3;
  }
  return area;
}

/// The face goes on behind the edge, as where a bore touches another wall along a line.
bool IsSlit(const Stretch& stretch) {
  const MDLCoEdge* own = stretch.coedge;
  if (!own) return false;
  const std::vector<MDLCoEdge*>& sides = own->edge->coedges;
  return std::any_of(sides.begin(), sides.end(),
                     [&](const MDLCoEdge* side) { return side != own && side->loop->face == own->loop->face; });
}

/// Rather than round a piece of the face.
bool RunsRoundHole(const LoopPart& loop, const MDLFace* face) {
  return !Winds(loop, *face->surface) && (AreaOf(loop, *face->surface) > 0) != face->along;
}

/// One outline round the other loops. A face that winds round its surface has its rims
/// instead, at both its ends at most, and a ball or ring with holes nothing.
bool HasOneOutline(const std::vector<LoopPart>& loops, const MDLFace* face) {
  int outlines = 0, rims = 0;
  for (const LoopPart& loop : loops) {
    if (Winds(loop, *face->surface))
      ++rims;
    else if (!std::all_of(loop.begin(), loop.end(), IsSlit) && (AreaOf(loop, *face->surface) > 0) == face->along)
      ++outlines;
  }
  if (outlines == 0 && rims == 0) return HasNoBorder(face->surface->geom);
  return rims <= 2 && outlines == (rims > 0 ? 0 : 1);
}

/// As the region has it, which moves the ends of edges to where they meet.
void MiddleOf(const Stretch& stretch, const MDLSurface& surface, double uv[2]) {
  if (!stretch.straight) return ParametersOn(stretch, surface, (stretch.t[0] + stretch.t[1]) / 2, uv);
  for (int d : {0, 1}) uv[d] = (stretch.at[0][d] + stretch.at[1][d]) / 2;
}

/// Looks from a loop both ways along a line of the parameter plane, starting `off` the edge: what comes next must bound
/// the same piece of the face, or the same piece of nothing.
bool FitsItsNeighbours(const Stretch& stretch, int d, const FaceRegion& region, const MDLFace* face, double off) {
  double uv[2];
  MiddleOf(stretch, *face->surface, uv);
  const bool rising = stretch.at[1][d] > stretch.at[0][d];
  const int own = (rising == (d == 0)) == face->along ? 1 : -1;
  gp_Pnt point;
  gp_Vec along[2];
  face->surface->geom->D1(uv[0], uv[1], point, along[0], along[1]);
  const double play = off / std::max(along[1 - d].Magnitude(), FR_RESNOR);
  for (const int way : {1, -1}) {
    const int next = region.NextSide(d, uv[d], uv[1 - d] + way * play, way);
    const bool mayEnd = way != own || HasPole(face->surface->geom, d, way == 1);
    if (next == own || (next == 0 && !mayEnd)) return false;
  }
  return true;
}

/// Lines meet it most squarely that run across this parameter. The edge may lie beside itself in the region by its
/// tolerance, and a face may be narrower than that.
bool FitsItsNeighbours(const Stretch& stretch, int d, const FaceRegion& region, const MDLFace* face) {
  const double offs[] = {FR_KERN_RESABS, GapAllowed(stretch.coedge->edge->tolerance)};
  return std::any_of(offs, offs + 2, [&](double off) { return FitsItsNeighbours(stretch, d, region, face, off); });
}

/// Of each loop the longest stretch. A line all round the surface may come back to the loop itself, and doesn't tell
/// then whether a hole lies within the outline: one along the surface does.
bool FitsItsNeighbours(const LoopPart& loop, const FaceRegion& region, const MDLFace* face) {
  const Stretch* longest[2] = {nullptr, nullptr};
  const auto lengthOf = [&](int d) { return longest[d] ? longest[d]->High(d) - longest[d]->Low(d) : 0; };
  for (const Stretch& stretch : loop)
    for (int d : {0, 1})
      if (stretch.coedge && !IsSlit(stretch) && stretch.High(d) - stretch.Low(d) > lengthOf(d)) longest[d] = &stretch;
  const int best = lengthOf(1) > lengthOf(0) ? 1 : 0;
  const auto fits = [&](int d) { return !longest[d] || FitsItsNeighbours(*longest[d], d, region, face); };
  const bool comesBack = (best == 1 ? PeriodU(face->surface->geom) : PeriodV(face->surface->geom)) > 0;
  return fits(best) && (!comesBack || !RunsRoundHole(loop, face) || fits(1 - best));
}

bool LoopsFitTogether(const MDLFace* face, const FaceRegion& region) {
  const std::vector<LoopPart> loops = LoopsOf(region.Boundary());
  return RimsMatch(loops, *face->surface) && HasOneOutline(loops, face) &&
         std::all_of(loops.begin(), loops.end(),
                     [&](const LoopPart& loop) { return FitsItsNeighbours(loop, region, face); });
}

/// `regionOf()` is asked once the rings are known to close.
template <class Region>
bool Check(const MDLFace* face, const LoopGroup& loops, const Region& regionOf) {
  if (!face->surface || !std::all_of(loops.begin(), loops.end(), IsClosedRing) || !BoundaryFits(loops)) return false;
  const FaceRegion& region = regionOf();
  return LoopsFitTogether(face, region) && !MeetsItself(region, *face->surface);
}

}  // namespace

bool IsSound(const MDLFace* face) {
  std::optional<bool>& sound = FactsOf(face).sound;
  if (sound) return *sound;
  LoopGroup loops;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next) loops.push_back(loop);
  sound = Guarded([&] { return Check(face, loops, [&]() -> const FaceRegion& { return RegionOf(face); }); });
  return *sound;
}

bool IsSoundWith(const MDLFace* face, const LoopGroup& loops) {
  if (static_cast<int>(loops.size()) == face->loopCount) return IsSound(face);
  return Guarded([&] { return Check(face, loops, [&] { return FaceRegion(loops, *face->surface, face->along); }); });
}
