#include <cmath>
#include <deque>

#include "cfl/interface/blends_at.h"
#include "cfl/model/leaning.h"
#include "fr/interactive/rev_face_chain.h"
#include "interactive/revolution/clipping.h"
#include "interactive/revolution/surfaces.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The farthest of all pieces.
bool OuterExtentOfPieces(const Faces& pieces, const FRUnitVector& axis, RadialExtent& outermost) {
  bool found = false;
  for (const MOD_FACE piece : pieces) {
    RadialExtent own;
    if (!GetOuterExtent(piece, axis, own) || (found && own.radius <= outermost.radius + FR_KERN_RESABS)) continue;
    outermost = own;
    found = true;
  }
  return found;
}

/// A surface in all its pieces, with how far it reaches.
struct WholeSurface {
  WholeSurface(const MOD_FACE& seed, const FRUnitVector& axis) : face(seed), pieces(PiecesOf(seed)) {
    if (IsFlat(seed)) return;
    ends = WholeAxialExtents(seed, axis);
    hasOuter = OuterExtentOfPieces(pieces, axis, outer);
  }

  MOD_FACE face;
  Faces pieces;
  AxialExtents ends;
  RadialExtent outer;
  bool hasOuter = false;
};

/// Gathers and measures each surface once, however many edges lead to it.
class Surfaces {
 public:
  explicit Surfaces(const FRUnitVector& axis) : m_axis(axis) {}

  const WholeSurface& Of(const MOD_FACE& face) {
    int place = 0;
    if (m_faces.find(face, &place)) return *m_surfaceOf[place];
    m_surfaces.emplace_back(face, m_axis);
    for (const FRFACE& piece : m_surfaces.back().pieces) {
      if (m_faces.find(piece)) continue;
      m_faces.push(piece);
      m_surfaceOf.push_back(&m_surfaces.back());
    }
    return m_surfaces.back();
  }

 private:
  const FRUnitVector m_axis;
  std::deque<WholeSurface> m_surfaces;
  MODENT_LIST m_faces;
  std::vector<const WholeSurface*> m_surfaceOf;  // for each face
};

/// Whether the face is a fillet or chamfer between one of the others and what lies beyond.
bool IsBrokenEdgeOf(const Faces& others, const MOD_FACE& face) {
  const BlendsAt blends(Faces().Append(face));
  return std::any_of(blends.begin(), blends.end(), [&](const CflFeature* blend) {
    return LeansOn(*blend, others) && blend->GetFeatureData()->GetFaceList().Contains(face);
  });
}

/// Which faces may join a revolution, by how far they reach along its axis and out from it, and by how
/// they bend where they meet it. Faces beyond an edge that bends the feature's way always may; across
/// any other edge a face may only claim an end of the axis that nobody has yet, and not reach farther out.
/// A broken rim goes with the cut, or it would be left in the part.
class ChainClipper {
 public:
  ChainClipper(const RevolveAxis& axis, VOLUME_TYPE type, const Faces& revolved) : m_axis(axis), m_type(type) {
    bool isFirst = true;
    for (const MOD_FACE face : revolved) {
      AxialExtents extents;
      if (!GetAxialExtents(face, axis.direction, extents)) continue;
      for (const FRPosition& end : {extents.end1, extents.end2}) {
        if (isFirst || axis.Station(end) < axis.Station(m_lower)) m_lower = end;
        if (isFirst || axis.Station(end) > axis.Station(m_upper)) m_upper = end;
        isFirst = false;
      }
      m_radius = std::max({m_radius, extents.radius1, extents.radius2});
    }
  }

  /// Spreads from the seed over the chain, surface by surface.
  Faces Clip(const MOD_FACE& seed, const Faces& chain) {
    Surfaces surfaces(m_axis.direction);
    std::vector<const WholeSurface*> joined{&surfaces.Of(seed)};
    Faces visited;
    visited.Append(seed);
    visited.AddUniqueList(joined[0]->pieces);
    for (std::size_t i = 0; i < joined.size(); ++i) {
      const WholeSurface& surface = *joined[i];
      const FRRegion region(surface.pieces);
      for (const MOD_COEDGE coedge : BoundaryCoedges(region.GetOuterLoops())) {
        const MOD_FACE across = coedge.owner_face_partner();
        if (!chain.Contains(across) || visited.Contains(across)) continue;
        const WholeSurface& next = surfaces.Of(across);
        if (!MayJoin(next, surface, coedge)) continue;
        visited.AddUniqueList(next.pieces);
        joined.push_back(&next);
      }
    }
    return visited;
  }

 private:
  bool MayJoin(const WholeSurface& next, const WholeSurface& former, const MOD_COEDGE& between) {
    const bool bendsAlong = ConvexityOf(between.edge_mid_convexity()) ==
                            (m_type == FEA_DEPRESSION ? FRConvexity::concave : FRConvexity::convex);
    if (IsFlat(next.face)) return MayPlaneJoin(next.face, between, bendsAlong);
    return MayReachEnds(next, former, bendsAlong) && MayReachOut(next, former, between, bendsAlong);
  }

  bool MayPlaneJoin(const MOD_FACE& plane, const MOD_COEDGE& between, bool bendsAlong) const {
    if (!parallel(plane.planar_normal(), m_axis.direction)) return false;
    const FRPosition foot = m_axis.Foot(plane.loop().start().mid_pos());
    const bool isAtEnd = foot == m_lower || foot == m_upper;
    const bool isOutermost = std::abs(m_axis.Radius(between.mid_pos()) - m_radius) < FR_KERN_RESABS;
    return bendsAlong || (!isAtEnd && !isOutermost);
  }

  bool MayReachEnds(const WholeSurface& next, const WholeSurface& former, bool bendsAlong) {
    if (!IsFlat(former.face)) ClaimEnds(former.ends);
    if (bendsAlong) return true;
    const bool wantsLower = Reaches(next.ends, m_lower), wantsUpper = Reaches(next.ends, m_upper);
    if ((wantsLower && m_lowerClaimed) || (wantsUpper && m_upperClaimed)) return false;
    ClaimEnds(next.ends);
    return true;
  }
  static bool Reaches(const AxialExtents& extents, const FRPosition& end) {
    return extents.end1 == end || extents.end2 == end;
  }
  void ClaimEnds(const AxialExtents& extents) {
    m_lowerClaimed |= Reaches(extents, m_lower);
    m_upperClaimed |= Reaches(extents, m_upper);
  }

  bool MayReachOut(const WholeSurface& next, const WholeSurface& former, const MOD_COEDGE& between,
                   bool bendsAlong) const {
    const double at = m_axis.Radius(between.mid_pos());
    const RadialExtent& outer = next.outer;
    const VOLUME_TYPE looks = FindVolumeType(outer.face, outer.point, m_axis);
    const VOLUME_TYPE formerLooks =
        former.hasOuter ? FindVolumeType(former.outer.face, former.outer.point, m_axis) : FEA_UNDECIDED;
    const double outermost = std::max({m_radius, outer.radius, former.outer.radius});
    const bool leavesCut = m_type == FEA_DEPRESSION && !bendsAlong && looks == FEA_PROTRUSION;
    const bool rises = outer.radius > at + FR_KERN_RESABS;
    if (leavesCut && rises && IsBrokenEdgeOf(former.pieces, next.face)) return true;
    if (!leavesCut && at < m_radius - FR_KERN_RESABS && outermost < m_radius + FR_KERN_RESABS) return true;

    const VOLUME_TYPE ownKind = m_type, otherKind = m_type == FEA_DEPRESSION ? FEA_PROTRUSION : FEA_DEPRESSION;
    if (bendsAlong) {
      return m_type == FEA_PROTRUSION || (!(looks == otherKind && BulgesBeyond(next, at)) &&
                                          !(formerLooks == otherKind && BulgesBeyond(former, at)));
    }
    const bool isLevel = std::abs(outer.radius - at) < FR_KERN_RESABS;
    if (outer.radius > at - FR_KERN_RESABS && (m_type == FEA_DEPRESSION ? looks != ownKind : looks == otherKind))
      return false;
    return !(isLevel && former.outer.radius > at + FR_KERN_RESABS && formerLooks == otherKind);
  }
  /// Whether the surface reaches farther out than the edge somewhere between its ends.
  static bool BulgesBeyond(const WholeSurface& surface, double at) {
    const double radius = surface.outer.radius;
    return radius - FR_KERN_RESABS > at && std::abs(surface.ends.radius1 - radius) > FR_KERN_RESABS &&
           std::abs(surface.ends.radius2 - radius) > FR_KERN_RESABS;
  }

  const RevolveAxis m_axis;
  const VOLUME_TYPE m_type;
  FRPosition m_lower, m_upper;
  double m_radius = 0;
  bool m_lowerClaimed = false, m_upperClaimed = false;
};

struct FarthestFaces {
  double radius = 0;
  std::vector<RadialExtent> extents;
};
FarthestFaces FindFarthest(const Faces& faces, const FRUnitVector& axis) {
  FarthestFaces farthest;
  for (const MOD_FACE face : faces) {
    RadialExtent own;
    if (!GetOuterExtent(face, axis, own) || own.radius < farthest.radius - FR_KERN_RESABS) continue;
    if (own.radius > farthest.radius + FR_KERN_RESABS) {
      farthest.radius = own.radius;
      farthest.extents.clear();
    }
    farthest.extents.push_back(own);
  }
  return farthest;
}

void KeepOnly(Faces& faces, const Faces& kept) {
  Faces rest;
  for (const FRFACE& face : faces) {
    if (kept.Contains(face)) rest.Append(face);
  }
  faces = rest;
}

/// Whether a group of faces leans against an outer face that looks away from the axis.
bool IsHeldFromOutside(const Faces& group, const Faces& outwards) {
  const FRRegion region(group);
  for (const MOD_COEDGE coedge : BoundaryCoedges(region.GetOuterLoops())) {
    const MOD_FACE across = coedge.owner_face_partner();
    int isConvex = 0;
    if (outwards.Contains(across) && across.IsAdjacent(coedge.owner_face(), isConvex) && isConvex) return true;
  }
  return false;
}

}  // namespace

VOLUME_TYPE FindVolumeType(const MOD_FACE& face, const FRPosition& point, const RevolveAxis& axis) {
  if (face.isNULL() || IsFlat(face)) return FEA_UNDECIDED;
  FRPosition inside = face.get_point_on_face();
  for (const FRPosition& p : {point, inside}) {
    const double outwards = axis.Radial(p) % face.normal(p);
    if (std::abs(outwards) > FR_KERN_RESABS) return outwards < 0 ? FEA_DEPRESSION : FEA_PROTRUSION;
  }
  return FEA_UNDECIDED;
}

bool IsGroove(const Faces& faces, const RevolveAxis& axis) {
  Faces curved;
  for (const MOD_FACE face : faces) {
    if (!IsFlat(face)) curved.Append(face);
  }
  const FarthestFaces farthest = FindFarthest(curved, axis.direction);
  return !farthest.extents.empty() &&
         std::all_of(farthest.extents.begin(), farthest.extents.end(), [&](const RadialExtent& extent) {
           return FindVolumeType(extent.face, extent.point, axis) == FEA_PROTRUSION;
         });
}

int AFRRevFaceChain::BuildChain2(const MOD_FACE& seed) {
  const bool isGrown = BuildChain(seed);
  const VOLUME_TYPE type = m_isCut ? FEA_DEPRESSION : FEA_PROTRUSION;
  Faces chain = m_revolved;
  chain.AddUniqueList(m_shoulders).AddUniqueList(m_caps);
  Faces kept = ChainClipper({m_onAxis, m_axis}, type, m_revolved).Clip(seed, chain);
  RemoveRadiallyFarthestFacesFromBossChain(kept, type);
  const bool isValid = ValidateChain(seed, kept, type);
  if (!isValid) {
    kept.Clear();
    m_turnEnds.Clear();
  }
  KeepOnly(m_revolved, kept);
  KeepOnly(m_shoulders, kept);
  KeepOnly(m_caps, kept);
  return isGrown && isValid;
}

void AFRRevFaceChain::RemoveRadiallyFarthestFacesFromBossChain(Faces& faces, VOLUME_TYPE type) const {
  if (type != FEA_PROTRUSION) return;
  const RevolveAxis axis{m_onAxis, m_axis};
  Faces removed;
  do {
    Faces inwards, outwards;
    for (const RadialExtent& extent : FindFarthest(faces, m_axis).extents) {
      const VOLUME_TYPE looks = FindVolumeType(extent.face, extent.point, axis);
      if (looks == FEA_DEPRESSION) inwards.AddUniqueList(PiecesOf(extent.face));
      if (looks == FEA_PROTRUSION) outwards.AddUniqueList(PiecesOf(extent.face));
    }
    removed.Clear();
    for (const MOD_FACE face : inwards) {
      if (removed.Contains(face)) continue;
      const Faces group = PiecesOf(face);
      if (!IsHeldFromOutside(group, outwards)) removed.AddUniqueList(group);
    }
    for (int i = 0; i < removed.Count(); ++i) {
      for (const MOD_FACE face : FacesAround(removed[i])) {
        if (IsFlat(face) && faces.Contains(face)) removed.AddUnique(face);
      }
    }
    faces.RemoveList(removed);
  } while (removed.Count() > 0 && faces.Count() > 0);
}

/// The outermost faces tell: a boss needs one that looks away from the axis. A cut may have such faces too,
/// but not alone as a cylinder, or as a face that bulges between its ends.
bool AFRRevFaceChain::ValidateChain(const MOD_FACE& seed, const Faces& faces, VOLUME_TYPE type) const {
  if (!faces.Contains(seed)) return false;
  const RevolveAxis axis{m_onAxis, m_axis};
  const FarthestFaces farthest = FindFarthest(faces, m_axis);
  Faces outwards;
  bool anyInwards = false;
  for (const RadialExtent& extent : farthest.extents) {
    const VOLUME_TYPE looks = FindVolumeType(extent.face, extent.point, axis);
    anyInwards |= looks == FEA_DEPRESSION;
    if (looks == FEA_PROTRUSION) outwards.AddUnique(extent.face);
  }
  if (outwards.Count() == 0) return type == FEA_DEPRESSION && anyInwards;
  const Faces own = PiecesOf(seed);
  if (type == FEA_PROTRUSION || faces.Count() != own.Count()) return true;
  return std::all_of(outwards.begin(), outwards.end(), [&](const MOD_FACE& face) {
    if (!own.Contains(face)) return true;
    const AxialExtents ends = WholeAxialExtents(face, m_axis);
    const double widest = std::max(ends.radius1, ends.radius2);
    const bool isCylinder = GetFaceSurfaceClass(face) == static_cast<int>(MILSurfaceType::cone) &&
                            std::abs(ends.radius1 - ends.radius2) < FR_KERN_RESABS;
    return !isCylinder && widest >= farthest.radius - FR_KERN_RESABS;
  });
}
