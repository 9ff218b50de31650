#include "interactive/revolution/surface_section.h"
#include "interactive/revolution/surfaces.h"

#include <algorithm>

namespace {

using Faces = AFREntList<FRFACE>;

/// Faces of the section with their limits.
class LimitedFaces {
 public:
  ~LimitedFaces() { FRParamUtils().DeleteFaceInfoList(m_infos); }
  template <class First, class Second>
  void Add(const MOD_FACE& face, const First& first, const Second& second) {
    m_infos.push(new FRFaceWithLimits(face, first, second));
  }
  const AFR_Lin_List& Infos() const { return m_infos; }

 private:
  AFR_Lin_List m_infos;
};

/// The edges, at most two, at which the surface goes over into others of the feature. Flat faces only end
/// at curved ones. Rims count before openings.
std::vector<FREDGE> EdgesToNeighbours(const Faces& pieces, const Faces& feature) {
  MODENT_LIST rims, openings;
  for (const MOD_FACE piece : pieces) piece.all_coedges(&rims, &openings);
  const bool isPlane = IsPlane(pieces[0]);
  std::vector<FREDGE> edges;
  for (const MODENT_LIST* coedges : {&rims, &openings}) {
    Faces seen = pieces;
    for (const MOD_COEDGE coedge : *coedges) {
      const MOD_FACE next = coedge.owner_face_partner();
      if (edges.size() == 2 || seen.Contains(next) || !feature.Contains(next) || (isPlane && IsPlane(next))) continue;
      edges.push_back(coedge.edge());
      seen.AddUniqueList(PiecesOf(next));
    }
  }
  return edges;
}

/// Where the surface ends in the half plane, whether or not anything borders it there.
bool FindEnds(const MOD_FACE& face, const RevolveAxis& axis, const FRUnitVector& out, FRPosition (&ends)[2]) {
  if (IsPlane(face)) {
    ends[0] = ends[1] = axis.point.project_on_plane(face.get_point_on_face(), face.planar_normal());
    return true;
  }
  AxialExtents e;
  if (!InterAFRUtils::GetAxialExtentsOfSplitHoleFaces(face, axis.direction, e.end1, e.end2, e.radius1, e.radius2))
    return false;
  ends[0] = e.end1 + out * e.radius1;
  ends[1] = e.end2 + out * e.radius2;
  return true;
}

/// A surface that bulges may reach farther along the axis than its border: then the end isn't known.
bool IsKnown(const FRPosition& end, const Faces& pieces, const RevolveAxis& axis) {
  const int kind = GetFaceSurfaceClass(pieces[0]);
  const bool mayBulge =
      kind == static_cast<int>(MILSurfaceType::torus) || kind == static_cast<int>(MILSurfaceType::revolution);
  if (!mayBulge || axis.Holds(end)) return true;
  const FRRegion region(pieces);
  const AFREntList<FRCOEDGE> border = BoundaryCoedges(region.GetOuterLoops());
  return std::any_of(border.begin(), border.end(), [&](const MOD_COEDGE& coedge) {
    const FRPosition there = coedge.mid_pos();
    return std::abs(axis.Station(there) - axis.Station(end)) < FR_RESABS &&
           std::abs(axis.Radius(there) - axis.Radius(end)) < FR_RESABS;
  });
}

/// False when it isn't clear where the surface ends.
bool AddLimits(const MOD_FACE& face, const Faces& feature, const RevolveAxis& axis, const FRUnitVector& out,
               LimitedFaces& limited) {
  const Faces pieces = PiecesOf(face);
  const std::vector<FREDGE> edges = EdgesToNeighbours(pieces, feature);
  if (edges.size() == 2) {
    limited.Add(face, edges[0], edges[1]);
    return true;
  }
  FRPosition ends[2];
  if (!FindEnds(face, axis, out, ends)) return false;
  if (edges.empty()) {
    limited.Add(face, ends[0], ends[1]);
    return IsKnown(ends[0], pieces, axis) && IsKnown(ends[1], pieces, axis);
  }
  const double at = axis.Station(MOD_EDGE(edges[0]).mid_pos());
  const bool isAtFirst = std::abs(axis.Station(ends[0]) - at) < std::abs(axis.Station(ends[1]) - at);
  const FRPosition& other = ends[isAtFirst ? 1 : 0];
  limited.Add(face, edges[0], other);
  return IsKnown(other, pieces, axis);
}

/// Of a closed section two stretches join the limits. The right one passes where a point of the face comes
/// when it is turned into the half plane.
void ChooseStretch(FRProfileSegment& segment, const MOD_FACE& face, const RevolveAxis& axis, const FRUnitVector& out) {
  const MOD_CURVE section = segment.GetCurve();
  int isClosed = 0;
  double period = 0, start = 0, end = 0, inside = 0;
  if (!FRParamUtils().GetCurvePeriodicity(section, isClosed, period) || !isClosed) return;
  const FRPosition onFace = face.get_point_on_face();
  section.GetParam(segment.StartPos(), start);
  section.GetParam(segment.EndPos(), end);
  section.GetParam(axis.Foot(onFace) + out * axis.Radius(onFace), inside);
  const auto fromStart = [&](double at) { return at < start ? at - start + period : at - start; };
  segment.SetCurveOrientation(fromStart(inside) < fromStart(end) ? ProfileOrientation::Along
                                                                 : ProfileOrientation::Against);
}

/// Puts the segments into one chain; false when they don't form one.
bool Chain(FRParamUtils& utils, FRProfile& section) {
  utils.FilterProfileList(section);
  AFR_Lin_List ordered;
  if (!utils.OrderProfileList(section, ordered)) return false;
  section.Clear();
  for (int i = 0; i < ordered.num_entry(); ++i) section.Append(static_cast<FRProfileSegment*>(ordered[i]));
  utils.ArrangeProfileList(section, 0);
  return true;
}

}  // namespace

FRProfile* SectionOfSurfaces(const Faces& faces, const RevolveAxis& axis, const MOD_BODY& halfPlane) {
  const FRUnitVector out = axis.Radial(halfPlane.face().get_point_on_face());
  LimitedFaces limited;
  Faces done;
  for (const MOD_FACE face : faces) {
    if (done.Contains(face)) continue;
    if (!AddLimits(face, faces, axis, out, limited)) return nullptr;
    done.AddUniqueList(PiecesOf(face));
  }
  FRParamUtils utils;
  FRParamUtilsControls controls;
  controls.SetSheetBodyCreationFlag(0);
  utils.SetControls(controls);
  FRProfile* section = nullptr;
  if (utils.CreateProfileSketchUsingIntersection(limited.Infos(), halfPlane, section, 1, 0)) {
    for (const auto& [segment, face] : utils.GetProfileFaceIndexMap()) ChooseStretch(*segment, face, axis, out);
    if (Chain(utils, *section)) return section;
  }
  DeleteFRProfile(section);
  return nullptr;
}
