#include "ribs/rib_profile.h"

#include <cmath>

#include "modeler/booleans/section_sheet.h"
#include "modeler/intersections/winding.h"

namespace {

/// The face on which the outline stands there. A curved edge touches a plane, it doesn't stand on it.
MOD_FACE SupportOf(const MOD_COEDGE& coedge, const std::vector<MOD_FACE>& foot) {
  const FRPosition middle = coedge.mid_pos();
  const bool mayStandOnPlane = !coedge.owner_face().is_planar() || coedge.curve_type() == mil_curve_type::line;
  for (const MOD_FACE& face : foot) {
    if (middle.distance(face.get_closest_point(middle)) < FR_RESABS && (mayStandOnPlane || !face.is_planar()))
      return face;
  }
  return {};
}

/// The edges that are not in the first run of edges with a support, which may pass the list's end.
AFRList<FRRibProfileEdge*> OpenEdges(const AFRList<FRRibProfileEdge*>& edges) {
  const std::vector<FRRibProfileEdge*> all(edges.begin(), edges.end());
  const std::size_t count = all.size();
  const auto stands = [&](std::size_t i) { return !all[i % count]->GetSupport().isNULL(); };
  std::size_t start = 0;
  for (std::size_t i = 0; i < count; ++i) {
    if (stands(i) || !stands(i + 1)) continue;
    start = (i + 1) % count;
    break;
  }
  AFRList<FRRibProfileEdge*> open = edges;
  for (std::size_t i = 0; i < count && stands(start + i); ++i) open.Remove(all[(start + i) % count]);
  return open;
}

/// The middle of a round rib is cut at the seam of its surface. What lies beyond it belongs to the outline as well.
void JoinOverSeam(const MOD_FACE& outline, const MOD_BODY& solid) {
  MODENT_LIST coedges;
  outline.loop().all_coedges(coedges);
  for (const MOD_COEDGE coedge : coedges) {
    const MOD_FACE beyond = coedge.partner().isNULL() ? MOD_FACE() : coedge.partner().owner_face();
    if (!beyond.isNULL() && beyond != outline && IsInside(solid, coedge.mid_pos()).value_or(false))
      MilEulerOperators::DeleteEdgeMergeFaces(coedge.edge(), beyond);
  }
}

/// The section of the solid with the rib's middle, which is bent where the rib is.
MOD_BODY OutlineOf(const MOD_BODY& solid, const FRRibParam& param) {
  double point[3], normal[3];
  param.GetRibMidPlane(point, normal);
  if (const MOD_BODY flat = SectionSheet(solid, FRPosition(point), FRUnitVector(normal)); !flat.isNULL()) return flat;
  const MOD_BODY middle(param.GetRibMidPlane());
  if (middle.isNULL()) return {};
  MOD_BODY cut = middle.copy();
  MOD_FACE inside;
  const bool isCut = mil_modeler->ImprintBodies(cut, solid, inside);
  if (isCut) JoinOverSeam(inside, solid);
  const MOD_BODY outline = isCut ? inside.make_sheet() : middle.copy();
  cut.delete_body();
  return outline;
}

}  // namespace

RibSides::RibSides(const FRRibFeature& rib)
    : m_sides{MOD_FACE(rib.GetRibEndFaces1()[0]).geometry().copy(),
              MOD_FACE(rib.GetRibEndFaces2()[0]).geometry().copy()} {}
RibSides::~RibSides() {
  for (MOD_SURFACE& side : m_sides) side.delete_surf();
}

void RibSides::ComputeRibWidth(const MOD_COEDGE& coedge, double width[3]) const {
  const FRPosition points[] = {coedge.start_pos(), coedge.mid_pos(), coedge.end_pos()};
  for (int i = 0; i < 3; ++i) {
    const double first = points[i].distance(m_sides[0].GetClosestPoint(points[i]));
    const double second = points[i].distance(m_sides[1].GetClosestPoint(points[i]));
    if (!(std::abs(first - second) < FR_RESABS)) {
      std::fill_n(width, 3, 0.0);
      return;
    }
    width[i] = first + second;
  }
}

void BuildRibProfile(FRRibFeature& rib, const RibSides& sides, const MOD_BODY& body, const AFREntList<FRFACE>& foot) {
  const MOD_BODY solid = rib.GetFeatureSolid();
  if (solid.isNULL() || !rib.GetRibParam()) return;
  const MOD_BODY sheet = OutlineOf(solid, *rib.GetRibParam());
  if (sheet.isNULL()) return;
  auto* profile = new FRRibProfile(sheet);
  rib.SetRibProfile(profile);

  std::vector<MOD_FACE> kept;
  for (const MOD_FACE face : foot) {
    if (face.body() == body) kept.push_back(face);
  }
  AFRList<FRRibProfileEdge*> edges;
  MODENT_LIST outline;
  sheet.face().loop().all_coedges(outline);
  for (const MOD_COEDGE coedge : outline) {
    double width[3];
    sides.ComputeRibWidth(coedge, width);
    edges.Append(new FRRibProfileEdge(coedge.edge(), SupportOf(coedge, kept), width));
  }
  profile->SetRibProfileEdgeList(edges);
  profile->SetRibOpenEdgeList(OpenEdges(edges));
}
