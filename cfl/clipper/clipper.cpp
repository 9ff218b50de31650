#include "fr/cfl/clipper.h"

#include "cfl/clipper/clip_range.h"
#include "fr/cfl.h"
#include "fr/suppression.h"
#include "modeler/booleans/divide_space.h"
#include "modeler/booleans/splice.h"
#include "modeler/faces/faces_near.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Of the two pieces into which a plane cuts a convex body, the one on the point's side. The body ends.
MOD_BODY HalfAt(const FRPosition& point, MOD_BODY body, const FRPosition& onPlane, const FRUnitVector& normal) {
  MODENT_LIST front, back;
  body.section(onPlane, normal, front, back);
  body.delete_body();
  const bool isInFront = (point - onPlane) % normal > 0;
  for (MOD_BODY gone : isInFront ? back : front) gone.delete_body();
  const MODENT_LIST& kept = isInFront ? front : back;
  return kept.num_ents() ? MOD_BODY(kept[0]) : MOD_BODY();
}

FRUnitVector TangentAtMiddle(const MOD_EDGE& edge) {
  double ends[2];
  FRPosition middle;
  FRUnitVector tangent;
  edge.GetStartEndParamsPos(ends[0], ends[1]);
  edge.GetParamInfo((ends[0] + ends[1]) / 2, middle, &tangent);
  return tangent;
}

/// A blend that ends on a cliff has but an edge to lean on there. A face without any width goes between the
/// two, on the surface that leaves the edge in the direction of the blend: where the blend goes, it grows.
void AddSupportAtCliff(const MOD_FACE& blend, const MOD_EDGE& cliff) {
  for (const MOD_COEDGE& coedge : CoedgesOf(blend)) {
    const FRPosition middle = coedge.mid_pos();
    if (!cliff.is_on_edge(middle)) continue;
    const MOD_EDGE edge = coedge.edge();
    MOD_EDGE doubled;
    MOD_FACE support;
    MOD_SURFACE ruled;
    const FRUnitVector out = blend.normal(middle), along = normalise(TangentAtMiddle(edge) * out);
    if (!mil_modeler->CreateSweepSurface(edge.geometry(), along, ruled) ||
        !MilEulerOperators::CreateFaceSlitEdge(coedge, support, doubled))
      return;
    MilSetGeometry::SetEdgeGeometry(doubled, edge.geometry().copy(), edge.sense());
    MilSetGeometry::SetFaceGeometry(support, ruled, 1);
    if (support.normal(middle) % out < 0) MilSetGeometry::SetFaceGeometry(support, ruled, 0);
  }
}

/// Room for the blend between the ends of the range, and for some of what it leans on.
MOD_BODY SpaceAround(const ClipRange& range) {
  const MOD_BODY box = mil_modeler->create_body_from_box(range.surroundings, FRUnitVector(0, 0, 1));
  return HalfAt(range.middle, HalfAt(range.middle, box, range.start, range.startTangent), range.end, range.endTangent);
}

/// The faces of a piece of the body that are the blend's at this point, not those that look at it from outside.
Faces BlendIn(const MOD_BODY& piece, const MOD_FACE& blend, const FRPosition& point, double tolerance) {
  MODENT_LIST faces;
  piece.all_faces(faces);
  Faces found;
  for (const MOD_FACE face : faces)
    if (face.get_shortest_distance(point) < tolerance && face.geometry_is_same2(blend) &&
        face.normal(point) % blend.normal(point) > 0)
      found.Append(face);
  return found;
}

/// What the body has around the range. The blend ends at flat faces there, whatever it runs into in the body.
MOD_BODY SliceOf(const MOD_BODY& body, const MOD_FACE& blend, const ClipRange& range, double tolerance) {
  MOD_BODY space = SpaceAround(range), slice;
  MODENT_LIST pieces;
  DivideSpace(space, body, pieces);
  space.delete_body();
  for (MOD_BODY piece : pieces) {
    if (slice.isNULL() && BlendIn(piece, blend, range.middle, tolerance).Count() > 0)
      slice = piece;
    else
      piece.delete_body();
  }
  return slice;
}

/// Between the blend and the sharp edge that it replaced, over the range.
MOD_BODY VolumeToClip(const MOD_BODY& body, const MOD_FACE& blend, bool isConvex, const ClipRange& range,
                      double tolerance) {
  MOD_BODY slice = SliceOf(body, blend, range, tolerance);
  if (slice.isNULL()) return {};
  const Faces clipped = BlendIn(slice, blend, range.middle, tolerance);
  if (!range.cliff.isNULL())
    for (const MOD_FACE face : clipped) AddSupportAtCliff(face, range.cliff);
  FRVolumeFeature feature(clipped, {}, isConvex ? FRVolumeType::depression : FRVolumeType::protrusion);
  MOD_BODY volume;
  FRSuppressor().CreateSolidFromFaces(slice, &feature, volume, 1);
  slice.delete_body();
  return volume;
}

/// The volume ends at the body's faces. A Boolean would look for lines in which these cross, which takes seconds where
/// both sides are one spline.
int Change(const MOD_BODY& body, const MOD_BODY& volume, bool isAdded) {
  MOD_BODY tool = volume.copy();
  MODENT_LIST around, touched;
  FacesNear(body, tool.get_box(), around);
  const int changed = Splice(body, around, tool, isAdded, touched);
  if (!changed) tool.delete_body();
  return changed;
}

int CountUnsound(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  return static_cast<int>(std::count_if(faces.begin(), faces.end(), [](const MOD_ENT& face) {
    int hasErrors = 0;
    return MDLCheckTopology(face, hasErrors) && hasErrors;
  }));
}

/// A part may come with faces that are damaged, far from where it changes. There may be no more of them in the end.
class Damage {
 public:
  explicit Damage(const MOD_BODY& body) : m_body(body), m_unsound(body.check() ? 0 : CountUnsound(body)) {}
  bool HasGrown() const { return !m_body.check() && (m_unsound == 0 || CountUnsound(m_body) > m_unsound); }

 private:
  const MOD_BODY m_body;
  const int m_unsound;
};

/// The flat faces at the ends of the range.
Faces FindCaps(const MODENT_LIST& faces, const MODENT_LIST& former, const ClipRange& range, double tolerance) {
  Faces caps;
  for (const MOD_FACE face : faces) {
    if (former.find(face) || !face.is_planar()) continue;
    const FRUnitVector normal = face.planar_normal();
    const FRPosition point = face.get_point_on_face();
    const bool atStart = parallel(normal, range.startTangent) && range.start.is_on_plane(normal, point, tolerance);
    const bool atEnd = parallel(normal, range.endTangent) && range.end.is_on_plane(normal, point, tolerance);
    if (atStart || atEnd) caps.Append(face);
  }
  return caps;
}

/// The edge from cap to cap. Where the blend went all round something, what is left of it has such edges, too.
MOD_EDGE FindSharpEdge(const Faces& caps, const Faces& blendPieces) {
  const auto isBlends = [&](const MOD_EDGE& edge) {
    MOD_FACE sides[2];
    edge.adjacent_faces(sides[0], sides[1]);
    return blendPieces.Contains(sides[0]) || blendPieces.Contains(sides[1]);
  };
  MODENT_LIST corners, farCorners;
  MOD_FACE(caps[0]).all_vertices(corners);
  MOD_FACE(caps[1]).all_vertices(farCorners);
  for (const MOD_VERTEX corner : corners) {
    MODENT_LIST edges;
    corner.all_edges(edges);
    for (const MOD_EDGE edge : edges) {
      if ((farCorners.find(edge.start_vertex()) || farCorners.find(edge.end_vertex())) && !isBlends(edge)) return edge;
    }
  }
  return {};
}

Faces FindBlendPieces(const Faces& caps, const MOD_FACE& blend) {
  Faces pieces;
  for (const MOD_FACE cap : caps) {
    for (const MOD_FACE face : FacesAround(cap))
      if (face.geometry_is_same2(blend)) pieces.AddUnique(face);
  }
  return pieces;
}

/// Not when the clip was taken back already, or is of another body.
bool IsStillIn(const MOD_BODY& body, const Faces& caps) {
  return caps.Count() > 0 &&
         std::all_of(caps.begin(), caps.end(), [&](const MOD_FACE& cap) { return cap.body() == body; });
}

Faces BlendAndNeighbors(const MOD_FACE& blend) {
  Faces faces;
  faces.Append(blend);
  for (const MOD_FACE face : FacesAround(blend)) faces.AddUnique(face);
  return faces;
}

/// The body was edited after the blend had been recognised, as by a clip that was taken back.
bool IsOutdated(const CflFeatureData& blend) {
  AFREntList<FRCOEDGE> springs = blend.GetSpringCoedges1();
  springs.AddList(blend.GetSpringCoedges2());
  return std::any_of(springs.begin(), springs.end(), [](const MOD_COEDGE& coedge) { return !coedge.is_live(); });
}

}  // namespace

void CflClipper::RecordChanges(const MODENT_LIST& before, const MODENT_LIST& after) {
  for (const MOD_FACE face : after) {
    if (!before.find(face)) m_newFaces.AddUnique(face);
  }
  for (const MOD_FACE face : before) {
    if (!after.find(face)) m_clippedFaces.AddUnique(face);
  }
}

int CflClipper::ClipChamfil(const FRBODY& part, const CflFeature* feature, const FREDGE& preferred,
                            CflClipperFeat& clip) {
  const MOD_BODY body(part);
  if (body.isNULL() || !feature || feature->GetTopolType() == CflTopolType::Vertex || !feature->GetFeatureData() ||
      !feature->GetGeom())
    return 0;
  const CflFeatureData& blend = *feature->GetFeatureData();
  const MOD_FACE face = blend.GetFace();
  if (face.body() != body) return 0;
  m_neighborFaces.AddUniqueList(BlendAndNeighbors(face));
  const std::optional<ClipRange> range = FindClipRange(blend, preferred);
  if (!range) return IsOutdated(blend) && ClipChamfil(part, blend.GetFace(), preferred, clip);
  const bool isConvex = feature->GetGeom()->GetAngleType() == CflAngleType::Convex;
  const double tolerance = m_controls.GetPositionTol();
  CflClipperFeat result;
  result.m_blendSurface = face.geometry().copy();
  result.m_blendSense = face.sense();
  for (const MOD_EDGE& side : range->sides) result.m_clipCurves.push(side.geometry().copy().entity());
  MOD_BODY volume = VolumeToClip(body, face, isConvex, *range, tolerance);
  FROwnedBody wholeBlend;  // the face itself may not outlast the cut
  wholeBlend.Set(face.make_sheet());
  MODENT_LIST former, faces;
  body.all_faces(former);
  const Damage damage(body);
  MilRollback rollback;
  rollback.SetMark(body);

  if (!volume.isNULL() && Change(body, volume, isConvex)) {
    body.all_faces(faces);
    result.m_capFaces = FindCaps(faces, former, *range, tolerance);
    result.m_blendPieces = FindBlendPieces(result.m_capFaces, wholeBlend.Get().face());
  }
  const bool isClipped = result.m_capFaces.Count() == 2 && result.m_blendPieces.Count() > 0 && !damage.HasGrown();
  if (isClipped) {
    result.m_sharpEdge = FindSharpEdge(result.m_capFaces, result.m_blendPieces);
    result.m_volume.Set(volume.copy());
    result.m_isAdded = isConvex;
    RecordChanges(former, faces);
    clip.m_volume.Delete();  // of an earlier clip, to which the host has no other way
    clip = result;
  } else {
    rollback.Rollback(body);
  }
  rollback.DeleteMark(body);
  volume.delete_body();
  return isClipped;
}

int CflClipper::ClipChamfil(const FRBODY& body, const FRFACE& face, const FREDGE& preferred, CflClipperFeat& clip) {
  if (body.isNULL() || face.isNULL()) return 0;
  m_neighborFaces.AddUniqueList(BlendAndNeighbors(face));
  AFREntList<FRFACE> picked;
  picked.Append(face);
  AFRList<CflFeature*> features;
  CflRecognizeFilletsAndChamfersLocal(picked, features);
  const auto found = std::find_if(features.begin(), features.end(), [&](const CflFeature* feature) {
    return feature->GetFeatureData() && feature->GetFeatureData()->GetFace() == face;
  });
  const int isClipped = found != features.end() && ClipChamfil(body, *found, preferred, clip);
  CflDeleteFeatures(features);
  return isClipped;
}

int CflClipper::UnclipChamfil(const FRBODY& part, const CflClipperFeat& clip) {
  const MOD_BODY body(part);
  if (body.isNULL() || !IsStillIn(body, clip.m_capFaces)) return 0;
  MOD_FACE supports[2];
  clip.m_sharpEdge.adjacent_faces(supports[0], supports[1]);
  for (const MOD_FACE& support : supports) m_neighborFaces.AddUnique(support);
  MODENT_LIST former, faces;
  body.all_faces(former);
  const Damage damage(body);
  MilRollback rollback;
  rollback.SetMark(body);
  const int isBack = Change(body, clip.m_volume, !clip.m_isAdded) && !damage.HasGrown();
  if (isBack) {
    body.all_faces(faces);
    RecordChanges(former, faces);
  } else {
    rollback.Rollback(body);
  }
  rollback.DeleteMark(body);
  return isBack;
}
