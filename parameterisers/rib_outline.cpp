/*
 * Draws the outline of a rib in its middle. A seam between fillets of the two sides is preferred:
 * its edges become the wire, and no segments are made. Otherwise MiddleSection cuts the faces
 * between the sides with the middle plane, makes a segment of each connected group on one surface
 * and puts the segments in order, and MakeWire joins them into a wire. The sorted faces, the
 * fillets and the middle plane must be in the feature beforehand, as they are only read here.
 */
#include "parameterisers/rib_outline.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "fr/parameterisers/param_utils.h"
#include "profiles/plane_section.h"
#include "profiles/profile_chains.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;
using Blends = AFRList<CflFeature*>;

// The array from the intersector is owned here and freed once its points are copied into the
// vector. A count of zero gives an empty vector.
std::vector<FRPosition> Cut(const MOD_SURFACE& plane, const MOD_CURVE& curve) {
  int count = 0;
  FRPosition* points = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(plane, curve, count, points);
  const std::unique_ptr<FRPosition[]> owned(points);
  return {points, points + count};
}

/// The wire of a list of edges becomes the outline, if there are any.
void StoreWire(const MODENT_LIST& edges, TXPRibFeature& feature) {
  MOD_BODY wire;
  if (!mil_modeler->CreateWireBodyFromEdges(edges, wire)) return;
  feature.m_ProfileBody = wire;
  // The edges are taken from the new wire and not from the given list, because MakeWire deletes
  // the bodies from which its list came.
  MODENT_LIST own;
  wire.all_edges(own);
  for (const MOD_EDGE edge : own) feature.m_ProfileEdges.Append(edge);
}

/// Where fillets of one side meet those of the other on top: the seam is the outline then.
bool DrawSeam(TXPRibFeature& feature) {
  Faces first, second;
  for (CflFeature* fillet : feature.m_TriTangentFillets) {
    const bool onFirst = TXPParamUtils().IsSpringFound(feature.m_EndFaces1, fillet);
    const bool onSecond = TXPParamUtils().IsSpringFound(feature.m_EndFaces2, fillet);
    // A fillet that touches both sides spans the top alone and has no seam in the middle, and one
    // that touches neither belongs to no side. Both are left out.
    if (onFirst != onSecond) (onFirst ? first : second).AddUniqueList(fillet->GetFeatureData()->GetFaceList());
  }
  MODENT_LIST seam;
  for (const MOD_FACE a : first)
    for (const MOD_FACE b : second)
      for (const MOD_COEDGE coedge : a.find_common_coedge_list(b)) seam.add(coedge.edge());
  if (seam.num_ents() == 0) return false;
  StoreWire(seam, feature);
  return true;
}

// Holds the middle plane as a surface that its destructor deletes. Copying is barred, since two
// objects would then delete the same surface.
class MiddleSection {
 public:
  explicit MiddleSection(const TXPRibFeature& feature);
  ~MiddleSection() { m_plane.delete_surf(); }
  MiddleSection(const MiddleSection&) = delete;
  MiddleSection& operator=(const MiddleSection&) = delete;

  /// The section of all faces between the sides, in the order in which the pieces follow one another.
  AFRList<FRProfileSegment*> Segments() const;

 private:
  Faces OnSurfaceOf(const MOD_FACE& face) const;
  FRProfileSegment* Cross(const Faces& pieces) const;
  std::vector<FRPosition> EndsOf(const Faces& pieces) const;

  MOD_SURFACE m_plane;
  // The first are the faces to cut. The second only mark the stretches of rim at which no end of
  // the outline is sought.
  Faces m_crossed, m_sides;  // with the blends between them
};

MiddleSection::MiddleSection(const TXPRibFeature& feature)
    : m_crossed(feature.m_ShellFaces), m_sides(feature.m_EndFaces1) {
  mil_modeler->CreatePlaneSurface(feature.m_MidPlanePoint, feature.m_MidPlaneNormal, m_plane);
  GetCflFeatureFaces(feature.m_TriTangentFillets, m_crossed);
  m_sides.AddUniqueList(feature.m_EndFaces2);
  // The tri-tangent fillets belong to the faces that are cut. If they stayed among the sides,
  // EndsOf would skip the rim where a flat top meets them.
  Blends blends = feature.m_EndFillets1;
  GetCflFeatureFaces(blends.AddUniqueList(feature.m_EndFillets2).RemoveList(feature.m_TriTangentFillets), m_sides);
}

/// A face may lie in pieces beside one another.
Faces MiddleSection::OnSurfaceOf(const MOD_FACE& face) const {
  Faces pieces;
  pieces.Append(face);
  // The list grows while it is walked, so pieces that touch the first one only through others are
  // found too. It ends because AddUnique takes no face twice.
  for (int i = 0; i < pieces.Count(); ++i) {
    for (const MOD_FACE other : FacesAround(pieces[i]))
      if (m_crossed.Contains(other) && other.geometry_is_same(face)) pieces.AddUnique(other);
  }
  return pieces;
}

/// Where the rim crosses the plane. A blend there hides the place where the face would end without it.
std::vector<FRPosition> MiddleSection::EndsOf(const Faces& pieces) const {
  const TXPParamUtils utils;
  AFREntList<FRCOEDGE> rim;
  utils.GetBoundaryCoedges(pieces, rim);
  std::vector<FRPosition> ends;
  for (const MOD_COEDGE coedge : rim) {
    const FRFACE across = coedge.owner_face_partner();
    if (m_sides.Contains(across)) continue;
    for (const FRPosition& point : Cut(m_plane, coedge.edge().geometry())) {
      // The curve under the edge may run on past its ends, so hits outside the edge are dropped.
      if (!coedge.edge().is_on_edge(point)) continue;
      ends.push_back(point);
      const CflFeature* blend = QueryCflFeatureFaceAttrib(across);
      MOD_CURVE sharp;
      // The point on the rim stands if the neighbour is cut as well, or if no blend with a spring
      // on these pieces and a known sharp edge lies there. Otherwise the place where the plane
      // cuts the sharp edge replaces it.
      if (m_crossed.Contains(across) || !utils.IsSpringFound(pieces, blend) ||
          !utils.GetIntersectionEdgeCurve(blend, sharp))
        continue;
      const std::vector<FRPosition> corners = Cut(m_plane, sharp);
      if (!corners.empty()) ends.back() = corners.front();
      sharp.delete_curve();
    }
  }
  return ends;
}

/// Of the two arcs between the ends, whether the one along the curve lies on the faces.
bool RunsOn(const Faces& faces, const MOD_CURVE& curve, const FRPosition& start, const FRPosition& end) {
  FRInterval range;
  FRPosition middle;
  curve.getInterval(range, &start, &end);
  curve.eval_position(range.mid_pt(), middle);
  return std::any_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) { return face.isOnFace(middle); });
}

/// Between the two ends that are farthest apart.
FRProfileSegment* MiddleSection::Cross(const Faces& pieces) const {
  const std::vector<FRPosition> ends = EndsOf(pieces);
  // Starting from the tolerance, fewer than two distinct ends leave the value unchanged, and no
  // segment is made.
  double farthest = FR_KERN_RESABS;
  FRPosition start, end;
  // A face in several pieces can have more than two ends. With ends at 0, 3, 5 and 9 along a line,
  // the segment runs from 0 to 9 and bridges the gap between the pieces.
  for (const FRPosition& a : ends) {
    for (const FRPosition& b : ends) {
      if (a.distance(b) <= farthest) continue;
      farthest = a.distance(b);
      start = a;
      end = b;
    }
  }
  if (farthest <= FR_KERN_RESABS) return nullptr;
  const MOD_CURVE section = SectionThrough(MOD_FACE(pieces[0]).geometry(), m_plane, start, end);
  if (section.isNULL()) return nullptr;
  double from[3], to[3];
  start.get(from);
  end.get(to);
  auto* segment = new FRProfileSegment(section, from, to);
  // Two points on a closed curve bound two arcs. If the middle of the arc from start to end lies
  // on none of the pieces, the segment takes the other way round.
  segment->SetCurveOrientation(RunsOn(pieces, section, start, end) ? ProfileOrientation::Along
                                                                   : ProfileOrientation::Against);
  return segment;
}

AFRList<FRProfileSegment*> MiddleSection::Segments() const {
  FRProfile segments;
  Faces done;
  for (const FRFACE& face : m_crossed) {
    if (done.Contains(face)) continue;
    const Faces pieces = OnSurfaceOf(face);
    // All pieces on the surface are done at once, or each would yield the same segment again.
    done.AddUniqueList(pieces);
    if (FRProfileSegment* segment = Cross(pieces)) segments.Append(segment);
  }
  // The segments are arranged only if they could be put in order, but are returned in either case.
  // They were allocated in Cross and pass to the feature, which deletes them.
  const FRParamUtils utils;
  if (PutInOrder(utils, segments)) utils.ArrangeProfileList(segments, 0);
  return segments;
}

MOD_BODY WireOf(const FRProfileSegment& segment) {
  const MOD_CURVE curve(segment.GetCurve());
  // The interval has to follow the curve's own direction, so the ends are swapped for a segment
  // that runs against it: one from parameter 5 back to 2 asks for 2 to 5.
  const bool along = segment.GetCurveOrientation() != ProfileOrientation::Against;
  FRInterval range;
  curve.getInterval(range, along ? &segment.StartPos() : &segment.EndPos(),
                    along ? &segment.EndPos() : &segment.StartPos());
  MOD_BODY wire;
  curve.createWireBody(range, wire);
  return wire;
}

void MakeWire(TXPRibFeature& feature) {
  std::vector<MOD_BODY> wires;
  MODENT_LIST edges;
  for (const FRProfileSegment* segment : feature.m_ProfileSegments) {
    wires.push_back(WireOf(*segment));
    MODENT_LIST own;
    wires.back().all_edges(own);
    edges.add(own);
  }
  // The wire is stored only when there are as many edges as segments. With four segments and three
  // edges, the segments remain without a wire.
  if (edges.num_ents() == feature.m_ProfileSegments.Count()) StoreWire(edges, feature);
  // The single wires may go only now, as StoreWire builds the common one from their edges.
  for (MOD_BODY& wire : wires) wire.delete_body();
}

}  // namespace

void DrawRibOutline(TXPRibFeature& feature) {
  if (DrawSeam(feature)) return;
  feature.m_ProfileSegments = MiddleSection(feature).Segments();
  MakeWire(feature);
}
