#include "modeler/healing/cells/worthwhile_cells.h"

#include <Geom_BSplineSurface.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <algorithm>

#include "modeler/healing/cells/hopeless_gap.h"
#include "modeler/intersections/elementary_intersection.h"

namespace {

constexpr std::size_t kMostSheets = 12;
constexpr std::size_t kPolesForEach = 8;     // face to go
constexpr std::size_t kGoneForSlowPair = 3;  // faces, at least
constexpr std::size_t kFewFaces = 30;
constexpr double kSmallest = 5e-3;  // gap, and the largest: Open CASCADE's tolerance is a fixed length,
constexpr double kLargest = 1e5;    // and it cuts edges to pieces for minutes where that doesn't fit

/// In lines and conics, which Open CASCADE finds at once. Any other pair takes it long, some minutes.
bool MeetInClosedForms(const MDLFace* a, const MDLFace* b) {
  return ElementaryIntersection(a->surface->geom, b->surface->geom).has_value();
}

bool SheetsMeetInClosedForms(const GapSurroundings& gap) {
  for (std::size_t i = 0; i < gap.sheets.size(); ++i)
    for (std::size_t k = 0; k < i; ++k)
      if (!MeetInClosedForms(gap.sheets[i].front(), gap.sheets[k].front())) return false;
  return true;
}

/// Of free-form faces, each of which takes its time with every sheet.
std::size_t PolesAround(const GapSurroundings& gap) {
  std::size_t poles = 0;
  for (const MDLFace* face : gap.faces)
    if (const auto free = Handle(Geom_BSplineSurface)::DownCast(face->surface->geom))
      poles += free->NbUPoles() * free->NbVPoles();
  return poles;
}

/// Round sheets and faces that stay there which don't meet in closed forms, as a cone and a bore across.
std::size_t SlowPairs(const GapSurroundings& gap) {
  std::size_t count = 0;
  for (const FaceGroup& sheet : gap.sheets)
    for (MDLFace* face : gap.faces)
      count += !gap.neighbours.count(face) && !gap.gone.count(face) && !MOD_FACE(sheet.front()).is_planar() &&
               !MeetInClosedForms(sheet.front(), face);
  return count;
}

bool FewCloseMany(const GapSurroundings& gap) {
  const std::size_t gone = gap.gone.size();
  return gap.sheets.size() <= std::min(kMostSheets, gone + 1) &&
         gap.faces.size() <= gone + gap.neighbours.size() + kFewFaces && SheetsMeetInClosedForms(gap) &&
         PolesAround(gap) <= kPolesForEach * gone && SlowPairs(gap) <= gone / kGoneForSlowPair;
}

/// A plane, cylinder, cone or ball that ends in lines and conics.
bool IsPlain(const MDLFace* face) {
  const Handle(Geom_Surface)& geom = face->surface->geom;
  if (!geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface)) || geom->IsKind(STANDARD_TYPE(Geom_ToroidalSurface)))
    return false;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start))
      if (!coedge->edge->curve || coedge->edge->curve->type == mil_curve_type::general) return false;
  return true;
}

bool IsPlainAround(const GapSurroundings& gap) {
  return gap.faces.size() <= kFewFaces && std::all_of(gap.faces.begin(), gap.faces.end(), IsPlain);
}

}  // namespace

bool AreCellsWorthMaking(const GapSurroundings& gap) {
  const double size = (gap.region.high() - gap.region.low()).len();
  return size > kSmallest && size < kLargest && (FewCloseMany(gap) || IsPlainAround(gap)) && !IsHopeless(gap);
}
