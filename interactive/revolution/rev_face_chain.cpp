#include "fr/interactive/rev_face_chain.h"

#include <cmath>

#include "interactive/revolution/surfaces.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

bool IsSphere(const MOD_FACE& face) {
  return GetFaceSurfaceClass(face) == static_cast<int>(MILSurfaceType::sphere);
}
bool IsParallel(const FRUnitVector& a, const FRUnitVector& b) {
  return std::abs(std::abs(a % b) - 1) < FR_RESABS;
}

void AddVertices(const Faces& faces, MODENT_LIST& vertices) {
  for (const MOD_FACE face : faces) {
    MODENT_LIST own;
    face.all_vertices(own);
    vertices.add(own);
  }
}

/// Whether each corner of the face is one of these or lies on the axis.
bool IsCoveredBy(const MOD_FACE& face, const MODENT_LIST& vertices, const RevolveAxis& axis) {
  MODENT_LIST own;
  face.all_vertices(own);
  return std::all_of(own.begin(), own.end(),
                     [&](const MOD_VERTEX& vertex) { return vertices.find(vertex) || axis.Holds(vertex.get_point()); });
}

/// The face across another arc about the same centre, the last of several.
MOD_FACE AcrossConcentricArc(const MODENT_LIST& loop, const MOD_COEDGE& reached) {
  FRPosition centre;
  FRVector radius;
  reached.analytic_curve_type(&centre, &radius);
  MOD_FACE across;
  for (const MOD_COEDGE coedge : loop) {
    FRPosition ownCentre;
    FRVector ownRadius;
    if (coedge == reached || coedge.analytic_curve_type(&ownCentre, &ownRadius) != mil_curve_type::circle) continue;
    if (ownCentre == centre && std::abs(ownRadius.len() - radius.len()) >= FR_RESABS)
      across = coedge.owner_face_partner();
  }
  return across;
}

}  // namespace

unsigned char AFRRevFaceChain::BuildChain(const MOD_FACE& seed) {
  FRUnitVector axis;
  FRPosition onAxis;
  if (!GetFaceRevolveAxis(seed, axis, &onAxis)) return 0;
  if (m_axis == FRNullUnitVector)
    m_axis = axis;
  else if (axis != FRNullUnitVector && !IsParallel(axis, m_axis))
    return 0;
  const MOD_COEDGE first = seed.loop().start();
  m_onAxis = first.isNULL() ? onAxis : first.start_pos().project(onAxis, axis);
  m_revolved.AddUnique(seed);
  m_revolved.AddUniqueList(PiecesOf(seed));

  bool isGrown = GetChainedFaces(seed);
  if (isGrown) {
    FindCappingFaces();
    FindRevEndFaces();
  }
  const bool isLoneSphere = IsSphere(seed) && m_revolved.Count() == PiecesOf(seed).Count();
  if (isLoneSphere && (m_axis == FRNullUnitVector || !isGrown)) {
    if (m_axis == FRNullUnitVector) m_axis = FRXAxis;
    double radius = 0;
    seed.geometry().get_sphere_params(m_onAxis, radius);
    isGrown = true;
  }
  return isGrown;
}

bool AFRRevFaceChain::CheckRevFaceAndAxis(const MOD_FACE& face) {
  FRUnitVector axis;
  FRPosition onAxis;
  if (!GetFaceRevolveAxis(face, axis, &onAxis)) return false;
  if (m_axis == FRNullUnitVector) {
    m_axis = axis;
    m_onAxis = onAxis;
  }
  if (IsParallel(axis, m_axis)) return m_onAxis.project(onAxis, axis) == m_onAxis;
  return IsSphere(face) && onAxis.is_on_line(m_axis, m_onAxis);
}

bool AFRRevFaceChain::AddNextFace(const MOD_FACE& face) {
  AxialExtents extents;
  if (!GetAxialExtents(face, m_axis, extents)) return false;
  const FRVector toReference = m_onAxis - extents.end1, along = extents.end1 - extents.end2;
  if (toReference.len() > FR_RESABS && along.len() > FR_RESABS && !IsParallel(normalise(toReference), normalise(along)))
    return false;
  return m_revolved.AddUnique(face);
}

/// From face to face across the ends along the axis, depth first. It keeps its own stack, as a chain may
/// have very many faces.
bool AFRRevFaceChain::GetChainedFaces(const MOD_FACE& seed) {
  struct Visit {
    MODENT_LIST ends;
    int next = 0;
  };
  std::vector<Visit> path(1);
  const bool hasEnds = GetEndCoedgesOfFace(seed, path[0].ends, m_onAxis, m_axis);
  while (!path.empty()) {
    Visit& visit = path.back();
    if (visit.next == visit.ends.num_ents()) {
      path.pop_back();
      continue;
    }
    const MOD_FACE face = GetNextRevFace(visit.ends[visit.next++]);
    if (face.isNULL() || !AddNextFace(face)) continue;
    m_revolved.AddUniqueList(PiecesOf(face));
    path.emplace_back();
    GetEndCoedgesOfFace(face, path.back().ends, m_onAxis, m_axis);
  }
  return hasEnds;
}

MOD_FACE AFRRevFaceChain::GetNextRevFace(const MOD_COEDGE& coedge) {
  const MOD_COEDGE reached = coedge.partner();
  const MOD_FACE across = reached.owner_face();
  const MOD_FACE next = IsPlane(across) ? GetFaceBeyondPlane(across, reached) : across;
  return !next.isNULL() && CheckRevFaceAndAxis(next) ? next : MOD_FACE();
}

/// A shoulder leads on to the face at its other rim. A disc, and a face that spans the end, stop the
/// chain there.
MOD_FACE AFRRevFaceChain::GetFaceBeyondPlane(const MOD_FACE& plane, const MOD_COEDGE& reached) {
  MODENT_LIST outer, openings, rim;
  plane.all_loops(outer, openings);
  MOD_LOOP(outer[0]).all_coedges(rim);
  const Faces pieces = PiecesOf(plane);

  MOD_FACE next;
  if (openings.num_ents() == 0) {
    if (rim.num_ents() <= 2) {
      m_terminating.AddUniqueList(pieces);
      return {};
    }
    next = AcrossConcentricArc(rim, reached);
  } else if (reached.loop().external()) {
    for (const MOD_LOOP opening : openings) {
      const MOD_FACE across = opening.start().owner_face_partner();
      if (next.isNULL() && CheckRevFaceAndAxis(across)) next = across;
    }
  } else {
    for (const MOD_COEDGE coedge : rim) {
      if (next.isNULL() && CheckRevFaceAndAxis(coedge.owner_face_partner())) next = coedge.owner_face_partner();
    }
  }
  if (next.isNULL()) {
    if (IsTerminatingFace(plane, reached.owner_face_partner())) m_terminating.AddUniqueList(pieces);
    return {};
  }
  (IsParallel(plane.planar_normal(), m_axis) ? m_shoulders : m_terminating).AddUniqueList(pieces);
  return next;
}

bool AFRRevFaceChain::IsTerminatingFace(const MOD_FACE& plane, const MOD_FACE& reachedFrom) const {
  MODENT_LIST vertices;
  AddVertices(PiecesOf(reachedFrom), vertices);
  return IsCoveredBy(plane, vertices, {m_onAxis, m_axis}) && !perpendicular(plane.planar_normal(), m_axis);
}

/// The end of a boss looks away from its side, the bottom of a hole at it.
bool AFRRevFaceChain::IsCappingFace(const MOD_FACE& face) const {
  const MODENT_LIST around = FacesAround(face);
  const auto beside = std::find_if(around.begin(), around.end(),
                                   [&](const MOD_FACE& neighbour) { return m_revolved.Contains(neighbour); });
  if (beside == around.end()) return false;
  const MOD_FACE side(*beside);
  const int kind = GetFaceSurfaceClass(side);
  if (kind == static_cast<int>(MILSurfaceType::sphere) || kind == static_cast<int>(MILSurfaceType::torus)) return true;
  const RevolveAxis axis{m_onAxis, m_axis};
  const FRPosition point = side.get_point_on_face();
  const bool looksAtAxis = axis.Radial(point) % side.normal(point) <= FR_RESABS;
  const mil_ed_convexity convexity = side.find_common_coedge(face).edge_mid_convexity();
  return convexity == (looksAtAxis ? mil_ed_convexity::concave : mil_ed_convexity::convex);
}

void AFRRevFaceChain::FindCappingFaces() {
  for (const MOD_FACE face : m_terminating) {
    if (IsCappingFace(face)) m_caps.AddUnique(face);
  }
}

void AFRRevFaceChain::FindRevEndFaces() {
  MODENT_LIST around, vertices;
  AddVertices(m_revolved, vertices);
  for (const MOD_FACE face : m_revolved) {
    MODENT_LIST own;
    face.get_adjacent_faces(own);
    around.add(own);
  }
  for (const MOD_FACE face : around) {
    if (IsPlane(face) && face.num_internal_loops() == 0 && !m_shoulders.Contains(face) &&
        !m_terminating.Contains(face) && IsCoveredBy(face, vertices, {m_onAxis, m_axis}))
      m_turnEnds.AddUnique(face);
  }
}

unsigned char afrInterGetRevolvedChainFaces(const AFREntList<FRFACE>& picked, AFREntList<FRFACE>& revolved,
                                            AFREntList<FRFACE>& shoulders, AFREntList<FRFACE>& caps,
                                            AFREntList<FRFACE>& turnEnds, double (*axis)[3], double (*onAxis)[3]) {
  AFRRevFaceChain chain;
  const bool isBuilt =
      std::any_of(picked.begin(), picked.end(), [&](const MOD_FACE& face) { return chain.BuildChain(face) != 0; });
  if (chain.GetRevFaceList().Count() == 0) return 0;
  revolved = chain.GetRevFaceList();
  shoulders = chain.GetIntmPlanarFaceList();
  caps = chain.GetCappingFaceList();
  turnEnds = chain.GetRevEndFaceList();
  if (axis) chain.GetAxis().get(*axis);
  if (onAxis) chain.GetRefPos().get(*onAxis);
  return isBuilt;
}
