#include "interactive/extrusion/heights.h"

#include <algorithm>
#include <cmath>

#include "fr/topology.h"
#include "interactive/face_reach.h"
#include "topology/coedges.h"

namespace {

bool IsUpright(double draft) {
  return std::abs(draft) < FR_RESABS;
}

/// An edge may be split where only its two faces meet. These answer where the whole of it ends.
FRPosition GetChainStartPos(const MOD_COEDGE& coedge) {
  MOD_COEDGE at = coedge;
  while (at.partner().next() == at.previous().partner() && at.previous() != coedge) at = at.previous();
  return at.start_pos();
}
FRPosition GetChainEndPos(const MOD_COEDGE& coedge) {
  MOD_COEDGE at = coedge;
  while (at.partner().previous() == at.next().partner() && at.next() != coedge) at = at.next();
  return at.end_pos();
}

/// Measures one wall from an edge at its foot.
class WallHeight {
 public:
  WallHeight(const HeightBase& base, const MOD_FACE& wall, const MOD_COEDGE& foot, bool runsDown, HeightOf which)
      : m_base(base),
        m_along(runsDown ? -base.up : base.up),
        m_staysInRoom(base.isUpright && wall.num_external_loops() == 1),
        m_foot(foot),
        m_which(which) {}

  void Add(const MOD_COEDGE& coedge, bool isBand) {
    const bool touchesFoot = !isBand && AreConnected(coedge.edge(), m_foot.edge());
    if (touchesFoot || coedge.curve_type() == mil_curve_type::line)
      AddEnds(coedge);
    else
      AddExtremes(coedge);
  }
  std::optional<double> Result() const { return m_height; }

 private:
  FRPosition OnAxis(const FRPosition& p) const { return p.project(m_base.point, m_base.up); }
  bool IsAtBase(const FRPosition& p) const { return p == m_base.point || OnAxis(p) == m_base.point; }
  bool MayCount(const FRPosition& p) const {
    return !m_staysInRoom || m_base.room.Holds(p.project_on_plane(m_base.point, m_base.up));
  }

  void AddEnds(const MOD_COEDGE& coedge) {
    FRPosition end = GetChainStartPos(coedge);
    if (IsAtBase(end)) end = GetChainEndPos(coedge);
    if (!IsAtBase(end) && MayCount(end)) Take(end);
  }
  void AddExtremes(const MOD_COEDGE& coedge) {
    if (!MayCount(IsAtBase(coedge.start_pos()) ? coedge.end_pos() : coedge.start_pos())) return;
    FRPosition farthest, nearest;
    coedge.get_maxmin_points(m_along, farthest, nearest);
    Take(m_which == HeightOf::nearEnd ? nearest : farthest);
  }
  void Take(const FRPosition& p) {
    const double height = (p - m_base.point) % m_along;
    if (height < FR_RESABS) return;
    if (!m_height || (m_which == HeightOf::nearEnd ? height < *m_height : height > *m_height)) m_height = height;
  }

  const HeightBase& m_base;
  const FRUnitVector m_along;
  const bool m_staysInRoom;
  const MOD_COEDGE m_foot;
  const HeightOf m_which;
  std::optional<double> m_height;
};

/// What lies beyond the walls, if it is one face and none of them has an opening.
MOD_FACE FarFace(const MOD_FACE& profile, const std::vector<MOD_FACE>& walls) {
  MODENT_LIST beyond;
  for (const MOD_FACE& wall : walls) {
    MODENT_LIST outer, inner;
    wall.all_coedges(&outer, &inner);
    const MOD_COEDGE shared = wall.find_common_coedge(profile);
    for (const MOD_COEDGE coedge : outer) beyond.add(coedge.owner_face_partner());
    for (const MOD_COEDGE coedge : inner) {
      if (!shared.isNULL() && coedge.loop() == shared.loop()) beyond.add(coedge.owner_face_partner());
    }
  }
  beyond.remove(profile);
  for (const MOD_FACE& wall : walls) beyond.remove(wall);
  return beyond.num_ents() == 1 ? MOD_FACE(beyond[0]) : MOD_FACE();
}

}  // namespace

HeightBase BaseOf(const ExtrusionProfile& profile, double draft) {
  return {profile.coedges.front().start_pos(), profile.face.planar_normal(), FRFeatureRoom(profile.face),
          IsUpright(draft)};
}

std::optional<double> GetHeightToCoedge(const HeightBase& base, const MOD_COEDGE& coedge, HeightOf which,
                                        bool isBelow) {
  const FRPosition start = coedge.start_pos(), end = coedge.end_pos();
  const FRPosition probe = (start == base.point ? end : start).project_on_plane(base.point, base.up);
  if (base.isUpright && !base.room.Holds(probe)) return std::nullopt;
  if (coedge.curve_type() == mil_curve_type::line) {
    const double first = std::abs((base.point - start) % base.up), second = std::abs((base.point - end) % base.up);
    return which == HeightOf::nearEnd ? std::min(first, second) : std::max(first, second);
  }
  FRPosition farthest, nearest;
  coedge.get_maxmin_points(isBelow ? -base.up : base.up, farthest, nearest);
  const double height = std::abs(((which == HeightOf::nearEnd ? nearest : farthest) - base.point) % base.up);
  return height > 0 ? std::optional<double>(height) : std::nullopt;
}

double GetHeightToFace(const HeightBase& base, const MOD_FACE& face, bool isBelow) {
  double height = 0;
  for (const MOD_COEDGE& coedge : CoedgesOf(face))
    height = std::max(height, GetHeightToCoedge(base, coedge, HeightOf::farEnd, isBelow).value_or(0));
  if (face.is_planar()) return height;
  const FRUnitVector out = isBelow ? -base.up : base.up;
  return std::max(height, (TipOf(face, out) - base.point) % out);
}

MODENT_LIST RoundedBottom(const MOD_FACE& profile, const std::vector<MOD_FACE>& walls, VOLUME_TYPE type) {
  constexpr int kMostFaces = 64;
  MODENT_LIST closed, bottom, outer;
  for (const MOD_FACE& wall : walls) {
    closed.add(wall);
    wall.all_coedges(&outer, nullptr);
  }
  for (const MOD_COEDGE coedge : outer) {
    const MOD_FACE next = coedge.owner_face_partner();
    if (next == profile || closed.find(next)) continue;
    const bool bendsAlong = ConvexityOf(coedge.edge_mid_convexity()) ==
                            (type == FEA_PROTRUSION ? FRConvexity::convex : FRConvexity::concave);
    if (next.is_planar() || !bendsAlong) return {};
    bottom.add(next);
  }
  for (int i = 0; i < bottom.num_ents(); ++i) {
    for (const MOD_FACE next : FacesAround(bottom[i])) {
      if (next == profile || bottom.num_ents() > kMostFaces) return {};
      if (!closed.find(next)) bottom.add(next);
    }
  }
  return bottom;
}

bool LeadsTowards(const FRVector& sweep, const MOD_FACE& start, const MOD_FACE& limit) {
  if (!limit.is_planar()) {  // some point on it may lie anywhere: its edges count
    const std::vector<MOD_COEDGE> coedges = CoedgesOf(limit);
    const FRPosition foot = start.get_point_on_face();
    return std::any_of(coedges.begin(), coedges.end(),
                       [&](const MOD_COEDGE& coedge) { return (coedge.mid_pos() - foot) % sweep > FR_RESABS; });
  }
  const FRPosition there = limit.get_point_on_face();
  const FRPosition foot = there.project_on_plane(start.get_point_on_face(), start.planar_normal());
  return parallel(there - foot, sweep) == 1;
}

std::optional<double> GetSideFaceHeight(const MOD_FACE& profile, const MOD_FACE& wall, VOLUME_TYPE type,
                                        VOLUME_TYPE side, HeightOf which) {
  const MOD_COEDGE shared = profile.find_common_coedge(wall);
  int runsDown = 0;
  if (shared.isNULL() || !profile.IsAdjacent(wall, runsDown)) return std::nullopt;
  const auto expected = side == FEA_DEPRESSION ? mil_ed_convexity::concave : mil_ed_convexity::convex;
  if (shared.edge_mid_convexity() != expected || (wall.is_planar() && wall.num_edges() <= 2)) return std::nullopt;

  const MOD_COEDGE foot = shared.partner();
  const double draft = ComputeDraftAngle({shared}, type).value_or(0);
  const HeightBase base = BaseOf({profile, {foot}}, draft);
  WallHeight height(base, wall, foot, runsDown, which);
  MODENT_LIST outer, inner;
  wall.all_coedges(&outer, &inner);
  const bool isBand = wall.num_external_loops() == 2;
  for (const MOD_COEDGE coedge : outer) {
    if (coedge != foot) height.Add(coedge, isBand);
  }
  // Openings are other features, except the one that the wall shares with the profile.
  for (const MOD_COEDGE coedge : inner) {
    if (coedge != foot && coedge.loop() == foot.loop()) height.Add(coedge, true);
  }
  return height.Result();
}

std::optional<ProfileHeight> ComputeHeightFromProfile(const ExtrusionProfile& profile, VOLUME_TYPE type,
                                                      VOLUME_TYPE& side, bool maySwitch) {
  ProfileHeight result{0, GetSideFaces(profile.coedges, side, maySwitch)};
  if (result.sideFaces.empty()) return std::nullopt;
  const MOD_FACE far = FarFace(profile.face, result.sideFaces);
  const HeightOf which = far.isNULL() ? HeightOf::nearEnd : HeightOf::farEnd;
  std::optional<double> height;
  for (const MOD_FACE& wall : result.sideFaces) {
    if (wall.geometry_is_same(profile.face)) continue;
    const std::optional<double> own = GetSideFaceHeight(profile.face, wall, type, side, which);
    if (own && (!height || (which == HeightOf::nearEnd ? *own < *height : *own > *height))) height = own;
  }
  result.height = height.value_or(0);
  if (!far.isNULL()) {
    const HeightBase base = BaseOf(profile, ComputeDraftAngle({profile.coedges.front()}, type).value_or(0));
    const double reach = GetHeightToFace(base, far, side == FEA_PROTRUSION);
    if (reach > 0) result.height = std::min(result.height, reach);
  }
  const HeightBase base = BaseOf(profile, 0);
  for (const MOD_FACE face : RoundedBottom(profile.face, result.sideFaces, type))
    result.height = std::max(result.height, GetHeightToFace(base, face, side == FEA_PROTRUSION));
  return result;
}
