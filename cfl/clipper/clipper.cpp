#include "fr/cfl/clipper.h"

#include "cfl/clipper/clip_range.h"
#include "fr/cfl.h"
#include "fr/suppression.h"
#include "modeler/bodies/copy_shell.h"
#include "modeler/booleans/splice.h"
#include "modeler/faces/faces_near.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

double DistanceTo(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST faces;
  body.all_faces(faces);
  double least = HUGE_VAL;
  for (const MOD_FACE face : faces) least = std::min(least, face.get_shortest_distance(point));
  return least;
}

/// Of the pieces into which a plane cuts the body, the one at the point. The others end, and the body.
MOD_BODY PieceAt(MOD_BODY body, const FRPosition& point, const FRPosition& onPlane, const FRUnitVector& normal) {
  MODENT_LIST pieces, back;
  body.section(onPlane, normal, pieces, back);
  pieces.push(back);
  body.delete_body();
  MOD_BODY nearest;
  double least = HUGE_VAL;
  for (MOD_BODY piece : pieces) {
    const double distance = DistanceTo(piece, point);
    if (distance < least) {
      nearest.delete_body();
      nearest = piece;
      least = distance;
    } else {
      piece.delete_body();
    }
  }
  return nearest;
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

/// The part without its voids, which may be many. A void itself is no solid without the part.
MOD_BODY CopyAround(const MOD_BODY& body, const MOD_FACE& blend) {
  MOD_BODY shell = CopyShellOf(blend);
  double volume = 0;
  if (shell.volume(volume) && volume > 0) return shell;
  shell.delete_body();
  return body.copy();
}

/// Between the blend and the sharp edge that it replaced, over the range. Taken from a slice of the body:
/// there the blend ends at flat faces, whatever it runs into in the body.
MOD_BODY VolumeToClip(const MOD_BODY& body, const MOD_FACE& blend, bool isConvex, const ClipRange& range,
                      double tolerance) {
  const MOD_BODY beyondStart = PieceAt(CopyAround(body, blend), range.middle, range.start, range.startTangent);
  MOD_BODY slice = PieceAt(beyondStart, range.middle, range.end, range.endTangent);
  MODENT_LIST faces;
  slice.all_faces(faces);
  Faces clipped;
  for (const MOD_FACE face : faces)
    if (face.get_shortest_distance(range.middle) < tolerance && face.geometry_is_same2(blend)) clipped.Append(face);
  if (!range.cliff.isNULL())
    for (const MOD_FACE face : clipped) AddSupportAtCliff(face, range.cliff);
  FRVolumeFeature feature(clipped, {}, isConvex ? FRVolumeType::depression : FRVolumeType::protrusion);
  MOD_BODY volume;
  if (clipped.Count() > 0) FRSuppressor().CreateSolidFromFaces(slice, &feature, volume, 1);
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
